/*
 * Puts computer players on small boards drawn as text and checks what they do in one situation at
 * a time. A typical test draws a board with TestMatch.On, attaches an AIView to the player A, lets
 * simulated seconds pass with Run, and then looks at players, tiles or recorded events. Tests of
 * BotWalker or of the route search switch the AIView off and call those types directly, so that
 * nothing else steers A. They run the search from A's cell before they hand a goal to the walker.
 * Where chance matters, several seeds or a range are used.
 */
using System.Numerics;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using Xunit;

namespace Kiv.Simulation.Tests.Bots;

/// <summary>Tests computer players in single situations. A is the computer player.</summary>
public class BotTests
{
    [Fact]
    public void Runs_from_water_round_the_corner()
    {
        // The last line of a drawing is row 0 and columns count from the left, so A starts at (0,
        // 0), on the bubble itself. Water with power 5 covers the whole bottom row, which leaves
        // (4, 1) above its far end as the only dry cell.
        var match = TestMatch.On("""
            ####.
            A....
            """);
        match.AddBubble('A', TestMatch.Cell(0, 0), power: 5);
        AddBot(match);
        match.Run(3);
        Assert.False(match['A'].IsInBalloonState, match.ToString());
        Assert.Equal(TestMatch.Cell(4, 1), match['A'].TargetCoord);
    }

    [Fact]
    public void Places_nothing_where_it_could_not_get_away()
    {
        // A bubble on either free cell wets the other one even with power 1, and the box bars the
        // rest, so there is no dry cell to wait in.
        var match = TestMatch.On("A.+");
        var placed = match.Watch<PlacedBubbleEventData>();
        AddBot(match, level: 1);
        match.Run(30);
        Assert.Empty(placed);
    }

    /// <summary>B and C stand still. B could be caught by water that is meant for C.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Keeps_its_water_away_from_team_mates(bool isPerson)
    {
        // B at column 6 stands right beside C at column 7, so water that comes along the row from
        // A's side meets B first.
        for (var seed = 1ul; seed <= 6; seed++)
        {
            var match = TestMatch.On("""
                ...........
                .A....BC...
                """, "AB C", seed);
            // B gets no AIView and stands still in both cases. The flag changes only whether the
            // match takes B for a person.
            match['B'].SetAIPattern(!isPerson, 0, 0, 0);
            var placed = match.Watch<PlacedBubbleEventData>();
            var traps = match.Watch<InBubbledEventData>();
            AddBot(match);
            match.Run(60);
            // Without this check a bot that places nothing at all would pass.
            Assert.NotEmpty(placed);
            Assert.DoesNotContain(traps, trap => trap.TargetPlayer == match['B']);
        }
    }

