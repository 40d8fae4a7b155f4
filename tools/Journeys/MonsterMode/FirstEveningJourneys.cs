/*
 * Takes an account of level 4 through a lost run, the screens for training and equipment, and into
 * a second run. The way into the mode comes from MonsterLobbyJourneys. Play then moves the game on
 * frame by frame with an inattentive bot, and leaves prompts other than the revival to
 * KeyboardRunJourneys.Answer.
 */
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Server;
using Kiv.Simulation.MonsterMode;
using static Kiv.Journeys.MonsterMode.MonsterLobbyJourneys;

namespace Kiv.Journeys.MonsterMode;

/// <summary>Plays the first visit as a newcomer does: a run that ends in a defeat, its rewards, an upgrade, and the next run.</summary>
internal static class FirstEveningJourneys
{
    [Journey("MonsterEvening")]
    private static void Fights_falls_gets_stronger_and_tries_again(Driver game)
    {
        game.LogIn(static account => account.AtLevel(4));
        SwitchMode(game);
        game.Run(1);
        game.Shot("arrived");
        Enter(game);
        game.Check(game.Room.Monsters.Count > 0, "the first room has something to shoot at");
        Play(game);
        game.Run(2.1f);
        game.Shot("paid");
        game.Key(Key.Return);
        game.Run(1);
        // How much the bot earns isn't fixed, so the window for a new level may or may not come.
        if (game.IsShown("LevelUp/OnConfirm"))
            game.Click("LevelUp/OnConfirm");
        game.UntilStage(StageEnum.kMMLobby);
        game.Run(1);
        game.Shot("back in the lobby");
        game.Click("Growth");
        game.Run(1);
        game.Shot("training");
        game.Click("TopUserInfo/Back");
        game.Click("Equipment");
        game.Run(1);
        game.Shot("equipment");
        game.Click("TopUserInfo/Back");
        Enter(game);
        game.Check(game.Room.Monsters.Count > 0);
    }

    /// <summary>Plays like a beginner, until the result is shown.</summary>
    private static void Play(Driver game)
    {
        var (run, held, nextShot) = (game.Launcher.Run!, new HashSet<Key>(), 0.5f);
        var bot = new MMBot(run, attention: 0.05f);
        for (var frame = 0; !game.IsShown(UISlotType.kMMResult_Popup); frame++)
        {
            // At 60 frames a second this allows ten minutes, so a run that hangs fails instead of
            // looping forever.
            game.Check(frame < 60 * 600, "the run ends");
            game.Steer(run.Prompt == null ? bot.Think().Move.Unit() : default, 0.35f, held);
            // Revival is declined, and the question after it confirmed, so the run ends in the
            // defeat this evening needs.
            if (run.Prompt is MMRevivePrompt)
            {
                game.Run(2);
                game.Shot("fallen");
                game.Click("Revive_Popup/QuitGame");
                game.Click("OkCancelMessageBox/Confirm");
                game.Until(() => run.Prompt == null);
            }
            else if (run.Prompt is { } prompt)
                KeyboardRunJourneys.Answer(game, prompt);
            if (frame / 60f > nextShot)
            {
                game.Shot($"second {frame / 60}");
                // Shots come every 3 seconds in the first half minute and every 12 after it.
                nextShot += frame < 60 * 30 ? 3 : 12;
            }
            game.Run();
        }
        // Steering nowhere lets go of the keys that "held" still lists.
        game.Steer(default, 0.35f, held);
    }
}
