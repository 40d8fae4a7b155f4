using System.Collections;
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Client.Platform;
using Kiv.Engine.Input;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Tutorials.ETutorialType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

/// <summary>
/// The first match of a new player. It has six chapters, each with a short scene and one task. The training of the same name plays this
/// match again.
/// </summary>
[TutorialOrder(kTutorial1, 1, StageEnum.kTutorial), TutorialOrder(kTraining1, 1, StageEnum.kTutorial)]
internal sealed partial class TutoScript_Tutorial1_InGame : MatchScript
{
    private const int WaterBeam = 1006011, Shockwave = 1003011, Spring = 2004011;
    private const string LastStep = "I05. FN1stTuto_LV";
    private const float IdleSeconds = 5, ZoomSeconds = 0.5f, TracingSeconds = 1, RestSeconds = 1;

    private Player _lumi = null!, _vop = null!, _zeviz = null!, _gentleman = null!;
    private bool _isFirstRun;

    private enum SpeechType { kSingle, kStart, kMiddle, kEnd }

    protected override LetterBoard Board => new("forest", """
        bb#xxxx#bb#bx.b.....b.xb#bb.x.bb..x..bbb
        b##x...#xb#x............#b#.#..#.#..#..b
        b#...#...x#.............##..............
        #x.#xbx#.x#.............x...............
        ##.xbbbx.##.............##..............
        ...#bbb#.x#.............#b#.#..#.#..#..b
        ..xbbb#..##x............#bb.x..bb..x..bb
        #.#bbbx.................#b..#.x..#...#.b
        bb#bbb#xx##bx.b.....b.xb#bbb..bb...x.bbb
        """);

    protected override IEnumerator InitializeRoutine()
    {
        GameCon.ShowLoadingUI(duration: 1);
        yield return base.InitializeRoutine();
        SetCharacters();
        GameCon.GameLogic.ShowsSkillDirections = TutorialType != kTutorial1;
        GameCon.UnlockGameRule(EGameRuleType.kWarningOnBurst);
        GameCon.LockGameRule(EGameRuleType.kBubbleTimeFx);
        GameCon.SpriteView.Camera.MoveTo(new Vector2(17.5f, 4.5f), 0);
        // The characters get dressed while the loading screen still hides them.
        GameCon.SpriteView.ShowPlayers(withEffect: false);
        yield return Seconds(1);
        GameCon.ShowCharactersManually();
        _isFirstRun = !Manager.IsTutorialCleared(kTutorial1);
    }

    protected override IEnumerator MainRoutine()
    {
        using (Meanwhile(Chapter1VopBehavior(), Chapter1ZevizBehavior(), Chapter1LumiBehavior()))
        {
            yield return Logged(0, Chapter1());
            TrackFirstStep("I04. ST1stTuto_LV");
            if (_isFirstRun)
                UICon.ShowSkipButton(OnSkipped);
            yield return Logged(1, Chapter2());
        }
        yield return InTurn(Logged(2, Chapter3()), Logged(3, Chapter4()), Logged(4, Chapter5()), Chapter6());
        var cutscene = GuideSlot.Add<Tutorial_Cutscene_01>("FirstRun/ending");
        GameCon.Dispose();
        UICon.Dispose();
        yield return Until(() => cutscene.IsClipEnd || !cutscene.IsAlive());
    }

    /// <summary>Shows tasks in the text box of the guide.</summary>
    protected override IDisposable Objective(string key, params object[] args) => UICon.ShowGuideTextbox(key, isSpoken: true);

    private static IEnumerator Logged(int number, IEnumerator chapter)
    {
        yield return chapter;
        KivGameServerManager.Instance.SendCSTutorialEventLog(new() { tutorial_id = (int)kTutorial1, tutorial_type = number });
    }

    private static void TrackFirstStep(string step)
    {
        if (!Manager.IsTutorialCleared(kTraining1))
            OfferwallWrapper.TrackFirstStep(step);
    }

    private void OnSkipped()
    {
        TrackFirstStep(LastStep);
        Skip(kTraining1);
    }

