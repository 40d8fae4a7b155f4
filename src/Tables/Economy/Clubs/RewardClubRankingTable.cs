using Kiv.Tables.Economy.Rankings;

namespace Kiv.Tables.Economy.Clubs;

/// <summary>Season rewards by club rank.</summary>
public sealed class RewardClubRankingTable()
    : KeyedTable<RewardClubRankingTable, int, RewardClubRankingTable.RewardClubRankingData>(
        "RewardClubRanking", "vk_reward_club_ranking.json", row => row.Index)
{
    /// <summary>The row of a club; null for one that has no place.</summary>
    public RewardClubRankingData? GetRow(int place, float percentile) => RankBand.Find(Rows, place, percentile);

    public sealed class RewardClubRankingData : PyramidRankBand;
}
