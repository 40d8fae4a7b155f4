using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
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
