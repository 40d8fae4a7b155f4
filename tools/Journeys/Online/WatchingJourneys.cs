/*
 * Plays served matches in which the player talks by emoticons, is popped, watches others and
 * leaves again. A journey logs in, creates a ServedMatch and waits for its start, then forces
 * events through match.Pop or the judge's core and checks what the client shows. Watched and
 * IsTalking read the static ServedMatch.Shown, so they work only while a match is on screen. For
 * matches in which the player is only an observer, Observe seats two friends who are bare protocol
 * clients, driven by the game's own steps.
 */
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using static Kiv.Protocol.GameMode;

namespace Kiv.Journeys.Online;

internal static class WatchingJourneys
{
    /// <summary>
    /// Null while nobody is being watched, which the revival journey uses as the sign that the
    /// player is back on the board.
    /// </summary>
    private static Player? Watched => ServedMatch.Shown!.Presentation.Hud.Find<InGameObserverUISystem>()!.Spectated;

    /// <summary>
    /// Throws if the view has no player with this uid, so a false result means that the player is
    /// there and silent.
    /// </summary>
    private static bool IsTalking(uint uid) => ServedMatch.Shown!.Presentation.View.Players.Find(uid)!.Sign.Emoji.IsShown;

    /// <summary>
    /// The player has uid 0 and the friend on the same team has uid 1. Emoticons go both ways
    /// first, and later the call for help travels as a chat message too.
    /// </summary>
    [Journey("Online")]
    private static void Talks_by_emoticons(Driver game)
    {
        game.Hands = Hands.Mouse;
        ServedMatch.LogIn(game);
        var ann = AddFriend(game);
        var match = new ServedMatch(game, GM_21_STANDARD_2V2, seconds: 60, friend: ann);
        Load(game, ann);
        match.WaitForStart();
        game.Click("Emoticons");
        game.Row(5).Click();
        game.Check(!IsTalking(0), "emoticons that the player doesn't own are locked");
        game.Shot("emoticon list");
        game.Row(1).Click();
        game.Equal("»emoji«2", ann.Take<SCChatMessage>().chat_msg.msg);

        // The friend has no screen to choose an emoticon on, so her message is built with the
        // server manager's own translation and sent as match chat.
        var line = new KivGameServerManager.ChatMessage { LoginIdSender = ann.OpenId, Nickname = "Ann", ChatText = "»emoji«1" };
        ann.Send(new CSChatMessage
        {
            chat_type = ChatType.CT_INGAME, chat_msg = KivGameServerManager.TranslateChatMessage(ChatMessageType.CMT_CHAR_EMOTICON, line),
        });
        // Both must show at once, so the player's own emoticon has to be still visible when the
        // friend's arrives.
        game.Until(() => IsTalking(0) && IsTalking(1), atMost: 1);
        game.Run(0.4f);
        game.Shot("emoticons");

        game.Run(1.5f);
        game.Key(Key.T);
        game.Pad(PadButton.RightShoulder);
        game.Shot("emoticon by keys");
        game.Key(Key.G);
        // Choosing by keys and pad must send the same message as the click on row 1 did.
        game.Equal("»emoji«2", ann.Take<SCChatMessage>().chat_msg.msg);

        game.Until(() => ServedMatch.Core.PlayTime > 5);
        // The player stays beside the bubble just placed and is trapped by it, which brings up the
        // call for help.
        game.Key(Key.Space);
        game.See("INGAMEUI:WORD_HELP");
        game.Run(0.3f);
        game.Shot("trapped");
        game.Key(Key.H);
        game.Until(() => ann.Inbox.OfType<SCChatMessage>().Any(), atMost: 1);
        // The key has already sent a call, so this click comes too soon after it and must not send
        // another. The count below stays at 1, because the earlier messages were taken out of the
        // inbox.
        game.Click("Help");
        game.Run(0.5f);
        game.Equal(1, ann.Inbox.OfType<SCChatMessage>().Count());
        // With the only teammate popped, the button must go although the player is still trapped.
        match.Pop(1, killer: null);
        game.Until(() => !game.IsShown("INGAMEUI:WORD_HELP"), atMost: 1);
        game.Check(ServedMatch.Core.MyPlayer!.IsInBalloonState, "nobody is there who could help");
    }

