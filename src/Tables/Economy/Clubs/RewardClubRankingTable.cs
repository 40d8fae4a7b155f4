using Kiv.Tables.Economy.Rankings;

namespace Kiv.Tables.Economy.Clubs;

/// <summary>What places of clubs in a season are worth.</summary>
public sealed class RewardClubRankingTable()
    : KeyedTable<RewardClubRankingTable, int, RewardClubRankingTable.RewardClubRankingData>(
        "RewardClubRanking", "vk_reward_club_ranking.json", row => row.Index)
{
    public sealed class RewardClubRankingData : IRankBand
    {
        public int Index { get; init; }
        /// <summary>An ERankType value.</summary>
        public int RankType { get; init; }
        public int RankValueMin { get; init; }
        public int RankValueMax { get; init; }
        [RowOf<ItemTable>] public int Reward1 { get; init; }
        public int Reward1Value { get; init; }
        [RowOf<ItemTable>] public int Reward2 { get; init; }
        public int Reward2Value { get; init; }
        [RowOf<ItemTable>] public int Reward3 { get; init; }
        public int Reward3Value { get; init; }
        [RowOf<ItemTable>] public int Reward4 { get; init; }
        public int Reward4Value { get; init; }
        [RowOf<ItemTable>] public int Reward5 { get; init; }
        public int Reward5Value { get; init; }
        [RowOf<ItemTable>] public int Reward6 { get; init; }
        public int Reward6Value { get; init; }
        [RowOf<ItemTable>] public int Reward7 { get; init; }
        public int Reward7Value { get; init; }
        public int DisplayPyramidRankRate { get; init; }

        public List<ItemCount> GetRewards() =>
            ItemCount.ListOf(
                (Reward1, Reward1Value), (Reward2, Reward2Value), (Reward3, Reward3Value), (Reward4, Reward4Value),
                (Reward5, Reward5Value), (Reward6, Reward6Value), (Reward7, Reward7Value));
    }
}
