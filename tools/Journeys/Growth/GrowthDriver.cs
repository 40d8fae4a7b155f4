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

    /// <summary>Clicks the row of a list by the id of its record.</summary>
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

    /// <summary>Skips the show of a skill or a core, and closes it.</summary>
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

    /// <summary>Plays from the lobby until the match runs, and returns the judge's player.</summary>
    public static Player StartMatch(this Driver game, Action? inRoom = null)
    {
        // Right after a popup or the login, Enter starts no match.
        game.Run(3.5f);
        game.Click("Lobby/Play");
        game.Click("MatchingConfirm/Accept");
        inRoom?.Invoke();
        game.Click("Button_Ready");
        game.UntilStage(StageEnum.kGamePlay);
        game.Until(static () => Online.ServedMatch.Shown?.Presentation.IsActivated == true, atMost: 20);
        return Matches.JudgeOf(game.Server.Server, DataManager.User.ServerData.LoginID)!.Core.GetPlayerByUID(Online.ServedMatch.Core.MyPlayer!.UID)!;
    }
}
