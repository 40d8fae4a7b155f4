namespace Kiv.Tables.Monster;

/// <summary>Rewards that a player gets the first time they reach a stage.</summary>
public sealed class MMFirstClearRewardTable()
    : KeyedTable<MMFirstClearRewardTable, int, MMFirstClearRewardTable.MMFirstClearRewardData>(
        "MMFirstClearReward", "vk_mmfirst_clear_reward.json", row => row.ID)
{
    public MMFirstClearRewardData? GetNext(IReadOnlySet<int> claimed) =>
        Rows.FirstOrDefault(row => row.Chapter != 0 && !claimed.Contains(row.ID));

    public sealed class MMFirstClearRewardData
    {
        public int ID { get; init; }
        /// <summary>If this is 0, the game never offers the reward, and there is a gap in the list.</summary>
        public int Chapter { get; init; }
        public int Stage { get; init; }
        [RowOf<ItemTable>] public int RewardItemID1 { get; init; }
        public int RewardItemCount1 { get; init; }
        [RowOf<ItemTable>] public int RewardItemID2 { get; init; }
        public int RewardItemCount2 { get; init; }
        [RowOf<ItemTable>] public int RewardItemID3 { get; init; }
        public int RewardItemCount3 { get; init; }
        [RowOf<ItemTable>] public int RewardItemID4 { get; init; }
        public int RewardItemCount4 { get; init; }
        [RowOf<ItemTable>] public int RewardItemID5 { get; init; }
        public int RewardItemCount5 { get; init; }

        /// <summary>
        /// Whether the reward is for clearing the whole chapter. The entrance counts as a stage, too, so the highest stage
        /// number of a chapter has no room.
        /// </summary>
        public bool IsForClearing() => Stage >= MMChaptersTable.GetTableRow(Chapter)?.MaxStage;

        public List<ItemCount> GetRewards() =>
            ItemCount.ListOf(
                (RewardItemID1, RewardItemCount1), (RewardItemID2, RewardItemCount2), (RewardItemID3, RewardItemCount3),
                (RewardItemID4, RewardItemCount4), (RewardItemID5, RewardItemCount5));

        public bool IsAvailable(int highestChapter, int highestStage) =>
            Chapter < highestChapter || Chapter == highestChapter && Stage <= highestStage;
    }
}
