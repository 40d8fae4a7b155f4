using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;

namespace Kiv.Client.Shops;

/// <summary>The item shop.</summary>
public sealed partial class PanelImplNewShop(StageImplShop shop, ProxyData_Shop view) : ShopPanelImplBase(shop, view)
{
    private readonly PopupImplPurchase _purchase = new();
    private readonly PopupImplMassPurchase _massPurchase = new();
    private Routine? _offer;

    /// <summary>The tabs for packages and money are hidden during a search and in a party, because a match could start during a payment.</summary>
    protected override IReadOnlyList<EShopCategory> Tabs =>
    [
        .. Enum.GetValues<EShopCategory>().Where(tab =>
            tab is not (EShopCategory.kPackage or EShopCategory.kMoney) || !(Shop.Lobby.Matching.IsUnderWay || Shop.Lobby.Party.HasFriend)),
    ];

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    public override void OpenShop(StOpenShopData data)
    {
        Server.OnShopBuy += OnBuy;
        base.OpenShop(data);
    }

    public override void Hide()
    {
        Server.OnShopBuy -= OnBuy;
        foreach (var popup in new PopupImplBaseShop[] { _purchase, _massPurchase }.Where(popup => popup.IsOpen))
            popup.Hide();
        _bannerPictures?.Dispose();
        base.Hide();
    }

    public override void EachSecond()
    {
        var left = ServerTime.Until(DataManager.Season.ServerData.SeasonEndTs);
        Proxy.PackageRemainTimeText.Value = I18N.Format("COMMON:WORD_TIME_ENDS_IN", DateTimeUtility.LeftTimeToString(left));
        Proxy.PackageRedDotActive.Value = HasAvailableFreePackageItem();
        Proxy.MoneyRedDotActive.Value = HasFreeGems;
        var areGemsFree = SelectNewShopCategory == EShopCategory.kMoney && Page.SubCategory == ShopPage.Gems
            && StoreProduct.OnPage(EBillingDisplayType.kDiamondShop).All(static product => product.IsFree);
        Proxy.MoneyNote.Value = areGemsFree ? I18N.Format("CASHSHOP:MSG_GIFT_OF_SEASON", DateTimeUtility.LeftTimeToString(left)) : "";
    }

    protected override List<JOVScrollItemData> CreateRows() => SelectNewShopCategory switch
    {
        EShopCategory.kPackage => [.. CreatePackageGoodList()],
        EShopCategory.kMoney => [.. Page.SubCategory == ShopPage.Gems ? CreateGemList() : CreateExchangeList()],
        _ => [.. Page.Rows(SelectCharacterID).Where(row => row.IsOnSale).Select(CreateCard)],
    };

    protected override void BuyBtnAction(ShopGoodsScrollItemData goods)
    {
        if (goods.ShopDescData.SaleType != 0)
        {
            _massPurchase.ApplyData(GoodsItems.Of(goods));
            _massPurchase.Show();
            return;
        }

        // What the player has looked at before isn't part of this price.
        Fitting.CurrentPreviewEquips.Clear();
        Fitting.PutOn(goods.ShopDescData);
        _purchase.AssignedActionParameter(Fitting.Hooks);
        _purchase.OnClickCancel = () => Fitting.TakeOff(goods.ShopDescData);
        _purchase.ApplyData(GoodsItems.Of(goods));
        _purchase.Show(PopupImplPurchase.EPurchaseOpenType.kPreviewMulti, SelectCharacterID);
    }

    private void OnBuy(SCShopBuy reply)
    {
        RefreshPage();
        _offer?.Stop();
        var line = ShopUtil.TellResult(reply.result);
        var worn = reply.get_items.FindAll(added => DataTableWrapper.IsWearableItem(added.item.item_id));
        if (reply.result != ErrorCode.EC_OK || worn.Count == 0 || CharactersOf(worn).Count() > 1)
            Fitting.ResetAction();
        else
            _offer = Shop.StartRoutine(OfferToWear(worn, line));
    }

    /// <summary>Offers to put on the new goods. Waits for the end of the line about the purchase, which would cover the question.</summary>
    private IEnumerator OfferToWear(List<PbAddedItem> goods, int line)
    {
        yield return Shared1LineMessagePopup.Instance.WaitForTask(line);
        var wearer = CharactersOf(goods).FirstOrDefault(SelectCharacterID);
        if (IsOpened)
            ShopPurchaseRoutines.OfferToWear(wearer, goods, wear => ShopPurchaseRoutines.AskToWear(wear, Fitting.ResetAction), () => Keep(goods));
    }

    private static IEnumerable<int> CharactersOf(List<PbAddedItem> goods) =>
        goods.Select(added => ItemTable.GetTableRow(added.item.item_id)!.Type2).Where(id => id != 0).Distinct();
}
