using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Items;

namespace Kiv.Client.Events;

public enum EQuestState { kLocked, kInProgress, kRewardAvailable, kCompleted }

/// <summary>A quest in the lists of the growth guide, the pass, the event center and the popup for new players.</summary>
public sealed class QuestScrollItemData(QuestsTable.QuestsData quest, int count, EQuestState state) : JOVScrollItemData
{
    public QuestsTable.QuestsData Quest => quest;

    public override object? Subject => quest.ID;

    public string CountText { get; init; } = $"{count} / {quest.Count}";

    public float Progress => (float)count / Math.Max(1, quest.Count);

    public EQuestState State => state;

    public IEnumerable<ItemCount> Rewards { get; init; } = quest.GetRewards();

    public bool IsPremium { get; init; }

    /// <summary>The text that a locked quest shows in place of its buttons.</summary>
    public string LockText { get; init; } = "";

    /// <summary>True for an event's quest. Its numbers stay after the reward, and no text replaces a missing shortcut.</summary>
    public bool IsOfEvent { get; init; }

    public Action? GoTo { get; init; } = QuestScreens.Shortcut(quest);

    public required Action ReceiveReward { get; init; }

    /// <summary>True if the quest's button offers the premium pass instead of the reward.</summary>
    public bool NeedsPass => IsPremium && !DataManager.BubblePass.HasPremium;

    /// <summary>Whether the player can claim the reward now.</summary>
    public bool IsDue => State == EQuestState.kRewardAvailable && !NeedsPass;

    public static EQuestState StateOf(bool isCompleted, bool isRewarded) =>
        isRewarded ? EQuestState.kCompleted : isCompleted ? EQuestState.kRewardAvailable : EQuestState.kInProgress;

    /// <summary>Today's quests, in the order of the data.</summary>
    public static IEnumerable<QuestScrollItemData> Dailies(Action<int> claim, Action offerPass) =>
        from entry in DataManager.Quest.CustomData.DailyQuestContext.Value.DailyQuests
        let row = QuestsTable.GetTableRow(entry.quest_id)
        where row != null
        select new QuestScrollItemData(row, entry.counter, StateOf(entry.completed, entry.rewarded))
        {
            // The server pays no points of the pass before the pass opens.
            Rewards = row.GetRewards().Where(static reward => reward.ItemID != (int)EBubblePassIds.kBubblePoint || EUnlockIdForContents.kBubblePass.IsUnlock()),
            IsPremium = entry.is_premium_quest,
            ReceiveReward = entry.is_premium_quest && !DataManager.BubblePass.HasPremium ? offerPass : () => claim(row.ID),
        };
}

public sealed class QuestScrollItem : JOVScrollItem<QuestScrollItemData>
{
    public JOVText TextQuestTitle = null!, TextQuestPer = null!, TextLocked = null!;
    public JOVSlider SliderProgress = null!;
    public JOVButton BtnShortCut = null!, BtnReceiveReward = null!, BtnPurchasePass = null!;
    public SceneObject Ongoing = null!, Complete = null!;
    public SceneObject? PremiumTitle, WithPass;
    public RewardIcons? Rewards, PremiumRewards;

    public override void Init()
    {
        BtnShortCut.Clicked += () => Data.GoTo.SafeInvoke();
        BtnReceiveReward.Clicked += () => Data.ReceiveReward.SafeInvoke();
        BtnPurchasePass.Clicked += () => Data.ReceiveReward.SafeInvoke();
    }

    protected override void Show(QuestScrollItemData data)
    {
        var isDone = data.State == EQuestState.kCompleted;
        var isRunning = data.State == EQuestState.kInProgress;
        TextQuestTitle.Text = data.Quest.GetDescription();
        TextQuestPer.Text = isDone && !data.IsOfEvent ? "" : data.CountText;
        SliderProgress.Value = data.Progress;
        BtnShortCut.Object.ActiveSelf = isRunning && data.GoTo != null;
        Ongoing.ActiveSelf = isRunning && data.GoTo == null && !data.IsOfEvent;
        Complete.ActiveSelf = isDone;
        BtnPurchasePass.Object.ActiveSelf = data is { State: EQuestState.kRewardAvailable, NeedsPass: true };
        BtnReceiveReward.Object.ActiveSelf = data.IsDue;
        TextLocked.Text = data.State == EQuestState.kLocked ? data.LockText : "";
        PremiumTitle?.ActiveSelf = data.IsPremium;
        // Only where the pass adds rewards of its own do ticks show which ones the player has.
        Rewards?.Show(data.Rewards, isReceived: isDone && PremiumRewards != null);
        WithPass?.ActiveSelf = EUnlockIdForContents.kBubblePass.IsUnlock() && data.Quest.GetPremiumRewards().Any();
        PremiumRewards?.Show(data.Quest.GetPremiumRewards(), !DataManager.BubblePass.HasPremium, isDone && DataManager.BubblePass.HasPremium);
    }
}
