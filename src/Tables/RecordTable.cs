using System.Text.Json;

namespace Kiv.Tables;

/// <summary>
/// A table that is one record, never absent: before a text is loaded it holds the defaults. The text is an object;
/// the record stands under its member of that name, or is the whole object when no name is given.
/// </summary>
public abstract class RecordTable<TSelf, TRow>(string sourceName, string serverFileName, string? member = null)
    : Table<TSelf>(sourceName, serverFileName)
    where TSelf : RecordTable<TSelf, TRow>
    where TRow : class, new()
{
    private bool _isLoaded;

    public TRow Row { get; private set; } = new();

    public sealed override IEnumerable<object> AllRows => [Row];

    public sealed override Type RowType => typeof(TRow);

    internal sealed override bool HasRows => _isLoaded;

    /// <summary>A table of the caller's own, whose row may be changed.</summary>
    public TSelf Copy()
    {
        var copy = (TSelf)MemberwiseClone();
        copy.Row = JsonSerializer.Deserialize<TRow>(JsonSerializer.SerializeToUtf8Bytes(Row))!;
        return copy;
    }

    private protected sealed override void Parse(ReadOnlySpan<byte> utf8, bool isMore)
    {
        Row = TableJson.ReadRecord<TRow>(utf8, member);
        _isLoaded = true;
    }

    public sealed override bool HasKey(object key) => false;
}
