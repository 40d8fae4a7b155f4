namespace Kiv.Tables.Texts;

/// <summary>A text in all languages. It is null for a language without a translation.</summary>
public sealed class TextData
{
    public string Key { get; init; } = "";
    public string? English { get; init; }
    public string? Korean { get; init; }
    public string? SimplifiedChinese { get; init; }
    public string? TraditionalChinese { get; init; }
    public string? Vietnamese { get; init; }
    public string? Thai { get; init; }
    public string? Indonesian { get; init; }
    public string? Spanish { get; init; }
    public string? Portuguese { get; init; }

    /// <summary>
    /// Whether the text is a name. It can then be the same in several languages, and the checks don't report a missing translation.
    /// </summary>
    public bool IsName { get; init; }

    /// <summary>Returns the text in a language. Line breaks can be written as "\n" in the table.</summary>
    public string? this[I18N.Localization locale] => Column(locale)?.Replace("\\n", "\n");

    private string? Column(I18N.Localization locale) => locale switch
    {
        I18N.Localization.kKorean => Korean,
        I18N.Localization.kSimplifiedChinese => SimplifiedChinese,
        I18N.Localization.kEnglish => English,
        I18N.Localization.kTraditionalChinese => TraditionalChinese,
        I18N.Localization.kSpanish => Spanish,
        I18N.Localization.kPortuguese => Portuguese,
        I18N.Localization.kVietnamese => Vietnamese,
        I18N.Localization.kThai => Thai,
        I18N.Localization.kIndonesian => Indonesian,
        _ => "",
    };
}

/// <summary>All texts of the game. Each category of keys has its own file.</summary>
public sealed class I18NAllTable() : KeyedTable<I18NAllTable, string, TextData>("I18N_All", "vk_i18n_all.json", row => row.Key);

/// <summary>Texts that are needed before the other tables are loaded.</summary>
public sealed class I18NBootupTable() : KeyedTable<I18NBootupTable, string, TextData>("I18N_Bootup", "vk_I18_nbootup.json", row => row.Key);

/// <summary>The texts of the server's letters. The server sends only their keys.</summary>
[MayBeEmpty("Letters are worded among the other texts.")]
public sealed class I18NMailTable() : KeyedTable<I18NMailTable, string, TextData>("I18N_Mail", "vk_I18_nmail.json", row => row.Key);
