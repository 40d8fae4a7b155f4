/*
 * A purchase starts from a billing product, which leads to the shop item that holds the goods,
 * limit and reset type. Buy redeems a receipt unless the item is free, checks the limit, records
 * the purchase and then hands out the goods. The counts in Bought are valid only for the period
 * stored with them, so other methods read them through CountOf. History, the banners and the
 * weekly sale read the same tables without changing anything.
 */
using Kiv.Tables.Economy.Shops;
using static Kiv.Tables.Economy.Shops.BillingShopItemTable;

namespace Kiv.Server;

/// <summary>An account's purchases for real money. The server accepts only receipts of the test store, and each of them once.</summary>
[Stored("money-shop")]
internal sealed class MoneyShop
{
    /// <summary>The purchases by the id of the billing item.</summary>
    public Dictionary<int, Purchases> Bought { get; set; } = [];

    private static BillingShopItemTable ItemsOf(Call call) => call.Server.Service<ServedTables>().Get<BillingShopItemTable>();

    private static BillingPIDTable ProductsOf(Call call) => call.Server.Service<ServedTables>().Get<BillingPIDTable>();

    /// <summary>
    /// Weekly and seasonal items count within the current week or season. Other reset types get the
    /// default period, which is tied to neither.
    /// </summary>
    private static Period PeriodOf(Call call, BillingShopItemData item) => item.ResetType switch
    {
        Weekly => call.Calendar.Week,
        Seasonal => call.Calendar.Season,
        _ => default,
    };

    /// <summary>How often the player has bought the item in this period. Setting the clock back doesn't start a new count.</summary>
    private static int CountOf(Call call, BillingShopItemData item) =>
        call.Me.Get<MoneyShop>().Bought.GetValueOrDefault(item.ID) is { } bought && PeriodOf(call, item).IsCurrent(bought.Period) ? bought.Count : 0;

    /// <summary>
    /// A PurchaseCount below 1 means that there is no limit. With a limit of 2, a player who has
    /// bought one in this period can buy another, and then no more. A missing item can't be bought.
    /// </summary>
    private static bool CanBuy(Call call, BillingShopItemData? item) =>
        item is { IsOnSale: true } && (item.PurchaseCount < 1 || CountOf(call, item) < item.PurchaseCount);

    /// <summary>
    /// Looks only at the first product in the first-purchase display. Without such a product the
    /// answer is false.
    /// </summary>
    private static bool CanBuyFirstPurchase(Call call) =>
        ProductsOf(call).GetProducts(EPlatformStore.kPlayStore, EBillingDisplayType.kFirstPurchaseShop).FirstOrDefault() is { } product
        && CanBuy(call, ItemsOf(call).GetRow(product.BillingShopItemID));

    [Handler]
    private static SCGetMoneyShopHistory History(Call call, CSGetMoneyShopHistory request)
    {
        var reply = new SCGetMoneyShopHistory { can_buy_first_purchase_item = CanBuyFirstPurchase(call) };
        foreach (var (id, bought) in call.Me.Get<MoneyShop>().Bought)
        {
            // Items that are no longer in the table are left out. For an item whose period has
            // passed, the count is 0, but the time of the last purchase is still sent.
            if (ItemsOf(call).GetRow(id) is { } item)
                reply.purchase_history.Add(new() { item_id = id, purchase_count = CountOf(call, item), last_purchase_ts = bought.LastAt });
        }

        return reply;
    }

