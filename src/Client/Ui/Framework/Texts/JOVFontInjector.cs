using Kiv.Engine.Templates;
using Kiv.Engine.Text;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>Shows the text on the same object in the default font of the player's language. It doesn't follow later changes of the language.</summary>
[TemplateKind("fontinjector")]
public sealed class JOVFontInjector : Component
{
    protected override void OnCreate() => Object.Get<Label>()?.Font = JOVDefaultControls.GetDefaultFont(I18N.Locale);
}

public static partial class JOVDefaultControls
{
    private const string FontFolder = "UI/Fonts/";

    /// <summary>The default font of each language, in the order of <see cref="I18N.Localization"/>.</summary>
    public static FontFile?[] DefaultFonts => [.. EnumUtility.GetEnumEntries<I18N.Localization>().SkipLast(1).Select(GetDefaultFont)];

    /// <summary>Returns the language's own font. If it has none, returns the font that such languages share.</summary>
    public static FontFile? GetDefaultFont(I18N.Localization locale) =>
        JOVResources.Load<FontFile>(FontFolder + locale) ?? JOVResources.Load<FontFile>(FontFolder + "kDefault");

    /// <summary>Frees the memory of all fonts and letters. They are loaded again when a text next needs them.</summary>
    public static void ReleaseAllFonts()
    {
        Fonts.Release();
        Host.Current.Graphics.Renderer?.ReleaseGlyphs();
    }
}
