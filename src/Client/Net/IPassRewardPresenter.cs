namespace Kiv.Client.Net;

/// <summary>
/// Shows what the season pass has given. The rewards are in the inventory already. Each call has to end in <c>onClose</c>,
/// at once if it shows nothing.
/// </summary>
public interface IPassRewardPresenter
{
    void CreatePopupPassRankUp(PbBubblePass lastStatus, PbBubblePass currentStatus, List<PbAddedItem> rewards, Action? onClose);

    void CreatePopupPremiumPassPurchase(PbBubblePass lastStatus, PbBubblePass currentStatus, List<PbAddedItem> rewards, Action? onClose);
}
