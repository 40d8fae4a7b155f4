/*
 * Plays matches and visits rooms while a connection is delayed, cut, or closed by the server, and
 * checks what the user is shown, where they end up and whether their credit suffers.
 * LogInWithRival adds a second player, Ann, whose client is updated through game.Stepping;
 * ServedMatch starts a match and gives access to the judge's view of it and the client's own. A
 * cut lasts from IsDown = true to IsDown = false, with the time between spent in Run or Walk. Walk
 * and IsSteered together probe whether keys still reach the judge.
 */
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Engine.Input;
using Kiv.Journeys.Rooms;
using Kiv.Journeys.Widgets;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Texts;
using Kiv.Wire;

namespace Kiv.Journeys.Online;

/// <summary>
/// Tests matches in which the user's connection is slow, or breaks off for a while without notice. The other player's connection is good.
/// </summary>
internal static class BadLineJourneys
{
    private static readonly Key[] Arrows = [Key.Left, Key.Up, Key.Right, Key.Down];

    [Journey("Online")]
    private static void Plays_a_match_to_its_end_over_a_slow_line(Driver game)
    {
        var ann = LogInWithRival(game);
        game.Line.Latency = TimeSpan.FromMilliseconds(400);
        game.EnterRoom(GameMode.GM_STANDARD_1V1, others: ann.Connection);
        game.Until(static () => ServedMatch.Shown?.Presentation.IsActivated == true, atMost: 60);
        for (var turn = 0; ServedMatch.Shown is { End: null }; turn++)
        {
            Walk(game, turn);
            game.Key(Key.Space);
        }
        game.UntilStage(StageEnum.kGameScoreResult);
        game.Equal(100, CreditOf(game));
    }

    [Journey("Online")]
    private static void Places_a_bubble_at_the_first_moment(Driver game)
    {
        ServedMatch.LogIn(game);
        game.Line.Latency = TimeSpan.FromMilliseconds(250);
        var match = new ServedMatch(game, GameMode.GM_STANDARD_1V1, seconds: 4);
        match.WaitForStart();
        game.Key(Key.Space);
        game.Run(1.5f);
        // Counts in the judge's core, so a bubble shown only by the client wouldn't pass.
        game.Equal(1, match.Judge.Core.GetAllBubbles().Count(static bubble => bubble.OwnerUID == ServedMatch.Core.MyPlayer!.UID));
    }

    [Journey("Online")]
    private static void Plays_on_after_each_cut_without_a_click(Driver game)
    {
        var ann = LogInWithRival(game);
        var match = new ServedMatch(game, GameMode.GM_21_STANDARD_2V2, seconds: 160, friend: ann.Connection);
        match.WaitForStart();
        game.Run(2);
        foreach (var seconds in (int[])[3, 12, 20, 30])
        {
            game.Line.IsDown = true;
            game.See("NETWORK:WORD_NO_CONNECTION", atMost: 2);
            game.Shot($"cut of {seconds} seconds");
            // The player goes on pressing arrow keys, which must not choose "leave" when the question appears.
            for (var turn = 0; turn < 2 * seconds; turn++)
                Walk(game, turn);
            // Each Walk takes half a second, so the loop filled the cut: 12 seconds are 24 turns.
            game.Shot($"after {seconds} seconds");
            game.Line.IsDown = false;
            // The condition presses keys itself, so waiting and walking are the same step.
            game.Until(() => IsSteered(game, match), atMost: 12);
        }
        match.Finish();
        game.Equal(100, CreditOf(game));
    }

    [Journey("Online")]
    private static void Walks_where_datagrams_are_blocked(Driver game)
    {
        ServedMatch.LogIn(game);
        // Four states follow: no datagrams from the start, datagrams, none again, and datagrams in
        // one direction only.
        game.Server.Network.DropsDatagram = static () => true;
        var match = new ServedMatch(game, GameMode.GM_21_STANDARD_2V2, seconds: 160);
        match.WaitForStart();
        game.Run(2);
        CheckWalking("from the start");
        game.Server.Network.DropsDatagram = static () => false;
        game.Until(static () => KivGameServerManager.Instance.HearsDatagrams, atMost: 7);
        CheckWalking("with datagrams");
        game.Server.Network.DropsDatagram = static () => true;
        game.Run(10);
        CheckWalking("without them again");
        game.Server.Network.DropsDatagram = static () => false;
        game.Line.HearsNoDatagrams = true;
        game.Run(10);
        CheckWalking("while datagrams arrive only at the server");

        void CheckWalking(string when)
        {
            // Some of the ways may be blocked, and the player may be trapped for a while.
            var steps = Enumerable.Range(0, 16).Count(_ => IsSteered(game, match));
            game.Check(steps >= 4 && ServedMatch.Shown!.Core.IsNetworkReachable, $"walks {when}: {steps} steps");
        }
    }

