using System.Numerics;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Tables.Match;
using Xunit;

namespace Kiv.Simulation.Tests.Bots;

/// <summary>Tests computer players in single situations. A is the computer player.</summary>
public class BotTests
{
    [Fact]
    public void Runs_from_water_round_the_corner()
    {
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
        var match = TestMatch.On("A.+");
        var placed = match.Watch<PlacedBubbleEventData>();
        AddBot(match, level: 1);
        match.Run(30);
        Assert.Empty(placed);
    }

    /// <summary>B and C stand still, so in some matches water that is meant for C reaches B, too.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Keeps_its_water_away_from_people_in_its_team(bool isPerson)
    {
        var isHit = false;
        for (var seed = 1ul; seed <= 6; seed++)
        {
            var match = TestMatch.On("""
                ...........
                .A....BC...
                """, "AB C", seed);
            match['B'].SetAIPattern(!isPerson, 0, 0, 0);
            var placed = match.Watch<PlacedBubbleEventData>();
            var traps = match.Watch<InBubbledEventData>();
            AddBot(match);
            match.Run(60);
            Assert.NotEmpty(placed);
            isHit |= traps.Exists(trap => trap.TargetPlayer == match['B']);
        }
        Assert.Equal(!isPerson, isHit);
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
        for (var seed = 1ul; seed <= 6; seed++)
        {
            var match = TestMatch.On(board, "AB C", seed);
            match['B'].SetAIPattern(isAI: false, 0, 0, 0);
            var traps = match.Watch<InBubbledEventData>();
            var boxes = match.Core.GetTileObjects<TileObject>().Count();
            AddBot(match, level: 5);
            match.Run(10);
            Assert.True(match.Core.GetTileObjects<TileObject>().Count() < boxes, match.ToString());
            Assert.DoesNotContain(traps, trap => trap.TargetPlayer == match['B']);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Breaks_out_of_a_cell_of_boxes(bool canThrow)
    {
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
        bot.IsActive = false;
        match.Run(0.1f).AddBubble('B', TestMatch.Cell(7, 0), power: 1, fuse: 0);
        match.Core.Events.SendEvent(new RecvMagneticFieldShrinkEventData(MagneticShrinkType.MST_INFORM,
            TestMatch.Cell(0, 0), TestMatch.Cell(9, 0), TestMatch.Cell(2, 0), TestMatch.Cell(9, 0), 0, Duration: 5));
        match.Run(1);
        bot.IsActive = true;
        match.Run(5);
        Assert.False(match.Core.TileAt(TestMatch.Cell(3, 0))!.HasObject, match.ToString());
    }

    [Theory]
    [InlineData(1.04f)]
    [InlineData(1.96f)]
    public void Pushes_a_crate_from_the_side_of_the_row(float y)
    {
        var match = TestMatch.On("""
            .#..
            .=A.
            .#..
            """);
        AddBot(match).IsActive = false;
        match.Core.SetPlayerPosition(match['A'], new(2.3f, y));
        var walker = new BotWalker(match['A'], (AISystem)match.Core.AICommonDataProvider!);
        walker.Push(EDirectionType.kLeft, 1);
        while (walker.KeepsPushing())
            match.Run(TestMatch.Tick);
        Assert.True(match.Core.TileAt(TestMatch.Cell(0, 1))!.HasObject, match.ToString());
    }

    [Fact]
    public void Leaves_boxes_for_the_last_third_of_the_match()
    {
        var match = TestMatch.On("""
            A.+++
            ..+++
            ++.++
            ++++.
            +++..
            """);
        AddBot(match);
        match.Run(40);
        Assert.InRange(match.Core.GetTileObjects<TileObject>().Count(), 3, 8);
    }

    /// <summary>Players who stood together on one cell would place nothing there, so as not to hit each other.</summary>
    [Fact]
    public void Team_mates_choose_different_cells_for_their_bubbles()
    {
        var match = TestMatch.On("""
            A..+...
            B..+..D
            C..+...
            """, "ABC D");
        AIView[] team = [.. "ABC".Select(name => new AIView(match.Core, match[name], 1, 0, level: 5))];
        for (var look = 0; look < 100; look++)
        {
            match.Run(0.1f);
            var cells = team.Where(static view => view is { Goal: AIView.EGoal.Dig or AIView.EGoal.Place, Destination: not null })
                .Select(static view => view.Destination).ToList();
            Assert.True(cells.Distinct().Count() == cells.Count, string.Join<AIView>('\n', team));
        }
    }

    /// <summary>This doesn't depend on the score: A is far ahead.</summary>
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
        Assert.False(match['B'].IsInBalloonState, match.ToString());
        Assert.Equal(isPopped, match['B'].State is Player.PlayerDeadState);
    }

    /// <summary>B stands on the shortest way to the trapped player C.</summary>
    [Fact]
    public void Walks_round_a_team_mate()
    {
        var match = TestMatch.On("""
            A..B..C
            .......
            """, "ABC");
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['C']);
        AddBot(match);
        for (var tick = 0; tick < 240; tick++)
        {
            match.Run(TestMatch.Tick);
            Assert.NotEqual(match['B'].TargetCoord, match['A'].TargetCoord);
        }
        Assert.False(match['C'].IsInBalloonState, match.ToString());
    }

