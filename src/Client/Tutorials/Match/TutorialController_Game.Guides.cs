using System.Collections;
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Tables.Paths;
using R3;
using static Kiv.Client.Ui.ProxyData.JOVRectTransformField;

namespace Kiv.Client.Tutorials;

// What is shown over the match. Marks last until their result is disposed.
public sealed partial class TutorialController_Game
{
    private const float TickSeconds = 0.7f, ClearSeconds = 2, BannerSeconds = 2.2f;

    private static readonly Vector2 ObjectiveAtTop = new(130, -72), ObjectiveBelowScores = new(0, -136);

    private BoardMarks _marks = null!;
    private GameSpeechBubbleController? _speech;
    private int _lastObjective;
    private float _tickLeft;
    private bool _isPlayerLow;

    /// <summary>Null until <see cref="SetGameTypeForUI"/>.</summary>
    public ScoreBoardUISystem? ScoreBoard { get; private set; }

    /// <summary>Above the board, where it hides nobody, unless a scoreboard is there. For boards that fit on the screen.</summary>
    public bool ShowsObjectiveAtTop { get; set; }

    /// <summary>Whether a speech would hide less of the match at the top of the screen than at the bottom, and no task.</summary>
    public bool HasRoomForSpeechAtTop
    {
        get
        {
            if (ShowsObjectiveAtTop && _tutorialUI.ObjectiveActive)
                return false;
            var half = SpriteView.Host.Screen.CanvasSize.Y / 2;
            // The user's own player counts twice, and so is the one to be seen when either place hides somebody.
            var places = SpriteView.Players.All.Where(static player => player.IsVisible).Select(static player => player.Motion.Position)
                .Concat(GameLogic.GetAllBubbles().Select(static bubble => bubble.Coordinate.Center))
                .Concat(GameLogic.GetTileObjects<ItemObject>().Select(static item => item.Coordinate.Center)).Append(GameLogic.MyPlayer!.Position)
                .Select(SpriteView.ToCanvas).ToList();
            return places.Count(place => Math.Abs(place.X - SpeechWindow.ShiftAtTop) < SpeechWindow.HalfWidth && half - place.Y < SpeechWindow.ReachFromTop)
                < places.Count(place => Math.Abs(place.X) < SpeechWindow.HalfWidth && half + place.Y < SpeechWindow.ReachFromBottom
                    || Math.Abs(place.X - SpeechWindow.SpeakerX) < SpeechWindow.SpeakerHalfWidth && half + place.Y < SpeechWindow.SpeakerReach);
        }
    }

    public int MyScore => ScoreBoard?.LeftScore ?? 0;
    public int OppScore => ScoreBoard?.RightScore ?? 0;

    /// <summary>On a button of the pad, with its key.</summary>
    public IDisposable ShowGuidePoint(GamepadComponentType part) => ui.ShowGuidePoint(part switch
    {
        GamepadComponentType.kSuperSkill => "PAD_SKILL1",
        GamepadComponentType.kSkill1 => "PAD_SKILL2",
        GamepadComponentType.kSkill2 => "PAD_SKILL3",
        _ => "PAD_BUBBLE",
    }, TutorialKeys.NameOf(part));

    public IDisposable ShowSmallGuidePoint(StCellCoord cell) => ui.ShowGuidePoint(() => Rect.Around(SpriteView.ToCanvas(cell.Center), Vector2.Zero));

    public IDisposable SummonArrow(StCellCoord cell, bool isTargetCharacter = false) => Disposable.Combine(
        _marks.AddArrow(() => cell.Center + new Vector2(0, isTargetCharacter ? 1.1f : 0.1f)), isTargetCharacter ? Disposable.Empty : _marks.AddSpot(cell));

    /// <summary>Over the player who stands there, and over all that hides the board.</summary>
    public IDisposable SummonArrowOnUI(StCellCoord cell) =>
        ui.ShowGuideArrow(() => Rect.Around(SpriteView.ToCanvas(cell.Center + Vector2.UnitY), Vector2.Zero));

    /// <param name="isShown">Asked each frame.</param>
    public IDisposable ShowArrowToCharacter(Player player, Func<bool>? isShown = null) =>
        _marks.AddArrow(() => isShown?.Invoke() != false && GetPlayerView(player) is { IsDead: false } view ? view.Head : null);