    [Journey("Online")]
    private static void Reaches_the_room_or_the_match_after_a_cut_on_the_way(Driver game)
    {
        var ann = LogInWithRival(game);
        (int, StageEnum)[] cuts = [(12, StageEnum.kScoringMatchingRoom), (30, StageEnum.kScoringMatchingRoom), (45, StageEnum.kGamePlay)];
        // After 12 and 30 seconds the client still reaches the matching room; after 45 it goes
        // straight into the running match.
        foreach (var (seconds, stage) in cuts)
        {
            var credit = CreditOf(game);
            // Raises MatchFound in the server itself, which skips the search and makes the moment
            // of the cut exact.
            game.Server.Server.Run(call => call.Raise(
                new MatchFound((int)GameMode.GM_STANDARD_1V1, [new(DataManager.User.ServerData.LoginID, 0), new(ann.Connection.OpenId, 1)], 0)));
            // The cut must fall between the lobby and the room, while the client is being
            // redirected.
            game.Until(static () => KivGameServerManager.Instance.IsRedirecting);
            game.Line.IsDown = true;
            game.Run(seconds);
            game.Shot($"on the way for {seconds} seconds");
            game.Line.IsDown = false;
            game.UntilStage(stage, atMost: 12);
            game.Until(static () => ServedMatch.Shown?.Presentation.IsActivated == true, atMost: 60);
            game.Equal(credit, CreditOf(game));
            // Both leave, so neither is still in this match when the next MatchFound names them.
            KivGameServerManager.Instance.SendCSQuitMatch();
            ann.Connection.Send(new CSQuitMatch());
            ServedMatch.ReturnToLobby(game);
        }
    }

    [Journey("Online")]
    private static void Keeps_the_seat_in_a_room_for_a_minute(Driver game)
    {
        game.LogInAsVeteran();
        var ann = game.Server.AddPlayer("Ann", static account => account.AtLevel(20));
        game.EnterRoom(GameMode.GM_STANDARD_CUSTOM, StageEnum.kCustomMatchingRoom, ann);
        // The cuts add up to 62 seconds, yet the seat is kept, so each cut is counted alone. The
        // later one of 70 seconds is over the minute and loses it.
        foreach (var seconds in (int[])[12, 20, 30])
        {
            game.Line.IsDown = true;
            game.Run(seconds);
            game.Line.IsDown = false;
            game.Until(static () => KivGameServerManager.Instance.IsConnected, atMost: 12);
        }
        game.Click("Button_Ready");
        game.Until(static () => Visit.MyRoom.MySlot!.State.Ready, atMost: 2);
        game.Line.IsDown = true;
        game.Run(70);
        game.Line.IsDown = false;
        game.See("ROOM:MSG_SEAT_LOST", atMost: 20);
        game.UntilStage(StageEnum.kLobby);
    }

    [Journey("Online")]
    private static void Sees_that_a_computer_player_moves_for_a_friend_whose_line_is_cut(Driver game)
    {
        // A line of Ann's own: cutting it leaves the user's connection up.
        var line = new MemoryNetwork.Line(game.Server.Network);
        var ann = LogInWithRival(game, line);
        var match = new ServedMatch(game, GameMode.GM_21_STANDARD_2V2, seconds: 90, friend: ann.Connection);
        match.WaitForStart();
        game.Run(3);
        // Ann's OpenId leads to her slot, and the slot's UID to her player in the match, whose
        // IsAI then tells who moves it.
        var slot = Visit.MyRoom.Slots.Find(slot => slot.OpenId == ann.Connection.OpenId)!;
        var friend = ServedMatch.Core.GetPlayerByUID((uint)slot.UID)!;
        game.Check(!friend.IsAI);
        game.Shot("Ann plays");
        line.IsDown = true;
        game.Until(() => friend.IsAI, atMost: 15);
        game.See(I18N.Format("INGAMEUI:MSG_FRIEND_LOST", "Ann"));
        game.Run(0.5f);
        game.Shot("a computer player moves for Ann");
        line.IsDown = false;
        // Ann's session is told to reconnect here, after the line is back; an attempt during the
        // cut would fail.
        ann.Connection.Session.Reconnect();
        game.Until(() => !friend.IsAI, atMost: 15);
        game.See(I18N.Format("INGAMEUI:MSG_FRIEND_BACK", "Ann"));
    }

