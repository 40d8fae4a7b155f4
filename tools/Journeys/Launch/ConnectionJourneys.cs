/*
 * Checks how the client starts, loses its server and finds it again, and how it treats a player
 * whom the server keeps waiting or sends away. The journeys disturb the test server or the line,
 * wait for the message or stage that should follow, then restore things and expect the player to
 * get on. Several of them differ only in whether the player must return to the lobby directly or
 * by way of the launch stage. WriteHosts and Entry prepare the list of servers that the launcher
 * reads, so they come before the launch, and other journeys use them too.
 */
using System.Text.Json;
using Kiv.Client.Launch;
using Kiv.Client.Net;
using Kiv.Client.Platform;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Server;

namespace Kiv.Journeys.Launch;

internal static class ConnectionJourneys
{
    /// <summary>
    /// Buttons that lead on from an error or a login screen. When several are shown, the first in
    /// this order is clicked.
    /// </summary>
    private static readonly string[] WaysOn = ["LAUNCHER_RETRY", "OkMessageBox/Confirm", "OkMsgBox/Confirm", "OnGuxLogin"];

    /// <summary>
    /// Replaces the whole list, so entries from an earlier call do not remain.
    /// </summary>
    public static void WriteHosts(Driver game, params HostSetting[] hosts) =>
        File.WriteAllText(HostSetting.Factory.RuntimeJsonPath, JsonSerializer.Serialize(hosts));

    /// <summary>
    /// The driver completes the entry so that it leads to its own server. Callers vary the result
    /// by a with expression, for instance to change the port.
    /// </summary>
    public static HostSetting Entry(Driver game, string name = "Here") => game.WithServer(new() { Alias = name, RegionType = HostSetting.ERegionType.kAsia });

    [Journey("Launch")]
    private static void Without_a_server_the_launcher_says_so_and_tries_again(Driver game)
    {
        game.Server.Stop();
        game.Launch();
        game.Run(2);
        game.Shot("launcher");
        game.See("LAUNCHER:NO_RESPONSE_BY_CONNECTION", atMost: 15);
        game.Server.Start();
        game.Click("LAUNCHER_RETRY");
        game.SignUp();
    }

    [Journey("Launch")]
    private static void A_server_that_dies_at_any_moment_of_the_start_never_leaves_the_player_stuck(Driver game)
    {
        game.ShootsNewScreens = false;
        game.LogIn();
        // Each round loses the server a little later: after 0, 2, 4, 7, 10, 14, 19 frames and so
        // on. The steps widen to keep the number of rounds down. The last round is the one in
        // which the lobby was reached before the loss, so a loss in the lobby is covered as well.
        for (var (frames, isThrough) = (0, false); !isThrough; frames += 2 + frames / 4)
        {
            game.Server.Restart();
            game.Restart();
            // Frames are counted from here, so that each round measures from the same point of the
            // start.
            game.Until(() => GameStageContainer.Instance.BInitialized);
            game.Run(frames * Driver.Frame);
            isThrough = IsInLobby();
            game.Server.Stop();
            // Forty steps of 0.5 let 20 pass without a server, time for the client to notice and
            // put up its messages.
            for (var i = 0; i < 40; i++)
                game.Step(0.5);
            game.Server.Start();
            // Reaching the lobby is not enough while a way on is still shown, since a message left
            // over it would hold the player up.
            for (var i = 0; !IsInLobby() || WaysOn.Any(game.IsShown); i++)
            {
                // Allows 600 steps of 0.1, which is 60 besides the time that clicks take. The
                // frame in the message tells at which moment the start got stuck.
                game.Check(i < 600, $"the lobby is reached after a loss in frame {frames}");
                if (WaysOn.FirstOrDefault(game.IsShown) is { } button)
                    game.Click(button);
                game.Step(0.1);
            }
        }

        // The stage alone proves nothing, because the client stays in the lobby stage while its
        // connection is lost.
        static bool IsInLobby() => GameStageContainer.Instance.CurrentStage == StageEnum.kLobby && KivGameServerManager.Instance.IsConnected;
    }

