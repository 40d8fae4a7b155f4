using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

public enum EWinningTeam { kZombie, kHuman }

/// <summary>How a match ended, for whatever shows it over the board. Players are named by their UID.</summary>
/// <param name="IsObserverMode">The user had no player in the match.</param>
public sealed record ResultUIRequestEventData(bool IsObserverMode, EGameResultType ResultType) : IKivEventData
{
    private static readonly Dictionary<uint, int> None = [];

    /// <summary>An observer came to watch one player, and shares that player's result.</summary>
    public bool IsWatching { get; init; }

    public IReadOnlyDictionary<uint, int> PlayerScores { get; init; } = None;
    public IReadOnlyDictionary<uint, int> PlayerWinBonusScores { get; init; } = None;

    /// <summary>From 1; 0 for a player whose place is still open.</summary>
    public IReadOnlyDictionary<uint, int> PlayerRankings { get; init; } = None;
    public IReadOnlyDictionary<uint, int> TeamScores { get; init; } = None;
    public EWinningTeam? ZombieResult { get; init; }

    /// <summary>The user has won because nobody is left on the other sides, whatever the scores say.</summary>
    public bool HaveRivalsLeft { get; init; }

    /// <summary>The user is on nobody's side.</summary>
    public bool IsNeutral => IsObserverMode && !IsWatching;

    public static ResultUIRequestEventData CreatFromResultToken(SCMatchResult token, bool isObserverMode, MatchResult.MatchResultType resultType) =>
        new(isObserverMode, resultType.ToClient())
        {
            PlayerScores = ByPlace(token.results.Select(static result => (int)result.mode_score)),
            PlayerWinBonusScores = ByPlace(token.results.Select(static result => result.win_bonus_score)),
            PlayerRankings = ByPlace(token.results.Select(static result => result.survival_ranking)),
            TeamScores = ByPlace(token.team_scores),
            ZombieResult = token.ShouldSerializewinning_team() ? (EWinningTeam)token.winning_team : null,
        };

    private static Dictionary<uint, int> ByPlace(IEnumerable<int> values) =>
        values.Index().ToDictionary(static entry => (uint)entry.Index, static entry => entry.Item);
}