    [Journey("Online")]
    private static void Sees_that_a_computer_player_moves_for_a_friend_in_a_match_without_teams(Driver game)
    {
        var line = new MemoryNetwork.Line(game.Server.Network);
        var ann = LogInWithRival(game, line);
        new ServedMatch(game, GameMode.GM_21_INDIV_EAT_DUMPLING, seconds: 90, friend: ann.Connection).WaitForStart();
        game.Run(3);
        line.IsDown = true;
        game.See(I18N.Format("INGAMEUI:MSG_FRIEND_LOST", "Ann"), atMost: 15);
    }

    [Journey("Online")]
    private static void Returns_to_the_custom_room_after_more_than_a_minute_without_a_line(Driver game)
    {
        game.LogInAsVeteran();
        var ann = new MatchClient(game.Server.AddPlayer("Ann", static account => account.AtLevel(20)), game.Time);
        game.Stepping += ann.Update;
        game.EnterRoom(GameMode.GM_STANDARD_CUSTOM, StageEnum.kCustomMatchingRoom, ann.Connection);
        game.Click("NextMAP");
        game.Run(0.5f);
        // Ann's copy of the room gets the new map before she reports ready, and she has to be
        // ready before Start.
        ann.Room!.map_id = Visit.MyRoom.Config!.MapId;
        ann.Connection.Succeed<SCToggleMatchReady>(new CSToggleMatchReady());
        game.Click("Start");
        game.Until(static () => ServedMatch.Shown?.Presentation.IsActivated == true, atMost: 60);
        // Sent before the cut and looked for after the return, so the room's chat has to outlast
        // the match.
        ann.Connection.Send(new CSChatMessage { chat_type = ChatType.CT_GAMEROOM, chat_msg = new() { msg = "Again after this one?" } });
        game.Run(0.5f);
        game.Line.IsDown = true;
        // Longer than the minute for which a place is kept, so the player can't resume the match.
        game.Run(72);
        game.Line.IsDown = false;
        game.See("NETWORK:GONE_IN_MATCH", atMost: 20);
        game.ShotAtRest("gone for more than a minute");
        game.Click("COMMON:WORD_OK");
        game.UntilStage(StageEnum.kCustomMatchingRoom);
        game.Equal(2, Visit.MyRoom.PlayerCount);
        game.See("ROOM:WORD_STILL_PLAYING");
        game.See("Again after this one?");
        game.ShotAtRest("back in the room");
    }

    [Journey("Online")]
    private static void Reads_why_a_match_is_over_after_more_than_a_minute_without_a_line(Driver game)
    {
        var ann = LogInWithRival(game);
        new ServedMatch(game, GameMode.GM_21_TEAM_MOVE_DUMPLING, seconds: 150, friend: ann.Connection).WaitForStart();
        game.Run(2);
        game.Line.IsDown = true;
        game.Run(75);
        game.Line.IsDown = false;
        game.See("NETWORK:GONE_IN_MATCH", atMost: 20);
        game.Check(!game.IsShown("RESULT:WORD_LOSE"), "the own team may still win");
        game.ShotAtRest("gone from a found match");
        game.Click("COMMON:WORD_OK");
        game.UntilStage(StageEnum.kGameScoreResult);
        ServedMatch.ReturnToLobby(game);
    }

    [Journey("Online")]
    private static void Hears_that_the_rival_has_left_and_that_the_server_was_restarted(Driver game)
    {
        var ann = LogInWithRival(game);
        var match = new ServedMatch(game, GameMode.GM_STANDARD_1V1, seconds: 60, friend: ann.Connection);
        match.WaitForStart();
        game.Run(2);
        ann.Connection.Send(new CSQuitMatch());
        game.See("RESULT:MSG_RIVALS_LEFT", atMost: 10);
        game.ShotAtRest("the rival has left");
        match.Finish();

        new ServedMatch(game, GameMode.GM_21_STANDARD_2V2).WaitForStart();
        game.Server.Restart();
        game.See("NETWORK:SERVER_RESTARTED_IN_MATCH", atMost: 20);
        game.Shot("the server was restarted");
    }

