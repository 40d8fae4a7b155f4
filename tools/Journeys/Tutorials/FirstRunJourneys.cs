/*
 * Drives a newly launched client through its first tutorial and checks what the player sees on the
 * way and what is kept afterwards. Begin brings a journey to the tutorial stage; the journey that
 * repeats the tutorial as a training comes from the lobby instead. A PlayerBot then plays until a
 * condition holds, and the journey steps in at that moment with a key, a cut line or a check.
 * OpenRequest.Current is the state they share: it holds what the tutorial is asking for now, and
 * is null while it asks for nothing.
 */
using Kiv.Client.Launch;
using Kiv.Client.Net;
using Kiv.Client.Platform;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Client.Util;
using Kiv.Client.Widgets;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Journeys.Lobby;
using Kiv.Server;
using static Kiv.Client.Tutorials.ETutorialType;
using static Kiv.Journeys.Tutorials.TutorialDriver;

namespace Kiv.Journeys.Tutorials;

internal static class FirstRunJourneys
{
    /// <summary>
    /// Read anew at each call, so the static lambdas given to PlayUntil notice when the stage
    /// changes.
    /// </summary>
    private static StageEnum Stage => GameStageContainer.Instance.CurrentStage;

    [Journey("Tutorials")]
    private static void New_player_walks_within_twelve_seconds_and_plays_on_to_the_lobby(Driver game)
    {
        Begin(game);
        // Taken after Begin, so the launch itself doesn't count towards the twelve seconds.
        var start = game.Host.Clock.Time;
        game.Shot("loading");
        game.Run(2.6f);
        game.Shot("others at play");
        game.See("TUTORIAL_1:SCRIPT1_NEW", atMost: 10);
        game.Run(0.6f);
        game.Shot("first line");
        game.See(TutorialKeys.Text("TUTORIAL:MISSION_MOVE"));
        // The waits above allow 2.6 + 10 + 0.6 = 13.2 seconds in all, so this limit is stricter
        // than they are. The second half demands that the lesson starts without waiting for a
        // login.
        game.Check(game.Host.Clock.Time - start < 12 && !KivGameServerManager.Instance.IsLoggedIn);
        // The bot is created only after this wait, so nothing moves the player for these seconds.
        game.Run(5.5f);
        game.Shot("keys for a player who stands still");

        var bot = new PlayerBot(game);
        bot.PlayUntil(() => game.View.Shows("TUTORIAL_1:SCRIPT2_NEW"));
        game.Shot("speech above the bar");
        bot.PlayUntil(() => game.View.Shows("TUTORIAL_1:SCRIPT3_NEW"));
        game.Run(0.8f);
        game.Shot("trapped friend");
        // This wait ends when the goal is set and the next one when it is settled. Only from then
        // on is the half second for the ending counted.
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest { What: "TUTORIAL:MISSION_SUPER_SKILL" });
        bot.PlayUntil(static () => OpenRequest.Current == null);
        game.See("TUTORIAL_1:WORD_ENDING", atMost: 0.5f);
        game.Check(SoundClipController.Instance.IsPlaying("tutorial01_end"));
        // Asked keeps what the bot was asked, so a missing page title proves that the first run
        // has no pages. One play has to set both marks, for the tutorial and for its training.
        game.Check(!bot.Asked.Contains("TUTORIAL_1:POPUP_1_TITLE") && Manager.IsTutorialCleared(kTutorial1) && Manager.IsTutorialCleared(kTraining1));
        game.Run(1.5f);
        game.Shot("ending");
        game.UntilStage(StageEnum.kLogin);
        game.PressPointer();
        game.Release();
        game.Run(0.8f);
        game.Shot("title");
        game.Check(!game.IsShown(UISlotType.kGlobal_ScreenKeyboardOpener), "the title covers the window for the name");
        game.Key(Key.Escape);
        game.Check(!game.IsShown(UISlotType.kGuide_WrapperUI), "Escape ends the title");
        game.Run(0.5f);
        game.Shot("name");
        game.See(UISlotType.kLogin_SignUp);
        game.CheckTidy();
        // This stands before SignUp, so the steps must have reached the server while the player
        // still has no name.
        game.Server.Server.Run(call => game.Check(call.Data.Get<Usage>().Steps.ContainsKey("tutorial 1, step 4"), "the operator sees how far the player came"));
        game.SignUp();
        game.Relaunch();
    }

    [Journey("Tutorials")]
    private static void New_player_with_a_mouse_learns_to_place_bubbles_by_a_right_click(Driver game)
    {
        Begin(game);
        game.ClickPointer();
        var bot = new PlayerBot(game) { PlaysByMouse = true, ShootsLines = false };
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest { What: "TUTORIAL:MISSION_INSTALL_AND_DESTROY" });
        game.See("DEVICE:WORD_RIGHT_CLICK");
        // A player who takes up a game pad reads its buttons at once, in the text and beside the mark.
        game.Tell(new PadConnectionEvent(0, IsConnected: true));
        // The expected text is built here, after the pad has reported itself. No step of the
        // lesson is played in between, so the connection alone must change the words.
        game.See(TutorialKeys.Text("TUTORIAL:MISSION_INSTALL_AND_DESTROY"), atMost: 0.2f);
        game.Check(!game.View.Shows("DEVICE:WORD_RIGHT_CLICK"));
        bot.PlayUntil(static () => Stage != StageEnum.kTutorial);
        game.Check(Manager.IsTutorialCleared(kTutorial1));
    }

    [Journey("Tutorials")]
    private static void New_player_who_walks_with_keys_still_reads_keys_after_a_click(Driver game)
    {
        Begin(game);
        var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest { What: "TUTORIAL:MISSION_INSTALL_AND_DESTROY" });
        // Only the reported device changes. The bot has walked with keys until now, and that must
        // weigh more than this one report.
        game.Host.Input.Device = Device.Mouse;
        game.Run(0.2f);
        game.Shot("keys after a click");
        game.Check(!game.View.Shows("DEVICE:WORD_RIGHT_CLICK"), "the mark names the same key as the button");
    }

    [Journey("Tutorials")]
    private static void New_player_is_safe_on_any_dry_cell(Driver game)
    {
        Begin(game);
        var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
        // Each pair is a cell that is flooded and a dry neighbour. The player goes into the water
        // on purpose first, so that the way out is tested from a known cell.
        foreach (var (wet, dry) in new (StCellCoord, StCellCoord)[] { ((20, 1), (20, 0)), ((23, 6), (22, 6)) })
        {
            bot.PlayUntil(static () => IsAsked("TUTORIAL:MISSION_AVOID"));
            StepTo(wet);
            game.Run(1.5f);
            // The task must still stand after a second and a half. Otherwise the wait for its end
            // below would pass without the step to the dry cell.
            game.Check(IsAsked("TUTORIAL:MISSION_AVOID"), $"water comes to {wet}");
            game.Shot("in danger");
            StepTo(dry);
            game.Shot("way round the red cells");
            game.Until(static () => !IsAsked("TUTORIAL:MISSION_AVOID"), atMost: 1);
        }

        static bool IsAsked(string task) => OpenRequest.Current is GoalRequest request && request.What == task;

        // Needs an open GoalRequest, because the match is taken from it and the cast throws on
        // anything else. One key is held until the player's target cell is the wanted one, so the
        // cell must lie in a straight line from the player.
        void StepTo(StCellCoord cell)
        {
            var me = ((GoalRequest)OpenRequest.Current!).Game.Players.First();
            // The difference picks the key, and X is looked at before Y. From (20, 1) to (20, 0)
            // it is (0, -1), which falls through to Down; from (23, 6) to (22, 6) it is (-1, 0),
            // which gives Left.
            var key = (cell - me.TargetCoord) switch { { X: > 0 } => Key.Right, { X: < 0 } => Key.Left, { Y: > 0 } => Key.Up, _ => Key.Down };
            game.Press(key);
            game.Until(() => me.TargetCoord == cell, atMost: 2);
            game.Release(key);
        }
    }

    [Journey("Tutorials")]
    private static void First_tutorial_goes_on_at_long_frames_and_whatever_befell_the_others_at_play(Driver game)
    {
        Begin(game);
        // Adds 0.12 seconds to each step while nothing is asked, which makes the frames long.
        // During a request it adds nothing, so the bot plays its tasks at the usual pace.
        game.Stepping += () => game.Time.Advance(TimeSpan.FromSeconds(OpenRequest.Current == null ? 0.12 : 0));
        var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest);
        var match = ((GoalRequest)OpenRequest.Current!).Game;
        // The first player is the one whom the bot steers and must live. The next three die before
        // the lesson has used them, and both goals below must come all the same.
        foreach (var other in match.Players.Skip(1).Take(3))
            match.KillPlayer(other);
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest { What: "TUTORIAL:MISSION_SAVE_AND_KILL" });
        game.Shot("friend and rival trapped");
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest { What: "TUTORIAL:MISSION_INSTALL_AND_DESTROY" });
    }

    [Journey("Tutorials")]
    private static void First_tutorial_is_skipped_by_keys_and_comes_again_only_after_a_crash(Driver game)
    {
        Begin(game);
        game.See("TUTORIAL:WORD_SKIP", atMost: 10);
        // Restarted before the lesson is finished or skipped, so it is still owed and must start
        // again.
        game.Restart();
        game.UntilStage(StageEnum.kTutorial);
        game.See("TUTORIAL:WORD_SKIP", atMost: 10);
        // The first Escape opens the question and pauses the clock, the second closes it and lets
        // the clock run again. Then the button opens it once more and Return agrees.
        game.Key(Key.Escape);
        game.See("TUTORIAL:MSG_SKIP_TUTORIAL");
        game.Run(0.5f);
        game.Shot("skip");
        game.Check(game.Host.Clock.IsPaused);
        game.Key(Key.Escape);
        game.Check(!game.Host.Clock.IsPaused);
        game.Click("Skip");
        game.Run(0.5f);
        game.Key(Key.Return);
        game.See(UISlotType.kLogin_SignUp);
        game.CheckTidy();
        game.SignUp();
        game.Relaunch();
    }

    [Journey("Tutorials")]
    private static void Lost_connection_does_not_hold_the_first_tutorial_up(Driver game)
    {
        Begin(game);
        // Cut before the bot has played a step and not joined again here, so the lesson and its
        // mark must do without the server.
        game.Server.Network.Cut();
        var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
        bot.PlayUntil(static () => Stage != StageEnum.kTutorial);
        game.Check(Manager.IsTutorialCleared(kTutorial1));
        game.Until(() => !game.IsShown(UISlotType.kGuide_WrapperUI));
        // The field for the name has to hold the focus by itself once the guide is gone; only then
        // does the sign-up begin.
        game.Until(static () => InputField.Focused != null);
        game.SignUp();
    }

    [Journey("Tutorials")]
    private static void First_tutorial_goes_on_after_the_machine_slept(Driver game)
    {
        Begin(game);
        var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest);
        // One single step that is a second longer than the session may last, as if the machine had
        // slept. The check after it makes sure that the session has really lapsed, without which
        // the rest would prove nothing.
        game.Step(AppStatusWatcher.SESSION_TIME_OUT + 1);
        game.Check(!KivGameServerManager.Instance.IsSessionAvailable);
        bot.PlayUntil(static () => Stage != StageEnum.kTutorial);
        game.Check(Manager.IsTutorialCleared(kTutorial1));
        game.SignUp();
    }

    [Journey("Tutorials")]
    private static void Played_again_as_a_training_it_has_pages_and_no_skip(Driver game)
    {
        game.EnterLobby();
        game.Host.Preferences.Set(TutorialManager.ClearedKey(kTutorial1), "");
        game.Host.Preferences.Set(TutorialManager.ClearedKey(kTraining1), "");
        game.Click("Lobby/Practice");
        game.Row(1).Click();
        game.Row(0, "Categories").Click();
        game.Row(0, "Trainings").Click();
        game.Shot("menu");
        game.Click("TrainingBtn");
        game.UntilStage(StageEnum.kTutorial);
        game.ShootsNewScreens = false;
        var bot = new PlayerBot(game) { ShootsTasks = false, PlaysByMouse = true };
        bot.PlayUntil(() => game.IsShown(UISlotType.kGuide_GuidePopup));
        game.Run(2.6f);
        game.Shot("walking by mouse");
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest);
        game.Check(!game.IsShown("Skip"));
        bot.PlayUntil(() => game.IsShown("TUTORIAL_1:WORD_ENDING"));
        // The end of the lesson is already on the screen, so Escape must not open the question
        // that it opens during play. The same is tried again at the welcome below.
        game.Key(Key.Escape);
        game.Check(!SharedOkCancelMessagebox.Instance.IsShowing, "nobody is asked whether to stop a lesson that is over");
        bot.PlayUntil(() => game.IsShown("TUTORIAL_1:MSG_WELCOME"));
        game.Key(Key.Escape);
        game.Check(!SharedOkCancelMessagebox.Instance.IsShowing);
        bot.PlayUntil(static () => Stage == StageEnum.kLobby);
        // Counts the pages among all that the bot was asked. The first run has none of them, so
        // this tells the two ways of playing apart.
        game.Equal(5, bot.Asked.Count(static asked => asked.Contains("POPUP")));
        game.Until(() => game.IsShown(UISlotType.kTrainingMenu_Main) && !game.IsShown(UISlotType.kGuide_WrapperUI));
        // Quests and achievements count a repeated training too.
        game.WithAccount(account => game.Equal(1, account.Get<Achievements>().Counts.GetValueOrDefault((int)EFeat.kTraining)));
        game.CheckTidy();
    }

    [Journey("Tutorials")]
    private static void Each_new_player_on_a_computer_gets_the_first_lesson(Driver game)
    {
        Begin(game);
        Skip("Marina");
        PlatformManager.Instance.Logout(static () => KivGameServerManager.Instance.CloseSession(ESessionEventType.kClosedByClient));
        game.Click("PLATFORM:WORD_NEW_ACCOUNT");
        game.UntilStage(StageEnum.kTutorial);
        // Nobody has signed up on the new account yet, so the lesson must come back after the
        // restart.
        game.Restart();
        game.UntilStage(StageEnum.kTutorial);
        Skip("Finn");
        PlatformManager.Instance.Logout(static () => KivGameServerManager.Instance.CloseSession(ESessionEventType.kClosedByClient));
        // Marina has had her lesson, so her account goes straight to the lobby although another
        // player has used the computer since.
        game.Click("Marina");
        game.UntilStage(StageEnum.kLobby);

        // Must be called in the tutorial stage. It gives the lesson four seconds before it looks
        // for the button, and ends with a signed-up player.
        void Skip(string name)
        {
            game.Run(4);
            game.Click("Skip");
            game.Click("OkCancelMessageBox/Confirm");
            game.SignUp(name);
        }
    }

    /// <summary>
    /// Tutorials are turned on before the launch, because the lesson starts by itself while the
    /// client comes up. It returns as soon as the tutorial stage is reached, before any line has
    /// been spoken.
    /// </summary>
    private static void Begin(Driver game)
    {
        (game.ShowsTutorials, game.ShootsNewScreens) = (true, false);
        game.Launch();
        game.UntilStage(StageEnum.kTutorial);
    }
}
