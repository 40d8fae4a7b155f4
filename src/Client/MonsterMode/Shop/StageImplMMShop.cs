/*
 * Controls the mode's shop, both in the lobby and during a run, which it recognises by Lobby being
 * null. InitializeUI connects the view and starts SwitchMode, which waits for billing and for
 * current offers and then creates _packages. Until that exists, SwitchPanel only remembers the
 * chosen category. Later purchases, changes in the purchase history and ended offers lead back to
 * SwitchPanel or UpdateOffers, which redraw the goods. ReleaseUI stops the routine and undoes the
 * subscriptions.
 */
using System.Collections;
using Kiv.Client.Growth;
using Kiv.Client.Shops;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// The order counts: a category's value minus 1 is the index of its toggle, and the value is also
/// passed to GetGoodsOf.
/// </summary>
public enum EMMShopCategory { kNone, kPackage, kDiamond, kMMVirir }

public sealed class MMShopContext : StageContext
{
    public EMMShopCategory ShowCategory { get; init; } = EMMShopCategory.kPackage;
}

/// <summary>
/// The mode's shop for packages, chests, gems and coins. During a run it sells only money, and opens above the window from which the player
/// came.
/// </summary>
[ScreenOf(StageEnum.kMMLobby), ScreenOf(StageEnum.kMMInGame)]
public sealed class StageImplMMShop() : MMScreen<ProxyData_MMShop>(UISlotType.kMMShop_Main, "COMMON:WORD_SHOP"), IInGameShop, IClosePopup
{
    private Routine? _opening;
    private UploadInProgressPopup? _progress;
    /// <summary>
    /// Null until SwitchMode has finished and again after ReleaseUI, so it also tells whether the
    /// panels may be drawn.
    /// </summary>
    private MMPackageShopPanelImpl? _packages;
    private EMMShopCategory _category;

    protected override UISlotType Slot => Lobby == null ? UISlotType.kMMIngame_MoneyShop : base.Slot;

    /// <summary>
    /// Red virir opens the page for coins; whatever else is wanted opens the page for gems.
    /// </summary>
    public void OpenInGame(EMoneyType wanted) =>
        Open(new MMShopContext { ShowCategory = wanted == EMoneyType.kRedVirir ? EMMShopCategory.kMMVirir : EMMShopCategory.kDiamond });

    public bool CanClosePopup() => true;

    public bool ClosePopup() => Close();

    public override void UpdateImpl()
    {
        // The package page turns and watches for ended offers only while it is the chosen one.
        // Unscaled time keeps its pace when the game's time scale changes.
        if (_category == EMMShopCategory.kPackage)
            _packages?.Update(Host.Clock.UnscaledDelta);
    }

    /// <summary>The product in the store; null if the player pays with the game's own money.</summary>
    internal static StoreProduct? StoreProductOf(MMShopTable.MMShopData row) =>
        row.BillingShopID < 1 ? null : StoreProduct.Find(product => product.BillingShopItemID == row.BillingShopID);

    /// <summary>
    /// The last callback reads _category when it runs, so it redraws the page that is open then,
    /// not the one from which the question came.
    /// </summary>
    internal void Confirm(string question, object request, Action buy) => SharedOkCancelMessagebox.Instance.Add(
        I18N.Get("SHOP:WORD_PURCHASE"), question, Server.AtShownPrice(request, buy, () => SwitchPanel(_category)));

    internal void Buy(MMShopTable.MMShopData row, string name)
    {
        var request = new CSMMShopBuy { id = row.ID };
        // Rows with a billing ID go to the store, and nothing happens if their product can't be
        // found. The others ask first, and then send the same request object that Confirm
        // received.
        if (row.BillingShopID >= 1)
            StoreProductOf(row)?.Buy(showsContents: false, name);
        else
            Confirm(I18N.Format("SHOP:MSG_PURCHASE_CONFIRM", name), request, () =>
                Server.SendCSSCMMShopBuy(request, reply => OnBought(reply.result, reply.get_items)));
    }

