namespace Kiv.Tables.Economy.Rankings;

/// <summary>Rewards by place in the weekly ranking.</summary>
public sealed class RewardWeeklyRankingTable()
    : KeyedTable<RewardWeeklyRankingTable, int, RewardWeeklyRankingTable.RewardWeeklyRankingData>(
        "RewardWeeklyRanking", "vk_reward_weekly_ranking.json", row => row.Index)
{
    /// <summary>The row of a player; null for one who has no place.</summary>
    public RewardWeeklyRankingData? GetRow(int place, float percentile) => RankBand.Find(Rows, place, percentile);

    public sealed class RewardWeeklyRankingData : PyramidRankBand;
}
