namespace Kiv.Client.Util;

/// <summary>The language at the start of the program.</summary>
public static class GameLanguage
{
    /// <summary>Uses the language that the player had last, or English until one is chosen. Call it before the tables are loaded.</summary>
    public static void Restore()
    {
        if (I18N.IsInitializedLocale)
            return;
        I18N.IsInitializedLocale = true;
        var language = DevicePreferences.Instance.Localization;
        I18N.Locale = language == I18N.Localization.kMaxLocal ? I18N.Localization.kEnglish : language;
    }

    /// <summary>Chooses a language if the player has none that the game offers.</summary>
    /// <param name="systemLanguages">The languages of the player's system, such as "ko-KR", with the preferred one first.</param>
    public static void Choose(IEnumerable<string> systemLanguages)
    {
        var preferences = DevicePreferences.Instance;
        var language = preferences.Localization;
        if (!CanBeChosen(language))
        {
            language = systemLanguages.Select(I18N.ToJOVType).FirstOrDefault(I18N.Localization.kEnglish);
            preferences.Localization = language = IsOffered(language) ? language : I18N.Localization.kEnglish;
        }
        I18N.Locale = language;
        I18N.IsInitializedLocale = true;
    }

    public static bool CanBeChosen(I18N.Localization language) => language != I18N.Localization.kMaxLocal && !I18N.IsDeprecated(language);

    /// <summary>Simplified Chinese is never chosen automatically. Players can select it in the settings.</summary>
    private static bool IsOffered(I18N.Localization language) => language != I18N.Localization.kSimplifiedChinese && CanBeChosen(language);
}
