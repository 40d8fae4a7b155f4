namespace Kiv.Tables.Economy.Rewards;

/// <summary>What a new account owns. A piece unlocks its character or super skill; the first of each, and the first two skill tickets, are equipped.</summary>
public sealed class RewardNewAccountTable()
    : ListTable<RewardNewAccountTable, RewardNewAccountTable.RewardNewAccountData>("RewardNewAccount", "vk_reward_new_account.json")
{
    public sealed class RewardNewAccountData
    {
        [RowOf<ItemTable>] public int ItemID { get; init; }
        public int Count { get; init; }
    }
}
