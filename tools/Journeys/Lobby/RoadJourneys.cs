/*
 * Follows the player from the lobby through the search, the confirmation and the room into a
 * match, and back again. The journeys wait for stages and for TheLobby.Matching, not for fixed
 * times, wherever the client decides the pace. Some cut or slow the network on purpose, to show
 * that a search, a confirmation or a click survives it. PlayWith holds the round that the keyboard
 * and the pad share.
 */
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;
using static Kiv.Journeys.Lobby.LobbyDriver;

namespace Kiv.Journeys.Lobby;

/// <summary>Tests the way from the Play button into a match and back.</summary>
internal static class RoadJourneys
{
    /// <summary>
    /// Read anew at each use, so it follows the data of the current match.
    /// </summary>
    private static MatchDataContainer Room => DataManager.Match.CustomData.Data;

    [Journey("Lobby")]
    private static void Play_leads_to_a_match_and_back(Driver game)
    {
        game.EnterLobby(build: account => account.WithCharacter(2));
        var clickedAt = game.Host.Clock.Uptime;
        game.Click("Lobby/Play");
        game.UntilStage(StageEnum.kScoringMatchingRoom);
        game.Click("Character");
        game.Row(1, "Characters").Click("Figure");
        // The choice must have reached the player's slot in the room before the journey goes on to
        // the skills.
        game.Until(() => Room.MySlot!.Character.Id == 2, atMost: 1);
        game.Click("Skill1");
        game.Row(2, "Skills").Click("Skill");
        game.Click("Button_Ready");
        game.UntilStage(StageEnum.kGamePlay);
        var seconds = (game.Host.Clock.Uptime - clickedAt).TotalSeconds;
        game.Check(seconds < 14, $"the match comes within 14 s, not {seconds:0.0}");
        game.Until(static () => ServedMatch.Shown?.End != null, atMost: 400);
        // On a slow connection, the requests that the lobby sends take seconds.
        game.Server.Network.Latency = TimeSpan.FromMilliseconds(100);
        ServedMatch.ReturnToLobby(game);
        game.Until(static () => TheLobby.IsIdle);
        // A precondition of what follows: only while the client is still changing its session does
        // the key below test that an early press on Play isn't lost.
        game.Check(KivGameServerManager.Instance.IsRedirecting, "the way back from the match is still under way");
        game.Key(Key.Return);
        game.Until(static () => TheLobby.Matching.IsUnderWay, atMost: 10);
        // The character picked in the room must also be the one standing in the lobby afterwards.
        game.Equal(2, TheLobby.Figures!.PlayerCharacterDeco.GetcharacterID());
    }

    [Journey("Lobby")]
    private static void Keys_alone_play_a_match_and_start_the_next(Driver game) => PlayWith(game, () => game.Key(Key.Return));

    [Journey("Lobby")]
    private static void A_pad_alone_plays_a_match_and_starts_the_next(Driver game) => PlayWith(game, () => game.Pad(PadButton.South));

    [Journey("Lobby")]
    private static void The_computer_is_played_at_each_level_without_a_confirmation(Driver game)
    {
        game.EnterLobby(level: 1);
        // Starts and cancels an ordinary search first, so that the matches against the computer
        // are begun with another mode already tried.
        TheLobby.Matching.TryMatchMode(GameMode.GM_21_REVIVAL_MODE);
        game.Until(() => TheLobby.Matching.CanCancel);
        game.Click("Lobby/Cancel");
        game.Click("Lobby/Computer");
        game.Run(0.4f);
        game.Shot("levels");
        game.Click("Lobby/Shop");
        game.See(UISlotType.kShop_Main);
        game.Run(0.5f);
        game.Key(Key.Escape);
        game.Until(() => game.IsShown("Lobby/Play"), atMost: 1);
        // The switch for a duel is off whenever the player enters the lobby.
        foreach (var (level, changes, mode) in new[] { ("Easy", false, GameMode.GM_AI_EASY), ("Normal", true, GameMode.GM_AI_NORMAL_1V1),
            ("Hard", false, GameMode.GM_AI_HARD) })
        {
            game.Click("Lobby/Computer");
            if (changes)
                game.Click("Lobby/Duel");
            game.Click($"Lobby/{level}");
            game.Until(() => TheLobby.Matching.EstimatedTime > 0);
            // The short limit leaves no room for a confirmation, which nothing here would accept.
            game.UntilStage(StageEnum.kScoringMatchingRoom, atMost: 3);
            game.Equal(mode, Room.Mode);
            // Leaves the room by starting the client again, which also enters the lobby afresh for
            // the next level.
            game.Relaunch();
        }
    }

