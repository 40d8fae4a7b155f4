using System.Collections;
using Kiv.Client.Match;
using Kiv.Tables.Match;

namespace Kiv.Client.Results;

/// <summary>
/// The result of a survival match. It shows the player, their partner if there was one, and the place that they have reached.
/// </summary>
public sealed class PanelImplResultSurvival(FinishedMatch match, Component owner) : PanelImplResult(UISlotType.kScoreResult_Survival_Main, match, owner)
{
    public override IEnumerator Present()
    {
        var view = OpenView<ProxyData_SurvivalResult>();
        view.ModeTitle.Value = I18N.Get(Match.Mode.DisplayMatchName);
        DisabledChatBubble = true;
        var shown = Match is { Me: null, IsCustom: true }
            ? Match.Cast.Slots.MinBy(slot => (uint)(Match.ResultOf(slot).survival_ranking - 1))! : Match.Primary;
        var outcome = Match.OutcomeOf(shown);
        var team = Match.Room.Mode.HasFreeTeams() ? [shown] : Match.TeamOf(shown);
        foreach (var (slot, place) in team.Zip(view.CharacterSlotSets))
            Seat(slot, place);
        view.Title.Value = Match.Me != null ? WordFor(outcome)
            : I18N.Get(outcome == EGameResultType.kWin ? "RESULT:WORD_WINNER" : "RESULT:WORD_WATCHED");
        view.TeamLabel.ColorValue = Pictures.TeamColor(Match.ColorOf(shown));
        view.Report.ShowForSurvival(Match, shown);
        view.ActiveLoseEffect.Value = Match.Me != null && outcome == EGameResultType.kLose;
        Announce(outcome);
        StartRewardRoutine();
        if (!Match.IsCustom)
            OfferRequestsForMate();
        OfferReplay();
        yield return WaitForOkay();
    }
}

/// <summary>The view of a result with one or two characters on a card.</summary>
public abstract class ProxyData_PairResult : ProxyData_BaseResult
{
    [FieldCapacity(2)] public readonly ResultPlace[] CharacterSlotSets = Populate<ResultPlace>(2);
    public readonly StringField Title = new(), ModeTitle = new();
    public readonly SpriteField TeamLabel = new();

    /// <summary>Rain behind the characters, for a defeat.</summary>
    public readonly BoolField ActiveLoseEffect = new();
}

public sealed class ProxyData_SurvivalResult : ProxyData_PairResult
{
    public readonly ScoreReport Report = new();
}
