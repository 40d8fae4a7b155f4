using System.Net;

namespace Kiv.Server;

/// <summary>The real server without thread, sockets or waiting for the disk: for tests and journeys. It moves only in <see cref="Step"/>.</summary>
public sealed class SteppedServer : IDisposable
{
    /// <summary>A Wednesday, noon in the server's time zone: far from the change of a day, week or month.</summary>
    public static readonly DateTimeOffset FirstDay = new(2026, 1, 7, 3, 0, 0, TimeSpan.Zero);

    /// <summary>From <see cref="FirstDay"/>.</summary>
    public static readonly TimeSpan UntilBreak = TimeSpan.FromHours(3.5);

    private readonly ServerOptions _options;
    private readonly MovableTime _time;
    private readonly PausableTime _pausableTime;
    private readonly List<ProtocolClient> _clients = [];
    private KivServer? _server;

    /// <param name="frames">The clock of the caller that steps it. Without one, <see cref="Run"/> moves a clock of its own.</param>
    public SteppedServer(string folder, TimeProvider? frames = null, params Type[] moreHandlers)
    {
        _time = new MovableTime(frames);
        _pausableTime = new PausableTime(_time);
        _options = new ServerOptions(folder)
        {
            Address = new IPEndPoint(IPAddress.Loopback, 7000),
            Time = _pausableTime,
            Seed = 1,
            TimeZoneOffset = TimeSpan.FromHours(9),
            HoldsEvents = false,
            WaitsForDisk = false,
            MoreHandlers = moreHandlers,
        };
        Network = new MemoryNetwork(_time);
        Http = new Handler(this);
        Start();
        Address = Server.Address;
    }

    public KivServer Server => _server ?? throw new InvalidOperationException("The server is stopped.");

    /// <summary>Stays the same through restarts, like <see cref="Network"/> and <see cref="Http"/>.</summary>
    public ServerAddress Address { get; }

    public MemoryNetwork Network { get; }

    /// <summary>Answers at once, on the caller's thread.</summary>
    public HttpMessageHandler Http { get; }

    public TimeProvider Time => _time;

    /// <summary>Runs the server's share of each step: a benchmark times it.</summary>
    public Action<Action> AroundServerStep { get; set; } = step => step();

    public void Step()
    {
        AroundServerStep(() => _server?.Step());
        _clients.ForEach(client => client.Update());
    }

    /// <summary>Steps in sixtieths of a second, or in a few hundred longer steps.</summary>
    public void Run(double seconds = 0)
    {
        var steps = Math.Clamp((int)(seconds * 60), 1, 600);
        for (var i = 0; i < steps; i++)
        {
            _time.Advance(TimeSpan.FromSeconds(seconds > 0 ? seconds / steps : 0.001));
            Step();
        }
    }

    /// <summary>Moves the date, forward or back. No timer or time-out notices.</summary>
    public void MoveClock(TimeSpan time) => _time.Shift += time;

    /// <summary>As the game pauses a server of its own.</summary>
    public void Pause(bool isPaused)
    {
        if (isPaused)
            _pausableTime.Hold();
        else
            _pausableTime.Release();
    }

    /// <summary>Stops without notifying anybody, as if its process had died.</summary>
    public void Stop()
    {
        Network.Cut();
        _server?.Dispose();
        _server = null;
    }

    public void Start() => _server ??= new KivServer(_options, Network);

    public void Restart(TimeSpan later = default)
    {
        Stop();
        MoveClock(later);
        Start();
    }

    /// <summary>A client without screens or models, with an open session.</summary>
    public ProtocolClient Connect() => Connect(Network);

    /// <param name="line">Its way into the network, which may be slow or cut.</param>
    public ProtocolClient Connect(INetwork line)
    {
        var client = new ProtocolClient(line, Time, Address, () => Run());
        _clients.Add(client);
        client.Until(() => client.Session.IsConnected);
        return client;
    }

    /// <summary>A second player: a new account, made richer by <paramref name="build"/>, and a client that is logged in to it.</summary>
    public ProtocolClient AddPlayer(string nickname, Action<Account>? build = null, INetwork? line = null)
    {
        var openId = $"id-{nickname}";
        Server.Run(call =>
        {
            var account = NewAccount.Create(call, openId, nickname, Gender.GENDER_NONE);
            account.SetSecret(ProtocolClient.SecretOf(openId));
            build?.Invoke(account);
        });
        var client = Connect(line ?? Network);
        client.Login(openId);
        return client;
    }

    public void Dispose() => Stop();

    private sealed class MovableTime(TimeProvider? frames) : TimeProvider
    {
        private readonly long _start = frames?.GetTimestamp() ?? 0;
        private TimeSpan _own;

        public TimeSpan Shift { get; set; }

        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public override long GetTimestamp() => (_own + (frames?.GetElapsedTime(_start) ?? default)).Ticks;

        public override DateTimeOffset GetUtcNow() => FirstDay.AddTicks(GetTimestamp()) + Shift;

        public void Advance(TimeSpan time) => _own += time;
    }

    private sealed class Handler(SteppedServer owner) : HttpMessageHandler
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            if (owner._server is not { } server || owner.Network.IsDown || request.RequestUri!.Port != server.FileServer.Port)
                throw new HttpRequestException($"Nobody answers at {request.RequestUri}.");
            var body = request.Content == null ? [] : await request.Content.ReadAsByteArrayAsync(cancellationToken);
            var (status, answer) = server.FileServer.Respond(request.Method.Method, request.RequestUri.AbsolutePath, body);
            return new HttpResponseMessage(status) { Content = new ByteArrayContent(answer) };
        }
    }
}
