/*
 * Plays room 10 to its end with the bot's decisions turned into key presses, then checks that the
 * result doesn't close by a key from the fight. Each turn of the loop is one frame: think, steer,
 * answer a prompt or use the skill, and advance. Answer is shared with FirstEveningJourneys.
 */
using Kiv.Client.MonsterMode;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Journeys.MonsterMode;

/// <summary>Plays a run with keys only, also in the windows, so that no player needs the mouse. The bot decides what to press.</summary>
internal static class KeyboardRunJourneys
{
    [Journey("MonsterKeys")]
    private static void Clears_the_end_of_a_chapter_by_keys(Driver game)
    {
        game.Prepare();
        MMGameLauncher.Create(new() { StageID = 10, Seed = 5 }).Begin();
        var (run, held) = (game.Launcher.Run!, new HashSet<Key>());
        var bot = new MMBot(run);
        // The hero gets these before the first frame; a number listed again is added again.
        foreach (var addOn in (int[])[10101, 10101, 10101, 10201, 60101, 60201, 30301, 41001, 40701, 40701, 40701, 20101, 20101, 20101])
            game.Hero.AddNewAddOn(addOn);
        var nextShot = 2f;
        for (var frame = 0; !game.IsShown(UISlotType.kMMResult_Popup); frame++)
        {
            game.Check(frame < 60 * 180, "the run ends");
            var input = run.Prompt == null ? bot.Think() : default;
            game.Steer(input.Move.Unit(), 0.35f, held);
            if (run.Prompt is { } prompt)
                Answer(game, prompt);
            else if (input.Skill && game.Hero.Skill!.IsReady)
                game.Key(Key.Space);
            // The sum grows only when a shot is due. Shots come after 2, 8 and so on up to 50
            // seconds; at 56 the sum becomes 62 and the condition fails.
            if (frame / 60f > nextShot && (nextShot += 6) < 60)
                game.Shot($"second {frame / 60}");
            game.Run();
        }
        game.See("MM_POPUP:WORD_CLEARED");
        game.Equal("10", game.Find("StageLevelLabel").Text);
        // This press still belongs to the fight.
        game.Press(Key.Return);
        game.Release(Key.Return);
        game.Run(0.8f);
        game.See("MM_POPUP:WORD_CLEARED");
        game.Key(Key.Return);
        game.Until(() => game.Launcher.GameResult == MMGameLauncher.EGameResultType.kCleared, 1);
    }

    internal static void Answer(Driver game, MMPrompt prompt)
    {
        game.Run(0.8f);
        game.Key(Key.Right);
        game.Shot(prompt.GetType().Name);
        // At the trader, Return would show a ware.
        game.Key(prompt is MMBlackMarketPrompt ? Key.Escape : Key.Return);
        // Another prompt may follow at once, so the wait is for a different one, not for none.
        game.Until(() => game.Room.Prompt != prompt, 6);
        // The wheel's window can outlast its prompt and would cover the next keys.
        game.Until(() => !game.IsShown(UISlotType.kMMIngame_RewardRoulette));
    }
}
