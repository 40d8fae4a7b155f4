using System.Text;

namespace Kiv.Server;

/// <summary>
/// The tables that the server sends to clients whose own copy differs, which are those with a <see cref="ServedAttribute"/>. Those of the
/// shops can change while the server runs, so handlers must read them here and never by <c>ShopTable.Get()</c>. All others stay as they were
/// at the server's start, and handlers read them by their <c>Get()</c>.
/// </summary>
public sealed class ServedTables
{
    private readonly List<Entry> _entries =
    [
        .. ReflectionHelper.GetInstanceList<TableDataBase>().Where(static table => table.Served != null).OrderBy(static table => table.SourceName)
            .Select(static table => new Entry(table, table.Served!.CanReload ? null : table.ReadBuiltInText())),
    ];

    /// <summary>The names of the tables that <see cref="Reload"/> reads.</summary>
    public IEnumerable<string> Reloadable => _entries.Where(static entry => !entry.IsLasting).Select(static entry => entry.Name);

    /// <summary>Returns a table that <see cref="Reload"/> can change, and refuses all others.</summary>
    public T Get<T>() where T : TableDataBase => EntryOf<T>() is { IsLasting: false } entry
        ? (T)entry.Table : throw new ArgumentException($"{typeof(T).Name} can't be reloaded: take its Get().");

    public byte[] TextOf<T>() where T : TableDataBase => EntryOf<T>().Text;

    public byte[] HashOf<T>() where T : TableDataBase => EntryOf<T>().Hash;

    /// <summary>
    /// Replaces the table's text until the server stops, for example with this season's dates.
    /// References to the old table keep the old rows.
    /// </summary>
    public void Replace<T>(string text) where T : TableDataBase, new() =>
        _entries[_entries.IndexOf(EntryOf<T>())] = new Entry(new T(), Encoding.UTF8.GetBytes(text));

    /// <summary>Reads the built-in texts of the shops' tables again. If a text has faults, its table stays as it is. Returns all faults.</summary>
    public List<string> Reload()
    {
        var faults = new List<string>();
        for (var i = 0; i < _entries.Count; i++)
        {
            if (!_entries[i].IsLasting && _entries[i].ReadAnew(faults) is { } entry)
                _entries[i] = entry;
        }
        return faults;
    }

    /// <summary>Reads the texts of the lasting tables before anybody can change them.</summary>
    [Listener]
    private static void Begin(Call call, ServerStarted started) => call.Server.Service<ServedTables>();

    [Handler]
    private static SCCheckFile Check(Call call, CSCheckFile request)
    {
        var entries = call.Server.Service<ServedTables>()._entries;
        var place = entries.FindIndex(entry => entry.FileName == request.filename);
        Refusal.If(place < 0, EC_FILE_NOT_FOUND);
        if (!entries[place].IsLasting)
            call.Raise(new TableAsked(entries[place].Table));
        var entry = entries[place];
        return entry.Hash.AsSpan().SequenceEqual(request.file_hash)
            ? new() { file_hash = entry.Hash }
            : new() { result = EC_FILE_UPDATED, file_hash = entry.Hash, compressed_file_data = entry.CompressedText };
    }

    private Entry EntryOf<T>() => _entries.Find(entry => entry.Is<T>()) ?? throw new ArgumentException($"{typeof(T).Name} is not served: take its Get().");

    // PERF: each table is read and parsed at its first use, which makes the start faster.
    private sealed class Entry(TableDataBase table, byte[]? text = null)
    {
        private bool _isLoaded;

        public string FileName => table.GetServerFileName();
        public string Name => table.SourceName.ToLowerInvariant();

        /// <summary>Whether the table stays as it is until the server stops.</summary>
        public bool IsLasting { get; } = table.Served is not { CanReload: true };

        public byte[] Text => field ??= text ?? table.ReadBuiltInText() ?? throw new InvalidDataException($"There is no table {table.SourceName}.");
        public byte[] CompressedText => field ??= GZip.Compress(Text);
        public byte[] Hash => field ??= EncryptionUtility.Sha256Sum(Text);

        public TableDataBase Table
        {
            get
            {
                _isLoaded = _isLoaded || table.LoadDataFromText(Text);
                return _isLoaded ? table : throw new InvalidDataException($"The text of {table.SourceName} has a fault.");
            }
        }

        public bool Is<T>() => table is T;

        /// <summary>Returns null if the new text has a fault.</summary>
        public Entry? ReadAnew(List<string> faults)
        {
            var next = (TableDataBase)Activator.CreateInstance(table.GetType())!;
            if (next.ReadBuiltInText() is not { } fresh)
                faults.Add($"{table.SourceName}: there is no text.");
            else if (!next.LoadDataFromText(fresh))
                faults.AddRange(next.Faults.Select(fault => $"{fault}"));
            else if (next.RepeatedRows.Count > 0)
                faults.Add($"{table.SourceName}: {next.RepeatedRows.Count} rows have the key of an earlier row.");
            else
                return new Entry(next, fresh) { _isLoaded = true };
            return null;
        }
    }
}

/// <summary>A client is about to compare its copy of this table with the server's. Listeners may replace the table first.</summary>
public sealed record TableAsked(TableDataBase Table);
