using Kiv.Simulation.World;

namespace Kiv.Client.Match;

// Passes the received messages on to their handlers.
public sealed partial class RemoteGameCore
{
    private readonly Queue<object> _receivedMessages = new();

    /// <summary>For each player, the server's time of the newest message that contained the player's position.</summary>
    private readonly Dictionary<uint, uint> _lastMoveTimestamps = [];
    private uint _lastReceivedServerTimestamp;
    private int _lastMoveIndex;

    /// <summary>Raised for each message just before it is applied.</summary>
    public event Action<object>? Receiving;

    /// <summary>Raised when the first normal move arrives, which means that the match is running on the server.</summary>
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

    /// <summary>Returns the latency statistics as text. Meant for developers.</summary>
    public string PrintLatency() => TCPLatencyStatisticsData.PrintAllData() + UDPLatencyStatisticsData.PrintAllData();

    /// <summary>
    /// Stores the time of a player's newest move, so that older moves can be ignored. Returns false if a newer move has arrived already.
    /// </summary>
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
            // Runs the match without advancing its time before the next message is applied. Otherwise the order of the game systems would
            // replace the order of the messages. This matters after a lost connection and in a fast replay, when one frame applies the
            // messages of several seconds.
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
    /// Returns false for a UDP message that was sent before the player was last trapped, popped, revived or warped. Also returns false if
    /// it has arrived before the message about such an event.
    /// </summary>
    internal bool IsInSequence(SCMatchMove move) =>
        move is not UnpackedUDPSCMatchMove || !move.ShouldSerializemseq() || (GetPlayerByUID(move.id)?.MoveSequence ?? move.mseq) == move.mseq;

    private NetworkPlayerRole? RoleOf(uint uid) => GetPlayerByUID(uid)?.Role as NetworkPlayerRole;

    /// <summary>Returns the role of a player whose position the message sets.</summary>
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
