namespace Kiv.Tables.Economy.Growth;

/// <summary>What further pages for cores cost.</summary>
public sealed class ConfigPriceCorePageTable()
    : KeyedTable<ConfigPriceCorePageTable, int, ConfigPriceCorePageTable.ConfigPriceCorePageData>(
        "ConfigPriceCorePage", "vk_config_price_core_page.json", row => row.ID)
{
    public sealed class ConfigPriceCorePageData
    {
        /// <summary>Which page it is, counting all.</summary>
        public int ID { get; init; }
        public int MoneyType { get; init; }
        public int Price { get; init; }
    }
}
