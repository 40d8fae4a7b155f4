using System.Net;

namespace Kiv.Server;

/// <summary>
/// The real server for tests and journeys, without a thread, sockets or waiting for the disk. It works only during <see cref="Step"/>.
/// </summary>
public sealed class SteppedServer : IDisposable
{
    /// <summary>A Wednesday at noon in the server's time zone, so that no day, week or month changes soon.</summary>
    public static readonly DateTimeOffset FirstDay = new(2026, 1, 7, 3, 0, 0, TimeSpan.Zero);

    /// <summary>The time from <see cref="FirstDay"/> until the first break of the ladder.</summary>
    public static readonly TimeSpan UntilBreak = TimeSpan.FromHours(3.5);

    private ServerOptions _options;
    private readonly MovableTime _time;
    private readonly PausableTime _pausableTime;
    private readonly List<ProtocolClient> _clients = [];
    private KivServer? _server;

    /// <param name="frames">The clock of a caller that steps the server frame by frame. Without it,
    /// <see cref="Run"/> moves the server's own clock.</param>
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

    /// <summary>Stays the same after a restart, like <see cref="Network"/> and <see cref="Http"/>.</summary>
    public ServerAddress Address { get; }

    public MemoryNetwork Network { get; }

    /// <summary>Sends requests to the server's files. The answer comes at once, on the caller's thread.</summary>
    public HttpMessageHandler Http { get; }

    public TimeProvider Time => _time;

    /// <summary>Called around the server's part of each step, so that a benchmark can time it.</summary>
    public Action<Action> AroundServerStep { get; set; } = step => step();

    public void Step()
    {
        AroundServerStep(() => _server?.Step());
        _clients.ForEach(client => client.Update());
    }

    /// <summary>Lets this much time pass in steps of a sixtieth of a second. Long times take 600 longer steps.</summary>
    public void Run(double seconds = 0)
    {
        var steps = Math.Clamp((int)(seconds * 60), 1, 600);
        for (var i = 0; i < steps; i++)
        {
            _time.Advance(TimeSpan.FromSeconds(seconds > 0 ? seconds / steps : 0.001));
            Step();
        }
    }

    /// <summary>Moves the date forward or back. Timers and time-outs don't notice this.</summary>
    public void MoveClock(TimeSpan time) => _time.Shift += time;

    /// <summary>Pauses the server in the same way as the game pauses its own.</summary>
    public void Pause(bool isPaused)
    {
        if (isPaused)
            _pausableTime.Hold();
        else
            _pausableTime.Release();
    }

    /// <summary>Stops without notifying anybody, as if the process had crashed. Or stops as the host does, who types "quit".</summary>
    public void Stop(bool isCrash = true)
    {
        if (isCrash)
            Network.Cut();
        _server?.Dispose();
        _server = null;
    }

    public void Start() => _server ??= new KivServer(_options, Network);

    /// <param name="zone">The server's time zone from now on, in hours. Null keeps it.</param>
    public void Restart(TimeSpan later = default, double? zone = null)
    {
        Stop();
        MoveClock(later);
        if (zone != null)
            _options = _options with { TimeZoneOffset = TimeSpan.FromHours(zone.Value) };
        Start();
    }

    /// <summary>Connects a client that has no screens, only an open session.</summary>
    public ProtocolClient Connect() => Connect(Network);

    /// <param name="line">The client's connection to the network, which may be slow or interrupted.</param>
    public ProtocolClient Connect(INetwork line)
    {
        var client = new ProtocolClient(line, Time, Address, () => Run());
        _clients.Add(client);
        client.Until(() => client.Session.IsConnected);
        return client;
    }

    /// <summary>Adds a second player. The account is new and prepared by <paramref name="build"/>, and the client is logged in.</summary>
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
            var id = FileStore.IdOf(request.RequestUri.AbsolutePath) ?? "";
            if (request.Method == HttpMethod.Put)
                return new HttpResponseMessage(server.Run(call => Upload(call, id, body)));
            var file = server.Run(call => FileStore.Read(call, id));
            return new HttpResponseMessage(file == null ? HttpStatusCode.NotFound : HttpStatusCode.OK) { Content = new ByteArrayContent(file ?? []) };
        }

        private static HttpStatusCode Upload(Call call, string id, byte[] body)
        {
            var status = FileStore.CheckUpload(call, id, body.Length);
            body = FileStore.Clean(FileStore.Find(call, id)?.Purpose, body);
            return status == HttpStatusCode.OK ? FileStore.Accept(call, id, FileStore.Save(call.Server, id, body), body.Length) : status;
        }
    }
}
