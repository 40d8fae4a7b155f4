namespace Kiv.Tables.Economy.Shops;

/// <summary>What players get for the products that they buy with real money. The game server sends the latest list.</summary>
[Served(AtLogin = true, CanReload = true)]
public sealed class BillingShopItemTable()
    : KeyedTable<BillingShopItemTable, int, BillingShopItemTable.BillingShopItemData>("BillingShopItem", "vk_billing_shop_item.json", row => row.ID)
{
    /// <summary>Two values of <see cref="BillingShopItemData.ResetType"/>: special offers of a week, and packages of a season.</summary>
    public const int Weekly = 2, Seasonal = 3;

    public sealed class BillingShopItemData
    {
        public int ID { get; init; }
        [TextKey] public string NameKey { get; init; } = "";
        public int DiaAmount { get; init; }
        /// <summary>How many more diamonds a player gets for the first purchase.</summary>
        public int FirstBonus { get; init; }
        [RowOf<ItemTable>] public int[] PackID { get; init; } = [];
        /// <summary>The count of each item in the list above.</summary>
        [AsLongAs(nameof(PackID))] public int[] PackAmount { get; init; } = [];
        /// <summary>How many times a player can buy the product. If it is below 1, there is no limit.</summary>
        public int PurchaseCount { get; init; }
        /// <summary>
        /// When players can buy the product again: 2 in the next week, 3 in the next season, 0 never. The tab on which the product appears depends
        /// on this, too.
        /// </summary>
        [OneOf(0, 2, 3)] public int ResetType { get; init; }
        public int SubscribeDays { get; init; }
        public bool IsOnSale { get; init; }
        public bool IsFree { get; init; }
        public bool IsRecommended { get; init; }
        public int DiscountValue { get; init; }
        [TextKey] public string DiscountTag { get; init; } = "";
        [ResourcePath] public string ImagePath { get; init; } = "";
        /// <summary>The banner of the product among the shop's recommendations; empty if it has none.</summary>
        [ResourcePath] public string BannerImage { get; init; } = "";
        [ValueOf<ETagType>] public int BadgeType { get; init; }
        public string BonusText { get; init; } = "";
        public string FirstPurchaseText { get; init; } = "";

        /// <summary>
        /// Returns the items of the package, and then its diamonds. Items that don't exist or have no count are left out. For an item that
        /// expires, 0 minutes mean that the player keeps it for ever.
        /// </summary>
        public List<ItemCount> GetGoods()
        {
            var goods = new List<ItemCount>();
            for (var i = 0; i < Math.Min(PackID.Length, PackAmount.Length); i++)
                if (ItemTable.GetTableRow(PackID[i]) is { } row && PackAmount[i] >= (row.IsExpirable() ? 0 : 1))
                    goods.Add(new ItemCount(PackID[i], PackAmount[i]));
            if (DiaAmount > 0)
                goods.Add(new ItemCount(EMoneyType.kDiamond.ToItemID(), DiaAmount));
            return goods;
        }

        /// <summary>Whether a tab of the package page shows the product. The page has only products with a purchase limit.</summary>
        public bool IsInPackagePage(int tab) => IsOnSale && PurchaseCount >= 1 && ResetType == tab;
    }
}