    private void SetCharacters()
    {
        var me = GameCon.SummonPlayer(new(0, kPemmo) { SuperSkillId = WaterBeam }, (1, 3));
        GameCon.SetPlayerAsPC(me);
        Levels(me, speed: 6);
        Levels(_lumi = GameCon.SummonPlayer(new(0, kLumi) { Parts = [120004] }, (17, 1)), speed: 5);
        Levels(_vop = GameCon.SummonPlayer(new(1, kVop) { Parts = [120006], BasicSkillId01 = Spring }, (19, 7)), speed: 6, power: 3, bubbles: 3);
        Levels(_zeviz = GameCon.SummonPlayer(new(1, kZeviz) { Parts = [120017] }, (15, 4)), speed: 5);
        _gentleman = GameCon.SummonPlayer(new(0, kPemmo) { Parts = [120014, 120018, 120026], SuperSkillId = Shockwave }, (39, 5));
    }

    /// <summary>
    /// Starts a scene that plays without the user. It shows black bars and hides the buttons until the returned object is disposed.
    /// </summary>
    private CompositeDisposable AutoPlay()
    {
        UICon.SetBlackBoxActivation(true);
        return
        [
            GameCon.LockControlView(), .. TutorialController_Game.AllParts.Select(GameCon.HideGamepadComponent),
            Disposable.Create(() => UICon.SetBlackBoxActivation(false)),
        ];
    }

    /// <summary>
    /// Lets a player speak a line. It stays until the user has had time to read it. After the first second, a click or key ends it earlier.
    /// </summary>
    private IEnumerator Say(Player speaker, string key, SpeechType type = SpeechType.kSingle, bool isTrace = false)
    {
        var (camera, text) = (GameCon.SpriteView.Camera, TutorialKeys.Text(key));
        if (isTrace)
            yield return FlyTo(speaker, TracingSeconds);
        using var bubble = GameCon.ShowSpeechBubbleInGame(speaker, text);
        using (TutorialVoice.Speak(key, speaker == _gentleman ? "Gentleman" : speaker == _vop ? "Vop" : "Pemmo"))
        {
            if (type is SpeechType.kSingle or SpeechType.kStart)
                camera.Zoom(1.5f, ZoomSeconds, EJOVEasingType.kQuadraticOut);
            yield return Seconds(1);
            var touch = StartRoutine(UICon.WaitForTouchUp());
            var end = Host.Clock.Time + TutorialVoice.SecondsToRead(text);
            yield return Until(() => touch.IsDone || Host.Clock.Time >= end);
            touch.Stop();
        }
        if (type is SpeechType.kStart or SpeechType.kMiddle)
            yield break;
        camera.Zoom(1, ZoomSeconds, EJOVEasingType.kQuadraticIn);
        yield return Seconds(RestSeconds);
        camera.StopZoom();
    }

    private IEnumerator FlyTo(Player player, float seconds)
    {
        var view = GameCon.SpriteView;
        view.Camera.MoveTo(player.Position + new Vector2(0, 0.8f), seconds, EJOVEasingType.kQuadraticInOut);
        yield return Seconds(seconds);
        view.Camera.Follow(player.UID);
        // The colours of friends and rivals still depend on the user's own player, although the camera follows another one.
        view.Focus = Me;
    }

    /// <summary>Shows pages of explanations, but only to players who repeat the tutorial.</summary>
    private IEnumerator Pages(params StGuidePopupContents[] pages)
    {
        if (!_isFirstRun)
            yield return GameCon.GuidePopup([.. pages.Select(static page => page with { MinTimeToDisplay = 1, IsSpoken = true })]);
    }

    /// <summary>Adds hints to a goal: a path of arrows, and the movement keys for a player who stands still.</summary>
    private Goal Guided(Goal goal, StCellCoord end) => goal.Marked(() => ShowWay(end), () => Meanwhile(HandMoveGuide()));

    private IEnumerator HandMoveGuide()
    {
        var (place, idle) = (Me.Position, 0f);
        using var keys = UICon.ShowHandMoveGuide(() =>
            idle >= IdleSeconds && UsesKeys() ? Rect.Around(new Vector2(120, 90) - Host.Screen.CanvasSize / 2, default) : null);
        while (true)
        {
            yield return null;
            (place, idle) = (Me.Position, Me.Position == place ? idle + Host.Clock.Delta : 0);
        }

        // On the first cell, the player hasn't walked yet and may not know the keys.
        bool UsesKeys() => Me.TargetCoord == (1, 3) || SteeringDevice.Current != Device.Mouse;
    }
}
