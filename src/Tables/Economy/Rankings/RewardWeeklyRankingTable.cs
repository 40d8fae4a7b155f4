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

    public sealed class RewardWeeklyRankingData : IRankBand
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
        /// <summary>How high the player stands on the pyramid, in thousandths.</summary>
        public int DisplayPyramidRankRate { get; init; }

        public List<ItemCount> GetRewards() =>
            ItemCount.ListOf(
                (Reward1, Reward1Value), (Reward2, Reward2Value), (Reward3, Reward3Value), (Reward4, Reward4Value),
                (Reward5, Reward5Value), (Reward6, Reward6Value), (Reward7, Reward7Value));
    }
}
