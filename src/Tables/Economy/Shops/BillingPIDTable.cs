namespace Kiv.Tables.Economy.Shops;

/// <summary>The products that stores sell for real money. The game server sends the latest list.</summary>
[Served(AtLogin = true, CanReload = true)]
public sealed class BillingPIDTable()
    : KeyedTable<BillingPIDTable, int, BillingPIDTable.BillingPIDData>("BillingPID", "vk_billing_pid.json", row => row.ID)
{
    /// <summary>Returns the products that a page shows in this store, in the order of the page.</summary>
    public IEnumerable<BillingPIDData> GetProducts(EPlatformStore store, EBillingDisplayType page) =>
        InStore(store).Where(row => (page == EBillingDisplayType.kPackageShop ? row.DisplayType.Trim() : row.DisplayType) == $"{page}")
            .OrderBy(row => page == EBillingDisplayType.kFirstPurchaseShop ? 0 : row.DisplayOrder);

    public IEnumerable<BillingPIDData> InStore(EPlatformStore store) => Rows.Where(row => "k" + row.Platform == $"{store}");

    public sealed class BillingPIDData
    {
        public int ID { get; init; }
        [RowOf<BillingShopItemTable>] public int BillingShopItemID { get; init; }
        [ValueOf<EBillingDisplayType>] public string DisplayType { get; init; } = "";
        public int DisplayOrder { get; init; }
        /// <summary>The name of the store, such as "PlayStore".</summary>
        public string Platform { get; init; } = "";
        /// <summary>The id that the product has in the store.</summary>
        public string PID { get; init; } = "";
        [TextKey] public string PriceText { get; init; } = "";
    }
}

public enum EBillingDisplayType { kNone, kDiamondShop, kFirstPurchaseShop, kGooglePromotion, kPackageShop }

public enum EPlatformStore { kNone, kPlayStore, kAppStore, kPlayStoreVN, kAppStoreVN }
