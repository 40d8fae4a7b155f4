namespace Kiv.Tables;

/// <summary>A table whose rows have keys. If several rows have the same key, the first one counts.</summary>
public abstract class KeyedTable<TSelf, TKey, TRow>(string sourceName, string serverFileName, Func<TRow, TKey> keyOf)
    : Table<TSelf>(sourceName, serverFileName)
    where TSelf : KeyedTable<TSelf, TKey, TRow>
    where TKey : notnull
    where TRow : class
{
    private OrderedDictionary<TKey, TRow> _rows = [];
    private IReadOnlyList<int> _repeatedRows = [];
    private List<TRow>? _parsed;

    /// <summary>The rows, in the order of the file.</summary>
    public IReadOnlyList<TRow> Rows => _rows.Values;

    public IReadOnlyList<TKey> Keys => _rows.Keys;

    public sealed override IEnumerable<object> AllRows => _rows.Values;

    public sealed override Type RowType => typeof(TRow);

    public sealed override IReadOnlyList<int> RepeatedRows => _repeatedRows;

    internal sealed override bool HasRows => _rows.Count > 0;

    public TRow? GetRow(TKey key) => _rows.GetValueOrDefault(key);

    /// <summary>Returns a row of the loaded table. If the table or the row is missing, returns null.</summary>
    public static TRow? GetTableRow(TKey key) => Get()?.GetRow(key);

    /// <summary>Replaces all rows.</summary>
    protected void SetRows(IEnumerable<TRow> rows)
    {
        var byKey = new OrderedDictionary<TKey, TRow>();
        var repeated = new List<int>();
        foreach (var (index, row) in rows.Index())
            if (!byKey.TryAdd(keyOf(row), row))
                repeated.Add(index);
        (_rows, _repeatedRows) = (byKey, repeated);
        OnRowsReplaced();
    }

    /// <summary>Called when the rows have changed. A table with other lists of its rows can build them here.</summary>
    protected virtual void OnRowsReplaced()
    {
    }

    private protected sealed override void Parse(ReadOnlySpan<byte> utf8, bool isMore) =>
        TableJson.ReadRows<TRow>(utf8, HasRows && !isMore, rows => (_parsed ??= isMore ? [.. Rows] : []).AddRange(rows));

    private protected sealed override void TakeParsed()
    {
        if (_parsed != null)
            SetRows(_parsed);
        _parsed = null;
    }

    public sealed override bool HasKey(object key) => key is TKey typed && _rows.ContainsKey(typed);
}
