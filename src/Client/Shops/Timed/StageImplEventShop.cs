/*
 * Runs a timed sale in which the player draws a discount before buying. Welcome redraws the goods
 * and, while the discount is still 0, opens the draw window. The reply to a draw leads to the
 * result window and another redraw. A purchase goes from a card through the purchase popup to the
 * server. The state sits in the shared Sale, which the handlers read again after a reply, so they
 * take little more than the result code from the reply itself.
 */
using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Shops;

/// <summary>The event shop. It sells a few goods at a discount that the player draws.</summary>
[LobbyScreen(ELobbyScreen.kEventShop)]
public sealed class StageImplEventShop() : LobbyPopup<ProxyData_EventShop>(UISlotType.kEventShop_Popup), ILobbyPart
{
    /// <summary>
    /// Two separate windows over the shop. OnClosing has to unload both, since they don't belong to
    /// the shop's own view.
    /// </summary>
    private readonly PopupImpl<AllowBackBtn> _drawPopup = new(UISlotType.kEventShop_DrawDiscountRate_Popup),
        _resultPopup = new(UISlotType.kEventShop_DrawResult_Popup);

    private PopupImplFixedPurchase? _purchase;
    /// <summary>
    /// The end_ts of the sale whose successor was last requested. A sale with another end_ts allows
    /// a new request.
    /// </summary>
    private long _askedAfter;

    private static UserData.ServerDataDef Me => DataManager.User.ServerData;

    private static PbEventShop Sale => Me.EventShop.Value;

    public void EachSecond()
    {
        var left = TimeSpan.FromSeconds(Sale.end_ts - ServerTime.UtcNow.ToTimestamp());
        View?.RemainingTime.Value = DateTimeUtility.LeftTimeToString(left);

        // Requests the next sale once, two seconds after the end of the current one, so that it has also ended by the server's clock.
        if (left.TotalSeconds > -2 || _askedAfter == Sale.end_ts || !Server.IsLoggedIn)
            return;
        // Set before sending, so that later calls don't repeat the request. With end_ts 1000, it
        // goes out from 1002 on, and only once for that value.
        _askedAfter = Sale.end_ts;
        Server.SendCSSCShowEventShop(new CSShowEventShop(), _ =>
        {
            // If the player has the shop open, begin again with the new goods.
            OnClosing();
            Welcome();
        });
    }

    protected override void OnOpened(ProxyData_EventShop view)
    {
        view.CloseButton.Value = () => Close();
        view.DrawDiscountRateButton.Value = OpenDrawPopup;
        Welcome();
        Stage.StartRoutine(UpdateGoods());
    }

    /// <summary>Updates the shop's table and the sale, because the host may have added goods or changed prices since the login.</summary>
    private IEnumerator UpdateGoods()
    {
        yield return StageImplShop.UpdateTable(ShopTable.Get());
        // Read before the request, because Sale may hold goods by the time the reply is handled.
        var wasEmpty = Sale.products.Count == 0;
        // A shop opened without goods has not offered a draw yet, so it gets the full Welcome.
        // Otherwise a redraw is enough, and a draw window that the player has closed does not open
        // again.
        Server.SendCSSCShowEventShop(new CSShowEventShop(), _ => (wasEmpty ? (Action)Welcome : SyncEventShopInfo)());
    }

    /// <summary>
    /// Also called when a sale is replaced while the shop is open, since these windows show the
    /// earlier sale.
    /// </summary>
    protected override void OnClosing()
    {
        _drawPopup.Unload();
        _resultPopup.Unload();
        if (_purchase is { IsOpen: true })
            _purchase.Hide();
    }

    private void Welcome()
    {
        SyncEventShopInfo();
        // Without goods there is nothing to discount, so no draw is offered. View is null when a
        // reply arrives after the shop has closed.
        if (View != null && Sale is { discount: 0, products.Count: > 0 })
            OpenDrawPopup();
    }

