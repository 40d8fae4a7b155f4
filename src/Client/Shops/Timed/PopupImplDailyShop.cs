/*
 * Keeps the day's slots current and sells from them. EachSecond counts down to the reset and
 * requests new slots once the time has passed. A reply, a purchase, a refresh or a changed table
 * leads to ShowNewSlots, which closes open questions, picks a slot to preview and redraws the
 * cards. Paid goods reach Buy through the purchase popup, free ones directly. The slots live in
 * shared user data, so the code redraws from there after a reply. Replies can arrive after the
 * popup has closed, when View is null.
 */
using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;

namespace Kiv.Client.Shops;

/// <summary>The daily shop. It sells each of today's offers once, and shows a character that wears one of them.</summary>
[LobbyScreen(ELobbyScreen.kDailyShop)]
public sealed class PopupImplDailyShop() : LobbyPopup<ProxyData_DailyShopPopup>(UISlotType.kLobby_DailyShopPopup), IHasNews, ILobbyPart
{
    private const int RetrySeconds = 5;

    private PopupImplFixedPurchase? _purchase;
    /// <summary>
    /// The slot number of the previewed offer, compared with Info.slot. It is not an index into
    /// Slots.
    /// </summary>
    private int _previewSlot;
    private long _question;
    private bool _isClaiming, _hadTrail;
    /// <summary>
    /// Uptime in seconds before which EachSecond sends no request.
    /// </summary>
    private double _nextRequest;

    private static List<DailySlotInfo> Slots => DataManager.User.CustomData.DailyShopInfos.Value;

    private static UserData.ServerDataDef Me => DataManager.User.ServerData;

    /// <summary>
    /// Counts free offers not yet taken. With prices 0, 0 and 100 and one free offer taken, the
    /// result is 1.
    /// </summary>
    public int CountNews() => Slots.Count(static slot => !slot.Info.is_slot_purchased && IsFree(slot.ShopData));

    public override void EnterStage() => Lobby.RefreshOn(Me.DailyShopInfos);

    public void EachSecond()
    {
        var left = TimeSpan.FromSeconds(Me.DailyShopNextRefreshTs - ServerTime.UtcNow.ToTimestamp());
        View?.RemainingTimeString.Value = I18N.Format("COMMON:WORD_TIME_RESETS_IN", DateTimeUtility.LeftTimeToString(left));
        if (left > TimeSpan.Zero || Uptime.ElapsedSeconds < _nextRequest || !Server.IsLoggedIn)
            return;
        // Blocks further requests while this one is under way, because EachSecond would otherwise
        // send another at its next call.
        _nextRequest = double.MaxValue;
        Server.SendCSSCDailyShopInfo(new CSDailyShopInfo(), _ =>
        {
            // If the reset time still lies in the past after the reply, the next request waits. A
            // reply at uptime 100 allows one from 105 on.
            _nextRequest = Uptime.ElapsedSeconds + RetrySeconds;
            ShowNewSlots();
        });
    }

    protected override void OnOpened(ProxyData_DailyShopPopup view)
    {
        _isClaiming = _hadTrail = false;
        view.CloseButton.Value = () => Close();
        view.RefreshProductsButton.Value = OnClickRefresh;
        EachSecond();
        ShowNewSlots();
        // The offers are already on screen by now. They are drawn again only if the updated tables
        // hold different rows.
        Stage.StartRoutine(UpdatePrices());
    }

    /// <summary>
    /// ShowNewSlots also calls this while the popup stays open, so only windows about the current
    /// goods may be closed here, nothing that the open popup still needs.
    /// </summary>
    protected override void OnClosing()
    {
        if (_purchase is { IsOpen: true })
            _purchase.Hide();
        SharedOkCancelMessagebox.Instance.CloseTask(_question);
        SharedTooltip.CloseTooltip();
    }

    private IEnumerator UpdatePrices()
    {
        yield return StageImplShop.UpdateTable(DailyShopConfigTable.Get());
        yield return StageImplShop.UpdateTable(ShopTable.Get());
        // Runs after both updates, because it compares the slots with the current ShopTable.
        TakeNewRows();
    }

    /// <summary>If the host has sent a newer table, shows its prices.</summary>
    private void TakeNewRows()
    {
        // Compares the row each slot holds with the table's present row of the same ID. An empty
        // list counts as unchanged.
        if (Slots.TrueForAll(static slot => ShopTable.GetTableRow(slot.ShopData.ID) == slot.ShopData))
            return;
        // The entries stay the same. The assignment of a new list is what matters, since the slots
        // must pick up the new rows before ShowNewSlots draws them.
        Me.DailyShopInfos.Value = [.. Me.DailyShopInfos.Value];
        ShowNewSlots();
    }

    private static bool IsFree(ShopTable.ShopData goods) => goods.GetOption(goods.GetDefaultChoice()).Price == 0;

    private void ShowNewSlots()
    {
        // Server replies and routines end here too, possibly after the player has closed the
        // popup.
        if (View == null)
            return;

        // Close the purchase popup and the question, because they are about the earlier goods.
        OnClosing();
        // Previews the first offer that contains equipment, or slot 0 if none does. Preview also
        // redraws the cards, so no separate call is needed.
        Preview(Slots.Find(static slot => ShopUtil.GetItemIds(slot.ShopData).Exists(IsWorn))?.Info.slot ?? 0);

        static bool IsWorn(ShopTable.ShopData row) => ItemTable.GetItemType(row.ItemID) == EItemType1.kEquip;
    }

