using Microsoft.Data.Sqlite;

namespace Kiv.Server;

/// <summary>The server can't start. The message is for the player: it gives the reason and names the file or the port.</summary>
public sealed class ServerStartException(string message, Exception? inner = null) : Exception(message, inner)
{
    /// <summary>True if another server uses the same accounts.</summary>
    public bool IsRunningAlready { get; init; }
}

/// <param name="Json">Null deletes the document.</param>
internal readonly record struct Change(StoredAttribute Place, string Key, byte[]? Json);

/// <summary>
/// The SQLite file with all documents, by kind and key, and a few values that are set when it is
/// created. Only one server can open it at a time.
/// </summary>
internal sealed class Database : IDisposable
{
    public const string FileName = "server.db", CopyName = "server-copy.db";

    /// <summary>The start of the name of the folder for uploaded files, which is beside the database.</summary>
    public const string FileFolderPrefix = "files-";

    private const int SchemaVersion = 1;
    private const int NoCheckpointOnClose = 1006;
    private const string Columns = "(kind TEXT NOT NULL, key TEXT NOT NULL, json TEXT NOT NULL, PRIMARY KEY (kind, key))";

    private readonly Dictionary<string, SqliteCommand> _commands = [];
    private readonly FileStream _lock;
    private readonly SqliteConnection _connection;

    public Database(string folder, bool waitsForDisk, DateTimeOffset now)
    {
        var path = Path.GetFullPath(Path.Combine(folder, FileName));
        _lock = Lock(path);
        _connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        try
        {
            Open(path, waitsForDisk, now);
            using var facts = Command("SELECT first_day, public_key, secret_key FROM world").ExecuteReader();
            facts.Read();
            FirstDay = DateTimeOffset.FromUnixTimeSeconds(facts.GetInt64(0));
            Keys = new KeyPair((byte[])facts[1], (byte[])facts[2]);
        }
        catch (Exception error)
        {
            // After a crash there is a log beside the file. A normal close would merge the log
            // into the file and delete it, so this prevents it.
            if (_connection.Handle != null)
                SQLitePCL.raw.sqlite3_db_config(_connection.Handle, NoCheckpointOnClose, 1, out _);
            Dispose();
            // A missing library doesn't mean that the accounts are damaged, so this error keeps its own message.
            if (error is ServerStartException or TypeInitializationException)
                throw;
            if (IsFull(error))
                throw new ServerStartException($"The accounts can't be kept in {path}, because the disk is full.", error);
            throw new ServerStartException($"The saved accounts in {path} can't be read ({error.Message}). "
                + $"Put back a copy of the folder {Path.GetDirectoryName(path)}, or move this folder away to begin anew.", error);
        }
    }

    public DateTimeOffset FirstDay { get; }
    public KeyPair Keys { get; }

    public byte[]? Read(StoredAttribute place, string key) =>
        (byte[]?)Command($"SELECT CAST(json AS BLOB) FROM {TableOf(place)} WHERE kind = $0 AND key = $1", place.Kind, key).ExecuteScalar();

    public IEnumerable<(string Key, byte[] Json)> ReadAll(StoredAttribute place)
    {
        using var reader = Command($"SELECT key, CAST(json AS BLOB) FROM {TableOf(place)} WHERE kind = $0", place.Kind).ExecuteReader();
        while (reader.Read())
            yield return (reader.GetString(0), (byte[])reader[1]);
    }

    public List<string> ListKeys(StoredAttribute place)
    {
        using var reader = Command($"SELECT key FROM {TableOf(place)} WHERE kind = $0", place.Kind).ExecuteReader();
        return ReadKeys(reader);
    }

    /// <summary>Returns at most this many keys, in ordinal order.</summary>
    public List<string> ListKeys(StoredAttribute place, string from, int most)
    {
        var sql = $"SELECT key FROM {TableOf(place)} WHERE kind = $0 AND key >= $1 ORDER BY key LIMIT $2";
        using var reader = Command(sql, place.Kind, from, most).ExecuteReader();
        return ReadKeys(reader);
    }

    /// <summary>
    /// How many more bytes of less important data the disk can take. Some room is always left for the accounts, since nobody could log in
    /// without it.
    /// </summary>
    public long GetRoom()
    {
        const long keptFree = 512L << 20;
        return Math.Max(0, new DriveInfo(Path.GetDirectoryName(_connection.DataSource)!).AvailableFreeSpace - keptFree);
    }

    /// <summary>Makes the file smaller if most of it is empty.</summary>
    public void Compact()
    {
        if ((long)Command("PRAGMA freelist_count").ExecuteScalar()! > (long)Command("PRAGMA page_count").ExecuteScalar()! / 2)
            Execute("VACUUM");
    }

    /// <summary>Copies everything into a file beside this one, and returns its path. Only the last copy is kept.</summary>
    public string Copy()
    {
        var copy = Path.Combine(Path.GetDirectoryName(_connection.DataSource)!, CopyName);
        var draft = copy + ".new";
        File.Delete(draft);
        try
        {
            Execute("VACUUM INTO $0", draft);
            File.Move(draft, copy, overwrite: true);
        }
        finally
        {
            File.Delete(draft);
        }
        return copy;
    }

