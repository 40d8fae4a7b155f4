namespace Kiv.Tables.Economy.Shops;

[Served(CanReload = true)]
public sealed class DailyShopConfigTable()
    : RecordTable<DailyShopConfigTable, DailyShopConfigTable.DataData>("DailyShopConfig", "vk_daily_shop_config.json", "data")
{
    public sealed class DataData
    {
        public int SlotCount { get; init; }
        /// <summary>The kind of money for each refresh of a day. The number of entries is also the number of refreshes.</summary>
        [ValueOf<EMoneyType>] public int[] RefreshPriceType { get; init; } = [];
        [AsLongAs(nameof(RefreshPriceType))] public int[] RefreshPrice { get; init; } = [];

        public int GetRefreshesLeft(int refreshCount) => Math.Max(RefreshPriceType.Length - refreshCount, 0);

        /// <summary>Returns the price of the next refresh. The argument says how many there have been today.</summary>
        public (EMoneyType Money, int Price) GetRefreshPrice(int refreshCount) =>
            ((EMoneyType)RefreshPriceType.ElementAtOrDefault(refreshCount), RefreshPrice.ElementAtOrDefault(refreshCount));
    }
}
