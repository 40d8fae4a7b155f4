using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Wire;
using R3;

namespace Kiv.Client.Match;

/// <summary>
/// A match that a server judges, or a recording of such a match. It moves the players whom this client controls without waiting for the
/// server. All other actions are sent as requests, and the server's answers become the same events that a match on this computer sends.
/// </summary>
public sealed partial class RemoteGameCore(SimEnvironment? environment = null) : GameCore(environment)
{
    private readonly CompositeDisposable _subscriptions = [];
    private double? _startWallClock;
    private Func<float>? _currentTimeGetter;

    public IRemoteGameCoreServerHandler? API { get; private set; }

    /// <summary>Returns the server's time in seconds.</summary>
    public Func<double> ServerClock { get; set; } =
        static () => KivGameServerManager.Instance.GetServerWallClockTimestampInSec(EWallclockTimeType.kTimelineEnsured);

    public bool IsGameStartedServerWallclockSpecified => _startWallClock != null;

    /// <summary>The match time at which this core started.</summary>
    public uint GameStartedTimestamp { get; private set; }

    /// <summary>The milliseconds that the user's moves need to the server and back.</summary>
    public int P2PLatency => (MyPlayer?.Role as LocalPlayerRole)?.P2PLatency ?? 0;

    /// <summary>
    /// The match time according to the server's clock. It is 0 until the first ping has brought the start time of the match.
    /// </summary>
    public override float UnbufferedCurrentTime => _currentTimeGetter?.Invoke() ?? (_startWallClock is { } start ? (float)(ServerClock() - start) : 0);

    public override bool CanProcessCooltime => false;

    protected override bool RaisesCoreUpdateInTick => false;

    private Queue<TransmissionContext> SendMessageQueue { get; } = new();

    /// <summary>Call this before <see cref="GameCore.Initialize"/>. The messages in the cacher are handled first.</summary>
    public void SubscribeSessionMessagesFrom(IRemoteGameCoreServerHandler api, GamePlayMessageCacher? initialMessages = null)
    {
        if (API != null)
            throw new InvalidOperationException("api already configured");
        API = api;
        initialMessages?.Migrate(_receivedMessages);
        initialMessages?.Dispose();
        _subscriptions.Add(api.SubscribeSessionMessages(GamePlayMessages, _receivedMessages));
    }

    /// <summary>Sends the waiting messages in their order. If a message can't be sent yet, all later ones wait too.</summary>
    public void HandleMessageQueue()
    {
        while (SendMessageQueue.TryPeek(out var head) && (head.CanBeRemoved || head.TryTrigger()))
            SendMessageQueue.Dequeue().Dispose();
    }

    /// <summary>Sets the start time of the match from the first ping. Later calls have no effect.</summary>
    public void SetGameStartedTimestamp(long serverSystemTimestampInMs) => _startWallClock ??= serverSystemTimestampInMs * 0.001;

    /// <summary>Replaces the server's clock. Replays use a clock of their own.</summary>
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
        // Sends the new requests in the same frame. Otherwise each answer of the server would arrive one frame later.
        HandleMessageQueue();
    }
}