    [Journey("Online")]
    private static void Hears_that_the_host_closed_the_server_even_if_the_line_has_held_for_long(Driver game)
    {
        game.Time.Advance(TimeSpan.FromMinutes(6));
        ServedMatch.LogIn(game);
        new ServedMatch(game, GameMode.GM_21_STANDARD_2V2).WaitForStart();
        // A stop that isn't a crash must be reported within 5 seconds, against 20 after the
        // restart above, so a long silence can't be the only sign.
        game.Server.Stop(isCrash: false);
        game.See("NETWORK:SERVER_RESTARTED_IN_MATCH", atMost: 5);
    }

    [Journey("Online")]
    private static void A_match_counts_even_if_the_server_closes_while_the_ranks_are_shown(Driver game)
    {
        ServedMatch.LogIn(game);
        _ = new ServedMatch(game, GameMode.GM_21_STANDARD_2V2, seconds: 3);
        game.Until(static () => ServedMatch.Shown?.End != null, atMost: 60);
        game.Server.Stop(isCrash: false);
        // This text lacks IN_MATCH: the match already has its End, so it isn't reported as
        // interrupted.
        game.See("NETWORK:SERVER_RESTARTED", atMost: 20);
    }

    [Journey("Online")]
    private static void Gives_the_seat_back_where_no_clock_can_be_read(Driver game)
    {
        game.ServerHandlers = [typeof(Silence)];
        var ann = LogInWithRival(game);
        _ = new ServedMatch(game, GameMode.GM_STANDARD_1V1, friend: ann.Connection);
        game.See("INGAMEUI:MSG_LINE_TOO_SLOW", atMost: 40);
        // Waits until the client is back on the "game" connection, so the click doesn't come in
        // the middle of the change.
        game.Until(static () => KivGameServerManager.Instance is { Flavor: "game", IsRedirecting: false });
        game.Click("COMMON:WORD_OK");
        game.UntilStage(StageEnum.kLobby);
        game.Equal(100, CreditOf(game));
    }

    /// <summary>
    /// Logs the user in, then adds Ann, on her own line if one is given. Adding ann.Update to
    /// Stepping lets her client run while the driver passes time.
    /// </summary>
    private static MatchClient LogInWithRival(Driver game, INetwork? line = null)
    {
        ServedMatch.LogIn(game, static account => account.AtLevel(20).WithTutorialsDone());
        var ann = new MatchClient(game.Server.AddPlayer("Ann", line: line), game.Time);
        game.Stepping += ann.Update;
        return ann;
    }

    private static int CreditOf(Driver game) => game.WithAccount(static account => account.Profile.CreditPoint);

    /// <summary>
    /// Holds one arrow for half a second. Turns 0 to 6 give left, up, right, down, left, up, right,
    /// then repeat, so the path isn't just a closed square. turn must not be negative.
    /// </summary>
    private static void Walk(Driver game, int turn)
    {
        var arrow = Arrows[turn % 7 % 4];
        game.Press(arrow);
        game.Run(0.5f);
        game.Release(arrow);
    }

    /// <summary>Whether the judge sees the player move by keys.</summary>
    private static bool IsSteered(Driver game, ServedMatch match)
    {
        // Relies on the user being player 0 in the judge's core. The frame picks the arrow, so
        // repeated calls try different ways: frame 300 gives turn 10, then 3, which is down.
        var judged = match.Judge.Core.Players[0];
        var before = judged.Position;
        Walk(game, (int)game.Host.Clock.Frame / 30);
        // A computer player moves too, so a new position counts only without IsAI. False may also
        // mean a blocked way, which is why callers repeat or count.
        return !judged.IsAI && judged.Position != before;
    }

    /// <summary>
    /// Gives no clock by datagram or by the normal connection, so the client can't fall back from
    /// one to the other.
    /// </summary>
    private static class Silence
    {
        [Handler(TakesDatagrams = true)]
        private static SCUDPGetServerWallClock? Tell(Call call, CSUDPGetServerWallClock request) => null;

        [Handler]
        private static SCGetServerWallClock? Tell(Call call, CSGetServerWallClock request) => null;
    }
}
