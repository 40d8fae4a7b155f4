using System.Globalization;
using Kiv.Common;
using Kiv.Protocol;

namespace Kiv.Tables.Texts;

/// <summary>Finds texts in the player's language, by keys such as "COMMON:WORD_OK".</summary>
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

        /// <summary>The player hasn't chosen a language.</summary>
        kMaxLocal,
    }

    private static readonly string[] LowerNames =
        ["korean", "simplifiedchinese", "english", "traditionalchinese", "spanish", "portuguese", "vietnamese", "thai", "indonesian"];

    private static readonly CultureInfo CommaCulture = new("") { NumberFormat = { NumberDecimalSeparator = ",", NumberGroupSeparator = "." } };

    private static Localization _locale;

    /// <summary>Raised after <see cref="Locale"/> has changed.</summary>
    public static event Action? LocaleChanged;

    /// <summary>Raised when no table has a text that was asked for.</summary>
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

    /// <summary>The language's tag for fonts and for the order of names.</summary>
    public static string Tag => Locale switch
    {
        Localization.kKorean => "ko",
        Localization.kSimplifiedChinese => "zh-Hans",
        Localization.kTraditionalChinese => "zh-Hant",
        Localization.kSpanish => "es",
        Localization.kPortuguese => "pt",
        Localization.kVietnamese => "vi",
        Localization.kThai => "th",
        Localization.kIndonesian => "id",
        _ => "en",
    };

    /// <summary>How numbers are written in the player's language, such as 2.5 or 2,5.</summary>
    public static CultureInfo Culture => Locale is Localization.kIndonesian or Localization.kVietnamese or Localization.kSpanish or Localization.kPortuguese
        ? CommaCulture : CultureInfo.InvariantCulture;

    /// <summary>Whether the language was already chosen when the game started.</summary>
    public static bool IsInitializedLocale { get; set; }

    /// <summary>
    /// Returns the text of a key. If it isn't translated, returns the English text. If no table has the key,
    /// returns a readable form of the key.
    /// </summary>
    public static string Get(string key) => Get(key, Locale);

    public static string Get(string key, Localization locale) =>
        Find(key, locale) ?? Find(key, Localization.kEnglish) ?? Miss(key);

    /// <summary>Returns false if no table has the key. The text is then a readable form of the key.</summary>
    public static bool TryGetValue(string key, out string text)
    {
        var isKnown = Contains(key);
        text = isKnown ? Get(key) : StripKeyConvention(key);
        return isKnown;
    }

    public static bool Contains(string key) =>
        I18NAllTable.GetTableRow(key) != null || I18NMailTable.GetTableRow(key) != null || I18NBootupTable.GetTableRow(key) != null;

    /// <summary>
    /// Returns the text of a key, with its placeholders filled in. If the text has a fault, this is logged, and
    /// the arguments follow the text.
    /// </summary>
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

    /// <summary>Changes "COMMON:WORD_OK" to "WORD OK".</summary>
    public static string StripKeyConvention(string key) => key[(key.IndexOf(':') + 1)..].Replace('_', ' ');

    /// <summary>Returns the name of a language, written in the player's language.</summary>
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

    /// <summary>Returns true for languages that players can't choose any more.</summary>
    public static bool IsDeprecated(Localization locale) => locale is Localization.kSpanish or Localization.kPortuguese;

    /// <summary>Returns the number that the server has for a language. If none was chosen, it is that of English.</summary>
    public static LanguageType ToServerType(Localization locale) =>
        locale is >= 0 and < Localization.kMaxLocal ? (LanguageType)locale : LanguageType.LT_ENGLISH;

    public static Localization ToClientType(LanguageType language) =>
        (Localization)language is >= 0 and < Localization.kMaxLocal ? (Localization)language : Localization.kEnglish;

    /// <summary>Returns the language for a name from the system, such as "ko-KR" or "zh_TW".</summary>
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

    /// <summary>Returns the ending of the table files for a language. Returns null if no language was chosen.</summary>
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
