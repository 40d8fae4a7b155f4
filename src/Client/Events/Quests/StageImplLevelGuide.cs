/*
 * Shows the levels as a scrolling row and leads the player to the first reward that can be
 * claimed. OnOpened loads the levels, fills the list and follows the main quests; each change
 * there finds the target again and redraws the visible rows. UpdateImpl compares the target with
 * the visible range and shows an arrow on the side where it lies. The rows draw themselves from
 * GuideLevel and send claims through QuestScreens.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables.Economy;

namespace Kiv.Client.Events;

/// <summary>
/// All levels in a row, each with its reward and what it unlocks. Arrows point to rewards outside the view that the player can claim.
/// </summary>
[LobbyScreen(ELobbyScreen.kLevelGuide)]
public sealed class StageImplLevelGuide() : LobbyPage<ProxyData_LevelGuide>(UISlotType.kLevelGuide)
{
    private List<GuideLevel> _levels = [];
    /// <summary>
    /// Position in _levels, not a level number, of the first claimable level; -1 if there is none.
    /// </summary>
    private int _targetIndex = -1;

    /// <summary>The name of a level's claim button.</summary>
    public static string GenerateTutorialKey(int level) => $"CompleteReward_Lv_{level}";

    public override void UpdateImpl()
    {
        if (View is not { LevelGuideScrollItemList: var list })
            return;
        // With rows 5 to 9 in view, target 3 shows the left arrow, 12 the right one and 7 neither.
        // The check for 0 is needed because -1, no target, would otherwise count as left of the
        // view. If the list gives no index, the comparison with null is false and the arrow stays
        // hidden.
        ShowArrow(View.RewardGuideLeftButtonActive, View.RewardGuideLeftControlHolder, isLeft: true,
            _targetIndex >= 0 && _targetIndex < list.GetStartDataIndexInCurrentView?.Invoke());
        ShowArrow(View.RewardGuideRightButtonActive, View.RewardGuideRightControlHolder, isLeft: false,
            _targetIndex > list.GetEndDataIndexInCurrentView?.Invoke());
    }

    /// <summary>
    /// An unknown level gives -1 from FindIndex, which becomes 0, so the list jumps to its first
    /// row.
    /// </summary>
    public void JumpToLevel(int level, bool isInstant) => View?.LevelGuideScrollItemList.JumpDataIndex(
        Math.Max(0, _levels.FindIndex(row => row.Level == level)), centerFocusing: true, 0, isInstant ? ETweenType.kImmediate
            : ETweenType.kLinear, isInstant ? 0 : 1);

    protected override void OnOpened(ProxyData_LevelGuide view, StageContext? context)
    {
        ShowTitle(I18N.Get("GROWTH:WORD_LEVELGUIDE"));
        _levels = GuideLevel.All;
        // Capped at the last level. At level 12 it is 13; at the last level it equals the player's
        // own, and the button below is hidden. The list must not be empty, or the index from the
        // end throws.
        var next = Math.Min(GuideLevel.PlayerLevel + 1, _levels[^1].Level);
        view.MoveToMyLevelButtonActive.Value = GuideLevel.PlayerLevel < next;
        view.MoveToMyLevelButton.Value = () => JumpToLevel(next, false);
        // Both arrows share this action. It reads the target at the click, so it follows changes
        // made since the screen opened.
        view.RewardGuideLeftButton.Value = view.RewardGuideRightButton.Value = () => JumpToLevel(_levels[_targetIndex].Level, false);
        view.LevelGuideScrollItemList.Value = [.. _levels.Select(row => new LevelGuideScrollItemData(row, isLast: row == _levels[^1]))];
        Follow(DataManager.Quest.CustomData.MainQuestContext, () =>
        {
            _targetIndex = _levels.FindIndex(row => row.IsClaimable);
            view.LevelGuideScrollItemList.RefreshVisibleItemViews();
        });
        // The command's level goes first unless it is -1, then the first claimable level, then the
        // next one. It has to come after Follow, whose action sets _targetIndex.
        JumpToLevel((context as LobbyRequest)?.Args is LevelGuideCommandArgs { TargetLevel: not -1 and var target } ? target
            : _targetIndex >= 0 ? _levels[_targetIndex].Level : next, true);
    }

    private static void ShowArrow(ProxyData.BoolField active, ProxyData.GameControlHolderField holder, bool isLeft, bool isDue)
    {
        // True only when the arrow changes from hidden to shown, so the animation starts once and
        // not at each update. It must be worked out before active is overwritten.
        var comes = isDue && !active;
        active.Value = isDue;
        if (!comes || holder.GetProxyData<ProxyData_GameControl_RewardGuide>() is not { } arrow)
            return;
        (arrow.ActiveLeft.Value, arrow.ActiveRight.Value) = (isLeft, !isLeft);
        arrow.RewardGuideAnimator.SendTriggerCondition(isLeft ? "ActiveLeft" : "ActiveRight");
    }
}

public sealed class ProxyData_LevelGuide : ProxyData
{
    public readonly ItemDataListField LevelGuideScrollItemList = new();
    public readonly BoolField MoveToMyLevelButtonActive = new(), RewardGuideRightButtonActive = new(), RewardGuideLeftButtonActive = new();
    public readonly ButtonField MoveToMyLevelButton = new(), RewardGuideRightButton = new(), RewardGuideLeftButton = new();
    public readonly GameControlHolderField RewardGuideRightControlHolder = new(), RewardGuideLeftControlHolder = new();
}

public sealed class LevelGuideScrollItemData(GuideLevel level, bool isLast) : JOVScrollItemData
{
    public GuideLevel Level => level;

    public bool IsLast => isLast;
}

public sealed class LevelGuideScrollItem : JOVScrollItem<LevelGuideScrollItemData>
{
    public JOVSlider Line = null!;
    public JOVText LevelText = null!;
    public JOVButton CompleteReward = null!;
    public SceneObject CompleteSprite = null!, Glow = null!, ActiveUnlockContents = null!;
    public RewardIcon Reward = null!;
    public UnlockedFeatureScrollItem[] UnlockContents = [];

    public override void Init()
    {
        // Reads Data at the click, so the claim is for the level that the item shows at that
        // moment.
        CompleteReward.Clicked += () => QuestScreens.Claim(Data.Level.Row.LevelupQuestID);
        foreach (var content in UnlockContents)
            content.Init();
    }

    protected override void Show(LevelGuideScrollItemData data)
    {
        var (row, reward) = (data.Level, data.Level.Rewards.FirstOrDefault());
        CompleteReward.Object.Name = StageImplLevelGuide.GenerateTutorialKey(row.Level);
        CompleteReward.Object.ActiveSelf = row.IsClaimable;
        LevelText.Text = $"{row.Level}";
        // Relies on the order of EQuestState: the sprite shows for a reward that is waiting as
        // well as for one already claimed.
        CompleteSprite.ActiveSelf = row.State >= EQuestState.kRewardAvailable;
        Glow.ActiveSelf = row.IsClaimable;
        (Line.Object.ActiveSelf, Line.Value) = (!data.IsLast, row.ExpProgress);
        Reward.Show(reward.ItemID, reward.Count, isReceived: row.State == EQuestState.kCompleted);
        // While there is nothing to claim, the focus begins at the next gift.
        Reward.Object.Get<Selectable>()!.IsDefault = row.Level == GuideLevel.PlayerLevel + 1 && DataManager.Quest.CustomData.AvailableMainQuestRewardCount == 0;
        var contents = ContentsUnlockTable.GetDefault().GetUnlockContentsByLevel(row.Level).ToList();
        ActiveUnlockContents.ActiveSelf = contents.Count > 0;
        foreach (var (place, icon) in UnlockContents.Index())
        {
            // The single equals sign is intended: it shows or hides the place and tests the same
            // value. With two features and three places, the third is hidden and not refreshed;
            // features beyond the last place aren't shown.
            if (icon.Object.ActiveSelf = place < contents.Count)
                icon.RefreshItemView(UnlockedFeatureScrollItemData.Of(contents[place]));
        }
    }
}
