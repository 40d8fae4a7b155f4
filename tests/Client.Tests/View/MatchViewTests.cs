/*
 * Checks what a client's view shows of a match against what the simulation knows. Most tests build
 * a ViewedMatch from a text map, followed by one team number per player; the index of a team is
 * also the player's UID, and player 0 is the one who watches. The test then moves players, sends
 * events or pushes view tasks into the core, and lets Run pass time before it reads the view,
 * because the picture follows the core frame by frame. The Pursuit tests instead call Follow by
 * hand, one frame at a time. Row 0 is the last line of a map's text.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Xunit;

namespace Kiv.Client.Tests.View;

public sealed class MatchViewTests
{
    /// <summary>
    /// The bush covers cells (1,1) and (2,1). Columns 0, 3 and 4 of the same row are open, so a
    /// test can move a player in or out by changing x alone.
    /// </summary>
    private const string Hedge = """
        .....
        .UU..
        .....
        """;

    /// <summary>
    /// Both runs share seed, map and players, so a differing hash can only come from the MatchView
    /// reading the core with a side effect. One hash per second, 30 in all, also tells roughly when
    /// the two runs part.
    /// </summary>
    [Fact]
    public void Watching_does_not_change_the_match()
    {
        Assert.Equal(Play(isWatched: false), Play(isWatched: true));

        static List<ulong> Play(bool isWatched)
        {
            using var host = new ClientHost();
            ViewedMatch.LoadTables(host);
            using var match = new LocalMatch(new LocalMatchSettings
            {
                Mode = GameMode.GM_STANDARD, MapID = 1, Seed = 5,
                    Players = [.. Enumerable.Range(0, 4).Select(i => new MatchPlayer(i + 1, i % 2) { IsMe = i == 0, AI = new AIPattern(1, 1, 3) })],
            });
            // Without a view the host isn't run either, so the unwatched run is the simulation
            // alone.
            using var view = isWatched ? new MatchView(host.Host, match.Core) : null;
            List<ulong> hashes = [];
            for (var second = 0; second < 30; second++)
            {
                for (var frame = 0; frame < 60; frame++)
                {
                    // The match goes first and the host draws afterwards, so the view sees the
                    // state of the same frame.
                    match.Update(1 / 60f);
                    if (isWatched)
                        host.Run(1, 1 / 60.0);
                }
                hashes.Add(StateHash.Of(match.Core));
            }
            return hashes;
        }
    }

    /// <summary>
    /// Player 2 shares team 0 with the watcher, and player 1 is the rival. The rival at (1,1) is
    /// hidden until the friend enters the other bush cell, (2,1). At the end both stand in the
    /// open, at columns 4 and 3, where the rival needs no friend nearby to be seen.
    /// </summary>
    [Fact]
    public void Rivals_vanish_in_bushes_until_a_friend_is_in_there()
    {
        using var match = new ViewedMatch(Hedge, 0, 1, 0);
        match.Run(0.1f);
        match.Stand(1, 1, 1);
        match.Run(0.1f);
        Assert.False(match[1].IsVisible);
        match.Stand(2, 2, 1);
        match.Run(0.1f);
        Assert.True(match[1].IsVisible);
        match.Stand(2, 4, 1);
        match.Stand(1, 3, 1);
        match.Run(0.1f);
        Assert.True(match[1].IsVisible);
    }

    /// <summary>
    /// Two views watch one core: match.View sees as player 0 alone, while the shared one lists both
    /// players in People. Each kind of cover is tried in turn, and each must work in the first
    /// view, or the result of the second would prove nothing.
    /// </summary>
    [Fact]
    public void On_a_shared_screen_bushes_capes_and_smoke_hide_nobody()
    {
        const int Cape = 1021012;
        using var match = new ViewedMatch(Hedge, 0, 1);
        using var shared = new MatchView(match.Program.Host, match.Core, new() { People = [0, 1] });
        match.Stand(1, 1, 1);
        var bubble = match.AddBubble(1, 1, 1, 1, 3);
        match.Run(0.1f);
        Assert.Equal((false, false), (match[1].IsVisible, match.View.Sight.Sees(bubble)));
        Assert.Equal((true, true), (shared.Players.Find(1)!.IsVisible, shared.Sight.Sees(bubble)));
        // Column 4 is open ground, so from here on only the cape can hide the rival.
        match.Stand(1, 4, 1);
        match.Core.Events.SendEvent(new EffectOfSkillEventData(1, Cape, 1, match[1].Player.TargetCoord, ScopeAreaData.EmptyAreaData));
        match.Run(0.5f);
        Assert.Equal((false, true), (match[1].IsVisible, shared.Players.Find(1)!.IsVisible));
        match.Core.PushViewTask(new PlayerViewSmokeShowTask(0, match.Core.CurrentTimestamp));
        match.Run(0.5f);
        // The spot lies four cells to the right of the player in the smoke, too far for the single
        // view to show but not for the shared one.
        var far = match[0].Player.Position + new Vector2(4, 0);
        Assert.Equal((false, true), (match.View.Fog.Shows(far), shared.Fog.Shows(far)));
    }

    /// <summary>The second player holds an umbrella, and then disguises as a box.</summary>
    [Theory]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void What_a_skill_keeps_round_a_rival_does_not_give_its_disguise_away(int team, bool isSeen)
    {
        // The umbrella's effect must play for friend and rival alike after the first skill. After
        // the disguise it goes on for a friend (team 0) and stops for a rival (team 1), who would
        // otherwise be a box with an umbrella.
        const int Umbrella = 2003011, Disguise = 1103011;
        const EEffect HeldUmbrella = (EEffect)81;
        using var match = new ViewedMatch(Hedge, 0, team);
        foreach (var (skill, isShown) in new[] { (Umbrella, true), (Disguise, isSeen) })
        {
            match.Core.Events.SendEvent(new EffectOfSkillEventData(1, skill, 1, match[1].Player.TargetCoord, ScopeAreaData.EmptyAreaData));
            match.Run(0.2f);
            Assert.Equal(isShown, match.View.Effects.IsPlaying(HeldUmbrella, match[1]));
        }
        // Proves that the disguise did take hold, so that a friend's umbrella isn't still there
        // merely because nothing happened.
        Assert.NotNull(match[1].Disguise);
    }

    /// <summary>
    /// Two skills that hide the name start half a second apart. The sign must be hidden after each
    /// and shown again five seconds after the second, so the end of one must not leave the other's
    /// hiding behind.
    /// </summary>
    [Fact]
    public void A_rivals_name_comes_back_once_all_that_hid_it_is_over()
    {
        const int Robe = 2020011, Cape = 1021012;
        using var match = new ViewedMatch(Hedge, 0, 1);
        match.Run(0.1f);
        Assert.True(match[1].Sign.IsShown);
        foreach (var skill in new[] { Robe, Cape })
        {
            match.Core.Events.SendEvent(new EffectOfSkillEventData(1, skill, 1, match[1].Player.TargetCoord, ScopeAreaData.EmptyAreaData));
            match.Run(0.5f);
            Assert.True(match[1].Sign.IsHidden);
        }
        match.Run(5);
        Assert.True(match[1].Sign.IsShown);
    }

    /// <summary>
    /// Both players are on team 0, so the watcher's own figure and the friend's must get the same
    /// alpha of 0.5. The second half compares depths, where a smaller Z is nearer to the front.
    /// </summary>
    [Fact]
    public void A_robe_makes_the_own_figure_as_pale_as_a_friends_and_who_stands_lower_is_in_front()
    {
        const int Robe = 2020011;
        using var match = new ViewedMatch(Hedge, 0, 0);
        foreach (var player in match.Core.Players)
            match.Core.Events.SendEvent(new EffectOfSkillEventData(player.UID, Robe, 1, player.TargetCoord, ScopeAreaData.EmptyAreaData));
        match.Run(0.5f);
        Assert.Equal((0.5f, 0.5f), (match[0].Alpha, match[1].Alpha));
        match.Stand(0, 4, 2);
        // Stand only takes whole cells, so the position is set directly. Player 0 is at height
        // 2.5, the centre of row 2, and player 1 at 1.8, which is lower but still in row 1, the
        // row that Depth.Bubble is asked for below.
        match.Core.PerformSetPlayerPosition(match[1].Player, new(4.5f, 1.8f), match[1].Player.FacingAngle, stopped: true, ignorePass: true);
        match.Run(0.5f);
        Assert.True(match[1].Figure.Root.Transform.Position.Z < match[0].Figure.Root.Transform.Position.Z);
        Assert.True(match[1].Figure.Root.Transform.Position.Z < Depth.Bubble(1), "a player's own bubble doesn't hide them");
    }

    /// <summary>
    /// Only the first bubble has a fuse of 1 second; the others have 3, 4 and 3. Each must
    /// nevertheless show the time of the first, since its blast will set them off one after
    /// another.
    /// </summary>
    [Fact]
    public void A_chain_burns_as_long_as_its_shortest_fuse()
    {
        using var match = new ViewedMatch("""
            .......
            ...B...
            """, 0, 1);
        match.Run(0.1f);
        // The arguments are owner, x, y, power and fuse. Power 2 reaches from x = 0 to x = 2,
        // power 3 from there to x = 5, and power 1 from (5,1) down to (5,0). The last bubble has
        // power 0 and is reached only through the third, so the fuse has to be passed along the
        // whole chain.
        var (first, second, third, far) =
            (match.AddBubble(0, 0, 1, 2, 1), match.AddBubble(0, 2, 1, 3, 3), match.AddBubble(0, 5, 1, 1, 4), match.AddBubble(0, 5, 0, 0, 3));
        match.Run(1 / 60f);
        // One frame of 1/60 has gone by, so about 0.983 is left of the first fuse.
        Assert.All([first, second, third, far], bubble => Assert.InRange(match.View.Fuses.TimeLeft(bubble), 0.9f, 1));
    }

    /// <summary>
    /// The picture must move evenly whatever the frame rate. At 144 frames a second, for example,
    /// each of the 72 measured frames has to move the walker by Speed / 144, give or take one
    /// percent and a small rounding allowance.
    /// </summary>
    [Theory]
    [InlineData(60)]
    [InlineData(144)]
    [InlineData(240)]
    public void Walkers_move_by_the_same_step_in_every_frame(int rate)
    {
        using var match = new ViewedMatch("...............", 0, 1);
        match.Run(1);
        match.Stand(0, 1, 0);
        // The other player stands behind the walker, who heads right, and so is not in the way.
        match.Stand(1, 0, 0);
        match.Core.Events.SendEvent(new UserMoveInputEventData(0, true, 90));
        // A tenth of a second passes unmeasured, so that the start of the walk doesn't count.
        match.Run(0.1f, 1f / rate);
        var step = match.Core.GetPlayerByUID(0)!.Speed / rate;
        for (var frame = 0; frame < rate / 2; frame++)
        {
            var before = match[0].Motion.Position.X;
            match.Run(1f / rate, 1f / rate);
            Assert.Equal(step, match[0].Motion.Position.X - before, 0.01f * step + 0.0001f);
        }
    }

    /// <summary>
    /// Three tasks are pushed: one stamped 6000 before now, one without a stamp and one stamped
    /// now. Only the old one is dropped, and the others arrive in the order they were pushed. The
    /// listener throws at each task it hears, so hearing the second shows that a fault doesn't
    /// unsubscribe it.
    /// </summary>
    [Fact]
    public void Old_orders_are_dropped_and_a_failing_listener_hears_the_next()
    {
        using var match = new ViewedMatch(".....", 0, 1);
        match.Program.ExpectError("a listener's own fault");
        match.Core.AdvanceTime(10);
        match.Run(0.1f);
        List<ViewTask> heard = [];
        match.View.Tasks.OnTask += task =>
        {
            heard.Add(task);
            throw new InvalidOperationException("a listener's own fault");
        };
        var now = match.Core.CurrentTimestamp;
        match.Core.PushViewTask(new ActivateParticleTask(new StCellCoord(0, 0), 1014, now - 6000));
        match.Core.PushViewTask(new PlayerViewChangeVisibleTask(1, IsVisible: false));
        match.Core.PushViewTask(new ActivateParticleTask(new StCellCoord(0, 0), 1014, now));
        match.Run(1 / 60f);
        Assert.Equal([typeof(PlayerViewChangeVisibleTask), typeof(ActivateParticleTask)], heard.Select(task => task.GetType()));
        // The view carried out the task although a listener threw while hearing of it.
        Assert.False(match[1].IsVisible);
    }

    /// <summary>
    /// The block is at cell (1,1), and the rival is moved from (0,1) to (1,0), so the seen figure
    /// has to go through (0,0). No frame may cover more than one and a half times the rival's own
    /// speed, nor enter the block.
    /// </summary>
    [Fact]
    public void Players_of_other_machines_walk_round_blocks_to_where_they_are()
    {
        using var match = new ViewedMatch("""
            .S.
            ...
            """, 0, 1);
        match.Run(0.1f);
        match.Stand(1, 0, 1);
        var rival = match.Core.GetPlayerByUID(1)!;
        var (pursuit, seen) = (new Pursuit(match.Core, rival), rival.Position);
        match.Stand(1, 1, 0);
        // Ends on arrival or after 60 frames, hence the check below that it did arrive, at exactly
        // the rival's position.
        for (var frame = 0; frame < 60 && seen != rival.Position; frame++)
        {
            var before = seen;
            seen = pursuit.Follow(seen, 1 / 60f);
            Assert.InRange(Vector2.Distance(before, seen), 0, 1.5f * rival.Speed / 60 + 1e-4f);
            Assert.NotEqual(new StCellCoord(1, 1), new StCellCoord(seen));
        }
        Assert.Equal(rival.Position, seen);
    }

    /// <summary>
    /// The seen figure is still near x = 0 when the bubble appears at x = 2, where the rival stood
    /// before moving on to 3. The bubble is thus in the figure's way but not in the rival's, and
    /// the figure must keep moving forward.
    /// </summary>
    [Fact]
    public void Players_of_other_machines_run_through_the_bubble_that_they_have_just_left()
    {
        using var match = new ViewedMatch("......", 0, 1);
        match.Run(0.1f);
        match.Stand(1, 0, 0);
        var rival = match.Core.GetPlayerByUID(1)!;
        var (pursuit, seen) = (new Pursuit(match.Core, rival), rival.Position);
        match.Stand(1, 2, 0);
        seen = pursuit.Follow(seen, 1 / 60f);
        match.AddBubble(1, 2, 0, power: 1, fuse: 3);
        match.Stand(1, 3, 0);
        Assert.InRange(pursuit.Follow(seen, 1 / 60f).X - seen.X, 0.01f, 0.3f);
    }

    /// <summary>
    /// Five cells are run and nine are jumped, so the limit lies in between. With a warp or skill
    /// hint even one cell is jumped, because the rival didn't walk it.
    /// </summary>
    [Theory]
    [InlineData(Player.MoveHintType.kNormal, 5, false)]
    [InlineData(Player.MoveHintType.kNormal, 9, true)]
    [InlineData(Player.MoveHintType.kWarp, 1, true)]
    [InlineData(Player.MoveHintType.kSkill, 1, true)]
    public void Only_a_hint_or_a_very_long_way_lets_them_jump(Player.MoveHintType hint, int cells, bool jumps)
    {
        using var match = new ViewedMatch("............", 0, 1);
        match.Run(0.1f);
        match.Stand(1, 0, 0);
        var rival = match.Core.GetPlayerByUID(1)!;
        var (pursuit, seen) = (new Pursuit(match.Core, rival), rival.Position);
        match.Stand(1, cells, 0);
        // Set after Stand, so that this is the hint that Follow reads.
        rival.MoveHint = new(hint, false, default);
        Assert.Equal(jumps, pursuit.Follow(seen, 1 / 60f) == rival.Position);
        Assert.Equal(!jumps, pursuit.IsRunning);
    }

    /// <summary>
    /// One throw is told three times: twice in flight, with a changed target, and once as landed.
    /// The list takes in every sound of the core from here on, so the test also fails on any other
    /// sound.
    /// </summary>
    [Fact]
    public void Bubbles_that_others_throw_are_heard_once()
    {
        using var match = new ViewedMatch("........", 0, 1);
        match.Run(0.2f);
        List<string> heard = [];
        using var sounds = match.Core.Events.RegisterEventCallback<PlayGameSoundEventData>(sound => heard.Add(sound.SoundClipName));
        var bubble = match.AddBubble(1, 1, 0, power: 1, fuse: 3);
        foreach (var (x, landed) in new[] { (4, false), (5, false), (5, true) })
        {
            TellOfThrow(match, bubble, x, landed);
            match.Run(0.1f);
        }
        Assert.Equal(["throw"], heard);
    }

    /// <summary>
    /// The bush begins at x = 6, where the bubble is thrown. News of the landing comes after 0.2
    /// seconds, but the bubble is still drawn in the air at 0.3 and must stay visible until the
    /// picture has landed too, by 0.5.
    /// </summary>
    [Fact]
    public void A_bubble_disappears_in_a_bush_when_it_gets_there()
    {
        using var match = new ViewedMatch("......UU", 0, 1);
        match.Run(0.2f);
        var bubble = match.AddBubble(1, 1, 0, power: 1, fuse: 3);
        TellOfThrow(match, bubble, 6, landed: false);
        match.Run(0.2f);
        Assert.True(match.View.Bubbles.IsSeen(bubble));
        TellOfThrow(match, bubble, 6, landed: true);
        match.Run(0.1f);
        Assert.True(match.View.Bubbles.IsSeen(bubble), "in the air");
        match.Run(0.2f);
        Assert.False(match.View.Bubbles.IsSeen(bubble));
    }

    /// <summary>
    /// Casting or cancelling the automatic skill must leave the guide and pose of the charged one
    /// alone. Only the cast of the charged skill itself ends them, so the view has to compare skill
    /// ids and not just players.
    /// </summary>
    [Fact]
    public void Another_skill_does_not_end_the_picture_of_a_charged_one()
    {
        const int Charged = 1004011, Automatic = 3012011;
        using var match = new ViewedMatch(".....", 0, 1);
        match.Core.PushViewTask(new PlayerViewSkillChargingTask(0, Charged, match.Core.CurrentTimestamp, match[0].Player.Position));
        Use(Automatic);
        match.Core.PushViewTask(new PlayerViewSkillCancelTask(0, Automatic, IsPreparing: false));
        match.Run(0.1f);
        Assert.True(match.View.Tasks.ShowsChargingGuide && match.View.Charges.PoseOf(match[0]) != EPlayerAnimState.kNone);
        Use(Charged);
        Assert.False(match.View.Tasks.ShowsChargingGuide || match.View.Charges.PoseOf(match[0]) != EPlayerAnimState.kNone);

        void Use(int skill)
        {
            match.Core.PushViewTask(new PlayerViewSkillCastTask(
                0, true, skill, EDirectionType.kDown, match[0].Player.TargetCoord, [], match.Core.CurrentTimestamp, 0));
            match.Run(0.1f);
        }
    }

    /// <summary>
    /// The landing effect would betray a rival in the bush at x = 1, so it must not play there. At
    /// x = 4, in the open, it must, which shows that the first case isn't empty.
    /// </summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(4, true)]
    public void A_cape_does_not_show_where_a_rival_hides(int x, bool isSeen)
    {
        const int Cape = 1021012;
        using var match = new ViewedMatch(Hedge, 0, 1);
        match.Stand(1, x, 1);
        match.Run(0.1f);
        match.Core.Events.SendEvent(new EffectOfSkillEventData(1, Cape, 1, match[1].Player.TargetCoord, ScopeAreaData.EmptyAreaData));
        match.Run(0.1f);
        Assert.Equal(isSeen, match.View.Effects.Playing.Any(static one => one.Id == EEffect.Landing));
    }

    /// <summary>
    /// The landing is told 0.2 seconds into the flight from x = 1 to x = 5. At 0.3 the bubble must
    /// still be on its way, and by 0.6 it rests at 5.5, the centre of cell 5.
    /// </summary>
    [Fact]
    public void A_thrown_bubble_is_seen_to_fly_on_when_the_news_of_its_landing_comes_early()
    {
        using var match = new ViewedMatch("........", 0, 1);
        match.Run(0.2f);
        var bubble = match.AddBubble(1, 1, 0, power: 1, fuse: 3);
        TellOfThrow(match, bubble, 5, landed: false);
        match.Run(0.2f);
        TellOfThrow(match, bubble, 5, landed: true);
        match.Run(0.1f);
        Assert.InRange(match.View.Motions.Place(bubble, out _).X, 2, 5);
        match.Run(0.3f);
        Assert.Equal(5.5f, match.View.Motions.Place(bubble, out _).X);
    }

    /// <summary>
    /// From cell 7 to cell 0 the bubble flies right and comes in again on the left, instead of
    /// crossing seven cells backwards. After 0.05 seconds it is between 7.5 and the edge at 8, and
    /// after 0.17 it already lies at 0.5.
    /// </summary>
    [Fact]
    public void A_hop_over_the_edge_of_the_board_takes_no_longer_than_any_other()
    {
        using var match = new ViewedMatch("........", 0, 1);
        match.Run(0.2f);
        var bubble = match.AddBubble(1, 3, 0, power: 1, fuse: 3);
        TellOfThrow(match, bubble, 7, landed: false);
        match.Run(0.5f);
        TellOfThrow(match, bubble, 0, landed: false);
        match.Run(0.05f);
        Assert.InRange(match.View.Motions.Place(bubble, out _).X, 7.5f, 8);
        match.Run(0.12f);
        Assert.Equal(0.5f, match.View.Motions.Place(bubble, out _).X);
    }

    /// <summary>
    /// The ticket must cut the glide short, put the picture at the player's position at once, and
    /// be cleared, so that the same correction isn't applied again.
    /// </summary>
    [Fact]
    public void A_servers_correction_ends_a_glide()
    {
        using var match = new ViewedMatch("........", 0, 1);
        match.Run(0.2f);
        var me = match.Core.MyPlayer!;
        match[0].Motion.GlideToPlayer(5);
        match.Stand(0, 6, 0);
        me.PosCorrectionTicketInfo = new(me.Position);
        match.Run(0.1f);
        Assert.Equal((me.Position, null), (match[0].Motion.Position, me.PosCorrectionTicketInfo));
    }

    /// <summary>
    /// The core moves a dead player away at once, but the picture stays at the place of death for a
    /// while. The check on TargetCoord proves that the two really differ at that moment; two
    /// seconds later they agree again.
    /// </summary>
    [Fact]
    public void The_popped_are_seen_where_it_happened()
    {
        using var match = new ViewedMatch("........", 0, 1);
        match.Run(0.2f);
        match.Stand(0, 2, 0);
        match.Stand(1, 1, 0);
        match.Run(0.1f);
        var rival = match.Core.GetPlayerByUID(1)!;
        match.Core.ReportDeath(rival, match.Core.MyPlayer);
        rival.Role!.ProceedNext<Player.PlayerDeadState>();
        match.Run(0.5f);
        Assert.NotEqual(1, rival.TargetCoord.X);
        Assert.Equal(new Vector2(1.5f, 0.5f), match[1].Motion.Position);
        match.Run(2);
        Assert.Equal(rival.Position, match[1].Motion.Position);
    }

    /// <summary>
    /// Half a second after death the figure can still be seen, and after two and a half it is gone.
    /// A respawn must bring it back within a tenth of a second.
    /// </summary>
    [Fact]
    public void The_popped_fade_from_sight_and_come_back()
    {
        using var match = new ViewedMatch(".....", 0, 1);
        match.Run(0.2f);
        var rival = match.Core.GetPlayerByUID(1)!;
        match.Core.ChangePlayerStateForcibly<Player.PlayerDeadState>(rival);
        match.Run(0.5f);
        Assert.True(match[1].IsVisible);
        match.Run(2);
        Assert.False(match[1].IsVisible);
        match.Core.RespawnPlayer(rival);
        match.Run(0.1f);
        Assert.True(match[1].IsVisible);
    }

    /// <summary>
    /// While the buff lasts, the disguise must be missing in at least one frame, which is the
    /// flicker, yet the pet must be inactive in each. The pet may therefore not simply follow
    /// whether a disguise is shown at the moment.
    /// </summary>
    [Fact]
    public void A_disguise_flickers_before_it_ends_but_the_pet_stays_hidden()
    {
        const int Disguise = 2019011;
        using var match = new ViewedMatch("......", 0, 1);
        match.Run(3);
        var me = match.Core.MyPlayer!;
        match.Core.ResetPlayerSkills(me, 0, Disguise, 0, cooltime: 0.1f);
        // Without a successful cast there would be no buff, and the loop below would check
        // nothing.
        Assert.Equal(PlayerResultType.kSuccess, me.TryCastSkill(Disguise));
        match.Run(0.2f);
        var (pet, flickers) = (match.View.Pets.Find(0)!.Mesh.Object, false);
        while (me.HasCamouflageBuff)
        {
            flickers |= match[0].Disguise == null;
            Assert.False(pet.ActiveSelf);
            match.Run(1 / 60f);
        }
        match.Run(0.1f);
        Assert.Equal((true, true), (flickers, pet.ActiveSelf));
    }

    /// <summary>Sends the only event that the server sends about a thrown bubble.</summary>
    private static void TellOfThrow(ViewedMatch match, Bubble bubble, int x, bool landed)
    {
        // Row 0 and the direction to the right are fixed, so callers place their bubbles in row 0.
        // The status is kThrown in flight and on landing alike; only the landed flag tells them
        // apart.
        match.Core.Events.SendEvent(new ChangeThrownBubbleStateEventData([new(
            1, true, bubble.UID, new StCellCoord(x, 0), EDirectionType.kRight, landed, false, ThrowBubbleEventData.EStatus.kThrown,
            match.Core.CurrentTimestamp)], match.Core.CurrentTimestamp));
    }
}
