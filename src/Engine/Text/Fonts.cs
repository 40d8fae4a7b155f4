using SkiaSharp;

namespace Kiv.Engine.Text;

public enum FontWeight { Regular, Medium, SemiBold, Bold }

/// <summary>Chooses a font for each character: the game's own where it has the letter, else one of the system.</summary>
public static class Fonts
{
    // The same Chinese character is drawn differently in each of these, so the language decides which is asked first.
    private static readonly Dictionary<string, string[]> Families = new()
    {
        ["ko"] = ["Noto Sans CJK KR", "Noto Sans KR", "Malgun Gothic", "Apple SD Gothic Neo"],
        ["zh-Hans"] = ["Noto Sans CJK SC", "Noto Sans SC", "Microsoft YaHei", "PingFang SC"],
        ["zh-Hant"] = ["Noto Sans CJK TC", "Noto Sans TC", "Microsoft JhengHei", "PingFang TC"],
        ["th"] = ["Noto Sans Thai", "Leelawadee UI", "Thonburi"],
    };

    private static readonly Dictionary<(string Family, bool Bold), FontFace?> ByFamily = [];
    private static readonly Dictionary<FontWeight, FontFace> Own = [];
    private static readonly Dictionary<(int Character, bool Bold, string Language), FontFace> Found = [];
    private static readonly Lock Access = new();

    /// <summary>What language the game speaks, as "en", "ko", "zh-Hans", "zh-Hant" or "th".</summary>
    public static string Language { get; set; } = "en";

    /// <summary>Reads the game's own font ahead of its first use, on any thread.</summary>
    public static void Load()
    {
        foreach (var weight in Enum.GetValues<FontWeight>())
            For(' ', weight);
    }

    internal static FontFace For(int character, FontWeight weight)
    {
        lock (Access)
        {
            if (!Own.TryGetValue(weight, out var own))
                Own[weight] = own = new FontFace(InterFont.Load(weight));
            if (character < 0x250)
                return own;
            var key = (character, weight >= FontWeight.SemiBold, Language);
            if (!Found.TryGetValue(key, out var face))
                Found[key] = face = own.Has(character) ? own : Search(character, key.Item2) ?? own;
            return face;
        }
    }

    private static FontFace? Search(int character, bool bold)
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

        // The system may answer with another font when it lacks this one.
        var isIt = typeface != null && typeface.FamilyName.StartsWith(family, StringComparison.OrdinalIgnoreCase);
        return ByFamily[(family, bold)] = isIt ? new FontFace(typeface!) : null;
    }
}
