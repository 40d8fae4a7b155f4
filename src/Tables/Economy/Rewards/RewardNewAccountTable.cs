namespace Kiv.Tables.Economy.Rewards;

/// <summary>
/// What a new account owns. A piece means that the player has that character or super skill. The first of each, and the first two skill
/// tickets, are also chosen for matches.
/// </summary>
public sealed class RewardNewAccountTable()
    : ListTable<RewardNewAccountTable, RewardNewAccountTable.RewardNewAccountData>("RewardNewAccount", "vk_reward_new_account.json")
{
    public sealed class RewardNewAccountData
    {
        [RowOf<ItemTable>] public int ItemID { get; init; }
        public int Count { get; init; }
    }
}