    /// <summary>The person B stands still in a pocket that boxes close, and A starts there, too.</summary>
    [Theory]
    [InlineData("""
        ++#.......
        .A+.......
        .#+......C
        B.+.......
        """)]
    [InlineData("""
        +#+.......
        .B.+......
        .#.+.....C
        A..+......
        """)]
    public void Opens_a_pocket_that_it_shares_with_a_person_and_does_not_trap_them(string board)
    {
        // In the first board a bubble on A's own cell (1, 2) breaks the box at (2, 2) and leaves B
        // at (0, 0) dry. One at (1, 0) would break the box at (2, 0), but would soak B beside it.
        for (var seed = 1ul; seed <= 6; seed++)
        {
            var match = TestMatch.On(board, "AB C", seed);
            match['B'].SetAIPattern(isAI: false, 0, 0, 0);
            var traps = match.Watch<InBubbledEventData>();
            var boxes = match.Core.GetTileObjects<TileObject>().Count();
            AddBot(match, level: 5);
            match.Run(15);
            Assert.True(match.Core.GetTileObjects<TileObject>().Count() < boxes, match.ToString());
            Assert.DoesNotContain(traps, trap => trap.TargetPlayer == match['B']);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Breaks_out_of_a_cell_of_boxes(bool canThrow)
    {
        // Each neighbour of A is a box, so A can place a bubble only under itself and has no dry
        // cell to go to. Waiting would keep it shut in. Water goes out in four directions, and the
        // left box at (0, 1) stands for the others in the check.
        var match = TestMatch.On("""
            #+#######
            +A+.....B
            #+#######
            """);
        match['A'].CanThrow = canThrow;
        AddBot(match);
        match.Run(12);
        Assert.False(match.Core.TileAt(TestMatch.Cell(0, 1))!.HasObject, match.ToString());
    }

    /// <summary>The owner of a remote bubble may never set it off.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Breaks_out_past_a_remote_bubble(bool flies)
    {
        var match = TestMatch.On("#A..#B");
        if (flies)
            match['A'].SetVehicle(new FixedSpeedVehicle { FixedSpeedLevel = 2, IsFlyingVehicle = true });
        // The fuse outlasts the run by far, so the bubble can leave its cell only through
        // something that A does.
        match.AddBubble('B', TestMatch.Cell(2, 0), power: 1, fuse: 1000);
        AddBot(match);
        match.Run(6);
        Assert.False(match.Core.TileAt(TestMatch.Cell(2, 0))!.HasObject, match.ToString());
    }

    /// <summary>The field will cover the two cells beside A. Two of the three boxes are gone, so the others should last.</summary>
    [Fact]
    public void Breaks_out_of_a_corner_that_the_closing_field_cuts_off()
    {
        var match = TestMatch.On("..A+..+.+B", type: EGameModeType.kSurvival);
        var bot = AddBot(match);
        // A stays switched off until two boxes are broken and the field has been announced, so
        // that its first decision already has to take both into account.
        bot.IsActive = false;
        match.Run(0.1f).AddBubble('B', TestMatch.Cell(7, 0), power: 1, fuse: 0);
        // The field shrinks from columns 0 to 9 to columns 2 to 9. A's own cell at 2 remains, but
        // 0 and 1, the only room for stepping back from a bubble, are lost.
        match.Core.Events.SendEvent(new RecvMagneticFieldShrinkEventData(MagneticShrinkType.MST_INFORM,
            TestMatch.Cell(0, 0), TestMatch.Cell(9, 0), TestMatch.Cell(2, 0), TestMatch.Cell(9, 0), 0, Duration: 5));
        match.Run(1);
        bot.IsActive = true;
        match.Run(5);
        Assert.True(match['A'].TargetCoord.X > 2, match.ToString());
    }

    [Theory]
    [InlineData(1.04f)]
    [InlineData(1.96f)]
    public void Pushes_a_crate_from_the_side_of_the_row(float y)
    {
        // Row 1 reaches from y = 1 to y = 2 with its middle at 1.5, so both cases put A 0.46 off
        // the middle. There the '#' below or above the crate is in the way, and the push has to
        // work all the same.
        var match = TestMatch.On("""
            .#..
            .=A.
            .#..
            """);
        AddBot(match).IsActive = false;
        match.Core.SetPlayerPosition(match['A'], new(2.3f, y));
        var walker = new BotWalker(match['A'], (AISystem)match.Core.AICommonDataProvider!);
        walker.Push(EDirectionType.kLeft, 1);
        // The walker alone decides when the push is over. The loop has no limit of its own, so
        // KeepsPushing must return false at some time.
        while (walker.KeepsPushing())
            match.Run(TestMatch.Tick);
        Assert.True(match.Core.TileAt(TestMatch.Cell(0, 1))!.HasObject, match.ToString());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Reversed_controls_turn_it_round(bool isReversed)
    {
        // A starts in the middle of cell 4, at x = 4.5. Both cases order the same walk to cell 8
        // on the right, so with reversed controls A must end up left of 4.5: the walker does not
        // make up for the buff.
        var match = TestMatch.On("....A....");
        AddBot(match).IsActive = false;
        if (isReversed)
            match.Core.AppendBuffs(match['A'], 0, EBuffGoodness.kBad, 5, 0, EBuffType.kReverseController);
        var (player, board) = (match['A'], (AISystem)match.Core.AICommonDataProvider!);
        match.Run(0.1f);
        board.Search.Run(player, player.TargetCoord, int.MaxValue, 0);
        var walker = new BotWalker(player, board);
        walker.WalkTo(board.IndexOf(TestMatch.Cell(8, 0)));
        for (var tick = 0; tick < 15; tick++)
        {
            walker.Walk();
            match.Run(TestMatch.Tick);
        }
        Assert.Equal(isReversed, player.Position.X < 4.5f);
    }

    [Fact]
    public void Stops_in_the_middle_of_a_push_when_it_is_switched_off()
    {
        var match = TestMatch.On("A.......");
        var bot = AddBot(match);
        bot.Walker.Push(EDirectionType.kRight, 1);
        match.Run(0.2f);
        bot.IsActive = false;
        // A gets 0.1 s to come to rest before its position is stored. After that the two positions
        // have to be exactly equal.
        var position = match.Run(0.1f)['A'].Position;
        Assert.Equal(position, match.Run(0.5f)['A'].Position);
    }

    /// <summary>A only wants to attack, and B stands still at the other end.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Looks_elsewhere_for_a_rival_whom_it_cannot_see(bool isInFog)
    {
        var match = TestMatch.On("A......B").Run(0.1f);
        var bot = AddBot(match);
        // Only the fourth weight is above zero, so chance cannot pick another pattern, and since
        // the ten rows are equal it does not matter which one applies. The case without fog shows
        // that this weight belongs to kAttack.
        var attack = Enumerable.Repeat(new[] { 0, 0, 0, 1, 0, 0, 0, 0 }, 10).ToArray();
        bot.TypeInfo = new(attack, attack, []);
        if (isInFog)
            match.Core.AppendBuffs(match['A'], 0, EBuffGoodness.kBad, 20, 0, EBuffType.kFog);
        match.Run(0.1f);
        Assert.Equal(isInFog ? AIView.EPattern.kWander : AIView.EPattern.kAttack, bot.Pattern);

        // A trapped rival is worth a forced walk, but only to a bot that can see it.
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
        match.Run(0.3f);
        Assert.Equal(!isInFog, bot.IsForcedToMove);
    }

    /// <summary>Players who stood together on one cell would place nothing there, so as not to hit each other.</summary>
    [Fact]
    public void Team_mates_choose_different_cells()
    {
        const int Seeds = 8;
        var same = 0;
        for (var seed = 1ul; seed <= Seeds; seed++)
        {
            var match = TestMatch.On("""
                A..+...
                B..+..D
                C..+...
                """, "ABC D", seed);
            AIView[] team = [.. "ABC".Select(name => new AIView(match.Core, match[name], 1, 0, level: 5))];
            for (var look = 0; look < 100; look++)
            {
                match.Run(0.1f);
                // Only views that have a goal are compared. A look adds one at most, even when all
                // three share a cell, and an empty list adds nothing, as 0 < 0 is false.
                var cells = team.Where(static view => view.IsSetTargetCoord).Select(static view => view.TargetCoord).ToList();
                same += cells.Distinct().Count() < cells.Count ? 1 : 0;
            }
        }
        // There are 100 looks for each seed, so this allows 160 of 800, or one look in five.
        Assert.InRange(same, 0, 20 * Seeds);
    }

    [Theory]
    [InlineData("AB", false)]
    [InlineData("A B", true)]
    public void Frees_friends_and_pops_rivals(string teams, bool isPopped)
    {
        var match = TestMatch.On("A......B", teams);
        var score = new ScoreInfoEventData();
        score.TeamScoreMap[(uint)match['A'].Team] = 9;
        match.Core.Events.SendEvent(score);
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
        AddBot(match);
        match.Run(3.5f);
        // B leaves the balloon state in both cases. Only the dead state tells a pop from a rescue.
        Assert.False(match['B'].IsInBalloonState, match.ToString());
        Assert.Equal(isPopped, match['B'].State is Player.PlayerDeadState);
    }

    /// <summary>The same match runs twice: once A is far ahead, and once far behind.</summary>
    [Fact]
    public void Nobody_plays_differently_because_of_the_score()
    {
        // Both runs use the same default seed, so they stay equal as long as the score enters no
        // decision. One different choice would show in the board or in the positions.
        Assert.Equal(Play(9, 0), Play(0, 9));

        static string Play(uint own, uint other)
        {
            var match = TestMatch.On("""
                A..+...
                ...+..+
                +......
                ...+..B
                """, mode: GameMode.GM_21_STANDARD_2V2);
            var score = new ScoreInfoEventData();
            (score.TeamScoreMap[(uint)match['A'].Team], score.TeamScoreMap[(uint)match['B'].Team]) = (own, other);
            match.Core.Events.SendEvent(score);
            foreach (var letter in "AB")
                _ = new AIView(match.Core, match[letter], 1, 0, level: 5);
            return $"{match.Run(30)} {match['A'].Position} {match['B'].Position}";
        }
    }

    /// <summary>The person B always runs after A, and nobody stays trapped.</summary>
    [Fact]
    public void A_player_whom_a_person_follows_goes_on_placing_bubbles()
    {
        var match = TestMatch.On("""
            ...........
            .A.........
            .B.......C.
            ...........
            ...........
            """, "AB C");
        var placed = match.Watch<PlacedBubbleEventData>();
        AddBot(match, level: 5);
        while (match.Core.PlayTime < 50)
        {
            match.Run(TestMatch.Tick);
            // B and C are freed right after the tick in which they are trapped, so the chase
            // hardly stops. A is not in this list and has to look after itself.
            foreach (var letter in "BC".Where(letter => match[letter].IsInBalloonState))
                match.Core.ChangePlayerStateForcibly<Player.PlayerNeutralState>(match[letter]);
            match['B'].Role!.TriggerMoveForward(StFacingAngle.FromVector2(match['A'].Position - match['B'].Position));
        }
        Assert.InRange(placed.Count, 8, 100);
    }

    [Theory]
    [InlineData(1, 3)]
    [InlineData(11, 9)]
    public void Breaks_the_box_that_bars_the_way_to_a_pearl(int pearl, int destination)
    {
        // In A's row the boxes are at columns 2 and 10, both four cells from A at 6, so only the
        // pearl can decide between them. A pearl at 1 lies behind the box at 2, which A can hit
        // from 3. A pearl at 11 leads to 9 in the same way.
        var match = TestMatch.On("""
            #############
            #.+...A...+.#
            ###.......###
            #############
            """, type: EGameModeType.kScoring, mode: GameMode.GM_21_INDIV_EAT_DUMPLING);
        match.Core.InjectItem(ItemObject.PearlItemID, new(pearl, 2));
        match.Run(0.1f);
        // Without bubbles the boxes stay whole, so the goal can be read before the board changes.
        var player = new AIView(match.Core, match['A'], 1, 0, level: 10) { IsAllowedToPutBubble = false };
        while (player.Pattern != AIView.EPattern.kAiming)
            match.Run(0.1f);
        Assert.Equal(new StCellCoord(destination, 2), player.TargetCoord);
    }

    [Fact]
    public void Fetches_a_free_pearl_before_one_behind_a_box()
    {
        // The pearl at column 1 is only three cells from A at 4, but the box at 2 bars it. The
        // free one at 10 is six cells away and must still come first.
        var match = TestMatch.On("""
            #############
            #.+.A.......#
            #############
            """, type: EGameModeType.kScoring, mode: GameMode.GM_21_INDIV_EAT_DUMPLING);
        match.Core.InjectItem(ItemObject.PearlItemID, TestMatch.Cell(1, 1));
        match.Core.InjectItem(ItemObject.PearlItemID, TestMatch.Cell(10, 1));
        match.Run(0.1f);
        var player = new AIView(match.Core, match['A'], 1, 0, level: 10) { IsAllowedToPutBubble = false };
        for (var tick = 0; tick < 600 && !player.IsForcedToMove; tick++)
            match.Run(TestMatch.Tick);
        Assert.Equal((AIView.EForceMoveHint.kGetItem, TestMatch.Cell(10, 1)), (player.ForceMoveHint, player.ForceMoveTarget));
    }

    /// <summary>A is on the way to pop B, and is trapped near C. Then C comes from the other side.</summary>
    [Theory]
    [InlineData(EMapSurfaceType.kNormal)]
    [InlineData(EMapSurfaceType.kIce)]
    public void A_trapped_player_keeps_away_from_rivals(EMapSurfaceType surface)
    {
        var match = TestMatch.On("......A..B.C", "A BC");
        foreach (var tile in match.Core.Tiles)
            tile.Surface = surface;
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
        var bot = AddBot(match);
        match.Run(0.3f);
        Assert.True(bot.IsForcedToMove);
        // A was just moving right, towards B and C. Once trapped it can pop nobody, so the forced
        // walk must be dropped and A has to drift left.
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['A']);
        var x = match['A'].Position.X;
        match.Run(0.5f);
        Assert.False(bot.IsForcedToMove);
        Assert.Equal(AIView.EPattern.kAvoid, bot.Pattern);
        Assert.True(match['A'].Position.X < x, match.ToString());

        // The rivals change sides, so away from them now means to the right. A gets 0.6 s to turn
        // round before the next position is compared, since on ice it goes on sliding.
        match.Core.SetPlayerPosition(match['B'], TestMatch.Cell(0, 0).Center);
        match.Core.SetPlayerPosition(match['C'], TestMatch.Cell(2, 0).Center);
        x = match.Run(0.6f)['A'].Position.X;
        Assert.True(match.Run(0.5f)['A'].Position.X > x, match.ToString());
    }

    /// <summary>The trees of the game don't have these steps.</summary>
    [Fact]
    public void Other_steps_fit_into_a_tree()
    {
        var match = Play(TestMatch.On("A.=.."), AIView.EActState.kPushObject, new PushObjectNode());
        Assert.True(match.Core.TileAt(TestMatch.Cell(3, 0))!.HasObject, match.ToString());

        match = TestMatch.On("A.........");
        match['A'].CanKick = true;
        match['A'].SetFacingAngleForce(StFacingAngle.Right);
        var bubble = match.AddBubble('A', TestMatch.Cell(3, 0), power: 1, fuse: 20);
        Play(match, AIView.EActState.kKickBubble, new KickBubbleNode());
        Assert.True(bubble.Coordinate.X > 6, match.ToString());

        match = TestMatch.On("A....");
        match.Core.InjectItem(ItemObject.PearlItemID, TestMatch.Cell(3, 0));
        Play(match, AIView.EActState.kGetItem, new GetItemNode());
        Assert.False(match.Core.TileAt(TestMatch.Cell(3, 0))!.HasObject, match.ToString());

        // The trapped rival C is two cells away and the trapped team mate B three. kTouchAlly has
        // to free B and pass over C, although C is nearer. The next board exchanges the two for
        // kTouchEnemy.
        match = TestMatch.On("C.A..B", "AB C");
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['C']);
        Play(match, AIView.EActState.kTouchAlly, new TouchAllyNode(), new TouchEnemyNode());
        Assert.Equal((false, true), (match['B'].IsInBalloonState, match['C'].IsInBalloonState));

        match = TestMatch.On("B.A..C", "AB C");
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['C']);
        Play(match, AIView.EActState.kTouchEnemy, new TouchAllyNode(), new TouchEnemyNode());
        Assert.True(match['B'].IsInBalloonState && match['C'].State is Player.PlayerDeadState, match.ToString());

        static TestMatch Play(TestMatch match, AIView.EActState action, params BTNode[] steps)
        {
            var bot = AddBot(match);
            // The two weight tables stay empty. The third list names the special actions, each one
            // higher than its EActState value, hence the + 1.
            bot.TypeInfo = new([], [], [(int)action + 1]);
            bot.BTView.Root = new StateSelectNode(new ForcePushingObjectNode(), new SpecialActionNodeSelector(steps),
                new ForceMoveNodeSelector(new ForceFindTargetNode(), new CheckForceMoveTo(), new NormalMoveToNode()));
            return match.Run(3);
        }
    }

