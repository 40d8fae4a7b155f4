namespace Kiv.Tables.Economy.Growth;

/// <summary>The prices of additional pages for cores.</summary>
[Served(AtLogin = true)]
public sealed class ConfigPriceCorePageTable()
    : KeyedTable<ConfigPriceCorePageTable, int, ConfigPriceCorePageTable.ConfigPriceCorePageData>(
        "ConfigPriceCorePage", "vk_config_price_core_page.json", row => row.ID)
{
    public sealed class ConfigPriceCorePageData
    {
        /// <summary>The number of the page. The free pages count, too.</summary>
        public int ID { get; init; }
        [ValueOf<EMoneyType>] public int MoneyType { get; init; }
        public int Price { get; init; }
    }
}
