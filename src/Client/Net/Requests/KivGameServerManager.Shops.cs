/*
 * Sends shop requests and copies what the server reports into the shared DataManager models; no
 * price or balance is calculated here. Most senders give Ask a callback that stores the reply.
 * Replies to normal and daily shop purchases go through the two bound OnPacketReceived methods
 * instead, which update the models first and then raise the events. The public Handle methods take
 * a reply directly, so they check its result themselves before they store its contents.
 */
namespace Kiv.Client.Net;

// All purchases and draws in the shops.
public sealed partial class KivGameServerManager
{
    /// <summary>Also raised after a refused purchase, like the event for the daily shop.</summary>
    public event Action<SCShopBuy>? OnShopBuy;
    /// <summary>
    /// Raised once the models are up to date, so after a successful purchase a listener already
    /// finds the new offers in DailyShopInfos. It must check the result itself.
    /// </summary>
    public event Action<SCDailyShopBuy>? OnDailyShopBuy;

    // OnPacketReceived updates the models.
    public IDisposable SendCSSCShopBuy(CSShopBuy request, Action<SCShopBuy>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCPaintCharacter(CSPaintCharacter request, Action<SCPaintCharacter>? onReply = null) => Ask(request, onReply, reply =>
    {
        DataManager.User.UpdateMoney(reply.money_info);
        ReplaceCharacter(reply.character);
    });

    public IDisposable SendCSSCShopBanner(Action<SCShopBanner>? onReply = null) => Ask(new CSShopBanner(), onReply,
        reply => DataManager.User.CustomData.ShopBannerList.Value = reply.shop_banners.ConvertAll(banner => new ShopBannerData(banner)));

    public IDisposable SendCSSCGachaInfo(CSGachaInfo request, Action<SCGachaInfo>? onReply = null) =>
        Ask(request, onReply, reply => DataManager.Inventory.ServerData.GachaInfos.Value = reply.gacha_infos, ShowFailure);

    public IDisposable SendCSSCDrawGacha(CSDrawShopGacha request, Action<SCDrawShopGacha>? onReply = null) => Ask(request, onReply, reply =>
    {
        // The amount is meaningless without its currency, so the balance changes only if the reply
        // contains both fields.
        if (reply.ShouldSerializeprice_type() && reply.ShouldSerializecur_money())
            UpdateUserMoney(reply.price_type, reply.cur_money);
        DataManager.Inventory.UpdateItems([.. reply.cores, .. reply.bonus_cores]);
        DataManager.Inventory.UpdateItem(reply.gacha_ticket);
        // The reply supplies only the time, so the type comes from the request. The new object
        // replaces the whole value, even if that described another gacha type.
        if (reply.ShouldSerializelast_free_core_updated_ts())
            DataManager.Inventory.ServerData.GachaInfo.Value =
                new() { gacha_type = request.gacha_type, last_free_updated_ts = reply.last_free_core_updated_ts };
    }, ShowGachaFailure);

    public IDisposable SendCSSCShowEventShop(CSShowEventShop request, Action<SCShowEventShop>? onReply = null) =>
        Ask(request, onReply, reply => HandleCSSCShowEventShop(request, reply));

    public IDisposable SendCSSCDrawDiscountRate(CSDrawDiscountRate request, Action<SCDrawDiscountRate>? onReply = null) =>
        Ask(request, onReply, reply => PayInEventShop(reply.money_info, reply.data));

    public IDisposable SendCSSCBuyEventShop(CSBuyEventShop request, Action<SCBuyEventShop>? onReply = null) => Ask(request, onReply, reply =>
    {
        PayInEventShop(reply.money_info, reply.data);
        DataManager.Inventory.UpdateItems(reply.get_items);
    });

    public IDisposable SendCSSCGetMoneyShopHistory(Action<SCGetMoneyShopHistory>? onReply = null)
    {
        var request = new CSGetMoneyShopHistory();
        return Ask(request, onReply, reply => HandleCSSCGetMoneyShopHistory(request, reply));
    }

    /// <summary>Sends the receipt of the platform's store to the server, which then delivers the goods.</summary>
    public IDisposable SendCSSCMoneyShopBuy(CSMoneyShopBuy request, Action<SCMoneyShopBuy>? onReply = null) => Ask(request, onReply, reply =>
    {
        reply.money_info.ForEach(DataManager.User.UpdateMoney);
        ReceiveGoods(reply.rewards);
        // The steps above don't touch PaidPurchaseHistory or CanBuyFirstPurchase, so a new history
        // request brings them up to date after the purchase.
        SendCSSCGetMoneyShopHistory();
    }, RecheckMaintenance);

    /// <summary>
    /// The handler is passed as onAny because it also needs refused replies: a maintenance result
    /// has to set its flag.
    /// </summary>
    public IDisposable SendCSSCShowSpecialEventShop(CSShowSpecialEventShop request, Action<SCShowSpecialEventShop>? onReply = null) =>
        Ask(request, onReply, onAny: HandleReplyCSSCShowSpecialEventShop);

    public IDisposable SendCSSCDailyShopInfo(CSDailyShopInfo request, Action<SCDailyShopInfo>? onReply = null) =>
        Ask(request, onReply, reply => HandleCSSCDailyShopInfo(request, reply));

    public IDisposable SendCSSCDailyShopRefresh(CSDailyShopRefresh request, Action<SCDailyShopRefresh>? onReply = null) => Ask(request, onReply, reply =>
    {
        // An absent count keeps the old value; reading the field anyway would store its default.
        if (reply.ShouldSerializerefresh_count())
            DataManager.User.ServerData.DailyShopRefreshCount.Value = reply.refresh_count;
        DataManager.User.UpdateMoney(reply.money_result);
        DataManager.User.ServerData.DailyShopInfos.Value = reply.infos;
    });

    public IDisposable SendCSSCDailyShopBuy(CSDailyShopBuy request, Action<SCDailyShopBuy>? onReply = null) =>
        Ask(request, onReply); // OnPacketReceived updates the models.

    public void HandleCSSCShowEventShop(CSShowEventShop request, SCShowEventShop reply)
    {
        if (reply.result != ErrorCode.EC_OK)
            return;
        var user = DataManager.User.ServerData;
        user.EventShopDrawDiscountPriceType.Value = reply.adjust_discount_price_type;
        user.EventShopDrawDiscountPrice.Value = reply.adjust_discount_price;
        // A reply without shop data stores an empty shop, so readers don't get null.
        // PayInEventShop differs: there, missing data keeps the current shop.
        user.EventShop.Value = reply.data ?? new PbEventShop();
    }

    public void HandleCSSCGetMoneyShopHistory(CSGetMoneyShopHistory request, SCGetMoneyShopHistory reply)
    {
        if (reply.result != ErrorCode.EC_OK)
            return;
        DataManager.Billing.ServerData.PaidPurchaseHistory.Value = reply.purchase_history;
        // If the field is absent, the last known answer stays, while the history above is replaced
        // as a whole.
        if (reply.ShouldSerializecan_buy_first_purchase_item())
            DataManager.Billing.ServerData.CanBuyFirstPurchase.Value = reply.can_buy_first_purchase_item;
    }

    public void HandleReplyCSSCShowSpecialEventShop(SCShowSpecialEventShop reply)
    {
        // Written for each result, so the flag also clears itself. After EC_CONTENT_MAINTENANCE it
        // is true and the old item list stays; a later EC_OK makes it false and replaces the list.
        // Another error also makes it false but keeps the list.
        DataManager.Billing.CustomData.IsOnMaintananceSpecialEvent.Value = reply.result == ErrorCode.EC_CONTENT_MAINTENANCE;
        if (reply.result == ErrorCode.EC_OK)
            DataManager.Billing.ServerData.SpecialEventItemList.Value = reply.sales_items;
    }

    public void HandleCSSCDailyShopInfo(CSDailyShopInfo request, SCDailyShopInfo reply)
    {
        if (reply.result != ErrorCode.EC_OK)
            return;
        var user = DataManager.User.ServerData;
        // The count and the next refresh time are optional and keep their old values if absent.
        // The offers are replaced in either case.
        if (reply.ShouldSerializerefresh_count())
            user.DailyShopRefreshCount.Value = reply.refresh_count;
        if (reply.ShouldSerializenext_refresh_ts())
            user.DailyShopNextRefreshTs.Value = reply.next_refresh_ts;
        user.DailyShopInfos.Value = reply.infos;
    }

    /// <summary>Applies the balances even after a refusal, because the reply may contain the correct ones.</summary>
    [PacketBind(MessageType.sc_shop_buy)]
    private void OnPacketReceived(SCShopBuy message)
    {
        ApplyPurchase(message.money_result, message.result == ErrorCode.EC_OK ? message.get_items : []);
        RecheckMaintenance(message);
        // No listener means that the shop has closed in the meantime. The shop would otherwise show the error itself.
        if (OnShopBuy == null)
            ShowFailure(message);
        OnShopBuy.SafeInvoke(message);
    }

    [PacketBind(MessageType.sc_daily_shop_buy)]
    private void OnPacketReceived(SCDailyShopBuy message)
    {
        // Unlike the normal shop above, a refusal changes neither balances nor offers here. Only
        // the maintenance check and the event still follow.
        if (message.result == ErrorCode.EC_OK)
        {
            DataManager.User.ServerData.DailyShopInfos.Value = message.infos;
            ApplyPurchase(message.money_results, message.rewards);
        }
        RecheckMaintenance(message);
        OnDailyShopBuy.SafeInvoke(message);
    }

    /// <summary>
    /// Shared by both purchase replies. Either list may be empty: a refusal with one balance
    /// updates that balance, adds no goods and still announces the skills, while a refusal without
    /// balances announces nothing.
    /// </summary>
    private static void ApplyPurchase(List<PbMoneyInfo> balances, List<PbAddedItem> goods)
    {
        balances.ForEach(DataManager.User.UpdateMoney);
        DataManager.Inventory.UpdateItems(goods);
        // The new balance may change which skills the player can afford.
        if (balances.Count > 0)
            DataManager.Inventory.CustomData.AccountEquippedSkill.Announce();
    }

    /// <summary>
    /// Takes the balance from the server's reply rather than subtracting a price. A null shop means
    /// that the reply has no new contents, so the current ones stay.
    /// </summary>
    private static void PayInEventShop(PbMoneyInfo? balance, PbEventShop? shop)
    {
        DataManager.User.UpdateMoney(balance);
        if (shop != null)
            DataManager.User.ServerData.EventShop.Value = shop;
    }

    private void ShowGachaFailure(SCDrawShopGacha reply)
    {
        // Ask also passes successful replies to this callback, and those need no message.
        if (reply.result == ErrorCode.EC_OK)
            return;
        // Two of the shortage codes share one text and the diamond shortage has its own. Any other
        // code is shown with the text that ConvertToI18N finds for it.
        Notifier.ShowBox(reply.result switch
        {
            ErrorCode.EC_SHOP_NOT_ENOUGH_VIRIR or ErrorCode.EC_SHOP_NOT_ENOUGH_CASH => I18N.Get("CORE:MSG_NOT_ENOUGH_MONEY"),
            ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND => I18N.Get("SHOP:MSG_PURCHASE_FAIL_MONEY"),
            var other => other.ConvertToI18N(),
        });
    }
}