    [Fact]
    public void Other_steps_decide_where_to_go_and_when_to_stop()
    {
        var match = TestMatch.On("A.........", type: EGameModeType.kCaptureTheFlag);
        var bot = AddBot(match, level: 5);
        // The stop comes first in the Selector, so a resting bot does not get as far as choosing a
        // goal or walking.
        bot.BTView.Root = new Selector(new ForceMoveStopNode(),
            new Sequence(new NormalFindTargetNodeSelector(new FindAimingTargetNode(), new FindWanderTargetNode()), new NormalMoveToNode()));
        bot.Walker.Rest(1);
        Assert.Equal(0, match.Run(0.9f)['A'].TargetCoord.X);
        Assert.NotEqual(0, match.Run(1.1f)['A'].TargetCoord.X);

        // These steps succeed by chance, so the count out of 1000 only has to lie in a range:
        // under a fifth for kMisjudgment, and between 40 and 70 percent for kDontCheckDangerArea.
        Assert.True(CountIn(1000, AIView.EActState.kMisjudgment, new MisjudgmentNode()) is > 0 and < 200);
        Assert.True(CountIn(1000, AIView.EActState.kDontCheckDangerArea, new DontCheckDangerAreaNode()) is > 400 and < 700);

        match.Core.FlagBases.Add(new(match['A'].Team, TestMatch.Cell(9, 0)));
        Assert.Equal(0, CountIn(100, AIView.EActState.kReturnToBase, new ReturnToBaseNode()));
        match['A'].SetFlag(true);
        Assert.True(CountIn(100, AIView.EActState.kReturnToBase, new ReturnToBaseNode()) > 50);
        // Clears the goal, so that the tree has to choose again. It contains no ReturnToBaseNode:
        // its aiming step has to lead A, who carries the flag, to the base at column 9.
        bot.ResetTargetCoord();
        Assert.Equal(9, match.Run(4)['A'].TargetCoord.X);

        int CountIn(int looks, AIView.EActState action, BTNode step)
        {
            bot.TypeInfo = new([], [], [(int)action + 1]);
            return Enumerable.Range(0, looks).Count(_ => step.Process(new(bot)));
        }
    }

