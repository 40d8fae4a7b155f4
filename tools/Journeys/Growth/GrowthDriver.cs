using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Server;
using Kiv.Simulation.Players;

namespace Kiv.Journeys.Growth;

internal static class GrowthDriver
{
    public static InventoryData.Manager Owned => DataManager.Inventory;

    /// <summary>Clicks the row in a list whose record has this id.</summary>
    public static Place RowOf(this Driver game, ProxyData.ItemDataListField list, string name, int id)
    {
        game.Until(() => list.Value!.Exists(row => row.ContentsItemId == id), atMost: 2);
        var index = list.Value!.FindIndex(row => row.ContentsItemId == id);
        list.JumpDataIndex(index, centerFocusing: true);
        game.Run(0.1f);
        return game.Row(index, name);
    }

    public static T Open<T>(this Driver game, string button, UISlotType slot) where T : ProxyData
    {
        game.Click($"Lobby/{button}");
        game.See(slot);
        return KivUIs.Instance.FindProxyBySlotType<T>(slot)!;
    }

    public static void Leave(this Driver game)
    {
        game.Click("TopUserInfo/Back");
        game.Until(() => GameStageLobby.Instance.IsIdle, atMost: 3);
    }

    public static void ComeBack(this Driver game)
    {
        game.Relaunch();
        game.Until(() => GameStageLobby.Instance.IsIdle && !KivGameServerManager.Instance.IsWaitingReply);
    }

    /// <summary>Skips the animation for a new skill or core, and closes its window.</summary>
    public static void TakeResult(this Driver game, string shot)
    {
        game.Click("UpgradeResult/Skip");
        game.Run(1.2f);
        game.Shot(shot);
        game.Click("Button_OK_UpgradeResult");
    }

    public static void GrindAll(this Driver game, string shot)
    {
        game.Click("GrindingPopup/COMMON:WORD_MAX");
        game.Shot(shot);
        game.Click("GrindingPopup/Extract");
        game.Until(() => game.IsShown("GrindingResult/Ok"), atMost: 3);
        game.Shot("dust");
        game.Click("GrindingResult/Ok");
    }

    /// <summary>Starts a match from the lobby, and returns the player on the judge's board when it runs.</summary>
    public static Player StartMatch(this Driver game, Action? inRoom = null)
    {
        // Waits, since Enter starts no match right after a popup or the login.
        game.Run(3.5f);
        game.Click("Lobby/Play");
        game.UntilStage(StageEnum.kScoringMatchingRoom);
        inRoom?.Invoke();
        game.Click("Button_Ready");
        game.UntilStage(StageEnum.kGamePlay);
        game.Until(static () => Online.ServedMatch.Shown?.Presentation.IsActivated == true, atMost: 20);
        return Matches.JudgeOf(game.Server.Server, DataManager.User.ServerData.LoginID)!.Core.GetPlayerByUID(Online.ServedMatch.Core.MyPlayer!.UID)!;
    }
}
