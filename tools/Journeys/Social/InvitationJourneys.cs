/*
 * Drives a game client through its screens while a simulated friend, usually Ann, acts through raw
 * protocol messages, so that invitations meet a player who is busy. The scenarios log in, add the
 * friend and then alternate clicks with messages. Results are read from the screen, from the
 * friend's received messages or from shared client state such as StageImplParty and
 * LobbyDriver.TheLobby. A change made on one side reaches the other through the server, so a wait
 * usually stands between a message and the check that relies on it.
 */
using Kiv.Client.Social;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Rooms;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Wire;
using static Kiv.Journeys.Social.SocialDriver;

namespace Kiv.Journeys.Social;

/// <summary>Invitations that arrive while the player or the friend is doing something else.</summary>
internal static class InvitationJourneys
{
    /// <summary>
    /// The invite label on Ann's row is the measure: it is missing while she sits in a room, comes
    /// back after CSQuitMatch and goes again when she opens another room. The row is looked up
    /// inside the lambdas, so each poll reads it as it is at that moment.
    /// </summary>
    [Journey("Social")]
    private static void The_list_of_friends_to_invite_follows_what_they_do(Driver game)
    {
        game.LogInAsVeteran();
        var ann = game.AddFriend("Ann", static account => account.AtLevel(20).InClub());
        ann.Send(new CSJoinMatch { game_mode = GameMode.GM_STANDARD_CUSTOM });
        // Taking the reply proves that Ann is in her room before the list opens. Without it the
        // first check could still find her free.
        ann.Take<SCMatchRoomJoined>();
        game.EnterCustomRoom();
        game.Click("Place5/Invite");
        game.Check(!game.RowWith("Players", "Ann").Shows("WIDGET:WORD_INVITE"), "she has a room of her own");
        ann.Send(new CSQuitMatch());
        game.Until(() => game.RowWith("Players", "Ann").Shows("WIDGET:WORD_INVITE"), atMost: 5);
        game.Click("PartyInvitation/Search");
        // The blanks around the name are deliberate, since the search has to find Ann in spite of
        // them. Her row among the results must then follow her in the same way.
        game.Type("PartyInvitation/Nickname", " Ann ");
        game.Key(Key.Return);
        game.Until(() => game.RowWith("Players", "Ann").Shows("WIDGET:WORD_INVITE"));
        ann.Send(new CSJoinMatch { game_mode = GameMode.GM_STANDARD_CUSTOM });
        game.Until(() => !game.RowWith("Players", "Ann").Shows("WIDGET:WORD_INVITE"), atMost: 5);
    }

    [Journey("Social")]
    private static void A_friend_whose_game_has_crashed_gets_an_invitation_only_after_the_return(Driver game)
    {
        game.EnterLobby();
        // Ann has a line of her own, so cutting it leaves the player's connection alone.
        var line = new MemoryNetwork.Line(game.Server.Network);
        var ann = game.AddFriend("Ann", line: line);
        game.Click("Lobby/Invite");
        game.Until(() => game.RowWith("Players", "Ann").Shows("WIDGET:WORD_INVITE"));
        // Nobody says goodbye here. The loss has to be noticed from the silence, hence the longer
        // limit of 16.
        line.IsDown = true;
        game.Until(() => game.RowWith("Players", "Ann").Shows("WIDGET:WORD_OFFLINE"), atMost: 16);
        game.Check(!game.RowWith("Players", "Ann").Shows("WIDGET:WORD_INVITE"));
        game.Shot("crashed");
        line.IsDown = false;
        // The line must be up again before this, because the new session needs it to reach the
        // server.
        ann.Session.Stop();
        ann.Session.Reconnect();
        game.Until(() => game.RowWith("Players", "Ann").Shows("WIDGET:WORD_INVITE"), atMost: 6);
    }