    [Fact]
    public void Finds_a_new_way_after_being_moved_away_from_the_path()
    {
        var match = TestMatch.On("""
            A........
            ########.
            .........
            """);
        AddBot(match).IsActive = false;
        match.Run(0.1f);
        var (player, board) = (match['A'], (AISystem)match.Core.AICommonDataProvider!);
        var walker = new BotWalker(player, board);
        board.Search.Run(player, player.TargetCoord, int.MaxValue, 0);
        walker.WalkTo(board.IndexOf(TestMatch.Cell(7, 0)));
        Assert.True(walker.IsPathOpen(margin: 0));
        // Cell (3, 2) lies further along the top row, but A was put there without a call of Walk.
        // The path must count as closed even after a new search from there.
        match.Core.SetPlayerPosition(player, TestMatch.Cell(3, 2).Center);
        match.Run(0.1f);
        board.Search.Run(player, player.TargetCoord, int.MaxValue, 0);
        Assert.False(walker.IsPathOpen(margin: 0));
    }

    [Fact]
    public void Chained_bubbles_threaten_their_cells_from_the_first_burst_on()
    {
        // Water from (1, 0) reaches (3, 0) with power 2, so the second bubble goes off with the
        // first, after 1 second and not after 3. Its own water reaches (3, 2), which must
        // therefore show the same remaining time as (1, 0). The cell (0, 2) is in line with
        // neither bubble and gets -1.
        var match = TestMatch.On("""
            A....
            .....
            B....
            """);
        AddBot(match).IsActive = false;
        match.AddBubble('B', TestMatch.Cell(1, 0), power: 2, fuse: 1);
        match.AddBubble('B', TestMatch.Cell(3, 0), power: 2, fuse: 3);
        match.Run(0.1f);
        var board = match.Core.AICommonDataProvider!;
        Assert.Equal(board.GetWarningRemainTime(TestMatch.Cell(1, 0)), board.GetWarningRemainTime(TestMatch.Cell(3, 2)));
        Assert.Equal(-1, board.GetWarningRemainTime(TestMatch.Cell(0, 2)));
        // Now 1.3 s have passed and the water stands on the cell, which is what 0 means.
        match.Run(1.2f);
        Assert.Equal(0, board.GetWarningRemainTime(TestMatch.Cell(3, 2)));
        match.Run(0.5f);
        Assert.False(board.IsWarningCoord(TestMatch.Cell(3, 2)));
    }