    [Journey("Launch")]
    private static void A_lost_connection_comes_back_by_itself_or_when_asked(Driver game)
    {
        game.LogIn();
        // A cut with the line otherwise up: the client has to reconnect with no click from the
        // player.
        game.Server.Network.Cut();
        game.See(UISlotType.kGlobal_NetworkPendingUI);
        game.Until(() => !game.IsShown(UISlotType.kGlobal_NetworkPendingUI), atMost: 5);

        // The player is waiting for a reply when the line is lost.
        game.Server.Network.Latency = TimeSpan.FromMilliseconds(100);
        KivGameServerManager.Instance.SendRequestGiftHistory(new());
        // Half of the latency set above, so the request is out and its reply cannot have arrived.
        game.Run(0.05f);
        // Set before the cut, so that attempts to reconnect fail. After a cut alone the connection
        // would mend itself, as it did above.
        game.Server.Network.IsDown = true;
        game.Server.Network.Cut();
        game.See("COMMON:WORD_NETWORK_RECONNECT", atMost: 2);
        game.Server.Network.Latency = default;
        game.Run(8.5f);
        game.Shot("reconnecting");
        game.See("EC_SERVER_CONNECTION_FAIL", atMost: 60);
        game.Server.Network.IsDown = false;
        game.Click("LAUNCHER_RETRY");
        game.Until(() => KivGameServerManager.Instance is { IsConnected: true, IsLoggedIn: true });
        // With no time allowed, the lobby must be the current stage already. The retry has to
        // resume the session and not go through the launch.
        game.UntilStage(StageEnum.kLobby, atMost: 0);

        game.Server.Network.IsDown = true;
        game.Server.Network.Cut();
        game.See("EC_SERVER_CONNECTION_FAIL", atMost: 60);
        // Escape turns the retry down. The line is still dead, so the way back to the launch stage
        // must not depend on the server.
        game.Key(Engine.Input.Key.Escape);
        game.UntilStage(StageEnum.kLaunch, atMost: 1);
        game.Server.Network.IsDown = false;
        game.UntilStage(StageEnum.kLobby);
    }

    [Journey("Launch")]
    private static void A_machine_that_slept_too_long_starts_anew(Driver game)
    {
        game.LogIn();
        // One single step longer than the limit stands for the sleep: to the client, the clock
        // jumps between two frames.
        game.Step(AppStatusWatcher.SESSION_TIME_OUT + 1);
        game.See("NETWORK:RESTARTING_BY_APP_LIFETIME_EXPIRED");
        game.Click("Confirm");
        game.UntilStage(StageEnum.kLaunch);
        game.UntilStage(StageEnum.kLobby);
    }

    [Journey("Launch")]
    private static void A_full_server_keeps_the_player_in_the_queue(Driver game)
    {
        // A capacity of 0 makes the server full for everyone; null, set at the end, lets the
        // player in.
        game.Server.Server.Switches.Capacity = 0;
        game.Launch();
        game.Run(40);
        game.See("LAUNCHER:MSG_CONNECTING_SOON");
        game.Shot("queue");
        // The client has to wait at this step of the launch and not go on without a place.
        game.Check(GameStageContainer.Instance.CurrentStageComponent is GameStageLaunch { CurrentLaunchStep: GameStageLaunch.LaunchStep.CHECK_START_REDIRECT });
        // A lost line must not cost the player the queue: the message stays during the loss, and
        // no retry button is shown once the line is back.
        game.Line.IsDown = true;
        game.Run(20);
        game.See("LAUNCHER:MSG_CONNECTING_SOON");
        game.Line.IsDown = false;
        game.Run(12);
        game.Check(!game.IsShown("LAUNCHER_RETRY"));
        game.Server.Server.Switches.Capacity = null;
        game.SignUp();
    }

    [Journey("Launch")]
    private static void A_restricted_player_hears_why_and_for_how_long(Driver game)
    {
        game.LogIn();
        game.WithAccount(account => Switches.Restrict(account, TimeSpan.FromDays(3.5)));
        game.See("EC_USER_KICKED_BY_GM");
        game.Click("Confirm");
        game.See(UISlotType.kLogin_RestrictionPopup);
        // Part of a day counts as a whole one: 3.5 days are shown as 4.
        game.See("Days left: 4");
        game.Key(Engine.Input.Key.Escape);
        game.Click("LOGIN:WORD_START");
        game.See(UISlotType.kGuxAccountMenu);
        // Choosing the account again must lead to the same popup, so the restriction is also told
        // at login and not only when the player is thrown out.
        game.Click(Driver.Nickname);
        game.See(UISlotType.kLogin_RestrictionPopup);
        game.Key(Engine.Input.Key.Escape);
        // Four days exceed the 3.5 of the restriction, so the same account gets in again.
        game.Server.Restart(TimeSpan.FromDays(4));
        game.Restart();
        game.Click(Driver.Nickname);
        game.UntilStage(StageEnum.kLobby);
    }

