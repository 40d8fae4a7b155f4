using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

public enum EWinningTeam { kZombie, kHuman }

/// <summary>
/// How a match ended, for the parts of the interface that show the result. The dictionaries use the players' UIDs as keys.
/// </summary>
/// <param name="IsObserverMode">True if the user had no player in the match.</param>
public sealed record ResultUIRequestEventData(bool IsObserverMode, EGameResultType ResultType) : IKivEventData
{
    /// <summary>Players reach the next level after their first matches.</summary>
    private const int LastBeginnerLevel = 2;

    private static readonly Dictionary<uint, int> None = [];

    /// <summary>True if the user came to watch one player and shares the result of that player.</summary>
    public bool IsWatching { get; init; }

    public IReadOnlyDictionary<uint, int> PlayerScores { get; init; } = None;
    public IReadOnlyDictionary<uint, int> PlayerWinBonusScores { get; init; } = None;

    /// <summary>The places of the players, beginning with 1. It is 0 for a player whose place isn't decided yet.</summary>
    public IReadOnlyDictionary<uint, int> PlayerRankings { get; init; } = None;
    public IReadOnlyDictionary<uint, int> TeamScores { get; init; } = None;
    public EWinningTeam? ZombieResult { get; init; }

    /// <summary>True if the user has won because all players of the other sides left the match. The scores don't matter then.</summary>
    public bool HaveRivalsLeft { get; init; }

    /// <summary>True if the user doesn't belong to a side.</summary>
    public bool IsNeutral => IsObserverMode && !IsWatching;

    /// <summary>
    /// Whether a player did well without winning: against several sides, a place in the better half is good, and for beginners any place is.
    /// </summary>
    /// <param name="place">Counted from 1; 0 if it isn't decided.</param>
    /// <param name="level">The player's level before the match; null if it isn't known.</param>
    public static bool IsGoodPlace(int place, int sides, int? level) => sides > 2 && place > 0 && (2 * place <= sides || level <= LastBeginnerLevel);

    /// <summary>
    /// Returns the outcome that a player's pose and the music show. A good place is no reason for tears, and two who were popped while they
    /// held out together don't cheer about it.
    /// </summary>
    /// <param name="level">The player's level before the match; null if it isn't known.</param>
    public EGameResultType GetMood(Player player, EGameResultType outcome, int? level) => (outcome, player.CoreLogic) switch
    {
        (EGameResultType.kLose, { ScoringMatchType: not ScoringMatchType.SMT_ZOMBIE } core)
            when IsGoodPlace(PlayerRankings.GetValueOrDefault(player.UID), core.Players.DistinctBy(static player => player.OriginTeamId).Count(), level)
            => EGameResultType.kDraw,
        (EGameResultType.kWin, { Type: EGameModeType.kZoreVuroCoop } core) when !MatchEnding.IsTimeUp(core) => EGameResultType.kDraw,
        _ => outcome,
    };

    public static ResultUIRequestEventData CreatFromResultToken(SCMatchResult token, bool isObserverMode, MatchResult.MatchResultType resultType) =>
        new(isObserverMode, resultType.ToClient())
        {
            PlayerScores = ByPlace(token.results.Select(static result => (int)result.mode_score)),
            PlayerWinBonusScores = ByPlace(token.results.Select(static result => result.win_bonus_score)),
            PlayerRankings = ByPlace(token.results.Select(static one => one.result == MatchResult.MatchResultType.MRT_PLAYING ? 0 : one.survival_ranking)),
            TeamScores = ByPlace(token.team_scores),
            ZombieResult = token.ShouldSerializewinning_team() ? (EWinningTeam)token.winning_team : null,
        };

    private static Dictionary<uint, int> ByPlace(IEnumerable<int> values) =>
        values.Index().ToDictionary(static entry => (uint)entry.Index, static entry => entry.Item);
}
