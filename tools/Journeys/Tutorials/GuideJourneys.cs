/*
 * Tries out the building blocks of guides, such as targets, speech, spotlights and help boxes, one
 * at a time in the lobby. InLobby enters the lobby and hands out a TutorialController_UI, which
 * the journey must dispose of. The blocks are routines: a journey starts one, acts as the player
 * while it runs, and then looks at whether it is done and which controls can be used. Failing and
 * Talking are small scripts for the journey that tests how a guide is let go when it throws or
 * loses its stage.
 */
using System.Collections;
using System.Numerics;
using Kiv.Client.Lobby;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Journeys.Lobby;
using static Kiv.Journeys.Tutorials.TutorialDriver;

namespace Kiv.Journeys.Tutorials;

/// <summary>Tests the parts of which guides consist, with the lobby's own controls.</summary>
internal static class GuideJourneys
{
    private const string Line = "TRAINING:MSG_FREEZER_SCRIPT_1", Menu = "kGlobal_TopUserInfo/Menu";

    [Journey("Tutorials")]
    private static void Only_the_target_can_be_clicked_and_it_does_its_work_when_allowed(Driver game)
    {
        using var ui = InLobby(game);
        var menu = GameStageLobby.Instance.TopUserInfo.MenuPopupActive;
        // The refused round comes first, while the menu is still closed. If that click got
        // through, the menu would be open and the first comparison would fail.
        foreach (var isAllowed in new[] { false, true })
        {
            var step = game.Host.StartRoutine(ui.Click(Menu, new() { AllowOriginalLogic = isAllowed, IsArrow = isAllowed }));
            using var text = ui.ShowGuideTextbox("TRAINING:MSG_MAGNET_SCRIPT_2");
            game.Run(0.5f);
            game.Shot("target");
            // UsableNames must give the target and nothing else, so even the menu button under it
            // can't be reached by its own name.
            game.Equal("GuideTarget", string.Join(", ", game.View.UsableNames()));
            game.Click("GuideTarget");
            game.Until(() => step.IsDone);
            game.Equal(isAllowed, menu.Value);
        }
    }

    [Journey("Tutorials")]
    private static void Control_that_never_comes_or_is_never_clicked_frees_the_screen(Driver game)
    {
        using var ui = InLobby(game);
        // The search for the missing control reports an error that names it; without this line
        // that report would count against the journey.
        game.AllowError("NoSuchButton");
        var missing = game.Host.StartRoutine(ui.Click("NoSuchButton"));
        game.Run();
        game.Check(!game.View.UsableNames().Any());
        game.Until(() => missing.IsDone);

        bool? isLate = null;
        // The enumerator of the array serves as one routine that sets the target and then waits
        // for it. Nobody clicks, so the two seconds run out and the callback receives true.
        game.Host.StartRoutine(new[] { ui.SetTargetButton(Menu), ui.WaitForTargetButtonClicked(2, late => isLate = late) }.GetEnumerator());
        game.Until(() => isLate == true);
        // The button answers to its own name again, which shows that the target no longer covers
        // the screen.
        game.Click(Menu);
    }

    [Journey("Tutorials")]
    private static void Click_in_the_frame_in_which_the_time_runs_out_counts(Driver game)
    {
        using var ui = InLobby(game);
        // Null means that no answer has come, so a callback that is never called can't pass for a
        // click in time.
        bool? isLate = null;
        game.Host.StartRoutine(ui.SetTargetButton(Menu));
        game.Run(0.5f);
        // With a limit of 0 the time is over at the first look, so the click and the end fall into
        // the same frame. The click must win, and since nothing waits afterwards, the answer must
        // be there at once.
        game.Host.StartRoutine(ui.WaitForTargetButtonClicked(0, late => isLate = late));
        game.ClickInOneFrame(game.Find("GuideTarget"));
        game.Equal<bool?>(false, isLate);
    }

    [Journey("Tutorials")]
    private static void Held_key_skips_no_line_and_the_first_press_shows_it_whole(Driver game)
    {
        using var ui = InLobby(game);
        // The key goes down before the speech starts and stays down for 3.4 seconds, so the speech
        // never sees a new press in that time.
        game.Press(Key.Space);
        var speech = game.Host.StartRoutine(ui.Speak(Line, Line));
        game.Run(0.4f);
        game.Shot("typing");
        game.Run(3);
        game.Release(Key.Space);
        game.Key(Key.Space);
        // Two lines are spoken. One press leaves no request open, the next brings up a request,
        // and the click that answers it ends the speech. Had the held key skipped a line, the
        // speech would be over sooner.
        game.Check(OpenRequest.Current == null);
        game.Key(Key.Space);
        game.Check(OpenRequest.Current is ConfirmRequest && !speech.IsDone);
        game.Click("OnClickTouchBlocker");
        game.Until(() => speech.IsDone, atMost: 0.1f);
    }

    [Journey("Tutorials")]
    private static void Guide_takes_keys_before_the_server_has_answered_that_it_begins(Driver game)
    {
        game.EnterLobbyUnguided();
        // The delay is twice the 0.2 seconds in which the popup must appear, so the guide can't
        // have waited for the answer.
        game.Line.Latency = TimeSpan.FromMilliseconds(400);
        StartGuide(ETutorialType.kTutorialNarration1);
        game.See(UISlotType.kUnlockedContents_Popup, atMost: 0.2f);
        game.Check(!game.IsShown(UISlotType.kGlobal_NetworkPendingUI), "nothing covers the guide");
    }

