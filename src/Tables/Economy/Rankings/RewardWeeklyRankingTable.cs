namespace Kiv.Tables.Economy.Rankings;

/// <summary>What places in the weekly ranking are worth.</summary>
public sealed class RewardWeeklyRankingTable()
    : KeyedTable<RewardWeeklyRankingTable, int, RewardWeeklyRankingTable.RewardWeeklyRankingData>(
        "RewardWeeklyRanking", "vk_reward_weekly_ranking.json", row => row.Index)
{
    /// <summary>The row of a player; null for one who has no place.</summary>
    public RewardWeeklyRankingData? GetRow(int place, float percentile) => place <= 0
        ? null
        : Rows.FirstOrDefault(row => row.Contains(place, percentile)) ?? Rows.FirstOrDefault(row => row.RankValueMax == -1);

    public sealed class RewardWeeklyRankingData : PyramidRankBand;
}
