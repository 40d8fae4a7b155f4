namespace Kiv.Tables.Economy.Shops;

/// <summary>What products bought for real money give. The game server brings it up to date.</summary>
public sealed class BillingShopItemTable()
    : KeyedTable<BillingShopItemTable, int, BillingShopItemTable.BillingShopItemData>("BillingShopItem", "vk_billing_shop_item.json", row => row.ID)
{
    /// <summary>Values of <see cref="BillingShopItemData.ResetType"/>: the special offers of a week, and the packages of a season.</summary>
    public const int Weekly = 2, Seasonal = 3;

    public sealed class BillingShopItemData
    {
        public int ID { get; init; }
        [TextKey] public string NameKey { get; init; } = "";
        public int DiaAmount { get; init; }
        /// <summary>Further diamonds for the first purchase.</summary>
        public int FirstBonus { get; init; }
        [RowOf<ItemTable>] public int[] PackID { get; init; } = [];
        /// <summary>Parallel to the list above.</summary>
        public int[] PackAmount { get; init; } = [];
        /// <summary>How often a player may buy it; no limit below 1.</summary>
        public int PurchaseCount { get; init; }
        /// <summary>When its count of purchases starts anew, which is also the tab that lists it.</summary>
        public int ResetType { get; init; }
        public int SubscribeDays { get; init; }
        public bool IsOnSale { get; init; }
        public bool IsFree { get; init; }
        public bool IsRecommended { get; init; }
        public int DiscountValue { get; init; }
        [TextKey] public string DiscountTag { get; init; } = "";
        [ResourcePath] public string ImagePath { get; init; } = "";
        /// <summary>Of its banner among the shop's recommendations; empty when it has none.</summary>
        [ResourcePath] public string BannerImage { get; init; } = "";
        /// <summary>0 none, 1 new, 2 popular.</summary>
        public int BadgeType { get; init; }
        public string BonusText { get; init; } = "";
        public string FirstPurchaseText { get; init; } = "";

        /// <summary>The items of the package, then its diamonds. Unknown items and those without an amount are left out; 0 minutes means permanent.</summary>
        public List<ItemCount> GetGoods()
        {
            var goods = PackID.Zip(PackAmount, (id, count) => new ItemCount(id, count))
                .Where(item => ItemTable.GetTableRow(item.ItemID) is { } row && item.Count >= (row.IsExpirable() ? 0 : 1)).ToList();
            if (DiaAmount > 0)
                goods.Add(new ItemCount(EMoneyType.kDiamond.ToItemID(), DiaAmount));
            return goods;
        }

        /// <summary>The package page lists only products with a purchase limit.</summary>
        public bool IsInPackagePage(int tab) => IsOnSale && PurchaseCount >= 1 && ResetType == tab;
    }
}
