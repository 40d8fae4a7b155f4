namespace Kiv.Client.Util;

/// <summary>Chooses the language at the start of the program. Call it before the tables are loaded.</summary>
public static class GameLanguage
{
    /// <param name="systemLanguages">The languages of the player's system, such as "ko-KR", with the preferred one first.</param>
    public static void Choose(IEnumerable<string> systemLanguages)
    {
        var preferences = DevicePreferences.Instance;
        var language = preferences.Localization;
        if (!CanBeChosen(language))
            preferences.Localization = language = systemLanguages.Select(I18N.ToJOVType).FirstOrDefault(IsOffered, I18N.Localization.kEnglish);
        I18N.Locale = language;
        I18N.IsInitializedLocale = true;
    }

    public static bool CanBeChosen(I18N.Localization language) => language != I18N.Localization.kMaxLocal && !I18N.IsDeprecated(language);

    /// <summary>Simplified Chinese is never chosen automatically. Players can select it in the settings.</summary>
    private static bool IsOffered(I18N.Localization language) => language != I18N.Localization.kSimplifiedChinese && CanBeChosen(language);
}