    private void SyncEventShopInfo()
    {
        if (View == null)
            return;
        // With max_purchase_count 3 and purchase_count 1, 2 remain. At 0 the draw button is
        // disabled, and CreateCard dims the cards by the same limit.
        var left = Sale.max_purchase_count - Sale.purchase_count;
        View.DiscountRateText.Value = $"{Sale.discount}%";
        View.DrawDiscountRateText.Value = I18N.Get(Sale.discount == 0 ? "EVENTSHOP:WORD_DRAW" : "EVENTSHOP:WORD_DISCOUNT_RATE_GACHA_AGAIN");
        View.RemainingCountOfPurchase.Value = I18N.Format("EVENTSHOP:WORD_PURCHASE_REMAINING", left, Sale.max_purchase_count);
        View.DrawDiscountRateButton.Enable = left > 0;
        View.Products.SetValueExtension([.. Sale.products.Select(CreateCard).OfType<ShopGoodsScrollItemData>()], new StRefreshConfig(true));
        // Fills in the remaining time at once. This may also request the next sale, but
        // _askedAfter keeps that from repeating when the reply leads back here.
        EachSecond();
    }

    private ShopGoodsScrollItemData? CreateCard(PbEventShop.EventShopProduct product)
    {
        // A product without a row in the local table is left out of the list, as OfType drops the
        // null. It can appear after UpdateGoods has fetched a newer table.
        if (ShopTable.GetTableRow(product.shop_id) is not { } row)
            return null;
        var card = ShopGoodsScrollItemData.Of(row, OnBuy);
        // The price comes from the sale, because the row knows nothing of the drawn discount.
        card.DynamicPrice = product.discount_price;
        card.ActiveDim = Sale.purchase_count >= Sale.max_purchase_count;
        card.DisplayMode = ShopGoodsScrollItemData.EShopGoodsMode.kBuy;
        return card;
    }

    private void OnBuy(ShopGoodsScrollItemData card)
    {
        // Escape closes the window of the first draw, but the server sells nothing before it.
        if (Sale.discount == 0)
        {
            OpenDrawPopup();
            return;
        }
        // Created at the first purchase and reused, so shop_id comes from the goods passed in, not
        // from the captured card.
        _purchase ??= new PopupImplFixedPurchase(goods => Server.SendCSSCBuyEventShop(new CSBuyEventShop { shop_id = goods.ShopDescData.ID }, reply =>
        {
            // The update runs alongside. IsRefused still shows the message and ends the handler.
            if (reply.result == ErrorCode.EC_FILE_UPDATED)
                Stage.StartRoutine(UpdateGoods());
            if (IsRefused(reply.result))
                return;
            Tell.Line("SHOP:MSG_PURCHASE_SUCCESS", 2);
            SoundClipController.Instance.PlayFXClip("eventshop_buy");
            // Draws the remaining count again and dims the cards if this was the last purchase
            // allowed.
            SyncEventShopInfo();
        }));
        // The popup cancels itself if the host has changed the price.
        _purchase.OnClickCancel = () => Stage.StartRoutine(UpdateGoods());
        _purchase.ApplyData(GoodsItems.Of(card));
        _purchase.Show(PopupImplPurchase.EPurchaseOpenType.kSingle);
    }

