namespace Kiv.Tables;

/// <summary>Keeps the one loaded table of each table class.</summary>
public abstract class Table<TSelf>(string sourceName, string serverFileName) : TableDataBase(sourceName, serverFileName)
    where TSelf : Table<TSelf>
{
    // PERF: tables are needed many times a frame. A static field of a generic class is faster than a dictionary by type.
    private static TSelf? _registered;

    /// <summary>The ending of the file name, for example for one language.</summary>
    public static string? FilePostfix { get; set; }

    private protected sealed override string? Postfix => FilePostfix;

    /// <summary>Returns the loaded table, or null if it isn't loaded yet.</summary>
    public static TSelf? Get() => _registered;

    internal sealed override void Register() => _registered = (TSelf)this;

    internal sealed override void Unregister()
    {
        if (_registered == this)
            _registered = null;
    }
}
