/*
 * Runs the package page: a scroll list that moves on by itself, its row of page buttons, and the
 * chests below the same view. The constructor connects the view's events; after that, Show starts
 * the page, Refresh refills it from the tables and the user's data, and Update needs a call per
 * frame to drive the timers. Scrolling reports back through OnScrollPosChanged to ShowPage, which
 * keeps _shown in range and restarts the wait. Purchases go to the shop, whose OnBought calls
 * Refresh again. The scroll item at the end draws one package.
 */
using Kiv.Client.Growth;
using Kiv.Client.Shops;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>The shop page with the packages, which take turns automatically, and the two chests.</summary>
internal sealed class MMPackageShopPanelImpl
{
    private const float CONST_AUTO_SNAP_PERIOD_SECOND = 5;
    private const float CONST_LINEAR_DURATION_SECOND = 0.2f;

    private readonly StageImplMMShop _shop;
    private readonly ProxyData_MMShop _view;
    private int _shown;
    private float _elapsed;
    /// <summary>
    /// True from pointer down to pointer up on the packages. Update keeps the wait at zero
    /// meanwhile.
    /// </summary>
    private bool _isManualControl;
    /// <summary>
    /// The earliest package end that was still ahead at the last Refresh. Null if there is none, or
    /// once Update has reacted to it.
    /// </summary>
    private DateTime? _firstEnd;

    public MMPackageShopPanelImpl(StageImplMMShop shop, ProxyData_MMShop view)
    {
        (_shop, _view) = (shop, view);
        // Turns the scroll position into the nearest page. With 5 packages and a size of 800,
        // position 200 gives 200 / 800 * 4 = page 1. A size below 1 means page 0, which also
        // avoids a division by zero.
        view.PackageGoodsItemDataList.OnScrollPosChanged = (position, size) => ShowPage(size < 1 ? 0 : (int)MathF.Round(position / size * (Count - 1)));
        view.DetectedPointerFromPackageGoods.OnPointerDown = () => _isManualControl = true;
        view.DetectedPointerFromPackageGoods.OnPointerUp = () => _isManualControl = false;
        // Each pass has its own index, so each button keeps the page it was made for. The labels
        // count from 1.
        foreach (var (index, page) in view.PackageIndexSets.Index())
            (page.Name.Value, page.Button.Value) = ($"{index + 1}", () => PackageScrollSnap(index));
    }

    private int Count => _view.PackageGoodsItemDataList.Value?.Count ?? 0;

    /// <summary>Whether the player is selecting a package with keys or a game pad. The next package must not replace it then.</summary>
    private static bool HasFocus => EventSystem.Current is { ShowsFocus: true } events && events.Selected?.FindAbove<MMShopPackageScrollItem>() != null;

    /// <summary>
    /// The times at which packages end. Includes packages that the player has bought, because they can be bought again afterwards.
    /// </summary>
    private static IEnumerable<DateTime?> Ends => MMShopTable.Get()!.Rows
        .Where(static row => row is { Category: 2, IsOnSale: true })
        .Select(row => TableDate.Parse(row.ConditionValue2));

    public void Show()
    {
        Refresh();
        if (Count > 0)
            _view.PackageGoodsItemDataList.JumpDataIndex(0);
        // Refresh keeps the old page number, so it is set back here, even if the list is empty and
        // there is nothing to scroll.
        ShowPage(0);
        // A package may have ended while the player was on another page.
        if (Ends.Any(end => end <= ServerTime.UtcNow))
            _shop.RequestEnablePackages();
    }

