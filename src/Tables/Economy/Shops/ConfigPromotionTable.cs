/*
 * Finds a whole number by its text ID, which is compared as a string key, so code and JSON must
 * spell it alike.
 */
namespace Kiv.Tables.Economy.Shops;

/// <summary>How many diamonds players get for watching advertisements.</summary>
public sealed class ConfigPromotionTable()
    : KeyedTable<ConfigPromotionTable, string, ConfigPromotionTable.ConfigPromotionData>("ConfigPromotion", "vk_config_promotion.json", row => row.ID)
{
    public sealed class ConfigPromotionData
    {
        public string ID { get; init; } = "";
        public int IntValue { get; init; }
    }
}
