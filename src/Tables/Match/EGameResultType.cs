using Kiv.Protocol;

namespace Kiv.Tables.Match;

public enum EGameResultType
{
    kDraw,
    kWin,
    kLose,
    kRetire,

    /// <summary>The player who sees this has left the match, and this other player is still in it.</summary>
    kUndecided,
}

public static class EGameResultTypeExtension
{
    public static EGameResultType ToClient(this MatchResult.MatchResultType result) => result switch
    {
        MatchResult.MatchResultType.MRT_WIN => EGameResultType.kWin,
        MatchResult.MatchResultType.MRT_DRAW => EGameResultType.kDraw,
        MatchResult.MatchResultType.MRT_QUIT => EGameResultType.kRetire,
        MatchResult.MatchResultType.MRT_PLAYING => EGameResultType.kUndecided,
        _ => EGameResultType.kLose,
    };

    /// <summary>Whether there are no teams.</summary>
    public static bool IsIndivisualMatch(this ScoringMatchType type) => type is ScoringMatchType.SMT_INVALID
        or ScoringMatchType.SMT_INDIV_SURVIVAL or ScoringMatchType.SMT_INDIV_EAT_DUMPLING or ScoringMatchType.SMT_INDIV_BOUNTY or ScoringMatchType.SMT_ZOMBIE;
}