    [Journey("Social")]
    private static void An_accepted_invitation_closes_everything_that_its_screen_has_opened(Driver game)
    {
        game.EnterLobby(build: static account => account.Rich());
        var ann = game.AddFriend("Ann");
        AcceptAfter("Lobby/DailyShopOpen", "DailyShopPopup/Refresh");
        AcceptAfter("Lobby/CharacterChange", "TopUserInfo/Info");
        AcceptAfter("Lobby/PetOpen", "Pet_Main/Skill1/Levels");
        AcceptAfter("Lobby/Ranking", "OnClickOpenSeasonReward");

        // Opens windows with the given clicks, accepts Ann's invitation on top of them and checks
        // that the lobby is bare again. The last click names the round in a failure, for example
        // DailyShopPopup/Refresh.
        void AcceptAfter(params string[] clicks)
        {
            foreach (var control in clicks)
                game.Click(control);
            game.Run(0.5f);
            ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = MyId });
            game.Click("InvitePartyPopup/Accept");
            game.Until(static () => StageImplParty.HasParty);
            game.Run(0.5f);
            game.Check(!UISceneManager.HasOpenPopup && LobbyDriver.TheLobby.IsIdle, $"{clicks[^1]} has left nothing over the lobby");
            ann.Send(new CSPairingQuit());
            // The rounds share one lobby. If the party still stood, the next wait for HasParty
            // would pass at once and prove nothing.
            game.Until(static () => !StageImplParty.HasParty);
            game.Run(1);
        }
    }

    /// <summary>
    /// Escape goes back one level at a time: first from the refusal to the question, then from the
    /// question to the friends window, which has to be still open.
    /// </summary>
    [Journey("Social")]
    private static void Escape_puts_an_invitation_aside_after_a_look_at_the_refusal(Driver game)
    {
        game.EnterLobby();
        var ann = game.AddFriend("Ann");
        game.Click("Lobby/Friends");
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = MyId });
        game.Click("InvitePartyPopup/Decline");
        game.Key(Key.Escape);
        game.Check(game.IsShown("InvitePartyPopup/Accept"));
        game.Key(Key.Escape);
        game.Check(!game.IsShown(UISlotType.kGlobal_InvitePartyPopup) && game.IsShown("FollowFriend"));
    }

    [Journey("Social")]
    private static void Goes_on_typing_after_an_invitation(Driver game)
    {
        game.EnterLobby();
        var ann = game.AddFriend("Ann");
        game.Click("Write");
        game.Run(0.3f);
        game.Type("See you");
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = MyId });
        game.Click("InvitePartyPopup/Decline");
        game.Click("InvitePartyPopup/Stored");
        game.Row(0, "Refusals").Click();
        game.Click("InvitePartyPopup/Send");
        game.Run(0.3f);
        game.Type(" later");
        // The argument is evaluated first, so Ann has opened her room before the invitation goes
        // out. She leaves it at once, which makes the later acceptance fail with
        // EC_GAME_MATCH_NOT_FOUND.
        ann.Succeed<SCMatchInvite>(OpenRoom());
        ann.Send(new CSQuitMatch());
        game.Run(0.3f);
        // This Enter was meant for the text, so it answers nothing.
        game.Key(Key.Return);
        game.Run(0.3f);
        game.Click("InvitePartyPopup/Accept");
        game.See("EC_GAME_MATCH_NOT_FOUND");
        game.Type(" today");
        game.Key(Key.Return);
        // The line was typed in three pieces around two invitations. Finding it whole shows that
        // the focus came back each time and that the earlier Enter did not send "See you later"
        // alone.
        game.Until(() => game.Find("MiniChatLog/ChatLog").Shows("See you later today"));
        game.Check(!LobbyDriver.TheLobby.Matching.IsUnderWay);

        CSMatchInvite OpenRoom()
        {
            ann.Send(new CSJoinMatch { game_mode = GameMode.GM_STANDARD_CUSTOM });
            ann.Take<SCMatchRoomJoined>();
            return new() { invitee_id = MyId };
        }
    }

    [Journey("Social")]
    private static void Goes_on_typing_after_a_missed_match(Driver game)
    {
        game.EnterLobby();
        game.AddFriend("Ann");
        game.Click("Lobby/Play");
        game.Click("Write");
        game.Run(0.3f);
        game.Type("Where");
        game.See(UISlotType.kMatchingConfirm);
        // The player never answers, so the confirmation has to lapse by itself. The half-written
        // line must survive that.
        game.Until(() => !game.IsShown(UISlotType.kMatchingConfirm), atMost: 60);
        game.Run(4);
        game.Shot("missed");
        game.Type(" is Bob?");
        game.Key(Key.Return);
        game.Until(() => game.Find("MiniChatLog/ChatLog").Shows("Where is Bob?"));
    }

    [Journey("Social")]
    private static void Free_practice_and_minigames_refuse_invitations_at_once(Driver game)
    {
        game.EnterLobby();
        var ann = game.AddFriend("Ann");
        foreach (var (stage, refusal) in new[]
        {
            (StageEnum.kTrainingGround, ErrorCode.EC_INVITEE_IN_TRIAL), (StageEnum.kMinigame, ErrorCode.EC_INVITEE_IN_MINIGAME),
        })
        {
            UISceneManager.MoveNext(stage);
            game.UntilStage(stage);
            // The invitation itself goes through in both stages. The refusal follows as a separate
            // SCPairingInviteRespond, without a click from the player.
            ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = MyId });
            game.Run(1);
            game.Equal(refusal, ann.Take<SCPairingInviteRespond>().result);
        }
    }
}
