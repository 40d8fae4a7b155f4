/*
 * Fills the detail popup from a mailbox row and connects its buttons to the actions that the
 * mailbox passes in. The row's type decides the layout: a wish gets refuse and accept buttons and
 * a bill, other mails get a receive button if they have rewards, and some system mails lead to the
 * partner page. Open does this for each mail, also when the player turns to a neighbour, and
 * leaves the icons and prices to ShowGoods.
 */
using Kiv.Client.Shops;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Social;

/// <summary>Shows a whole mail with the buttons that it needs. The mailbox provides their actions.</summary>
public sealed class PopupImplDetailMail() : PopupImpl<AllowBackBtn>(UISlotType.kMail_DetailMailPopup)
{
    /// <summary>Shows the mail, replacing any that is already shown.</summary>
    public void Open(MailScrollItemData row, Actions actions)
    {
        // Turning to the previous or next mail calls Open again while the popup is showing, so the
        // existing view is refilled. Every field must therefore be set below, or it would keep the
        // last mail's value.
        var view = IsShowing ? (ProxyData_DetailMailPopupUI)ProxyRef! : Open<ProxyData_DetailMailPopupUI>();
        var mail = row.CachedMailInfo;
        var isSystem = row.MailType == EMailType.kSystem;
        var isWish = row.MailType == EMailType.kRequested;
        view.MailTitleString.Value = row.TitleText;
        view.DateString.Value = PlayerCards.Age(row.SendDate);
        view.UserNameString.Value = isSystem ? "" : row.FromText;
        view.MailTypeString.Value = MailScrollItem.ShowSender(view.Sender, row);
        view.FromComputer.Value = ComputerAccount.Is(mail.FromOpenID);
        // A system mail with a RegularBody carries a type and arguments, from which the text is
        // built here. Other mails carry their finished text in Body.
        view.MsgString.Value = isSystem && mail.RegularBody is { } regular ? MailHelper.GetRegularBody(regular.type, regular.argument) : mail.Body;
        // The reused view may still be scrolled down from a longer mail.
        view.Message.ScrollToTop();
        view.LeftButtonActive.Value = actions.Previous != null;
        view.LeftButton.Value = actions.Previous;
        view.RightButtonActive.Value = actions.Next != null;
        view.RightButton.Value = actions.Next;
        view.CloseButton.Value = Unload;
        // Closes the popup before the rewards are requested. Refuse and Accept don't unload it
        // here, because the mailbox decides when: a refusal first asks for confirmation.
        view.ReceiveRewardButton.Value = Unload + actions.Receive;
        view.RefuseButton.Value = actions.Refuse;
        view.AccpetButton.Value = actions.Accept;
        view.TransitionPartnerButton.Value = Unload + actions.ToPartner;
        view.RewardButtonGroupActive.Value = !isWish && row.RewardCount > 0;
        view.RequestedButtonGroupActive.Value = isWish;
        // Offered only when there is nothing to receive, so it doesn't compete with the receive
        // button.
        view.TransitionPartnerButtonActive.Value = isSystem && row.RewardCount == 0 && MailHelper.IsPartnerRegularMessage(mail.RegularBody?.type ?? default);
        ShowGoods(view, mail, isWish ? row.Wished : []);
    }

    /// <summary>
    /// Takes the price of the piece's default permanent option, so a piece that is also sold for a
    /// period is billed at its permanent price.
    /// </summary>
    private static int PermanentPrice(ShopTable.ShopData piece) =>
        piece.GetOption(ShopUtil.DefaultPurchaseIndex(piece, ShopUtil.EPurchaseType.kPermanent)).Price;

    private static void ShowGoods(ProxyData_DetailMailPopupUI view, MailInfo mail, List<ShopTable.ShopData> wished)
    {
        // With these numbers, the icon shows neither an amount nor a period.
        var wishes = wished.Select(piece => MailRewardSlotScrollItemData.Create(piece.ItemID, DataTableWrapper.IsExpirableItem(piece.ItemID) ? -1 : 0));
        List<JOVScrollItemData> goods = [.. mail.ItemList.Select(MailRewardSlotScrollItemData.Create), .. wishes];
        view.RewardMsgGroup.Value = goods.Count > 0;
        view.RewardItemScrollItemDatas.Value = goods;
        // Adds up the prices per currency, ordered by the currency's enum value. Three wishes at
        // 100 and 50 in one currency and 30 in another give two sums, 150 and 30.
        var bill = wished.GroupBy(piece => (EMoneyType)piece.SalePriceType, PermanentPrice).OrderBy(sum => sum.Key).ToList();
        // Tags without a sum are hidden, which also clears those of a wish shown before. For a
        // mail that isn't a wish, the bill is empty and no tag remains.
        foreach (var (index, tag) in view.Prices.Index())
        {
            tag.Object.ActiveSelf = index < bill.Count;
            if (index < bill.Count)
                tag.Show(bill[index].Key, bill[index].Sum());
        }
    }

    /// <param name="Previous">Opens the previous mail; null on the first one. In the same way, <paramref name="Next"/> is null on the last
    /// one.</param>
    public sealed record Actions(Action? Previous, Action? Next, Action Receive, Action Refuse, Action Accept, Action ToPartner);
}

public sealed class ProxyData_DetailMailPopupUI : ProxyData
{
    public readonly BoolField LeftButtonActive = new(), RightButtonActive = new(), RewardButtonGroupActive = new(), RequestedButtonGroupActive = new(),
        TransitionPartnerButtonActive = new(), RewardMsgGroup = new(), FromComputer = new();
    public readonly StringField MailTypeString = new(), UserNameString = new(), DateString = new(), MailTitleString = new(), MsgString = new();
    public readonly ButtonField LeftButton = new(), RightButton = new(), CloseButton = new(), TransitionPartnerButton = new(), ReceiveRewardButton = new(),
        RefuseButton = new(), AccpetButton = new();
    public readonly ItemDataListField RewardItemScrollItemDatas = new();

    public ScrollRect Message = null!;
    public Portrait Sender = null!;
    public PriceTag[] Prices = [];
}
