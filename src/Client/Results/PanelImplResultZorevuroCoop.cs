/*
 * Shows the result of the mode for two, judged mainly by the score against the record. Present
 * fills the view, ShowRecord draws the best score and the reward steps, and ShowZorevuroRewards
 * can hold the routine behind a bonus popup. The OK button's group is switched on only after that
 * popup has closed, because WaitForOkay comes last.
 */
using System.Collections;
using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Economy.Rewards;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Results;

/// <summary>
/// The result of the match in which two players hold out together. It shows how long they survived, the day's best time and the bonuses.
/// </summary>
public sealed class PanelImplResultZorevuroCoop(FinishedMatch match, Component owner) : PanelImplResult(UISlotType.kScoreResult_ZorevuroCoop_Main, match, owner)
{
    public override IEnumerator Present()
    {
        var view = OpenView<ProxyData_ZorevuroCoopResult>();
        view.ModeTitle.Value = I18N.Get(Match.Mode.DisplayMatchName);
        var (result, outcome) = (Match.ResultOf(Match.Primary), Match.OutcomeOf(Match.Primary));
        var hasQuit = outcome == EGameResultType.kRetire;
        // The score of a player who has left doesn't count.
        var isBest = !hasQuit && result.mode_score >= result.highest_record;
        // The pose follows the record, not the outcome. With a record of 90, a score of 90 gives
        // the winning pose and 80 the one for a draw; a player who quit gets the losing pose
        // whatever the score.
        foreach (var (slot, place) in Match.TeamOf(Match.Primary).Zip(view.CharacterSlotSets))
            Seat(slot, place, hasQuit ? EGameResultType.kLose : isBest ? EGameResultType.kWin : EGameResultType.kDraw);
        // A match that was neither quit nor won leaves the title blank.
        view.Title.Value = Match.Me == null ? I18N.Get("RESULT:WORD_WATCHED")
            : hasQuit ? WordFor(outcome) : outcome == EGameResultType.kWin ? I18N.Get("RESULT:WORD_ACCOMPLISHED") : "";
        view.TeamLabel.ColorValue = Pictures.TeamColor(Match.ColorOf(Match.Primary));
        view.SurviveTimeLabel.Value = $"{result.mode_score}";
        view.BestScoredLabelActivation.Value = isBest;
        ShowRecord(view, result.highest_record);
        Announce(outcome);
        // Announce sets the same field from the outcome, so this has to come after it for the
        // effect to mark a best score.
        view.ActiveWinEffect.Value = isBest;
        StartRewardRoutine();
        OfferRequestsForMate();
        OfferReplay();
        // Only the first entry is checked: an empty list or a first amount of 0 skips the popup.
        // Watchers and revisited results skip it too.
        if (Match is { Me: not null, IsRevisited: false } && result.record_reward is [{ money_value: > 0 }, ..])
            yield return ShowZorevuroRewards(result);
        yield return WaitForOkay();
    }

    private static void ShowRecord(ProxyData_ZorevuroCoopResult view, int best)
    {
        var table = RewardZorevuroCoopTable.Get()!;
        view.BestScoreGraphGauge.Value = table.GetProgress(best);
        view.BestRecordTodayLabel.Value = I18N.Format("SPOUT:WORD_BEST_RECORD_TODAY", best);
        view.BestRecordResetGuideLabel.Value = I18N.Format("SPOUT:MSG_BEST_RECORD_RESET_TIME", DateTimeUtility.GetDailyResetTime());
        foreach (var ((score, step), set) in table.GetRecordSteps().Zip(view.Steps))
        {
            set.Activation.Value = true;
            // The table's score is one below the goal: a score of 29 is labelled 30, and a best of
            // 30 passes it because 29 < 30. The slider uses the same 30.
            set.IsPassed.Value = score < best;
            set.Slider.Value = table.GetProgress(score + 1);
            (set.Label.Value, set.GridLabel.Value) = ($"{step.RecordVirirReward}", $"{score + 1}");
        }
    }

    private IEnumerator ShowZorevuroRewards(MatchResult result)
    {
        // The popup takes items, so each sum of money becomes an item whose count is the amount.
        var bonuses = result.record_reward.Select(bonus =>
            new PbAddedItem { item = new() { item_id = ((EMoneyType)bonus.money_type).ToItemID(), count_delta = bonus.money_value } });
        var popup = new PopupImplCommonReward(bonuses, title: I18N.Get("SPOUT:WORD_BEST_RECORD_BONUS"), canPlaySound: false);
        // Registered before the popup is shown, so unloading the panel also closes it.
        Held.Add(Disposable.Create(popup.CloseIfOpen));
        popup.Show();
        yield return Wait.Until(() => !popup.IsShowing);
    }
}

public sealed class ProxyData_ZorevuroCoopResult : ProxyData_PairResult
{
    /// <summary>
    /// Steps of the table beyond the tenth are not shown, as Zip ends with this array.
    /// </summary>
    [FieldCapacity(10)] public readonly RewardDescSet[] Steps = Populate<RewardDescSet>(10);
    public readonly StringField SurviveTimeLabel = new(), BestRecordTodayLabel = new(), BestRecordResetGuideLabel = new();
    public readonly BoolField BestScoredLabelActivation = new();
    public readonly SliderField BestScoreGraphGauge = new();

    public sealed class RewardDescSet
    {
        public readonly BoolField Activation = new(), IsPassed = new();
        public readonly SliderField Slider = new();
        public readonly StringField Label = new(), GridLabel = new();
    }
}
