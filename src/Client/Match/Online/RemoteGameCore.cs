using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Systems;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Wire;
using R3;

namespace Kiv.Client.Match;

/// <summary>
/// A match that a server judges, or a recording of one. It predicts the players that this client drives, asks for all they do, and
/// applies the verdicts as the same records that a local judge would send.
/// </summary>
public sealed partial class RemoteGameCore(SimEnvironment? environment = null) : GameCore(environment)
{
    private readonly CompositeDisposable _subscriptions = [];
    private double? _startWallClock;
    private Func<float>? _currentTimeGetter;

    public IRemoteGameCoreServerHandler? API { get; private set; }

    /// <summary>The server's wall clock in seconds.</summary>
    public Func<double> ServerClock { get; set; } =
        static () => KivGameServerManager.Instance.GetServerWallClockTimestampInSec(EWallclockTimeType.kTimelineEnsured);

    public bool IsGameStartedServerWallclockSpecified => _startWallClock != null;

    /// <summary>The match time at which this core was started.</summary>
    public uint GameStartedTimestamp { get; private set; }

    /// <summary>Milliseconds that the user's own moves take to the server and back.</summary>
    public int P2PLatency => (MyPlayer?.Role as LocalPlayerRole)?.P2PLatency ?? 0;

    /// <summary>The server's clock, not the sum of the frames: 0 until the first ping says when the match began.</summary>
    public override float UnbufferedCurrentTime => _currentTimeGetter?.Invoke() ?? (_startWallClock is { } start ? (float)(ServerClock() - start) : 0);

    public override bool CanProcessCooltime => false;

    protected override bool RaisesCoreUpdateInTick => false;

    private Queue<TransmissionContext> SendMessageQueue { get; } = new();

    /// <summary>Before <see cref="GameCore.Initialize"/>. What the cacher holds comes first.</summary>
    public void SubscribeSessionMessagesFrom(IRemoteGameCoreServerHandler api, GamePlayMessageCacher? initialMessages = null)
    {
        if (API != null)
            throw new InvalidOperationException("api already configured");
        API = api;
        initialMessages?.Migrate(_receivedMessages);
        initialMessages?.Dispose();
        _subscriptions.Add(api.SubscribeSessionMessages(GamePlayMessages, _receivedMessages));
    }

    /// <summary>Sends what waits, in its order. What can't leave yet holds up the rest.</summary>
    public void HandleMessageQueue()
    {
        while (SendMessageQueue.TryPeek(out var head) && (head.CanBeRemoved || head.TryTrigger()))
            SendMessageQueue.Dequeue().Dispose();
    }

    /// <summary>The reference time of the first ping; later calls change nothing.</summary>
    public void SetGameStartedTimestamp(long serverSystemTimestampInMs) => _startWallClock ??= serverSystemTimestampInMs * 0.001;

    /// <summary>A replay brings its own clock.</summary>
    public void SetCurrentTimeGetterDelegate(Func<float>? currentTimeGetter) => _currentTimeGetter = currentTimeGetter;

    public override ETileUpdateResultType DetermineBubbleExplode(Bubble bubble) => ETileUpdateResultType.kSuccess;

    internal void Enqueue<T>(T request, TransportProtocol protocol = TransportProtocol.kDefault) where T : class =>
        API!.EnqueueSendMessage(SendMessageQueue, MessageTable.TypeOf(typeof(T)), request, null, protocol);

    protected override void OnInitialize()
    {
        if (API == null)
            throw new InvalidProgramException("api not configured. call initialize after SetApiHandler(api)");
    }

    protected override GameSystem[] CreateOwnSystems() =>
        [new PacketSendSystem(this), new RemoteExplodeSystem(this), new ActivateEffectOfSkillFromServerSystem(this), new PlacedBubbleSystem(this)];

    protected override void OnStarted()
    {
        GameStartedTimestamp = UnbufferedCurrentTimestamp;
        foreach (var player in Players)
            player.ApplySpawnBarrier(PlayStart.SecToMs() + (uint)InGame.StartingUserShieldInMs);
        AskForControlIn(0);
    }

    protected override void OnFinish()
    {
        base.OnFinish();
        TCPLatencyStatisticsData.StopStatistics();
        UDPLatencyStatisticsData.StopStatistics();
    }

    protected override void OnDispose() => _subscriptions.Dispose();

    protected override void HandleCoreUpdate(float timeDelta)
    {
        HandleReceivedMessages();
        UpdateGameCore(timeDelta);
        InvokeCoreUpdate(timeDelta);
        HandleSendMovePacket(timeDelta);
        EnsureMyPlayerControllerable();
        // Waiting for the next frame would make every verdict a frame later.
        HandleMessageQueue();
    }
}
