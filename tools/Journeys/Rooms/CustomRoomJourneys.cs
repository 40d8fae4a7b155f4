/*
 * Drives the rooms that players set up themselves: inviting, choosing map, mode and teams,
 * watching, and what happens when somebody leaves, is kicked or loses the connection. The
 * logged-in player acts through the driver's clicks and keys, while Ann is a bare protocol client
 * whose messages are sent and awaited by hand. Either the player opens the room and brings Ann in
 * with Invite, or AddOwner makes Ann the owner and she invites the player. Most checks wait until
 * MyRoom, the client's picture of the room, has caught up with the server.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Profile;
using Kiv.Client.Rooms;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Journeys.Chat;
using Kiv.Journeys.Social;
using Kiv.Journeys.Widgets;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Wire;
using static Kiv.Journeys.Rooms.Visit;

namespace Kiv.Journeys.Rooms;

internal static class CustomRoomJourneys
{
    /// <summary>
    /// Goes through the whole life of a room: each reason why it can't start yet, its settings, a
    /// match, and the return with the same settings. The refusals come in a fixed order, as too few
    /// players are reported before players who aren't ready.
    /// </summary>
    [Journey("Lobby")]
    private static void Custom_room_is_set_up_played_and_returned_to(Driver game)
    {
        game.LogInAsVeteran();
        var ann = game.AddFriend("Ann", account => account.AtLevel(20));
        game.EnterCustomRoom();
        game.Shot("custom room");
        game.ClickInOneFrame(game.Find("Start"));
        game.See("EC_GAME_MATCH_NOT_ENOUGH_PARTICIPANTS");
        Invite(game, ann, isFriend: true);
        game.Click("NextMAP");
        game.Run(0.2f);
        game.Click("PreviousTIME");
        game.Run(2);
        game.Check(MyRoom.Config is { MapId: > 0, GamePlayTimeLv: 0 }, $"{MyRoom.Config}");
        game.Click("AddBot");
        game.Click("AddBot");
        // The player, Ann and two computer players make four. The next Start is refused because
        // Ann hasn't said that she is ready.
        game.Until(() => MyRoom.PlayerCount == 4, atMost: 2);
        game.ClickInOneFrame(game.Find("Start"));
        game.See("EC_GAME_MATCH_NOT_READY");
        game.Run(0.6f);
        game.ClickInOneFrame(game.Find("Pet"));
        game.See("ROOM:MSG_WITHOUT_PETS");
        game.Run(0.4f);
        game.Shot("pets stay at home");
        game.Run(1.7f);
        game.Click("Place1/Computer");
        game.Click("AISettingPopup/Harder");
        game.Row(3, "AISettingPopup/Characters").Click("Figure");
        game.ShotAtRest("computer player");
        game.Key(Key.Escape);
        // A place on the screen is not the index of a slot: the computer player at Place1 sits in
        // slot 2. The rows of the list count from 0, so row 3 is the character with the id 4.
        game.Until(() => MyRoom.Slots[2] is { Character.Id: 4, State.AIDifficulty: CustomAiMode.CAM_HARD }, atMost: 2);
        game.Click("ChangeTeam");
        game.Until(() => MyRoom.MySlot!.Team == 1, atMost: 2);
        // The player has just gone to team 1, so Ann takes team 0 and both sides stay occupied.
        ann.Ask<SCMatchRoomUpdateTeam>(new CSMatchChangeTeam { team = 0 });
        ann.Succeed<SCToggleMatchReady>(new CSToggleMatchReady());
        game.Run(1);
        game.Shot("all ready");

        game.Click("Start");
        game.See("3");
        game.Shot("starting");
        // Ann leaves during the countdown, which calls the start off. That is why Start is clicked
        // again, after a computer player has taken her place and brought the number back to four.
        ann.Send(new CSQuitMatch());
        game.Click("AddBot");
        game.Run(0.5f);
        game.Click("Start");
        game.UntilStage(StageEnum.kGamePlay, atMost: 6);
        game.Equal(MyRoom.Config!.MapId, MyRoom.MapId);

        game.UntilStage(StageEnum.kGameScoreResult, atMost: 200);
        Online.ServedMatch.PassResult(game);
        game.UntilStage(StageEnum.kCustomMatchingRoom);
        game.Run(1);
        // The room must come back as it was left, with four players, the chosen map and the
        // shortest time, and it must be possible to start it again at once.
        game.Check(MyRoom is { PlayerCount: 4, Config: { MapId: > 0, GamePlayTimeLv: 0 } });
        game.Click("Start");
        game.See("ROOM:WORD_GO");
    }

    /// <summary>
    /// Switches between modes with and without teams, since each of them allows other things in the
    /// room. It ends with a full room of sixteen, where the layout is at its tightest.
    /// </summary>
    [Journey("Lobby")]
    private static void Custom_room_changes_its_mode_and_has_an_observer(Driver game)
    {
        game.LogInAsVeteran();
        var ann = game.Server.AddPlayer("Ann", account => account.AtLevel(20));
        game.EnterCustomRoom();
        Invite(game, ann);
        game.Click("GameConfig/Mode");
        game.Row(1, "Modes").Click("Choice");
        game.Run(2.3f);
        game.ClickInOneFrame(game.Find("ChangeTeam"));
        game.See("LOBBY:MSG_MODE_WITHOUT_TEAMS");
        game.Click("Observe");
        game.Until(() => MyRoom.IsMeObserver, atMost: 2);
        game.Click("GameConfig/Mode");
        game.ShotAtRest("modes");
        game.Row(5, "Modes").Click("Choice");
        game.See("COMMON:MSG_GAME_MODE_CHANGED");
        game.Run(2);
        game.ClickInOneFrame(game.Find("Start"));
        // The owner is observing and Ann is the only player, so there can't be two teams. The
        // owner has to take a place again before the room can be filled.
        game.See("ROOM:MSG_TWO_TEAMS_MUST_PLAY");
        game.Run(1.5f);
        game.Click("Observer");
        for (var i = 0; i < 5; i++)
            game.Click("AddBot");
        game.Click("Place3/Computer");
        game.See("ROOM:MSG_NO_SUPER_SKILLS");
        game.ShotAtRest("computer player without a super skill");
        game.Key(Key.Escape);
        game.Click("PickTeam");
        game.ShotAtRest("teams");
        // Rows count from 0 like the teams do, so row 6 is team 6.
        game.Row(6, "Teams").Click("Team");
        game.Until(() => MyRoom.MySlot!.Team == 6, atMost: 2);
        game.Run(1);
        // Seat maps the places on the screen to the slots of the room. Ann's place has to be
        // looked up, because it depends on the mode and the teams and not on the order in which
        // players came.
        game.Click($"Place{RoomLayout.Seat(MyRoom, [.. Enumerable.Range(0, 16)]).Single(place => place.Value.Nickname == "Ann").Key}/Kick");
        game.Click("Confirm");
        ann.Take<SCMatchRoomLeft>();
        game.Hands = Hands.Keys;
        // Ann is gone, so the player and five computer players are left, and ten more make
        // sixteen. The focus stays on the button, and Enter asks for a seventeenth, which the
        // server refuses.
        for (var i = 0; i < 10; i++)
            game.Click("AddBot");
        game.ShotAtRest("full room");
        game.Key(Key.Return);
        game.See("EC_GAME_MATCH_FULL");
        game.Check(!Looks.AreaOf(game.Find("Place14/Kick").Object).Overlaps(Looks.AreaOf(game.Find("Write").Object)), "the chat covers no button");
        game.Key(Key.Escape);
        game.UntilStage(StageEnum.kLobby);
    }

    /// <summary>
    /// When somebody changes teams, the places are arranged anew, and a click already on its way
    /// could hit the wrong player. For a moment after such a change, a place must not react to a
    /// click.
    /// </summary>
    [Journey("Lobby")]
    private static void A_click_on_a_place_whose_player_has_just_changed_kicks_nobody(Driver game)
    {
        game.LogInAsVeteran();
        var ann = game.Server.AddPlayer("Ann", account => account.AtLevel(20));
        game.EnterCustomRoom();
        Invite(game, ann);
        for (var i = 0; i < 6; i++)
            game.Click("AddBot");
        game.Run(1);
        var (slot, place) = (FindAnn().Value, FindAnn().Key);
        // The teams are 0 and 1 here, so 1 - team is the other one. The slot was read before the
        // request and still holds the old team.
        ann.Ask<SCMatchRoomUpdateTeam>(new CSMatchChangeTeam { team = 1 - slot.Team });
        game.Until(() => FindAnn().Key != place, atMost: 2);
        game.Run(0.2f);
        // Comes 0.2 seconds after the change and has to be ignored, so no question appears. The
        // same click 0.4 seconds later counts, and whoever sits there now is kicked: 8 players
        // become 7.
        game.ClickInOneFrame(game.Find($"Place{place}/Kick"));
        game.Run(0.4f);
        game.Check(!game.IsShown(UISlotType.kGlobal_OkCancelMessageBox), "the click was meant for Ann");
        game.Click($"Place{place}/Kick");
        game.Click("Confirm");
        game.Until(() => MyRoom.PlayerCount == 7, atMost: 2);

        static KeyValuePair<int, PlayerSlotData> FindAnn() =>
            RoomLayout.Seat(MyRoom, [.. Enumerable.Range(0, 8)]).Single(static place => place.Value.Nickname == "Ann");
    }

    /// <summary>
    /// An invitation blocks the button on the card and shows a count of seconds in its place. The
    /// second round proves that a refusal frees the button again, as it couldn't be clicked
    /// otherwise.
    /// </summary>
    [Journey("Lobby")]
    private static void Players_card_invites_into_the_custom_room_again_after_a_refusal(Driver game)
    {
        game.LogInAsVeteran();
        var ann = game.Server.AddPlayer("Ann", account => account.AtLevel(20));
        game.EnterCustomRoom();
        GameStageContainer.Instance.CurrentStageComponent!.OpenMiniProfile(ann.OpenId);
        for (var time = 0; time < 2; time++)
        {
            game.Click("UserInfoMiniPopup/COMMON:WORD_INVITE_MATCH");
            var inviter = ann.Take<SCMatchReceiveInvitation>().inviter_id;
            game.Run(2.5f);
            game.Check(!game.IsShown("UserInfoMiniPopup/COMMON:WORD_INVITE_MATCH"), "the seconds are counted");
            game.Shot("waiting for an answer");
            ann.Succeed<SCMatchInviteAnswer>(new CSMatchInviteAnswer { answer = InviteAnswer.INVITE_REFUSE_BY_USER, inviter_id = inviter });
            game.See("Ann has declined.");
            game.Run(3);
        }
    }

    /// <summary>
    /// Plays the guest's side: no buttons for settings or computer players, being kicked, and
    /// taking over the room when its owner quits.
    /// </summary>
    [Journey("Lobby")]
    private static void Custom_room_is_inherited_or_left_by_a_guest(Driver game)
    {
        game.LogInAsVeteran();
        var ann = AddOwner(game);
        Join();
        game.Check(!game.IsShown("AddBot") && !game.IsShown("NextMAP"));
        // Ann closes slot 5 and moves to slot 4. The guest's client has to follow both, and the
        // leader's index has to move along with her.
        ann.Send(new CSToggleMatchSlot { slot = 5 });
        ann.Send(new CSMoveMatchSlot { new_slot = 4 });
        game.Until(() => MyRoom is { LeaderIndex: 4, ClosedCount: 1, PlayerCount: 2 }, atMost: 2);
        game.Run(0.5f);
        game.Shot("as a guest");
        game.Click("Button_Ready");
        ann.Succeed<SCMatchKickUser>(new CSMatchKickUser { slot = MyRoom.PlayerIndex });
        game.See("CUSTOMMATCH:MSG_KICKOUT");
        game.UntilStage(StageEnum.kLobby);
        // The pointer still rests where the Ready button was. A player who clicks just as the room
        // closes must not set off anything in the lobby.
        game.ClickPointer();
        game.Run(1);
        game.Check(GameStageLobby.Instance.IsIdle, "the click was meant for the button in the room");
        Join();
        game.Click("Button_Ready");
        game.See("ROOM:WORD_NOT_READY");
        ann.Send(new CSQuitMatch());
        // Only the leader has this button, so the click itself already waits for the room to be
        // inherited. The two players are the new leader and the computer player.
        game.Click("AddBot");
        game.Until(() => MyRoom.PlayerCount == 2 && MyRoom.IsMyPlayerLeader, atMost: 2);

        void Join()
        {
            ann.Succeed<SCMatchInvite>(new CSMatchInvite { invitee_id = DataManager.User.ServerData.LoginID });
            game.Click("InvitePartyPopup/Accept");
            game.UntilStage(StageEnum.kCustomMatchingRoom);
            game.Run(1);
        }
    }

    /// <summary>
    /// Follows a lost owner step by step: a short cut isn't shown, a longer one is marked, then the
    /// room goes to the guest, and in the end the place is given up. Ann has a line of her own, so
    /// cutting it leaves the player's connection alone.
    /// </summary>
    [Journey("Lobby")]
    private static void An_owner_whose_line_is_cut_is_marked_and_passes_the_room_on(Driver game)
    {
        game.LogInAsVeteran();
        var line = new MemoryNetwork.Line(game.Server.Network);
        var ann = AddOwner(game, line);
        ann.Succeed<SCMatchInvite>(new CSMatchInvite { invitee_id = DataManager.User.ServerData.LoginID });
        game.Click("InvitePartyPopup/Accept");
        game.UntilStage(StageEnum.kCustomMatchingRoom);
        game.Click("Button_Ready");
        line.IsDown = true;
        game.Run(7);
        game.Check(!game.IsShown("PS_CONNECTION_LOST"), "a short cut is nobody's business");
        game.See("PS_CONNECTION_LOST");
        game.ShotAtRest("owner lost");
        game.Until(() => MyRoom.IsMyPlayerLeader, atMost: 6);
        game.Run(0.5f);
        game.Shot("room passed on");
        game.Click("AddBot");
        // Ann still counts although she is away: guest, Ann and the computer player make three.
        // She has lost the room but not yet her place.
        game.Until(() => MyRoom.PlayerCount == 3, atMost: 2);

        // The line has to be up before the session reconnects. Coming back in time removes the
        // mark. When the line is cut again and stays down, her place is free after 62 seconds at
        // the latest, and two players remain.
        line.IsDown = false;
        ann.Session.Stop();
        ann.Session.Reconnect();
        game.Until(() => !game.IsShown("PS_CONNECTION_LOST"), atMost: 3);
        line.IsDown = true;
        game.Until(() => MyRoom.PlayerCount == 2, atMost: 62);
    }

    /// <summary>
    /// The server has already put the player into a room when the line breaks, and drops them from
    /// it later. Each kind of room gives its own reason, and afterwards the client must be free to
    /// enter a new room.
    /// </summary>
    [Journey("Lobby")]
    private static void A_player_who_is_lost_on_the_way_to_a_room_can_open_another(Driver game)
    {
        game.LogInAsVeteran();
        // The delay leaves time between the moment the server knows the room and the moment the
        // client has arrived there. The line is cut in that gap.
        game.Line.Latency = TimeSpan.FromMilliseconds(200);
        Lose(GameMode.GM_AI_EASY, "EC_MATCH_CANCEL_UNSTABLE_PLAYER");
        Lose(GameMode.GM_STANDARD_CUSTOM, "EC_GAME_MATCH_CANNOT_STAY");
        game.EnterCustomRoom();

        void Lose(GameMode mode, string reason)
        {
            Client.Lobby.GameStageLobby.Instance.Matching.JoinAtOnce(mode);
            // Asks the server's account and not the client, which may not have heard of the room
            // yet. The line comes back only after the server has given the player up, or the
            // client would simply return to the room.
            game.Until(() => game.WithAccount(static account => Server.Room.Of(account) != null));
            game.Line.IsDown = true;
            game.Until(() => game.WithAccount(static account => Server.Room.Of(account) == null), atMost: 70);
            game.Line.IsDown = false;
            game.See(reason, atMost: 10);
            game.Shot(reason);
        }
    }

    /// <summary>
    /// With 1.1 seconds of delay on every message, the restarted client is still being led to its
    /// room when the server drops it from there. It must end in the lobby and not wait for a room
    /// that is gone.
    /// </summary>
    [Journey("Lobby")]
    private static void A_player_who_returns_too_slowly_after_a_crash_reaches_the_lobby(Driver game)
    {
        game.LogInAsVeteran();
        game.EnterCustomRoom();
        game.Server.Network.Cut();
        game.Server.Network.Latency = TimeSpan.FromMilliseconds(1100);
        game.Restart();
        game.Until(() => game.WithAccount(static account => Server.Room.Of(account) == null), atMost: 60);
        game.Check(game.WithAccount(static account => account.Client is { Session.IsRedirecting: true }), "the player was on the way to the room");
        game.UntilStage(StageEnum.kLobby);
    }

    /// <summary>
    /// A crash is played by cutting the network and restarting the client. Both kinds of room have
    /// to take the player back without a question.
    /// </summary>
    [Journey("Lobby")]
    private static void Custom_room_and_scoring_room_are_returned_to_after_a_crash(Driver game)
    {
        game.LogInAsVeteran();
        game.EnterCustomRoom();
        game.Click("AddBot");
        game.Run(0.5f);
        game.Server.Network.Cut();
        game.Restart();
        game.UntilStage(StageEnum.kCustomMatchingRoom);
        // Leaves time for the server to act on the old, broken connection. The player must still
        // own the room afterwards, with the computer player in it.
        game.Run(16);
        game.Check(MyRoom is { PlayerCount: 2, IsMyPlayerLeader: true });
        game.Shot("returned");
        game.Key(Key.Escape);
        game.UntilStage(StageEnum.kLobby);

        game.EnterRoom(GameMode.GM_21_BOUNTY_4V4);
        game.Server.Network.Cut();
        game.Restart();
        game.UntilStage(StageEnum.kScoringMatchingRoom);
        game.Click("Button_Ready");
        game.UntilStage(StageEnum.kGamePlay, atMost: 6);
    }

    /// <summary>
    /// Goes through the ways in which an invitation comes to nothing: declined with a ready-made or
    /// a typed answer, left to run out, received while writing in the chat, and accepted after the
    /// owner has gone.
    /// </summary>
    [Journey("Lobby")]
    private static void Room_invitation_is_declined_missed_or_too_late(Driver game)
    {
        game.LogInAsVeteran();
        var ann = AddOwner(game);
        Receive();
        game.ShotAtRest("invited");
        game.Click("InvitePartyPopup/Decline");
        game.Click("InvitePartyPopup/Stored");
        game.ShotAtRest("declining");
        game.Row(1, "Refusals").Click("Macro");
        game.Run(6);
        game.Click("InvitePartyPopup/Send");
        game.Equal("Maybe later!", ann.Take<SCMatchInviteRespond>().refuse_message);

        Receive();
        game.Click("InvitePartyPopup/Decline");
        game.Type("InvitePartyPopup/Message", "I have to eat now, sorry");
        game.Click("InvitePartyPopup/Send");
        // The field takes 14 characters and cuts the rest off, so the answer ends with the space
        // after "eat".
        game.Equal("I have to eat ", ann.Take<SCMatchInviteRespond>().refuse_message);

        Receive();
        // Without an answer, the invitation disappears by itself after 25 seconds.
        game.Run(25.1f);
        game.Check(!game.IsShown(UISlotType.kGlobal_InvitePartyPopup));
        game.Run(6);

        ChatJourneys.OpenChannel(game);
        game.Run(0.5f);
        game.Type("Good morning");
        Receive();
        game.Run(1);
        game.Shot("invited while writing");
        // The same key sends a chat message and accepts an invitation. While there is text to
        // send, the message comes first. In the last case below nothing is being written, and
        // Enter accepts.
        game.Key(Key.Return);
        game.Run(1);
        game.Check(game.IsShown(UISlotType.kGlobal_InvitePartyPopup), "the Enter that sends the message doesn't accept the invitation");
        game.Run(30);
        game.Click("ChatWindow/Close");

        Receive();
        ann.Send(new CSQuitMatch());
        game.Run(0.5f);
        game.Key(Key.Return);
        game.See("EC_GAME_MATCH_NOT_FOUND");

        // Ann invites the player again, and the helper returns once the invitation is on the
        // screen. The previous one has to be answered or to have run out by then.
        void Receive()
        {
            ann.Succeed<SCMatchInvite>(new CSMatchInvite { invitee_id = DataManager.User.ServerData.LoginID });
            game.See(UISlotType.kGlobal_InvitePartyPopup);
            game.Check(game.IsShown("Ann invites you to a custom room."));
        }
    }

    /// <summary>
    /// A player can be invited while searching for a match. Accepting has to end the search, or the
    /// player could be drawn into another match while sitting in Ann's room.
    /// </summary>
    [Journey("Lobby")]
    private static void Room_invitation_ends_a_search_and_leads_into_the_owners_match(Driver game)
    {
        game.LogInAsVeteran();
        var ann = AddOwner(game);
        game.Click("Lobby/Play");
        game.Run(0.3f);
        ann.Succeed<SCMatchInvite>(new CSMatchInvite { invitee_id = DataManager.User.ServerData.LoginID });
        game.Click("InvitePartyPopup/Accept");
        game.UntilStage(StageEnum.kCustomMatchingRoom);
        game.Click("Button_Ready");
        // Ann's start would be refused while the guest isn't ready, so the journey waits for the
        // room to react first.
        game.See("ROOM:WORD_NOT_READY");
        ann.Ask<SCMatchStart>(new CSMatchStart());
        game.UntilStage(StageEnum.kGamePlay, atMost: 6);
        game.Equal(2, MyRoom.PlayerCount);
    }

    /// <summary>
    /// The owner observes instead of playing, sees the result and returns to their room, where they
    /// can take a place again.
    /// </summary>
    [Journey("Lobby")]
    private static void Custom_room_is_watched_by_its_owner(Driver game)
    {
        StartToObserve(game);
        // Ann's client never loads the map, so the match ends without her.
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 120);
        game.WithAccount(account => game.Equal(PlayerStatus.PS_CUSTOM_OBSERVING_RESULT, account.Status()));
        Online.ServedMatch.PassResult(game);
        game.UntilStage(StageEnum.kCustomMatchingRoom);
        game.Click("Observer");
        // An observer isn't counted among the players. The two counted at the start were Ann and
        // the computer player, while the two here include the owner, so one of the others is no
        // longer in the room.
        game.Until(() => MyRoom is { IsMeObserver: false, IsMyPlayerLeader: true, PlayerCount: 2 }, atMost: 2);
    }

    /// <summary>
    /// Leaving in the middle of the match has to take the player out of the room as well, so they
    /// end in the lobby as merely connected. They chose this themselves, so no message may tell
    /// them about it.
    /// </summary>
    [Journey("Lobby")]
    private static void Leaves_a_custom_room_while_watching_its_match(Driver game)
    {
        StartToObserve(game);
        game.Until(() => game.IsShown("WatchQuit"), atMost: 60);
        game.Click("WatchQuit");
        game.See("COMMON:MSG_EXIT_MATCH_TO_LOBBY_CONFIRM");
        game.Shot("question to an observer");
        game.Click("COMMON:WORD_OK");
        game.UntilStage(StageEnum.kLobby);
        game.WithAccount(account => game.Equal(PlayerStatus.PS_CONNECTED, account.Status()));
        game.Run(1);
        game.Check(!game.IsShown("OkMessageBox/Confirm"), "the player knows that they have left");
    }

    /// <summary>
    /// Brings the player into the match of their own room as an observer, with Ann and a computer
    /// player on the field. It ends in the stage kGamePlay.
    /// </summary>
    private static void StartToObserve(Driver game)
    {
        game.LogInAsVeteran();
        var ann = game.Server.AddPlayer("Ann", account => account.AtLevel(20));
        game.EnterCustomRoom();
        Invite(game, ann);
        game.Click("Observe");
        game.Until(() => MyRoom.IsMeObserver, atMost: 2);
        game.Click("AddBot");
        game.Until(() => MyRoom.PlayerCount == 2, atMost: 2);
        ann.Succeed<SCToggleMatchReady>(new CSToggleMatchReady());
        game.Click("Start");
        game.See("2");
        game.Shot("watching owner starts");
        // During the countdown neither Escape nor the Observer button may have an effect. The
        // match still has to begin with the owner observing.
        game.Key(Key.Escape);
        game.ClickInOneFrame(game.Find("Observer"));
        game.UntilStage(StageEnum.kGamePlay, atMost: 6);
        game.Check(MyRoom is { IsMeObserver: true, PlayerCount: 2 });
    }

    /// <summary>
    /// Team -1 makes Ann an observer of her own room. The mark for a lost connection takes the
    /// place of the word for watching, and the word has to return when she does.
    /// </summary>
    [Journey("Lobby")]
    private static void A_watching_owner_is_marked_while_away(Driver game)
    {
        game.LogInAsVeteran();
        var line = new MemoryNetwork.Line(game.Server.Network);
        var ann = AddOwner(game, line);
        ann.Succeed<SCMatchInvite>(new CSMatchInvite { invitee_id = DataManager.User.ServerData.LoginID });
        game.Click("InvitePartyPopup/Accept");
        game.UntilStage(StageEnum.kCustomMatchingRoom);
        ann.Ask<SCMatchRoomUpdateTeam>(new CSMatchChangeTeam { team = -1 });
        game.See("ROOM:WORD_WATCHING");
        line.IsDown = true;
        game.See("PS_CONNECTION_LOST", atMost: 12);
        game.Shot("watching owner lost");
        line.IsDown = false;
        ann.Session.Stop();
        ann.Session.Reconnect();
        game.See("ROOM:WORD_WATCHING");
    }

    /// <summary>
    /// Adds Ann and gives her a room, so the logged-in player can be its guest. A line of her own
    /// lets a journey cut her connection separately.
    /// </summary>
    public static ProtocolClient AddOwner(Driver game, MemoryNetwork.Line? line = null)
    {
        var ann = game.Server.AddPlayer("Ann", account => account.AtLevel(20), line);
        OpenRoom(game, ann);
        return ann;
    }

    /// <summary>
    /// Raises the event of a found match with the owner as its sole member, instead of going
    /// through a client's lobby. The message about the joined room is taken here, so a later Take
    /// doesn't come upon it.
    /// </summary>
    private static void OpenRoom(Driver game, ProtocolClient owner)
    {
        game.Server.Server.Run(call => call.Raise(new MatchFound((int)GameMode.GM_STANDARD_CUSTOM, [new(owner.OpenId, 0)], 0)));
        owner.Take<SCMatchRoomJoined>();
    }

    /// <summary>
    /// Invites the guest from the player's room and lets them accept, then closes the list. Place5
    /// has to be free. A friend is listed at once, while anybody else must be searched for. The
    /// search is for "Ann", so the guest needs that name.
    /// </summary>
    private static void Invite(Driver game, ProtocolClient guest, bool isFriend = false)
    {
        game.Click("Place5/Invite");
        if (!isFriend)
        {
            game.Click("PartyInvitation/Search");
            game.Type("PartyInvitation/Nickname", "Ann");
            game.Key(Key.Return);
        }
        game.Row(0, "Players").Click("Invite");
        game.ShotAtRest("invitation");
        var inviter = guest.Take<SCMatchReceiveInvitation>().inviter_id;
        guest.Succeed<SCMatchInviteAnswer>(new CSMatchInviteAnswer { answer = InviteAnswer.INVITE_ACCEPT, inviter_id = inviter });
        // The row loses its button when the client has learned of the answer. Closing the list
        // before that could leave the journey with a room the guest hasn't entered yet.
        game.Until(() => !game.Row(0, "Players").Has("Invite"));
        game.Key(Key.Escape);
        game.Check(!game.IsShown(UISlotType.kLobby_PartyInvitation));
    }
}
