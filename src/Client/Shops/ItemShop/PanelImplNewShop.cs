/*
 * Runs the item shop's panel: it decides which tabs exist, creates the rows of the chosen page,
 * refreshes the countdown and red dots, and opens the right popup for a purchase. Cards made by
 * CreateCard receive BuyBtnAction as their callback, which leads to one of two popups. The panel
 * keeps both popups and fills them again for each purchase, so Hide has to close whichever is
 * open.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Shops;

/// <summary>The item shop.</summary>
public sealed partial class PanelImplNewShop(StageImplShop shop, ProxyData_Shop view) : ShopPanelImplBase(shop, view)
{
    private readonly PopupImplPurchase _purchase = new();
    private readonly PopupImplMassPurchase _massPurchase = new();

    /// <summary>The tabs for packages and money are hidden during a search and in a party, because a match could start during a payment.</summary>
    protected override IReadOnlyList<EShopCategory> Tabs =>
    [
        .. Enum.GetValues<EShopCategory>().Where(tab =>
            tab is not (EShopCategory.kPackage or EShopCategory.kMoney) || !(Shop.Lobby.Matching.IsUnderWay || Shop.Lobby.Party.HasFriend)),
    ];

    public override void Hide()
    {
        foreach (var popup in new PopupImplBaseShop[] { _purchase, _massPurchase }.Where(popup => popup.IsOpen))
            popup.Hide();
        _bannerPictures?.Dispose();
        base.Hide();
    }

    /// <summary>
    /// The red dots and the note are worked out afresh each time, so a claimed gift or a change of
    /// page shows at the next call without any event.
    /// </summary>
    public override void EachSecond()
    {
        var left = ServerTime.Until(DataManager.Season.ServerData.SeasonEndTs);
        Proxy.PackageRemainTimeText.Value = I18N.Format("COMMON:WORD_TIME_ENDS_IN", DateTimeUtility.LeftTimeToString(left));
        Proxy.PackageRedDotActive.Value = HasAvailableFreePackageItem();
        Proxy.MoneyRedDotActive.Value = HasFreeGems;
        var areGemsFree = SelectNewShopCategory == EShopCategory.kMoney && Page.SubCategory == ShopPage.Gems
            && StoreProduct.OnPage(EBillingDisplayType.kDiamondShop).All(static product => product.IsFree);
        // The empty text clears the note once the player leaves the gems or a product there costs
        // something.
        Proxy.MoneyNote.Value = areGemsFree ? I18N.Format("CASHSHOP:MSG_GIFT_OF_SEASON", DateTimeUtility.LeftTimeToString(left)) : "";
    }

    /// <summary>
    /// Only the last case uses the selected character and CreateCard, which lowers the price of
    /// partly owned sets.
    /// </summary>
    protected override List<JOVScrollItemData> CreateRows() => SelectNewShopCategory switch
    {
        EShopCategory.kPackage => [.. CreatePackageGoodList()],
        EShopCategory.kMoney => [.. Page.SubCategory == ShopPage.Gems ? CreateGemList() : CreateExchangeList()],
        _ => [.. Page.Rows(SelectCharacterID).Where(row => row.IsOnSale).Select(CreateCard)],
    };

    protected override void BuyBtnAction(ShopGoodsScrollItemData goods)
    {
        // Goods with a SaleType other than 0 go to the mass purchase and leave the fitting
        // untouched.
        if (goods.ShopDescData.SaleType != 0)
        {
            _massPurchase.ApplyData(GoodsItems.Of(goods));
            _massPurchase.Show();
            return;
        }

        // What the player has looked at before isn't part of this price.
        Fitting.CurrentPreviewEquips.Clear();
        // This must follow the clearing, which would otherwise remove these goods too.
        Fitting.PutOn(goods.ShopDescData);
        _purchase.AssignedActionParameter(Fitting.Hooks);
        // Assigned, not added, so that cancelling takes off only the current goods and not those
        // of earlier purchases.
        _purchase.OnClickCancel = () => Fitting.TakeOff(goods.ShopDescData);
        _purchase.ApplyData(GoodsItems.Of(goods));
        _purchase.Show(PopupImplPurchase.EPurchaseOpenType.kPreviewMulti, SelectCharacterID);
    }
}
