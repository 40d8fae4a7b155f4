namespace Kiv.Tables;

/// <summary>Gives each table class its own registered instance and its own file postfix.</summary>
public abstract class Table<TSelf>(string sourceName, string serverFileName) : TableDataBase(sourceName, serverFileName)
    where TSelf : Table<TSelf>
{
    // PERF: tables are looked up many times a frame; a static field of the generic class needs no map by type.
    private static TSelf? _registered;

    /// <summary>Selects a variant of the table's text, such as one language.</summary>
    public static string? FilePostfix { get; set; }

    private protected sealed override string? Postfix => FilePostfix;

    /// <summary>The registered table, or null before it is loaded.</summary>
    public static TSelf? Get() => _registered;

    internal sealed override void Register() => _registered = (TSelf)this;

    internal sealed override void Unregister()
    {
        if (_registered == this)
            _registered = null;
    }
}
