namespace Kiv.Tables.Economy.Passes;

/// <summary>What can be in the boxes for players who have reached the highest rank.</summary>
public sealed class RewardBubblePassBoxTable()
    : KeyedTable<RewardBubblePassBoxTable, int, RewardBubblePassBoxTable.RewardBubblePassBoxData>(
        "RewardBubblePassBox", "vk_reward_bubble_pass_box.json", row => row.Id)
{
    public sealed class RewardBubblePassBoxData
    {
        public int Id { get; init; }
        [RowOf<ItemTable>] public int ItemID { get; init; }
        public int Amount { get; init; }
    }
}
