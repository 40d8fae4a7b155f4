using System.Collections;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Engine.Scene;
using Kiv.Protocol;

namespace Kiv.Client.Lobby;

/// <summary>The lobby's part of the tutorials for new players.</summary>
public static class LobbyTutorials
{
    private const int GuideCoreLab = 23, EnterLobbyFirstTime = 74, EnterMatch = 82, EnterMatchReward = 84, Narration1 = 85, Narration2 = 86, Narration3 = 87;
    private const int LastGuidedLevel = 5;

    private static int Level => DataManager.User.ServerData.Level;

    /// <summary>Whether a tutorial may start by itself in the lobby now.</summary>
    public static bool Allows(int tutorial) => tutorial switch
    {
        EnterMatch => Level <= 2 && !IsCleared(EnterMatch) && !DataManager.User.CustomData.IsTutorialEnterMatchStarted,
        EnterMatchReward => !IsCleared(EnterMatch) && DataManager.User.CustomData.IsTutorialEnterMatchStarted,
        Narration1 => Level == 3 && !IsCleared(Narration1),
        Narration2 => !IsCleared(Narration2) && (Level == 4 || (Level >= 5 && IsCleared(Narration1))),
        Narration3 => !IsCleared(Narration3) && (Level == 5 || (Level >= 6 && (IsCleared(Narration2) || !IsCleared(GuideCoreLab)))),
        _ => false,
    };

    internal static void ReportFirstVisit()
    {
        if (!IsCleared(EnterLobbyFirstTime))
            KivGameServerManager.Instance.SendCSSCTutorialLog(new() { tutorial_id = EnterLobbyFirstTime, state = TutorialState.TUTORIAL_FINISH }, null);
    }

    /// <summary>A new player who hesitates is shown the Play button.</summary>
    internal static IEnumerator GuideToTeamMatchRoutine(GameStageLobby lobby, ProxyData_Lobby view)
    {
        yield return Wait.Seconds(3);
        // A guide may still be queued behind other popups.
        while (UISceneManager.IsTutorialRunning() || !lobby.IsIdle)
            yield return null;
        view.ActiveMatchGuideEffect.Value = Level <= LastGuidedLevel;
    }

    private static bool IsCleared(int tutorial) =>
        (DataManager.User.ServerData.TutorialFlags.Value.ElementAtOrDefault((tutorial - 1) / 64) >> ((tutorial - 1) % 64) & 1) != 0;
}