    private void OpenDrawPopup()
    {
        var view = _drawPopup.Open<ProxyData_EventShopDrawDiscountRatePopup>();
        // Captured before the draw, because afterwards the discount no longer tells whether this
        // was the first one. The texts, the request and the choice of sound depend on it.
        var isFirst = Sale.discount == 0;
        view.TitleText.Value = I18N.Get(isFirst ? "EVENTSHOP:WORD_DISCOUNT_RATE_GACHA" : "EVENTSHOP:WORD_DISCOUNT_RATE_GACHA_AGAIN");
        view.ExplanationText.Value = I18N.Get(isFirst ? "EVENTSHOP:MSG_EVENTSHOP_DESC" : "EVENTSHOP:MSG_CAN_DISCOUNT_RATE_GACHA_AGAIN");
        view.DiscountRateText.Value = I18N.Format("EVENTSHOP:MAX_DISCOUNT_RATE", Sale.max_discount);
        // The first draw offers no cancel button and shows no price. A repeated draw has both.
        view.EnableCancelButton.Value = !isFirst;
        view.Price.Show((EMoneyType)Me.EventShopDrawDiscountPriceType.Value, Me.EventShopDrawDiscountPrice.Value);
        view.Price.Object.ActiveSelf = !isFirst;
        view.CancelButton.Value = _drawPopup.Unload;
        var request = new CSDrawDiscountRate { is_first = isFirst };
        view.DrawButton.Value = Server.AtShownPrice(request, () =>
        {
            // Keeps a second press from sending another draw. It needs no enabling again, because
            // ReceiveDrawResult unloads the window whatever the result.
            view.DrawButton.Enable = false;
            Server.SendCSSCDrawDiscountRate(request, reply => ReceiveDrawResult(reply, isFirst));
        }, _drawPopup.Unload);
    }

    private void ReceiveDrawResult(SCDrawDiscountRate reply, bool isFirst)
    {
        // Comes before the test of the result, so that a refused draw closes the window too.
        _drawPopup.Unload();
        if (IsRefused(reply.result))
            return;
        if (View == null)
        {
            // The player has paid for the draw, so show the result even if they have closed the shop.
            Tell.Words($"{I18N.Get("EVENTSHOP:WORD_YOUR_DISCOUNT")}: {Sale.discount}%", 1.5f, isModal: false);
            return;
        }
        // A repeated draw plays this clip in addition to the result clip.
        if (!isFirst)
            SoundClipController.Instance.PlayFXClip("eventshop_redraw");
        SoundClipController.Instance.PlayFXClip("eventshop_draw_result");
        var result = _resultPopup.Open<ProxyData_EventShopDrawResultPopup>();
        result.DiscountRate.Value = $"{Sale.discount}%";
        result.CloseButton.Value = _resultPopup.Unload;
        SyncEventShopInfo();
    }

    /// <summary>Returns whether the server has refused the request, and shows the reason.</summary>
    private bool IsRefused(ErrorCode result)
    {
        // Lack of gems offers the way to the money shop, and an ended sale closes this shop once
        // the message is confirmed. Other errors get a two-second line. EC_OK shows nothing, so
        // callers can use this as their only check.
        if (result == ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND)
            Tell.LackOfGems(() => Lobby.Shops.OpenMoneyShop(), titleKey: "");
        else if (result == ErrorCode.EC_INVALID_EVENT_SHOP_PERIOD)
            SharedOkMessageBox.Instance.Add(result.ConvertToI18N(), () => Close());
        else if (result != ErrorCode.EC_OK)
            Tell.Line(result, 2);
        return result != ErrorCode.EC_OK;
    }
}

public sealed class ProxyData_EventShop : ProxyData
{
    public readonly ItemDataListField Products = new();
    public readonly ButtonField DrawDiscountRateButton = new(), CloseButton = new();
    public readonly StringField DiscountRateText = new(), DrawDiscountRateText = new(), RemainingCountOfPurchase = new(), RemainingTime = new();
}

public sealed class ProxyData_EventShopDrawDiscountRatePopup : ProxyData
{
    public readonly StringField TitleText = new(), ExplanationText = new(), DiscountRateText = new();
    public readonly BoolField EnableCancelButton = new();
    public readonly ButtonField DrawButton = new(), CancelButton = new();

    /// <summary>
    /// Null until it is assigned from outside this class, unlike the fields above, which exist from
    /// construction.
    /// </summary>
    public PriceTag Price { get; set; } = null!;
}

public sealed class ProxyData_EventShopDrawResultPopup : ProxyData
{
    public readonly StringField DiscountRate = new();
    public readonly ButtonField CloseButton = new();
}
