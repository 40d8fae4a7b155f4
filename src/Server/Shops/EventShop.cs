using Kiv.Tables.Economy.Shops;

namespace Kiv.Server;

/// <summary>A sale that starts again every week. Each player gets their own goods, and draws their own discount.</summary>
[Stored("event-shop")]
public sealed class EventShop
{
    public int? Sale { get; set; }

    /// <summary>The discount in percent. 0 before the first draw.</summary>
    public int Discount { get; set; }

    public int Purchases { get; set; }

    /// <summary>The rows of the shop's table that this sale offers to the player.</summary>
    public List<int> Products { get; set; } = [];

    private static ConfigEventShopTable.ConfigEventShopData Row(Call call, string name) =>
        call.Server.Service<ServedTables>().Get<ConfigEventShopTable>().GetRow(name)!;

    private static int Setting(Call call, string name) => Row(call, name).IntValue;

    private static int[] Numbers(Call call, string name) => Array.ConvertAll(Row(call, name).StringValue.Split(','), int.Parse);

    private static Period PeriodOf(Call call) => call.Calendar.Days(Setting(call, "Days"));

    [Handler]
    private static SCShowEventShop Show(Call call, CSShowEventShop request)
    {
        var shop = call.Me.Get<EventShop>();
        if (shop.IsOver(call))
            call.Data.Put(call.Me.OpenId, shop = new EventShop { Sale = PeriodOf(call).Number });
        // Earlier versions didn't store the goods. Or the host has taken all of them out of the shop's table since the draw.
        if (!shop.Goods(call).Any())
            shop.Products = DrawProducts(call.Me);
        return new()
        {
            data = shop.Describe(call),
            adjust_discount_price_type = (ShopPriceType)Setting(call, "RedrawPriceType"),
            adjust_discount_price = Setting(call, "RedrawPrice"),
        };
    }

    [Handler(MaintenanceContent.MC_SHOP)]
    private static SCDrawDiscountRate Draw(Call call, CSDrawDiscountRate request)
    {
        var shop = Opened(call);
        var rates = Numbers(call, "Rates");
        var reply = new SCDrawDiscountRate();
        Refusal.If(request.is_first && shop.Discount > 0, EC_ALREADY_SET_DISCOUNT_RATE);
        Refusal.If(!request.is_first && shop.Discount == 0, EC_NOT_SET_DISCOUNT_RATE);
        Refusal.If(shop.Discount >= rates.Max(), EC_ALREADY_MAX_DISCOUNT_RATE);
        if (!request.is_first)
            reply.money_info = call.Me.Inventory.Charge((EMoneyType)Setting(call, "RedrawPriceType"), Setting(call, "RedrawPrice"));
        shop.Discount = Math.Max(shop.Discount, call.Random.Pick<int>([.. rates.Zip(Numbers(call, "Weights"))]));
        reply.data = shop.Describe(call);
        return reply;
    }

    [Handler(MaintenanceContent.MC_SHOP)]
    private static SCBuyEventShop Buy(Call call, CSBuyEventShop request)
    {
        var (shop, checkout) = (Opened(call), new Checkout(call.Me));
        Refusal.If(shop.Discount == 0, EC_NOT_SET_DISCOUNT_RATE);
        var row = shop.Goods(call).FirstOrDefault(goods => goods.ID == request.shop_id) ?? throw new Refusal(EC_INVALID_EVENT_SHOP_PRODUCT);
        // A set has one price, also for a player who owns a part of it.
        foreach (var (index, goods) in Checkout.Missing(call.Me, row).Index())
            checkout.Buy(goods, goods.GetDefaultChoice(), price: index == 0 ? shop.PriceOf(row) : 0);
        shop.Purchases++;

        var reply = new SCBuyEventShop { money_info = checkout.Balances.Single(), data = shop.Describe(call) };
        reply.get_items.AddRange(checkout.Received);
        return reply;
    }

    private static EventShop Opened(Call call)
    {
        var shop = call.Me.Get<EventShop>();
        Refusal.If(shop.IsOver(call), EC_INVALID_EVENT_SHOP_PERIOD);
        Refusal.If(shop.Purchases >= Setting(call, "MaxPurchaseCount"), EC_OVER_BUY_COUNT_EVENT_SHOP);
        return shop;
    }

    private bool IsOver(Call call) => !PeriodOf(call).IsCurrent(Sale);

    /// <summary>The price after the discount. It is never 0, which clients would show as "no discount".</summary>
    private int PriceOf(ShopTable.ShopData row) => Math.Max(1, row.GetOption(row.GetDefaultChoice()).Price * (100 - Discount) / 100);

    /// <summary>
    /// Draws from the goods of the sale that the player can still buy. If there are too few, adds goods from the daily shop that never run out.
    /// </summary>
    private static List<int> DrawProducts(Account account)
    {
        var (own, lasting) = (Numbers(account.Call, "Products"), DailyShop.LastingGoods(account));
        account.Call.Random.Shuffle(own);
        account.Call.Random.Shuffle(lasting);
        return [.. own.Where(id => Checkout.CanBuy(account, id)).Concat(lasting).Distinct().Take(Setting(account.Call, "ProductCount"))];
    }

    private IEnumerable<ShopTable.ShopData> Goods(Call call) => Products.Select(Checkout.TableOf(call).GetRow).OfType<ShopTable.ShopData>();

    private PbEventShop Describe(Call call)
    {
        var shop = new PbEventShop
        {
            start_ts = PeriodOf(call).Start, end_ts = PeriodOf(call).End, discount = Discount, max_discount = Numbers(call, "Rates").Max(),
            purchase_count = Purchases, max_purchase_count = Setting(call, "MaxPurchaseCount"),
        };
        shop.products.AddRange(Goods(call).Select(row => new PbEventShop.EventShopProduct
        {
            shop_id = row.ID, price_type = (ShopPriceType)row.SalePriceType, origin_price = row.GetOption(row.GetDefaultChoice()).Price,
            discount_price = Discount == 0 ? 0 : PriceOf(row),
        }));
        return shop;
    }
}
