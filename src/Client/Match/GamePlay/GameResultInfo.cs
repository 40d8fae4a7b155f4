namespace Kiv.Client.Match;

/// <summary>
/// The arguments of the result stage. The server gets the latency statistics of the match when the player leaves the result.
/// </summary>
public sealed class GameResultInfo : StageContext
{
    public IReadOnlyList<PbLatencyStat> TCPLatency { get; init; } = [];
    public IReadOnlyList<PbLatencyStat> UDPLatency { get; init; } = [];

    /// <summary>Builds the request that takes the player back to the custom room.</summary>
    public CSStayInMatch ToStayInMatch()
    {
        var request = new CSStayInMatch();
        request.tcp_stats.AddRange(TCPLatency);
        request.udp_stats.AddRange(UDPLatency);
        return request;
    }
}
