/*
 * Plays whole online matches through the client's screens and checks that they agree with the
 * server's simulation. A journey usually logs in, makes a ServedMatch and waits for its start;
 * after that it acts by keys and clicks, or pops players on the server's side. ServedMatch.Core
 * and ServedMatch.Shown are static and give the match as the client has it, while match.Judge.Core
 * is the server's copy, so many checks compare the two. A journey that goes on after a match has
 * to bring the client back to the lobby first. PlayAll and PlaceBubble hold the steps for going
 * through many modes.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Results;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Skills;
using Kiv.Tables;
using Kiv.Tables.Items;
using Kiv.Tables.Match;
using Kiv.Tables.Texts;
using R3;
using static Kiv.Protocol.GameMode;

namespace Kiv.Journeys.Online;

/// <summary>
/// In these matches the driver's own player has UID 0. So Pop(0, ...) and GetPlayerByUID(0) on the
/// judge's side mean the same player as ServedMatch.Core.MyPlayer on the client's side.
/// </summary>
internal static class MatchJourneys
{
    /// <summary>
    /// The three filters of this journey and the next two don't overlap and leave no mode out: two
    /// teams below 2000, two teams from 2000 on, and any other number of teams. Who changes one
    /// condition must change its counterpart, or a mode is played twice or not at all.
    /// </summary>
    [Journey("Online")]
    private static void Plays_the_modes_of_two_teams(Driver game) => PlayAll(game, static mode => mode.TeamCount() == 2 && (int)mode < 2000);

    /// <summary>
    /// The limit belongs to this half: a mode of two teams with the number 2000 is played here and
    /// not in the journey above.
    /// </summary>
    [Journey("Online")]
    private static void Plays_the_rotating_modes_of_two_teams(Driver game) => PlayAll(game, static mode => mode.TeamCount() == 2 && (int)mode >= 2000);

    /// <summary>
    /// Here the mode's number doesn't matter, only that the count of teams isn't 2.
    /// </summary>
    [Journey("Online")]
    private static void Plays_the_other_modes(Driver game) => PlayAll(game, static mode => mode.TeamCount() != 2);

    [Journey("Online")]
    private static void Reads_a_guide_before_the_first_match_of_a_kind(Driver game)
    {
        game.ShootsNewScreens = false;
        game.LogIn();
        var match = new ServedMatch(game, GM_STANDARD_1V1, seconds: 1);
        game.See("LOADINGTUTO:TITLE_POP");
        game.Run(3);
        game.Shot("guide");
        match.Finish();
        // The same mode again, after the first match has finished. The guide counts as read now,
        // so the versus page must come up.
        _ = new ServedMatch(game, GM_STANDARD_1V1);
        game.See("WATCH:WORD_VERSUS");
    }

    [Journey("Online")]
    private static void Walks_at_full_speed_on_a_slow_computer(Driver game)
    {
        ServedMatch.LogIn(game);
        new ServedMatch(game, GM_STANDARD_1V1, seconds: 60).WaitForStart();
        game.Run(1);
        var me = ServedMatch.Core.MyPlayer!;
        // Walls can block some of the ways from the starting place, so all four arrows are tried
        // and only the longest way counts. One open direction is enough.
        var farthest = ((Key[])[Key.Left, Key.Up, Key.Right, Key.Down]).Max(arrow =>
        {
            // Read again for each arrow, because the arrows before it may have moved the player
            // already.
            var from = me.Position;
            game.Press(arrow);
            game.Step(0.2);
            game.Release(arrow);
            // The distance is measured only after this run, so it can include a little more than
            // the long frame. That is why the check sets a lower limit and no upper one.
            game.Run();
            return Vector2.Distance(from, me.Position);
        });
        // At a speed of 5 cells a second, for example, a frame of 0.2 s has to carry the player at
        // least 1 cell. A client that cut long frames short would stay below that.
        game.Check(farthest >= 0.2f * me.Speed, $"a frame of 0.2 s moves the player by {farthest}, at {me.Speed} cells a second");
    }

    [Journey("Online")]
    private static void Starts_with_the_others_after_a_long_frame(Driver game)
    {
        ServedMatch.LogIn(game);
        // The first long frame ends before the start: 0.7 s with 2 s left, so the player may be
        // only 0.05 s late. The second one runs over it: 2 s with 1.5 s left, so 0.5 s are lost
        // anyway and the limit is 0.55 s.
        foreach (var (left, frame) in ((float, float)[])[(2, 0.7f), (1.5f, 2)])
        {
            var match = new ServedMatch(game, GM_21_INDIV_SURVIVAL_16, seconds: 60);
            game.Until(() => SecondsUntilStart() < left, atMost: 20);
            game.Step(frame);
            match.WaitForStart();
            // The countdown is negative once the match has started, so its negation is the delay:
            // -0.03 becomes 0.03 s.
            var late = -SecondsUntilStart();
            game.Check(late < MathF.Max(0, frame - left) + 0.05f, $"the player acts {late} s after the start, with a frame of {frame} s");
            game.Run(1);
            game.Check(ServedMatch.Shown!.Presentation.View.Camera.IsFramed, "the camera has gone to the player");
            // The old match must be gone before the next round. SecondsUntilStart reads whatever
            // is shown, and a match that has long begun would be below the limit at once.
            ServedMatch.Shown!.Leave();
            game.Until(static () => ServedMatch.Shown == null, atMost: 20);
            ServedMatch.ReturnToLobby(game);
        }

        // Infinity while no match is shown keeps the wait above from ending before the client has
        // loaded one.
        static float SecondsUntilStart() => ServedMatch.Shown is { Core: var core } ? core.PlayStart - core.UnbufferedCurrentTime : float.PositiveInfinity;
    }

    /// <summary>
    /// Ann is a second person in the match, so Escape only tells the player that leaving isn't
    /// possible. Without a friend, the same mode offers to leave, as
    /// Gives_up_a_match_against_computer_players shows.
    /// </summary>
    [Journey("Online")]
    private static void Holds_the_player_until_the_end(Driver game)
    {
        ServedMatch.LogIn(game);
        var ann = WatchingJourneys.AddFriend(game);
        var match = new ServedMatch(game, GM_21_STANDARD_2V2, seconds: 60, friend: ann);
        WatchingJourneys.Load(game, ann);
        match.WaitForStart();
        game.Until(static () => !ServedMatch.Shown!.Presentation.Pad!.Locked);
        var emoticons = ServedMatch.Shown!.Presentation.Info.IngameChatUIHolder.Open<ProxyData_IngameChatUI>();
        game.Key(Key.T);
        game.Check(emoticons.ShowEmoticonListPopup && emoticons.HasKeysHint, "T opens the emoticons");
        game.Run(4.5f);
        game.Check(!emoticons.ShowEmoticonListPopup, "they close by themselves");
        game.Key(Key.Escape);
        game.See("INGAMEUI:MSG_NO_LEAVING");
        game.Shot("no leaving");
        match.Finish();
    }

    [Journey("Online")]
    private static void Draws_the_rules_over_the_match_for_developers(Driver game)
    {
        game.Hands = Hands.Mouse;
        File.WriteAllText(Path.Combine(game.UserFolder, "developer.json"), "{}");
        ServedMatch.LogIn(game);
        game.Server.Server.Options.TakesDeveloperCommands = true;
        var match = new ServedMatch(game, GM_21_STANDARD_2V2, seconds: 60);
        match.WaitForStart();
        var predictions = 0;
        // Subscribed before the command is given, so that no prediction that follows it is missed.
        // The subscription ends with the journey, since the manager is reached through a static
        // instance.
        using var watch = KivGameServerManager.Instance.ObserveMessage<SCMovePrediction>(MessageType.sc_move_prediction).Subscribe(_ => predictions++);
        game.Key(Key.F12);
        game.Click("ETC");
        game.Click("Draw the Rules' View over the Match");
        game.Shot("console");
        game.Click("Draw where the Server Expects Players");
        // The second F12 puts the console away, so that the next picture shows the match with the
        // drawing over it.
        game.Key(Key.F12);
        game.Run(3);
        game.Check(predictions > 0 && GameGizmosView.IsOver(MatchView.Latest!));
        game.Shot("rules' view");
        match.Finish();
    }

    [Journey("Online")]
    private static void Gives_up_a_match_against_computer_players(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GM_21_STANDARD_2V2, seconds: 60);
        match.WaitForStart();
        // PausesServer isn't set here, so losing the focus must not open the popup.
        // A_player_alone_stops_the_match_and_plays_on sends the same event with it set, and there
        // the match has to wait.
        game.Tell(new FocusEvent(false));
        game.Run(1);
        game.Check(!game.IsShown(UISlotType.kInGame_LeavePopup), "a match on a shared server can't wait for anybody");
        game.Tell(new FocusEvent(true));
        game.Key(Key.Escape);
        game.See("COMMON:MSG_LEAVE_WITHOUT_REWARD");
        game.Run(0.5f);
        game.Shot("leave the match");
        // Enter must take the harmless answer. Leaving needs a second Escape and a click on the
        // button itself.
        game.Key(Key.Return);
        game.Run(0.3f);
        game.Check(!game.IsShown(UISlotType.kInGame_LeavePopup) && !ServedMatch.Shown!.Presentation.Pad!.Locked, "Enter plays on");
        game.Key(Key.Escape);
        game.Click("Leave");
        game.Until(static () => ServedMatch.Shown!.End != null);
        game.Run(0.8f);
        game.Shot("left");
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 2);
        ServedMatch.ShowLastPage(game);
        game.See("COMMON:WORD_OK");
        game.Shot("the way back");
        // Who gives up gets no experience at all, whereas the journeys in which the player is out
        // before leaving expect at least 25.
        game.WithAccount(account => game.Equal(0, account.Inventory.Count(EMoneyType.kExp)));
        ServedMatch.ReturnToLobby(game);
    }

    [Journey("Online")]
    private static void A_player_alone_stops_the_match_and_plays_on(Driver game)
    {
        // Set before the login and the match. With it, the server's match is expected to stand
        // still while the player has the menu open or looks at another window.
        game.PausesServer = true;
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GM_21_STANDARD_2V2, seconds: 60);
        game.Until(static () => ServedMatch.Shown != null, atMost: 20);
        // Escape during the countdown must not stop anything yet, but it isn't forgotten: nothing
        // else is pressed before the popup is expected right after the start.
        game.Key(Key.Escape);
        game.Run(0.5f);
        game.Check(!game.IsShown(UISlotType.kInGame_LeavePopup), "the countdown goes on");
        match.WaitForStart();
        game.See(UISlotType.kInGame_LeavePopup);
        game.Key(Key.Return);
        game.Run(0.5f);
        game.Shot("one countdown");
        game.Check(game.Focused == null, "the keys don't reach the buttons of the match before it goes on");
        game.Check(Fade.GetAlphaOf(game.Find("StartShowHolder/Count").Object) == 0, "the start of the match shows no second countdown");
        game.Click("Menu");
        game.See("INGAMEUI:WORD_GO_ON");
        game.Key(Key.Return);
        game.Run(4.5f);
        // The match goes on by now, so this Enter would press a button of the match if one had
        // kept the focus, and could open the emoticons.
        game.Key(Key.Return);
        game.Run(0.5f);
        game.Check(game.Focused == null && !game.IsShown("EmoticonDataList"), "nor afterwards");
        // Both are counted over the whole stop and compared with zero only after the match has
        // gone on. The first one grows by 1 in each step in which the sign is active, so it counts
        // steps and not appearances.
        var (signs, losses) = (0, 0);
        game.Stepping += () => signs += ServedMatch.Shown is { Presentation.Info.LineSilentActive.Value: true } ? 1 : 0;
        KivGameServerManager.Instance.OnSessionEvent += (reason, _) => losses += reason == ESessionEventType.kStopped ? 1 : 0;
        game.Key(Key.Escape);
        game.Run(0.5f);
        // Taken half a second after Escape, so that the stop has reached the client and the
        // server. From then on each clock may move by less than 0.1 s in 20 s.
        var (shown, judged) = (ServedMatch.Shown!.Core.CurrentTime, match.Judge.Core.CurrentTime);
        game.Run(20);
        game.Shot("stopped");
        game.Check(ServedMatch.Shown!.Core.CurrentTime - shown < 0.1f && match.Judge.Core.CurrentTime - judged < 0.1f, "both stand still");
        // The match continues just before the next answer to a ping.
        game.Until(static () => KivGameServerManager.Instance.Silence is > 0.4 and < 0.8, atMost: 5);
        game.Key(Key.Return);
        game.Run(1);
        game.Shot("goes on soon");
        game.Run(7);
        // 8 s have been run since Enter, but only 5 to 6 s of the match may have passed. So 2 to 3
        // s go by before it moves again, and both clocks must show the same delay.
        game.Check(ServedMatch.Shown!.Core.CurrentTime - shown is > 5 and < 6 && match.Judge.Core.CurrentTime - judged is > 5 and < 6, "both go on together");
        game.Check((signs, losses) == (0, 0), "the silence of a stopped server is no lost line");

        game.Tell(new FocusEvent(false));
        // Taken again, because the match has moved on since the first stop.
        judged = match.Judge.Core.CurrentTime;
        game.Run(10);
        game.Check(match.Judge.Core.CurrentTime - judged < 0.1f, "the match waits for a player who looks at another window");
        game.Tell(new FocusEvent(true));
        game.Run(3);
        game.Click("Leave");
        game.Until(static () => ServedMatch.Shown == null, atMost: 20);
        ServedMatch.ReturnToLobby(game);
        // Leaving a stopped match must not leave the server's clock stopped. Of the 1000 ms that
        // are run, more than 900 have to arrive.
        var before = game.Server.Server.WallclockInMs;
        game.Run(1);
        game.Check(game.Server.Server.WallclockInMs > before + 900, "the server goes on without the match");
    }

    [Journey("Online")]
    private static void Sees_the_items_of_a_popped_rival_fly(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GM_21_STANDARD_2V2, seconds: 60);
        match.WaitForStart();
        game.Run(2);
        var flights = new List<float>();
        // Registered before the pop, on the client's core. Each item is noted with the seconds
        // from the event until it lands, so the time must be read inside the callback and not
        // later.
        ServedMatch.Core.Events.RegisterEventCallback<PublishItemEventData>(items =>
            flights.AddRange(items.PublishItemList.Select(static item => item.TimeToPublish - ServedMatch.Core.CurrentTime)));
        // Raised on the judge's core, since the pop is decided there. The check below wants at
        // least three items from this rival.
        match.Judge.Core.Players[3].Power += 3;
        match.Pop(3, killer: 0);
        game.Shot("items in the air");
        // The count has to be checked as well, because TrueForAll is true for an empty list.
        game.Check(flights.Count >= 3 && flights.TrueForAll(static seconds => seconds > 0.5f), $"they land later: {string.Join(" ", flights)}");
    }

    [Journey("Online")]
    private static void Is_out_for_good_and_takes_the_pay_along(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GM_21_INDIV_SURVIVAL_16, seconds: 60);
        match.WaitForStart();
        // These pops come directly from the judge's core and serve the check of the honours below.
        // The player is out only after the Pop that follows the rival's.
        for (var pops = 0; pops < 8; pops++)
            match.Judge.Core.KillPlayer(0);
        // One rival goes first and takes the last of the 16 places, so the player, who is next,
        // must be shown as #15.
        match.Pop(5, killer: 4);
        match.Pop(0, killer: 4);
        game.See("GAMEMODE:WORD_SURVIVAL_DESC_4");
        game.Run(1.2f);
        game.Shot("out for good");
        game.Click("Leave");
        game.Run(2);
        game.Shot("own place");
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 20);
        ServedMatch.ShowLastPage(game);
        game.See("#15");
        game.Run(3);
        game.Shot("result of an early end");
        game.WithAccount(account => game.Check(account.Get<MatchRecords>().Honors.ContainsKey(204), "eight pops count without the end of the match"));
        game.WithAccount(account => game.Check(account.Inventory.Count(EMoneyType.kExp) >= 25 && account.Profile.CreditPoint == 100));
        ServedMatch.ReturnToLobby(game);
    }

    [Journey("Online")]
    private static void Leaves_one_of_two_teams_and_takes_the_loss(Driver game)
    {
        ServedMatch.LogIn(game);
        // Ann plays with her own core and the AI that MatchClient has by default. She only gets on
        // when Update is called, so she is tied to the driver's steps before the match is made.
        var ann = new MatchClient(game.Server.AddPlayer("Ann"), game.Time);
        game.Stepping += ann.Update;
        var match = new ServedMatch(game, GM_21_CLASSIC_3V3, seconds: 60, friend: ann.Connection);
        match.WaitForStart();
        var judge = match.Judge;
        // Each team loses one player, first the rivals and then the own team. That makes the lives
        // equal, and the result page must not call this a tie while the others still play.
        match.Pop(3, killer: 1);
        match.Pop(0, killer: null);
        game.See("GAMEMODE:WORD_SURVIVAL_DESC_4");
        game.Run(1.2f);
        game.Click("Leave");
        game.See("GAMEMODE:MSG_LEAVE_TEAM_AS_LOSS");
        game.Shot("leave the team");
        game.Click("Confirm");
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 20);
        game.See("COMMON:WORD_LOSE");
        ServedMatch.ShowLastPage(game);
        // Kept for the names in its slots: for none of them may the page say that the player has
        // left.
        var room = DataManager.Match.CustomData.BackUpData.Value;
        game.Run(5);
        game.Shot("a loss while the others play");
        game.Check(!room.Slots.Exists(other => game.IsShown(I18N.Format("RESULT:MSG_USER_OUT", other.Name))), "who still plays doesn't leave");
        game.Check(!game.IsShown("RESULT:MSG_TIE_OF_LIVES"), "equal lives decide nothing yet");
        game.Equal(120, DataManager.Match.ServerData.MatchResult.Value.results[3].ladder_profile?.ladder_rating);
        game.Until(() => judge.IsOver, atMost: 90);
        game.Run(1);
        // Asked from Ann's side after the match is really over. The driver's loss must stand there
        // whichever team has won.
        var met = ann.Connection.Succeed<SCFriendList>(new CSFriendList { list_type = FriendListType.FLT_TOGETHER }).friends;
        game.Equal(MatchResult.MatchResultType.MRT_LOSE, met.Find(static other => other.nickname == Driver.Nickname)?.match_result);
        ServedMatch.ReturnToLobby(game);
    }

    [Journey("Online")]
    private static void Is_out_before_the_partner_and_is_paid_for_the_place_so_far(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GM_21_TEAM_SURVIVAL, seconds: 60);
        match.WaitForStart();
        // Two rivals go before the player, while the partner plays on. The question on leaving and
        // the result page must then name the same place, 7.
        match.Pop(5, killer: 4);
        match.Pop(4, killer: 3);
        match.Pop(0, killer: 3);
        game.See("GAMEMODE:WORD_SURVIVAL_DESC_4");
        game.Run(1.2f);
        game.Click("Leave");
        game.See(ServedMatch.LeaveQuestion(7));
        game.Run(0.5f);
        game.Shot("leave the partner");
        // As in the popup for giving up, Enter keeps the player in the match: End stays null and
        // the question closes. Only the click on Confirm leaves.
        game.Key(Key.Return);
        game.Run(0.5f);
        game.Check(ServedMatch.Shown is { End: null } && !game.IsShown(ServedMatch.LeaveQuestion(7)), "Enter stays");
        game.Click("Leave");
        game.Click("Confirm");
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 20);
        ServedMatch.ShowLastPage(game);
        game.See("#7");
        game.Run(3);
        game.Shot("result before the partner's");
        game.WithAccount(account => game.Check(account.Inventory.Count(EMoneyType.kExp) >= 25 && account.Profile.CreditPoint == 100));
        ServedMatch.ReturnToLobby(game);
    }

    [Journey("Online")]
    private static void Rejoins_after_the_program_was_killed(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GM_21_STANDARD_2V2, seconds: 60);
        match.WaitForStart();
        game.Run(3);
        // Later the rivals could trap the player, who then couldn't place a bubble after the restart.
        foreach (var rival in match.Judge.Core.Players.Where(static player => player.UID != 0))
        {
            // Without a brain the rival decides nothing new, and the next call makes it stand,
            // facing the way it did. Doing this on the judge's core is enough, because the client
            // follows the server.
            match.Judge.Core.SetBrain(rival, pattern: null);
            rival.SetFacingAngle(rival.FacingAngle, stopped: true);
        }
        game.Run(7);
        // The server and its match live on, so match and its Judge stay valid. The client's side
        // is new, which is why ServedMatch.Core is read again below and not kept from before.
        game.Restart();
        game.UntilStage(StageEnum.kGamePlay);
        match.WaitForStart();
        game.Until(() => !game.IsShown(UISlotType.kInGame_MatchingInfo_Front) && !game.IsShown(UISlotType.kTutorial_GameStartLoading));
        game.Check(MathF.Abs(ServedMatch.Core.CurrentTime - match.Judge.Core.CurrentTime) < 0.3f, "the clocks agree");
        // The client shows a burst up to two frames before the server.
        game.Until(() => match.Judge.Core.GetTileObjects<TileObject>().Count() == ServedMatch.Core.GetTileObjects<TileObject>().Count(), 0.5f,
            "the same boxes");
        PlaceBubble(game, match);
        game.Shot("rejoined");
        match.Finish();
        game.Check(!GameStageGamePlay.CanSerializeReplay, "half a match makes no replay");
    }

    [Journey("Online")]
    private static void Rejoins_while_waiting_to_return(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GM_21_STANDARD_2V2, seconds: 90);
        match.WaitForStart();
        game.Run(1);
        // Must be set before the pop. 30 s are long enough for the restart and the loading to fit
        // into the wait, and short enough to end within the match of 90 s.
        match.Judge.Core.InGame.ReviveDurationInMs = 30_000;
        match.Pop(0, killer: 2);
        game.Key(Key.Escape);
        game.See("COMMON:MSG_LEAVE_WITHOUT_REWARD");
        game.Restart();
        game.UntilStage(StageEnum.kGamePlay);
        match.WaitForStart();
        game.Until(() => game.IsShown("RebirthLeftTimeLabel"));
        game.Run(1);
        game.See("GOAL:SPLASH_TASK");
        game.Shot("waits after a restart");
        game.Until(static () => !ServedMatch.Shown!.Presentation.Pad!.Locked);
        // The client unlocks its pad by its own clock. The judge must have revived the player
        // within a second of that, or the restarted client has got a wrong time for the return.
        game.Until(() => match.Judge.Core.GetPlayerByUID(0)!.State is not Player.PlayerDeadState, atMost: 1);
    }

    [Journey("Online")]
    private static void Is_told_when_the_room_is_gone(Driver game)
    {
        ServedMatch.LogIn(game);
        _ = new ServedMatch(game, GM_STANDARD_1V1);
        game.See("WATCH:WORD_VERSUS");
        // The server sends this without a request, while the client still shows the versus page.
        // The client has to explain it and go to the lobby by itself.
        game.WithAccount(static account => account.Push(new SCMatchRoomLeft()));
        game.See("EC_GAME_MATCH_NOT_FOUND");
        game.Click("COMMON:WORD_OK");
        game.UntilStage(StageEnum.kLobby);
    }

    [Journey("Online")]
    private static void The_last_close_up_always_shows_somebody(Driver game)
    {
        ServedMatch.LogIn(game);
        // In the first match, the last popped player still waits to return when the time is up. In the second one, the third pop decides.
        foreach (var (mode, seconds) in ((GameMode, float)[])[(GM_21_STANDARD_2V2, 5), (GM_STANDARD_1V1, 60)])
        {
            var match = new ServedMatch(game, mode, seconds);
            match.WaitForStart();
            game.Run(2.5f);
            // The rival is UID 1 in a match of one against one. In a match of two against two, 1
            // is the partner, so UID 2 is popped there.
            for (var pops = mode == GM_STANDARD_1V1 ? 3 : 1; pops > 0; pops--)
                match.Pop(mode == GM_STANDARD_1V1 ? 1u : 2u, killer: 0);
            var slowFrames = 0;
            // Goes on frame by frame until the client shows another match or none. The match is
            // kept in a variable, because ServedMatch.Shown changes at the end.
            for (var shown = ServedMatch.Shown; shown == ServedMatch.Shown; game.Run())
            {
                // Frames at normal speed are skipped without being counted. The first 59 slow
                // frames are counted but not checked, which gives the camera time to get there;
                // from the 60th on, each one is checked.
                if (game.Host.Clock.Scale == 1 || ++slowFrames < 60)
                    continue;
                var view = shown!.Presentation.View;
                game.Check(view.Core.Players.Any(player => view.Players.Find(player.UID) is { IsVisible: true } seen
                    && view.Camera.ContainsPoint(seen.Motion.Position)), "somebody is in the picture");
                // Equal and not greater, so that there is one picture for each match.
                if (slowFrames == 60)
                    game.Shot($"close-up-{(int)mode}");
            }
            // Only the match that a pop decides must have a close-up in slow motion. The other one
            // ends by time and may do without.
            game.Check(mode != GM_STANDARD_1V1 || slowFrames > 0, "the last pop is shown slowly");
            ServedMatch.ReturnToLobby(game);
        }
    }

    [Journey("Online")]
    private static void Gets_on_when_the_match_ends_while_it_loads(Driver game)
    {
        ServedMatch.LogIn(game);
        _ = new ServedMatch(game, GM_STANDARD_1V1);
        game.See("WATCH:WORD_VERSUS");
        // Sent past the screens, since the match is still loading.
        KivGameServerManager.Instance.SendCSQuitMatch();
        game.Click("COMMON:WORD_OK");
        game.Until(static () => GameStageContainer.Instance.CurrentStage != StageEnum.kGamePlay, atMost: 2);
        ServedMatch.ReturnToLobby(game);
    }

    [Journey("Online")]
    private static void Comes_back_with_another_super_skill(Driver game)
    {
        game.Hands = Hands.Mouse;
        const int Other = 1003011;
        // Gives the account each skill piece at grade 1 before the match, so that the other skill
        // is among the candidates. Without it, First below would throw.
        ServedMatch.LogIn(game, static account =>
        {
            foreach (var piece in ItemTable.Get()!.Rows.Where(static item => item.Type1 == (int)EItemType1.kSkillPiece))
                account.Inventory.Edit(piece.ID).Grade = 1;
        });
        var match = new ServedMatch(game, GM_STANDARD, seconds: 60);
        match.WaitForStart();
        game.Run(1);
        SteeringDevice.Remember(Device.Mouse);
        match.Pop(0, killer: 4);
        game.Until(() => game.IsShown("INGAMEUI:MSG_CHOOSE_SKILL"));
        game.Check(!game.IsShown("Q"), "the choice names no keys to a player who uses the mouse");
        // The list shows the candidates in this order, so the position of the skill is also its
        // row.
        var index = new NetworkSuperSkillChoice().Candidates.Index().First(static skill => skill.Item == Other).Index;
        var other = game.Row(index, "RebirthCandidateSkillsDataList");
        // Pressed and released within one frame, as by a player who was still clicking when the
        // choice appeared. It must have no effect, while the ordinary click below chooses.
        game.ClickInOneFrame(other);
        game.Run(0.5f);
        game.Check(ServedMatch.Core.MyPlayer!.SuperSkillId != Other, "a click that was meant for a skill button chooses nothing");
        other.Click();
        // The choice has to arrive on both sides. If only the client had changed, the two cores
        // would play with different skills.
        game.Until(() => ServedMatch.Core.MyPlayer!.SuperSkillId == Other && match.Judge.Core.GetPlayerByUID(0)!.SuperSkillId == Other, atMost: 1);
        game.Shot("rebirth");
        game.Check(game.IsShown("GamePadView/Menu"), "the menu opens during the wait too");
        game.Until(static () => !ServedMatch.Shown!.Presentation.Pad!.Locked, atMost: 10);
        game.Pad(PadButton.RightShoulder);
        game.Run(0.1f);
        game.Check(!game.IsShown("EmoticonDataList"), "a late press of the choice's button opens nothing else");
    }

    [Journey("Online")]
    private static void Plays_on_after_the_datagrams_were_lost(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GM_STANDARD_1V1, seconds: 60);
        match.WaitForStart();
        game.Until(static () => KivGameServerManager.Instance.UDPHeartbeatSendInterval == 5, atMost: 1);
        game.Server.Network.DropsDatagram = static () => true;
        // With an interval of 5 s, the loss can stay unnoticed until the next heartbeat is due.
        // The limit of 6.5 s leaves 1.5 s for noticing it.
        game.Until(static () => KivGameServerManager.Instance.UDPHeartbeatSendInterval < 1, atMost: 6.5f);
        game.Server.Network.DropsDatagram = static () => false;
        // Heartbeats now come more than once a second, so the first ones that get through must
        // restore the connection within this second.
        game.Until(static () => ServedMatch.Shown!.Core.IsNetworkReachable, atMost: 1);
    }

    [Journey("Online")]
    private static void Tells_hunters_from_runners(Driver game)
    {
        ServedMatch.LogIn(game);
        game.Host.Preferences.Set(BeginnerTipsUISystem.PLAYERPREF_KEY, "");
        var match = new ServedMatch(game, GM_21_ZOMBIE, seconds: 30);
        match.WaitForStart();
        game.Until(static () => ServedMatch.Core.Players.Exists(static player => player.HasZombiePolymorphBuff), atMost: 10);
        game.Run(1);
        game.Shot("hunters online");
        // Groups the colours by whether the player is a hunter. No colour may occur in both
        // groups, though each group may have several.
        var colors = ServedMatch.Core.Players.ToLookup(static player => player.HasZombiePolymorphBuff, ServedMatch.Shown!.Presentation.View.ColorOf);
        game.Check(!colors[true].Intersect(colors[false]).Any(), "hunters in a colour of their own");

        var (core, me) = (match.Judge.Core, match.Judge.Core.GetPlayerByUID(0)!);
        // Whoever the mode has chosen, this puts the mode's first zombie skill on the own player's
        // tile. It goes through the judge's events, so the client has to learn of the change from
        // the server.
        core.Events.SendEvent(new EffectOfSkillEventData(0, core.GameModeConfig.ZombieSkillIds[0], 1, me.TargetCoord, ScopeAreaData.EmptyAreaData));
        game.Until(static () => ServedMatch.Core.MyPlayer!.HasZombiePolymorphBuff, atMost: 3);
        game.Run(1);
        game.Shot("own portrait as a hunter");
    }

    [Journey("Online")]
    private static void Tells_friends_from_the_king(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GM_JUGGERNAUT, seconds: 30);
        match.WaitForStart();
        game.Until(static () => ServedMatch.Core.Players.Exists(static player => player.HasPolymorphBuff), atMost: 25);
        game.Run(1);
        game.Shot("king online");
        var colors = ServedMatch.Core.Players.ToLookup(static player => player.HasPolymorphBuff, ServedMatch.Shown!.Presentation.View.ColorOf);
        // Single also demands that there is exactly one king and throws otherwise.
        game.Check(colors[false].Distinct().Count() == 1 && !colors[false].Contains(colors[true].Single()), "all players against the king in one colour");
        game.Until(() => game.IsShown("COMMON:WORD_REWARD"), atMost: 120);
        game.Run(1);
        game.Shot("king result");
        var report = KivUIs.Instance.FindProxyBySlotType<ProxyData_Result_ScoringMode>(UISlotType.kScoreResult_Indiv)!;
        game.Equal(Pictures.TeamColor(colors[false].First()), report.Sides[0].Background.ColorValue);
    }

    /// <summary>
    /// Plays each chosen mode for 4 s in one login, from the versus page to the result. The random
    /// mode and the custom ones are left out whatever the filter says.
    /// </summary>
    private static void PlayAll(Driver game, Func<GameMode, bool> isChosen)
    {
        ServedMatch.LogIn(game);
        var modes = GameModesTable.Get()!.Rows.Select(static row => (GameMode)row.ID);
        foreach (var mode in modes.Where(mode => mode != GM_21_RANDOM_MODE && !mode.IsCustomType() && isChosen(mode)))
        {
            var match = new ServedMatch(game, mode, seconds: 4);
            // Modes with special rules show a page about these instead.
            game.Until(() => game.IsShown(UISlotType.kInGame_MatchingInfo_Front) || game.IsShown(UISlotType.kTutorial_GameStartLoading));
            game.Run(1);
            game.Shot($"{(int)mode} versus");
            match.WaitForStart();
            game.Run(0.5f);
            // The client has run 0.5 s since its start, so the judge should have played for 0.5 s
            // too. A PlayTime of 0.6 gives 0.1 and passes; 0.75 gives 0.25 and fails.
            var late = match.Judge.Core.PlayTime - 0.5f;
            game.Check(MathF.Abs(late) < 0.2f, $"\"Go!\" falls on the server's start, not {late} s after it");
            PlaceBubble(game, match);
            match.Finish($"{(int)mode} result");
        }
    }

    /// <summary>
    /// Presses the key on the client and looks for the bubble on the judge, which proves that the
    /// input has reached the server.
    /// </summary>
    private static void PlaceBubble(Driver game, ServedMatch match)
    {
        // Both are needed: the player may be unable to place a bubble, and the pad may still be
        // locked, and in either case the key would be lost.
        game.Until(static () => ServedMatch.Core.MyPlayer!.CanPutBubble && !ServedMatch.Shown!.Presentation.Pad!.Locked);
        game.Key(Key.Space);
        // For a player who is a hunter, no bubble is expected, so the journey only presses the key
        // and doesn't wait.
        if (!ServedMatch.Core.MyPlayer!.HasZombiePolymorphBuff)
            game.Until(() => match.Judge.Core.GetAllBubbles().Exists(static bubble => bubble.OwnerUID == 0), atMost: 1);
    }
}
