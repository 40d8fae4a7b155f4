using Kiv.Client.Models;
using Kiv.Client.MonsterMode.Run;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Engine.Input;
using Kiv.Server.MonsterMode;
using Kiv.Server.Testing;
using Kiv.Simulation.MonsterMode;
using static Kiv.Client.Ui.Framework.Root.UISlotType;

namespace Kiv.Journeys.MonsterMode;

/// <summary>Client and server agree from the first room to the payout, whatever the server draws.</summary>
internal static class WholeChapterJourneys
{
    [Journey("MonsterChapter")]
    private static void Clears_the_first_chapter_and_is_paid(Driver game)
    {
        game.LogIn(account => account.AtLevel(20).Inventory.Grant(GoldenKeys.Item, 20));
        var server = KivGameServerManager.Instance;
        server.SendCSSCShowMonsterModeInfo(_ => server.SendCSSCMMEnterGame(1, null, _ => GameStageMMInGame.Enter()));
        game.UntilStage(StageEnum.kMMInGame);
        game.UntilRoom();
        while (!game.Launcher.Run!.IsOver)
        {
            game.ClearRoom();
            game.Run(1);
            foreach (var npc in game.Room.Things.OfType<MMNPC>().ToArray())
                Meet(game, npc);
            game.TakeStairs();
        }
        game.See("MM_POPUP:WORD_CLEARED");
        game.Run(3);
        game.Shot("paid");
        game.Click("Okay");
        game.Equal((2, 0), (DataManager.MMUser.ServerData.MaxChapter.Value, DataManager.MMUser.ServerData.CurrentChapter.Value));
    }

    private static void Meet(Driver game, MMNPC npc)
    {
        game.WalkTo(npc.Position, () => game.Room.Prompt != null || npc.IsLeaving || npc.IsGone);
        game.Run(0.6f);
        if (game.IsShown(kMMIngame_BlackMarket))
            game.Click("BlackMarket/Close");
        else
        {
            game.Key(Key.Right);
            game.Key(Key.Return);
        }
        game.Until(() => game.Room.Prompt == null && !game.Host.Clock.IsPaused);
    }
}
