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
            preferences.Localization = language = systemLanguages.Select(I18N.ToJOVType).FirstOrDefault(IsOffered, I18N.Localization.kEnglish);
        I18N.Locale = language;
        I18N.IsInitializedLocale = true;
    }

    public static bool CanBeChosen(I18N.Localization language) => language != I18N.Localization.kMaxLocal && !I18N.IsDeprecated(language);

    /// <summary>Simplified Chinese waits in the settings for players who want it.</summary>
    private static bool IsOffered(I18N.Localization language) => language != I18N.Localization.kSimplifiedChinese && CanBeChosen(language);
}
