/*
 * Plays matches between a real server and its clients over a simulated network, and compares what
 * the judge's core holds with what the clients' cores and inboxes show. A test starts a
 * WiredMatch, often by StartDuel, acts through a client's core events, through raw messages or
 * directly on the judge, lets the match run for some seconds and then asserts. Player 0 is Ann and
 * player 1 is Bob, but the places in match.Clients shift when Kill removes one. Latency, cuts and
 * lost datagrams are set on World.Network, and server data is reached through World.Server.Run.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Common;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Buffs;
using Kiv.Simulation.Events;
using Kiv.Simulation.Monsters;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables;
using Kiv.Tables.Chat;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using Xunit;
using static Kiv.Protocol.GameMode;
using static Kiv.Protocol.MatchResult.MatchResultType;

namespace Kiv.Client.Tests.Online;

public sealed class MatchServerTests : OnlineTest
{
    [Fact]
    public void A_bubble_is_confirmed_within_two_frames_and_only_once()
    {
        var match = StartDuel();
        var core = match.Clients[0].Core!;
        core.Events.SendEvent(new UserBubbleButtonDownEventData(0));
        match.Step();
        // Ann's client holds the bubble as pending until the server confirms it. Two steps later
        // nothing may be pending any more.
        Assert.Single(core.GetPendingBubbles());
        match.Step();
        match.Step();
        Assert.Empty(core.GetPendingBubbles());
        match.Run(0.5);
        // Single returns the one element, so this demands exactly one bubble on the judge and on
        // each client, all with the same UID.
        Assert.All(match.Clients, client => Assert.Equal(Assert.Single(match.Judge.Core.GetAllBubbles()).UID, Assert.Single(client.Core!.GetAllBubbles()).UID));
    }

    /// <summary>Ann's client is changed and asks at once. The first bubbles appear together all the same.</summary>
    [Fact]
    public void A_bubble_that_is_pressed_at_the_start_appears_as_soon_as_the_players_may_act()
    {
        var match = new WiredMatch(World, GM_STANDARD_1V1, [Ann, Bob]);
        match.Clients.ForEach(client => client.Brain = null);
        match.Until(() => match.Judge.Core.HasStarted && match.Clients.TrueForAll(client => client.IsPlaying));
        match.Run(0.05);
        var judge = match.Judge.Core;
        // Ann's request goes straight to the server, past her own core, while Bob presses in his
        // core, and twice.
        Ann.Send(new CSMatchPutBubble { bubbles = { new() { shadow_id = 1, target_position = judge.Players[0].TargetCoord.ToServer() } } });
        match.Clients[1].Core!.Events.SendEvent(new UserBubbleButtonDownEventData(1));
        match.Clients[1].Core!.Events.SendEvent(new UserBubbleButtonDownEventData(1));
        // The wait ends as soon as the judge has any bubble. Finding owners 0 and 1 right then
        // proves that both appeared together, and that Bob's second press added none.
        match.Until(() => judge.GetAllBubbles().Count > 0, seconds: 1);
        Assert.Equal([0u, 1u], judge.GetAllBubbles().Select(bubble => bubble.OwnerUID).Order());
    }

    /// <summary>In the texts, a letter is a press of a key and the same small letter its release.</summary>
    [Theory]
    [InlineData(50, "X Y x y", "1 1")]
    [InlineData(50, "X x Y y", "1 1")]
    [InlineData(50, "Y y X x", "1 1")]
    [InlineData(50, "X Y x y lock", "1 0")]
    // The answer to the first skill comes so late that the player no longer expects the second one.
    [InlineData(400, "X Y x y", "1 0")]
    public void The_second_of_two_skills_waits_for_the_answer_to_the_first(int latency, string story, string uses)
    {
        const int WaterBeam = 1006011, Umbrella = 2003011;
        World.Network.Latency = TimeSpan.FromMilliseconds(latency);
        var match = StartDuel(order => order with
        {
            Seats = [.. order.Seats.Select(static seat => seat with
            {
                Player = seat.Player with { Skills = GameCore.StSkillConfig.CreateForTraining(WaterBeam, Umbrella, 0, 0) },
            })],
        });
        // Ann's inventory gets one Umbrella after the match has started. WaterBeam gets no such
        // entry, yet its use is expected all the same.
        World.Server.Run(call => call.Find(Ann.OpenId)!.Inventory.Edit(Umbrella).Count = 1);
        var (judged, core) = (match.Judge.Core.Players[0], match.Clients[0].Core!);
        match.Run(3);
        foreach (var deed in story.Split(' '))
        {
            // For "lock" this yields the pair of the Umbrella, which goes unused. That word must
            // be tested before the case of the letter, or its small l would count as a release.
            var (button, skill) = deed is "X" or "x" ? (EInputType.kSuperSkillButton, WaterBeam) : (EInputType.kNormalSkill01Button, Umbrella);
            if (deed == "lock")
                core.Events.SendEvent(new LockAllInputEventData(0));
            else if (char.IsUpper(deed[0]))
                core.Events.SendEvent(new UserSkillButtonDownEventData(0, button, skill, 0));
            else
                core.Events.SendEvent(new UserSkillButtonUpEventData(0, button, skill, null));
            // Deeds follow each other by 30 ms. In "X Y x y" the second skill is thus pressed
            // before an answer to the first can cross even the 50 ms line.
            match.Run(0.03);
        }
        match.Run(2);
        // The counts are read from the judge's player, so they show what the server accepted and
        // not what Ann's client expected. "1 0" means that the second skill was dropped.
        Assert.Equal(uses, $"{judged.PlayerSkillStatusInfos[WaterBeam].UseCount} {judged.PlayerSkillStatusInfos[Umbrella].UseCount}");
    }

    /// <summary>
    /// Ann walks for a second, places a bubble and waits four more seconds before the boxes are
    /// counted again. The following 15 seconds outlast the match of 12, so that its end is reported
    /// and NoteEnd has stored the deeds.
    /// </summary>
    [Fact]
    public void Quests_count_the_boxes_that_water_breaks_but_not_its_bubble()
    {
        var match = StartDuel(order => order with { Duration = 12 });
        var (judge, ends) = (match.Judge.Core, World.Server.Service<Ends>());
        var before = CountBoxes();
        Walk(match.Clients[0], 90);
        match.Run(1);
        Walk(match.Clients[0], 90, isDown: false);
        match.Clients[0].Core!.Events.SendEvent(new UserBubbleButtonDownEventData(0));
        match.Run(4);
        var broken = before - CountBoxes();
        match.Run(15);
        // Without a broken box, the comparison below would prove nothing.
        Assert.NotEqual(0, broken);
        // Single also demands that the end of the match was noted exactly once. The key names
        // player 0 and the kind of quest.
        Assert.Equal(broken, Assert.Single(ends).Deeds[(0, EQuestType.kDestroyBlock)]);

        int CountBoxes() => judge.GetTileObjects<TileObject>().Count(thing => thing.CanBreak);
    }

    [Fact]
    public void Nobody_leaps_across_the_board_or_moves_another()
    {
        var match = StartDuel();
        var (ann, bob) = (match.Judge.Core.Players[0], match.Judge.Core.Players[1]);
        var (annsPlace, bobsPlace) = (ann.Position, bob.Position);
        var own = match.Clients[0].Core!.MyPlayer!;
        // Ann's client now believes that it stands where Bob is. Both the judge's Ann and this
        // client's must be found at the old place a second later.
        own.Position = bobsPlace;
        // Both messages come over Ann's connection but name user 1. The move aims about 0.14 away
        // from Bob's place, well beyond the 0.05 allowed below, so it would show if it were
        // obeyed.
        Ann.Send(new CSMatchPutBubble { bubbles = { new() { user_id = 1, shadow_id = 5, target_position = bob.TargetCoord.ToServer() } } });
        Ann.Send(new CSUDPMatchMove { packed_moves = { NetworkUtil.Pack(match.Judge.Core.CurrentTimestamp, 1, bobsPlace + new Vector2(0.1f), 0, true) } });
        match.Run(1);
        Assert.True(Vector2.Distance(annsPlace, ann.Position) < 0.05f && Vector2.Distance(annsPlace, own.Position) < 0.05f);
        Assert.True(Vector2.Distance(bobsPlace, bob.Position) < 0.05f);
        Assert.Empty(match.Judge.Core.GetAllBubbles());
    }

    [Fact]
    public void Without_echoes_a_player_stops_until_they_are_back()
    {
        var match = StartDuel();
        var own = match.Clients[0].Core!.MyPlayer!;
        // Drops datagrams alone: the line itself is neither down nor cut, unlike in the tests that
        // call Cut.
        World.Network.DropsDatagram = () => true;
        match.Run(2.2);
        Assert.False(own.CanMove);
        // The latency must lie between 1500 and 2000 although nothing has come through for 2200
        // ms, so it isn't simply the time since the loss began.
        Assert.InRange(match.Clients[0].Core!.P2PLatency, 1500, 2000);
        World.Network.DropsDatagram = () => false;
        match.Run(0.3);
        Assert.True(own.CanMove);
    }

    [Theory]
    [InlineData(GM_AI_EASY)]
    [InlineData(GM_STANDARD)]
    public void The_server_plays_the_bots_and_a_client_plays_one_that_it_is_given(GameMode mode)
    {
        var match = Start(mode);
        match.UntilPlaying();
        var start = match.Judge.Core.Players[2].Position;
        // A bot is played by the server if it moves on the judge while no client holds it in a
        // LocalPlayerRole, which the next lines check for Ann's client.
        match.Until(() => Vector2.Distance(start, match.Judge.Core.Players[2].Position) > 1, seconds: 20);
        var core = match.Clients[0].Core!;
        // Comparing whole sequences demands that Ann's own player is the only local one in her
        // core.
        Assert.Equal([core.MyPlayer!], core.Players.Where(player => player.Role is LocalPlayerRole));
        Assert.Equal(6, match.Judge.Core.AIViews.Count);

        var gift = new ControlUserPair { user_id = core.MyPlayer!.UID, target_user_id = core.Players[2].UID, ai_type = 1, ai_time = 4 };
        World.Server.Run(call => call.Find(Ann.OpenId)!.Push(new SCMatchChangeUserController { updates = { gift } }));
        match.Run(0.5);
        // The role becomes local because Ann's client now moves this player, but it stays a
        // computer player.
        Assert.True(core.Players[2] is { Role: LocalPlayerRole, IsAI: true });
    }

    [Fact]
    public void A_bot_stands_in_for_a_killed_program_until_it_rejoins()
    {
        var match = Start(GM_21_STANDARD_2V2, seconds: 70);
        match.UntilPlaying();
        match.Run(15);
        // After this Bob is Clients[0], which is also Clients[^1] until Ann's new client is added
        // as Clients[1].
        Kill(match, 0);
        match.Run(15);
        Assert.True(match.Judge.Core.Players[0].IsAI && match.Clients[^1].Core!.Players[0].IsAI);

        var again = World.Connect();
        again.Login(Ann.OpenId);
        // Of 70 seconds about 30 have been played, which leaves 40. The upper bound of 55 gives
        // room for a clock that started later.
        Assert.InRange(again.Succeed<SCCheckMatchExist>(new CSCheckMatchExist()).time_left, 40u, 55u);
        again.Succeed<SCMatchRejoin>(new CSMatchRejoin());
        // The new client can only join the wait below once it is in the list, and the rejoin has
        // to be granted first.
        match.Clients.Add(new(again, World.Time));
        match.UntilPlaying();
        Assert.Equal("pvp", again.Flavor);
        Assert.IsType<LocalPlayerRole>(match.Clients[1].Core!.MyPlayer!.Role);
        Assert.False(match.Judge.Core.Players[0].IsAI);
        match.UntilOver();
        AssertAgreement(match, match.Clients[1].Core!);
        // Ann was away but came back, so her result may be a win or a loss but not that of
        // somebody who quit.
        Assert.NotEqual(MRT_QUIT, match.Clients[1].Result!.results[0].result);
    }

    /// <summary>
    /// The line is down for 10 seconds of a match of 50. Eight seconds after it returns, each
    /// client must control its own player again, and the judge must not treat Ann as a computer
    /// player. The remaining time is played to the end to show that all cores still agree.
    /// </summary>
    [Fact]
    public void A_cut_line_costs_nothing_but_the_wheel_for_a_while()
    {
        var match = Start(GM_21_STANDARD_2V2, seconds: 50);
        match.UntilPlaying();
        match.Run(15);
        World.Network.IsDown = true;
        World.Network.Cut();
        match.Run(10);
        World.Network.IsDown = false;
        match.Clients.ForEach(client => client.Connection.Session.Reconnect());
        match.Run(8);
        Assert.All(match.Clients, client => Assert.IsType<LocalPlayerRole>(client.Core!.MyPlayer!.Role));
        Assert.False(match.Judge.Core.Players[0].IsAI);
        match.UntilOver();
        Assert.All(match.Clients, client => AssertAgreement(match, client.Core!));
    }

    [Fact]
    public void A_player_who_stays_away_for_a_minute_has_quit()
    {
        var match = StartDuel();
        Kill(match, 0);
        // The condition also acts: at each check it switches off the computer players, including
        // the one that has replaced Ann since the last check. Clients[0] is Bob here, because Kill
        // removed Ann's client.
        match.Until(() =>
        {
            // The computer player who takes over might win before.
            match.Judge.Core.AIViews.OfType<AIView>().ToList().ForEach(static view => view.IsActive = false);
            return match.Clients[0].Result != null;
        }, seconds: 75);
        Assert.Equal([MRT_QUIT, MRT_WIN, MRT_NONE], match.Clients[0].Result!.results.Take(3).Select(result => result.result));
        // Bob is told which player has quit, by the number 0 for Ann.
        Assert.Equal(0u, Bob.Take<SCQuitMatch>().id);
        var again = World.Connect();
        again.Login(Ann.OpenId);
        // Once counted as quit, Ann can't return to the match even with a new login.
        Assert.Equal(ErrorCode.EC_GAME_MATCH_NO_PREVIOUS_MATCH, again.Ask<SCCheckMatchExist>(new CSCheckMatchExist()).result);
    }

    [Fact]
    public void A_player_who_never_loads_delays_the_others_by_only_half_a_minute()
    {
        var match = Start(GM_21_STANDARD_2V2);
        // Bob's connection stays open, unlike after Kill, but nobody loads the match for him any
        // more. After 25 seconds Ann must still be waiting, and then the match starts without him.
        match.Clients.RemoveAt(1);
        match.Run(25);
        Assert.False(match.Clients[0].IsPlaying);
        match.UntilPlaying();
        match.Run(3);
        // The judge lets the computer play Bob, yet Ann's client must not mark him as replaced.
        Assert.True(match.Judge.Core.Players[1].IsAI);
        Assert.False(match.Clients[0].Core!.Players[1].IsAI, "the sign for a lost player is only for those who had arrived");
    }

    /// <summary>
    /// Ann quits a running duel and drops to 90 points. Bob starts at 60, stays to the end and
    /// rises to 62. His credit is set below 100 beforehand so that a gain can show.
    /// </summary>
    [Fact]
    public void Walking_out_on_somebody_costs_credit_and_staying_earns_it_back()
    {
        var match = StartDuel();
        World.Server.Run(call => call.Find(Bob.OpenId)!.Profile.CreditPoint = 60);
        Ann.Send(new CSQuitMatch());
        // Runs until Bob has a result, for at most 300 seconds. The loop itself doesn't fail when
        // none comes; reading Result below would then throw.
        for (var second = 0; second < 300 && match.Clients[1].Result == null; second++)
            match.Run(1);
        Assert.Equal([90, 62], match.Clients.Select(client => client.Result!.credit_point));
    }

    [Fact]
    public void A_line_lost_on_the_way_into_a_match_costs_no_credit()
    {
        // There is no wait for the start of play here, so the line is lost while the match is
        // still loading. Its 300 seconds of play can't be over after the 95 that follow.
        var match = Start(GM_STANDARD_1V1, seconds: 300);
        Kill(match, 0);
        match.Run(95);
        World.Server.Run(call =>
        {
            var ann = call.Find(Ann.OpenId)!;
            Assert.False(Matches.IsIn(ann));
            Assert.Equal(100, ann.Profile.CreditPoint);
        });
    }

    /// <summary>
    /// Ann's first request ends her play: she gets a result while Bob's still says that he is
    /// playing, and his client shows her dead. She stays in the match, as her Flavor shows, until
    /// she asks a second time. When Bob has quit too, the server must hold no match.
    /// </summary>
    [Fact]
    public void A_player_who_quits_gets_a_result_and_the_last_one_ends_the_match()
    {
        var match = Start(GM_21_STANDARD_2V2);
        match.UntilPlaying();
        Ann.Send(new CSQuitMatch());
        match.Run(0.5);
        Assert.Equal([MRT_QUIT, MRT_PLAYING], match.Clients[0].Result!.results.Take(2).Select(result => result.result));
        Assert.IsType<Player.PlayerDeadState>(match.Clients[1].Core!.Players[0].State);
        Assert.Equal("pvp", Ann.Flavor);
        Ann.Send(new CSQuitMatch());
        Bob.Send(new CSQuitMatch());
        match.Run(1);
        Assert.Equal("game", Ann.Flavor);
        Assert.Equal(0, World.Server.Service<Matches>().Count);
    }

    [Fact]
    public void A_player_who_leaves_a_partner_at_the_start_gets_the_last_place()
    {
        var match = Start(GM_21_TEAM_SURVIVAL);
        match.UntilPlaying();
        Ann.Send(new CSQuitMatch());
        match.Run(0.5);
        // Ann leaves right after the start, so the eighth place has to be given at once and not
        // when the others are done.
        Assert.Equal(8, match.Clients[0].Result!.results[0].survival_ranking);
    }

    [Fact]
    public void A_player_alone_with_computer_players_who_leaves_loses_rating()
    {
        // The rating has to be known before the match is made. Only the direction of the change is
        // checked, so a new amount for the loss won't break this test.
        World.Server.Run(call => call.Find(Ann.OpenId)!.Rated(RankingMode.RM_LADDER_REVIVAL, 1600));
        var match = new WiredMatch(World, GM_21_STANDARD_2V2, [Ann]);
        match.UntilPlaying();
        match.Run(5);
        Ann.Send(new CSQuitMatch());
        match.Run(0.5);
        Assert.True(World.Server.Run(call => call.Find(Ann.OpenId)!.LadderOf(RankingMode.RM_LADDER_REVIVAL).ladder_rating) < 1600);
    }

    [Fact]
    public void A_match_that_throws_ends_alone()
    {
        // The second match has its own player and must reach its regular end after the first one
        // has failed.
        var other = new WiredMatch(World, GM_STANDARD_1V1, [World.AddPlayer("Cid")], amend: order => order with { Duration = 10 });
        var match = StartDuel();
        // Throws inside the judge's own schedule, 0.1 seconds of match time from now.
        match.Judge.Core.Environment.Delay(0.1f, () => throw new InvalidOperationException("A fault of the test's own."));
        other.UntilOver();
        Ann.Take<SCMatchRoomLeft>();
        Assert.Equal("game", Ann.Flavor);
        // Takes the expected error out of the list and demands that it was reported exactly once.
        Assert.Equal(1, Errors.RemoveAll(error => error.Contains("test's own", StringComparison.Ordinal)));
    }

    [Fact]
    public void Ones_own_emoticons_reach_the_others_under_the_true_name_at_a_fair_pace_and_words_or_ballast_nobody()
    {
        var match = StartDuel();
        var emojis = ChatBubbleEmojisTable.Get()!.Rows.Where(row => row.CharacterID == match.Judge.Core.Players[0].CharacterType).ToList();
        // A built-in emoticon of Ann's character may be used by her, while one that isn't built in
        // is locked for her.
        var (own, locked) = ($"»emoji«{emojis.First(row => row.IsBuiltIn).EmojiID}", $"»emoji«{emojis.First(row => !row.IsBuiltIn).EmojiID}");
        // Four messages go out at once and one may arrive: the plain word and the locked emoticon
        // are refused, and of the two equal ones the pace lets a single one through.
        foreach (var text in (string[])["hello", locked, own, own])
        {
            Ann.Send(new CSChatMessage
            {
                chat_type = ChatType.CT_INGAME,
                chat_msg = new() { msg = text, from_open_id = "another", from_name = "", uploaded_picture_url = new string('x', 120_000) },
            });
        }
        match.Run(0.2);
        // The server must put in Ann's own id instead of the one she claims, and leave out the
        // 120,000 characters of ballast: the line that Bob gets is at most 100 long when written.
        var line = Assert.Single(Bob.Inbox.OfType<SCChatMessage>()).chat_msg;
        Assert.Equal((Ann.OpenId, own), (line.from_open_id, line.msg));
        Assert.InRange(MessageFormat.Write(line).Length, 1, 100);
    }

    [Fact]
    public void A_player_who_gives_up_after_a_new_login_gets_a_result()
    {
        var match = StartDuel();
        Kill(match, 0);
        var again = World.Connect();
        again.Login(Ann.OpenId);
        // Ann quits without rejoining first. The server must find her running match by her login
        // alone, though the new connection has taken no part in it.
        again.Send(new CSQuitMatch());
        Assert.Equal(MRT_QUIT, again.Take<SCMatchResult>().results[0].result);
    }

    [Fact]
    public void A_popped_player_can_only_change_to_an_owned_super_skill()
    {
        const int Owned = 1002011, Foreign = 1003011;
        var match = StartDuel(order => order with
        {
            Seats = [.. order.Seats.Select(seat => seat with
            {
                Player = seat.Player with { Skills = new(1001011, 0, 0, 0), SkillLevels = new Dictionary<int, int> { [Owned] = 1 } },
            })],
        });
        // Ann owns this skill but isn't popped yet, so nothing may change. After the pop, the
        // foreign skill is refused for want of ownership, and the owned one is taken.
        Assert.Equal(1001011, Choose(Owned));
        match.Judge.Core.TryPop(match.Judge.Core.Players[0]);
        Assert.Equal(1001011, Choose(Foreign));
        Assert.Equal(Owned, Choose(Owned));
        match.Until(() => match.Clients[1].Core!.Players[0].State is Player.PlayerNeutralState, seconds: 8);
        // The choice must outlast the return to play.
        Assert.Equal(Owned, match.Clients[1].Core!.Players[0].SuperSkillId);

        int Choose(int skillId)
        {
            Ann.Send(new CSMatchChangeSkill { super_skill_id = (uint)skillId });
            match.Run(0.3);
            // Read from Bob's client, so a change counts only after it has passed from Ann through
            // the server to the others.
            return match.Clients[1].Core!.Players[0].SuperSkillId;
        }
    }

    /// <summary>
    /// Ann starts with 25 diamonds. Her first return costs 10, which leaves 15, and the next price
    /// is 20, so the second return fails for lack of diamonds. Buying without a pop, or twice for
    /// the same one, is refused as an invalid condition.
    /// </summary>
    [Fact]
    public void In_the_cooperative_mode_gems_buy_a_return_once_for_each_pop()
    {
        World.Server.Run(call => call.Find(Ann.OpenId)!.Inventory.Edit(EMoneyType.kDiamond.ToItemID()).Count = 25);
        var match = StartDuel(mode: GM_ZOREVURO_COOP);
        Assert.Equal(ErrorCode.EC_REVIVE_INVALID_CONDITION, Buy().result);
        match.Judge.Core.TryPop(match.Judge.Core.Players[0]);
        Assert.Equal(20, Buy().next_revive_cost);
        Assert.Equal(ErrorCode.EC_REVIVE_INVALID_CONDITION, Buy().result);
        // Waits for the death first: a client that hadn't yet heard of the pop would still be
        // neutral, and the second wait would end at once.
        match.Until(() => match.Clients[0].Core!.MyPlayer!.State is Player.PlayerDeadState, seconds: 1);
        match.Until(() => match.Clients[0].Core!.MyPlayer!.State is Player.PlayerNeutralState, seconds: 7);
        match.Run(0.2);
        match.Judge.Core.TryPop(match.Judge.Core.Players[0]);
        Assert.Equal(ErrorCode.EC_REVIVE_NOT_ENOUGH_DIAMOND, Buy().result);
        Assert.Equal(15, World.Server.Run(call => call.Find(Ann.OpenId)!.Inventory.Diamond));
        // Ann's client also sends this request after a restart, and must get the same price.
        Assert.Equal(20, Ann.Succeed<SCMatchInitData>(new CSMatchInitData()).next_revive_cost);

        SCReviveByDiamond Buy() => Ann.Ask<SCReviveByDiamond>(new CSReviveByDiamond());
    }

    [Fact]
    public void A_trap_pulls_a_walker_back_only_within_the_same_cell()
    {
        var match = StartOnOpenGround();
        var (judge, ann) = (match.Judge.Core, match.Judge.Core.Players[0]);
        var way = SetOff(match);
        // The product measures how far Ann is past the centre of her cell in her direction.
        // Between 0 and 0.3 she has passed it but is still close, so there is room to be moved on
        // within the cell.
        match.Until(() => Vector2.Dot(ann.Position - ann.TargetCoord.Center, way.ToVector2()) is > 0 and < 0.3f && ann.Toward == way, seconds: 2);
        var (before, cell) = (ann.Position, ann.TargetCoord);
        judge.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(ann);
        Assert.Equal(cell, ann.TargetCoord);
        // The trap must put her more than 0.1 further along her way, but the line above keeps her
        // in the cell where she was.
        Assert.True(Vector2.Dot(ann.Position - before, way.ToVector2()) > 0.1f);
    }

    [Fact]
    public void A_player_who_slips_after_a_turn_slides_the_same_way_everywhere()
    {
        var match = StartOnOpenGround();
        var ann = match.Judge.Core.Players[0];
        var way = SetOff(match);
        match.Run(0.3);
        Curse(match.Judge.Core, skillId: 2014011);
        // Ann turns aside right after the judge made her slip. With 75 ms of latency her client
        // can't know of that yet, so the two directions compete.
        Walk(match.Clients[0], StFacingAngle.FromDirectionType(ann.TargetCoord.X > 5 ? EDirectionType.kLeft : EDirectionType.kRight).ToAngle());
        match.Run(0.2);
        // The direction from before the turn must win on both clients, Ann's own included.
        Assert.All(match.Clients, client => Assert.Equal((way, true), (client.Core!.Players[0].Facing, client.Core.Players[0].IsForceMovement)));
        match.Until(() => !ann.IsForceMovement, seconds: 2);
        match.Run(0.2);
        // When the slide is over, the clients must be free of it too, and agree with the judge on
        // whether Ann can move.
        Assert.All(match.Clients, client => Assert.Equal((false, ann.CanMove), (client.Core!.Players[0].IsForceMovement, client.Core.Players[0].CanMove)));
    }

    [Fact]
    public void A_player_stunned_while_walking_stands_where_their_own_client_shows_them()
    {
        var match = StartOnOpenGround();
        SetOff(match);
        match.Run(0.3);
        Curse(match.Judge.Core, skillId: 2015011);
        match.Run(0.6);
        var (judged, own) = (match.Judge.Core.Players[0], match.Clients[0].Core!.MyPlayer!);
        Assert.True(judged.HasDisableMove && own.HasDisableMove);
        // Ann's client walks on until it hears of the stun, so the two places could drift apart.
        // They must end within 0.05 of each other.
        Assert.InRange(Vector2.Distance(judged.Position, own.Position), 0, 0.05f);
    }

    [Fact]
    public void A_worm_is_caught_in_passing_but_not_from_afar()
    {
        const int Worm = 1000;
        const uint Near = 901, Far = 902;
        var match = StartDuel(mode: GM_WORM);
        var (judge, ann) = (match.Judge.Core, match.Judge.Core.Players[0]);
        foreach (var (uid, way) in ((uint, int)[])[(Near, 1), (Far, 3)])
        {
            // Sets one worm 1 cell and one 3 cells away from Ann, towards the farther side, so
            // that both fit on the board. Both are bubbled and touched alike, which leaves
            // distance as the only difference.
            judge.SpawnMonster(uid, Worm, ann.TargetCoord.Offset(ann.TargetCoord.X > 5 ? EDirectionType.kLeft : EDirectionType.kRight, way), default, 0);
            judge.BubbledMonster(uid);
            Ann.Send(new CSMatchTouchMonster { uid = (int)uid, user_id = 0 });
        }
        match.Run(0.1);
        // The near worm may be gone or dead; the far one must be the only one left alive.
        Assert.Equal(Far, Assert.Single(judge.Monsters, worm => worm.UID is Near or Far && worm.State != Monster.EMonsterState.kDeath).UID);
    }

    [Fact]
    public void A_win_by_zones_is_counted_down_to()
    {
        // Takes the first mode in the table that has zones, so the test depends on no particular
        // mode.
        var mode = GameModesTable.Get()!.Rows.Select(row => (GameMode)row.ID).First(mode => ModeRules.Get(mode, mode.PlayerCount()).HasZones);
        // Only the first two seats are kept, so no computer player can contest the zone where Ann
        // is placed.
        var match = StartDuel(order => order with { Seats = [.. order.Seats.Take(2)], Duration = 600 }, mode);
        var (judge, zone) = (match.Judge.Core, match.Judge.Core.DominionInfo!.Zones[0]);
        judge.PerformSetPlayerPosition(judge.Players[0], zone.LeftBottom.Center, StFacingAngle.Down, stopped: true, ignorePass: true);
        match.Until(() => match.Judge.IsOver, seconds: 600);
        var forecast = Bob.Take<SCMatchWinningEstimate>();
        Assert.Equal((WinningNoticeType.WNT_WINNING, 0u), (forecast.type, forecast.winning_team));
        // The forecast came before the end, and the moment it named may miss the real one by at
        // most 100 ms.
        Assert.InRange(judge.CurrentTimestamp - (long)forecast.winning_estimate_ts, -100, 100);
    }

    [Fact]
    public void A_win_by_time_is_counted_down_to_and_taken_back()
    {
        var match = StartDuel(order => order with { Duration = 20 });
        var judge = match.Judge.Core;
        // Bob is the victim and Ann the killer, so she leads by one. The reverse report further
        // down evens the score, and the promised win must be taken back.
        judge.ReportDeath(judge.Players[1], judge.Players[0]);
        match.Until(() => match.Judge.TimeLeft < 8, seconds: 30);
        var forecast = Bob.Take<SCMatchWinningEstimate>();
        // A win by time is forecast for the exact end of the match, in milliseconds.
        Assert.Equal((WinningNoticeType.WNT_WINNING, 0u, judge.GameDuration.SecToMs()), (forecast.type, forecast.winning_team, forecast.winning_estimate_ts));
        judge.ReportDeath(judge.Players[0], judge.Players[1]);
        match.Run(0.5);
        Assert.Equal(WinningNoticeType.WNT_CANCEL, Bob.Take<SCMatchWinningEstimate>().type);
    }

    [Fact]
    public void A_trapped_leader_of_survival_does_not_seem_to_win()
    {
        var match = StartDuel(order => order with { Duration = 20 }, GM_21_INDIV_SURVIVAL_16);
        var judge = match.Judge.Core;
        // The computer players pop each other meanwhile.
        for (var popped = 1; popped <= 8; popped++)
            judge.ReportDeath(judge.Players[^popped], judge.Players[0]);
        match.Until(() => match.Judge.TimeLeft < 8, seconds: 30);
        var forecast = Bob.Take<SCMatchWinningEstimate>();
        Assert.Equal((WinningNoticeType.WNT_WINNING, 0u), (forecast.type, forecast.winning_team));
        // The deaths reported so far still stand. Being trapped is enough to cancel the forecast.
        judge.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(judge.Players[0]);
        match.Run(0.5);
        Assert.Equal(WinningNoticeType.WNT_CANCEL, Bob.Take<SCMatchWinningEstimate>().type);
    }

    [Fact]
    public void With_equal_scores_no_win_is_counted_down_to()
    {
        var match = StartDuel(order => order with { Duration = 20 });
        var judge = match.Judge.Core;
        // Without a killer nobody scores. The judge still ranks a winner, as the assertion below
        // shows, so a forecast must depend on more than that outcome.
        judge.ReportDeath(judge.Players[1], killer: null);
        match.Until(() => match.Judge.TimeLeft < 8, seconds: 30);
        Assert.Equal(MatchOutcome.Win, match.Judge.Ranks[0].Outcome);
        Assert.DoesNotContain(Bob.Inbox, static message => message is SCMatchWinningEstimate);
    }

    [Fact]
    public void Map_and_numbers_can_be_fetched_and_have_the_hashes_that_were_told()
    {
        var match = Start(GM_STANDARD_1V1);
        var start = Ann.Take<SCMatchStart>();
        // The hash belongs to the unpacked text of the map, not to the compressed data that is
        // sent.
        Assert.True(GameMapManager.HasHash(GZip.ExtractString(Ann.Succeed<SCMatchGetMap>(new CSMatchGetMap()).compressed_map_file), start.map_hash));
        Assert.Equal(start.game_config_hash, EncryptionUtility.Sha256Sum(Ann.Succeed<SCMatchGetGameConfig>(new CSMatchGetGameConfig()).game_config));
        Assert.Equal(match.Room.map_id, start.map_id);
    }

    /// <summary>A duel over a slow connection, without obstacles near Ann.</summary>
    private WiredMatch StartOnOpenGround()
    {
        // The latency is set before the duel starts, so that it holds from the first message on.
        World.Network.Latency = TimeSpan.FromMilliseconds(75);
        var match = StartDuel();
        // Obstacles are removed on the judge alone; the 0.3 seconds afterwards give the clients
        // time to hear of it.
        foreach (var tile in match.Judge.Core.TilesAround(match.Judge.Core.Players[0].TargetCoord, 5))
            match.Judge.Core.RemoveAllTileObjects(tile.Coordinate);
        match.Run(0.3);
        return match;
    }

    /// <summary>Lets Ann walk away from the nearer edge of the board, and returns her direction.</summary>
    private static EDirectionType SetOff(WiredMatch match)
    {
        // Above row 5 she walks down, otherwise up, so the edge doesn't stop her during the test.
        var way = match.Judge.Core.Players[0].TargetCoord.Y > 5 ? EDirectionType.kDown : EDirectionType.kUp;
        Walk(match.Clients[0], StFacingAngle.FromDirectionType(way).ToAngle());
        return way;
    }

    /// <summary>Gives Ann the buffs of a skill that Bob uses.</summary>
    private static void Curse(GameCore judge, int skillId)
    {
        var (ann, bob, skill) = (judge.Players[0], judge.Players[1], SkillTable.GetTableRow(skillId)!);
        // The effect is made by hand with an empty area, as Ann is named as the target below. It
        // starts on the judge alone, and the clients learn of it through the server.
        var effect = new EffectOfSkillEventData(bob.UID, skillId, 1, ann.TargetCoord, ScopeAreaData.EmptyAreaData);
        BuffActivator.Create(judge, bob, skill, effect, EBuffGroupType.kGroup1).BeginNamedBuffs(judge, bob, ann, skill.BuffID01, judge.CurrentTimestamp);
    }

    /// <summary>
    /// Ends a client's connection without a farewell and stops playing it. Later clients move up by
    /// one: after Kill(match, 0) in a duel, Bob is Clients[0].
    /// </summary>
    private static void Kill(WiredMatch match, int number)
    {
        match.Clients[number].Connection.Dispose();
        match.Clients.RemoveAt(number);
    }

    /// <summary>
    /// Keeps each ended match with the server that reported it, so tests with different servers
    /// don't see each other's entries.
    /// </summary>
    [Listener]
    private static void NoteEnd(Call call, MatchEnded end) => call.Server.Service<Ends>().Add(end);

    private sealed class Ends : List<MatchEnded>;
}
