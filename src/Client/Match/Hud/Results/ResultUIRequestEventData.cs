using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

public enum EWinningTeam { kZombie, kHuman }

/// <summary>
/// How a match ended, for the parts of the interface that show the result. The dictionaries use the players' UIDs as keys.
/// </summary>
/// <param name="IsObserverMode">True if the user had no player in the match, or if people at this screen have won and lost.</param>
public sealed record ResultUIRequestEventData(bool IsObserverMode, EGameResultType ResultType) : IKivEventData
{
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

    /// <summary>Returns the outcome that a player's pose shows. Two who were popped while they held out together don't cheer about it.</summary>
    public static EGameResultType GetMood(Player player, EGameResultType outcome) =>
        outcome == EGameResultType.kWin && player.CoreLogic is { Type: EGameModeType.kZoreVuroCoop } core && !MatchEnding.IsTimeUp(core)
            ? EGameResultType.kDraw : outcome;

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
