namespace Kiv.Client.Util;

/// <summary>Finds the language to begin with. Call it before the tables are loaded.</summary>
public static class GameLanguage
{
    /// <param name="systemLanguages">What the player's system speaks, the favourite first, such as "ko-KR".</param>
    public static void Choose(IEnumerable<string> systemLanguages)
    {
        var preferences = DevicePreferences.Instance;
        var language = preferences.Localization;
        if (!CanBeChosen(language))
            preferences.Localization = language = systemLanguages.Select(I18N.FromSystemLocale).FirstOrDefault(CanBeChosen, I18N.Localization.kEnglish);
        I18N.Locale = language;
        I18N.IsInitializedLocale = true;
    }

    // Simplified Chinese has texts, but is not offered.
    public static bool CanBeChosen(I18N.Localization language) =>
        language is not (I18N.Localization.kMaxLocal or I18N.Localization.kSimplifiedChinese) && !I18N.IsDeprecated(language);
}
