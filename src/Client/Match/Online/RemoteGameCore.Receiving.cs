using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

// From the queue of received messages to their handlers.
public sealed partial class RemoteGameCore
{
    private readonly Queue<object> _receivedMessages = new();

    /// <summary>By player: the server's time of the newest message that has put it somewhere.</summary>
    private readonly Dictionary<uint, uint> _lastMoveTimestamps = [];
    private uint _lastReceivedServerTimestamp;
    private int _lastMoveIndex;

    /// <summary>Every message, just before it is applied.</summary>
    public event Action<object>? Receiving;

    /// <summary>The first ordinary move has come: the server's match is running.</summary>
    public event Action<bool>? OnGameStartedInRemote;

    public bool IsGameStartedInRemote { get; private set; }

    public LatencyStatistics TCPLatencyStatisticsData { get; } = new();
    public UDPLatencyStatistics UDPLatencyStatisticsData { get; } = new();

    public override uint LastReceiveMessageTimestamp => _lastReceivedServerTimestamp;

    internal IEnumerable<object> WaitingMessages => _receivedMessages;

    /// <summary>The match time that a message carries, if it has one.</summary>
    public static uint? ExtractGameTS(object message) => message switch
    {
        SCMatchInitData init => init.match_snapshot?.ts,
        SCMatchSkillExplode explosion => explosion.body?.ts,
        SCMatchAirplane m => m.ts, SCMatchBalloonFire m => m.ts, SCMatchCancelSkill m => m.ts, SCMatchDead m => m.ts, SCMatchEscapeBubble m => m.ts,
        SCMatchExpireSkillWall m => m.ts, SCMatchExplodeBubble m => m.ts, SCMatchInBubble m => m.ts, SCMatchUpdateHP m => m.ts, SCMatchItemEffect m => m.ts,
        SCMatchItemSpawn m => m.ts, SCMatchPing m => m.ts, SCMatchPrepareSkill m => m.ts, SCMatchPushBlock m => m.ts, SCMatchPushBubble m => m.ts,
        SCMatchPushBubbleFailure m => m.ts, SCMatchThrowBubble m => m.ts, SCMatchThrowBubbleFailure m => m.ts, SCMatchTriggerTrap m => m.ts,
        SCMatchUpdateObject m => m.ts, SCMatchUserReleaseSkillBomb m => m.ts, SCMatchUseSkill m => m.ts, SCMatchCreateSkillObject m => m.ts,
        SCMatchSkillEffectedUsers m => m.ts, SCMatchVehicleUpdate m => m.ts, SCMatchNotify m => m.ts, SCMatchGrabEffect m => m.ts,
        SCMatchRemoveObject m => m.ts, SCMatchScoreInfo m => m.ts, SCMatchAlertSpoutObject m => m.ts, SCMatchUserBounties m => m.ts,
        _ => null,
    };

    public void StopStatisticsAndGetDataList(out List<StLatencyData> tcp, out List<StLatencyData> udp)
    {
        TCPLatencyStatisticsData.StopStatistics();
        UDPLatencyStatisticsData.StopStatistics();
        tcp = TCPLatencyStatisticsData.LatencyDataList;
        udp = UDPLatencyStatisticsData.LatencyDataList;
    }

    /// <summary>Older moves of the player are ignored from now on. False when something newer is known.</summary>
    internal bool TryUpdatePlayerMoveTimestamp(uint uid, uint timestamp)
    {
        if (_lastMoveTimestamps.TryGetValue(uid, out var last) && last >= timestamp)
            return false;
        _lastMoveTimestamps[uid] = timestamp;
        return true;
    }

    private void HandleReceivedMessages()
    {
        var isUnsettled = false;
        while (_receivedMessages.TryDequeue(out var message))
        {
            // Within a tick the order of the systems decides, not that of the messages. So each verdict settles before the next:
            // after a lost connection or in a fast replay, one frame brings seconds of them.
            if (message is not (SCUDPMatchMove or SCMatchPing))
            {
                if (isUnsettled)
                    UpdateGameCore(0);
                isUnsettled = true;
            }
            try
            {
                Receiving?.Invoke(message);
                TakeTime(message);
                Dispatch(message);
            }
            catch (Exception error)
            {
                Environment.LogError($"{message.GetType().Name} could not be applied", error);
            }
        }
    }

