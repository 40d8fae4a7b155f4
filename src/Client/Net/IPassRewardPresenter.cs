namespace Kiv.Client.Net;

/// <summary>
/// Shows the rewards that the season pass has just given. They are already in the inventory. Each call must finally call <c>onClose</c>, at
/// once if there is nothing to show.
/// </summary>
public interface IPassRewardPresenter
{
    void CreatePopupPassRankUp(PbBubblePass lastStatus, PbBubblePass currentStatus, List<PbAddedItem> rewards, Action? onClose);

    void CreatePopupPremiumPassPurchase(PbBubblePass lastStatus, PbBubblePass currentStatus, List<PbAddedItem> rewards, Action? onClose);
}
