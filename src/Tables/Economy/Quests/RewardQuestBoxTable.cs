/*
 * Describes each box by the points it requires and up to five rewards, which GetRewards gathers
 * from the numbered columns into one list.
 */
namespace Kiv.Tables.Economy.Quests;

/// <summary>Boxes that players open with the points from quests.</summary>
public sealed class RewardQuestBoxTable()
    : KeyedTable<RewardQuestBoxTable, int, RewardQuestBoxTable.RewardQuestBoxData>("RewardQuestBox", "vk_reward_quest_box.json", row => row.ID)
{
    public sealed class RewardQuestBoxData
    {
        public int ID { get; init; }
        public int RequiredPoints { get; init; }
        /// <summary>
        /// GetRewards doesn't look at this value, so it passes on the same five pairs for each
        /// type.
        /// </summary>
        public int DistributionType { get; init; }
        [RowOf<ItemTable>] public int RewardItemID1 { get; init; }
        public int RewardCount1 { get; init; }
        [RowOf<ItemTable>] public int RewardItemID2 { get; init; }
        public int RewardCount2 { get; init; }
        [RowOf<ItemTable>] public int RewardItemID3 { get; init; }
        public int RewardCount3 { get; init; }
        [RowOf<ItemTable>] public int RewardItemID4 { get; init; }
        public int RewardCount4 { get; init; }
        [RowOf<ItemTable>] public int RewardItemID5 { get; init; }
        public int RewardCount5 { get; init; }

        /// <summary>
        /// Pairs each item with the count of the same number, in column order. A new reward column
        /// has to be added here too, or it won't appear in the list.
        /// </summary>
        public List<ItemCount> GetRewards() =>
            ItemCount.ListOf(
                (RewardItemID1, RewardCount1), (RewardItemID2, RewardCount2), (RewardItemID3, RewardCount3),
                (RewardItemID4, RewardCount4), (RewardItemID5, RewardCount5));
    }
}
