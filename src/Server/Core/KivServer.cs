using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Kiv.Server;

/// <summary>
/// Version server, game server and match server in one. It does nothing but inside <see cref="Step"/>, and belongs to the thread that steps it:
/// a <see cref="ServerThread"/>, or a test. Other threads only <see cref="Post"/>. The tables must be loaded before it is made.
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

    /// <exception cref="ServerStartException">The database is damaged, too new or in use, or the port is.</exception>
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
            Run(Begin);
        }
        catch (Exception error)
        {
            Release();
            var why = error is SocketException ? $"can't listen on {options.Address} or the port after it" : $"can't start on the accounts in {options.Folder}";
            throw new ServerStartException($"The server {why}: {error.Message}", error);
        }
        _sessions.Received += OnReceived;
        _sessions.Moved += OnMoved;
        _sessions.Closed += OnClosed;
        Schedule(LineInterval, WatchLines);
    }

    /// <summary>Once in every step, a few milliseconds apart while anybody listens: for matches, which no transaction holds.</summary>
    public event Action? Stepping;

    /// <summary>Something was posted, so a loop that waits should step.</summary>
    internal event Action? Posted;

    public ServerOptions Options { get; }
    public Handlers Handlers { get; }
    public Switches Switches { get; } = new();
    public Random Random { get; }

    /// <summary>For a client on this machine.</summary>
    public ServerAddress Address => new(LocalAddress.ToString(), (ushort)_sessions.Port, Convert.ToHexStringLower(_database.Keys.PublicKey));

    /// <summary>Never jumps, whatever the calendar does.</summary>
    public TimeSpan Uptime => Options.Time.GetElapsedTime(_start);

    /// <summary>The clock that clients read and matches run on: milliseconds since 1970, as steady as <see cref="Uptime"/>.</summary>
    public long WallclockInMs => _startInMs + (long)Uptime.TotalMilliseconds;

    internal FileServer FileServer { get; }

    /// <summary>How long the loop may wait for the network.</summary>
    internal TimeSpan IdleTime
    {
        get
        {
            var longest = TimeSpan.FromMilliseconds(_sessions.IsBehind ? 0 : Stepping != null ? 4 : 250);
            return _timers.TryPeek(out _, out var next) ? TimeSpan.FromTicks(Math.Clamp((next.Due - Uptime).Ticks, 0, longest.Ticks)) : longest;
        }
    }

    private IPAddress LocalAddress => Options.Address.Address switch
    {
        var any when any.Equals(IPAddress.Any) => IPAddress.Loopback,
        var any when any.Equals(IPAddress.IPv6Any) => IPAddress.IPv6Loopback,
        var address => address,
    };

    /// <summary>This server's one object of a class, made at first use, and disposed with the server if it can be.</summary>
    public T Service<T>() where T : class, new() => (T)(_services.GetValueOrDefault(typeof(T)) ?? (_services[typeof(T)] = new T()));

    public void Step()
    {
        _sessions.Update();
        FileServer.Update();
        while (_posted.TryDequeue(out var work))
            work();
        var (now, made) = (Uptime, _timersMade);
        while (_timers.TryPeek(out _, out var next) && next.Due <= now && next.Number <= made)
            RunGuarded(_timers.Dequeue());
        Stepping.SafeInvoke();
        _sessions.Flush();
    }

    /// <summary>One transaction, now. What it throws, the caller gets. Not from inside another.</summary>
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

    /// <summary>One transaction in the next step. Any thread may call this.</summary>
    public Task Post(Action<Call> work)
    {
        var task = new Task(() => Run(work), TaskCreationOptions.RunContinuationsAsynchronously);
        _posted.Enqueue(task.RunSynchronously);
        Posted?.Invoke();
        return task;
    }

    /// <summary>Logs everybody out.</summary>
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
            // What was planned no longer applies.
        }
        catch (Exception error)
        {
            Debug.LogException(error);
        }
    }

    private void Release()
    {
        foreach (var service in _services.Values)
            (service as IDisposable)?.Dispose();
        _sessions?.Dispose();
        FileServer?.Dispose();
        _database.Dispose();
    }

    [Stored("founding")]
    private sealed class Founding;
}
