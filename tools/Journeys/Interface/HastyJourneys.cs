using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Journeys.Lobby;
using Kiv.Protocol;
using Kiv.Server;

namespace Kiv.Journeys.Interface;

/// <summary>Tests presses that come faster than the screen changes.</summary>
internal static class HastyJourneys
{
    [Journey("Interface")]
    private static void Presses_in_the_frame_that_leaves_a_stage_are_lost(Driver game)
    {
        game.EnterLobby();
        game.Click("Lobby/Practice");
        game.ClickInOneFrame(game.Row(2), game.Find("TopUserInfo/Money1009"));
        game.UntilStage(StageEnum.kTrainingGround, atMost: 3);
        game.Check(UISceneManager.GetLastScene() is GameStage);

        game.Run(1);
        var back = Looks.AreaOf(game.Find("TopUserInfo/Back").Object).Center;
        game.Tell([.. game.ClickAt(back), .. game.ClickAt(back), new KeyEvent(Key.Escape, IsDown: true), new KeyEvent(Key.Escape, IsDown: false)]);
        game.UntilStage(StageEnum.kLobby, atMost: 3);
        game.See(UISlotType.kPractice);
    }

    [Journey("Interface")]
    private static void Escape_before_the_mouse_button_is_released_cancels(Driver game)
    {
        game.Hands = Hands.Mouse;
        game.EnterLobby(build: static me => me.Rich());
        game.Click("DailyShopOpen");
        game.Click("DailyShopPopup/Refresh");
        game.Press("OkCancelMessageBox/Confirm");
        var coins = DataManager.User.ServerData.Virir.Value;
        // In a slow frame, all of this comes at once.
        ((HeadlessPlatform)game.Host.Platform).Events.AddRange(new KeyEvent(Key.Escape, IsDown: true), new KeyEvent(Key.Escape, IsDown: false));
        game.Release();
        game.Run(1);
        game.Check(game.IsShown(UISlotType.kLobby_DailyShopPopup) && !game.IsShown(UISlotType.kGlobal_OkCancelMessageBox));
        game.Equal(coins, DataManager.User.ServerData.Virir.Value);
    }

    [Journey("Interface")]
    private static void A_double_click_on_the_plaza_joins_it_once(Driver game)
    {
        game.EnterLobby();
        game.Server.Network.Latency = TimeSpan.FromMilliseconds(200);
        game.Click("Lobby/Plaza");
        game.PressPointer();
        game.Release();
        game.UntilStage(StageEnum.kPlaza);
        game.Run(1);
        var seen = game.Server.AddPlayer("Ann").Succeed<SCPlazaJoin>(new CSPlazaJoin()).users;
        game.Check(seen.Exists(static user => user.open_id == Social.SocialDriver.MyId));
    }

    [Journey("Interface")]
    private static void A_short_notice_can_be_read_while_the_player_goes_on(Driver game)
    {
        game.EnterLobby();
        Shared1LineMessagePopup.Instance.AddTask(new string('a', 100), 0.5f);
        game.Run(0.7f);
        game.Click("Lobby/Practice");
        game.See(UISlotType.kPractice);
        game.Check(game.IsShown(UISlotType.kGlobal_MessageBox));
    }

    [Journey("Interface")]
    private static void The_program_ends_while_a_count_is_typed(Driver game)
    {
        game.EnterLobby(build: static account => account.With(6011002, 50).Inventory.Edit(6011002).Grade = 1);
        game.Click("CoreLabOpen");
        game.Click("ToggleBtn_02");
        game.Click("CoreLaboratory/Grind");
        game.Type("GrindingPopup/CountInput", "7");
        game.Relaunch();
    }
}
