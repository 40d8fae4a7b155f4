/*
 * Stores one whole number, Lose, under each numeric ID; the table itself does no calculation with
 * it.
 */
namespace Kiv.Tables.Economy.Rewards;

/// <summary>The money that players get for matches.</summary>
public sealed class RewardVirirTable()
    : KeyedTable<RewardVirirTable, int, RewardVirirTable.RewardVirirData>("RewardVirir", "vk_reward_virir.json", row => row.ID)
{
    public sealed class RewardVirirData
    {
        public int ID { get; init; }
        public int Lose { get; init; }
    }
}