    [Journey("Online")]
    private static void Calls_nobody_where_each_plays_for_themselves(Driver game)
    {
        ServedMatch.LogIn(game);
        new ServedMatch(game, GM_21_INDIV_SURVIVAL_16, seconds: 60).WaitForStart();
        game.Until(static () => ServedMatch.Core.PlayTime > 5);
        game.Key(Key.Space);
        // Waits for the trap first. Otherwise the check below would pass merely because a free
        // player has nothing to call for.
        game.Until(static () => ServedMatch.Core.MyPlayer is { IsInBalloonState: true }, atMost: 5);
        game.Key(Key.H);
        game.Run(0.3f);
        game.Check(!IsTalking(0));
    }

    /// <summary>
    /// Follows the camera through a team's defeat: first to the friend with uid 1, then to an
    /// opponent once the whole team is out, and on to somebody else when that opponent is popped
    /// too.
    /// </summary>
    [Journey("Online")]
    private static void Is_popped_for_good_and_watches_a_friend(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GM_21_TEAM_SURVIVAL, seconds: 60);
        match.WaitForStart();
        game.Run(1);
        match.Pop(0, killer: 4);
        game.See("GAMEMODE:WORD_SURVIVAL_DESC_4");
        game.Shot("popped for good");
        game.Check(!game.IsShown("GamePadView/Menu"), "Leave is in the window");
        game.Click("COMMON:WORD_OBSERVE_TEAM_BUTTON");
        game.Equal(1u, Watched?.UID);
        game.Click("Core");
        game.Run(0.5f);
        game.Shot("watching a friend");
        game.Click("Core");
        // Escape only asks here. Cancelling keeps the player in the match, which the following
        // pops need.
        game.Key(Key.Escape);
        game.See(ServedMatch.LeaveQuestion(8));
        game.Click("COMMON:WORD_CANCEL");

        match.Pop(1, killer: 2);
        game.See("GAMEMODE:WORD_SURVIVAL_DESC_6");
        game.Run(1);
        game.Shot("whole team popped");
        game.Key(Key.Return);
        // The camera is now on uid 4, who popped the player, and not on uid 2, who popped the
        // friend.
        game.Equal(4u, Watched?.UID);
        match.Pop(4, killer: 2);
        // No key is pressed between the pop and this check, so the camera has to move on by
        // itself.
        game.Check(Watched is { UID: not 4, State: not Player.PlayerDeadState }, "the camera goes on to somebody who lives");
        game.Click("PlayerList");
        game.Row(1).Click();
        // Rows of the list aren't uids: row 1 leads to the player with uid 3.
        game.Equal(3u, Watched?.UID);
        game.Shot("player list");

