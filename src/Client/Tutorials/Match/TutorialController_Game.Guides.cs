using System.Collections;
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Simulation.Board;
using Kiv.Simulation.Players;
using Kiv.Tables.Match;
using Kiv.Tables.Paths;
using R3;
using static Kiv.Client.Ui.ProxyData.JOVRectTransformField;

namespace Kiv.Client.Tutorials;

// Shows texts, marks and scores over the match. Marks stay until the returned object is disposed.
public sealed partial class TutorialController_Game
{
    private const float ClearSeconds = 2, BannerSeconds = 2.2f, ObjectiveHeight = 105;

    private static readonly Vector2 ObjectiveAtTop = new(130, -61), ObjectiveBelowScores = new(0, -136);

    private BoardMarks _marks = null!;
    private GameSpeechBubbleController? _speech;
    private Func<string> _objective = static () => "";
    private int _lastObjective;
    private bool _isPlayerLow;

    /// <summary>Null until <see cref="SetGameTypeForUI"/> is called.</summary>
    public ScoreBoardUISystem? ScoreBoard { get; private set; }

    /// <summary>
    /// Whether the task is shown above the board, where it covers no players. It is ignored while there is a scoreboard. Use it for boards
    /// that fit on the screen.
    /// </summary>
    public bool ShowsObjectiveAtTop { get; set; }

    /// <summary>Whether a speech should be at the top of the screen, because it would cover less of the match there and no task.</summary>
    public bool HasRoomForSpeechAtTop
    {
        get
        {
            if (ShowsObjectiveAtTop && _tutorialUI.ObjectiveActive)
                return false;
            var half = SpriteView.Host.Screen.CanvasSize.Y / 2;
            // Trapped players are the most important, because the speech is about them. The user's own player comes next.
            var places = SpriteView.Players.All.Where(static player => player.IsVisible)
                .SelectMany(player => Enumerable.Repeat(player.Motion.Position, player.IsTrapped ? 10 : player.Player == GameLogic.MyPlayer ? 2 : 1))
                .Concat(GameLogic.GetAllBubbles().Select(static bubble => bubble.Coordinate.Center))
                .Concat(GameLogic.GetTileObjects<ItemObject>().Select(static item => item.Coordinate.Center)).Select(SpriteView.ToCanvas).ToList();
            return places.Count(place => Math.Abs(place.X - SpeechWindow.ShiftAtTop) < SpeechWindow.HalfWidth && half - place.Y < SpeechWindow.ReachFromTop)
                < places.Count(place => Math.Abs(place.X) < SpeechWindow.HalfWidth && half + place.Y < SpeechWindow.ReachFromBottom
                    || Math.Abs(place.X - SpeechWindow.SpeakerX) < SpeechWindow.SpeakerHalfWidth && half + place.Y < SpeechWindow.SpeakerReach);
        }
    }

    /// <summary>Whether the lesson is over. The player sees its banner or its closing scene.</summary>
    public bool IsOver { get; private set; }

    public int MyScore => ScoreBoard?.LeftScore ?? 0;
    public int OppScore => ScoreBoard?.RightScore ?? 0;

    /// <summary>
    /// Points to a button from the side, so that its own words stay visible. The name of its key is shown beside it, or "Click" for the mouse.
    /// A player with a mouse places bubbles with its right button, so the mark is on the cell where the bubble will be.
    /// </summary>
    public IDisposable ShowGuidePoint(GamepadComponentType part)
    {
        var mark = new SerialDisposable();
        return Disposable.Combine(TutorialKeys.OnEachDevice(() => mark.Disposable = PointTo(part)), mark);
    }

    private IDisposable PointTo(GamepadComponentType part)
    {
        if (part == GamepadComponentType.kLaunchBubble && TutorialKeys.Device == Device.Mouse && !SpriteView.Host.Input.HasBeenTouched)
            return ui.ShowGuidePoint(() => GetArea(GameLogic.MyPlayer!.TargetCoord), I18N.Get("DEVICE:WORD_RIGHT_CLICK"));
        return ui.ShowGuidePoint(part switch
        {
            GamepadComponentType.kSuperSkill => "PAD_SKILL1",
            GamepadComponentType.kSkill1 => "PAD_SKILL2",
            GamepadComponentType.kSkill2 => "PAD_SKILL3",
            _ => "PAD_BUBBLE",
        }, TutorialKeys.NameToPress(part));
    }