    /// <summary>Before the water comes, A can cross the cell on firm ground, but on ice they would still be there.</summary>
    [Theory]
    [InlineData(EMapSurfaceType.kNormal, true)]
    [InlineData(EMapSurfaceType.kIce, false)]
    public void Stays_off_ice_that_it_would_leave_too_late(EMapSurfaceType surface, bool isFound)
    {
        // A has to cross (1, 0), which the bubble in the gap above will wet after 1.5 s. A does
        // not walk: the test asks just whether the search finds (3, 0).
        var match = TestMatch.On("""
            #.##
            A...
            """);
        match.Core.TileAt(TestMatch.Cell(1, 0))!.Surface = surface;
        match.AddBubble('A', TestMatch.Cell(1, 1), power: 1, fuse: 1.5f);
        AddBot(match).IsActive = false;
        match.Run(TestMatch.Tick);
        var board = (AISystem)match.Core.AICommonDataProvider!;
        board.Search.Run(match['A'], match['A'].TargetCoord, int.MaxValue, 0);
        Assert.Equal(isFound, board.Search.IsFound(board.IndexOf(TestMatch.Cell(3, 0))));
    }

    [Fact]
    public void Without_an_aim_it_takes_a_walk()
    {
        var match = TestMatch.On("""
            A....
            .....
            """);
        var bot = AddBot(match);
        // Only the seventh weight counts, the one for aiming. This board offers nothing to aim at,
        // so the bot has to fall back on kWander.
        var aiming = Enumerable.Repeat(new[] { 0, 0, 0, 0, 0, 0, 1, 0 }, 10).ToArray();
        bot.TypeInfo = new(aiming, aiming, []);
        match.Run(0.1f);
        Assert.Equal(AIView.EPattern.kWander, bot.Pattern);
    }