    /// <inheritdoc cref="BoardMarks.AddPath"/>
    public IDisposable SummonFollowingArrowPath(params StCellCoord[] corners) => _marks.AddPath(corners);

    public IDisposable ShowSpeechBubbleInGame(Player speaker, string message)
    {
        if (_speech == null)
            _disposables.Add(_speech = new GameSpeechBubbleController(SpriteView.Camera.Camera));
        var isBelow = HidesSomething(speaker);
        return _speech.ShowTracingText(() => isBelow ? speaker.Position + PlayerView.Feet : GetPlayerView(speaker).Head, message, isBelow: isBelow);
    }

    /// <summary>Over the speaker's head the words would cover bubbles or others.</summary>
    private bool HidesSomething(Player speaker)
    {
        return GameLogic.GetAllBubbles().Exists(bubble => IsHidden(bubble.Coordinate.Center))
            || Players.Exists(other => other != speaker && IsHidden(other.Position));

        bool IsHidden(Vector2 place) => place - speaker.Position is { Y: > 0.5f and < 2.2f, X: > -2.2f and < 2.2f };
    }

    /// <param name="commanderName">Whose face gives the task: Pemmo or Vop.</param>
    public IDisposable ShowObjective(string commanderName, string text)
    {
        _tutorialUI.ObjectiveCommanderImage.Value = JOVResources.Load<Sprite>(ResourcePathUIsTable.GetPath($"tutorialCommander_{commanderName}") ?? "");
        _tutorialUI.ObjectiveActive.Value = true;
        _tutorialUI.ObjectiveDone.Value = false;
        _tutorialUI.EncouragementActive.Value = false;
        _tickLeft = 0;
        SetObjective(text);
        var number = ++_lastObjective;
        return Undo(() =>
        {
            if (number == _lastObjective)
                HideObjective();
        });
    }

    /// <summary>Changes the words of the objective that is shown, as for a count.</summary>
    public void SetObjective(string text) => _tutorialUI.Objective.Value = text;

    /// <summary>Below the objective, for as long as that is shown.</summary>
    public void Encourage(string text) => (_tutorialUI.Encouragement.Value, _tutorialUI.EncouragementActive.Value) = (text, true);

    /// <summary>The objective is met. Its check mark is seen for a moment after it would have gone, unless another takes its place.</summary>
    public void TickOffObjective()
    {
        if (!_tutorialUI.ObjectiveActive)
            return;
        _tutorialUI.ObjectiveDone.Value = true;
        SoundClipController.Instance.PlayFXClip("increase_score");
    }

    /// <summary>The objective that has just been met stays up with its check mark, until another takes its place.</summary>
    public void KeepObjective() => _tickLeft = 0;

    /// <summary>Ends the moment for which the check mark would still be seen.</summary>
    public void EndTick()
    {
        if (_tickLeft > 0)
            UpdateTick(_tickLeft);
    }

    public void HideObjective()
    {
        if (_tutorialUI.ObjectiveDone)
            _tickLeft = TickSeconds;
        else
            _tutorialUI.ObjectiveActive.Value = false;
    }

    /// <summary>The pad is locked while the pages are read; the match goes on.</summary>
    public IEnumerator GuidePopup(params StGuidePopupContents[] pages)
    {
        using var locked = LockControlView();
        yield return GuidePages.Show(pages, minimumTime: 0);
        yield return null;
    }

    /// <summary>Shows the scoreboard of a kind of match. Summon the players first.</summary>
    public void SetGameTypeForUI(EGameModeType type, int leftColorIndex = 0, int rightColorIndex = 1)
    {
        var hud = Presentation.Hud;
        var token = hud.Token with { SideColors = (leftColorIndex, rightColorIndex) };
        if (type == EGameModeType.kCaptureTheFlag)
            GameLogic.SetGameModeType(type);
        ScoreBoard = type switch
        {
            EGameModeType.kRevival => hud.Add<RevivalScoreBoardUISystem>(token),
            EGameModeType.kClover => hud.Add<ManduScoreBoardUISystem>(token),
            EGameModeType.kCaptureTheFlag => hud.Add<FlagScoreBoardUISystem>(token),
            EGameModeType.kScoring => hud.Add<DeathMatchScoreBoardUISystem>(token),
            _ => null,
        };
        if (type is not (EGameModeType.kClover or EGameModeType.kCaptureTheFlag))
            return;
        Info.TimeActive.Value = true;
        ShowTime(0);
    }