    private void TakeTime(object message)
    {
        if (ExtractGameTS(message) is { } timestamp)
        {
            _lastReceivedServerTimestamp = Math.Max(_lastReceivedServerTimestamp, timestamp);
            Sample(TCPLatencyStatisticsData, timestamp);
        }
        else if (message is SCUDPMatchMove moves && moves.ShouldSerializeserver_ts())
        {
            Sample(UDPLatencyStatisticsData, moves.server_ts);
        }

        void Sample(LatencyStatistics statistics, uint sent)
        {
            if (sent >= GameStartedTimestamp)
                statistics.AddDiffMs((int)(CurrentTimestamp - sent), sent);
        }
    }

    /// <summary>
    /// False for a datagram from before the player's last trap, pop, return or warp, and for one that has overtaken the message of the next.
    /// </summary>
    internal bool IsInSequence(SCMatchMove move) =>
        move is not UnpackedUDPSCMatchMove || !move.ShouldSerializemseq() || (GetPlayerByUID(move.id)?.MoveSequence ?? move.mseq) == move.mseq;

    private NetworkPlayerRole? RoleOf(uint uid) => GetPlayerByUID(uid)?.Role as NetworkPlayerRole;

    /// <summary>The role of a player whom the message puts somewhere.</summary>
    private NetworkPlayerRole? RoleOf(uint uid, uint placedAt)
    {
        if (placedAt != 0)
            TryUpdatePlayerMoveTimestamp(uid, placedAt);
        return RoleOf(uid);
    }

    private void Dispatch(object message)
    {
        switch (message)
        {
            case SCUDPMatchMove m: HandleUDPMatchMove(m); break;
            case SCMatchMove m: HandleMatchMove(m); break;
            case SCMatchPing m: HandlePing(m); break;
            case SCMatchInitData m: TrapAsInSnapshot(m.match_snapshot); break;
            case SCMatchChangeUserController m: HandleChangeUserController(m); break;

            case SCMatchInBubble m: RoleOf(m.object_id, m.ts)?.HandleMatchInBubble(m); break;
            case SCMatchDead m: RoleOf(m.object_id, m.ts)?.HandleMatchDead(m); break;
            case SCMatchUpdateHP m: RoleOf(m.object_id, m.ts)?.HandleUpdateHP(m); break;
            case SCMatchVehicleUpdate m: RoleOf(m.user_id, m.ts)?.HandleVehicleUpdate(m); break;
            case SCMatchEscapeBubble m: RoleOf(m.object_id)?.HandleMatchEscapeBubbleState(m); break;
            case SCMatchReviveUser m: RoleOf(m.user_id)?.HandleMatchReviveUser(m); break;
            case SCMatchItemEffect m: RoleOf(m.user_id)?.HandleItemEffect(m); break;
            case SCMatchGetItemFailure m: (RoleOf(m.user_id) as LocalPlayerRole)?.HandleItemGetFailure(m); break;
            case SCMatchUseWarp m: RoleOf(m.user_id)?.HandleMatchWarp(m); break;
            case SCMatchNotifyFlagCarry m: RoleOf(m.user_id)?.HandleMatchNotifyFlagCarry(m); break;

            case SCMatchPutBubble m: HandlePutBubble(m.move, m.placed_bubbles, m.failed_bubbles); break;
            case SCUDPMatchPutBubble m: HandlePutBubble(m.move == null ? null : new UnpackedUDPSCMatchMove(m.move), m.placed_bubbles, m.failed_bubbles); break;
            case SCMatchExplodeBubble m: HandleMatchExplodeBubble(m); break;
            case SCMatchSkillExplode { body: { } body }: HandleMatchExplodeBubble(body); break;
            case SCMatchThrowBubble m: HandleThrownBubble(m); break;
            case SCMatchPushBubble m: OnMatchPushBubble(m); break;
            case SCMatchPushBubbleFailure m: Events.SendEvent(new KickBubbleFailEventData(m.user_id, m.bubble_id)); break;
            case SCMatchPushBlock m: HandlePushBlock(m); break;
            case SCMatchTouchFailure m: HandleMatchTouchFailure(m); break;
            case SCMatchAirplane m: HandleAirplane(m); break;
            case SCMatchItemSpawn m: OnMatchItemSpawn(m); break;
            case SCMatchNotifyFlagDrop m: NotifyPublishItems(m.flags, EItemDropReason.kFlagRegen); break;
            case SCMatchDiscardItem m: m.items.ForEach(item => Events.SendEvent(new DiscardItemEventData(item.id, CurrentTimestamp))); break;
            case SCMatchRemoveObject m: RemoveObjects(m.objects.Select(thing => thing.object_id), m.ts); break;
            case SCMatchTriggerTrap m: OnMatchTriggerTrap(m); break;
            case SCMatchAlertSpoutObject m: Events.SendEvent(new ReadySpitBubbleEventData(m.object_ids, m.delay.MsToSec(), m.ts)); break;

            case SCMatchPrepareSkill m: Events.SendEvent(new PreparedSkillEventData(m.id, m.skill_id, m.ts, m.result == ErrorCode.EC_OK)); break;
            case SCMatchUseSkill m: OnMatchUseSkill(m); break;
            case SCMatchCancelSkill m: Events.SendEvent(new CanceledSkillEventData(m.id, m.skill_ids)); break;
            case SCMatchCancelSkillEffect m: OnMatchCancelSkillEffect(m); break;
            case SCMatchSkillEffectedUsers m: OnMatchSkillEffectedUsers(m); break;
            case SCMatchUserReleaseSkillBomb m: GetPlayerByUID(m.id)?.ReleaseSkillBomb(); break;
            case SCMatchCreateSkillObject m: OnMatchCreateSkillObject(m); break;
            case SCMatchExpireSkillWall m: RemoveObjects(m.walls.Select(wall => wall.object_id), m.ts); break;
            case SCMatchGrabEffect m: HandleMatchGrabEffect(m); break;
            case SCMatchChangeSkill m: HandleMatchChangeSkill(m); break;
            case SCMatchNotify m: HandleMatchNotify(m); break;

            case SCMatchScoreInfo m: Events.SendEvent(ScoreInfoEventData.From(m)); break;
            case SCMatchSPawnMonster m: OnMatchSpawnMonster(m); break;
            case SCMatchMoveMonster m: OnMatchMoveMonster(m); break;
            case SCMatchKillMonster m: OnMatchKillMonster(m); break;
            case SCMagneticFieldShrink m: OnMatchMagneticFieldShrink(m); break;
            case SCMagneticFieldSatus m: OnMatchMagneticFieldStatus(m); break;
            case SCMatchNotifyBasements m: OnMatchNotifyBasements(m); break;
            case SCMatchNotifyDominionBase m: OnMatchNotifyDominionBase(m); break;
            case SCMatchUserBounties m: m.user_bounties.ForEach(one => GetPlayerByUID(one.id)?.Bounty = (int)one.bounty); break;
            case SCMatchZombieEnableWarp m: m.objects.ForEach(exit => Events.SendEvent(new ZombieWarpStateChangedEventData(new(exit.x, exit.y), true))); break;
            case SCMatchZombieEnterWarp m: OnMatchZombieEnterWarp(m); break;
        }
    }