    [Journey("Launch")]
    private static void Maintenance_sends_the_player_out_until_it_is_over(Driver game)
    {
        game.ShowsPromotions = true;
        game.LogIn();
        game.Server.Server.Run(Switches.BeginMaintenance);
        game.See("EC_USER_KICKED_BY_MAINTENANCE");
        game.Click("Confirm");
        game.See("PROMOTION:MSG_MAINTENANCE");
        game.Run(0.6f);
        game.Shot("page");
        game.Click("PromotionPage/Close");
        game.UntilStage(StageEnum.kLogin);
        game.See("EC_SERVER_MAINTENANCE");
        game.Click("Confirm");
        // Ended only now, so that the login stage has had to report the maintenance as well.
        game.Server.Server.Switches.IsUnderMaintenance = false;
        game.Click("LOGIN:WORD_START");
        game.UntilStage(StageEnum.kLobby);
    }

    [Journey("Launch")]
    private static void A_login_elsewhere_ends_this_one(Driver game)
    {
        game.LogIn();
        var token = PlatformManager.Instance.CurrentLoginToken!;
        var login = ProtocolClient.LoginOf(token.LoginID);
        var elsewhere = game.Server.Connect();
        game.Equal(ErrorCode.EC_USER_NO_EXIST, elsewhere.Ask<SCLogin>(login).result);
        // Gives a wrongly sent dismissal time to arrive before its absence is checked.
        game.Run(1);
        game.Check(KivGameServerManager.Instance.IsLoggedIn, "the id alone throws nobody out");

        // The same request is sent again, now with a token made for this server's public key, and
        // this time it succeeds.
        login.authtoken[0] = token.AuthTokens![0].ForServer(game.Server.Address.PublicKey);
        elsewhere.Succeed<SCLogin>(login);
        game.See("NETWORK:RESTARTING_BY_USER_DUPLICATION");
        game.Key(Engine.Input.Key.Escape);
        game.UntilStage(StageEnum.kLaunch);
        game.UntilStage(StageEnum.kLobby);
        // This client logs in again on its way to the lobby, which in turn ends the other session:
        // the latest login wins.
        game.Until(() => elsewhere.IsClosed, atMost: 5);
    }

    [Journey("Launch")]
    private static void A_client_that_is_too_old_is_sent_to_the_new_one(Driver game)
    {
        // The required version lies far above the client's own, whatever that is, so the launcher
        // has to stop at the update message.
        WriteHosts(game, Entry(game) with { IsUseDownloadURL = true, GlobalMinVersion = "999.0.0", GlobalDownloadURL = "https://example.com/kiv" });
        game.Launch();
        game.See("LAUNCHER:MSG_NEED_CLIENT_UPDATE_NOT_MARKET");
        game.Click("COMMON:WORD_OK");
        game.Click("LAUNCHER_QUIT");
        // Single fails if the page was opened twice or not at all.
        game.Equal("https://example.com/kiv", ((HeadlessPlatform)game.Host.Platform).OpenedUrls.Single());
        game.Check(game.Host.IsQuitting);
    }

    [Journey("Launch")]
    private static void A_list_of_several_servers_lets_the_player_choose(Driver game)
    {
        var web = new WebFolder(game);
        // Only Harbour leads to the test server, since Lagoon has another port. The local entry
        // written next does no more than point to this list.
        File.WriteAllText(web.PathOf("hosts.json"), JsonSerializer.Serialize(new[] { Entry(game, "Lagoon") with { Port = 9 }, Entry(game, "Harbour") }));
        WriteHosts(game, Entry(game) with { IsReqHostServer = true, Address = WebFolder.UrlOf("hosts.json") });
        game.Launch(showsFilms: true);
        // The launch begins behind the splash, where nothing may answer its question.
        game.Until(static () => KivUIs.Instance.GetSlotStatus(UISlotType.kLauncher_ServerSelect) == UISlotStatus.kLoadedAndActive);
        game.See(UISlotType.kLauncher_Splash);
        // The question is already loaded behind the splash. This key press must not answer it, so
        // the list has to be there still when the splash has gone.
        game.Key(Engine.Input.Key.Return);
        game.Until(static () => KivUIs.Instance.GetSlotStatus(UISlotType.kLauncher_Splash) == UISlotStatus.kUnloaded, atMost: 4);
        game.See("Harbour");
        // The question cannot be dismissed: Harbour must still be there to click.
        game.Key(Engine.Input.Key.Escape);
        game.Click("Harbour");
        game.See(UISlotType.kLauncher_FullScreenVideoPlayer);
        game.SignUp();
    }
}
