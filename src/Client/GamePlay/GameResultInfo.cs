using Kiv.Client.Stages;
using Kiv.Protocol;

namespace Kiv.Client.GamePlay;

/// <summary>The arguments of the result's stage: how quick the connection was during the match, for the message that leaves it.</summary>
public sealed class GameResultInfo : StageContext
{
    public IReadOnlyList<PbLatencyStat> TCPLatency { get; init; } = [];
    public IReadOnlyList<PbLatencyStat> UDPLatency { get; init; } = [];
}
