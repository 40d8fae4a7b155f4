/*
 * Fills the three popups of the weekly ranking: how points are earned, which reward each place
 * gets, and what the player won last week. The first two are opened from the ranking screen and
 * take their numbers from tables. The reward popup belongs to the lobby's queue and shows what the
 * server reported. Only the reward overview needs calls to Update after it has opened, because its
 * slider climbs to the player's position over time.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Rankings;

namespace Kiv.Client.Rankings;

/// <summary>Explains how players earn points for the weekly ranking.</summary>
public sealed class PopupImplWeeklyRankingInfo() : PopupImpl<AllowBackBtn>(UISlotType.kWeeklyRankingInfo)
{
    public void Present()
    {
        var view = Open<ProxyData_WeeklyRankingInfo>();
        view.CloseButton.Value = Unload;
        // The label's index is passed to the table as the match result, so the order of
        // ETeamScores must agree with what PointsFor expects.
        foreach (var (result, label) in view.TeamScoreLabels.Index())
            label.Value = $"+{RewardWeeklyRankingPointTable.Get()!.PointsFor(result)}";
        // Zip pairs the two label arrays, and the index starts at 0, so the eight lines stand for
        // places 1 to 8.
        foreach (var (index, (name, score)) in view.IndivRankLabel.Zip(view.IndivScoreLabel).Index())
        {
            name.Value = RankingModes.PlaceName(index + 1);
            score.Value = $"+{RewardWeeklyRankingPointTable.Get()!.PointsForPlace(index + 1)}";
        }

        // The last line is also valid for all lower places.
        view.IndivRankLabel[^1].Value += "~";
    }
}

public sealed class ProxyData_WeeklyRankingInfo : ProxyData
{
    public readonly ButtonField CloseButton = new();
    [FieldIndexer(typeof(ETeamScores))] public readonly StringField[] TeamScoreLabels = Populate<StringField, ETeamScores>();
    [FieldCapacity(8)] public readonly StringField[] IndivRankLabel = Populate<StringField>(8), IndivScoreLabel = Populate<StringField>(8);

    public enum ETeamScores { kWin, kLose, kDraw }
}

/// <summary>Shows the weekly reward for each place, and the player's own position on the pyramid.</summary>
public sealed class PopupImplWeeklyRankingRewardInfo() : PopupImpl<AllowBackBtn>(UISlotType.kWeeklyRankingRewardInfo)
{
    private const float Tolerance = 0.01f;

    private float _target;

    /// <summary>
    /// Looks up the player's row once and uses it for the slider, the text and the mark in the
    /// list. The row is null if the table has none for this rank and percentage.
    /// </summary>
    public void Show(SCMatchRanking.Entry mine)
    {
        var (view, table) = (Open<ProxyData_WeekendRankingUI>(), RewardWeeklyRankingTable.Get()!);
        var own = table.GetRow((int)mine.rank, mine.percentage);
        view.CloseButton.Value = Unload;
        view.RankingSlider.Value = 0;
        // The table stores the height in thousandths, so 750 becomes 0.75. Without a row the
        // slider stays at 0.
        _target = (own?.DisplayPyramidRankRate ?? 0) * 0.001f;
        // The kind of the player's row decides the text: a percentage that is never shown below 0,
        // the name of a place, or the bare rank. Without a row, the text says that there is no
        // ranking.
        view.MyRankText.Value = (ERankType?)own?.RankType switch
        {
            null => I18N.Get("RANKED:WORD_RANKING_NONE"),
            ERankType.kPercentileRanking => I18N.Format("MM:WORD_UNIT_PERCENT2", Math.Max(0, mine.percentage)),
            ERankType.kPointRanking => RankingModes.PlaceName(mine.rank),
            _ => $"{mine.rank}",
        };
        // Only the first row gets the rosette, with its text beside it. The rows with index 1, 3
        // and so on are striped.
        view.RankingItemList.Value =
        [
            .. table.Rows.Select((band, index) => new SeasonRankingRewardScrollItemData
            {
                Ranking = index == 0 ? 1 : 0, ShowsPlaceAndText = index == 0, IsBackgroundActivated = index % 2 == 1,
                RankText = RankingModes.RangeOf(band, "~"), IsInRank = band == own, Rewards = band.GetRewards(),
            }),
        ];
    }

    public override void Update()
    {
        // The ranking screen calls this whether or not the popup is open, so it has to return
        // early while nothing is shown.
        if (!IsShowing || ProxyRef is not ProxyData_WeekendRankingUI view)
            return;
        // Each update covers a share of the remaining distance, twice the elapsed seconds. From 0
        // to a target of 0.8, an update of 0.05 seconds covers a tenth and gives 0.08. The cap of
        // 1 keeps a long pause from overshooting the target.
        var height = float.Lerp(view.RankingSlider.Value, _target, Math.Min(1, 2 * Host.Current.Clock.Delta));
        // Such steps get ever smaller and would hardly reach the target, so the slider jumps to it
        // once it is within Tolerance.
        view.RankingSlider.Value = _target <= height + Tolerance ? _target : height;
    }
}

public sealed class ProxyData_WeekendRankingUI : ProxyData
{
    public readonly SliderField RankingSlider = new();
    public readonly StringField MyRankText = new();
    public readonly ItemDataListField RankingItemList = new();
    public readonly ButtonField CloseButton = new();
}

/// <summary>Shows the player's place in last week's ranking, and the reward.</summary>
public sealed class PopupImplWeeklyRankingReward() : QueuedPopup(UISlotType.kWeeklyRankingRewardPopup)
{
    /// <summary>
    /// Only shows the reward. HasReward is cleared by the OpenNext action that StageImplSeason
    /// sets, so the reward counts as unread until the popup is closed.
    /// </summary>
    public void Present()
    {
        var view = Open<ProxyData_WeeklyRankingRewardPopup>();
        var week = DataManager.WeeklyRanking.ServerData;
        view.OkButton.Value = Unload;
        view.RankingString.Value = I18N.Format("PROFILE:WORD_RANK", week.Rank.Value);
        // The reward's amount is used both as the count and as the change.
        view.RewardList.Value =
        [
            .. week.Rewards.Value.Select(reward =>
                MailRewardSlotScrollItemData.Create(new PbItem { item_id = reward.item_id, item_count = reward.amount, count_delta = reward.amount })),
        ];
    }
}

public sealed class ProxyData_WeeklyRankingRewardPopup : ProxyData
{
    public readonly ButtonField OkButton = new();
    public readonly StringField RankingString = new();
    public readonly ItemDataListField RewardList = new();
}
