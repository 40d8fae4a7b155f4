using Kiv.Common;
using Kiv.Tables.Texts;

namespace Kiv.Tables;

/// <summary>Finds all table classes in this assembly, loads the tables, and returns them by type.</summary>
public sealed class DataTableLoader
{
    private readonly List<TableDataBase> _registered = [];
    private readonly List<TableDataBase> _preLoaded = [];

    private DataTableLoader()
    {
    }

    public static DataTableLoader Instance { get; } = new();

    /// <summary>The source of the tables' texts. Several threads read from it at the same time.</summary>
    public ITextSource Texts { get; set; } = new FolderTextSource();

    public IReadOnlyList<TableDataBase> Tables => _registered;

    /// <summary>Whether the tables have been loaded by <see cref="Initialized"/> and nobody has changed them since.</summary>
    public bool IsLoaded { get; private set; }

    /// <summary>The first fault of a table that couldn't be read to its end; null if there is none. A server must not start with such a table.</summary>
    public TableFault? Fault => _registered.Where(static table => !table.IsWhole).SelectMany(static table => table.Faults).FirstOrDefault();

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
        // Tables whose constructor has arguments are loaded by the code that uses them.
        var tables = ReflectionHelper.GetInstanceList<TableDataBase>();
        tables.RemoveAll(table => _preLoaded.Exists(given => given.GetType() == table.GetType()));
        var loaded = new bool[tables.Count];
        // The tables can load at the same time, because none of them needs another one while it loads.
        Parallel.For(0, tables.Count, i => loaded[i] = Load(tables[i]));
        Replace([.. tables.Where((_, i) => loaded[i]), .. _preLoaded]);
        _preLoaded.Clear();
        IsLoaded = true;
    }

    public T? GetDataTable<T>() where T : Table<T> => Table<T>.Get();

    public bool IsLoadedDataTable(Type type) => _registered.Exists(table => table.GetType() == type);

    /// <summary>Registers a table that has its rows already. The next <see cref="Initialized"/> keeps this table and doesn't load it.</summary>
    public void PushPreLoadedTable<T>(T table) where T : Table<T>
    {
        SetTableData(table);
        _preLoaded.RemoveAll(static given => given is T);
        _preLoaded.Add(table);
    }

    /// <summary>Returns the language whose rows are used in tables that have a separate list of rows for each language.</summary>
    public static SystemLanguage GetCurrentLanguage() => I18N.Locale switch
    {
        I18N.Localization.kKorean => SystemLanguage.Korean,
        I18N.Localization.kSimplifiedChinese => SystemLanguage.ChineseSimplified,
        I18N.Localization.kTraditionalChinese => SystemLanguage.ChineseTraditional,
        // The game doesn't have Spanish and Portuguese.
        I18N.Localization.kEnglish or I18N.Localization.kSpanish or I18N.Localization.kPortuguese => SystemLanguage.English,
        I18N.Localization.kVietnamese => SystemLanguage.Vietnamese,
        I18N.Localization.kThai => SystemLanguage.Thai,
        I18N.Localization.kIndonesian => SystemLanguage.Indonesian,
        _ => SystemLanguage.Unknown,
    };

    /// <summary>Knows only Korean, Chinese and English. Use <see cref="I18N.ToJOVType"/> for all languages.</summary>
    public static I18N.Localization ConvertLocalization(SystemLanguage language) => language switch
    {
        SystemLanguage.Chinese => I18N.Localization.kSimplifiedChinese,
        SystemLanguage.English => I18N.Localization.kEnglish,
        _ => I18N.Localization.kKorean,
    };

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
            SetTableData(!table.IsWhole && old.GetValueOrDefault(table.GetType()) is { IsWhole: true } sound ? sound : table);
        foreach (var table in old.Values.Except(_registered))
            table.Unregister();
    }
}