    /// <param name="source">A picture of the chest or package that contained the items.</param>
    internal void OnBought(ErrorCode result, List<PbAddedItem> items, string? source = null)
    {
        if (result is ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND or ErrorCode.EC_SHOP_NOT_ENOUGH_RED_VIRIR)
            Tell.Box("SHOP:MSG_PURCHASE_FAIL_MONEY");
        else if (result is ErrorCode.EC_MM_SHOP_NOT_ENOUGH_NORMAL_TICKET or ErrorCode.EC_MM_SHOP_NOT_ENOUGH_PREMIUM_TICKET)
            Tell.Box("MM_SHOP:NOT_ENOUGH_TICKET");
        else if (result.Succeeded(1.5f))
            new PopupImplCommonReward(items, null, I18N.Get("COMMON:MSG_PURCHASE_ITEM_COMPLETE")) { Source = source }.Show();
        // Done for failures too, since the reply can mean that tickets or offers have changed. If
        // the shop was closed in the meantime, _packages and Proxy are null and only the message
        // appears. On the package page the offers are requested again; the money pages are redrawn
        // only if the server reports an updated table.
        _packages?.Refresh();
        if (Proxy != null && _category == EMMShopCategory.kPackage)
            RequestEnablePackages();
        else if (Proxy != null && result == ErrorCode.EC_FILE_UPDATED)
            SwitchPanel(_category);
    }

    /// <summary>Requests the packages that the player can buy. Also updates the shop's table, because offers begin and end.</summary>
    internal void RequestEnablePackages() => StartRoutine(UpdateOffers());

    protected override void InitializeUI(ProxyData_MMShop view, StageContext? context)
    {
        view.IsInLobby.Value = Lobby != null;
        view.IsInGame.Value = Lobby == null;
        view.BackButton.Value = () => Close();
        if (Lobby == null)
            UISceneManager.OnPopupOpened(this);
        // Without a context of this type the default applies, which is the package page.
        _category = (context as MMShopContext ?? new()).ShowCategory;
        // Chosen before the event is connected, so this doesn't call SwitchPanel. For example,
        // kMMVirir is 3 and selects toggle 2; the handler adds the 1 again.
        view.CategoryToggleGroup.Choose((int)_category - 1);
        view.CategoryToggleGroup.OnChangedToggleEvent = () => SwitchPanel((EMMShopCategory)view.CategoryToggleGroup.GetSelectedIndex() + 1);
        // ReleaseUI must remove this handler, or the history would go on calling a closed shop.
        DataManager.Billing.ServerData.PaidPurchaseHistory.OnChanged += OnHistoryChanged;
        _progress = new UploadInProgressPopup(0, I18N.Get("COMMON:WORD_LOADING"));
        // Comes after _progress is set, because SwitchMode disposes it.
        _opening = StartRoutine(SwitchMode(view));
    }

    protected override void ReleaseUI()
    {
        // Puts the current category into the scene's parameters, so that reopening the shop from
        // them shows the same page.
        if (UISceneManager.GetLastScene() == this)
            UISceneManager.ReplaceCurrentSceneParams(new MMShopContext { ShowCategory = _category });
        UISceneManager.OnPopupClosed(this);
        DataManager.Billing.ServerData.PaidPurchaseHistory.OnChanged -= OnHistoryChanged;
        // Stopped before the fields are cleared, as SwitchMode relies on _progress and would
        // create a new panel for a closed view.
        _opening?.Stop();
        _progress?.Dispose();
        (_opening, _progress, _packages) = (null, null, null);
        Lobby?.LoadCharacter();
    }

    protected override void OnMailReceived() => _packages?.Refresh();

    /// <summary>
    /// Generic, so that it fits the event whatever value that passes on. The value is ignored; the
    /// page is just redrawn.
    /// </summary>
    private void OnHistoryChanged<T>(T history) => SwitchPanel(_category);

    private IEnumerator SwitchMode(ProxyData_MMShop view)
    {
        yield return StageImplBilling.Instance.CatchUp();
        yield return UpdateOffers();
        // From here on SwitchPanel really draws. The call below uses _category as it is now, so a
        // toggle pressed during loading counts.
        _progress!.Dispose();
        (_progress, _packages) = (null, new MMPackageShopPanelImpl(this, view));
        SwitchPanel(_category);
    }

