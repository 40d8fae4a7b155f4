/*
 * Plays through the life of a two-player party: inviting, answering, searching, playing, losing
 * the connection and leaving. The player acts through the client's screens, while friends are bare
 * sessions that send protocol messages and take what the server sends them. Where no button fits
 * the moment, a scenario calls KivGameServerManager directly. The state of the party is shared
 * through StageImplParty and LobbyDriver.TheLobby, so steps wait for HasParty or InvStatus before
 * they go on. PlayTogether is the common way through a whole match and back to the lobby.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Profile;
using Kiv.Client.Results;
using Kiv.Client.Social;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Players;
using Kiv.Tables.Economy;
using Kiv.Tables.Texts;
using Kiv.Wire;
using static Kiv.Journeys.Social.SocialDriver;

namespace Kiv.Journeys.Social;

internal static class PartyJourneys
{
    [Journey("Social")]
    private static void Party_invitation_can_be_closed_before_the_server_answers(Driver game)
    {
        game.EnterLobby();
        // With 400 ms of delay, the window is opened and closed within about 0.2 seconds, before
        // the server's answer can be there.
        game.Line.Latency = TimeSpan.FromMilliseconds(400);
        game.Click("Lobby/Invite");
        game.Run(0.1f);
        game.Check(game.IsShown("PartyInvitation"));
        game.Key(Key.Escape);
        game.Run(0.1f);
        // One Escape may close only the window. If it also reached the lobby, the question about
        // quitting the game would appear.
        game.Check(!game.IsShown("PartyInvitation") && !game.IsShown(UISlotType.kGlobal_QuitGamePopup));

        game.Click("Lobby/Invite");
        game.Click("PartyInvitation/Recent");
        game.Key(Key.Escape);
        game.Click("Lobby/Invite");
        // Recent was not clicked this time. Its message for an empty list shows that the window
        // has reopened on the tab where it was left.
        game.See("FRIEND:MSG_NO_PLAYED");
    }

    [Journey("Social")]
    private static void Plays_in_a_party_with_a_neighbour(Driver game)
    {
        game.EnterLobby();
        game.Click("Lobby/Invite");
        // Recommended comes last on purpose, because the list read next has to be the one of that
        // tab.
        foreach (var tab in new[] { "Club", "Recent", "Search", "Recommended" })
            game.Click($"PartyInvitation/{tab}");
        // Takes the distance in levels between the player and each suggested person, in the order
        // of the rows. Comparing it with its sorted copy checks that the nearest come first: for a
        // player of level 10, rows of level 10, 11 and 8 give "0 1 2" and pass, while 8 before 11
        // gives "0 2 1" and fails.
        var suggested = KivUIs.Instance.FindProxyBySlotType<ProxyData_InvitationPartyPopup>(UISlotType.kLobby_PartyInvitation)!.FriendItemDataList.Value!
            .Select(static row => Math.Abs((int)((FriendInvitationScrollItemData)row).FriendInfo.Level - DataManager.User.ServerData.Level)).ToList();
        game.Equal(string.Join(' ', suggested.Order()), string.Join(' ', suggested));
        game.Row(0, "Players").Click("Invite");
        game.Check(!game.Row(0, "Players").Shows("Waiting for an answer... 0s"), "the row is empty in the first second");
        game.Run(1.2f);
        game.Check(game.Row(0, "Players").Shows("Waiting for an answer... 1s"), "then the seconds count");
        game.Shot("inviting");
        // The neighbour accepts unaided. The party exists before the partner's figure has been
        // loaded, so both are awaited before the picture is taken.
        game.Until(static () => StageImplParty.HasParty && LobbyDriver.TheLobby.Figures!.FriendCharacterDeco.GetCharacter() != null);
        game.Run(1.5f);
        game.Shot("party");
        // Kept to check that the same partner is still there after the room, and to find the
        // partner's seat in the match.
        var mate = LobbyDriver.TheLobby.Party.FriendId;

        KivGameServerManager.Instance.SendCSSCJoinPairingMatch(new CSPairingJoinMatch { game_mode = GameMode.GM_AI_EASY }, null);
        game.UntilStage(StageEnum.kScoringMatchingRoom);
        // As if the server had closed the room.
        KivGameServerManager.Instance.SendCSQuitMatch();
        // The room was left behind the client's back, so the client reports it in a box and goes
        // to the lobby only after the confirmation.
        game.Click("MessageBox/Confirm");
        game.UntilStage(StageEnum.kLobby);
        game.Run(2);
        game.Check(StageImplParty.HasParty && LobbyDriver.TheLobby.Party.FriendId == mate, "the party outlasts the room");
        PlayTogether(game, mate);
        // After a match the partner may come back later than the player. The party can be used
        // again only when the status is kInParty and the button for a team match is enabled.
        game.Until(static () => StageImplParty.InvStatus == InvitationData.EPartySlotStatus.kInParty && LobbyDriver.TheLobby.LobbyUI!.TeamMatchButtton.Enable);
        game.Click("Lobby/LeaveParty");
        game.Confirm("Leave the party with");
        game.See("COMMON:MSG_PARTY_DROP_OUT");
        game.Click("Lobby/Friends");
        game.Click("FollowFriend/Discover");
        game.Click("FollowFriend/Played");
        game.RowWith("Players", "FRIEND:WORD_MY_TEAM");
        game.Shot("played");
    }

    [Journey("Social")]
    private static void Single_survival_warns_a_party_and_ends_it(Driver game)
    {
        game.ShootsNewScreens = false;
        // The survival mode changes by a timetable. The clock moves on one turn at a time until
        // the single variant is due, which relies on that variant coming round. This happens
        // before the login, so the client starts with the right mode.
        while (Schedule.ModeOf(GameMode.GM_21_SURVIVAL_MODE, game.Server.Server.Run(static call => call.Now)) != GameMode.GM_21_INDIV_SURVIVAL_16)
            game.Server.MoveClock(TimeSpan.FromSeconds(Schedule.TurnSeconds));
        game.EnterLobby(level: 20);
        var ann = game.AddFriend("Ann", static account => account.AtLevel(20));
        game.Click("Lobby/Invite");
        game.RowWith("Players", "Ann").Click("Invite");
        ann.Take<SCPairingReceiveInvitation>();
        // An answer that is not filled in counts as acceptance. Refusals name
        // INVITE_REFUSE_BY_USER.
        ann.Send(new CSPairingAnswer { inviter_id = MyId });
        game.Until(static () => StageImplParty.HasParty);
        game.Run(1);
        // Asks for the general survival mode, as its button would. The timetable turns it into the
        // single variant, in which a party cannot stay together, so the warning has to come before
        // the search.
        LobbyDriver.TheLobby.MatchEntry.OnClickArcadeMode(GameMode.GM_21_SURVIVAL_MODE);
        game.See("COMMON:MSG_PARTY_WARNING_ENTER_SURVIVAL");
        game.Run(0.5f);
        game.Shot("everybody plays alone");
        game.Confirm("everybody plays alone");
        // Both players have to confirm the match. Ann does it by message and the player by click,
        // and without either of them the room would not open.
        ann.Take<SCMatchConfirm>();
        ann.Send(new CSMatchConfirm());
        game.Click("MatchingConfirm/Accept");
        game.UntilStage(StageEnum.kScoringMatchingRoom);
        game.See("COMMON:MSG_SURVIVAL_AUTO_PARTY_OUT");
        game.Run(0.5f);
        game.Shot("the party is over");
        game.Check(!StageImplParty.HasParty);
    }

    [Journey("Social")]
    private static void Waits_for_a_friend_after_the_match(Driver game)
    {
        game.EnterLobby();
        var ann = game.AddFriend("Ann", static account => account.InClub());
        game.See("Ann is online");
        game.Click("Lobby/Invite");
        game.RowWith("Players", "Ann").Click("Invite");
        ann.Take<SCPairingReceiveInvitation>();
        // The refusal carries a text of Ann's own, which has to appear in the window that is still
        // open. Her row must then allow a second invitation.
        ann.Send(new CSPairingAnswer { inviter_id = MyId, answer = InviteAnswer.INVITE_REFUSE_BY_USER, refuse_message = "One moment" });
        game.Until(() => game.Find("PartyInvitation").Shows("One moment"));
        game.Shot("refused");
        game.RowWith("Players", "Ann").Click("Invite");
        ann.Take<SCPairingReceiveInvitation>();
        ann.Send(new CSPairingAnswer { inviter_id = MyId });
        game.See("[Testers]");

        // Ann has no client that could load the match, so her report is sent by hand. It waits
        // until the player's own match has appeared.
        PlayTogether(game, ann.OpenId, () =>
        {
            game.Until(static () => ServedMatch.Shown != null, atMost: 60);
            ann.Send(new CSMatchLoadingComplete());
        });
        game.See("Waiting for Ann");
        game.Shot("waiting");
        // The player leads the party and still cannot start, because Ann has not left the room of
        // the last match. Her CSQuitMatch below sets the button free.
        game.Check(LobbyDriver.TheLobby.Party.Decides && !LobbyDriver.TheLobby.LobbyUI!.TeamMatchButtton.Enable);
        ann.Send(new CSQuitMatch());
        game.Until(static () => StageImplParty.InvStatus == InvitationData.EPartySlotStatus.kInParty && LobbyDriver.TheLobby.LobbyUI!.TeamMatchButtton.Enable);
        // A party does not outlast the end of the client: after the relaunch the lobby offers to
        // invite again.
        game.Relaunch();
        game.Check(!StageImplParty.HasParty && game.IsShown("Lobby/Invite"));
    }

    /// <summary>
    /// Goes through the race for the one free place from both sides. First the player invites two
    /// friends and the second acceptance fails; then Ann invites two people and the player is the
    /// one who comes too late.
    /// </summary>
    [Journey("Social")]
    private static void A_party_has_no_place_for_a_third_friend(Driver game)
    {
        game.EnterLobby();
        var (ann, bob) = (game.AddFriend("Ann"), game.AddFriend("Bob"));
        game.Click("Lobby/Invite");
        game.RowWith("Players", "Ann").Click("Invite");
        game.RowWith("Players", "Bob").Click("Invite");
        // Gives both invitations time to arrive before either is answered.
        game.Run(0.5f);
        ann.Send(new CSPairingAnswer { inviter_id = MyId });
        game.Until(static () => StageImplParty.HasParty);
        game.Run(1);
        bob.Send(new CSPairingAnswer { inviter_id = MyId });
        game.See("EC_ALREADY_INVITER_INPARTY");
        ann.Send(new CSPairingQuit());
        game.Until(static () => !StageImplParty.HasParty);

        game.Click("Lobby/Friends");
        game.Run(0.5f);
        game.Check(game.IsShown("FollowFriend"));
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = MyId });
        // Bob gets the same offer after the player but answers first, so the invitation on the
        // player's screen is already worthless when it is accepted.
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = bob.OpenId });
        bob.Send(new CSPairingAnswer { inviter_id = ann.OpenId });
        game.Run(0.5f);
        game.Click("InvitePartyPopup/Accept");
        game.See("EC_ALREADY_INVITER_INPARTY");
        game.Check(!game.IsShown("FollowFriend"), "also a late acceptance leads back to the main screen");
        game.Run(2);
        game.Click("TopUserInfo/Invitations");
        // The center keeps the invitation and marks it as failed, so the player can still see
        // later what became of it.
        game.See("INVITATION:WORD_FAILED");
        game.Shot("too late");
    }

    [Journey("Social")]
    private static void Hears_that_a_restart_of_the_server_has_ended_the_party(Driver game)
    {
        game.EnterLobby();
        var ann = game.AddFriend("Ann");
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = MyId });
        game.Click("InvitePartyPopup/Accept");
        game.Until(static () => StageImplParty.HasParty);
        game.Server.Restart();
        // The client has to find out by itself that its server was replaced, so this wait is
        // longer than usual. The news about the party comes only after the confirmation, back in
        // the lobby.
        game.See("NETWORK:SERVER_RESTARTED", atMost: 20);
        game.Click("MessageBox/Confirm");
        game.UntilStage(StageEnum.kLobby);
        game.See("COMMON:MSG_PARTY_DROP_OUT");
    }

    [Journey("Social")]
    private static void Waits_for_a_leader_whose_line_is_cut(Driver game)
    {
        game.EnterLobby();
        // A separate line for Ann lets her drop out while the player stays connected.
        var line = new MemoryNetwork.Line(game.Server.Network);
        var ann = game.AddFriend("Ann", line: line);
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = MyId });
        game.Click("InvitePartyPopup/Accept");
        game.See("LOBBY:MSG_LEADER_CHOOSES");
        line.IsDown = true;
        // The cut line sends no farewell, so the loss shows only after a time of silence.
        game.Run(12);
        game.See("PS_CONNECTION_LOST");
        game.Check(!game.IsShown("LOBBY:MSG_LEADER_CHOOSES"), "she chooses nothing now");
        game.Shot("leader lost");
        line.IsDown = false;
        ann.Session.Stop();
        ann.Session.Reconnect();
        // The party has survived the gap. Once Ann is back, the hint that she chooses has to
        // replace the one about the lost connection.
        game.See("LOBBY:MSG_LEADER_CHOOSES");
    }

    [Journey("Social")]
    private static void An_accepted_invitation_ends_the_search_for_a_match(Driver game)
    {
        game.EnterLobby();
        var ann = game.AddFriend("Ann");
        // The first round accepts while the search is still running, the second when a match has
        // been found and its confirmation is open. Both must end in the party, with neither search
        // nor confirmation left.
        foreach (var hasFoundMatch in new[] { false, true })
        {
            ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = MyId });
            game.Until(() => game.IsShown(UISlotType.kGlobal_InvitePartyPopup));
            // The invitation has to leave the screen by itself, since it would otherwise cover the
            // Play button. It can still be answered on the server, which is what the direct answer
            // below makes use of.
            game.Until(() => !game.IsShown(UISlotType.kGlobal_InvitePartyPopup));
            game.Click("Lobby/Play");
            game.Until(static () => LobbyDriver.TheLobby.Matching.IsUnderWay);
            if (hasFoundMatch)
                game.See(UISlotType.kMatchingConfirm);
            // As if the answer and the found match had crossed on the line.
            KivGameServerManager.Instance.SendCSPairingAnswer(new CSPairingAnswer { inviter_id = ann.OpenId });
            game.See("LOBBY:MSG_LEADER_CHOOSES");
            game.Check(!LobbyDriver.TheLobby.Matching.IsUnderWay && !game.IsShown(UISlotType.kMatchingConfirm));
            game.Check(!game.IsShown(UISlotType.kGlobal_OkMessageBox), "the player knows why the search has ended");
            game.Click("Lobby/LeaveParty");
            game.Click("OkCancel/Confirm");
            // The second round needs a player without a party, or Ann's next invitation would meet
            // the old one.
            game.Until(static () => !StageImplParty.HasParty);
        }
    }

    /// <summary>
    /// Follows four invitations through the pop-up and the center. The newest stands on top, so the
    /// row numbers shift with each arrival: Ann and Bob start as rows 1 and 0, and after Cem and
    /// Dora the order is Dora 0, Cem 1, Bob 2, Ann 3.
    /// </summary>
    [Journey("Social")]
    private static void Answers_invitations_in_the_center(Driver game)
    {
        game.EnterLobby();
        var (ann, bob) = (game.AddPerson("Ann"), game.AddPerson("Bob"));
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = MyId });
        game.See("Ann invites you to a party.");
        bob.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = MyId });
        game.See("Bob invites you to a party.");
        // Nobody touches the pop-up, so it has to go by itself in about five seconds. The mark on
        // the button then reminds the player of it.
        game.Until(() => !game.IsShown(UISlotType.kGlobal_InvitePartyPopup), atMost: 5.2f);
        game.Check(LobbyDriver.TheLobby.TopUserInfo.NewMarkInvitationCenterActive);

        game.Click("TopUserInfo/Invitations");
        game.See("2 / 100");
        game.Row(1, "Received").Click("Decline");
        game.Click("RefusePopup/Stored");
        // Escape closes only the list of stored refusals. The refusal itself stays open, which is
        // why the same button can be clicked again.
        game.Key(Key.Escape);
        game.Click("RefusePopup/Stored");
        game.Row(0, "Refusals").Click();
        game.AddPerson("Cem").Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = MyId });
        game.Check(!game.IsShown(UISlotType.kGlobal_InvitePartyPopup), "an invitation waits while the player refuses another");
        game.Click("RefusePopup/Send");
        game.Check(ann.Take<SCPairingInviteRespond>() is { result: ErrorCode.EC_REFUSED_INVITE, refuse_message.Length: > 0 });
        // Cem's invitation was held back until the refusal to Ann had been sent, so this pop-up is
        // his.
        game.Click("InviteParty/Decline");
        // Dora invites while Cem is being refused, so the pop-up has to hold her back in the same
        // way as the center did.
        game.AddPerson("Dora").Send(new CSPairingInvite { invitee_id = MyId });
        game.Click("InviteParty/Stored");
        game.Row(0, "Refusals").Click();
        game.Click("InviteParty/Send");
        game.See("Dora invites you to a party.");
        game.GoBack();
        // Row 1 is Cem, who was declined in the pop-up. The center has to show that as well.
        game.Until(() => game.Row(1, "Received").Shows("COMMON:WORD_DECLINE_PAST"), atMost: 1);
        game.Row(2, "Received").Click("Accept");
        game.See("LOBBY:MSG_LEADER_CHOOSES");
        game.Run(2);
        game.Shot("the leader chooses");
        game.Click("TopUserInfo/Invitations");
        // Row 0 is Dora. Her invitation has run out now that the player is in Bob's party, so
        // accepting it fails and the row says so.
        game.Row(0, "Received").Click("Accept");
        game.See("ARENA:MSG_INVITE_EXPIRATION");
        game.Until(() => game.Row(0, "Received").Shows("INVITATION:WORD_FAILED"), atMost: 1);
        game.See("COMMON:WORD_ACCEPT_PAST");
        game.Click("InvitationCenter/DeleteAll");
        game.See("INVITATION:MSG_NONE");
        // Emptying the list removes the records only. The party that came from one of them goes
        // on.
        game.Check(StageImplParty.HasParty && !LobbyDriver.TheLobby.TopUserInfo.NewMarkInvitationCenterActive);
        bob.Send(new CSPairingQuit());
        game.See("COMMON:MSG_PARTY_DROP_OUT");
    }

    [Journey("Social")]
    private static void Hears_who_has_declined_and_who_comes_during_a_search(Driver game)
    {
        game.EnterLobby();
        var ann = game.AddFriend("Ann");
        Invite();
        ann.Send(new CSPairingAnswer { inviter_id = MyId, answer = InviteAnswer.INVITE_REFUSE_BY_USER, refuse_message = "Maybe later!" });
        game.See("Ann has declined.");
        game.Shot("declined");
        game.Run(3);
        Invite();
        // The search starts while Ann's invitation is still open. Her acceptance then has to bring
        // a notice instead of a party.
        game.Click("Lobby/Play");
        game.Run(0.3f);
        ann.Send(new CSPairingAnswer { inviter_id = MyId });
        game.See("Ann can't join you during a match or a search.");
        game.Shot("searching");

        // Leaves the window after the invitation, so the answer finds the player in the lobby and
        // has to be announced there. Taking the message first makes sure that Ann has something to
        // answer.
        void Invite()
        {
            game.Click("Lobby/Invite");
            game.RowWith("Players", "Ann").Click("Invite");
            ann.Take<SCPairingReceiveInvitation>();
            game.GoBack();
        }
    }

    /// <summary>
    /// Low credit does not keep Ann from joining. It counts only when the player asks for a random
    /// match, and the message must then speak of the party, since it is not the player's own credit
    /// that is short.
    /// </summary>
    [Journey("Social")]
    private static void A_friend_with_too_little_credit_keeps_the_party_out_of_random_matches(Driver game)
    {
        game.EnterLobby(level: 20);
        var ann = game.AddFriend("Ann", static account => account.AtLevel(20).Profile.CreditPoint = 5);
        game.Click("Lobby/Invite");
        game.RowWith("Players", "Ann").Click("Invite");
        ann.Take<SCPairingReceiveInvitation>();
        ann.Send(new CSPairingAnswer { inviter_id = MyId });
        game.Until(static () => StageImplParty.HasParty);
        game.Click("Lobby/Random");
        game.Confirm("LOBBY:MSG_PARTY_LACKS_CREDIT");
    }

    [Journey("Social")]
    private static void Newcomers_go_into_a_room_together(Driver game)
    {
        game.EnterLobby(level: 1);
        var ann = game.Server.AddPlayer("Ann");
        // Puts the news of level 3 on the screen by hand, without any levelling up. The invitation
        // has to come in front of it, and the news must still be there to close after the
        // acceptance.
        new PopupImplNotifyUnlockedContents().Show(ContentsUnlockTable.GetDefault().GetUnlockContentsByLevel(3).First(), onClosed: static () => { });
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = MyId });
        game.See("Ann invites you to a party.");
        game.Run(3);
        game.Shot("invited over the news");
        game.Click("InviteParty/Accept");
        game.Until(static () => StageImplParty.HasParty);
        game.Click("UnlockedContents/Ok");
        ann.Send(new CSPairingQuit());
        game.Until(static () => !StageImplParty.HasParty);

        game.Click("Lobby/Invite");
        game.Click("PartyInvitation/Search");
        game.Type("PartyInvitation/Nickname", "Ann");
        game.Key(Key.Return);
        game.RowWith("Players", "Ann").Click("Invite");
        ann.Take<SCPairingReceiveInvitation>();
        ann.Send(new CSPairingAnswer { inviter_id = MyId });
        game.Until(static () => StageImplParty.HasParty);
        // The button is disabled in a party, and an ordinary click would not do. The forced one
        // checks that the player is told the reason.
        game.View.Click("Lobby/Practice", evenDisabled: true);
        game.See("COMMON:MSG_CANNOT_USE_IN_PARTY");
        game.Click("Lobby/LOBBY:WORD_WITH_FRIENDS");
        game.Confirm("Your party will enter the custom room together");
        game.UntilStage(StageEnum.kCustomMatchingRoom, atMost: 5);
        game.Run(1);
        game.Shot("party in a room");
        // Two users in the room that Ann has joined mean that she was brought along without an
        // answer of her own, and that the party goes on inside the room.
        game.Check(ann.Take<SCMatchRoomJoined>().users.Count == 2 && StageImplParty.HasParty);
        game.GoBack();
        game.See("Waiting for Ann");
        game.Click("Lobby/LOBBY:WORD_WITH_FRIENDS");
        game.Confirm("Your party will enter the custom room together");
        // Only the player has gone back; Ann is still in the first room. A second room is refused
        // until her CSQuitMatch has been handled.
        game.See("EC_GAME_FAIL_WAITING_FRIEND");
        game.Key(Key.Escape);
        ann.Send(new CSQuitMatch());
        game.Until(static () => StageImplParty.InvStatus == InvitationData.EPartySlotStatus.kInParty);
    }

    [Journey("Social")]
    private static void Accepts_an_invitation_by_pad(Driver game)
    {
        game.EnterLobby();
        var ann = game.AddPerson("Ann");
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = MyId });
        game.See("Ann invites you to a party.");
        // The pop-up has to come to rest before the pad is used. One step to the right then
        // reaches the accepting button, and South presses it.
        game.Settle();
        game.Pad(PadButton.Right);
        game.Pad(PadButton.South);
        game.Until(static () => StageImplParty.HasParty);
    }

    [Journey("Social")]
    private static void Invites_from_a_card_and_hears_the_answers_anywhere(Driver game)
    {
        game.EnterLobby(build: static account => account.WithTutorialsDone());
        var ann = game.AddFriend("Ann");
        // Makes the client believe that a search is on, without asking the server for one.
        // ResetMatching can therefore end it on the client alone.
        game.Push(new SCJoinMatch { game_mode = GameMode.GM_21_CASUAL_MODE.CurrentMode() });
        LobbyDriver.TheLobby.OpenMiniProfile(ann.OpenId);
        game.See(UISlotType.kGlobal_UserInfoMiniPopup);
        var card = KivUIs.Instance.FindProxyBySlotType<ProxyData_UserInfoMiniPopup>(UISlotType.kGlobal_UserInfoMiniPopup)!;
        game.Check(!card.InviteButton.Enable, "nobody is invited during a search");
        LobbyDriver.TheLobby.Matching.ResetMatching();
        game.Click("UserInfoMiniPopup/Invite");
        game.See(I18N.Format("COMMON:MSG_PARTY_REQUEST_SENT", "Ann"));
        ann.Take<SCPairingReceiveInvitation>();
        game.Click("UserInfoMiniPopup/Close");
        game.Click("Lobby/Invite");
        // The invitation was sent from the card, and the list has to know of it too, or Ann could
        // be invited twice.
        game.Check(!game.RowWith("Players", "Ann").Shows("WIDGET:WORD_INVITE"), "she is invited already");
        ann.Send(new CSPairingAnswer { inviter_id = MyId, answer = InviteAnswer.INVITE_REFUSE_BY_USER, refuse_message = "One moment" });
        game.Until(() => game.Find("PartyInvitation").Shows("One moment"));
        game.Run(2);
        game.RowWith("Players", "Ann").Click("Invite");
        ann.Take<SCPairingReceiveInvitation>();
        game.Click("PartyInvitation/Close");
        game.Click("Lobby/Plaza");
        game.UntilStage(StageEnum.kPlaza);
        game.Click("Exit");
        game.UntilStage(StageEnum.kLobby);
        // The open invitation has to outlast the visit to the plaza and some further seconds in
        // the lobby, so that the list still offers no second one.
        game.Run(6);
        game.Click("Lobby/Invite");
        game.Check(!game.RowWith("Players", "Ann").Shows("WIDGET:WORD_INVITE"), "she is still asked");
        game.Shot("still asked");
        game.Click("PartyInvitation/Close");
        game.Click("Lobby/Plaza");
        game.UntilStage(StageEnum.kPlaza);
        // The answer reaches the player in the plaza. It has to be announced there, and the new
        // party then takes the player to the lobby without a click.
        ann.Send(new CSPairingAnswer { inviter_id = MyId });
        game.See(I18N.Format("ARENA:MSG_{0}_JOIN_PARTY", "Ann"));
        game.UntilStage(StageEnum.kLobby);
    }

    [Journey("Social")]
    private static void Meets_a_friend_in_the_plaza_and_goes_to_play(Driver game)
    {
        game.EnterLobby(build: static account => account.WithTutorialsDone());
        var (ann, bob) = (game.AddFriend("Ann"), game.AddPerson("Bob"));
        // Bob enters before Ann, and the order decides the rows: he is row 6 with the leader's
        // mark, and she is row 7, which is clicked below.
        bob.Succeed<SCPlazaJoin>(new CSPlazaJoin());
        ann.Succeed<SCPlazaJoin>(new CSPlazaJoin());
        game.Click("Lobby/Plaza");
        game.UntilStage(StageEnum.kPlaza);
        game.Click("People");
        game.Check(game.Row(6, "PlazaPlayerList").Has("LeaderMarkObject"), "Bob was there first");
        game.Shot("a friend among the visitors");
        game.Row(7, "PlazaPlayerList").Click();
        game.Click("UserInfoMiniPopup/Invite");
        game.Shot("invited in the plaza");
        ann.Take<SCPairingReceiveInvitation>();
        ann.Send(new CSPairingAnswer { inviter_id = MyId });
        game.UntilStage(StageEnum.kLobby);
        game.Until(static () => StageImplParty.InvStatus == InvitationData.EPartySlotStatus.kInParty);
        ann.Send(new CSPairingQuit());
        game.Until(static () => !StageImplParty.HasParty);

        game.Click("Lobby/Plaza");
        game.UntilStage(StageEnum.kPlaza);
        // Ann leaves the plaza before she opens a room, while the player stays. Accepting her
        // invitation must lead from the plaza straight into the room, with no stop in the lobby.
        ann.Succeed<SCPlazaQuit>(new CSPlazaQuit());
        ann.Send(new CSJoinMatch { game_mode = GameMode.GM_STANDARD_CUSTOM });
        ann.Take<SCMatchRoomJoined>();
        ann.Succeed<SCMatchInvite>(new CSMatchInvite { invitee_id = MyId });
        game.Click("InviteParty/Accept");
        game.UntilStage(StageEnum.kCustomMatchingRoom);
    }

    /// <summary>Plays a match against the computer, whose players are popped at once.</summary>
    private static void PlayTogether(Driver game, string mate, Action? mateLoads = null)
    {
        game.ShootsNewScreens = false;
        KivGameServerManager.Instance.SendCSSCJoinPairingMatch(new CSPairingJoinMatch { game_mode = GameMode.GM_AI_EASY }, null);
        game.Until(static () => KivGameServerManager.Instance.Flavor == "pvp");
        // The seats tell who plays on which side. Both lookups need a player who is logged in and
        // already in a room, which is why the match has to be under way first.
        var seats = game.Server.Server.Run(static call => Kiv.Server.Room.Of(call.Find(MyId)!)!.Seats);
        // Has to run before the wait for the activated match, because a partner without a client
        // reports the end of loading only here. A computer partner needs nothing.
        mateLoads?.Invoke();
        game.Until(static () => ServedMatch.Shown?.Presentation.IsActivated == true, atMost: 120);
        var core = Matches.JudgeOf(game.Server.Server, MyId)!.Core;
        var team = seats.Find(seat => seat.OpenId == MyId)!.Team;
        game.Equal(team, seats.Find(seat => seat.OpenId == mate)!.Team);
        // Everybody outside the player's team is put out of the game, which leaves that team as
        // the winner. The number of the seat serves as the player's number in the match. The
        // forced state changes the player, and the report lets the match count the death.
        foreach (var seat in seats.Where(seat => seat.Team != team))
        {
            var foe = core.GetPlayerByUID((uint)seat.Slot)!;
            core.ChangePlayerStateForcibly<Player.PlayerDeadState>(foe);
            core.ReportDeath(foe, null);
        }
        // The match still has its ending to show, so the wait is generous. Shown is null again
        // once it has gone from the screen, and only then can the way back to the lobby begin.
        game.Until(static () => ServedMatch.Shown == null, atMost: 200);
        ServedMatch.ReturnToLobby(game);
    }
}