    /// <summary>The same match runs twice: once A is far ahead, and once far behind.</summary>
    [Fact]
    public void Nobody_plays_differently_because_of_the_score()
    {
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

    /// <summary>Of five players, two may be out after 21 of 60 seconds. In the last quarter, nobody is spared.</summary>
    [Theory]
    [InlineData(0, 0, false, true)]
    [InlineData(21, 0, false, false)]
    [InlineData(21, 0, true, true)]
    [InlineData(21, 2, false, true)]
    [InlineData(46, 2, true, false)]
    public void In_survival_players_are_popped_as_evenly_as_the_time_passes_and_beginners_late(float second, int outs, bool isBeginner, bool isSpared)
    {
        var match = TestMatch.On("A.B.C#D#E", type: EGameModeType.kSurvival);
        foreach (var letter in "DE"[..outs])
            match.Core.ChangePlayerStateForcibly<Player.PlayerDeadState>(match[letter]);
        match.Run(second);
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
        _ = new AIView(match.Core, match['A'], 1, 0, level: 10) { BeginnerUID = isBeginner ? match['B'].UID : null };
        match.Run(2.5f);
        Assert.Equal(isSpared, match['B'].IsInBalloonState);
    }

    /// <summary>The last of a team of three is spared in the first half of the 60 seconds.</summary>
    [Theory]
    [InlineData(0, 0, true)]
    [InlineData(21, 1, false)]
    [InlineData(21, 2, true)]
    [InlineData(31, 2, false)]
    public void A_team_in_which_nobody_comes_back_falls_one_by_one(float second, int outs, bool isSpared)
    {
        var match = TestMatch.On("A.B.C#D#E", teams: "AC BDE", mode: GameMode.GM_21_CLASSIC_3V3);
        foreach (var letter in "DE"[..outs])
            match.Core.ChangePlayerStateForcibly<Player.PlayerDeadState>(match[letter]);
        match.Run(second);
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
        _ = new AIView(match.Core, match['A'], 1, 0, level: 10);
        match.Run(2.5f);
        Assert.Equal(isSpared, match['B'].IsInBalloonState);
    }

    /// <summary>Otherwise their water would threaten nearly the whole island half of the time.</summary>
    [Fact]
    public void On_the_ground_that_the_tide_leaves_computer_players_leave_people_a_way_out()
    {
        var (looks, full) = (0, 0);
        for (var seed = 1ul; seed <= 5; seed++)
        {
            var match = TestMatch.On("""
                A.....C
                .......
                .......
                ...B...
                .......
                .......
                D.....E
                """, seed: seed, type: EGameModeType.kSurvival);
            foreach (var letter in "ACDE")
            {
                match[letter].Power = 6;
                _ = new AIView(match.Core, match[letter], 1, 0, level: 8);
            }
            var board = (AISystem)match.Core.AICommonDataProvider!;
            match.Core.Events.SendEvent(new RecvMagneticFieldShrinkEventData(MagneticShrinkType.MST_SHRINK, new(0, 0), new(6, 6), new(0, 0), new(6, 6), 0, 10));
            for (var i = 0; i < 30; i++, looks++)
            {
                match.Run(0.5f);
                full += Enumerable.Range(0, board.Cells.Length).Count(board.IsThreatened) > 0.65f * 49 ? 1 : 0;
            }
        }
        Assert.True(full < looks / 4, $"{full} of {looks}");
    }

    [Fact]
    public void Even_the_weakest_player_frees_a_person_before_anything_else()
    {
        for (var seed = 1ul; seed <= 10; seed++)
        {
            var match = TestMatch.On("C..A...B", "AB C", seed);
            match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
            match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['C']);
            AddBot(match, level: 901);
            match.Run(4);
            Assert.True(match['B'].State is Player.PlayerNeutralState, match.ToString());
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
            foreach (var letter in "BC".Where(letter => match[letter].IsInBalloonState))
                match.Core.ChangePlayerStateForcibly<Player.PlayerNeutralState>(match[letter]);
            match['B'].Role!.TriggerMoveForward(StFacingAngle.FromVector2(match['A'].Position - match['B'].Position));
        }
        Assert.InRange(placed.Count, 8, 100);
    }

