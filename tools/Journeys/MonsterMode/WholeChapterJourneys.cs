/*
 * Plays a whole chapter through the client's screens, clearing rooms, meeting everybody and taking
 * the stairs until the run is over, then compares the payment with the coins of the run.
 */
using Kiv.Protocol;
using static Kiv.Journeys.MonsterMode.MonsterLobbyJourneys;
using static Kiv.Protocol.MMObjectType;

namespace Kiv.Journeys.MonsterMode;

/// <summary>Checks that client and server agree from the first room to the payment, whatever the server draws.</summary>
internal static class WholeChapterJourneys
{
    [Journey("MonsterChapter")]
    private static void Clears_the_first_chapter_and_is_paid(Driver game)
    {
        Arrive(game);
        Enter(game);
        var met = new HashSet<MMObjectType>();
        while (!game.Launcher.Run!.IsOver)
        {
            game.ClearRoom();
            met.UnionWith(game.MeetEverybody());
            game.TakeStairs();
        }
        // Collected over all the rooms, since the journey doesn't know which room holds which of
        // the three.
        game.Check(met.IsSupersetOf([MMO_ROULETTE, MMO_ANGEL, MMO_DEVIL]));
        var coins = game.Launcher.Run!.Context.RedVirir;
        game.See("MM_POPUP:WORD_CLEARED");
        game.Run(2.1f);
        game.Shot("paid");
        game.Click("Okay");
        game.Click("LevelUp/OnConfirm");
        game.See("MM_LOBBY:MSG_NEW_CHAPTER");
        game.Equal($"{coins}", Balance(game, 1014));
    }
}
