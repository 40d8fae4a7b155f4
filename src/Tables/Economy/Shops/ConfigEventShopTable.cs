/*
 * Keeps the rows of a JSON file under their text ID, where each row has room for a text and a
 * whole number.
 */
namespace Kiv.Tables.Economy.Shops;

[Served(CanReload = true)]
public sealed class ConfigEventShopTable()
    : KeyedTable<ConfigEventShopTable, string, ConfigEventShopTable.ConfigEventShopData>("ConfigEventShop", "vk_config_event_shop.json", row => row.ID)
{
    public sealed class ConfigEventShopData
    {
        public string ID { get; init; } = "";
        public string StringValue { get; init; } = "";
        public int IntValue { get; init; }
    }
}
