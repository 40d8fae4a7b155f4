using Kiv.Tables.Match;
using static Kiv.Protocol.MatchResult;

namespace Kiv.Server;

/// <summary>Chooses the best player of a match, and decides how the match was won.</summary>
internal static class Distinctions
{
    private const int Allrounder = 1, Rescuer = 2, NeverPopped = 4, PearlHunter = 5, Carrier = 6, Survivor = 7;

    /// <summary>The side of the hunters in tag, as the result lists it.</summary>
    private const int HunterSide = 0;

    /// <summary>Honours that depend on the final result, with their ids in the honour table.</summary>
    private static readonly (int Id, Func<MatchResult, bool> IsEarned)[] Honors =
    [
        (102, entry => entry is { result: MatchResultType.MRT_WIN, deaths: 0, kills: >= 3 }),
        (204, entry => entry.kills >= 8),
        (302, entry => entry.saves is 3 or 4),
        (402, entry => entry.captures >= 6),
        (502, entry => entry.result_category == MatchResultCategory.MRC_WIN_COME_FROM_BEHIND),
    ];

    public static void Award(MatchEnded end)
    {
        if (end.Finisher is { } finisher)
        {
            AwardHonors(end.Result.results[finisher.Slot]);
            return;
        }
        List<MatchResult> stayed = [.. end.Ranks.Where(rank => !rank.HasLeft).Select(rank => end.Result.results[(int)rank.Player.UID])];
        if (stayed.Count == 0)
            return;
        var best = stayed.MaxBy(entry => MeritOf(entry, end))!;
        if (GameModesTable.GetTableRow((int)end.Order.Mode) is { MVP: true })
            (best.is_mvp, best.mvp_title_id) = (true, TitleOf(best, end));
        if (end.Result.team_scores.Count == 2 && end.Order.Mode.TeamCount() == 2)
            stayed.ForEach(entry => entry.result_category = CategoryOf(entry, end));
        stayed.ForEach(AwardHonors);
    }

    /// <summary>
    /// In modes with two teams and in tag, gives each player their own place. Before this, all players of a side have the same place.
    /// </summary>
    [Listener(Order = 100)]
    private static void RankPlayers(Call call, MatchEnded end)
    {
        if (end.Order.Mode.TeamCount() != 2 && !IsTag(end))
            return;
        var merits = end.Result.results.Where(entry => entry.survival_ranking > 0).ToDictionary(entry => entry, entry => MeritOf(entry, end));
        foreach (var (entry, merit) in merits)
            entry.survival_ranking = 1 + merits.Values.Count(other => other.CompareTo(merit) > 0);
    }

    private static void AwardHonors(MatchResult entry) => entry.achieve_honors.AddRange(Honors.Where(honor => honor.IsEarned(entry)).Select(honor => honor.Id));

    /// <summary>
    /// What decides both who is the best player and which place each player has, so that the best player is always the first. Between two teams
    /// of several players, what each has done counts first, and then who won. Otherwise the winners come first.
    /// </summary>
    private static (bool, int, uint, uint, int, uint, bool) MeritOf(MatchResult entry, MatchEnded end)
    {
        var hasStayed = entry.result != MatchResultType.MRT_QUIT;
        // The tables of a game of tag show only points, so players of a side who have the same points share a place.
        if (IsTag(end))
            return (hasStayed, -entry.survival_ranking, entry.mode_score, 0, 0, 0, false);
        var isOwn = end.Order.Mode.TeamCount() == 2 && end.Order.Seats.Count > 2;
        return (hasStayed, isOwn ? 0 : -entry.survival_ranking, entry.mode_score, entry.kills + entry.saves,
            -entry.survival_ranking, entry.captures, entry.is_mvp);
    }

    private static bool IsTag(MatchEnded end) => end.Order.Room.scoring_match_type == ScoringMatchType.SMT_ZOMBIE;

    private static int TitleOf(MatchResult best, MatchEnded end) => end.Order.Room.scoring_match_type switch
    {
        ScoringMatchType.SMT_INDIV_EAT_DUMPLING or ScoringMatchType.SMT_TEAM_EAT_DUMPLING => PearlHunter,
        ScoringMatchType.SMT_TEAM_MOVE_DUMPLING => Carrier,
        ScoringMatchType.SMT_INDIV_SURVIVAL or ScoringMatchType.SMT_TEAM_SURVIVAL when IsLastSide(best, end) => Survivor,
        _ when end.Order.Mode.IsSurvival() && IsLastSide(best, end) => Survivor,
        _ when best.saves > best.kills => Rescuer,
        // Hunters were caught, even if nobody has popped them.
        _ => best.deaths == 0 && !(IsTag(end) && best.team == HunterSide) ? NeverPopped : Allrounder,
    };

    /// <summary>False for the beaten side, and if time ran out with several sides left.</summary>
    private static bool IsLastSide(MatchResult best, MatchEnded end) => best.result == MatchResultType.MRT_WIN
        && end.Ranks.Where(static rank => !rank.HasLeft && rank.Deaths <= rank.Revives).DistinctBy(static rank => rank.Player.OriginTeamId).Count() <= 1;

    private static MatchResultCategory CategoryOf(MatchResult entry, MatchEnded end)
    {
        var (own, other) = (end.Result.team_scores[entry.team], end.Result.team_scores[1 - entry.team]);
        // Whether the other team has a score at all. In modes in which the score counts lives, every beaten team ends at 0,
        // so there this says nothing about a clear win.
        var hasConceded = other > 0 || end.Ranks.Any(rank => rank.Player.OriginTeamId != entry.team && rank.TeamScore > 0);
        var comeback = Math.Max(2, own * ConfigGlobalTable.GetInt("MatchReward:ComebackPercent") / 100f);
        return entry.result switch
        {
            MatchResultType.MRT_WIN when !hasConceded && own > 0 => MatchResultCategory.MRC_WIN_SWEEP,
            MatchResultType.MRT_WIN when end.LateDeficits.GetValueOrDefault(entry.team) >= comeback => MatchResultCategory.MRC_WIN_COME_FROM_BEHIND,
            MatchResultType.MRT_LOSE when other - own == 1 => MatchResultCategory.MRC_LOSE_REGRETTABLE,
            MatchResultType.MRT_WIN when end.HasTimedOut => MatchResultCategory.MRC_TIMEOUT_WIN,
            MatchResultType.MRT_LOSE when end.HasTimedOut && (own, other) is not (0, > 0) => MatchResultCategory.MRC_TIMEOUT_LOSE,
            _ => entry.result_category,
        };
    }
}
