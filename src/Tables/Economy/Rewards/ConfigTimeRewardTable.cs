/*
 * Keeps whole-number settings under text keys: a lookup by the ID string gives the row that holds
 * IntValue.
 */
namespace Kiv.Tables.Economy.Rewards;

public sealed class ConfigTimeRewardTable()
    : KeyedTable<ConfigTimeRewardTable, string, ConfigTimeRewardTable.ConfigTimeRewardData>("ConfigTimeReward", "vk_config_time_reward.json", row => row.ID)
{
    public sealed class ConfigTimeRewardData
    {
        public string ID { get; init; } = "";
        public int IntValue { get; init; }
    }
}
