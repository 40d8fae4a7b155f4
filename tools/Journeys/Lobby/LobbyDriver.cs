using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Protocol;
using Kiv.Server;

namespace Kiv.Journeys.Lobby;

/// <summary>Replaces a screen of the lobby, and records what it was asked to show.</summary>
internal sealed class StandIn : StageImpl
{
    public List<LobbyRequest> Requests { get; } = [];

    public override void Open(StageContext? context) => Requests.Add((LobbyRequest)context!);
}

internal static class LobbyDriver
{
    public static GameStageLobby TheLobby => GameStageLobby.Instance;
    public static EMatchingStateType SearchState => TheLobby.Matching.State;

    /// <summary>Logs in as a player to whom the whole lobby is open, and waits until it has nothing more to show or ask.</summary>
    public static void EnterLobby(this Driver game, int level = 14, Action<Account>? build = null)
    {
        game.LogIn(account =>
        {
            if (level > 1)
                account.AtLevel(level);
            account.WithTutorialsDone();
            build?.Invoke(account);
        });
        game.Until(() => TheLobby.IsIdle && !KivGameServerManager.Instance.IsWaitingReply);
    }

    /// <summary>
    /// Lets somebody join the player's search. A player who is alone with computer players isn't asked to accept the match.
    /// </summary>
    public static void AddRival(this Driver game)
    {
        game.Until(static () => SearchState == EMatchingStateType.kSearchRoom);
        // Beginners are offered other modes than experienced players.
        var rival = game.Server.AddPlayer("Rival", static account => account.AtLevel(DataManager.User.ServerData.Level));
        rival.Send(new CSJoinMatch { game_mode = TheLobby.Matching.GameMode });
    }

    public static void Push(this Driver game, object message)
    {
        game.WithAccount(account => account.Push(message));
        game.Run(0.3f);
    }

    public static Dictionary<ELobbyScreen, StandIn> StandInForAllScreens()
    {
        var screens = Enum.GetValues<ELobbyScreen>().ToDictionary(screen => screen, _ => (StandIn)TheLobby.Object.Add(new StandIn()));
        foreach (var (role, screen) in screens)
            TheLobby.Screens.Add(role, screen);
        return screens;
    }
}
