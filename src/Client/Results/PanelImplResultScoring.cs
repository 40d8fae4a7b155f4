using System.Collections;
using Kiv.Client.Match;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Results;

/// <summary>
/// The result of a scoring mode. With two teams, both are shown first; after OK, the player's own report and the rewards replace the other
/// team. In modes for single players or pairs, the panel shows them and the player's report at once.
/// </summary>
public sealed class PanelImplResultScoring(FinishedMatch match, Component owner, bool isTeam)
    : PanelImplResult(isTeam ? UISlotType.kScoreResult_Team : UISlotType.kScoreResult_Indiv, match, owner)
{
    private ProxyData_Result_ScoringMode _view = null!;

    public override IEnumerator Present()
    {
        _view = OpenView<ProxyData_Result_ScoringMode>();
        var detail = new PopupImplResultDetail();
        Held.Add(Disposable.Create(detail.CloseIfOpen));
        _view.DetailButton.Value = () => detail.Show(Match, Social, isTeam);
        _view.Report.ShowForResult(Match, isTeam);
        if (isTeam)
        {
            ShowTeams();
            if (!Match.IsRevisited)
                yield return WaitForOkay();
            _view.ButtonGroupActivation.Value = false;
        }
        else
        {
            ShowPlayer();
        }
        _view.ReportActivation.Value = true;
        _view.OpponentsActivation.Value = false;
        DisabledChatBubble = true;
        foreach (var place in Places.Values)
            place.Hush();
        StartRewardRoutine();
        if (isTeam)
            yield return Wait.Seconds(1);
        _view.DetailButtonActivation.Value = Match is { Me: not null, IsRehearsal: false };
        OfferReplay();
        yield return WaitForOkay();
    }

    private void ShowTeams()
    {
        var sides = Match.ByPlace.ToLookup(slot => slot.Team == Match.Primary.Team);
        _view.OpponentsActivation.Value = sides[false].Any();
        _view.CountsLives.Value = Match.CountsLives;
        Announce(ShowSide(_view.Sides[0], [.. sides[true]]));
        if (_view.OpponentsActivation)
            ShowSide(_view.Sides[1], [.. sides[false]]);
        OfferRequestsForMate();
        Start(RoutineAIQuit());
    }

    private EGameResultType ShowSide(ProxyData_Result_ScoringMode.Side side, PlayerSlotData[] slots)
    {
        // If the player left early, show that instead of the team's result.
        var judged = Match.Me is { } me && slots.Contains(me) && Match.OutcomeOf(me) == EGameResultType.kRetire ? [me] : slots;
        var outcome = Match.OutcomeOf(judged);
        side.ResultLabel.Value = outcome == EGameResultType.kUndecided ? I18N.Get(Match.UndecidedKey) : WordFor(outcome);
        side.ScoreLabel.Value = $"{Match.ScoreOfTeam(slots[0].Team)}";
        side.HasWon.Value = outcome == EGameResultType.kWin;
        var color = Match.ColorOf(slots[0]);
        side.Background.ColorValue = Pictures.TeamColor(color);
        side.ScoreLabel.ColorValue = Pictures.TotalColor(color);
        side.TeamName.Value = GraphicConstant.Instance.GetTeamName(color);
        (side.TeamName.ColorValue, side.TeamName.OutlineColorValue) = Pictures.NameColors(ENicknameColorType.kTeamColor, color);
        if (isTeam && side == _view.Sides[0] && outcome is EGameResultType.kWin or EGameResultType.kLose && Match.IsTieBroken)
            side.Note.Value = ModeGoal.GetTieBreak(Match.CountsLives);
        foreach (var (slot, place) in slots.Where(slot => !isTeam || !Match.HasLeft(slot)).Zip(side.Places))
            Seat(slot, place, Match.OutcomeOf(slot) == EGameResultType.kRetire ? EGameResultType.kLose : null);
        return outcome;
    }

    private void ShowPlayer()
    {
        var (side, slot) = (_view.Sides[0], Match.Primary);
        var result = Match.ResultOf(slot);
        Announce(ShowSide(side, [slot]));
        side.ScoreLabel.Value = $"{result.mode_score + result.win_bonus_score}";
        // In tag, the headline names the winners, and the note says whether this player has won. The field is missing if the player left early.
        if (Match.IsTag && Match.Result.ShouldSerializewinning_team())
        {
            (side.Note.Value, side.ResultLabel.Value) =
                (side.ResultLabel.Value, I18N.Get(Match.Result.winning_team == 0 ? "ZOMBIE:WORD_ZOMBIE_WIN" : "ZOMBIE:WORD_HUMAN_WIN"));
        }
        if (Match.IsZombie(slot))
            side.Background.ColorValue = GraphicConstant.Instance.ZombieTeamColorSet.TeamUIBgColor;
        if (Match.Mode.TeamCount == 0)
            return;
        foreach (var (mate, place) in Match.TeamOf(slot).Zip(side.Places).Skip(1))
            Seat(mate, place, Match.OutcomeOf(mate) == EGameResultType.kRetire ? EGameResultType.kLose : null);
        OfferRequestsForMate();
    }

    /// <summary>
    /// Computer players who look like real ones leave one at a time, as real players would. If the user has left before the end, the others
    /// still play and so can't leave the result.
    /// </summary>
    private IEnumerator RoutineAIQuit()
    {
        if (Match.Cast.Slots.Exists(slot => Match.OutcomeOf(slot) == EGameResultType.kUndecided))
            yield break;
        yield return Wait.Seconds(1);
        foreach (var fake in Places.Keys.Where(static slot => slot.IsFakeUser || (!slot.IsExplicitAI && ComputerAccount.Is(slot.OpenId))).Shuffle().ToList())
        {
            yield return Wait.Seconds(2 * GlobalRandom.Source.NextSingle());
            Release(fake);
        }
    }
}

public sealed class ProxyData_Result_ScoringMode : ProxyData_BaseResult
{
    /// <summary>The player's own team, then the other team.</summary>
    [FieldCapacity(2)] public readonly Side[] Sides = Populate<Side>(2);

    public readonly ScoreReport Report = new();
    public readonly BoolField ReportActivation = new(), OpponentsActivation = new(), CountsLives = new();

    public sealed class Side
    {
        [FieldCapacity(4)] public readonly ResultPlace[] Places = Populate<ResultPlace>(4);
        public readonly StringField ResultLabel = new(), ScoreLabel = new(), TeamName = new();

        /// <summary>What has decided between equal scores; in tag, whether the player has won.</summary>
        public readonly StringField Note = new();

        public readonly SpriteField Background = new();
        public readonly BoolField HasWon = new();
    }
}