    /// <summary>Whether a write has failed because the disk is full.</summary>
    public static bool IsFull(Exception error) => error is SqliteException { SqliteErrorCode: SQLitePCL.raw.SQLITE_FULL };

    /// <summary>Writes all changes or none. They are on the disk when this returns.</summary>
    public void Write(List<Change> changes)
    {
        if (changes.Count == 0)
            return;
        InTransaction(() =>
        {
            foreach (var (place, key, json) in changes)
            {
                if (json == null)
                    Execute($"DELETE FROM {TableOf(place)} WHERE kind = $0 AND key = $1", place.Kind, key);
                else
                    Execute($"REPLACE INTO {TableOf(place)} VALUES ($0, $1, CAST($2 AS TEXT))", place.Kind, key, json);
            }
        });
    }

    public void Dispose()
    {
        foreach (var command in _commands.Values)
            command.Dispose();
        _connection.Dispose();
        _lock.Dispose();
    }

    private static List<string> ReadKeys(SqliteDataReader reader)
    {
        var keys = new List<string>();
        while (reader.Read())
            keys.Add(reader.GetString(0));
        return keys;
    }

    private static string TableOf(StoredAttribute place) => place.IsTransient ? "temp.transients" : "documents";

    /// <summary>Locks the file against a second server. The system releases the lock when the process ends, even after a crash.</summary>
    private static FileStream Lock(string path)
    {
        try
        {
            var folder = Path.GetDirectoryName(path)!;
            // Other users of the computer get no access, since the file holds the server's secret key.
            if (OperatingSystem.IsWindows())
                Directory.CreateDirectory(folder);
            else
                Directory.CreateDirectory(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
            return new FileStream(path + ".lock", FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException error) when (IsLocked(error))
        {
            throw new ServerStartException($"Kiv is running already with the accounts in {path}. Close the other one first.", error)
            {
                IsRunningAlready = true,
            };
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            throw new ServerStartException($"The accounts can't be kept in {path}: {error.Message}", error);
        }
    }

    /// <summary>
    /// The error codes for a file that another process holds, on Linux, macOS and Windows. A read-only disk has a different code.
    /// </summary>
    private static bool IsLocked(IOException error) => (error.HResult & 0xFFFF) is 11 or 35 or 32 or 33;

    private void Open(string path, bool waitsForDisk, DateTimeOffset now)
    {
        // SQLite would create a new file here, and delete the log of the old one. But a log or a folder of uploads shows that there were
        // accounts.
        if (new FileInfo(path) is not { Exists: true, Length: > 0 } file && (new FileInfo(path + "-wal") is { Exists: true, Length: > 0 }
            || Directory.EnumerateDirectories(Path.GetDirectoryName(path)!, FileFolderPrefix + "*").Any()))
            throw new InvalidDataException($"the file is {(File.Exists(path) ? "empty" : "missing")}");
        _connection.Open();
        // Without this, another program that locks the file, even just to read it, would block the server.
        Execute("PRAGMA locking_mode = EXCLUSIVE");
        // Checks the file before anything is written, in case it is damaged or belongs to another program.
        var version = (long)Command("PRAGMA user_version").ExecuteScalar()!;
        if (version > SchemaVersion)
            throw new ServerStartException($"The accounts in {path} were saved by a newer Kiv. The file was left as it is.");
        if (Command("PRAGMA quick_check(1)").ExecuteScalar() is not "ok")
            throw new InvalidDataException("the file is damaged");
        if (version == 0 && Command("SELECT 1 FROM sqlite_schema").ExecuteScalar() != null)
            throw new InvalidDataException("it is another program's");
        Execute($"PRAGMA synchronous = {(waitsForDisk ? "FULL" : "OFF")}; PRAGMA journal_mode = WAL; PRAGMA temp_store = MEMORY");
        Execute($"CREATE TEMP TABLE transients {Columns}");
        if (version == 0)
            InTransaction(() => Create(now));
    }

    private void Create(DateTimeOffset now)
    {
        var keys = KeyPair.Create();
        Execute($"CREATE TABLE documents {Columns}");
        Execute("CREATE TABLE world (first_day INTEGER NOT NULL, public_key BLOB NOT NULL, secret_key BLOB NOT NULL)");
        Execute("INSERT INTO world VALUES ($0, $1, $2)", now.ToUnixTimeSeconds(), keys.PublicKey, keys.SecretKey);
        Execute($"PRAGMA user_version = {SchemaVersion}");
    }

    private void InTransaction(Action work)
    {
        Execute("BEGIN");
        try
        {
            work();
            Execute("COMMIT");
        }
        catch
        {
            // After some errors SQLite has rolled back the transaction by itself.
            if (SQLitePCL.raw.sqlite3_get_autocommit(_connection.Handle) == 0)
                Execute("ROLLBACK");
            throw;
        }
    }

    private void Execute(string sql, params ReadOnlySpan<object> values) => Command(sql, values).ExecuteNonQuery();

    private SqliteCommand Command(string sql, params ReadOnlySpan<object> values)
    {
        if (!_commands.TryGetValue(sql, out var command))
            _commands[sql] = command = new SqliteCommand(sql, _connection);
        command.Parameters.Clear();
        for (var i = 0; i < values.Length; i++)
            command.Parameters.AddWithValue($"${i}", values[i]);
        return command;
    }
}
