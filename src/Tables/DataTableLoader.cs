using Kiv.Common;

namespace Kiv.Tables;

/// <summary>
/// The tables that one part of the program brings. <paramref name="PostProcess"/> runs after the tables of all sets are
/// loaded, in the order of the sets; <paramref name="Prepare"/> runs before.
/// </summary>
public sealed record TableSet(Func<TableDataBase[]> Create, Action[] PostProcess, Action? Prepare = null);

/// <summary>Loads the tables of the program and keeps them by type.</summary>
public sealed class DataTableLoader
{
    private readonly List<TableSet> _sets = [];
    private readonly List<TableDataBase> _registered = [];
    private bool _isInitializing;

    private DataTableLoader()
    {
    }

    public static DataTableLoader Instance { get; } = new();

    /// <summary>Where table texts come from. Read from several threads at once.</summary>
    public ITextSource Texts { get; set; } = new FolderTextSource();

    public IReadOnlyList<TableDataBase> Tables => _registered;

    /// <summary>Adds tables to those that <see cref="Initialized"/> loads. Adding a set again changes nothing.</summary>
    public void AddSet(TableSet set)
    {
        if (!_sets.Contains(set))
            _sets.Add(set);
    }

    /// <summary>Loads every table anew. A table whose text is missing is absent afterwards.</summary>
    public void Initialized()
    {
        if (_isInitializing)
            return;
        _isInitializing = true;
        try
        {
            foreach (var set in _sets)
                set.Prepare?.Invoke();
            var tables = _sets.SelectMany(set => set.Create()).ToArray();
            var loaded = new bool[tables.Length];
            // No table reads another while it loads.
            Parallel.For(0, tables.Length, i => loaded[i] = tables[i].LoadData());
            Replace(tables.Where((_, i) => loaded[i]));
            PostProcessInitializeDataTable();
        }
        finally
        {
            _isInitializing = false;
        }
    }

    public void PostProcessInitializeDataTable()
    {
        if (_registered.Count == 0)
            return;
        foreach (var step in _sets.SelectMany(set => set.PostProcess))
            step();
    }

    public T? GetDataTable<T>() where T : Table<T> => Table<T>.Get();

    /// <summary>Registers one table, in place of an earlier one of its type.</summary>
    public void SetTableData(TableDataBase table)
    {
        _registered.RemoveAll(other => other.GetType() == table.GetType());
        _registered.Add(table);
        table.Register();
    }

    private void Replace(IEnumerable<TableDataBase> tables)
    {
        var old = _registered.ToDictionary(table => table.GetType());
        _registered.Clear();
        foreach (var table in tables)
        {
            SetTableData(!table.IsWhole && old.TryGetValue(table.GetType(), out var sound) ? sound : table);
        }
        foreach (var table in old.Values.Except(_registered))
            table.Unregister();
    }
}