    public IDisposable ShowSmallGuidePoint(StCellCoord cell) => ui.ShowGuidePoint(() => Rect.Around(SpriteView.ToCanvas(cell.Center), Vector2.Zero));

    /// <summary>Points to a cell. The arrow is above an item that lies there.</summary>
    public IDisposable SummonArrow(StCellCoord cell, bool isTargetCharacter = false) => Disposable.Combine(
        SpriteView.Guides.AddArrow(() =>
            (cell.Center + new Vector2(0, isTargetCharacter ? 1.1f : GameLogic.GetTileObject<ItemObject>(cell) != null ? 0.4f : 0.1f), cell.Center)),
        isTargetCharacter ? Disposable.Empty : _marks.AddSpot(cell));

    /// <summary>Marks a cell without an arrow, which would cover a player who stands there.</summary>
    public IDisposable SummonSpot(StCellCoord cell) => _marks.AddSpot(cell);

    /// <summary>Shows an arrow above a player on this cell. It is drawn over everything that covers the board, such as fog.</summary>
    public IDisposable SummonArrowOnUI(StCellCoord cell) =>
        ui.ShowGuideArrow(() => Rect.Around(SpriteView.ToCanvas(cell.Center + Vector2.UnitY), Vector2.Zero));

    /// <param name="isShown">Called in each frame. The arrow is hidden while it returns false.</param>
    public IDisposable ShowArrowToCharacter(Player player, Func<bool>? isShown = null) =>
        SpriteView.Guides.AddArrow(() =>
        {
            if (isShown?.Invoke() == false || GetPlayerView(player) is not { IsDead: false } view)
                return null;
            var call = view.IsTrapped && SpriteView.Players.ShowsSigns ? PlayerSign.LineHeight + PlayerSign.TouchCallHeight : 0;
            return (view.Head + new Vector2(0, call), player.Position);
        });

    /// <inheritdoc cref="BoardMarks.AddPath"/>
    public IDisposable SummonFollowingArrowPath(params StCellCoord[] cells) => _marks.AddPath(cells);

    public IDisposable ShowSpeechBubbleInGame(Player speaker, string message)
    {
        if (_speech == null)
            _disposables.Add(_speech = new GameSpeechBubbleController(SpriteView.Camera.Camera));
        return _speech.ShowTracingText(() => GetPlayerView(speaker).Head, message);
    }

    /// <param name="commanderName">The character whose face is shown beside the task: Pemmo or Vop.</param>
    /// <param name="key">The key of the task's text.</param>
    public IDisposable ShowObjective(string commanderName, string key, params object[] args)
    {
        _tutorialUI.ObjectiveCommanderImage.Value = JOVResources.Load<Sprite>(ResourcePathUIsTable.GetPath($"tutorialCommander_{commanderName}") ?? "");
        _tutorialUI.ObjectiveActive.Value = true;
        SetObjective(key, args);
        var number = ++_lastObjective;
        return Disposable.Combine(TutorialKeys.OnEachDevice(WriteObjective), Undo(() =>
        {
            if (number == _lastObjective)
                HideObjective();
        }));
    }

    /// <summary>Changes the text of the current task, for example to update a number.</summary>
    public void SetObjective(string key, params object[] args)
    {
        _objective = () => TutorialKeys.Text(key, args);
        WriteObjective();
    }

    /// <summary>
    /// Hides what the match itself says, until it continues. It could cover the player whom a paused lesson points to, or lie under the text
    /// that asks the user to continue.
    /// </summary>
    public void HideNews()
    {
        Info.HintActive.Value = Info.FeverBannerActive.Value = false;
        PadView.HideTips();
    }

    public void HideObjective() => _tutorialUI.ObjectiveActive.Value = false;

    /// <summary>Shows pages of explanations. The buttons are locked meanwhile, but the match continues.</summary>
    public IEnumerator GuidePopup(params StGuidePopupContents[] pages)
    {
        using var locked = LockControlView();
        yield return GuidePages.Show(pages, minimumTime: 0);
        yield return null;
    }