    [Theory]
    [InlineData(EMapSurfaceType.kRoad, 1.54f, 0.4f)]
    [InlineData(EMapSurfaceType.kRoad, 1.96f, 0.3f)]
    [InlineData(EMapSurfaceType.kIce, 2.22f, 0.7f)]
    [InlineData(EMapSurfaceType.kRoad, 2.27f, 0.7f)]
    [InlineData(EMapSurfaceType.kRoad, 0.7f, 0.7f)]
    public void A_slide_past_a_corner_ends_back_on_the_way(EMapSurfaceType surface, float x, float y)
    {
        // The way leads up from (2, 0) into the gap at (2, 1), whose middle is at x = 2.5. The
        // cases put A between 0.23 and 1.8 to the left of that line, as a slide would.
        var match = TestMatch.On("""
            ##.##
            ..A..
            """);
        foreach (var tile in match.Core.Tiles.Where(static tile => tile.Coordinate.Y == 0))
            tile.Surface = surface;
        var (player, board) = (match['A'], (AISystem)match.Core.AICommonDataProvider!);
        AddBot(match).IsActive = false;
        match.Run(0.1f);
        board.Search.Run(player, player.TargetCoord, int.MaxValue, 0);
        var walker = new BotWalker(player, board);
        walker.WalkTo(board.IndexOf(TestMatch.Cell(2, 1)));
        match.Core.SetPlayerPosition(player, new Vector2(x, y));
        for (var tick = 0; tick < 240 && walker.Walk() == BotWalker.EStep.Going; tick++)
            match.Run(TestMatch.Tick);
        Assert.Equal(TestMatch.Cell(2, 1), player.TargetCoord);
    }

