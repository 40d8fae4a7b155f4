namespace Kiv.Tables.Economy.Shops;

public sealed class DailyShopConfigTable()
    : RecordTable<DailyShopConfigTable, DailyShopConfigTable.DataData>("DailyShopConfig", "vk_daily_shop_config.json", "data")
{
    public sealed class DataData
    {
        public int SlotCount { get; init; }
        /// <summary>The EMoneyType of each refresh of a day. There are as many refreshes as entries.</summary>
        public int[] RefreshPriceType { get; init; } = [];
        public int[] RefreshPrice { get; init; } = [];

        public int GetRefreshesLeft(int refreshCount) => Math.Max(RefreshPriceType.Length - refreshCount, 0);

        /// <summary>What the next refresh costs after that many today.</summary>
        public (EMoneyType Money, int Price) GetRefreshPrice(int refreshCount) =>
            ((EMoneyType)RefreshPriceType.ElementAtOrDefault(refreshCount), RefreshPrice.ElementAtOrDefault(refreshCount));
    }
}
