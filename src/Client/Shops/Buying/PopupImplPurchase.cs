/*
 * Confirms a purchase, with a list of goods, a preview on a character and a bill. The open type
 * decides which rows CreateLines turns into lines, and Refresh puts these into
 * ShoppingBagScrollList, the shared state from which the preview, the bill and the checks in Buy
 * are worked out. Ticking a line updates preview and price, while changing its period updates only
 * the price. The fixed-price variant replaces the lines and the sending, and falls back on the
 * inherited Buy when its own checks fail.
 */
using Kiv.Client.Widgets;

namespace Kiv.Client.Shops;

/// <summary>
/// Asks whether the player wants to buy goods for game money. Shows the goods, the total price, and a character that wears them.
/// </summary>
public class PopupImplPurchase : PopupImplBaseShop
{
    /// <summary>
    /// Stays kSingle if the popup is opened through the Show without parameters.
    /// </summary>
    private EPurchaseOpenType _openType;
    private int _characterId;
    /// <summary>
    /// Kept here because the text can be set before the view exists; Initialize then applies it.
    /// </summary>
    private string _announcement = "";

    public PopupImplPurchase(EPurchaseType type = EPurchaseType.kShop) => PurchaseType = type;

    public enum EPurchaseOpenType
    {
        kSingle,

        /// <summary>All goods that <c>GetPreviewEquips</c> returns.</summary>
        kMulti,

        /// <summary>One product, with a character that wears it.</summary>
        kPreviewMulti,
    }

    protected override UISlotType UISlot => UISlotType.kShop_PurchasePopup;

    protected ProxyData_ShopPurchasePopup? Proxy { get; private set; }

    /// <param name="characterId">The character that wears the goods; 0 for the player's current character.</param>
    public void Show(EPurchaseOpenType openType, int characterId = 0)
    {
        (_openType, _characterId) = (openType, Math.Max(0, characterId));
        // Rows for kMulti come from GetPreviewEquips, so empty goods are enough here. The open
        // type is set before this call because ApplyData refreshes an open popup, and that reads
        // it.
        if (openType == EPurchaseOpenType.kMulti && GoodsItemsInfo == null)
            ApplyData(new GoodsItems());
        Show();
    }

    public void SetAnnouncementText(string text)
    {
        _announcement = text;
        if (Proxy != null)
        {
            Proxy.AnnouncementText.Value = text;
            Proxy.AnnouncementTextActivation.Value = text != "";
        }
    }

    public override void ApplyData(GoodsItems goodsInfo)
    {
        base.ApplyData(goodsInfo);
        if (IsOpen)
            Refresh();
    }

    public override void Buy()
    {
        // Only charged lines can block the purchase; a line for an unowned character does no harm
        // while it isn't charged.
        if (ShoppingBagScrollList.Exists(line => line.IsCharged && ShopUtil.LacksCharacter(line.ShopDescData)))
            Tell.Line("SHOP:MSG_UNOWNED_CHARACTER_CANNOT_PURCHASE", 1.5f);
        else
            base.Buy();
    }

    protected override void Initialize()
    {
        Proxy ??= KivUIs.Instance.Open<ProxyData_ShopPurchasePopup>(UISlot);
        (Proxy.ActionBuyBtn.Value, Proxy.ActionCancelBtn.Value) = (Buy, Cancel);
        SetAnnouncementText(_announcement);
    }

    protected override void Release()
    {
        Proxy.Unload();
        Proxy = null;
        ShoppingBagScrollList.Clear();
    }

    protected override void Refresh()
    {
        if (Proxy == null)
            return;
        var lines = ShoppingBagScrollList;
        lines.Clear();
        lines.AddRange(CreateLines());
        foreach (var line in lines)
        {
            // Another period changes the price but not what the character wears, so the preview is
            // left alone.
            line.OnChangedPeriodInfo = RefreshPrice;
            // A single line gets no check button, since leaving it out would leave nothing to buy.
            line.BuyCheckBtn = lines.Count > 1 ? PurchasePopupCheckAction : null;
            // Runs after the two assignments above, so that they don't overwrite what it sets on
            // the line.
            ActionParameter.OverrideScrollItem(line);
        }

        Proxy.SinglePurchaseList.Value = lines.Count <= 1;
        Proxy.MultiplyPurchaseList.Value = lines.Count > 1;
        (lines.Count > 1 ? Proxy.MultiplyPurchaseListItemDatas : Proxy.SinglePurchasesListItemDatas).Value = [.. lines];
        Proxy.TitleText.Value = I18N.Get(_openType == EPurchaseOpenType.kMulti ? "SHOP:DRESS_PURCHASE_ALL" : "SHOP:WORD_PURCHASE");
        // One product opened as kPreviewMulti can have a preview, but kMulti needs at least two
        // lines. In both cases at least one line must be something that can be tried on.
        var hasPreview = _openType == EPurchaseOpenType.kPreviewMulti || (_openType == EPurchaseOpenType.kMulti && lines.Count > 1);
        Proxy.MultiPreviewGroup.Value = hasPreview && lines.Exists(line => ShopUtil.CanTryOn(line.ShopDescData));
        // Must follow the assignment of MultiPreviewGroup, because RefreshPreview returns at once
        // while that is false.
        RefreshPreview();
        RefreshPrice();
    }