        game.Click("Leave");
        match.Finish();
    }

    [Journey("Online")]
    private static void A_hint_waits_until_the_popped_player_has_chosen_to_watch(Driver game)
    {
        ServedMatch.LogIn(game);
        game.Host.Preferences.Set(BeginnerTipsUISystem.PLAYERPREF_KEY, "");
        var match = new ServedMatch(game, GM_21_TEAM_SURVIVAL, seconds: 60);
        match.WaitForStart();
        game.Until(static () => ServedMatch.Core.PlayTime > 5);
        game.Key(Key.Space);
        // Being trapped is what makes the hint due. The pop must follow while the hint is still
        // waiting, so that the window comes before it.
        game.Until(static () => ServedMatch.Core.MyPlayer is { IsInBalloonState: true }, atMost: 5);
        match.Pop(0, killer: 4);
        game.See("GAMEMODE:WORD_SURVIVAL_DESC_4");
        // Gives the hint ample time to appear too early. It may come only after the click on
        // SpectateButton.
        game.Run(5);
        game.Check(!game.View.Shows("BEGINNER:MSG_TRAPPED"), "the window would cover the hint");
        game.Click("SpectateButton");
        game.See("BEGINNER:MSG_TRAPPED", atMost: 10);
    }

    [Journey("Online")]
    private static void Looks_around_on_a_large_board_while_watching(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GM_21_INDIV_SURVIVAL_16, seconds: 60);
        match.WaitForStart();
        game.Run(1);
        match.Pop(0, killer: 4);
        game.Click("SpectateButton");
        game.Run(1);
        var camera = ServedMatch.Shown!.Presentation.View.Camera;
        // Puts the pointer at a fixed place, so that the pulls don't depend on where the last
        // click left it.
        game.MovePointer(default);
        // The first pull lets go of the player whom the camera follows.
        Pull(holds: 0.5f);
        // After a pause before the release, the board has moved exactly as far as the mouse.
        // Released at once, it glides on by another fifth, hence 1.20 below.
        game.Equal("1.00", $"{Pull(holds: 0.5f):0.00}");
        game.Equal("1.20", $"{Pull(holds: 0):0.00}", "a quick swipe");
        game.Check(camera.IsSteered, "the camera stays where the player has put it");
        // Going on to the next player also ends the steering by hand.
        game.Key(Key.Return);
        game.Check(!camera.IsSteered, "the camera follows the next player");

        // Returns how far the board goes, compared with the mouse.
        float Pull(float holds)
        {
            // The pull is in screen pixels, while the camera's centre is in units of the board.
            // Dragging to the left moves the centre to the right, so the result is positive.
            var (start, pull) = (camera.Camera.Area.Center.X, 50);
            game.PressPointer();
            game.Drag(new(-pull, 0));
            // The pause comes before the release, because the speed at the release decides about
            // the glide. The run after it lets the glide end before the centre is read.
            game.Run(holds);
            game.Release();
            game.Run(1.2f);
            // Turns pixels into board units by the camera's height. With a height of 10 on a
            // screen of 1000 pixels, a pull of 50 is 0.5 units, so a move of 0.6 gives 1.20.
            return (camera.Camera.Area.Center.X - start) / (pull * camera.Camera.Height / game.Host.Screen.Height);
        }
    }

    [Journey("Online")]
    private static void Leaves_a_match_without_teams_only_on_purpose(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GM_21_INDIV_SURVIVAL_16, seconds: 60);
        match.WaitForStart();
        game.Run(1);
        match.Pop(0, killer: 4);
        game.Click("SpectateButton");
        // Gives some control the focus, so that the check after Tab has something to compare.
        // Without focus, null would equal null, which is why null is ruled out there as well.
        game.Key(Key.Right);
        var focused = game.Focused?.Object;
        game.Key(Key.Tab);
        game.Run(0.1f);
        game.Shot("all ranks");
        game.Check(focused != null && game.Focused?.Object == focused, "Tab shows all ranks and nothing else");
        game.Key(Key.M);
        game.Run(0.1f);
        game.Check(game.IsShown("CentermapUIHolder/Swap"));
        // The first Escape closes only the map and must not raise the question about leaving as
        // well.
        game.Key(Key.Escape);
        game.Run(0.3f);
        game.Check(!game.IsShown("CentermapUIHolder/Swap") && !game.IsShown("COMMON:MSG_EXIT_MATCH_TO_LOBBY_CONFIRM"));
        game.Pad(PadButton.East);
        game.See("COMMON:MSG_EXIT_MATCH_TO_LOBBY_CONFIRM");
        game.Shot("question to a player who is out");
        game.Key(Key.Escape);
        game.Run(1);
        game.Check(!game.IsShown("COMMON:MSG_EXIT_MATCH_TO_LOBBY_CONFIRM"), "the second Escape answers no");
        game.Click("Leave");
        match.Finish();
    }

    /// <summary>
    /// Puts the player on an open exit instead of walking there, then checks that somebody who got
    /// away can watch and leave without being asked.
    /// </summary>
    [Journey("Online")]
    private static void Gets_away_in_tag_and_leaves_without_a_warning(Driver game)
    {
        ServedMatch.LogIn(game);
        // In such a short match the exits open as soon as there are hunters, so none can catch the player before.
        var match = new ServedMatch(game, GM_21_ZOMBIE, seconds: 20);
        match.WaitForStart();
        // Stays null until the event on the judge's core names a cell, so the callback must be
        // registered before the wait begins.
        var (core, exit) = (match.Judge.Core, default(StCellCoord?));
        core.Events.RegisterEventCallback<ZombieWarpStateChangedEventData>(warp => exit = warp.Coord);
        game.Until(() => exit != null, atMost: 60);
        // Moves the player on the judge's core, so the client learns of the escape only through
        // the server.
        core.PerformSetPlayerPosition(core.GetPlayerByUID(0)!, exit!.Value.Center, default, stopped: true, ignorePass: true);
        game.Until(() => game.IsShown("WATCH:MSG_ESCAPED"), atMost: 1);
        game.Click("SpectateButton");
        game.Click("Leave");
        match.Finish("got away");
    }

    /// <summary>
    /// The account is rich because the return costs gems. The steps separate hasty presses, a
    /// deliberate refusal and a deliberate purchase.
    /// </summary>
    [Journey("Online")]
    private static void Comes_back_for_gems(Driver game)
    {
        ServedMatch.LogIn(game, static account => account.Rich());
        var match = new ServedMatch(game, GM_ZOREVURO_COOP, seconds: 60);
        match.WaitForStart();
        game.Run(1);
        match.Pop(0, killer: 0);
        game.See("WATCH:WORD_REVIVE");
        // These presses follow closely after the pop and must neither buy the return nor close the
        // offer.
        foreach (var button in new[] { PadButton.Left, PadButton.Left, PadButton.South })
            game.Pad(button);
        game.Run(0.2f);
        game.Check(ServedMatch.Core.MyPlayer!.State is Player.PlayerDeadState, "presses that were still meant for the match buy nothing");
        game.Shot("revival offered");
        // After this pause the keys count again, and Return now declines the offer, so the camera
        // goes to the partner.
        game.Run(1);
        game.Key(Key.Return);
        game.Equal(1u, Watched?.UID);
        game.Run(1);
        // The same key a second later must not be taken for a purchase, so somebody must still be
        // watched afterwards.
        game.Key(Key.Return);
        game.Run(0.5f);
        game.Shot("watching the partner");
        game.Check(Watched != null, "Enter doesn't buy the return that the player has just declined");
        game.Click("Revive");
        // The return is complete only when nobody is watched and the pad is unlocked.
        game.Until(static () => Watched == null && !ServedMatch.Shown!.Presentation.Pad!.Locked, atMost: 1);
        game.Check(!ServedMatch.Shown!.Presentation.Info.SkillTooltipActive, "a skill that the player had before isn't explained again");
    }

    /// <summary>
    /// The match lasts only 12 seconds, so it ends while the map and the question about leaving are
    /// open. Both must give way to the end.
    /// </summary>
    [Journey("Online")]
    private static void Sees_the_end_of_a_match_whatever_is_open(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GM_21_TEAM_SURVIVAL, seconds: 12);
        match.WaitForStart();
        game.Run(1);
        match.Pop(0, killer: 4);
        game.Click("COMMON:WORD_OBSERVE_TEAM_BUTTON");
        game.Key(Key.M);
        game.Click("Leave");
        game.See(ServedMatch.LeaveQuestion(8));
        game.Until(static () => ServedMatch.Shown?.End != null);
        game.Run(0.5f);
        game.Check(!game.IsShown(ServedMatch.LeaveQuestion(8)) && !game.IsShown("CentermapUIHolder/Swap"));
        game.Shot("time is up");
        match.Finish();
    }

    [Journey("Online")]
    private static void Observes_the_match_of_a_friend(Driver game)
    {
        Observe(game);
        game.Run(1);
        game.Equal(3u, Watched?.UID);
        game.Key(Key.Return);
        // The view's focus is compared too, since the name in the HUD and the camera could
        // otherwise part.
        game.Check(Watched is { UID: not 3 } && ServedMatch.Shown!.Presentation.View.Focus == Watched);
        game.Run(2);
        game.Shot("observer");
        game.Click("WatchQuit");
        game.UntilStage(StageEnum.kLobby);
    }

    [Journey("Online")]
    private static void Leaves_the_custom_match_of_a_friend(Driver game)
    {
        Observe(game, GM_STANDARD_CUSTOM);
        game.Click("WatchQuit");
        game.UntilStage(StageEnum.kLobby);
    }

    [Journey("Online")]
    private static void Watches_the_custom_match_of_a_friend_to_its_end(Driver game)
    {
        Observe(game, GM_STANDARD_CUSTOM);
        // The limit lies well above the match's 60 seconds, as the whole rest of it is watched.
        game.Until(() => game.IsShown("Okay"), atMost: 90);
        game.Click("Okay");
        game.Run(2);
        // A second page with the same button follows, and the pause before it gives that page time
        // to replace the first.
        game.Click("Okay");
        game.UntilStage(StageEnum.kLobby);
    }

    [Journey("Online")]
    private static void Watches_a_match_without_a_result_page_to_its_end(Driver game)
    {
        // Has to be set before Observe logs in and the match is created. No button is clicked
        // afterwards: the client must find its way to the lobby alone, and the account must be
        // free again.
        game.ServerHandlers = [typeof(SideRoadJourneys.Island)];
        Observe(game);
        game.UntilStage(StageEnum.kLobby, atMost: 90);
        game.Run(1);
        game.WithAccount(account => game.Equal(PlayerStatus.PS_CONNECTED, account.Status()));
    }

    [Journey("Online")]
    private static void Can_chat_again_when_the_observed_match_is_gone(Driver game)
    {
        Observe(game);
        // The server's message that the room is gone is pushed directly, without ending the match.
        // The player confirms it, and the flag for watching must then be cleared.
        game.WithAccount(static account => account.Push(new SCMatchRoomLeft()));
        game.Click("OkMessageBox/Confirm");
        game.UntilStage(StageEnum.kLobby);
        game.Check(!DataManager.User.CustomData.IsWatching);
    }

    /// <summary>
    /// Brings the player into a match between Ben and Ann as an observer. Ben takes the seat that
    /// the player has in the other journeys, and both friends must have loaded before the match can
    /// be watched.
    /// </summary>
    private static void Observe(Driver game, GameMode mode = GM_STANDARD)
    {
        ServedMatch.LogIn(game, account => account.InClub());
        var (ben, ann) = (AddFriend(game, "Ben"), AddFriend(game));
        var match = new ServedMatch(game, mode, seconds: 60, player: ben.OpenId, friend: ann);
        Load(game, ben);
        Load(game, ann);
        // Lets the match get under way before the player asks to watch it.
        game.Run(8);
        (DataManager.User.CustomData.IsWatching.Value, DataManager.User.CustomData.WatchingTarget.Value) = (true, ann.OpenId);
        // The flag and the target are set before the request, so they are in place when the answer
        // arrives. The stage is entered only once the match data says that it is being played.
        KivGameServerManager.Instance.SendCSSCWatchMatch(new CSWatchMatch { target_openid = ann.OpenId });
        game.Until(static () => DataManager.Match.CustomData.State == MatchData.EStageID.kGamePlaying);
        ServedMatch.Enter();
        match.WaitForStart();
    }

    /// <summary>
    /// The friend is updated with each step of the driver, so she receives and sends only while the
    /// game is run or waited for.
    /// </summary>
    internal static ProtocolClient AddFriend(Driver game, string name = "Ann")
    {
        var ann = game.Server.AddPlayer(name, account => account.InClub());
        game.Stepping += ann.Update;
        return ann;
    }

    /// <summary>
    /// Does what a friend's client would do while loading: waits for the match connection, asks for
    /// its data and only then reports 100 percent.
    /// </summary>
    internal static void Load(Driver game, ProtocolClient friend)
    {
        game.Until(() => friend.Flavor == "pvp");
        friend.Succeed<SCMatchInitData>(new CSMatchInitData());
        friend.Send(new CSMatchLoadingComplete { progress = 100 });
    }
}
