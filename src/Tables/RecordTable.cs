using System.Text.Json;

namespace Kiv.Tables;

/// <summary>
/// A table with only one record. It always exists; until it is loaded, it has the default values. In the file the record is a member of the
/// main object, or the main object itself if no member is named.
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

    /// <summary>Returns a copy of the table. The caller can change its row.</summary>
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
