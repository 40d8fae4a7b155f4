using System.Collections;
using Kiv.Client.Hud;
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Util;
using Kiv.Client.Util.Sound;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Tables.Match;
using Kiv.Tables.Texts;
using R3;

namespace Kiv.Client.Results;

/// <summary>
/// The result of a scoring mode. With two teams both stand on their stands first, and OK puts the personal report in the other team's place.
/// Where everybody plays for himself one player and his report are shown at once.
/// </summary>
public sealed class PanelImplResultScoring(FinishedMatch match, Component owner) : PartialPanelImpl(SlotFor(match.Room.Mode))
{
    private const int LadderTeam = 12, LadderIndiv = 13, LabTeam = 14, LabIndiv = 15;

    private readonly Dictionary<PlayerSlotData, ResultPlace> _places = [];
    private readonly CompositeDisposable _held = [];
    private ProxyData_Result_ScoringMode _view = null!;
    private bool _isOkayPressed;

    private bool IsTeam => SlotType == UISlotType.kScoreResult_Team;

    /// <summary>kUndefined for a mode with another kind of result.</summary>
    public static UISlotType SlotFor(GameMode mode) => GameModesTable.GetTableRow((int)mode)?.ResultUIType switch
    {
        LadderTeam or LabTeam => UISlotType.kScoreResult_Team,
        LadderIndiv or LabIndiv => UISlotType.kScoreResult_Indiv,
        _ => UISlotType.kUndefined,
    };

    /// <summary>Ends when the player wants to leave.</summary>
    public IEnumerator Present()
    {
        _view = Open<ProxyData_Result_ScoringMode>();
        var (detail, replay) = (new PopupImplResultDetail(), new ReplaySaver(match, _view.SaveReplayButton));
        _held.Add(replay);
        _held.Add(Disposable.Create(detail.CloseIfOpen));
        (_view.OkayButton.Value, _view.DetailButton.Value) = (() => _isOkayPressed = true, () => detail.Show(match, IsTeam));
        _view.Report.ShowForResult(match, IsTeam);
        if (IsTeam)
        {
            ShowTeams();
            yield return WaitForOkay();
        }
        else
        {
            ShowPlayer();
        }
        (_view.ButtonGroupActivation.Value, _view.ReportActivation.Value, _view.OpponentsActivation.Value) = (false, true, false);
        _held.Add(new RewardActing(_view.Rewards, match, owner));
        if (IsTeam)
            yield return Wait.Seconds(1);
        (_view.DetailButtonActivation.Value, _view.SaveReplayButtonActive.Value) = (match.Me != null, replay.IsOffered);
        yield return WaitForOkay();
    }

    public override void Unload()
    {
        _held.Clear();
        base.Unload();
    }

    private static string WordFor(EGameResultType outcome) => I18N.Get(outcome switch
    {
        EGameResultType.kWin => "COMMON:WORD_WIN",
        EGameResultType.kDraw => "COMMON:WORD_DRAW",
        EGameResultType.kLose => "COMMON:WORD_LOSE",
        _ => "COMMON:WORD_QUIT",
    });

    private Wait WaitForOkay()
    {
        (_isOkayPressed, _view.ButtonGroupActivation.Value) = (false, true);
        return Wait.Until(() => _isOkayPressed);
    }

    private void ShowTeams()
    {
        var sides = match.ByPlace.ToLookup(slot => slot.Team == match.Primary.Team);
        _view.OpponentsActivation.Value = sides[false].Any();
        PlayResultSound(ShowSide(_view.Sides[0], [.. sides[true]]));
        if (_view.OpponentsActivation)
            ShowSide(_view.Sides[1], [.. sides[false]]);
        _held.Add(Disposable.Create(owner.StartRoutine(ReleaseLeavers()).Stop));
    }

