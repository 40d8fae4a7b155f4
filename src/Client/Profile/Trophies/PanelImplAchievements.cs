/*
 * Asks the server for a player's achievements and lays the reply out as trophy counts, a scrolling
 * list and the state of the next reward level. Begin sends the request, and RefreshView opens the
 * view on the first reply and refills that same view on later ones. Claim requests the reward and
 * then runs Begin again, so the reward buttons follow the server's reward level. A nested popup
 * lists the rewards of the levels in RewardAchievementTable.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Rewards;
using Kiv.Tables.Items;

namespace Kiv.Client.Profile;

/// <summary>Shows the player's trophies and, on their own profile, the rewards for trophies.</summary>
public sealed class PanelImplAchievements() : ProfilePanelImplBase(UISlotType.kProfile_Panel_Achievements)
{
    /// <summary>
    /// Null until the first reply is handled; RefreshView uses this to tell a first load from a
    /// refresh.
    /// </summary>
    private ProxyData_Profile_Achievements? _view;

    protected override void Begin() => Server.SendRequestAchievementInfo(LoginId, Life.Guard<SCShowAchievement>(RefreshView));

    private void RefreshView(SCShowAchievement reply)
    {
        // A failed refresh leaves the values already on screen. A failed first load carries on
        // after the error, so the panel still opens, filled from whatever the reply holds.
        if (reply.result != ErrorCode.EC_OK)
        {
            ShowError(reply.result);
            if (_view != null)
                return;
        }
        var view = _view ??= Open<ProxyData_Profile_Achievements>();
        view.BronzeCount.Value = $"{reply.bronze_count}";
        view.SilverCount.Value = $"{reply.silver_count}";
        view.GoldCount.Value = $"{reply.gold_count}";
        // Entries without a table row are dropped first, because AchievementListItemData takes its
        // Row as never null.
        view.AchievementsList.SetValueExtension(
        [
            .. reply.achievement.Where(entry => AchievementTable.GetTableRow(entry.achievement_id) != null).Select(entry =>
                new AchievementListItemData(entry, Life)),
        ], new(KeepPosition: true));
        (view.ActiveRewardGroup.Value, view.EnabledButton.Value) = (IsMyProfile, Claim);
        view.InfoButton.Value = () => Life.Own(new AchievementRewardInfoPopup()).Open();
        // The reply gives the level already reached, so the one to work towards is one higher. No
        // row for it means that the last level is done, and next stays null for the code below.
        var next = RewardAchievementTable.GetTableRow(reply.reward_level + 1);
        // With 4 won and 10 needed, the slider stands at 0.4 and the text is "4/10". With 12 won,
        // the slider stops at 1 but the text is "12/10". The cast to float keeps the division from
        // rounding down to 0.
        var won = next?.GetTrophies(reply.total_count) ?? 0;
        (view.TrophySlider.Value, view.CurrentTrophyCount.Value) =
            next == null ? (1, "") : (Math.Min(1, (float)won / next.NeedTrophy), $"{won}/{next.NeedTrophy}");
        // Just one of the three button states is active: claimable, not yet claimable, or complete
        // when next is null. This also sets Enable again after Claim has turned it off.
        view.ActiveEnableButton.Value = view.EnabledButton.Enable = next?.IsClaimable(reply.total_count) == true;
        view.ActiveDisabledButton.Value = next != null && !view.ActiveEnableButton;
        view.ActiveCompleteButton.Value = next == null;
        view.ActiveRewardTooltip.Value = false;
        // Both buttons open the tooltip while held, so the rewards can be seen before they can be
        // claimed. Without a next level the list is empty and the tooltip stays hidden.
        view.EnabledButton.OnPointerHold = view.DisabledButton.OnPointerHold = () => ShowRewards(view, next?.GetRewards() ?? []);
        view.EnabledButton.OnPointerRelease = view.DisabledButton.OnPointerRelease = () => view.ActiveRewardTooltip.Value = false;
        // The flag concerns the player's own rewards, so a reply for another profile must not
        // touch it. It is only cleared here, never set.
        if (IsMyProfile && next == null)
            DataManager.Profiles.CustomData.AnyAvailableAchievementRewardForMe.Value = false;
    }

    /// <summary>
    /// Fills the tooltip's slots in order and hides those left over. Rewards beyond the number of
    /// slots aren't shown.
    /// </summary>
    private static void ShowRewards(ProxyData_Profile_Achievements view, IReadOnlyList<ItemCount> rewards)
    {
        view.ActiveRewardTooltip.Value = rewards.Count > 0;
        foreach (var (index, slot) in view.RewardTooltips.Index())
        {
            slot.ActiveSlot.Value = index < rewards.Count;
            if (!slot.ActiveSlot)
                continue;
            slot.RewardItemName.Value = I18N.Get(ItemTable.GetTableRow(rewards[index].ItemID)?.Name ?? "");
            slot.RewardItem.ClearedIcon().SetItem(rewards[index].ItemID, rewards[index].Count);
        }
    }

    private void Claim()
    {
        // Turned off before sending, so that a second press can't claim again while the request is
        // under way. RefreshView decides when it comes back on.
        _view!.EnabledButton.Enable = false;
        Server.SendCSSCGetAchievementReward(Life.Guard<SCGetAchievementReward>(static reply =>
            new PopupImplCommonReward(reply.rewards, title: I18N.Get("MAILBOX:WORD_RECEIVE_SUCCESS")).Show()), ShowError);
        // Sent straight after the claim, without waiting for its reply; the reward popup opens
        // separately when that arrives.
        Begin();
    }

    private sealed class AchievementRewardInfoPopup() : OwningPopup(UISlotType.kProfile_Popup_TrophyRewardInfo)
    {
        public void Open()
        {
            var view = Open<ProxyData_Profile_AchievementRewardInfoPopup>();
            view.OkButton.Value = Unload;
            view.AchievementRewardList.Value = [.. RewardAchievementTable.Get()!.Rows.Select(row => new AchievementRewardListItemData(row))];
        }
    }
}

public sealed class ProxyData_Profile_Achievements : ProxyData
{
    public readonly ItemDataListField AchievementsList = new();
    public readonly BoolField ActiveRewardGroup = new(), ActiveEnableButton = new(), ActiveDisabledButton = new(), ActiveCompleteButton = new(),
        ActiveRewardTooltip = new();
    public readonly StringField CurrentTrophyCount = new(), BronzeCount = new(), SilverCount = new(), GoldCount = new();
    public readonly ButtonField InfoButton = new(), EnabledButton = new(), DisabledButton = new();
    public readonly SliderField TrophySlider = new();
    /// <summary>
    /// The attribute and Populate state the same count, so change them together. ShowRewards
    /// follows the length of the array.
    /// </summary>
    [FieldCapacity(3)] public readonly RewardTooltip[] RewardTooltips = Populate<RewardTooltip>(3);

    /// <summary>A reward in the tooltip of the next level.</summary>
    public sealed class RewardTooltip
    {
        public readonly BoolField ActiveSlot = new();
        public readonly StringField RewardItemName = new();
        public readonly GameControlHolderField RewardItem = new();
    }
}

public sealed class ProxyData_Profile_AchievementRewardInfoPopup : ProxyData
{
    public readonly ButtonField OkButton = new();
    public readonly ItemDataListField AchievementRewardList = new();
}

public sealed class AchievementRewardListItemData(RewardAchievementTable.RewardAchievementData level) : JOVScrollItemData
{
    public RewardAchievementTable.RewardAchievementData Level => level;
}

public sealed class AchievementRewardListItem : JOVScrollItem<AchievementRewardListItemData>
{
    public JOVText Grade = null!, RequiredTrophyCount = null!;
    public RewardIcon[] Rewards = [];

    protected override void Show(AchievementRewardListItemData data)
    {
        Grade.Text = $"{data.Level.AchievementLevel}";
        RequiredTrophyCount.Text = $"{data.Level.NeedTrophy}";
        RewardIcon.ShowAll(Rewards, data.Level.GetRewards());
    }
}