    public void Refresh()
    {
        var enabled = DataManager.MMUser.CustomData.EnablePackages.Value;
        var packages = MMShopTable.Get()!.GetPackages(enabled.Keys.Where(id => enabled[id].IsEnable).ToHashSet()).ToList();
        // Comparisons with a null date are false, so rows without a readable end drop out. Min of
        // an empty sequence of nullable dates is null and doesn't throw.
        _firstEnd = Ends.Where(end => end > ServerTime.UtcNow).Min();
        _view.PackageGoodsItemDataList.Refill(packages.Select(row =>
            new MMShopPackageScrollItemData { Row = row, OnClickAction = () => _shop.Buy(row, I18N.Get(row.Name)) }));
        // The list may be shorter now. If page 4 was shown and 3 packages remain, the clamp in
        // ShowPage moves to page 2.
        ShowPage(_shown);
        foreach (var (box, price, row) in _view.RandomBoxProxys.Zip(_view.ChestPrices, MMShopGachaListTable.Get()!.Rows))
            if (MMCoreGachaTable.GetTableRow(row.GachaIDSingle) is { } gacha)
            {
                // Boxes, price tags and table rows belong together by their order, and Zip stops
                // at the shortest of them.
                price.Show(gacha.GetMoney(), gacha.Price);
                RefreshRandomBox(box, row, gacha);
            }
    }

    public void Update(float delta)
    {
        // Holding or selecting a package resets the wait instead of pausing it, so the player gets
        // the full period again after letting go.
        _elapsed = _isManualControl || HasFocus ? 0 : _elapsed + delta;
        // The remainder leads from the last page to the first: with 3 packages, page 2 is followed
        // by (2 + 1) % 3 = 0. A lone package stays where it is.
        if (_elapsed >= CONST_AUTO_SNAP_PERIOD_SECOND && Count > 1)
            PackageScrollSnap((_shown + 1) % Count);
        // The negation matters: a comparison with null is false, so this also returns when no end
        // is pending. Writing it as > would let null through.
        if (!(_firstEnd <= ServerTime.UtcNow))
            return;
        // Cleared before the request, or each frame until the answer would send another one. The
        // Refresh after the answer finds the next end.
        _firstEnd = null;
        _shop.RequestEnablePackages();
    }

    /// <summary>
    /// Marks the page as shown and restarts the wait; it doesn't scroll. Without packages Count - 1
    /// is -1, so the upper bound is raised to 0, because Math.Clamp throws if the maximum is below
    /// the minimum.
    /// </summary>
    private void ShowPage(int shown)
    {
        (_shown, _elapsed) = (Math.Clamp(shown, 0, Math.Max(0, Count - 1)), 0);
        // Buttons from Count onwards have no package and are hidden.
        foreach (var (index, page) in _view.PackageIndexSets.Index())
            (page.Show.Value, page.IsChosen.Value) = (index < Count, index == _shown);
    }

    private void PackageScrollSnap(int index)
    {
        // Reset at once, so that Update doesn't start the same scroll again in the next frame.
        // _shown isn't set here; it follows from the scroll positions that the list reports.
        _elapsed = 0;
        _view.PackageGoodsItemDataList.JumpDataIndex(index, false, 0, ETweenType.kLinear, CONST_LINEAR_DURATION_SECOND);
    }

    private void RefreshRandomBox(ProxyData_MMShop.RandomBoxProxySet box, MMShopGachaListTable.MMShopGachaListData row, MMCoreGachaTable.MMCoreGachaData gacha)
    {
        var title = I18N.Get(row.TitleText);
        var tickets = DataManager.MonsterModeInventory.GetGachaTicketCountByGachaType(gacha.ID);
        box.Show.Value = true;
        box.TitleText.Value = title;
        box.DescriptionText.Value = I18N.Get(row.DescText);
        // Just one of the two buttons is visible: without tickets the one that buys, from one
        // ticket on the one that uses it.
        box.ShowButton.Value = tickets < 1;
        box.ShowUseTicketButton.Value = tickets > 0;
        box.TicketPriceText.Value = "1";
        box.TicketCountText.Value = $"x{tickets}";
        // A ticket is used without a question; only paying with money goes through Confirm.
        box.UseTicketButton.Value = () => DrawGacha(gacha.ID, useTicket: true);
        box.BuyButton.Value = () => _shop.Confirm(
            I18N.Format("SHOP:MSG_CONFIRM_PURCHASE_GACHA", title, gacha.GetCountText()), new CSMMDrawShopGacha { gacha_type = (MMGachaType)gacha.ID },
            () => DrawGacha(gacha.ID, useTicket: false));
    }