    public void SetScore(int left, int right) => ScoreBoard!.SetScoresForcibly([left, right]);

    public void AddMedal(bool isLeft, bool withSound = true)
    {
        SetScore(MyScore + (isLeft ? 1 : 0), OppScore + (isLeft ? 0 : 1));
        if (withSound)
            SoundClipController.Instance.PlayFXClip("increase_score");
    }

    /// <summary>Empties the marks of both sides. The scores stay.</summary>
    public void ResetScoreUI() => ScoreBoard?.ClearMarks();

    public void MyScoreReset(int myTeam)
    {
        ScoreBoard?.Reset(side: 0);
        ForgetPops(player => player.Team == myTeam);
    }

    public void OppScoreReset(int myTeam)
    {
        ScoreBoard?.Reset(side: 1);
        ForgetPops(player => player.Team != myTeam);
    }

    /// <summary>The portrait and values of the user's player.</summary>
    public void StartStatView() => Presentation.ShowsStats = true;

    /// <summary>From now on the popped user waits in a window that counts so many seconds. The script ends the wait.</summary>
    public void StartRebirthUI(float seconds) => GameLogic.JudgeDeath = (_, _) => new(seconds, IsPermanent: false, IsFinale: false, Drops: []);

    public void SetHonorInfoUI() => Presentation.Hud.Add<HonorInfoUISystem>();

    /// <param name="slowMotionOn">Whom the camera closes in on first.</param>
    public IEnumerator ShowResult(EGameResultType type, Player? slowMotionOn = null)
    {
        if (slowMotionOn != null)
            yield return GameViewServant.PlayResultZoomIn(SpriteView, slowMotionOn.UID);
        IngameResultView.ShowBanner(type, Info);
        yield return Wait.Seconds(BannerSeconds);
    }

    /// <summary>The banner stays up afterwards.</summary>
    public IEnumerator ShowResultClear()
    {
        SoundClipController.Instance.StopBGM();
        SoundClipController.Instance.PlayFXClip("stage_clear");
        _tutorialUI.SuccessActive.Value = true;
        yield return Wait.Seconds(ClearSeconds);
    }

    private void ForgetPops(Func<Player, bool> ofPlayer)
    {
        foreach (var player in Players.Where(ofPlayer))
            GameLogic.GetPlayerMatchResult(player.UID).Kills = 0;
    }

    private void PlaceObjective()
    {
        _isPlayerLow = SpriteView.IsWatcherLow(_isPlayerLow);
        var isAtTop = ShowsObjectiveAtTop && ScoreBoard == null;
        var edge = new Vector2(0.5f, isAtTop || _isPlayerLow ? 1 : 0);
        // At the top the lesson's name is on its left; at the bottom the match's own hints appear below it.
        var place = isAtTop ? ObjectiveAtTop : _isPlayerLow ? ObjectiveBelowScores
            : new Vector2(0, Info.HasTutorialTip ? 86 : Info.HintActive || Info.SkillInfoPopupActive ? 40 : 6);
        _tutorialUI.ObjectivePlace.SetValue(ERectTransformCommand.kAnchorMin, edge);
        _tutorialUI.ObjectivePlace.SetValue(ERectTransformCommand.kAnchorMax, edge);
        _tutorialUI.ObjectivePlace.SetValue(ERectTransformCommand.kAnchorPosition, place);
    }

    private void UpdateTick(float delta)
    {
        if (_tickLeft > 0 && (_tickLeft -= delta) <= 0)
            _tutorialUI.ObjectiveActive.Value = _tutorialUI.ObjectiveDone.Value = false;
    }
}

public sealed class ProxyData_TutorialUI : ProxyData
{
    public readonly BoolField ObjectiveActive = new(), ObjectiveDone = new(), EncouragementActive = new(), SuccessActive = new();
    public readonly StringField Objective = new(), Encouragement = new();
    public readonly JOVRectTransformField ObjectivePlace = new();
    public readonly SpriteField ObjectiveCommanderImage = new();
}
