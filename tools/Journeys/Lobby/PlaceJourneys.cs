using Kiv.Client.Lobby;
using Kiv.Engine.Input;
using Kiv.Server;
using static Kiv.Journeys.Lobby.LobbyDriver;

namespace Kiv.Journeys.Lobby;

internal static class PlaceJourneys
{
    [Journey("Lobby")]
    private static void Every_place_stands_in_the_lobby_from_the_first_day(Driver game)
    {
        (game.ShowsEvents, game.ShowsSeasons) = (true, true);
        game.LogIn();
        foreach (var level in new[] { 1, 3, 5, 10, 30 })
        {
            game.WithAccount(account => account.AtLevel(level));
            game.Relaunch();
            for (game.Run(1); !TheLobby.IsIdle; game.Run(1))
                game.Key(Key.Escape);
            game.Run(2);
            game.Shot($"level {level}");
        }
    }
}
