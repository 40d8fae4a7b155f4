namespace Kiv.Simulation.Referee;

/// <summary>The settings of a mode, read from several tables.</summary>
/// <param name="Duration">In seconds.</param>
/// <param name="FeverStartFromEnd">When the last phase begins, in seconds before the end.</param>
/// <param name="GoalScore">The score that ends the match; 0 for none.</param>
/// <param name="CollectsSuperSkills">Whether players start without a super skill and get one from the airplane.</param>
public sealed record ModeRules(
    EGameModeType Type,
    ScoringMatchType MatchType,
    float Duration,
    bool IsTeamMatch,
    bool HasTwoTeams,
    bool Revives,
    float FeverStartFromEnd,
    int GoalScore,
    bool CollectsSuperSkills = false)
{
    private const float DefaultDuration = 180;

    public bool HasClosingField => MatchType is ScoringMatchType.SMT_INDIV_SURVIVAL or ScoringMatchType.SMT_TEAM_SURVIVAL;

    public bool HasPearls => MatchType is ScoringMatchType.SMT_INDIV_EAT_DUMPLING or ScoringMatchType.SMT_TEAM_EAT_DUMPLING;

    public bool HasFlags => MatchType == ScoringMatchType.SMT_TEAM_MOVE_DUMPLING;

    public bool HasBounties => MatchType is ScoringMatchType.SMT_TEAM_BOUNTY or ScoringMatchType.SMT_INDIV_BOUNTY;

    public bool HasZones => MatchType == ScoringMatchType.SMT_TEAM_DOMINATION;

    public bool IsTag => MatchType == ScoringMatchType.SMT_ZOMBIE;

    public bool HasWorms => Type is EGameModeType.kWorm or EGameModeType.kZoreVuroCoop;

    public bool HasSpouts => Type is EGameModeType.kZoreVuro or EGameModeType.kZoreVuroCoop;

    public bool IsCooperative => Type == EGameModeType.kZoreVuroCoop;

    public bool HasJuggernaut => Type == EGameModeType.kJuggernaut;

    /// <summary>Whether a pop scores a point. It does so in modes without another goal.</summary>
    public bool PopsScore => !HasPearls && !HasFlags && !HasZones && !IsTag && !HasWorms && !HasJuggernaut;

    /// <summary>Whether the lives that are left decide between two teams, and not their points.</summary>
    /// <param name="lifeCount">How many lives the map gives each player; 0 if it doesn't count them.</param>
    public bool CountsLives(int lifeCount) => HasTwoTeams && (!Revives || lifeCount > 0);

    /// <summary>Returns the settings of a mode. A mode without a row has those of the standard mode, and no goal.</summary>
    public static ModeRules Get(GameMode mode, int playerCount)
    {
        var row = GameModesTable.GetTableRow((int)mode);
        var goal = RefereeTable.Get()?.GetGoal((int)mode, playerCount);
        var matchType = (ScoringMatchType)(goal?.MatchType ?? 0);
        return new(
            row == null ? EGameModeType.kRevival : (EGameModeType)row.ModeType,
            matchType,
            row is { Duration: > 0 } ? row.Duration.MsToSec() : DefaultDuration,
            row is not { TeamCount: <= 0 },
            row is { TeamCount: 2 },
            // In tag, popped players always come back. They are out only when a hunter has caught them.
            row?.ReviveAfterDeath != false || matchType == ScoringMatchType.SMT_ZOMBIE,
            (row?.FeverStartFromEnd ?? 0).MsToSec(),
            goal?.EndScore ?? 0,
            row?.IsSuperSkillFarmingGame == true);
    }
}