    /// <summary>
    /// The picture's number is the count of rows before the one with this type, so the second
    /// chest's picture is chest_1. Rows must therefore stay in the order of the pictures.
    /// </summary>
    private void DrawGacha(int type, bool useTicket) => KivGameServerManager.Instance.SendCSSCMMDrawShopGacha(
        new() { gacha_type = (MMGachaType)type, use_ticket = useTicket },
        reply => _shop.OnBought(reply.result, reply.get_items,
            $"MonsterMode/Shop/chest_{MMShopGachaListTable.Get()!.Rows.TakeWhile(row => row.GachaIDSingle != type).Count()}"));
}

public sealed class MMShopPackageScrollItemData : JOVScrollItemData
{
    public required MMShopTable.MMShopData Row { get; init; }
    public override object? Subject => Row.ID;
    public required Action OnClickAction { get; init; }
}

public sealed class MMShopPackageScrollItem : JOVScrollItem<MMShopPackageScrollItemData>
{
    private static readonly string[] TagKeys = ["MM_SHOP:PACK_TAG_01", "MM_SHOP:PACK_TAG_02", "MM_SHOP:PACK_TAG_03"];

    public JOVText Title = null!, EventPeriodText = null!, RestrictionText = null!, PriceText = null!;
    public PriceTag Price = null!;
    public JOVButton ClickButton = null!;
    public GoodsTag Tag = null!;
    public ItemStrip Goods = null!;

    /// <summary>The pictures. The index is the <see cref="EMMPackageType"/>.</summary>
    public SceneObject[] Sets = [];

    /// <summary>
    /// Tag types count from 1, so type 1 takes the first key. Type 0 gives index -1 and type 4
    /// index 3; both are out of range, for which ElementAtOrDefault returns null and the tag stays
    /// empty.
    /// </summary>
    public static string TagOf(MMShopTable.MMShopData row) =>
        TagKeys.ElementAtOrDefault(row.PackTagType - 1) is { } key ? I18N.Format(key, row.PackTagValue) : "";

    /// <summary>
    /// Data is read at the click, so one subscription is enough, whichever package the item shows
    /// by then.
    /// </summary>
    public override void Init() => ClickButton.Clicked += () => Data.OnClickAction();

    protected override void Show(MMShopPackageScrollItemData data)
    {
        var (row, product) = (data.Row, StageImplMMShop.StoreProductOf(data.Row));
        Title.Text = I18N.Get(row.Name);
        EventPeriodText.Text = PeriodOf(row);
        PriceText.Text = product?.PriceText ?? "";
        // A package has either the store's price text or this tag with the game's own money. If
        // the row is priced in kLocalizePrice but no product was found, neither is shown.
        Price.Object.ActiveSelf = product == null && row.SalePriceType != (int)EMoneyType.kLocalizePrice;
        if (Price.Object.ActiveSelf)
            Price.Show((EMoneyType)row.SalePriceType, row.SalePrice);
        // The limit appears only if the product has one above 0; a package for the game's own
        // money has no product and so no text.
        RestrictionText.Text = product is { Item.PurchaseCount: > 0 and var limit } ? I18N.Format("CASHHOP:WORD_PURCHASE_LIMIT", product.Bought, limit) : "";
        // Compared with true because product may be null. Packages without a store product stay
        // enabled.
        ClickButton.SetEnable(product?.IsSoldOut != true);
        Tag.Show(ETagType.kNone, TagOf(row));
        Goods.Show(MMShopTable.Get()!.GetGoods(row));
        foreach (var (index, set) in Sets.Index())
            set.ActiveSelf = index == (int)row.GetPackageType();
    }

    /// <summary>
    /// Empty unless both dates can be read, since a period needs a start and an end.
    /// </summary>
    private static string PeriodOf(MMShopTable.MMShopData row) =>
        TableDate.Parse(row.ConditionValue1) is { } start && TableDate.Parse(row.ConditionValue2) is { } end
            ? I18N.Get("ATTENDANCE:WORD_EVENT_PERIOD") + " " + DateTimeUtility.PeriodToLastDayString(start, end)
            : "";
}