    private void Preview(int slot)
    {
        var goods = ShopUtil.GetItemIds(Slots.Find(other => other.Info.slot == slot)?.ShopData);
        // Must be set before RefreshProducts, because CreateCard reads it to place the check mark.
        _previewSlot = slot;
        var preview = View!.Preview.GetProxyData<ProxyData_ShopPreview>()!;
        preview.Decoration.PictureSideKey = ProxyData_ShopPreview.CostumePictureSide;
        preview.Show(0, goods.Select(row => row.ItemID), keeps: static _ => false);
        // After a trail, the character stands still until the player has dragged them.
        var hasTrail = goods.Exists(static row => CharacterPartTable.GetTableRow(row.ItemID)?.IsAfterImageEffect == true);
        if (_hadTrail && !hasTrail)
            preview.StandStill();
        // Stored after the test, so that the next preview is compared with this one. Only a change
        // from an item with a trail to one without makes the character stand still.
        _hadTrail = hasTrail;
        View.PreviewItems.Show(goods.ConvertAll(row => new ItemCount(row.ItemID, row.SaleCount1)));
        RefreshProducts();
    }

    private void RefreshProducts()
    {
        View?.ActiveNothingToDisplay.Value = Slots.Count == 0;
        View?.Products.SetValueExtension([.. Slots.Select(CreateCard)], new StRefreshConfig(true));
    }

    private ShopGoodsScrollItemData CreateCard(DailySlotInfo slot)
    {
        var card = ShopGoodsScrollItemData.Of(slot.ShopData, OnClickBuy);
        card.SlotIndex = slot.Info.slot;
        card.ActiveDim = slot.Info.is_slot_purchased;
        card.ActiveCheck = slot.Info.slot == _previewSlot;
        card.DisplayMode = ShopGoodsScrollItemData.EShopGoodsMode.kBuy;
        card.PreViewBtn = ShopUtil.CanTryOn(slot.ShopData) ? _ => Preview(card.SlotIndex) : null;
        return card;
    }

    private void OnClickBuy(ShopGoodsScrollItemData card)
    {
        // Comes before the test for free goods, so a gift for a character the player lacks is
        // refused too.
        if (ShopUtil.LacksCharacter(card.ShopDescData))
        {
            Tell.Box("SHOP:MSG_UNOWNED_CHARACTER_CANNOT_PURCHASE");
            return;
        }
        if (IsFree(card.ShopDescData))
        {
            // There is nothing to confirm. A second press must not ask for the gift again.
            if (!_isClaiming)
                Buy(card.SlotIndex, card.ShopDescData);
            return;
        }
        // Created once and reused for later cards. The callback therefore takes the slot and goods
        // from its argument, not from the card of the first press.
        _purchase ??= new PopupImplFixedPurchase(goods => Buy(goods.SlotIndex, goods.ShopDescData));
        // The popup cancels itself if the host has changed the price.
        _purchase.OnClickCancel = TakeNewRows;
        _purchase.ApplyData(GoodsItems.Of(card));
        _purchase.Show(PopupImplPurchase.EPurchaseOpenType.kSingle);
    }

    private void Buy(int slot, ShopTable.ShopData goods)
    {
        // Set for paid goods as well, so a free offer can't be claimed while a paid purchase
        // awaits its reply.
        _isClaiming = true;
        Server.SendCSSCDailyShopBuy(new CSDailyShopBuy { slot = slot }, reply =>
        {
            _isClaiming = false;
            // Does not return: the result is still told to the player below.
            if (reply.result == ErrorCode.EC_FILE_UPDATED)
                TakeNewRows();
            if (reply.result == ErrorCode.EC_OK && IsFree(goods))
            {
                new PopupImplCommonReward(reply.rewards).Show();
                ShowNewSlots();
                return;
            }
            // ShowNewSlots closes the purchase popup and tooltips, so it waits until the message
            // about the result has gone.
            Stage.StartRoutine(ShowNewSlotsAfter(ShopUtil.TellResult(reply.result)));
        });
    }

    private IEnumerator ShowNewSlotsAfter(int line)
    {
        yield return Shared1LineMessagePopup.Instance.WaitForTask(line);
        ShowNewSlots();
    }

    private void OnClickRefresh()
    {
        var config = DailyShopConfigTable.Get()!.Row;
        // Both values follow from the number of refreshes already used.
        var (left, (money, price)) = (config.GetRefreshesLeft(Me.DailyShopRefreshCount), config.GetRefreshPrice(Me.DailyShopRefreshCount));
        if (left < 1)
        {
            Tell.Line("EC_DAILY_SHOP_EXCEEDED_REFRESH_COUNT", 0.5f);
            return;
        }

        // The number is kept so that OnClosing can withdraw the question. At a price of 50, the
        // confirm button is disabled with 49 in hand and enabled with 50.
        _question = SharedOkCancelMessagebox.Instance.Add("", I18N.Format("MYSHOP:MSG_REFRESH_CONFIRM", left),
            Server.AtShownPrice(new CSDailyShopRefresh(), Refresh), null,
            new() { Prices = [new(money, price)], EnableConfirmButton = DataTableWrapper.GetMoneyQuantity(money) >= price });

        void Refresh() => Server.SendCSSCDailyShopRefresh(new(), reply =>
        {
            if (reply.result == ErrorCode.EC_OK)
                ShowNewSlots();
            else
                Tell.Line(reply.result, 0.5f);
        });
    }
}

public sealed class ProxyData_DailyShopPopup : ProxyData
{
    public readonly ItemDataListField Products = new();
    public readonly ButtonField RefreshProductsButton = new(), CloseButton = new();
    public readonly StringField RemainingTimeString = new();
    public readonly BoolField ActiveNothingToDisplay = new();
    public readonly GameControlHolderField Preview = new();

    public ItemStrip PreviewItems { get; set; } = null!;
}
