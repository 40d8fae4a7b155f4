namespace Kiv.Client.Match;

/// <summary>The arguments of the result stage: the match's latency statistics, which are sent when the player leaves the result.</summary>
public sealed class GameResultInfo : StageContext
{
    public IReadOnlyList<PbLatencyStat> TCPLatency { get; init; } = [];
    public IReadOnlyList<PbLatencyStat> UDPLatency { get; init; } = [];
}
