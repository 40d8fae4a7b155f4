using System.Text;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Match;
using Kiv.Tables.Monster;

namespace Kiv.Server;

/// <summary>
/// The server's own copies of the tables that it sends to clients. Handlers must read these and never <c>ShopTable.Get()</c>, which belongs
/// to the client in the same process and may hold another server's rows.
/// </summary>
public sealed class ServedTables
{
    private readonly List<Entry> _entries =
    [
        new(new InGameConfigTable()), new(new BillingPIDTable()), new(new BillingShopItemTable()), new(new ShopTable()),
        new(new ConfigBubblePassTable()), new(new RewardBubblePassTable()), new(new MMShopTable()), new(new SeasonEventTable()),
    ];

    public T Get<T>() where T : TableDataBase => (T)EntryOf<T>().Table;

    public byte[] TextOf<T>() where T : TableDataBase => EntryOf<T>().Text;

    public byte[] HashOf<T>() where T : TableDataBase => EntryOf<T>().Hash;

    /// <summary>
    /// Replaces the table's text until the server stops, for example with this season's dates.
    /// References to the old table keep the old rows.
    /// </summary>
    public void Replace<T>(string text) where T : TableDataBase, new() =>
        _entries[_entries.IndexOf(EntryOf<T>())] = new Entry(new T(), Encoding.UTF8.GetBytes(text));

    /// <summary>Reads the built-in texts again. If a text has faults, its table stays as it is. Returns all faults.</summary>
    public List<string> Reload()
    {
        var faults = new List<string>();
        for (var i = 0; i < _entries.Count; i++)
        {
            if (_entries[i].ReadAnew(faults) is { } entry)
                _entries[i] = entry;
        }
        return faults;
    }

    [Handler]
    private static SCCheckFile Check(Call call, CSCheckFile request)
    {
        var entries = call.Server.Service<ServedTables>()._entries;
        var place = entries.FindIndex(entry => entry.FileName == request.filename);
        Refusal.If(place < 0, EC_FILE_NOT_FOUND);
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
