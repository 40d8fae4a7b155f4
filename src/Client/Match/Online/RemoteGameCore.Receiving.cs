using Kiv.Simulation.World;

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

    public void StopStatisticsAndGetDataList(out List<StLatencyData> tcp, out List<StLatencyData> udp)
    {
        TCPLatencyStatisticsData.StopStatistics();
        UDPLatencyStatisticsData.StopStatistics();
        tcp = TCPLatencyStatisticsData.LatencyDataList;
        udp = UDPLatencyStatisticsData.LatencyDataList;
    }

    /// <summary>For developers.</summary>
    public string PrintLatency() => TCPLatencyStatisticsData.PrintAllData() + UDPLatencyStatisticsData.PrintAllData();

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
