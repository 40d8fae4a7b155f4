/*
 * Raises one account through several levels, relaunching the client each time, and checks that the
 * buttons of the lobby are present at all of them and that only the locks change.
 */
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Journeys.Tutorials;
using Kiv.Server;
using static Kiv.Journeys.Lobby.LobbyDriver;

namespace Kiv.Journeys.Lobby;

internal static class PlaceJourneys
{
    [Journey("Lobby")]
    private static void Every_place_stands_in_the_lobby_from_the_first_day(Driver game)
    {
        (string Button, int Level)[] places =
        [
            ("CharacterChange", 3), ("SkillOpen", 1), ("PetOpen", 4), ("CoreLabOpen", 5), ("ClubOpen", 6), ("Pass", 3), ("TreasureIslandOpen", 6),
        ];
        string[] others = ["Shop", "Friends", "Ranking", "Button_Gacha", "Plaza", "GrowthGuideButton", "NewbieQuestButton"];
        (game.ShowsEvents, game.ShowsSeasons) = (true, true);
        game.LogIn();
        foreach (var level in new[] { 1, 3, 5, 10, 30 })
        {
            game.WithAccount(account => account.AtLevel(level));
            // The level is changed on the account, so the client has to start again to log in with
            // it.
            game.Relaunch();
            game.PassEntryPopups();
            game.Run(2);
            game.Shot($"level {level}");
            game.Equal("", string.Join(' ', places.Select(static place => place.Button).Concat(others).Where(place => !game.IsShown($"Lobby/{place}"))));
            foreach (var (button, opensAt) in places)
            {
                // The lock goes at the level itself: at level 3 the Pass has none, while PetOpen
                // still says "Lv. 4".
                game.Equal(level < opensAt, game.Find($"Lobby/{button}").Text.Contains($"Lv. {opensAt}"), $"{button} has its lock at level {level}");
                // Trying the locks once is enough, and at level 1 all but SkillOpen have one.
                if (level != 1 || opensAt == 1)
                    continue;
                game.Click($"Lobby/{button}");
                game.See(UISlotType.kGlobal_ContentLockedPopup, atMost: 1);
                game.Key(Key.Escape);
                game.Until(static () => TheLobby.IsIdle);
            }
        }
    }
}
