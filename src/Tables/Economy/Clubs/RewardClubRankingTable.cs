using Kiv.Tables.Economy.Rankings;

namespace Kiv.Tables.Economy.Clubs;

/// <summary>What places of clubs in a season are worth.</summary>
public sealed class RewardClubRankingTable()
    : KeyedTable<RewardClubRankingTable, int, RewardClubRankingTable.RewardClubRankingData>(
        "RewardClubRanking", "vk_reward_club_ranking.json", row => row.Index)
{
    public sealed class RewardClubRankingData : PyramidRankBand;
}
