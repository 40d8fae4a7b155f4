namespace Kiv.Client.Match;

/// <summary>The arguments of the result stage: the match's latency statistics, which are sent when the player leaves the result.</summary>
public sealed class GameResultInfo : StageContext
{
    public IReadOnlyList<PbLatencyStat> TCPLatency { get; init; } = [];
    public IReadOnlyList<PbLatencyStat> UDPLatency { get; init; } = [];

    /// <summary>For the way back to a custom room.</summary>
    public CSStayInMatch ToStayInMatch()
    {
        var request = new CSStayInMatch();
        request.tcp_stats.AddRange(TCPLatency);
        request.udp_stats.AddRange(UDPLatency);
        return request;
    }
}