    /// <summary>Shows the scoreboard for a type of match. All players must have been added before.</summary>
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

    /// <summary>Empties the point marks of both sides. The scores don't change.</summary>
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

    /// <summary>Shows the portrait and the stats of the user's player.</summary>
    public void StartStatView() => Presentation.ShowsStats = true;

    /// <summary>
    /// From now on, a window with a countdown is shown while the user's popped player waits. The script must bring the player back.
    /// </summary>
    public void StartRebirthUI(float seconds) => GameLogic.JudgeDeath = (_, _) => new(seconds, IsPermanent: false, IsFinale: false, Drops: []);

    public void SetHonorInfoUI() => Presentation.Hud.Add<HonorInfoUISystem>();

    /// <param name="type">The result of the user's team, whose players show it.</param>
    /// <param name="slowMotionOn">The player on whom the camera closes in before the result. Null for none.</param>
    public IEnumerator ShowResult(EGameResultType type, Player? slowMotionOn = null)
    {
        IsOver = true;
        // The hints, the news and the players' names would cover the banner.
        Presentation.IsActivated = Info.TimeActive.Value = false;
        SoundClipController.Instance.StopBGM();
        if (slowMotionOn != null)
            yield return GameViewServant.PlayResultZoomIn(SpriteView, slowMotionOn.UID);
        foreach (var figure in SpriteView.Players.All)
            figure.Pose = MatchEnding.PoseFor(type);
        SpriteView.Players.ShowsSigns = false;
        SpriteView.Sight.IsOver = true;
        // Nobody can leave the training any more.
        KivUIs.Instance.InactivateSlot(UISlotType.kGlobal_TopUserInfo);
        IngameResultView.ShowBanner(type, Info);
        yield return Wait.Seconds(BannerSeconds);
    }

    /// <summary>Shows that the player has cleared the lesson. The banner stays on the screen.</summary>
    public IEnumerator ShowResultClear()
    {
        SoundClipController.Instance.StopBGM();
        SoundClipController.Instance.PlayFXClip("stage_clear");
        _tutorialUI.SuccessActive.Value = IsOver = true;
        yield return Wait.Seconds(ClearSeconds);
    }

    private void WriteObjective() => _tutorialUI.Objective.Value = _objective();

    private Rect GetArea(StCellCoord cell) =>
        Rect.Between(SpriteView.ToCanvas(cell.Center - new Vector2(0.5f)), SpriteView.ToCanvas(cell.Center + new Vector2(0.5f)));

    private void ForgetPops(Func<Player, bool> ofPlayer)
    {
        foreach (var player in Players.Where(ofPlayer))
            GameLogic.GetPlayerMatchResult(player.UID).Kills = 0;
    }

    private void PlaceObjective()
    {
        _isPlayerLow = SpriteView.IsWatcherLow(_isPlayerLow, ObjectiveHeight);
        var isAtTop = ShowsObjectiveAtTop && ScoreBoard == null;
        var edge = new Vector2(0.5f, isAtTop || _isPlayerLow ? 1 : 0);
        // At the top, the task is to the right of the lesson's name. At the bottom, it leaves room for the hints of the match.
        var place = isAtTop ? ObjectiveAtTop : _isPlayerLow ? ObjectiveBelowScores
            : new Vector2(0, Info.HintActive || Info.HasTutorialTip || Info.SkillInfoPopupActive || Presentation.Pad?.ShowsTip == true ? 40 : 6);
        _tutorialUI.ObjectivePlace.SetValue(ERectTransformCommand.kAnchorMin, edge);
        _tutorialUI.ObjectivePlace.SetValue(ERectTransformCommand.kAnchorMax, edge);
        _tutorialUI.ObjectivePlace.SetValue(ERectTransformCommand.kAnchorPosition, place);
    }
}

public sealed class ProxyData_TutorialUI : ProxyData
{
    public readonly BoolField ObjectiveActive = new(), SuccessActive = new();
    public readonly StringField Objective = new();
    public readonly JOVRectTransformField ObjectivePlace = new();
    public readonly SpriteField ObjectiveCommanderImage = new();
}
