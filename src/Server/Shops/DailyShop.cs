/*
 * Keeps each account's daily offers and answers the requests to see, redraw and buy them. A new
 * day begins only when the client asks for the shop's info: that request resets the refresh count
 * and draws new slots. Refreshing and buying are refused while the stored day is over, so the info
 * request must come first. Purchases go through Checkout, which checks, charges and grants.
 */
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Shops;

namespace Kiv.Server;

/// <summary>
/// An account's offers for the day. The first slot draws from the first pool, the second from the second,
/// and so on. The last pool fills all other slots.
/// </summary>
[Stored("daily-shop")]
public sealed class DailyShop
{
    /// <summary>
    /// The calendar day for which the slots were drawn, or null before the first draw.
    /// </summary>
    public int? Day { get; set; }
    public int Refreshes { get; set; }
    public List<DailyShopInfo> Slots { get; set; } = [];

    [Handler]
    private static SCDailyShopInfo Info(Call call, CSDailyShopInfo request)
    {
        var shop = call.Me.Get<DailyShop>();
        if (shop.IsOver(call))
        {
            (shop.Day, shop.Refreshes) = (call.Calendar.Day.Number, 0);
            shop.Draw(call);
        }

        var reply = new SCDailyShopInfo { refresh_count = shop.Refreshes, next_refresh_ts = call.Calendar.Day.End };
        reply.infos.AddRange(shop.Slots);
        return reply;
    }

    [Handler(MaintenanceContent.MC_SHOP)]
    private static SCDailyShopRefresh Refresh(Call call, CSDailyShopRefresh request)
    {
        var (shop, prices) = (Opened(call), ConfigOf(call));
        Refusal.If(prices.GetRefreshesLeft(shop.Refreshes) < 1, EC_DAILY_SHOP_EXCEEDED_REFRESH_COUNT);
        var (money, price) = prices.GetRefreshPrice(shop.Refreshes);
        // The price depends on the refreshes made before this one, so the first is priced with 0.
        // The charge comes before the count and the slots change, so a refused charge leaves both
        // alone.
        var reply = new SCDailyShopRefresh { money_result = call.Me.Inventory.Charge(money, price), refresh_count = ++shop.Refreshes };
        // This replaces the purchased slots as well, so they can be bought from again.
        shop.Draw(call);
        reply.infos.AddRange(shop.Slots);
        return reply;
    }

    [Handler(MaintenanceContent.MC_SHOP)]
    private static SCDailyShopBuy Buy(Call call, CSDailyShopBuy request)
    {
        // One checkout handles all pieces of a set, so charges in the same money add up to a
        // single balance entry.
        var (shop, checkout) = (Opened(call), new Checkout(call.Me));
        var slot = shop.Slots.Find(other => other.slot == request.slot) ?? throw new Refusal(EC_DAILY_SHOP_INVALID_SLOT);
        var row = Checkout.TableOf(call).GetRow(slot.daily_shop_id) ?? throw new Refusal(EC_DAILY_SHOP_INVALID_SLOT);
        Refusal.If(slot.is_slot_purchased, EC_ALREADY_BUY_GOODS);
        // For a set, the player pays only for the pieces that they don't have yet.
        foreach (var goods in Checkout.Missing(call.Me, row))
            checkout.Buy(goods, goods.GetDefaultChoice());
        // Set only after the purchases, because Checkout throws a refusal if the player can't get
        // a piece.
        slot.is_slot_purchased = true;

        var reply = new SCDailyShopBuy();
        reply.infos.AddRange(shop.Slots);
        reply.money_results.AddRange(checkout.Balances);
        reply.rewards.AddRange(checkout.Received);
        return reply;
    }

    private static DailyShopConfigTable.DataData ConfigOf(Call call) => call.Server.Service<ServedTables>().Get<DailyShopConfigTable>().Row;

    private static IReadOnlyList<DailyShopTable.DailyShopData> PoolsOf(Call call) => call.Server.Service<ServedTables>().Get<DailyShopTable>().Rows;

    /// <summary>What the player can buy from the last pool. Its goods never run out.</summary>
    internal static int[] LastingGoods(Account account)
    {
        // The last pool is looked up among all rows, so the result is empty if the player can buy
        // nothing from it.
        var last = PoolsOf(account.Call).Max(offer => offer.Pool);
        return [.. Offers(account).Where(offer => offer.Pool == last).Select(offer => offer.ShopID)];
    }

    /// <summary>
    /// A weight of zero keeps a row out of the draw. The list is a new one on each call, so Draw
    /// may remove entries from it.
    /// </summary>
    private static List<DailyShopTable.DailyShopData> Offers(Account account) => [.. PoolsOf(account.Call).Where(offer =>
        offer.Weight > 0 && offer.MinLevel <= account.Profile.Level && Checkout.CanBuy(account, offer.ShopID))];

    private static DailyShop Opened(Call call)
    {
        var shop = call.Me.Get<DailyShop>();
        Refusal.Unless(call.Me.HasUnlocked(ContentsUnlockTable.EContentType.kContents, (int)EUnlockIdForContents.kDailyShop), EC_SHOP_NOT_ENOUGH_LEVEL);
        Refusal.If(shop.IsOver(call), EC_DAILY_SHOP_NEED_TO_REFRESH);
        return shop;
    }

    private bool IsOver(Call call) => !call.Calendar.Day.IsCurrent(Day);

    /// <summary>Draws the day's offers from items that the player can own. If a pool has none, the last pool replaces it.</summary>
    private void Draw(Call call)
    {
        // Pool numbers needn't be consecutive. With pools 1, 2 and 5, slot 0 draws from 1, slot 1
        // from 2 and later slots from 5.
        var pools = PoolsOf(call).Select(offer => offer.Pool).Distinct().Order().ToList();
        var offers = Offers(call.Me);
        Slots = [];
        // Fewer slots are filled if the offers run out.
        for (var slot = 0; slot < ConfigOf(call).SlotCount && offers.Count > 0; slot++)
        {
            // The fallback is the highest pool that still has offers, which may be an earlier one
            // once the last is used up.
            var pool = slot < pools.Count && offers.Exists(offer => offer.Pool == pools[slot]) ? pools[slot] : offers.Max(offer => offer.Pool);
            var drawn = call.Random.Pick([.. offers.Where(offer => offer.Pool == pool).Select(offer => (offer.ShopID, offer.Weight))]);
            // Removes the drawn goods from every pool, so that no two slots show the same row.
            offers.RemoveAll(offer => offer.ShopID == drawn);
            Slots.Add(new DailyShopInfo { slot = slot, daily_shop_id = drawn });
        }
    }
}