    /// <summary>A player who stood beside the bubble, or ran through it without popping it, would look broken.</summary>
    [Fact]
    public void Leaves_a_trapped_rival_to_a_beginner_for_some_seconds_and_keeps_away_from_the_bubble()
    {
        var match = TestMatch.On("""
            .........
            .........
            ...AB....
            .........
            ......C..
            """, "AC B");
        ((SinglePlayerRole)match['B'].Role!).BallonOutDuration = 9;
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
        _ = new AIView(match.Core, match['A'], 1, 0, level: 5) { BeginnerUID = match['C'].UID };
        match.Run(1);
        for (var look = 0; look < 5; look++)
        {
            Assert.True(match['B'].IsInBalloonState, match.ToString());
            Assert.True(System.Numerics.Vector2.Distance(match['A'].Position, match['B'].Position) > 1.5f, match.ToString());
            match.Run(0.2f);
        }
        match.Run(5);
        Assert.IsType<Player.PlayerDeadState>(match['B'].State);
    }

    /// <summary>At first, nobody is popped in survival. The player A wants to get to C.</summary>
    [Fact]
    public void Whoever_spares_a_trapped_rival_passes_the_bubble_at_a_distance()
    {
        for (var seed = 1ul; seed <= 10; seed++)
        {
            var match = TestMatch.On("""
                .............
                .............
                .............
                .............
                A.....B.....C
                .............
                .............
                .............
                .............
                """, seed: seed, type: EGameModeType.kSurvival);
            ((SinglePlayerRole)match['B'].Role!).BallonOutDuration = 15;
            match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
            _ = new AIView(match.Core, match['A'], 1, 0, level: 5);
            while (match.Core.PlayTime < 12)
            {
                match.Run(0.1f);
                Assert.True(System.Numerics.Vector2.Distance(match['A'].Position, match['B'].Position) > 2, match.ToString());
            }
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void In_a_lesson_rivals_leave_those_alone_whom_the_lesson_names(bool isLeft)
    {
        var match = TestMatch.On("""
            .............
            .AC.........B
            .............
            """, "AB C");
        _ = new AIView(match.Core, match['A'], 1, 0, level: 5) { BeginnerUID = match['C'].UID, LeavesAlone = _ => isLeft };
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['C']);
        match.Run(2);
        Assert.Equal(isLeft, match['C'].IsInBalloonState);
    }

    /// <param name="seconds">For how long the beginner has been out. In a mode with one life they never come back.</param>
    [Theory]
    [InlineData(true, GameMode.GM_21_BOUNTY_4V4, 0)]
    [InlineData(false, GameMode.GM_21_BOUNTY_4V4, 0)]
    [InlineData(true, GameMode.GM_21_CLASSIC_4V4, 40)]
    [InlineData(false, GameMode.GM_21_CLASSIC_4V4, 0)]
    public void Pops_a_rival_itself_while_a_beginner_who_plays_is_out(bool hasPlayed, GameMode mode, float seconds)
    {
        var match = TestMatch.On("""
            .........
            .........
            ...AB....
            .........
            ........C
            """, "AC B", mode: mode);
        _ = new AIView(match.Core, match['A'], 1, 0, level: 5) { BeginnerUID = match['C'].UID };
        match['A'].KillCount = 1;
        Assert.True(!hasPlayed || PlayerHelper.TryPutBubble(match['C']));
        match.Run(1);
        match.Core.ChangePlayerStateForcibly<Player.PlayerDeadState>(match['C']);
        match.Run(seconds);
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
        // The player's own bubble may have to burst first.
        match.Run(3.5f);
        Assert.Equal(hasPlayed, !match['B'].IsInBalloonState);
    }

    /// <param name="pops">The pops of the team. It makes the first one even if the beginner doesn't play.</param>
    /// <param name="hasRivalPlayed">The rival is a person too. What they do says nothing about the beginner.</param>
    [Theory]
    [InlineData(true, 1, false)]
    [InlineData(false, 1, false)]
    [InlineData(false, 1, true)]
    [InlineData(false, 0, false)]
    public void Pops_a_rival_itself_far_from_a_beginner_who_plays(bool hasPlayed, int pops, bool hasRivalPlayed)
    {
        var match = TestMatch.On("""
            .............
            .AB....C.....
            .............
            """, "AC B", mode: GameMode.GM_21_BOUNTY_4V4);
        _ = new AIView(match.Core, match['A'], 1, 0, level: 5) { BeginnerUID = match['C'].UID };
        match['A'].KillCount = pops;
        Assert.True(!hasPlayed || PlayerHelper.TryPutBubble(match['C']));
        if (hasRivalPlayed)
        {
            match['B'].Role!.TriggerMoveForward(StFacingAngle.FromDirectionType(EDirectionType.kRight));
            match.Run(0.3f);
        }
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
        match.Run(2);
        Assert.Equal(hasPlayed || pops == 0, !match['B'].IsInBalloonState);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Places_no_bubble_that_reaches_a_beginner_who_has_just_come_back(bool isBack)
    {
        var hasReached = false;
        for (var seed = 1ul; seed <= 10; seed++)
        {
            var match = TestMatch.On("""
                .......
                ..A....
                ..B....
                .......
                """, "A B", seed, mode: GameMode.GM_21_BOUNTY_4V4);
            var (rival, beginner) = (match['A'], match['B']);
            if (isBack)
                beginner.ApplySpawnBarrier(match.Core.CurrentTimestamp + 10_000);
            _ = new AIView(match.Core, rival, 1, 0, level: 10) { BeginnerUID = beginner.UID };
            for (var look = 0; look < 20; look++)
            {
                match.Run(0.1f);
                hasReached |= match.Core.GetAllBubbles().Any(bubble => Reaches(bubble.Coordinate, beginner.TargetCoord, rival.Power));
            }
        }
        Assert.Equal(!isBack, hasReached);

        static bool Reaches(StCellCoord bubble, StCellCoord cell, int power) =>
            (bubble.X == cell.X || bubble.Y == cell.Y) && StCellCoord.CalcBetweenCellCount(bubble, cell) <= power;
    }

    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void Where_everybody_plays_alone_a_rival_with_enough_points_waits_for_the_beginner(uint points)
    {
        var match = TestMatch.On("""
            .............
            .AB.........C
            .............
            """, "A B C", mode: GameMode.GM_21_INDIV_EAT_DUMPLING);
        _ = new AIView(match.Core, match['A'], 1, 0, level: 5) { BeginnerUID = match['C'].UID };
        var score = new ScoreInfoEventData();
        score.TeamScoreMap[(uint)match['A'].OriginTeamId] = points;
        match.Core.Events.SendEvent(score);
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
        match.Run(2);
        Assert.Equal(points > 0, match['B'].IsInBalloonState);
    }

    [Theory]
    [InlineData(3, 5, true)]
    [InlineData(4, 5, false)]
    [InlineData(4, 9, true)]
    public void A_team_of_two_that_leads_clearly_lets_a_trapped_rival_get_free_unless_it_is_set_to_hard(uint lead, int level, bool pops)
    {
        var match = TestMatch.On("""
            .............
            .AB........CD
            .............
            """, "AC BD", mode: GameMode.GM_21_STANDARD_2V2);
        _ = new AIView(match.Core, match['A'], 1, 0, level: level);
        var score = new ScoreInfoEventData();
        score.TeamScoreMap[(uint)match['A'].OriginTeamId] = lead;
        score.TeamScoreMap[(uint)match['B'].OriginTeamId] = 0;
        match.Core.Events.SendEvent(score);
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
        match.Run(2);
        Assert.Equal(pops, !match['B'].IsInBalloonState);
    }

    [Theory]
    [InlineData(1, 3)]
    [InlineData(11, 9)]
    public void Breaks_the_box_that_bars_the_way_to_a_pearl(int pearl, int destination)
    {
        var match = TestMatch.On("""
            #############
            #.+...A...+.#
            ###.......###
            #############
            """, type: EGameModeType.kScoring, mode: GameMode.GM_21_INDIV_EAT_DUMPLING);
        match.Core.InjectItem(ItemObject.PearlItemID, new(pearl, 2));
        match.Run(0.1f);
        var player = new AIView(match.Core, match['A'], 1, 0, level: 10);
        match.Run(0.1f);
        Assert.Equal(new StCellCoord(destination, 2), player.Destination);
    }

    [Theory]
    [InlineData(4, true)]
    [InlineData(5, false)]
    public void In_the_first_minute_a_player_who_has_some_pearls_leaves_the_next_ones_to_others(uint own, bool goes)
    {
        var match = TestMatch.On("A..........", type: EGameModeType.kScoring, mode: GameMode.GM_21_INDIV_EAT_DUMPLING);
        match.Core.InjectItem(ItemObject.PearlItemID, new(2, 0));
        var score = new ScoreInfoEventData();
        score.UserScoreMap[match['A'].UID] = own;
        match.Core.Events.SendEvent(score);
        match.Run(0.1f);
        var player = new AIView(match.Core, match['A'], 1, 0, level: 10);
        match.Run(0.1f);
        Assert.Equal(goes, player.Destination == new StCellCoord(2, 0));
    }

    [Theory]
    [InlineData(0, 0, false, 901)]
    [InlineData(2, 0, false, 2)]
    [InlineData(14, 0, false, 6)]
    [InlineData(0, 2, false, 901)]
    [InlineData(14, 0, true, 901)]
    public void Rivals_of_a_beginner_play_better_while_they_are_behind_but_not_after_trapping_the_beginner(uint own, uint others, bool isTrapped, int level)
    {
        var match = TestMatch.On("A.......B", "A B", mode: GameMode.GM_21_BOUNTY_4V4);
        var rival = new AIView(match.Core, match['A'], 1, 0, level: 901) { BeginnerUID = match['B'].UID };
        var score = new ScoreInfoEventData();
        score.TeamScoreMap[(uint)match['A'].OriginTeamId] = others;
        score.TeamScoreMap[(uint)match['B'].OriginTeamId] = own;
        match.Core.Events.SendEvent(score);
        if (isTrapped)
            match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
        match.Run(1.5f);
        Assert.Contains($"Level={level},", $"{rival}", StringComparison.Ordinal);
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
        Assert.True(walker.IsPathOpen());
        match.Core.SetPlayerPosition(player, TestMatch.Cell(3, 2).Center);
        match.Run(0.1f);
        board.Search.Run(player, player.TargetCoord, int.MaxValue, 0);
        Assert.False(walker.IsPathOpen());
    }

    [Fact]
    public void Chained_bubbles_threaten_their_cells_from_the_first_burst_on()
    {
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
        match.Run(1.2f);
        Assert.Equal(0, board.GetWarningRemainTime(TestMatch.Cell(3, 2)));
        match.Run(0.5f);
        Assert.False(board.IsWarningCoord(TestMatch.Cell(3, 2)));
    }

    [Theory]
    [InlineData(EMapSurfaceType.kRoad, 1.54f, 0.4f)]
    [InlineData(EMapSurfaceType.kRoad, 1.96f, 0.3f)]
    [InlineData(EMapSurfaceType.kIce, 2.22f, 0.7f)]
    [InlineData(EMapSurfaceType.kRoad, 2.27f, 0.7f)]
    [InlineData(EMapSurfaceType.kRoad, 0.7f, 0.7f)]
    public void A_slide_past_a_corner_ends_back_on_the_way(EMapSurfaceType surface, float x, float y)
    {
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

    private static AIView AddBot(TestMatch match, int level = 10) => new(match.Core, match['A'], 1, 0, level);
}
