using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Kiv.Server;

/// <summary>
/// Version server, game server and match server in one. All its work happens in <see cref="Step"/>, which only one thread may call: a
/// <see cref="ServerThread"/> or a test. Other threads may only call <see cref="Post"/>. Load the tables before you create a server.
/// </summary>
public sealed partial class KivServer : IDisposable
{
    public const int ContentVersion = 30;

    private readonly Database _database;
    private readonly SessionServer _sessions;
    private readonly long _start;
    private readonly long _startInMs;
    private readonly Dictionary<Type, object> _services = [];
    private readonly PriorityQueue<Action<Call>, (TimeSpan Due, long Number)> _timers = new();
    private readonly ConcurrentQueue<Action> _posted = new();
    private long _timersMade;

    /// <exception cref="ServerStartException">The database is damaged, too new or in use, or the port is in use.</exception>
    public KivServer(ServerOptions options, INetwork network)
    {
        Options = options;
        _start = options.Time.GetTimestamp();
        _startInMs = options.Time.GetUtcNow().ToUnixTimeMilliseconds();
        Random = options.Seed is { } seed ? new Random(seed) : new Random();
        Handlers = new Handlers(options.MoreHandlers);
        _database = new Database(options.Folder, options.WaitsForDisk, options.Time.GetUtcNow());
        try
        {
            _sessions = new SessionServer(network, options.Address, _database.Keys, options.Time) { IsBanned = Switches.BannedAddresses.Contains };
            FileServer = new FileServer(this, network);
            FileStore.LeaveDatabase(this);
            _database.Compact();
            Run(Begin);
        }
        catch (Exception error)
        {
            Release();
            var why = error is SocketException ? $"can't listen on {options.Address} or the port after it" : $"can't start on the accounts in {options.Folder}";
            var help = error is SocketException { SocketErrorCode: SocketError.AddressAlreadyInUse }
                ? ". Close the other program, or choose another port with --port." : "";
            throw new ServerStartException($"The server {why}: {error.Message}{help}", error);
        }
        _sessions.Received += OnReceived;
        _sessions.Moved += OnMoved;
        _sessions.Closed += OnClosed;
        Schedule(LineInterval, WatchLines);
    }

    /// <summary>
    /// Raised in every step, a few milliseconds apart while there are listeners. Matches use it, since they run outside transactions.
    /// </summary>
    public event Action? Stepping;

    /// <summary>Raised after each commit, with the documents of that call. Listeners may read them, but it's too late to change them.</summary>
    internal event Action<Documents>? Committed;

    /// <summary>Raised when work was posted, so that a waiting loop takes the next step at once.</summary>
    internal event Action? Posted;

    public ServerOptions Options { get; }
    public Handlers Handlers { get; }
    public Switches Switches { get; } = new();
    public Random Random { get; }

    /// <summary>The address for clients on this machine.</summary>
    public ServerAddress Address => new(LocalAddress.ToString(), (ushort)_sessions.Port, Convert.ToHexStringLower(_database.Keys.PublicKey));

    /// <summary>The time since the start. It runs on evenly when somebody changes the computer's clock.</summary>
    public TimeSpan Uptime => Options.Time.GetElapsedTime(_start);

    /// <summary>The clock that clients read and matches use: milliseconds since 1970, as steady as <see cref="Uptime"/>.</summary>
    public long WallclockInMs => _startInMs + (long)Uptime.TotalMilliseconds;

    internal FileServer FileServer { get; }

    /// <summary>The folder for uploaded files. Its name belongs to the database, so another database never takes these files for its own.</summary>
    internal string FileFolder => Path.Combine(Options.Folder, Database.FileFolderPrefix + Convert.ToHexStringLower(_database.Keys.PublicKey.AsSpan(0, 4)));

    /// <summary>How long the loop may wait for the network.</summary>
    internal TimeSpan IdleTime
    {
        get
        {
            var longest = TimeSpan.FromMilliseconds(_sessions.IsBehind || FileServer.IsBehind || !_posted.IsEmpty ? 0 : Stepping != null ? 4 : 250);
            if (FileServer.LongestWait < longest)
                longest = FileServer.LongestWait.Value;
            return _timers.TryPeek(out _, out var next) ? TimeSpan.FromTicks(Math.Clamp((next.Due - Uptime).Ticks, 0, longest.Ticks)) : longest;
        }
    }

    private IPAddress LocalAddress => Options.Address.Address switch
    {
        var any when any.Equals(IPAddress.Any) => IPAddress.Loopback,
        var any when any.Equals(IPAddress.IPv6Any) => IPAddress.IPv6Loopback,
        var address => address,
    };

    /// <summary>The server's only object of this class. It is created at first use, and disposed with the server.</summary>
    public T Service<T>() where T : class, new() => (T)(_services.GetValueOrDefault(typeof(T)) ?? (_services[typeof(T)] = new T()));

    public void Step()
    {
        _sessions.Update();
        FileServer.Update();
        // Many small uploads may be stored at once, and players in a match must not wait for all of them.
        for (var end = Uptime + BackgroundTurn; Uptime <= end && _posted.TryDequeue(out var work);)
            work();
        var (now, made) = (Uptime, _timersMade);
        while (_timers.TryPeek(out _, out var next) && next.Due <= now && next.Number <= made)
            RunGuarded(_timers.Dequeue());
        Stepping.SafeInvoke();
        _sessions.Flush();
    }

    /// <summary>
    /// Runs the work at once, as one transaction. Exceptions reach the caller. Don't call this inside another transaction.
    /// </summary>
    public T Run<T>(Func<Call, T> work)
    {
        var call = new Call(this, _database, null);
        var result = Transact(call, work);
        call.RunAfterCommit();
        return result;
    }

    /// <inheritdoc cref="Run{T}"/>
    public void Run(Action<Call> work) => Run(call =>
    {
        work(call);
        return true;
    });

    /// <summary>Runs the work in one of the next steps, as one transaction. Any thread may call this.</summary>
    public Task Post(Action<Call> work)
    {
        var task = new Task(() => Run(work), TaskCreationOptions.RunContinuationsAsynchronously);
        _posted.Enqueue(task.RunSynchronously);
        Posted?.Invoke();
        return task;
    }

    /// <summary>Logs all players out and stops the server.</summary>
    public void Dispose()
    {
        foreach (var client in _online.Values.ToArray())
            RunGuarded(call => call.Dismiss(client));
        Release();
    }

    internal void Expel(IPAddress address) => _sessions.Expel(address);

    internal void Schedule(TimeSpan delay, Action<Call> work) => _timers.Enqueue(work, (Uptime + delay, ++_timersMade));

    private static void Begin(Call call)
    {
        if (call.Data.Keys<Founding>().Count == 0)
        {
            call.Data.Put("", new Founding());
            call.Raise(new WorldCreated());
        }
        call.Raise(new ServerStarted());
    }

    private void RunGuarded(Action<Call> work)
    {
        try
        {
            Run(work);
        }
        catch (Refusal)
        {
            // A refusal means that the scheduled work isn't needed any more.
        }
        catch (Exception error)
        {
            Debug.LogException(error);
        }
    }

    private void Release()
    {
        FileServer?.Dispose();
        foreach (var service in _services.Values)
            (service as IDisposable)?.Dispose();
        _sessions?.Dispose();
        _database.Dispose();
    }

    [Stored("founding")]
    private sealed class Founding;
}
