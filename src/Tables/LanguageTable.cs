namespace Kiv.Tables;

/// <summary>A table with a separate list of rows for each language. Other code sees only the rows for the player's language.</summary>
public abstract class LanguageTable<TSelf, TRow>(string sourceName, string serverFileName)
    : RecordTable<TSelf, LanguageLists<TRow>>(sourceName, serverFileName)
    where TSelf : LanguageTable<TSelf, TRow>
    where TRow : class
{
    /// <summary>The rows in the player's language. If there are none, the English ones.</summary>
    public IReadOnlyList<TRow> Rows => Row[DataTableLoader.GetCurrentLanguage()] is { Length: > 0 } rows ? rows : Row.English;

    public TRow? GetRow(int index) => index >= 0 && index < Rows.Count ? Rows[index] : null;

    /// <summary>Returns a row of the loaded table by its index. If the table or the row is missing, returns null.</summary>
    public static TRow? GetTableRow(int index) => Get()?.GetRow(index);
}

public sealed class LanguageLists<TRow>
{
    public TRow[] Korean { get; init => field = WithoutNull(value); } = [];
    public TRow[] ChineseSimplified { get; init => field = WithoutNull(value); } = [];
    public TRow[] English { get; init => field = WithoutNull(value); } = [];
    public TRow[] ChineseTraditional { get; init => field = WithoutNull(value); } = [];
    public TRow[] Spanish { get; init => field = WithoutNull(value); } = [];
    public TRow[] Portuguese { get; init => field = WithoutNull(value); } = [];
    public TRow[] Thai { get; init => field = WithoutNull(value); } = [];
    public TRow[] Vietnamese { get; init => field = WithoutNull(value); } = [];
    public TRow[] Indonesian { get; init => field = WithoutNull(value); } = [];

    public TRow[] this[SystemLanguage language] => language switch
    {
        SystemLanguage.Korean => Korean,
        SystemLanguage.ChineseSimplified => ChineseSimplified,
        SystemLanguage.ChineseTraditional => ChineseTraditional,
        SystemLanguage.Thai => Thai,
        SystemLanguage.Vietnamese => Vietnamese,
        SystemLanguage.Indonesian => Indonesian,
        _ => English,
    };

    private static TRow[] WithoutNull(TRow?[] rows) => [.. rows.OfType<TRow>()];
}

/// <summary>The languages that a device can be set to, as far as the game treats them differently.</summary>
public enum SystemLanguage { Unknown, Korean, Chinese, ChineseSimplified, ChineseTraditional, English, Vietnamese, Thai, Indonesian }
