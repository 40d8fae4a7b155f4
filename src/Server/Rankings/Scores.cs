namespace Kiv.Server;

/// <summary>An account's ranking scores, and the results of past weeks and seasons that the player hasn't seen yet.</summary>
[Stored("scores")]
public sealed class Scores
{
    /// <summary>The scores of the current season and week. A player without a score has no place in that ranking.</summary>
    public Dictionary<RankingMode, Score> Current { get; set; } = [];

    public Score? AllTimeCharm { get; set; }

    /// <summary>
    /// By ladder: the time of the player's last match in the current season. It is removed when the player has lost points for not playing.
    /// </summary>
    public Dictionary<RankingMode, long> PlayedAt { get; set; } = [];

    public List<SCLadderHistory.Entry> History { get; set; } = [];
    public List<SCLadderDiapausePenalty> UntoldPenalties { get; set; } = [];
    public SCCheckRankingSeason? UntoldSeason { get; set; }
    public SCCheckWeeklyRankingReward.WeeklyResult? UntoldWeek { get; set; }

    public int PointsIn(RankingMode mode) => Current.GetValueOrDefault(mode)?.Points ?? 0;
}

/// <param name="Turn">Of two equal scores, the one that was reached first ranks higher.</param>
public sealed record Score(int Points, long Turn)
{
    public static Score Reached(Call call, int points) => new(points, call.Data.NextId("score"));
}
