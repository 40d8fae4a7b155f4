using Kiv.Common;

namespace Kiv.Tables;

/// <summary>Finds every table class of this assembly, loads them and keeps them by type.</summary>
public sealed class DataTableLoader
{
    private static readonly Type[] Types =
    [
        // Tables that need constructor arguments are loaded by their users.
        .. typeof(TableDataBase).Assembly.GetTypes()
            .Where(static type => type.IsSubclassOf(typeof(TableDataBase)) && !type.IsAbstract && type.GetConstructor([]) != null),
    ];

    private readonly List<TableDataBase> _registered = [];

    private DataTableLoader()
    {
    }

    public static DataTableLoader Instance { get; } = new();

    /// <summary>Where table texts come from. Read from several threads at once.</summary>
    public ITextSource Texts { get; set; } = new FolderTextSource();

    public IReadOnlyList<TableDataBase> Tables => _registered;

    /// <summary>Whether all tables are those of the last <see cref="Initialized"/>.</summary>
    public bool IsLoaded { get; private set; }

    /// <summary>Where the texts that a server sent are kept; null keeps none.</summary>
    public string? CacheFolder { get; private set; }

    /// <summary>Set at boot, after the device id. Tables that are loaded already take their copies from there at once.</summary>
    public void UseCache(string? folder)
    {
        CacheFolder = folder;
        foreach (var table in _registered.Where(static table => table.IsCached || File.Exists(table.GetLocalCacheFilePath())))
            Load(table);
    }

    /// <summary>Back to the built-in rows and no cache, for the next program in the same process.</summary>
    public void Restore()
    {
        UseCache(null);
        foreach (var table in _registered.Where(static table => table.IsChanged))
            Load(table);
    }

    /// <summary>The SHA-256 of the table's present text; null when the table is absent.</summary>
    public byte[]? GetEncryptionLocalFileHash<T>() where T : Table<T> =>
        GetDataTable<T>() is { } table ? EncryptionUtility.Sha256Sum(table.GetLocalFileBytes()) : null;

    /// <summary>Loads every table anew. A table whose text is missing is absent afterwards.</summary>
    public void Initialized()
    {
        var tables = Array.ConvertAll(Types, static type => (TableDataBase)Activator.CreateInstance(type)!);
        var loaded = new bool[tables.Length];
        // No table reads another while it loads.
        Parallel.For(0, tables.Length, i => loaded[i] = Load(tables[i]));
        Replace(tables.Where((_, i) => loaded[i]));
        IsLoaded = true;
    }

    public T? GetDataTable<T>() where T : Table<T> => Table<T>.Get();

    /// <summary>Deletes what servers have sent. The rows stay until the tables are loaded again.</summary>
    public void DeleteAllTableCacheFile()
    {
        if (_registered.Count == 0)
            Initialized();
        _registered.ForEach(static table => table.DeleteCacheFile());
    }

    /// <summary>Registers one table, in place of an earlier one of its type.</summary>
    public void SetTableData(TableDataBase table)
    {
        IsLoaded = false;
        _registered.RemoveAll(other => other.GetType() == table.GetType());
        _registered.Add(table);
        table.Register();
    }

    // One unreadable table must not keep the others from loading.
    private static bool Load(TableDataBase table)
    {
        try
        {
            return table.LoadData();
        }
        catch (Exception error)
        {
            table.Fail(error);
            return true;
        }
    }

    private void Replace(IEnumerable<TableDataBase> tables)
    {
        var old = _registered.ToDictionary(table => table.GetType());
        _registered.Clear();
        foreach (var table in tables)
            SetTableData(!table.IsWhole && old.TryGetValue(table.GetType(), out var sound) ? sound : table);
        foreach (var table in old.Values.Except(_registered))
            table.Unregister();
    }
}