    [Handler(MaintenanceContent.MC_SHOP)]
    private static SCMoneyShopBuy Buy(Call call, CSMoneyShopBuy request)
    {
        // An id in the request takes precedence, and the pid is used only without one. An unknown
        // product leads to a lookup of item 0, but the next check refuses it whatever that finds.
        var product = request.ShouldSerializeid() ? ProductsOf(call).GetRow(request.id) : ProductsOf(call).Rows.FirstOrDefault(row => row.PID == request.pid);
        var item = ItemsOf(call).GetRow(product?.BillingShopItemID ?? 0);
        Refusal.If(product == null || item == null, EC_MONEY_SHOP_INVALID_ID);
        if (!item.IsFree)
            Redeem(call, request.receipt, product.PID);
        // CanBuy fails for two reasons, so the sale flag decides which error the player sees.
        Refusal.Unless(CanBuy(call, item), item.IsOnSale ? EC_SHOP_OVER_MAXIMUM_COUNT : EC_SHOP_NOT_FOR_SALE_NOW);

        var (bought, goods) = (call.Me.Get<MoneyShop>().Bought, item.GetGoods());
        // This must come before the purchase is recorded, which raises the count above 0. Since
        // CountOf starts again with a new period, items that reset give the bonus once per period.
        if (item.FirstBonus > 0 && CountOf(call, item) == 0)
            goods.Add(new ItemCount(EMoneyType.kDiamond.ToItemID(), item.FirstBonus));
        var period = PeriodOf(call, item).Continue(bought.GetValueOrDefault(item.ID)?.Period);
        // CountOf still sees the old entry here, because the new one is stored only afterwards.
        // Three purchases in a past week count as 0, so the new entry starts at 1. Two in the
        // current week become 3.
        bought[item.ID] = new Purchases { Count = CountOf(call, item) + 1, Period = period, LastAt = call.Now };

        // Computed after the purchase is recorded, so the flag already takes it into account.
        var reply = new SCMoneyShopBuy { purchase_type = MoneyShopPurchaseType.MSPT_TEST, can_buy_first_purchase_item = CanBuyFirstPurchase(call) };
        reply.rewards.AddRange(call.Me.Reward(goods));
        return reply;
    }

    /// <summary>
    /// The receipt must name the product being bought. It is stored under its own text rather than
    /// under the account, so a receipt that one account has used is refused for others as well.
    /// </summary>
    private static void Redeem(Call call, string? receipt, string productId)
    {
        Refusal.Unless(receipt != null && TestReceipt.ProductOf(receipt) == productId && call.Data.Find<UsedReceipt>(receipt) == null, EC_INVALID_RECEIPT);
        call.Data.Put(receipt, new UsedReceipt { Owner = call.Me.OpenId });
    }

    /// <summary>
    /// The banners of the shop. Each leads to the product in its picture. The pictures contain no text, so all languages use the same ones.
    /// </summary>
    [Handler]
    private static SCShopBanner Banners(Call call, CSShopBanner request)
    {
        var reply = new SCShopBanner();
        foreach (var product in ProductsOf(call).InStore(EPlatformStore.kPlayStore))
        {
            // Items that are missing, off sale or without a picture get no banner.
            if (ItemsOf(call).GetRow(product.BillingShopItemID) is not { IsOnSale: true, BannerImage: { Length: > 0 } picture })
                continue;
            var banner = new SCShopBanner.ShopBanner { pid = product.PID, offerwall_placement = "shop_banner" };
            banner.urls.AddRange(Enum.GetValues<LanguageType>().Select(language => new PbLanguageText { language_type = language, text = picture }));
            reply.shop_banners.Add(banner);
        }

        return reply;
    }

    /// <summary>The special sale of the week. It contains the items that can be bought a limited number of times each week.</summary>
    [Handler(MaintenanceContent.MC_SPECIAL_EVENT)]
    private static SCShowSpecialEventShop SpecialOffers(Call call, CSShowSpecialEventShop request)
    {
        var week = call.Calendar.Week;
        var sale = new SCShowSpecialEventShop.SpecialEventItem
        {
            id = week.Number, title = "CASHSHOP:WORD_WEEK_OFFERS", button_label = "CASHSHOP:WORD_OFFERS", start_ts = week.Start, end_ts = week.End,
        };
        sale.products.AddRange(ItemsOf(call).Rows.Where(item => item.IsInPackagePage(Weekly))
            .Select(item => new SCShowSpecialEventShop.SpecialProduct { product_id = item.ID, max_purchase_count = item.PurchaseCount }));
        // A sale with fewer than two products isn't shown, and the reply is then empty.
        return sale.products.Count < 2 ? new() : new() { sales_items = { sale } };
    }

    internal sealed class Purchases
    {
        public int Count { get; set; }
        /// <summary>
        /// The number of the period that Count belongs to. Changing one without the other would
        /// make old purchases count in a new period, or lose current ones.
        /// </summary>
        public int Period { get; set; }
        public long LastAt { get; set; }
    }

    /// <summary>
    /// The document's key is the receipt, and its existence alone marks the receipt as used. Owner
    /// isn't consulted when a receipt is checked.
    /// </summary>
    [Stored("receipt")]
    private sealed class UsedReceipt
    {
        public string Owner { get; set; } = "";
    }
}