    [Journey("Lobby")]
    private static void The_practice_list_leads_to_a_custom_room_and_back(Driver game)
    {
        game.Hands = Hands.Mouse;
        game.EnterLobby();
        game.Click("Lobby/Practice");
        // The pointer still rests where Practice was, so this is the second half of a double
        // click, now above the list.
        game.ClickPointer();
        game.Run(0.5f);
        game.Check(game.IsShown("PracticeItemList"), "the second half of a double click opens none of the list");
        game.Row(0).Click();
        game.UntilStage(StageEnum.kCustomMatchingRoom, atMost: 3);
        game.Run(1);
        game.Back();
        game.UntilStage(StageEnum.kLobby, atMost: 5);
        game.See(UISlotType.kPractice);
        // Coming back from a room changes the session, and the list must outlast that, not just be
        // there on arrival.
        game.Run(6);
        game.Check(game.IsShown("PracticeItemList"), "the list stays while the client changes its session");
        foreach (var (row, stage) in new[] { (0, StageEnum.kCustomMatchingRoom), (2, StageEnum.kTrainingGround) })
        {
            game.Row(row).Click();
            game.UntilStage(stage, atMost: 3);
            game.Click("TopUserInfo/Back");
            game.UntilStage(StageEnum.kLobby, atMost: 5);
            game.Run(1);
            // The pointer is still on the back arrow, so this press closes the list too. The list
            // is then opened again for the next row.
            game.ClickPointer();
            game.Run(0.5f);
            game.Check(!game.IsShown("PracticeItemList"), $"a second press of the back arrow leads further back from {stage}");
            game.Click("Lobby/Practice");
        }
        game.Row(2).Click();
        game.UntilStage(StageEnum.kTrainingGround, atMost: 3);
        game.Run(1.5f);
        // A single Escape goes back one step only, so the list has to be there again.
        game.Key(Key.Escape);
        game.UntilStage(StageEnum.kLobby, atMost: 5);
        game.Until(() => game.IsShown("PracticeItemList"));
    }

    [Journey("Lobby")]
    private static void A_lost_connection_costs_neither_the_search_nor_the_confirmation(Driver game)
    {
        game.EnterLobby();
        game.Click("Lobby/Play");
        game.Until(() => TheLobby.Matching.IsUnderWay);
        // First case: the connection drops during the search, which must still lead to the room
        // without another click.
        game.Server.Network.Cut();
        game.UntilStage(StageEnum.kScoringMatchingRoom, atMost: 8);
        game.Relaunch();
        game.Click("Lobby/Play");
        game.Click("MatchingConfirm/Accept");
        game.Server.Network.Cut();
        // Waits for the loss first. A wait for IsConnected alone could pass before the client has
        // noticed the cut.
        game.Until(() => !KivGameServerManager.Instance.IsConnected);
        game.Until(() => KivGameServerManager.Instance.IsConnected);
        game.UntilStage(StageEnum.kScoringMatchingRoom, atMost: 16);
    }

    [Journey("Lobby")]
    private static void A_double_click_on_the_way_back_opens_nothing_in_the_lobby(Driver game)
    {
        game.Hands = Hands.Mouse;
        game.EnterLobby();
        game.Click("Lobby/Skills");
        game.See(UISlotType.kDetailedSkill_Main);
        game.Run(1);
        game.Hover("Back");
        game.ClickPointer();
        // The first click leaves the skills, and the second falls on whatever the lobby has at the
        // same spot. An idle lobby after a second shows that it opened nothing.
        game.Run(0.15f);
        game.ClickPointer();
        game.Run(1);
        game.Check(TheLobby.IsIdle);
    }

    [Journey("Lobby")]
    private static void A_request_between_press_and_release_costs_no_click(Driver game)
    {
        game.EnterLobby();
        game.Server.Network.Latency = TimeSpan.FromMilliseconds(100);
        game.Press("Lobby/Friends");
        // Sent while the button is held. With 100 ms of latency the reply can't be there after 50
        // ms, so the blocking screen is surely up when the button is released.
        KivGameServerManager.Instance.SendRequestGiftHistory(new());
        game.Run(0.05f);
        game.Check(game.IsShown(UISlotType.kGlobal_NetworkPendingUI), "the screen is blocked");
        game.Release();
        game.See(UISlotType.kFollowFriendManagement_Main);
    }

    [Journey("Lobby")]
    private static void A_confirmation_missed_without_a_connection_ends_in_the_lobby(Driver game)
    {
        game.EnterLobby();
        game.Click("Lobby/Play");
        game.See(UISlotType.kMatchingConfirm);
        // Comes before the cut, so that the client finds no server when it tries to connect again.
        game.Server.Network.IsDown = true;
        game.Server.Network.Cut();
        game.See("EC_SERVER_CONNECTION_FAIL", atMost: 60);
        // Gives the confirmation time to run out on the server while the client is away. The retry
        // must then report the timeout and leave a lobby from which Play works.
        game.Run(15);
        game.Server.Network.IsDown = false;
        game.Click("LAUNCHER_RETRY");
        game.See("EC_MATCH_CANCELLED_TIMEOUT_YOU");
        game.Click("Lobby/Play");
        game.Until(static () => TheLobby.Matching.IsUnderWay);
    }

    /// <summary>Presses the same key at each step, since the next control always has the focus.</summary>
    private static void PlayWith(Driver game, Action press)
    {
        game.EnterLobby();
        game.Run(1.6f);
        press();
        game.Until(() => TheLobby.Matching.IsUnderWay, atMost: 1);
        game.See(UISlotType.kMatchingConfirm);
        game.Run(0.4f);
        press();
        game.UntilStage(StageEnum.kScoringMatchingRoom, atMost: 5);
        game.Run(1.5f);
        press();
        game.UntilStage(StageEnum.kGamePlay, atMost: 8);
        game.Until(static () => ServedMatch.Shown?.End != null, atMost: 400);
        // The number of screens after a match isn't fixed, so the key is pressed every 2 s until
        // the lobby is reached. After 20 presses without success the check fails, instead of
        // looping for ever.
        for (var presses = 0; GameStageContainer.Instance.CurrentStage != StageEnum.kLobby; presses++)
        {
            game.Check(presses < 20, "the result leads back to the lobby");
            press();
            game.Run(2);
        }
        game.Until(() => TheLobby.IsIdle);
        game.Run(1.6f);
        // The same key must start the next search, which shows that the focus is back on Play
        // after a match.
        press();
        game.Until(static () => TheLobby.Matching.IsUnderWay);
    }
}