    /// <summary>Going back to the corner would take longer, and end in the next slide past it.</summary>
    [Fact]
    public void After_a_slide_off_the_way_it_takes_a_new_one()
    {
        var match = TestMatch.On("""
            A......
            .......
            """);
        foreach (var tile in match.Core.Tiles)
            tile.Surface = EMapSurfaceType.kIce;
        var bot = AddBot(match);
        match.Run(0.1f);
        bot.SetTargetCoord(TestMatch.Cell(6, 1));
        match.Run(TestMatch.Tick);
        // The way runs along the top row, row 1, and this puts A in the row below. HasSlidOff
        // answers at once from the new position. One tick later the bot must have planned a new
        // way, which clears it.
        match.Core.SetPlayerPosition(match['A'], TestMatch.Cell(1, 0).Center);
        Assert.True(bot.Walker.HasSlidOff);
        match.Run(TestMatch.Tick);
        Assert.False(bot.Walker.HasSlidOff);
    }

    [Theory]
    [InlineData(EMapSurfaceType.kNormal)]
    [InlineData(EMapSurfaceType.kRoad)]
    public void Walks_quickly_on_sand_and_roads(EMapSurfaceType surface)
    {
        var match = TestMatch.On("A..............");
        foreach (var tile in match.Core.Tiles)
            tile.Surface = surface;
        var (player, board) = (match['A'], (AISystem)match.Core.AICommonDataProvider!);
        AddBot(match).IsActive = false;
        match.Run(0.1f);
        board.Search.Run(player, player.TargetCoord, int.MaxValue, 0);
        var walker = new BotWalker(player, board);
        walker.WalkTo(board.IndexOf(TestMatch.Cell(14, 0)));
        for (var tick = 0; tick < 300; tick++)
        {
            walker.Walk();
            match.Run(TestMatch.Tick);
        }
        // The goal at 14 lies two cells beyond what is asked for, so slowing down at the end does
        // not spoil the result.
        Assert.True(player.TargetCoord.X >= 12, match.ToString());
    }

    /// <summary>
    /// Constructing the AIView is enough to connect it with the match, so a test may ignore the
    /// result. It keeps it to switch the bot off or to read its pattern and goal.
    /// </summary>
    private static AIView AddBot(TestMatch match, int level = 10) => new(match.Core, match['A'], 1, 0, level);
}
