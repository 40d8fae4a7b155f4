/*
 * Draws the quest tab of the pass and keeps it current. OnShown subscribes UpdateUI to the daily
 * quests and to the pass record, so a change in either one redraws the list, the season points and
 * the boxes. EachSecond renews the two countdown texts and calls UpdateUI only when the premium
 * state has changed. A claim of a quest goes to the callback from the constructor, while a season
 * box is requested here by its index.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Quests;

namespace Kiv.Client.Events;

/// <summary>The tab with the day's quests, premium quests first, and the five boxes of the season.</summary>
public sealed class PanelImplBubblePassQuest(Action<int> claim) : TabPanel(UISlotType.kBubblePass_Panel_Quest)
{
    private ProxyData_BubblePass_Quest View => (ProxyData_BubblePass_Quest)ProxyRef!;

    /// <summary>
    /// The premium state at the last redraw. UpdateUI sets it first, so one change causes one
    /// redraw and not one each second.
    /// </summary>
    private bool _hadPremium;

    protected override void OnShown()
    {
        Disposables.Add(DataManager.Quest.CustomData.DailyQuestContext.Listen(UpdateUI));
        Disposables.Add(DataManager.BubblePass.ServerData.BubblePassInfo.Listen(UpdateUI));
        UpdateUI();
    }

    protected override void EachSecond()
    {
        var left = StageImplBubblePass.LeftTimeText;
        View.LabelQuestRefreshTime.Value = DateTimeUtility.DailyResetLeftTime();
        View.LabelSeasonLeftTimeDesc.Value = left == "" ? "" : I18N.Format("BPASS:WORD_REMAINING_LINE_BREAK", left);
        // The season may end while the list is open. The premium quests then lose their buttons.
        if (_hadPremium != DataManager.BubblePass.HasPremium)
            UpdateUI();
    }

    private static void RequestQuestPointReward(int index) =>
        Server.SendCSSCGetQuestPointReward(new CSGetQuestPointReward { reward_index = index },
            static reply => new PopupImplCommonReward(reply.rewards).Show());

    private void UpdateUI()
    {
        _hadPremium = DataManager.BubblePass.HasPremium;
        var daily = DataManager.Quest.CustomData.DailyQuestContext.Value;
        foreach (var quest in daily.DailyQuests.Where(quest => quest.rewarded))
            DataManager.Quest.RemoveNewTag(quest.quest_id, daily.Info.next_refresh_ts);
        var rows = QuestScrollItemData.Dailies(claim, ExplainPremiumQuests).ToList();
        // Reverse affects the premium rows only: N1, P1, N2, P2 become P2, P1, N1, N2.
        View.QuestScrollData.Redraw(rows.Where(static row => row.IsPremium).Reverse().Concat(rows.Where(static row => !row.IsPremium)));
        View.LabelCurrentSeasonNumber.Value = $"{daily.Info.season_point}";
        View.SilderSeasonPoint.Value = daily.GetSeasonQuestPointProgressRatio();
        // Zip stops at the shorter list, so at most five boxes are drawn. The same index, counted
        // from 0, selects the box in the check, the request and the icons.
        foreach (var (index, (box, slot)) in daily.SeasonPointRewards.Zip(View.SeasonRewardSets).Index())
        {
            var reward = RewardQuestBoxTable.GetTableRow(box.reward_id)?.GetRewards().FirstOrDefault() ?? default;
            slot.ActiveEnableButton.Value = !box.rewarded && daily.CheckSeasonActivePointQuestCompleted(index);
            slot.LabelSeasonRewardPoint.Value = $"{box.required_point}";
            slot.ButtonGetReward.Value = () => RequestQuestPointReward(index);
            View.SeasonRewards[index].Show(reward.ItemID, reward.Count, isReceived: box.rewarded);
        }
    }
}

public sealed class ProxyData_BubblePass_Quest : ProxyData
{
    public readonly ItemDataListField QuestScrollData = new();
    public readonly StringField LabelQuestRefreshTime = new(), LabelSeasonLeftTimeDesc = new(), LabelCurrentSeasonNumber = new();
    public readonly SliderField SilderSeasonPoint = new();
    [FieldCapacity(5)] public readonly SeasonRewardSet[] SeasonRewardSets = Populate<SeasonRewardSet>(5);
    /// <summary>
    /// UpdateUI indexes this array by box, so it needs an icon for each box drawn. With the empty
    /// default, the first access would throw.
    /// </summary>
    public RewardIcon[] SeasonRewards = [];

    public sealed class SeasonRewardSet
    {
        public readonly BoolField ActiveEnableButton = new();
        public readonly StringField LabelSeasonRewardPoint = new();
        public readonly ButtonField ButtonGetReward = new();
    }
}
