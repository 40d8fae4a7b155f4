using Kiv.Tables.Economy.Rankings;

namespace Kiv.Tables.Economy.Clubs;

/// <summary>The rewards at the end of a season, by the rank of the club.</summary>
public sealed class RewardClubRankingTable()
    : KeyedTable<RewardClubRankingTable, int, RewardClubRankingTable.RewardClubRankingData>(
        "RewardClubRanking", "vk_reward_club_ranking.json", row => row.Index)
{
    /// <summary>Returns the row for a club, or null if the club has no place.</summary>
    public RewardClubRankingData? GetRow(int place, float percentile) => RankBand.Find(Rows, place, percentile);

    public sealed class RewardClubRankingData : PyramidRankBand;
}
