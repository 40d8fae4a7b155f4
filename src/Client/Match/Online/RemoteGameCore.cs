using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Systems;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Wire;
using R3;
using static Kiv.Protocol.MessageType;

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

    public static IReadOnlyList<MessageType> SequentialGamePlayMessages { get; } =
    [
        sc_match_init_data, sc_match_airplane, sc_match_notify_flag_drop, sc_match_dead, sc_match_escape_bubble, sc_match_explode_bubble,
        sc_match_in_bubble, sc_match_throw_bubble, sc_match_push_bubble, sc_match_push_bubble_failure, sc_match_push_block, sc_match_item_effect,
        sc_match_get_item_failure, sc_match_vehicle_update, sc_match_ping, sc_match_touch_failure, sc_match_skill_explode, sc_match_use_skill,
        sc_match_skill_effected_users, sc_match_create_skill_object, sc_match_expire_skill_wall, sc_match_prepare_skill, sc_match_cancel_skill,
        sc_match_cancel_skill_effect, sc_match_use_warp, sc_match_revive_user, sc_match_change_user_controller, sc_match_discard_item,
        sc_match_trigger_trap, sc_match_grab_effect, sc_match_user_release_skill_bomb, sc_match_change_skill, sc_match_remove_object,
        sc_match_score_info, sc_match_item_spawn, sc_match_put_bubble, sc_match_alert_spout_object, sc_match_spawn_monster, sc_match_move_monster,
        sc_match_kill_monster, sc_magnetic_field_shrink, sc_magnetic_field_status, sc_match_notify_flag_carry, sc_match_notify_basements,
        sc_match_update_hp, sc_match_user_bounties, sc_match_zombie_enable_warp, sc_match_zombie_enter_warp, sc_match_notify_dominion_base,
    ];

    public static IReadOnlyList<MessageType> InstantGamePlayMessages { get; } = [sc_match_move, sc_udp_match_move, sc_match_notify, sc_udp_match_put_bubble];

    public static IEnumerable<MessageType> GamePlayMessages => SequentialGamePlayMessages.Concat(InstantGamePlayMessages);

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
