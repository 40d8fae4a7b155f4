/*
 * Shows one piece of news about the pass, either a higher rank or a purchase, which Show tells
 * apart by comparing the status before and after. PassAnnouncer creates the popup, and its
 * callback runs from Unload, which lets it go on to the next news. PopupData is the part that is
 * stored until it can be shown, and Merge joins two pieces into one.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Items;
using static Kiv.Protocol.BubblePassStatus;

namespace Kiv.Client.Events;

/// <summary>Announces a new rank or the purchase of the premium pass, with the rewards.</summary>
public sealed class PopupImplBubblePassRankUp(PopupImplBubblePassRankUp.PopupData news, Action? onClose)
    : PopupImpl<AllowBackBtn>(UISlotType.kBubblePass_RankUpPopup)
{
    /// <summary>
    /// These ids are left out of the list. If the rewards contain nothing else, the list is empty
    /// and ActiveNoReward is set.
    /// </summary>
    private static readonly EBubblePassIds[] Unlisted =
        [EBubblePassIds.kBubblePoint, EBubblePassIds.kFreePassToken, EBubblePassIds.kVirirLimitToken1, EBubblePassIds.kVirirLimitToken2];

    public PopupData News => news;

    /// <summary>Delays these popups until the result is disposed, so that they appear after the rewards that caused them.</summary>
    public static IDisposable Hold() => GameStageLobby.Instance.GetStageImpl<PassAnnouncer>()!.Hold();

    public override void Show()
    {
        Load();
        var view = (ProxyData_BubblePass_RankUp)ProxyRef!;
        var last = news.LastStatus;
        var current = news.CurrentStatus;
        view.ActiveRankUp.Value = last.status == current.status;
        // An unchanged status means a new rank. Otherwise the new status decides first, and the
        // old one only if the new one isn't BUBBLE_PASS_PREMIUM.
        view.Title.Value = I18N.Get(view.ActiveRankUp ? "BPASS:WORD_RANK_UP" : current.status == BUBBLE_PASS_PREMIUM ? "BPASS:MSG_GOT_PREMIUM"
            : last.status == BUBBLE_PASS_NORMAL ? "BPASS:MSG_GOT_PREMIUM_PLUS" : "BPASS:MSG_UPGRADED");
        view.LabelLastRank.Value = $"{last.grade}";
        view.LabelCurrentRank.Value = $"{current.grade}";
        view.ActivePurchase.Value = !view.ActiveRankUp;
        view.RewardsList.Value = [.. news.Rewards.Where(item => !Unlisted.Contains((EBubblePassIds)item.ItemID))
            .Select(item => MailRewardSlotScrollItemData.Create(item.ItemID, item.Count))];
        view.ActiveNoReward.Value = view.RewardsList.Value.Count == 0;
        view.ButtonConfirm.Value = Unload;
        SoundClipController.Instance.PlayFXClip("bubblepass_rankup");
        base.Show();
    }

    /// <summary>
    /// The popup is unloaded before the callback runs, because PassAnnouncer shows nothing new
    /// while this one is showing. onClose is cleared first, so a second Unload doesn't run it
    /// again.
    /// </summary>
    public override void Unload()
    {
        base.Unload();
        (var closed, onClose) = (onClose, null);
        closed.SafeInvoke();
    }

    public sealed record PopupData(PbBubblePass LastStatus, PbBubblePass CurrentStatus, List<ItemCount> Rewards)
    {
        /// <summary>
        /// Must be called on the earlier news. Ranks 3 to 4 merged with 4 to 6 give 3 to 6, and 10
        /// and 5 of the same item become 15.
        /// </summary>
        public PopupData Merge(PopupData later) => new(LastStatus, later.CurrentStatus,
            [.. Rewards.Concat(later.Rewards).GroupBy(item => item.ItemID).Select(same => new ItemCount(same.Key, same.Sum(item => item.Count)))]);
    }
}

public sealed class ProxyData_BubblePass_RankUp : ProxyData
{
    public readonly BoolField ActiveRankUp = new(), ActivePurchase = new(), ActiveNoReward = new();
    public readonly StringField Title = new(), LabelLastRank = new(), LabelCurrentRank = new();
    public readonly ItemDataListField RewardsList = new();
    public readonly ButtonField ButtonConfirm = new();
}
