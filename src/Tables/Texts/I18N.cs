using System.Globalization;
using Kiv.Common;
using Kiv.Protocol;

namespace Kiv.Tables.Texts;

/// <summary>Texts in the language of the player, by keys such as "COMMON:WORD_OK".</summary>
public static class I18N
{
    public enum Localization
    {
        kKorean,
        kSimplifiedChinese,
        kEnglish,
        kTraditionalChinese,
        kSpanish,
        kPortuguese,
        kVietnamese,
        kThai,
        kIndonesian,

        /// <summary>No language was chosen.</summary>
        kMaxLocal,
    }

    private static readonly string[] LowerNames =
        ["korean", "simplifiedchinese", "english", "traditionalchinese", "spanish", "portuguese", "vietnamese", "thai", "indonesian"];

    private static readonly CultureInfo CommaCulture = new("") { NumberFormat = { NumberDecimalSeparator = ",", NumberGroupSeparator = "." } };

    private static Localization _locale;

    /// <summary>Raised after <see cref="Locale"/> has changed.</summary>
    public static event Action? LocaleChanged;

    /// <summary>Raised when a text is asked for that no table has.</summary>
    public static event Action<string>? KeyMissed;

    public static Localization Locale
    {
        get => _locale;
        set
        {
            if (_locale == value)
                return;
            _locale = value;
            LocaleChanged.SafeInvoke();
        }
    }

    /// <summary>How numbers are written in the player's language: 2.5 or 2,5.</summary>
    public static CultureInfo Culture => Locale is Localization.kIndonesian or Localization.kVietnamese or Localization.kSpanish or Localization.kPortuguese
        ? CommaCulture : CultureInfo.InvariantCulture;

    /// <summary>Whether the launch has chosen the language already.</summary>
    public static bool IsInitializedLocale { get; set; }

    /// <summary>The text of the key; an untranslated one in English, and the readable form of a key that no table has.</summary>
    public static string Get(string key) => Get(key, Locale);

    public static string Get(string key, Localization locale) =>
        Find(key, locale) ?? Find(key, Localization.kEnglish) ?? Miss(key);

    /// <summary>False when no table has the key; the text is then its readable form.</summary>
    public static bool TryGetValue(string key, out string text)
    {
        var isKnown = Contains(key);
        text = isKnown ? Get(key) : StripKeyConvention(key);
        return isKnown;
    }

    public static bool Contains(string key) =>
        I18NAllTable.GetTableRow(key) != null || I18NMailTable.GetTableRow(key) != null || I18NBootupTable.GetTableRow(key) != null;

    /// <summary>The text of the key with its placeholders filled in; a bad text is logged and followed by the arguments.</summary>
    public static string Format(string key, params ReadOnlySpan<object?> args)
    {
        var text = Get(key);
        try
        {
            return string.Format(Culture, text, args);
        }
        catch (FormatException e)
        {
            Debug.LogError($"{key} in {Locale}: {e.Message}");
            return string.Join(' ', [text, .. args]);
        }
    }

    /// <inheritdoc cref="Format"/>
    public static string GetFormatted(string key, params ReadOnlySpan<object?> args) => Format(key, args);

    /// <summary>"COMMON:WORD_OK" gives "WORD OK".</summary>
    public static string StripKeyConvention(string key) => key[(key.IndexOf(':') + 1)..].Replace('_', ' ');

    /// <summary>The name of a language, in the language of the player.</summary>
    public static string GetName(Localization locale) => locale switch
    {
        Localization.kKorean => Get("SETTINGS:WORD_LANGUAGE_KOREAN"),
        Localization.kSimplifiedChinese => Get("SETTINGS:WORD_LANGUAGE_SIMPLIFIEDCHINESE"),
        Localization.kEnglish => Get("SETTINGS:WORD_LANGUAGE_ENGLISH"),
        Localization.kTraditionalChinese => Get("SETTINGS:WORD_LANGUAGE_TRADITIONALCHINESE"),
        Localization.kSpanish => Get("SETTINGS:WORD_LANGUAGE_SPANISH"),
        Localization.kPortuguese => Get("SETTINGS:WORD_LANGUAGE_PORTUGUES"),
        Localization.kVietnamese => Get("SETTINGS:WORD_LANGUAGE_VIETNAMESE"),
        Localization.kThai => Get("SETTINGS:WORD_LANGUAGE_THAI"),
        Localization.kIndonesian => Get("SETTINGS:WORD_LANGUAGE_INDONESIAN"),
        _ => "",
    };

    /// <summary>Languages that players can no longer choose.</summary>
    public static bool IsDeprecated(Localization locale) => locale is Localization.kSpanish or Localization.kPortuguese;

    /// <summary>The server's number of a language; English when none was chosen.</summary>
    public static LanguageType ToServerType(Localization locale) =>
        locale is >= 0 and < Localization.kMaxLocal ? (LanguageType)locale : LanguageType.LT_ENGLISH;

    public static Localization ToClientType(LanguageType language) =>
        (Localization)language is >= 0 and < Localization.kMaxLocal ? (Localization)language : Localization.kEnglish;

    /// <summary>The language of a system locale such as "ko-KR" or "zh_TW".</summary>
    public static Localization ToJOVType(string name)
    {
        var parts = name.Split('-', '_', '.');
        return parts[0].ToLowerInvariant() switch
        {
            "ko" => Localization.kKorean,
            "zh" => parts.Skip(1).Any(part => part.ToUpperInvariant() is "TW" or "HK" or "MO" or "HANT")
                ? Localization.kTraditionalChinese
                : Localization.kSimplifiedChinese,
            "es" => Localization.kSpanish,
            "pt" => Localization.kPortuguese,
            "vi" => Localization.kVietnamese,
            "th" => Localization.kThai,
            "id" or "in" => Localization.kIndonesian,
            _ => Localization.kEnglish,
        };
    }

    /// <summary>The name that table files of the language end in; null when no language is chosen.</summary>
    public static string? GetLowerStringFromLocale(Localization locale) =>
        LowerNames.GetOrDefault((int)locale);

    public static Localization? GetLocaleFromString(string? name)
    {
        var index = Array.IndexOf(LowerNames, name?.ToLowerInvariant());
        return index < 0 ? null : (Localization)index;
    }

    private static string Miss(string key)
    {
        KeyMissed?.Invoke(key);
        return StripKeyConvention(key);
    }

    private static string? Find(string key, Localization locale) =>
        I18NAllTable.GetTableRow(key)?[locale] ?? I18NMailTable.GetTableRow(key)?[locale] ?? I18NBootupTable.GetTableRow(key)?[locale];
}