    private void HandleUDPMatchMove(SCUDPMatchMove moves)
    {
        if (moves.ShouldSerializeudp_sent_count())
        {
            if (moves.udp_sent_count < _lastMoveIndex)
                return;
            _lastMoveIndex = moves.udp_sent_count;
        }
        for (var i = 0; i < moves.packed_moves.Count; i++)
        {
            var move = NetworkUtil.UnpackUDPMoveWithAppendMseq(moves, i);
            if (moves.ShouldSerializeserver_ts())
                move.server_ts = moves.server_ts;
            HandleMatchMove(move);
        }
    }

    private void HandleMatchMove(SCMatchMove move)
    {
        if (move.move == null || !IsInSequence(move))
            return;
        if (move is not UnpackedUDPSCMatchMove && move.ShouldSerializemseq())
            GetPlayerByUID(move.id)?.MoveSequence = move.mseq;
        if (!move.ShouldSerializereason() && !IsGameStartedInRemote)
        {
            IsGameStartedInRemote = true;
            OnGameStartedInRemote.SafeInvoke(true);
        }
        if (move.ShouldSerializeserver_ts() && !TryUpdatePlayerMoveTimestamp(move.id, move.server_ts))
            return;
        _lastMoveReceivedInGameTime = CurrentTime;
        RoleOf(move.id)?.HandleMatchMove(move);
    }

    private void HandlePing(SCMatchPing ping)
    {
        if (MyPlayer == null)
            return;
        var own = ping.latency.FindLast(entry => entry.user_id == MyPlayer.UID)?.latency_ms ?? 0;
        foreach (var entry in ping.latency)
            RoleOf(entry.user_id)?.FeedP2PLatency(own, entry.latency_ms);
    }
}
