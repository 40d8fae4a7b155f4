using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Engine.Input;
using Kiv.Journeys.Lobby;
using static Kiv.Client.Tutorials.ETutorialType;
using static Kiv.Journeys.Tutorials.TutorialDriver;

namespace Kiv.Journeys.Tutorials;

internal static class FirstRunJourneys
{
    private static StageEnum Stage => GameStageContainer.Instance.CurrentStage;

    [Journey("Tutorials")]
    private static void New_player_walks_within_ten_seconds_and_plays_on_to_the_lobby(Driver game)
    {
        Begin(game);
        var start = game.Host.Clock.Time;
        game.Shot("loading");
        game.Run(2.2f);
        game.Shot("others at play");
        game.See("TUTORIAL_1:SCRIPT1_NEW", atMost: 10);
        game.Run(0.6f);
        game.Shot("first line");
        game.See(TutorialKeys.Text("TUTORIAL:MISSION_MOVE"));
        game.Check(game.Host.Clock.Time - start < 10 && !KivGameServerManager.Instance.IsLoggedIn);

        var bot = new PlayerBot(game);
        bot.PlayUntil(() => game.View.Shows("TUTORIAL_1:WORD_ENDING"));
        game.Check(!bot.Asked.Contains("TUTORIAL_1:POPUP_1_TITLE") && Manager.IsTutorialCleared(kTutorial1) && Manager.IsTutorialCleared(kTraining1));
        game.Run(1.5f);
        game.Shot("ending");
        game.UntilStage(StageEnum.kLogin);
        game.Run(0.8f);
        game.Shot("title");
        game.Until(() => !game.IsShown(UISlotType.kGuide_WrapperUI));
        game.CheckTidy();
        game.SignUp();
        game.Relaunch();
    }

    [Journey("Tutorials")]
    private static void First_tutorial_is_skipped_by_keys_and_comes_again_only_after_a_crash(Driver game)
    {
        Begin(game);
        game.See("TUTORIAL:WORD_SKIP");
        game.Restart();
        game.UntilStage(StageEnum.kTutorial);
        game.See("TUTORIAL:WORD_SKIP");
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
        game.Server.Network.Cut();
        var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
        bot.PlayUntil(static () => Stage != StageEnum.kTutorial);
        game.Check(Manager.IsTutorialCleared(kTutorial1));
        game.Until(() => !game.IsShown(UISlotType.kGuide_WrapperUI));
        game.SignUp();
    }

    [Journey("Tutorials")]
    private static void Played_again_as_a_training_it_has_pages_and_no_skip(Driver game)
    {
        game.EnterLobby();
        game.Host.Preferences.Set(TutorialManager.ClearedKey(kTutorial1), "");
        game.Click("Lobby/Practice");
        game.Row(1).Click();
        game.Row(0, "Categories").Click();
        game.Row(0, "Trainings").Click();
        game.Shot("menu");
        game.Click("TrainingBtn");
        game.UntilStage(StageEnum.kTutorial);
        game.ShootsNewScreens = false;
        var bot = new PlayerBot(game) { ShootsTasks = false };
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest);
        game.Check(!game.IsShown("Skip"));
        bot.PlayUntil(static () => Stage == StageEnum.kLobby);
        game.Equal(5, bot.Asked.Count(static asked => asked.Contains("POPUP")));
        game.Until(() => game.IsShown(UISlotType.kTrainingMenu_Main) && !game.IsShown(UISlotType.kGuide_WrapperUI));
        game.Check(Manager.IsTutorialCleared(kTraining1));
        game.CheckTidy();
    }

    private static void Begin(Driver game)
    {
        (game.ShowsTutorials, game.ShootsNewScreens) = (true, false);
        game.Launch();
        game.UntilStage(StageEnum.kTutorial);
    }
}
