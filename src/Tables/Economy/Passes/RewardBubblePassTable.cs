/*
 * Lists what the season pass gives at each rank, split into one basic reward and up to six premium
 * ones. Callers pick the rows of a rank with Of, then ask the row for its basic rewards, its
 * premium rewards or a short preview. Rows are keyed by ID and not by rank, so a rank is found by
 * filtering.
 */
namespace Kiv.Tables.Economy.Passes;

/// <summary>The rewards for each rank of the season pass. The game server sends the latest ones.</summary>
[Served(CanReload = true)]
public sealed class RewardBubblePassTable()
    : KeyedTable<RewardBubblePassTable, int, RewardBubblePassTable.RewardBubblePassData>("RewardBubblePass", "vk_reward_bubble_pass.json", row => row.ID)
{
    /// <summary>
    /// Gives an empty sequence for a rank without rows, and several rows if they share the rank.
    /// </summary>
    public IEnumerable<RewardBubblePassData> Of(int grade) => Rows.Where(row => row.Grade == grade);

    /// <summary>
    /// DefaultIfEmpty makes the result 0 for an empty table, where Max alone would throw.
    /// </summary>
    public int GetMaxGrade() => Rows.Select(row => row.Grade).DefaultIfEmpty().Max();

    public sealed class RewardBubblePassData
    {
        public int ID { get; init; }
        /// <summary>The rank, counted from 1.</summary>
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
        /// <summary>The numbers of the premium rewards that the preview shows, counted from 1.</summary>
        public int[] PremiumPreviewSet { get; init; } = [];

        public List<ItemCount> GetRewards() =>
            ItemCount.ListOf((RewardItemID1, RewardCount1));

        public List<ItemCount> GetPremiumRewards() =>
            ItemCount.ListOf(
                (PremiumReward1, PremiumCount1), (PremiumReward2, PremiumCount2), (PremiumReward3, PremiumCount3),
                (PremiumReward4, PremiumCount4), (PremiumReward5, PremiumCount5), (PremiumReward6, PremiumCount6));

        /// <summary>Returns the premium rewards for the preview. Items that don't exist are left out.</summary>
        public IEnumerable<ItemCount> GetPreview()
        {
            // Keeps all six places, even those without an item, so that reward number n is at
            // index n - 1.
            ItemCount[] rewards =
            [
                new(PremiumReward1, PremiumCount1), new(PremiumReward2, PremiumCount2), new(PremiumReward3, PremiumCount3),
                new(PremiumReward4, PremiumCount4), new(PremiumReward5, PremiumCount5), new(PremiumReward6, PremiumCount6),
            ];
            // Follows the order of PremiumPreviewSet: [2, 7, 1] gives the second reward and then
            // the first, as 7 is out of range. The range check must come before the indexing,
            // which would otherwise throw while the caller enumerates.
            return PremiumPreviewSet.Where(number => number >= 1 && number <= rewards.Length).Select(number => rewards[number - 1])
                .Where(reward => ItemTable.GetTableRow(reward.ItemID) != null);
        }
    }
}