    protected virtual IEnumerable<ShopPurchaseGoodsScrollItemData> CreateLines() =>
        (_openType == EPurchaseOpenType.kMulti ? ActionParameter.GetPreviewEquips?.Invoke() ?? []
            : ShopUtil.GetItemIds(GoodsItemsInfo?.ItemInfo.ItemData?.ShopDescData)).Select(ShopPurchaseGoodsScrollItemData.Of);

    private void PurchasePopupCheckAction(ShopPurchaseGoodsScrollItemData line)
    {
        // Comes first, so that preview and price are worked out from the state it leaves behind.
        ActionParameter.PurchasePopupCheckAction(line);
        RefreshPreview();
        RefreshPrice();
    }

    private void RefreshPreview()
    {
        if (!Proxy!.MultiPreviewGroup)
            return;
        var preview = Proxy.Preview.GetProxyData<ProxyData_ShopPreview>()!;
        // Only kPreviewMulti adds the tried-on goods here; for kMulti the same rows already make
        // up the lines.
        var tried = _openType == EPurchaseOpenType.kPreviewMulti ? ActionParameter.GetPreviewEquips?.Invoke() ?? [] : [];
        // A line that is switched off leaves the preview, but one that can't be bought stays
        // visible.
        var lines = ShoppingBagScrollList.Where(line => line.ActiveGoods || !line.IsPurchasable).Select(line => line.ShopDescData);
        preview.AlwaysShowsProfile = false;
        // Union drops duplicates, so a row that is both tried on and for sale is passed once.
        preview.Show(_characterId, tried.Union(lines).Select(row => row.ItemID), ActionParameter.Keeps);
        if (_openType == EPurchaseOpenType.kPreviewMulti)
            preview.ShowCostumePoint(ShoppingBagScrollList.Where(line => line.IsCharged)
                .Sum(line => ShopUtil.GetCostumePoint(line.ShopDescData, isGift: false)));
    }

    private void RefreshPrice()
    {
        BillPaper.Set(ShoppingBagScrollList);
        // Needs at least one charged line; otherwise the button is disabled and the bill is shown
        // as empty.
        Proxy!.ActionBuyBtn.Enable = ShoppingBagScrollList.Exists(line => line.IsCharged);
        Proxy.Bill.Show(BillPaper, isEmpty: !Proxy.ActionBuyBtn.Enable);
    }
}

/// <summary>Sells an offer of the daily shop or the event shop. These have one fixed price, so the player has nothing to choose.</summary>
public sealed class PopupImplFixedPurchase(Action<ShopGoodsScrollItemData> send) : PopupImplPurchase(EPurchaseType.kDailyShop)
{
    private ShopGoodsScrollItemData Goods => GoodsItemsInfo!.ItemInfo.ItemData!;

    public override void Buy()
    {
        // If the bill can't be paid for or the character is missing, the inherited Buy takes over
        // and nothing is sent from here.
        if (!ShopUtil.IsPurchasable(BillPaper) || ShopUtil.LacksCharacter(Goods.ShopDescData))
        {
            base.Buy();
            return;
        }

        // The strictest piece counts: levels 5 and 20 give 20. This is static state, so it is set
        // before the request goes out.
        ShopUtil.RequireLimitValue = ShopUtil.GetItemIds(Goods.ShopDescData).Max(piece => piece.MinLevel);
        send(Goods);
        Hide();
    }

    protected override IEnumerable<ShopPurchaseGoodsScrollItemData> CreateLines()
    {
        // The list has to be built here, because a lazy query would create new lines when Refresh
        // reads it and lose the changes made below.
        var lines = ShopUtil.GetItemIds(Goods.ShopDescData).Select(ShopPurchaseGoodsScrollItemData.Of).ToList();
        // A discounted set has one price, which is shown at the first piece that the player doesn't own. They can't leave out single pieces.
        var priced = lines.Find(static line => line.IsCharged);
        foreach (var line in lines)
        {
            (line.IgnorePeriods, line.ActiveContentsBlock) = (true, lines.Count > 1);
            // Without a dynamic price, null leaves the line's own price in force. A set for 300
            // whose first of three pieces is owned gives 0, 300 and 0, so that the sum stays 300.
            line.DynamicPrice = Goods.DynamicPrice == 0 ? null : line == priced ? Goods.DynamicPrice : 0;
        }
        return lines;
    }
}

public sealed class ProxyData_ShopPurchasePopup : ProxyData
{
    public readonly BoolField MultiPreviewGroup = new(), SinglePurchaseList = new(), MultiplyPurchaseList = new(), AnnouncementTextActivation = new();
    public readonly StringField TitleText = new(), AnnouncementText = new();
    public readonly ButtonField ActionBuyBtn = new(), ActionCancelBtn = new();
    /// <summary>
    /// Refresh fills only one of these lists, by the number of lines, and shows that one.
    /// </summary>
    public readonly ItemDataListField SinglePurchasesListItemDatas = new(), MultiplyPurchaseListItemDatas = new();
    public readonly GameControlHolderField Preview = new();

    public BillView Bill { get; set; } = null!;
}
