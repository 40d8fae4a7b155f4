namespace Kiv.Tables;

/// <summary>A table without keys. It keeps all rows, in the order of the file.</summary>
public abstract class ListTable<TSelf, TRow>(string sourceName, string serverFileName) : Table<TSelf>(sourceName, serverFileName)
    where TSelf : ListTable<TSelf, TRow>
    where TRow : class
{
    private IReadOnlyList<TRow> _rows = [];

    public IReadOnlyList<TRow> Rows => _rows;

    public sealed override IEnumerable<object> AllRows => _rows;

    public sealed override Type RowType => typeof(TRow);

    internal sealed override bool HasRows => _rows.Count > 0;

    public TRow? GetRow(int index) => index >= 0 && index < _rows.Count ? _rows[index] : null;

    /// <summary>Returns a row of the loaded table by its index. If the table or the row is missing, returns null.</summary>
    public static TRow? GetTableRow(int index) => Get()?.GetRow(index);

    private protected sealed override void Parse(ReadOnlySpan<byte> utf8, bool isMore) =>
        TableJson.ReadRows<TRow>(utf8, HasRows && !isMore, rows => _rows = isMore ? [.. _rows, .. rows] : rows);

    public sealed override bool HasKey(object key) => false;
}
