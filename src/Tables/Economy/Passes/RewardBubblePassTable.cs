namespace Kiv.Tables.Economy.Passes;

/// <summary>What each rank of the season pass gives. The game server brings it up to date.</summary>
public sealed class RewardBubblePassTable()
    : KeyedTable<RewardBubblePassTable, int, RewardBubblePassTable.RewardBubblePassData>("RewardBubblePass", "vk_reward_bubble_pass.json", row => row.ID)
{
    public int GetMaxGrade() => Rows.Select(row => row.Grade).DefaultIfEmpty().Max();

    public sealed class RewardBubblePassData
    {
        public int ID { get; init; }
        /// <summary>The rank.</summary>
        public int Grade { get; init; }
        [RowOf<ItemTable>] public int RewardItemID1 { get; init; }
        public int RewardCount1 { get; init; }
        [RowOf<ItemTable>] public int PremiumReward1 { get; init; }
        public int PremiumCount1 { get; init; }
        [RowOf<ItemTable>] public int PremiumReward2 { get; init; }
        public int PremiumCount2 { get; init; }
        [RowOf<ItemTable>] public int PremiumReward3 { get; init; }
        public int PremiumCount3 { get; init; }
        [RowOf<ItemTable>] public int PremiumReward4 { get; init; }
        public int PremiumCount4 { get; init; }
        [RowOf<ItemTable>] public int PremiumReward5 { get; init; }
        public int PremiumCount5 { get; init; }
        [RowOf<ItemTable>] public int PremiumReward6 { get; init; }
        public int PremiumCount6 { get; init; }
        /// <summary>Which premium rewards are shown together, counted from 1.</summary>
        public int[] PremiumPreviewSet { get; init; } = [];

        public List<ItemCount> GetRewards() =>
            ItemCount.ListOf((RewardItemID1, RewardCount1));

        public List<ItemCount> GetPremiumRewards() =>
            ItemCount.ListOf(
                (PremiumReward1, PremiumCount1), (PremiumReward2, PremiumCount2), (PremiumReward3, PremiumCount3),
                (PremiumReward4, PremiumCount4), (PremiumReward5, PremiumCount5), (PremiumReward6, PremiumCount6));

        /// <summary>The premium rewards to show beforehand, as far as their items exist.</summary>
        public IEnumerable<ItemCount> GetPreview()
        {
            ItemCount[] rewards =
            [
                new(PremiumReward1, PremiumCount1), new(PremiumReward2, PremiumCount2), new(PremiumReward3, PremiumCount3),
                new(PremiumReward4, PremiumCount4), new(PremiumReward5, PremiumCount5), new(PremiumReward6, PremiumCount6),
            ];
            return PremiumPreviewSet.Where(number => number >= 1 && number <= rewards.Length).Select(number => rewards[number - 1])
                .Where(reward => ItemTable.GetTableRow(reward.ItemID) != null);
        }
    }
}