    [Journey("Tutorials")]
    private static void Spotlight_explains_controls_in_every_corner(Driver game)
    {
        using var ui = InLobby(game);
        var tour = game.Host.StartRoutine(Steps());
        var (layer, places) = (game.Host.Root.Find<GuideLayer>()!, new Dictionary<object, Vector2>());
        var bot = new PlayerBot(game);
        // PlaceHelp is the key for each explanation. The first frame that shows its box stores the
        // place, and later frames with the same key must find the box there.
        using var watch = game.Host.On(FramePhase.End, () =>
        {
            var place = layer.HelpBox.AnchoredPosition;
            if (layer is { HelpBox.Object.ActiveSelf: true, PlaceHelp: { } box } && !places.TryAdd(box, place))
                game.Check(places[box] == place, "a box stays where it has appeared");
        });
        bot.PlayUntil(() => tour.IsDone);
        game.Equal(4, bot.Asked.Count);
        // Disposed of by hand, because the using would do it only after CheckTidy. Dispose
        // therefore has to bear a second call at the end of the method.
        ui.Dispose();
        game.CheckTidy();

        IEnumerator Steps()
        {
            yield return ui.Explain(ui.FocusToUI(Menu, Line, new() { Shape = EFocusingShape.kCircle }));
            yield return ui.Explain(ui.FocusToUI("kLobby_Main/Play", Line));
            yield return ui.Explain(ui.FocusToUI("kGlobal_TopUserInfo/Nickname", Line, new() { BoxPosition = EHelpBoxPosition.kRightBottom }));
            yield return ui.Explain(ui.ShowHelpText(Line));
        }
    }

    [Journey("Tutorials")]
    private static void Guide_that_fails_or_whose_stage_is_left_is_let_go(Driver game)
    {
        game.EnterLobby();
        // Matches the message that Failing throws. The error is expected, but the touch block and
        // the pause that the script has taken must be gone afterwards.
        game.ExpectError("went wrong");
        Run<Failing>();
        game.Run(0.5f);
        game.CheckTidy();

        Run<Talking>();
        game.See(UISlotType.kGuide_SpeechUI);
        game.Check(Manager.IsRunning);
        // Talking still waits for its line to be confirmed, so the stage is left in the middle of
        // a guide.
        UISceneManager.MoveNext(StageEnum.kTrainingGround);
        game.UntilStage(StageEnum.kTrainingGround);
        game.Check(!Manager.IsRunning && !game.IsShown(UISlotType.kGuide_SpeechUI));

        // Wraps the script in a tutorial with a single step for the lobby. The script comes from T
        // and not from the tutorial's type, and the lobby's Disposables are handed over with it.
        static void Run<T>() => GameStageLobby.Instance.StartRoutine(Manager.TutorialRoutineForGameStage(
            Manager.GetTutorialScriptFromTutorial(new Tutorial(ETutorialType.kGuideArrow, [new(typeof(T), StageEnum.kLobby)])),
            GameStageLobby.Instance.Disposables));
    }

    [Journey("Tutorials")]
    private static void Controls_are_lit_and_explained_without_a_target(Driver game)
    {
        using var ui = InLobby(game);
        // One of the three names doesn't exist. It must not keep the others from being lit.
        using (ui.HighlightUI("Shop", "Friends", "NoSuchControl"))
        {
            game.Run(0.5f);
            game.Shot("lit");
            game.Check(!game.View.UsableNames().Any());
        }
        ui.ShowExceptionalUI("NoSuchTemplate", 1);
        using var text = ui.ShowHelpTextWithTail(Line, "Shop", 1);
        game.Run(0.5f);
        game.Shot("explained");
        // Unlike the lighting above, an explanation with a tail leaves something that can be used.
        game.Check(game.View.UsableNames().Any());
    }

    [Journey("Tutorials")]
    private static void Explanation_leaves_the_button_free_that_skips_the_lesson(Driver game)
    {
        using var ui = InLobby(game);
        ui.ShowSkipButton(static () => { });
        using var text = ui.FocusToUI("kLobby_Main/Play", Line, new() { BoxPosition = EHelpBoxPosition.kTop, BoxOffset = new(0, 195) });
        game.Run(0.5f);
        game.Shot("beside the button");
        var (box, skip) = (GuideMark.AreaOf(game.Host.Root.Find<GuideLayer>()!.HelpBox.Object), GuideMark.AreaOf(TutorialController_UI.Find("Skip")));
        // Value throws when either area is missing, so the check also demands that both the box
        // and the button are on the screen.
        game.Check(box!.Value.Top > skip!.Value.Bottom && !box.Value.Overlaps(skip.Value));
    }

    [Journey("Tutorials")]
    private static void Staged_match_waits_until_the_player_accepts(Driver game)
    {
        using var ui = InLobby(game);
        using var confirm = ui.OpenConfirm();
        var waiting = game.Host.StartRoutine(confirm.WaitForClicked());
        // Nobody accepts for 21 seconds, and the wait must not end by itself in that time.
        game.Run(21);
        game.Shot("found");
        game.Check(!waiting.IsDone);
        game.Click("kGuide_MatchingConfirm/Accept");
        game.Until(() => waiting.IsDone, atMost: 1);
    }

    private static TutorialController_UI InLobby(Driver game)
    {
        game.ShootsNewScreens = false;
        game.EnterLobby();
        return new TutorialController_UI();
    }

    /// <summary>
    /// Throws one frame after it has started, while it holds two things. Unwinding the iterator
    /// ends the pause through its using, but the touch block has no such owner here and must be
    /// lifted by whoever runs the script.
    /// </summary>
    private sealed class Failing : TutorialScript
    {
        protected override IEnumerator MainRoutine()
        {
            UICon.BlockTouch();
            using var pause = Host.Clock.Pause();
            yield return null;
            throw new InvalidOperationException("It went wrong.");
        }
    }

    private sealed class Talking : TutorialScript
    {
        protected override IEnumerator MainRoutine() => Speak(Line);
    }
}
