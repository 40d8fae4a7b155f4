using Kiv.Common;

namespace Kiv.Tables;

/// <summary>Finds all table classes in this assembly, loads the tables, and returns them by type.</summary>
public sealed class DataTableLoader
{
    private static readonly Type[] Types =
    [
        // Tables whose constructor has arguments are loaded by the code that uses them.
        .. typeof(TableDataBase).Assembly.GetTypes()
            .Where(static type => type.IsSubclassOf(typeof(TableDataBase)) && !type.IsAbstract && type.GetConstructor([]) != null),
    ];

    private readonly List<TableDataBase> _registered = [];

    private DataTableLoader()
    {
    }

    public static DataTableLoader Instance { get; } = new();

    /// <summary>The source of the tables' texts. Several threads read from it at the same time.</summary>
    public ITextSource Texts { get; set; } = new FolderTextSource();

    public IReadOnlyList<TableDataBase> Tables => _registered;

    /// <summary>Whether the tables have been loaded by <see cref="Initialized"/> and nobody has changed them since.</summary>
    public bool IsLoaded { get; private set; }

    /// <summary>The folder for the tables that a server has sent. If it is null, they aren't stored.</summary>
    public string? CacheFolder { get; private set; }

    /// <summary>
    /// Sets the folder. Call this when the program starts, after the device id was set. Tables that are already loaded are read
    /// again if the folder has a copy.
    /// </summary>
    public void UseCache(string? folder)
    {
        CacheFolder = folder;
        foreach (var table in _registered.Where(static table => table.IsCached || File.Exists(table.GetLocalCacheFilePath())))
            Load(table);
    }

    /// <summary>Goes back to the built-in tables without a cache, for the next program in the same process.</summary>
    public void Restore()
    {
        UseCache(null);
        foreach (var table in _registered.Where(static table => table.IsChanged))
            Load(table);
    }

    /// <summary>Returns the SHA-256 of the table's present text, or null if there is no such table.</summary>
    public byte[]? GetEncryptionLocalFileHash<T>() where T : Table<T> =>
        GetDataTable<T>() is { } table ? EncryptionUtility.Sha256Sum(table.GetLocalFileBytes()) : null;

    /// <summary>Loads all tables again. If the text of a table is missing, the table doesn't exist afterwards.</summary>
    public void Initialized()
    {
        var tables = Array.ConvertAll(Types, static type => (TableDataBase)Activator.CreateInstance(type)!);
        var loaded = new bool[tables.Length];
        // This is possible because no table needs another one while it loads.
        Parallel.For(0, tables.Length, i => loaded[i] = Load(tables[i]));
        Replace(tables.Where((_, i) => loaded[i]));
        IsLoaded = true;
    }

    public T? GetDataTable<T>() where T : Table<T> => Table<T>.Get();

    /// <summary>Deletes the tables that servers have sent. Their rows are used until the tables are loaded again.</summary>
    public void DeleteAllTableCacheFile()
    {
        if (_registered.Count == 0)
            Initialized();
        _registered.ForEach(static table => table.DeleteCacheFile());
    }

    /// <summary>Adds a table. It replaces an earlier one of the same type.</summary>
    public void SetTableData(TableDataBase table)
    {
        IsLoaded = false;
        _registered.RemoveAll(other => other.GetType() == table.GetType());
        _registered.Add(table);
        table.Register();
    }

    // If one table can't be read, the others must still be loaded.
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
