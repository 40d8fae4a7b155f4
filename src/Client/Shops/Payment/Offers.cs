/*
 * Sells limited offers in two windows, one for a first purchase and one for a special sale. Each
 * opens hidden, asks for current data, calls Fill and only then shows itself. Fill also runs when
 * the purchase history changes, and closes the window once there is nothing left to sell.
 */
using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Shops;

/// <summary>Sells a package that each player can buy only once, as their first purchase.</summary>
[LobbyScreen(ELobbyScreen.kFirstPurchase)]
public sealed class PopupImplPackagePurchase() : LobbyPopup<ProxyData_PackagePurchasePopup>(UISlotType.kGlobal_PaidPurchasePopup)
{
    /// <summary>
    /// Null if the store has no product for that page, and then CanBuyFirstPurchase is false.
    /// </summary>
    private static StoreProduct? Product => StoreProduct.OnPage(EBillingDisplayType.kFirstPurchaseShop).FirstOrDefault();

    public static bool CanBuyFirstPurchase() => Product is { IsSoldOut: false };

    /// <summary>
    /// The subscription belongs to the stage and not to the window, so Fill also runs while it is
    /// closed. Close then returns without effect.
    /// </summary>
    public override void EnterStage() => Lobby.During(DataManager.Billing.ServerData.PaidPurchaseHistory, _ => Fill());

    protected override void OnOpened(ProxyData_PackagePurchasePopup view)
    {
        view.CloseButton.Value = () => Close();
        // HideUntilReady is called before the routine starts, so the window is hidden from the
        // beginning. The action it returns shows it again.
        StartRoutine(ShowWithNewPrices(HideUntilReady()));
    }

    private IEnumerator ShowWithNewPrices(Action show)
    {
        yield return StageImplBilling.Instance.CatchUp();
        Fill();
        show();
    }

    private void Fill()
    {
        // The pattern keeps the product it has checked, so all fields below describe the same one.
        if (View == null || Product is not { IsSoldOut: false } product)
        {
            Close();
            return;
        }

        // Diamonds are left out of the strip because they have their own label below.
        View.Items.Show(product.Item.GetGoods().FindAll(item => item.ItemID != EMoneyType.kDiamond.ToItemID()));
        View.DiamondAmountLabel.Value = $"{product.Item.DiaAmount}";
        View.PurchaseButtonLabel.Value = product.PriceText;
        View.Picture.Value = product.Picture;
        View.PurchaseButton.Value = () => product.Buy(showsContents: false);
    }
}

public sealed class ProxyData_PackagePurchasePopup : ProxyData
{
    public readonly StringField DiamondAmountLabel = new(), PurchaseButtonLabel = new();
    public readonly ButtonField CloseButton = new(), PurchaseButton = new();
    public readonly SpriteField Picture = new();

    public ItemStrip Items { get; set; } = null!;
}

/// <summary>Shows the two offers of the current special sale.</summary>
[LobbyScreen(ELobbyScreen.kSpecialEventShop)]
public sealed class PopupImplSpecialEvent()
    : LobbyPopup<ProxyData_SpecialEventPurchasePopup>(UISlotType.kGlobal_SpecialEventPopup), ISpecialEventShop, ILobbyPart
{
    private const int OfferCount = 2;

    /// <summary>
    /// The end time of the last sale for which a successor was requested. A sale with another end
    /// time allows a new request.
    /// </summary>
    private long _askedAfter;

    /// <summary>
    /// Both ends count: a sale from 1000 to 2000 is still on at 2000 and over at 2001. A sale with
    /// fewer than two products doesn't count as one.
    /// </summary>
    public bool IsOnSale => !DataManager.Billing.CustomData.IsOnMaintananceSpecialEvent && Sale is { products.Count: >= OfferCount } sale
        && ServerTime.UtcNow.ToTimestamp() is var now && sale.start_ts <= now && now <= sale.end_ts;

    public string LobbyButtonLabel => Sale == null ? "" : I18N.Get(Sale.button_label);

    public long EventId => Sale?.id ?? -1;

    private static SCShowSpecialEventShop.SpecialEventItem? Sale => DataManager.Billing.ServerData.SpecialEventItemList.Value.FirstOrDefault();

    public override void EnterStage() => Lobby.During(DataManager.Billing.ServerData.PaidPurchaseHistory, _ => Fill());

    /// <summary>
    /// Requests the next sale once, two seconds after the end of the current one, so that it has also ended by the server's clock.
    /// </summary>
    public void EachSecond()
    {
        // With an end at 2000, the request goes out from 2002 on. If the player isn't logged in by
        // then, nothing is recorded and the next second tries again.
        if (Sale is not { } sale || ServerTime.UtcNow.ToTimestamp() < sale.end_ts + 2 || _askedAfter == sale.end_ts || !Server.IsLoggedIn)
            return;
        // Set before sending, so that the following seconds don't ask again while the reply is
        // pending.
        _askedAfter = sale.end_ts;
        Server.SendCSSCGetMoneyShopHistory();
        Server.SendCSSCShowSpecialEventShop(new CSShowSpecialEventShop(), _ =>
        {
            // A window that is still open changes to the new sale, or closes if there is none.
            Fill();
            Lobby.MarkAsUpdateLobbyUI();
        });
    }

    protected override void OnOpened(ProxyData_SpecialEventPurchasePopup view)
    {
        view.CloseButton.Value = () => Close();
        var show = HideUntilReady();
        // Runs beside the request below and isn't waited for. If it changes the purchase history,
        // Fill runs again.
        StartRoutine(StageImplBilling.Instance.CatchUp());
        Server.SendCSSCShowSpecialEventShop(new CSShowSpecialEventShop(), reply =>
        {
            if (reply.result != ErrorCode.EC_OK)
            {
                Close();
                return;
            }

            Fill();
            show();
        });
    }

    private void Fill()
    {
        if (View == null || !IsOnSale)
        {
            Close();
            return;
        }

        // Can't be null here, because IsOnSale has just required a sale.
        var sale = Sale!;
        List<JOVScrollItemData> offers =
        [
            .. from offer in sale.products.Take(OfferCount)
            let product = StoreProduct.Find(row => row.BillingShopItemID == offer.product_id)
            where product != null
            select new ShopPackageGoodScrollItemData
            {
                Product = product, Limit = offer.max_purchase_count, OnClickAction = () => product.Buy(showsContents: false),
            },
        ];
        // Only the first two products are looked up, and a third doesn't replace one that the
        // store lacks. With A, B and C on sale and B unknown, one offer remains and the window
        // closes.
        if (offers.Count < OfferCount)
        {
            Close();
            return;
        }

        View.Title.Value = I18N.Get(sale.title);
        // One second is taken off the end, so that an end at exactly 00:00 is given as 23:59:59 of
        // the day before.
        View.DurationText.Value = DateTimeUtility.PeriodToString(
            DateTimeExtension.FromUtcTimestamp(sale.start_ts), DateTimeExtension.FromUtcTimestamp(sale.end_ts - 1));
        View.Offers.Value = offers;
    }
}

public sealed class ProxyData_SpecialEventPurchasePopup : ProxyData
{
    public readonly StringField Title = new(), DurationText = new();
    public readonly ButtonField CloseButton = new();
    public readonly ItemDataListField Offers = new();
}
