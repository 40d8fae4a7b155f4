using Kiv.Engine.Content;
using SkiaSharp;

namespace Kiv.Engine.Text;

public enum FontWeight { Regular, Medium, SemiBold, Bold }

/// <summary>Chooses a font for each character. The game's own fonts come first, and then those of the system.</summary>
public static class Fonts
{
    private const string Folder = "UI/Fonts/";

    // Each of these languages draws some Chinese characters differently. So the game's language decides which fonts are searched first.
    private static readonly Dictionary<string, string[]> Families = new()
    {
        ["ko"] = ["Noto Sans CJK KR", "Noto Sans KR", "Malgun Gothic", "Apple SD Gothic Neo"],
        ["zh-Hans"] = ["Noto Sans CJK SC", "Noto Sans SC", "Microsoft YaHei", "PingFang SC"],
        ["zh-Hant"] = ["Noto Sans CJK TC", "Noto Sans TC", "Microsoft JhengHei", "PingFang TC"],
        ["th"] = ["Noto Sans Thai", "Leelawadee UI", "Thonburi"],
    };

    private static readonly Dictionary<(string Family, bool Bold), FontFace?> ByFamily = [];
    private static readonly Dictionary<FontWeight, FontFace> Own = [];
    private static readonly Dictionary<(int Character, FontWeight Weight), FontFace> Found = [];
    private static readonly Lock Access = new();
    private static Resources? _resources;
    private static string _file = "";

    /// <summary>The current language of the game, such as "en" or "zh-Hans".</summary>
    public static string Language { get; private set; } = "en";

    /// <summary>How often the font files were unloaded. Texts that are older than that need new letters.</summary>
    internal static int Releases { get; private set; }

    /// <param name="language">Such as "en" or "zh-Hans".</param>
    /// <param name="file">The name of the font file for this language. If it exists, it is searched first for every character.</param>
    public static void Speak(string language, string file = "")
    {
        lock (Access)
        {
            (Language, _file) = (language, file);
            Found.Clear();
        }
    }

    /// <summary>Loads the game's own font for Latin letters before its first use. Can be called on any thread.</summary>
    public static void Load()
    {
        lock (Access)
            foreach (var weight in Enum.GetValues<FontWeight>())
                FindOwn(weight);
    }

    /// <summary>
    /// Loads the fonts of all other letters. Otherwise the first of these letters would stop the game for several frames.
    /// </summary>
    public static void LoadFiles()
    {
        foreach (var path in _resources?.PathsBelow(Folder) ?? [])
            _resources!.Load<FontFile>(path);
    }

    /// <summary>Unloads all font files. Each of them is read again when a text next needs it.</summary>
    public static void Release()
    {
        foreach (var path in _resources?.PathsBelow(Folder) ?? [])
            _resources!.Unload<FontFile>(path);
        Forget();
        Releases++;
    }

    /// <summary>Loads the other fonts from these resources, and again after a patch has changed the files.</summary>
    internal static void TakeFrom(Resources resources)
    {
        resources.AddLoader(FontFile.Extensions, FontFile.Read);
        resources.Changed += Forget;
        _resources = resources;
        Forget();
    }

    internal static FontFace For(int character, FontWeight weight)
    {
        lock (Access)
        {
            if (!Found.TryGetValue((character, weight), out var face))
                Found[(character, weight)] = face = Search(character, weight);
            return face;
        }
    }

    private static void Forget()
    {
        lock (Access)
            Found.Clear();
    }

    private static FontFace Search(int character, FontWeight weight)
    {
        var own = FindOwn(weight);
        if (InFile(Folder + _file) is { } ofLanguage)
            return ofLanguage;
        if (own.Has(character))
            return own;
        foreach (var path in _resources?.PathsBelow(Folder) ?? [])
            if (InFile(path) is { } face)
                return face;
        return SearchSystem(character, weight >= FontWeight.SemiBold) ?? own;

        FontFace? InFile(string path) => _resources?.Load<FontFile>(path)?.In(weight) is { } face && face.Has(character) ? face : null;
    }

    private static FontFace FindOwn(FontWeight weight) =>
        Own.TryGetValue(weight, out var own) ? own : Own[weight] = new FontFace(InterFont.Load(weight));

    private static FontFace? SearchSystem(int character, bool bold)
    {
        var language = character is >= 0xE00 and < 0xE80 ? "th"
            : character is >= 0x1100 and < 0x1200 or >= 0x3130 and < 0x3190 or >= 0xAC00 and < 0xD7B0 ? "ko"
            : Language is "ko" or "zh-Hant" ? Language : "zh-Hans";
        foreach (var family in Families[language])
            if (Family(family, bold) is { } face && face.Has(character))
                return face;
        var style = bold ? SKFontStyle.Bold : SKFontStyle.Normal;
        return SKFontManager.Default.MatchCharacter(null, style, [language], character) is { } found ? Family(found.FamilyName, bold) : null;
    }

    private static FontFace? Family(string family, bool bold)
    {
        if (ByFamily.TryGetValue((family, bold), out var known))
            return known;
        var typeface = SKFontManager.Default.MatchFamily(family, bold ? SKFontStyle.Bold : SKFontStyle.Normal);

        // If the system doesn't have this font, it may return another one.
        var isIt = typeface != null && typeface.FamilyName.StartsWith(family, StringComparison.OrdinalIgnoreCase);
        return ByFamily[(family, bold)] = isIt ? new FontFace(typeface!) : null;
    }
}
