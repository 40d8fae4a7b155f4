/*
 * Plays the trainings with a PlayerBot and checks that they can be cleared, even with slow,
 * careless or odd play, and that they pay, end and clean up correctly. Methods marked Journeys
 * build a family of journeys from a list of trainings or levels, while those marked Journey are
 * single ones. Some go through the lobby with StartTraining, others call Prepare and run the
 * script themselves, without the lobby around it. A cleared training first leaves a record in
 * Manager.ClearedTrainings; Clear plays one and then lets the lobby settle that record.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Client.Util;
using Kiv.Engine.Input;
using Kiv.Journeys.Lobby;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;
using Kiv.Tables.Menus;
using static Kiv.Client.Tutorials.ETutorialType;
using static Kiv.Journeys.Tutorials.TutorialDriver;

namespace Kiv.Journeys.Tutorials;

internal static class TrainingJourneys
{
    /// <summary>
    /// The training used by the journeys about payment, leaving and lost sessions. The closing line
    /// that they look for belongs to this training, so another choice here needs another key there.
    /// </summary>
    private const ETutorialType Freezer = kTrainingFreezer;

    /// <summary>The fight is the only goal of its lesson without an own text, because the task stays on the screen.</summary>
    private const string Fight = "";

    /// <summary>The character that stands for a picture in the plain text.</summary>
    private const char Picture = '\uFFFC';

    /// <summary>Creates a journey for each training script.</summary>
    [Journeys]
    private static IEnumerable<Journey> Every_training_is_cleared_by_real_keys() =>
        from type in Tutorial.All
        where Tutorial.Factory.Create(type, isForce: true)!.Steps[^1].ScriptType.IsSubclassOf(typeof(TrainingScript))
        select new Journey(new("Trainings"), $"Clears_{$"{type}"[1..]}", game =>
        {
            // The Shockwave training reports its guide to the server, but here it is played without one.
            game.AllowError("didn't answer that kGuideGainSkillAndTrainingMenu");
            // With its usual settings the bot loses each exercise once on purpose. An empty Unlost
            // proves that each one can be lost and then still be cleared.
            game.Check(game.PlayAlone(type).Unlost.Count == 0, "each exercise was lost once");
            // Single throws unless there is exactly one record, so a training that reports its end
            // twice fails here, as does one that never reports it.
            var record = Manager.ClearedTrainings.Single();
            game.Check(TutorialTable.GetTableRow((int)record.TutorialType) != null && SpeechTableTable.GetTableRow(record.ClearMessageKey) != null);
        });

    /// <summary>These trainings depend on timing, so the bot plays them with a human's reaction time.</summary>
    [Journeys]
    private static IEnumerable<Journey> Ordinary_reflexes_are_enough() =>
        from type in new[]
        {
            kTrainingOstrich, kTrainingStunBullet, kTrainingRainCloud, kTrainingKersplash, kTrainingScuba, kTrainingTeamPurify, kTrainingShockwave,
            kTrainingBananaTrap, kTrainingCharge,
        }
        select new Journey(new("Trainings"), $"Reacts_late_in_{$"{type}"[1..]}", game =>
        {
            // FailsOnce is off so that Losses counts just the attempts lost through the delay of
            // 0.4 seconds. Two of them are accepted, a third fails the journey.
            var bot = game.PlayAlone(type, new(game) { Reaction = 0.4f, FailsOnce = false, ShootsLines = false, ShootsTasks = false });
            game.Check(bot.Losses <= 2, $"it is cleared with few losses, not {bot.Losses}");
        });

    /// <summary>Checks that a lesson still works after the player has pressed random keys.</summary>
    [Journeys]
    private static IEnumerable<Journey> Playing_about_spoils_no_lesson() =>
        from lesson in new[]
        {
            (Type: kTrainingGinseng, Seed: 5), (Type: kTrainingScuba, Seed: 11), (Type: kTrainingHippo, Seed: 22), (Type: kTrainingArrow, Seed: 1),
            (Type: kTrainingGhost, Seed: 2),
        }
        select new Journey(new("Trainings"), $"Plays_about_in_{$"{lesson.Type}"[1..]}", game =>
            game.PlayAlone(lesson.Type, new(game) { Whims = new Random(lesson.Seed), FailsOnce = false, ShootsLines = false, ShootsTasks = false }));

    /// <summary>Here the bot takes so long that both urchins are gone before their exercises begin.</summary>
    [Journey("Trainings")]
    private static void Slow_players_find_their_urchins_again(Driver game) =>
        game.PlayAlone(kTrainingSpike, new(game) { Whims = new Random(208), Reaction = 0.3f, FailsOnce = false, ShootsLines = false, ShootsTasks = false });

    /// <summary>The player has only one bubble. If they could place it beside the marked cell, the lesson would never go on.</summary>
    [Journeys]
    private static IEnumerable<Journey> Bubble_can_only_be_placed_where_the_lesson_needs_it() =>
        from type in new[] { kTrainingGlove, kTrainingAdvanced, kTrainingShoes }
        from frame in new[] { 13, 14 } // the last ones in which a player who runs is on the cell
        select new Journey(new("Trainings"), $"Presses_on_the_run_in_{$"{type}"[1..]}_after_{frame}_frames", game =>
            game.PlayAlone(type, new(game) { PressesOnTheRun = frame, FailsOnce = false, ShootsLines = false, ShootsTasks = false }));

    /// <summary>
    /// Lets a computer player of level 4, 5 or 6 take over the trainee's part in the last fight,
    /// and checks that the rival is beaten within a set time. A rival who could dodge for ever
    /// would make the lesson endless.
    /// </summary>
    [Journeys]
    private static IEnumerable<Journey> Rival_who_only_dodges_is_trapped_in_time() =>
        from level in new[] { 4, 5, 6 }
        select new Journey(new("Trainings"), $"Computer_player_{level}_wins_the_fight_in_TrainingGinseng", game =>
        {
            using var script = ModeTrainingJourneys.Begin(game, kTrainingGinseng);
            var (bot, lesson) = (new PlayerBot(game) { FailsOnce = false, ShootsLines = false, ShootsTasks = false }, script.GameCon);
            // The bot plays the lesson up to the fight and then stops. Fight has to be a constant,
            // because it is used inside patterns here and below.
            bot.PlayUntil(static () => OpenRequest.Current is GoalRequest { What: Fight });
            // The computer player gets Players[0], the trainee, while the rival is the last in the
            // list, whose death ends the loop.
            lesson.CreateAIView(lesson.Players[0], type: 1, level, level);
            // The limit counts on the game logic's own clock, so the speed of the machine that
            // runs the journey has no influence on it.
            var end = lesson.GameLogic.CurrentTime + 120;
            while (lesson.Players[^1].State is not Player.PlayerDeadState)
            {
                game.Check(lesson.GameLogic.CurrentTime < end);
                // Only the computer player fights. The bot takes the ginseng again after a lost attempt.
                if (OpenRequest.Current is GoalRequest { What: not Fight } asked)
                    bot.PlayUntil(() => OpenRequest.Current != asked);
                else
                    game.Run();
            }
        });

    /// <summary>
    /// Runs whole trainings with the team colour fixed and checks that the trainee is in team 0 and
    /// can still reach the end. The range in the journey's name cuts off the leading k:
    /// kTrainingHippo becomes Keeps_own_colour_in_TrainingHippo.
    /// </summary>
    [Journeys]
    private static IEnumerable<Journey> Vop_can_play_for_the_first_team() =>
        from type in new[] { kTrainingDummyBomb, kTrainingHippo, kTrainingOverheat, kTrainingInvisibleRobe }
        select new Journey(new("Trainings"), $"Keeps_own_colour_in_{$"{type}"[1..]}", game =>
        {
            game.Prepare();
            (game.ShootsNewScreens, DevicePreferences.Instance.IsTeamColorFixed) = (false, true);
            using var script = (MatchScript)TutorialScript.Factory.Create(ModeTrainingJourneys.ScriptOf(type), type);
            var bot = new PlayerBot(game) { FailsOnce = false, ShootsLines = false, ShootsTasks = false };
            // The script is both the owner and the source of the routine. It has to be started
            // before the bot plays, since the requests that the bot answers come from it.
            script.StartRoutine(script.Run());
            bot.PlayUntil(static () => OpenRequest.Current is GoalRequest);
            // The team is checked only once a goal is open, because by then the match and its
            // player exist.
            game.Equal(0, script.GameCon.GameLogic.MyPlayer!.Team);
            bot.PlayUntil(() => script.IsEnded);
        });

    /// <summary>
    /// Clears the same training twice with a new start in between. The first time brings the
    /// closing line and 100 coins; the second brings neither, so the total stays at coins + 100 and
    /// doesn't reach coins + 200.
    /// </summary>
    [Journey("Tutorials")]
    private static void Training_pays_at_its_first_clear_only(Driver game)
    {
        game.LogIn();
        game.Until(() => GameStageLobby.Instance.IsIdle);
        var coins = Coins();
        var first = Clear(game);
        game.Check(first.Asked.Contains("TRAINING:MSG_REMOTEBOMB_SCRIPT_7") && Manager.IsTutorialCleared(Freezer));
        game.Equal(coins + 100, Coins());

        // After the new start the flag can't come from the memory of the old client, so the check
        // shows that the clear was stored.
        game.Relaunch();
        game.Until(() => GameStageLobby.Instance.IsIdle);
        game.Check(Manager.IsTutorialCleared(Freezer));
        game.Check(!Clear(game).Asked.Contains("TRAINING:MSG_REMOTEBOMB_SCRIPT_7"));
        game.Equal(coins + 100, Coins());
    }

    /// <summary>
    /// Answers the question once with Cancel and once with Confirm. After Cancel the training must
    /// go on with a running clock; after Confirm the lobby comes, with no record of a clear and
    /// nothing left on the screen.
    /// </summary>
    [Journey("Tutorials")]
    private static void Leaving_a_training_asks_first_and_leaves_nothing_behind(Driver game)
    {
        game.EnterLobby();
        game.StartTraining(Freezer);
        new PlayerBot(game).PlayUntil(static () => OpenRequest.Current is GoalRequest);
        game.Click("TopUserInfo/Back");
        game.See("TRAINING:MSG_RETURN_CONFIRM");
        game.Click("OkCancel/Cancel");
        game.Check(Manager.IsTraining && !game.Host.Clock.IsPaused);
        game.Click("TopUserInfo/Back");
        game.Click("OkCancel/Confirm");
        game.UntilStage(StageEnum.kLobby);
        game.Equal(0, Manager.ClearedTrainings.Count);
        game.CheckTidy();
        game.See(UISlotType.kGlobal_TopUserInfo);
    }

    /// <summary>
    /// Tries to leave in the short time between the end of the match and the way back to the lobby.
    /// No question is answered here, and the record must still be there afterwards, because the
    /// reward depends on it.
    /// </summary>
    [Journey("Tutorials")]
    private static void Cleared_training_cannot_be_left_without_its_reward(Driver game)
    {
        game.EnterLobby();
        game.StartTraining(Freezer);
        var bot = new PlayerBot(game) { FailsOnce = false, ShootsLines = false, ShootsTasks = false };
        // The pattern also fails quietly while no script runs or another kind of script does, so
        // it can be asked at each step from the start.
        bot.PlayUntil(static () => GameStageTutorial.Instance.TutoScriptInRun is MatchScript { GameCon.IsOver: true });
        game.Key(Key.Escape);
        game.Click("TopUserInfo/Back");
        game.UntilStage(StageEnum.kLobby);
        game.Equal(Freezer, Manager.ClearedTrainings.Single().TutorialType);
    }

    /// <summary>
    /// Leaves a task undone to see the help come in two stages, then finishes it, and at last
    /// checks on which side of the screen there is room for speech.
    /// </summary>
    [Journey("Tutorials")]
    private static void Slow_trainee_is_helped_and_sees_what_is_talked_about(Driver game)
    {
        game.Prepare();
        game.ShootsNewScreens = false;
        using var script = (MatchScript)TutorialScript.Factory.Create(ModeTrainingJourneys.ScriptOf(kDumplingBasic), kDumplingBasic);
        var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
        script.StartRoutine(script.Run());
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest);
        // The bot isn't asked to play during these waits, so the task stays open. The help must be
        // visible after 5.5 seconds and the encouragement after 10.5.
        game.Run(5.5f);
        game.See(TutorialKeys.Text("TUTORIAL_1:MISSION_TITLE_1"));
        game.Shot("helped");
        game.Run(5);
        game.See("TUTORIAL:MSG_ENCOURAGE");
        game.Shot("encouraged");
        bot.PlayUntil(static () => OpenRequest.Current is not GoalRequest);
        game.Shot("done");
        game.Check(!game.IsShown("Objective"), "a completed task disappears at once");

        bot.PlayUntil(static () => OpenRequest.Current is ConfirmRequest { What: "TRAINING:MSG_DUMPLING_BASIC_5" });
        var (match, me) = (script.GameCon, script.GameCon.GameLogic.MyPlayer!);
        // The room for speech depends on where the player stands: in column 5 there is room at the
        // top for row 1, but none for row 7. A short run after each move lets the match take in
        // the new position before the value is read.
        foreach (var (row, isAbove) in new[] { (1, true), (7, false) })
        {
            match.SetPosition(me, (5, row));
            game.Run(0.3f);
            game.Equal(isAbove, match.HasRoomForSpeechAtTop);
        }
    }

    /// <summary>
    /// Follows the text of a task through a change from keys to mouse and back. Both lessons ask
    /// for a skill, which has a key and also a button on the screen.
    /// </summary>
    [Journey("Tutorials")]
    private static void Tasks_name_keys_and_show_the_buttons_to_a_player_with_the_mouse(Driver game)
    {
        game.Prepare();
        game.ShootsNewScreens = false;
        foreach (var (lesson, task) in new[] { (kTrainingShield, "TUTORIAL_1:MISSION_TITLE_34"), (kTrainingShockwave, "TUTORIAL_1:MISSION_TITLE_33") })
        {
            using var script = (MatchScript)TutorialScript.Factory.Create(ModeTrainingJourneys.ScriptOf(lesson), lesson);
            var bot = new PlayerBot(game) { FailsOnce = false, ShootsLines = false, ShootsTasks = false };
            script.StartRoutine(script.Run());
            // The key of the task is a variable here and can't stand in the pattern itself, so it
            // is first bound to a name and then compared.
            bot.PlayUntil(() => OpenRequest.Current is GoalRequest { What: var what } && what == task);
            var byKey = game.Find("Objective").Text;
            // One press and release of the pointer is enough to make the client treat the player
            // as one with a mouse. The text has to be read before and after it, since the same
            // label is rewritten.
            game.PressPointer();
            game.Release();
            var byMouse = game.Find("Objective").Text;
            game.Shot($"{lesson}");
            game.Check(!byKey.Contains(Picture) && byMouse.Contains(Picture), $"a picture replaces the key: {byKey}, {byMouse}");
            // Any use of the keyboard should bring the key's name back, so the text must be equal
            // to the first one, character by character.
            game.Key(Key.Q);
            game.Equal(byKey, game.Find("Objective").Text);
        }
    }

    /// <summary>
    /// With the left-handed layout the marked button lies near the left edge, where the name of its
    /// key could stick out of the window. The setting is made before the script is created, so the
    /// lesson starts with it.
    /// </summary>
    [Journey("Tutorials")]
    private static void Mark_of_a_button_on_the_left_names_its_key_inside_the_window(Driver game)
    {
        game.Prepare();
        game.ShootsNewScreens = false;
        DevicePreferences.Instance.InterfaceHandedType = DevicePreferences.EHandedType.kLeftHanded;
        using var script = (MatchScript)TutorialScript.Factory.Create(ModeTrainingJourneys.ScriptOf(kTrainingShield), kTrainingShield);
        script.StartRoutine(script.Run());
        new PlayerBot(game) { ShootsLines = false, ShootsTasks = false }.PlayUntil(static () => OpenRequest.Current is GoalRequest);
        game.Run(0.5f);
        game.Shot("mark");
        var key = Looks.AreaOf(game.Host.Root.Find<GuideMark>()!.Key!.Object);
        // The canvas has its origin in the middle, so its left edge is at minus half the width.
        // With a width of 1280, the name would have to start to the right of -640.
        game.Check(key.Min.X > -game.Host.Screen.CanvasSize.X / 2, $"the key's name is at {key}");
    }

    /// <summary>
    /// Ends the session while both the speech and the question about leaving are open, which is the
    /// state with the most to clean up. The launcher must then come up tidy, without a tutorial
    /// that still counts as running.
    /// </summary>
    [Journey("Tutorials")]
    private static void Session_that_ends_in_a_training_frees_the_tutorials(Driver game)
    {
        game.EnterLobby();
        game.StartTraining(Freezer);
        game.See(UISlotType.kGuide_SpeechUI);
        game.Click("TopUserInfo/Back");
        NetworkUIComponent.ReturnToLauncher();
        game.UntilStage(StageEnum.kLaunch);
        game.CheckTidy();
    }

    [Journey("Tutorials")]
    private static void Flags_count_from_one_across_words_and_what_has_no_row_is_cleared(Driver game)
    {
        game.Prepare();
        (long[] Flags, int Id, bool IsCleared)[] cases =
        [
            ([long.MinValue], 64, true), ([long.MaxValue], 64, false), ([0, 1], 65, true), ([-1], 65, false), ([], 0, true), ([], 500, true), ([-1], 1, false),
        ];
        // Id n is bit (n - 1) % 64 of word (n - 1) / 64. So 64 is the sign bit of the first word,
        // set in long.MinValue and missing in long.MaxValue, and 65 is bit 0 of the second, which
        // [-1] doesn't have. Ids 0 and 500 count as cleared without any flag, while id 1 doesn't
        // even when all 64 bits are set.
        foreach (var (flags, id, isCleared) in cases)
        {
            DataManager.User.ServerData.TutorialFlags.Value = [.. flags];
            // The id stands on both sides only to name the case in the message when the comparison
            // fails.
            game.Equal((id, isCleared), (id, Manager.IsTutorialCleared(id)));
        }
    }

    /// <summary>
    /// Reads the balance anew at each call, so a caller has to keep the earlier value itself to
    /// compare the two.
    /// </summary>
    private static long Coins() => DataManager.User.ServerData.Virir.Value;

    /// <summary>
    /// Needs an idle lobby. Plays the training until the lobby is back, settles the result there
    /// and returns the bot, whose Asked tells the caller which lines were shown on the way.
    /// </summary>
    private static PlayerBot Clear(Driver game)
    {
        var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
        game.StartTraining(Freezer);
        bot.PlayUntil(static () => GameStageContainer.Instance.CurrentStage == StageEnum.kLobby);
        // Coming back to the lobby only leaves a record. This routine deals with it, and the bot
        // has to go on playing meanwhile, because the routine may wait for answers.
        var menu = GameStageLobby.Instance.StartRoutine(Trainings.ResolveCleared());
        bot.PlayUntil(() => menu.IsDone);
        game.CheckTidy();
        return bot;
    }
}
