namespace Kiv.Simulation.Referee;

/// <summary>The table settings of a mode in the form that the referee needs.</summary>
/// <param name="Duration">Seconds.</param>
/// <param name="FeverStartFromEnd">Seconds before the end.</param>
/// <param name="GoalScore">The score that ends the match; 0 for none.</param>
/// <param name="CollectsSuperSkills">Nobody brings a super skill: the airplane drops them.</param>
public sealed record ModeRules(
    EGameModeType Type,
    ScoringMatchType MatchType,
    float Duration,
    bool IsTeamMatch,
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

    /// <summary>Pops score points in modes that have no other objective.</summary>
    public bool PopsScore => !HasPearls && !HasFlags && !HasZones && !IsTag && !HasWorms && !HasJuggernaut;

    /// <summary>A mode without a row is played like the standard one, without a goal.</summary>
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
            // Popped players always respawn in tag: only being caught ends their run.
            row?.ReviveAfterDeath != false || matchType == ScoringMatchType.SMT_ZOMBIE,
            (row?.FeverStartFromEnd ?? 0).MsToSec(),
            goal?.EndScore ?? 0,
            row?.IsSuperSkillFarmingGame == true);
    }
}