    private IEnumerator UpdateOffers()
    {
        // During a run the packages aren't requested, so the wait below ends at once and only the
        // tables are updated.
        var isAnswered = Lobby == null;
        if (!isAnswered)
            Server.SendCSSCShopEnablePackage(new(), _ => isAnswered = true);
        yield return Wait.Until(() => isAnswered);
        yield return StageImplShop.UpdateTable(MMShopTable.Get());
        yield return StageImplShop.UpdateTable(MMCoreGachaTable.Get());
        // Does nothing on the first run from SwitchMode, when there is no panel yet. Show would be
        // wrong here: it jumps to the first page and requests the offers again while the table
        // contains an ended one, which would repeat without end.
        _packages?.Refresh();
    }

    private void SwitchPanel(EMMShopCategory category)
    {
        // kNone keeps the current category. The value is stored before the check below, so that a
        // choice made during loading isn't lost.
        _category = category == EMMShopCategory.kNone ? _category : category;
        if (_packages == null)
            return;
        Proxy!.ShowPackageForm.Value = _category == EMMShopCategory.kPackage;
        Proxy.ShowNormalForm.Value = _category != EMMShopCategory.kPackage;
        if (_category == EMMShopCategory.kPackage)
            _packages.Show();
        else
            Proxy.NormalGoodsItemDataList.Value = [.. ListMoneyGoods()];
    }

    /// <summary>
    /// Leaves out rows that have a billing ID but no product in the store, as they would have no
    /// price. Rows without a billing ID are sold for the game's own money and stay.
    /// </summary>
    private IEnumerable<MoneyShopGoodsScrollItemData> ListMoneyGoods() =>
        from row in MMShopTable.Get()!.GetGoodsOf((int)_category)
        let product = StoreProductOf(row)
        where product != null || row.BillingShopID < 1
        select CardOf(row, product, I18N.Format(row.Name, row.ItemCount));

    /// <summary>
    /// A store product fills PriceText and leaves Gems null; a row for the game's own money does
    /// the reverse, with an empty text and its price in Gems.
    /// </summary>
    private MoneyShopGoodsScrollItemData CardOf(MMShopTable.MMShopData row, StoreProduct? product, string name) => new()
    {
        ContentsItemId = row.ID, Name = name, TagText = MMShopPackageScrollItem.TagOf(row),
        GoodsImage = JOVResources.Load<Sprite>($"MonsterMode/{row.DPImage}"), PriceText = product?.PriceText ?? "",
        BonusText = product?.BonusText ?? "", IsSoldOut = product is { IsSoldOut: true },
        Gems = product == null ? row.SalePrice : null, Money = (EMoneyType)row.SalePriceType, OnClickAction = () => Buy(row, name),
    };
}

public sealed class ProxyData_MMShop : ProxyData
{
    private const int BoxCount = 2, PageCount = 10;

    public readonly ToggleGroupField CategoryToggleGroup = new();
    public readonly BoolField IsInLobby = new(), IsInGame = new(), ShowPackageForm = new(), ShowNormalForm = new();
    public readonly ButtonField BackButton = new();
    public readonly DetectedPointerField DetectedPointerFromPackageGoods = new();
    public readonly ItemDataListField PackageGoodsItemDataList = new(), NormalGoodsItemDataList = new();
    [FieldCapacity(PageCount)] public readonly PackageToggleProxySet[] PackageIndexSets = Populate<PackageToggleProxySet>(PageCount);
    /// <summary>
    /// Matched by index with RandomBoxProxys and the rows of the chest table.
    /// </summary>
    public PriceTag[] ChestPrices = [];
    [FieldCapacity(BoxCount)] public readonly RandomBoxProxySet[] RandomBoxProxys = Populate<RandomBoxProxySet>(BoxCount);

    public sealed class PackageToggleProxySet
    {
        public readonly BoolField Show = new(), IsChosen = new();
        public readonly StringField Name = new();
        public readonly ButtonField Button = new();
    }

    public sealed class RandomBoxProxySet
    {
        public readonly BoolField Show = new(), ShowButton = new(), ShowUseTicketButton = new();
        public readonly StringField TitleText = new(), DescriptionText = new(), TicketPriceText = new(), TicketCountText = new();
        public readonly ButtonField BuyButton = new(), UseTicketButton = new();
    }
}
