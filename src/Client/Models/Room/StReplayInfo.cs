using Kiv.Protocol;
using Kiv.Simulation.World;

namespace Kiv.Client.Models;

/// <summary>What the list of replays shows of one; stored as JSON beside the replay itself.</summary>
public struct StReplayInfo()
{
    public const int CAPACITY_FOR_REPLAYS = 5;

    /// <summary>Like the address, it is known only from the server's list.</summary>
    public int ReplayID { get; set; } = -1;
    public int OwnerPlayerSlotIndex { get; set; }
    public string BinaryUrl { get; set; } = "";
    public int BuiltKivProtocolVersion { get; set; }
    public int MapId { get; set; }
    public GameMode GameMode { get; set; }
    public EGameModeType GameType { get; set; }
    public ScoringMatchType ScoringMatchType { get; set; }
    public List<PlayerSlotData> SlotDatas { get; set; } = [];
    public int PlayerTeamColorIndex { get; set; }
    public int OpponentTeamColorIndex { get; set; }

    /// <summary>Local time.</summary>
    public DateTime PlayDateTime { get; set; }
    public MatchResult.MatchResultType ResultType { get; set; }
    public int PlayerTeamScore { get; set; }
    public int OpponentTeamScore { get; set; }
    public int? SurvivalRanking { get; set; }
    public SCMatchResult? MatchResultToken { get; set; }
}