    /// <summary>Returns the side's outcome: the best of its players'.</summary>
    private EGameResultType ShowSide(ProxyData_Result_ScoringMode.Side side, PlayerSlotData[] slots)
    {
        EGameResultType[] bestFirst = [EGameResultType.kWin, EGameResultType.kLose, EGameResultType.kDraw];
        var outcome = bestFirst.FirstOrDefault(slots.Select(match.OutcomeOf).Contains, EGameResultType.kRetire);
        (side.ResultLabel.Value, side.ScoreLabel.Value, side.HasWon.Value) =
            (WordFor(outcome), $"{match.ScoreOfTeam(slots[0].Team)}", outcome == EGameResultType.kWin);
        side.Background.ColorValue = Pictures.TeamColor(match.ColorOf(slots[0]));
        foreach (var (slot, place) in slots.Zip(side.Places))
            (_places[slot] = place).Show(match, slot);
        return outcome;
    }

    private void ShowPlayer()
    {
        var (side, slot) = (_view.Sides[0], match.Primary);
        var result = match.ResultOf(slot);
        PlayResultSound(ShowSide(side, [slot]));
        side.ScoreLabel.Value = $"{result.mode_score + result.win_bonus_score}";
        if (match.IsTag)
            side.ResultLabel.Value = I18N.Get(match.Result.winning_team == 0 ? "RESULT:WORD_HUNTERS_WIN" : "RESULT:WORD_RUNNERS_WIN");
        if (match.IsZombie(slot))
            side.Background.ColorValue = GraphicConstant.Instance.ZombieTeamColorSet.TeamUIBgColor;
    }

    private void PlayResultSound(EGameResultType outcome)
    {
        var sounds = SoundClipController.Instance;
        if (outcome == EGameResultType.kWin)
        {
            _held.Add(sounds.PlayFXClip("resultscene_win"));
            _held.Add(sounds.PlayFXClip("resultscene_win_effect", delay: 3));
        }
        else if (outcome != EGameResultType.kRetire)
        {
            _held.Add(sounds.PlayFXClip(outcome == EGameResultType.kDraw ? "resultscene_draw" : "resultscene_lose"));
        }
    }

    /// <summary>People go when they leave the room. Computer players that pass for people go one after the other, as people would.</summary>
    private IEnumerator ReleaseLeavers()
    {
        var clock = Host.Current.Clock;
        var fakes = new Queue<PlayerSlotData>(_places.Keys.Where(static slot => slot.IsFakeUser).Shuffle());
        var nextAt = clock.UnscaledTime + 1 + 2 * Random.Shared.NextSingle();
        while (true)
        {
            foreach (var (slot, place) in _places)
                if (DataManager.Match.CustomData.RoomLeftPlayers.Value.Contains((uint)slot.SlotIndex) && slot != match.Me)
                    place.Release();
            if (clock.UnscaledTime >= nextAt && fakes.TryDequeue(out var fake))
            {
                _places[fake].Release();
                nextAt += 2 * Random.Shared.NextSingle();
            }
            yield return null;
        }
    }
}

public sealed class ProxyData_Result_ScoringMode : ProxyData
{
    /// <summary>The own side, then the other.</summary>
    [FieldCapacity(2)] public readonly Side[] Sides = Populate<Side>(2);

    public readonly ScoreReport Report = new();
    public readonly RewardBoard Rewards = new();
    public readonly ButtonField OkayButton = new(), DetailButton = new(), SaveReplayButton = new();
    public readonly BoolField ButtonGroupActivation = new(), DetailButtonActivation = new(), SaveReplayButtonActive = new(), ReportActivation = new(),
        OpponentsActivation = new();

    public sealed class Side
    {
        [FieldCapacity(4)] public readonly ResultPlace[] Places = Populate<ResultPlace>(4);
        public readonly StringField ResultLabel = new(), ScoreLabel = new();
        public readonly SpriteField Background = new();
        public readonly BoolField HasWon = new();
    }
}
