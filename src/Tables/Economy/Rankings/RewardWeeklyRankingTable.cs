namespace Kiv.Tables.Economy.Rankings;

/// <summary>The rewards for the places in the weekly ranking.</summary>
public sealed class RewardWeeklyRankingTable()
    : KeyedTable<RewardWeeklyRankingTable, int, RewardWeeklyRankingTable.RewardWeeklyRankingData>(
        "RewardWeeklyRanking", "vk_reward_weekly_ranking.json", row => row.Index)
{
    /// <summary>Returns the row for a player, or null if they have no place.</summary>
    public RewardWeeklyRankingData? GetRow(int place, float percentile) => RankBand.Find(Rows, place, percentile);

    public sealed class RewardWeeklyRankingData : PyramidRankBand;
}
