/*
 * Lets the player open a reward box and shows what it costs. OnShown sets the texts, the list of
 * possible rewards and the character once, then subscribes UpdateInfo to the pass record and the
 * Virir balance, so that the price lines follow both. The open button leads to OpenPointBox,
 * directly if the points suffice and otherwise through a confirmation that lists the prices.
 * Surplus and Missing are computed from the current record at each use and are not stored.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Shops;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Items;

namespace Kiv.Client.Events;

/// <summary>
/// The tab in which players at the top rank open boxes with their points. If they lack points, the missing ones are bought in the same
/// step.
/// </summary>
public sealed class PanelImplBubblePassRewardBox() : TabPanel(UISlotType.kBubblePass_Panel_RewardBox)
{
    private ProxyData_BubblePass_RewardBox View => (ProxyData_BubblePass_RewardBox)ProxyRef!;

    private static int Surplus => StageImplBubblePass.Record.surplus_exp;

    /// <summary>
    /// The points to buy for one box, never below 0. If a box needs 100 points, a surplus of 70
    /// leaves 30 missing and a surplus of 130 leaves none.
    /// </summary>
    private static int Missing => Math.Max(0, DataManager.BubblePass.BubblePointToOpenBox - Surplus);

    protected override void OnShown()
    {
        var top = RewardBubblePassTable.Get()!.GetMaxGrade();
        View.RankEnoughLabel.Value = I18N.Format("BPASS:MSG_CAN_USE_AFTER_RANK_UP", top);
        View.LabelSurplusBubblePointDesc.Value = I18N.Format("BPASS:WORD_ACCUMULATED_AFTER_RANK", top);
        View.OpenBoxbutton.Value = OnClickPointBox;
        new FittingStand(View.HolderPlayer).ShowLast();
        var contents = RewardBubblePassBoxTable.Get()!.Rows.Select(row => MailRewardSlotScrollItemData.Create(row.ItemID, row.Amount)).ToList();
        contents.ForEach(row => row.OnClickEvent = clicked => OnClickItem(new ItemCount(clicked.ItemID, clicked.ItemCount)));
        View.RewardItemDataList.Value = [.. contents];
        Disposables.Add(DataManager.BubblePass.ServerData.BubblePassInfo.Listen(UpdateInfo));
        Disposables.Add(DataManager.User.ServerData.Virir.Listen(UpdateInfo));
        UpdateInfo();
    }

    /// <summary>
    /// Yields the player's own points first, then the money for the rest. If a box needs 100 points
    /// and the surplus is 30, the lines are 30 points and the price of 70. With a surplus of 130,
    /// Missing is 0 and the only line is 100 points, because no more than the box needs is listed.
    /// </summary>
    private static IEnumerable<SharedOkCancelMessagebox.PriceInfo> GetPurchasePriceInfo()
    {
        var (money, price) = ConfigBubblePassTable.Get()!.GetPointPrice(Missing);
        if (Surplus > 0)
            yield return new(UIResourceWrapper.LoadItemSprite((int)EBubblePassIds.kBubblePoint), DataManager.BubblePass.BubblePointToOpenBox - Missing);
        if (Missing > 0)
            yield return new(money, price);
    }

    private void UpdateInfo()
    {
        // The reply to an opening request also ends up here, and the tab may have been closed by
        // then.
        if (!IsShowing)
            return;
        var prices = GetPurchasePriceInfo().ToList();
        foreach (var (place, line) in View.ConsumPointSets.Index())
        {
            // Sets the visibility and tests it in one step. With one price, place 0 is filled and
            // place 1 is hidden, so prices is never read past its end.
            if (!(line.Active.Value = place < prices.Count))
                continue;
            (line.ConsumePriceSprite.Value, line.ConsumePointLabel.Value) = (prices[place].PriceTypeSprite, prices[place].PriceString);
            line.ConsumePointLabel.ColorValue = GraphicConstant.Instance.GetPaymentLook(prices[place].CanPay).TextColor;
        }
        View.LabelSurplusBubblePoint.Value = $"{Surplus}";
        // The button and the hint about the rank exclude each other: the button appears only at
        // the top rank.
        View.ShowRankEnoughText.Value = !(View.ShowOpenBoxButton.Value = DataManager.BubblePass.ServerData.IsMaxRank());
    }

    private void OnClickItem(ItemCount item)
    {
        if (!FittingStand.CanShow(item.ItemID))
            return;
        // The character beside the list shows the reward, too, and keeps wearing it.
        new FittingStand(View.HolderPlayer).TryOn(item, [item], isSilent: true);
        Own(new PopupImplBubblePassRewardPreview(item, [item])).Show();
    }

    private void OnClickPointBox()
    {
        if (Missing == 0)
            OpenPointBox();
        else
            SharedOkCancelMessagebox.Instance.Add("", I18N.Get("BPASS:MSG_CHEST_OPEN_CONFIRM"),
                Server.AtShownPrice(new CSOpenBubblePointBox { extra_bubble_point = Missing }, OpenPointBox, UpdateInfo), null,
                new() { Prices = [.. GetPurchasePriceInfo()] });
    }

    /// <summary>
    /// Missing is computed again when the request is built, so after a confirmation the amount
    /// follows the record of that moment. If nothing is missing, extra_bubble_point stays unset.
    /// </summary>
    private void OpenPointBox() => Server.SendCSSCOpenBubblePointBox(Missing > 0 ? new() { extra_bubble_point = Missing } : new(), reply =>
    {
        switch (reply.result)
        {
            case ErrorCode.EC_OK:
                Own(new PopupImplBubblePassRewardBoxOpen(reply.rewards)).Show();
                break;
            case ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND:
                Tell.LackOfGems(static () => GameStageLobby.Instance.Shops.OpenMoneyShop());
                break;
            case ErrorCode.EC_SHOP_NOT_ENOUGH_CASH or ErrorCode.EC_SHOP_NOT_ENOUGH_VIRIR:
                SoundClipController.Instance.PlayFXClip(PopupImplBaseShop.CONST_FAILED_SOUNDFX);
                Tell.Box("SHOP:MSG_PURCHASE_FAIL_MONEY");
                break;
            default:
                Tell.Box(reply.result);
                // The server may have new prices.
                UpdateInfo();
                break;
        }
    });
}

public sealed class ProxyData_BubblePass_RewardBox : ProxyData
{
    public readonly BoolField ShowRankEnoughText = new(), ShowOpenBoxButton = new();
    public readonly StringField RankEnoughLabel = new(), LabelSurplusBubblePointDesc = new(), LabelSurplusBubblePoint = new();
    public readonly ButtonField OpenBoxbutton = new();
    public readonly GameControlHolderField HolderPlayer = new();
    public readonly ItemDataListField RewardItemDataList = new();
    /// <summary>
    /// Two places are enough, since GetPurchasePriceInfo yields at most two prices. Its order
    /// decides which place shows the points and which the money.
    /// </summary>
    [FieldCapacity(2)] public readonly ConsumePointSet[] ConsumPointSets = Populate<ConsumePointSet>(2);

    public sealed class ConsumePointSet
    {
        public readonly BoolField Active = new();
        public readonly SpriteField ConsumePriceSprite = new();
        public readonly StringField ConsumePointLabel = new();
    }
}
