using Kiv.Tables.Texts;

namespace Kiv.Tables;

/// <summary>A table with a separate list of rows for each language. Other code sees only the rows for the player's language.</summary>
public abstract class LanguageTable<TSelf, TRow>(string sourceName, string serverFileName)
    : RecordTable<TSelf, LanguageLists<TRow>>(sourceName, serverFileName)
    where TSelf : LanguageTable<TSelf, TRow>
    where TRow : class
{
    /// <summary>The rows in the player's language. If there are none, the English ones.</summary>
    public IReadOnlyList<TRow> Rows => Row[I18N.Locale] is { Length: > 0 } rows ? rows : Row.English;

    public TRow? GetRow(int index) => index >= 0 && index < Rows.Count ? Rows[index] : null;

    /// <summary>Returns a row of the loaded table by its index. If the table or the row is missing, returns null.</summary>
    public static TRow? GetTableRow(int index) => Get()?.GetRow(index);
}

public sealed class LanguageLists<TRow>
{
    public TRow[] Korean { get; init; } = [];
    public TRow[] ChineseSimplified { get; init; } = [];
    public TRow[] English { get; init; } = [];
    public TRow[] ChineseTraditional { get; init; } = [];
    public TRow[] Spanish { get; init; } = [];
    public TRow[] Portuguese { get; init; } = [];
    public TRow[] Thai { get; init; } = [];
    public TRow[] Vietnamese { get; init; } = [];
    public TRow[] Indonesian { get; init; } = [];

    public TRow[] this[I18N.Localization locale] => locale switch
    {
        I18N.Localization.kKorean => Korean,
        I18N.Localization.kSimplifiedChinese => ChineseSimplified,
        I18N.Localization.kTraditionalChinese => ChineseTraditional,
        I18N.Localization.kThai => Thai,
        I18N.Localization.kVietnamese => Vietnamese,
        I18N.Localization.kIndonesian => Indonesian,
        // The game doesn't have Spanish and Portuguese.
        _ => English,
    };
}
