/*
 * Keys each candidate by its own ID and points to the goods through ShopID, so several rows with
 * different pools, levels or weights can refer to the same ShopTable row.
 */
namespace Kiv.Tables.Economy.Shops;

/// <summary>The goods from which the daily shop picks its offers.</summary>
[Served(CanReload = true)]
public sealed class DailyShopTable()
    : KeyedTable<DailyShopTable, int, DailyShopTable.DailyShopData>("DailyShop", "vk_daily_shop.json", row => row.ID)
{
    public sealed class DailyShopData
    {
        public int ID { get; init; }
        public int Pool { get; init; }
        [RowOf<ShopTable>] public int ShopID { get; init; }
        public int MinLevel { get; init; }
        public int Weight { get; init; }
    }
}
