namespace Kiv.Server;

/// <summary>An account's ranking scores, and the results of ended weeks and seasons that it hasn't been shown yet.</summary>
[Stored("scores")]
public sealed class Scores
{
    /// <summary>Of the running season and week. A player without an entry has no place.</summary>
    public Dictionary<RankingMode, Score> Current { get; set; } = [];

    public Score? AllTimeCharm { get; set; }

    /// <summary>The player's last match on each ladder, until staying away has cost points.</summary>
    public Dictionary<RankingMode, long> PlayedAt { get; set; } = [];

    public List<SCLadderHistory.Entry> History { get; set; } = [];
    public List<SCLadderDiapausePenalty> UntoldPenalties { get; set; } = [];
    public SCCheckRankingSeason? UntoldSeason { get; set; }
    public SCCheckWeeklyRankingReward.WeeklyResult? UntoldWeek { get; set; }

    public int PointsIn(RankingMode mode) => Current.GetValueOrDefault(mode)?.Points ?? 0;
}

/// <param name="Turn">Of equal scores, the one that was reached first ranks higher.</param>
public sealed record Score(int Points, long Turn)
{
    public static Score Reached(Call call, int points) => new(points, call.Data.NextId("score"));
}
