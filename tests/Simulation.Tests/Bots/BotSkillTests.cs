/*
 * Each test draws a one-row board as text, where a letter is a player and its place in the string
 * is the column, counted from 0. It equips a skill, attaches an AIView to A and runs the match for
 * some seconds. Many tests start with Play, which also returns the list of casts, and then check
 * whether, where or with what result A acted. The last test plays whole matches instead, to see
 * the skills at work together.
 */
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Tables.Skills;
using Xunit;

namespace Kiv.Simulation.Tests.Bots;

/// <summary>Tests where and when computer players use their skills. A is the computer player.</summary>
public class BotSkillTests
{
    /// <summary>
    /// In the last three rows the column is that of B, behind the wall. In the first, A at 0 aims
    /// at column 2, the free cell just past the +, and not at B in column 4.
    /// </summary>
    [Theory]
    [InlineData(1110011, "A+..B.........", 2)]
    [InlineData(1004011, "A#...B", 5)]
    [InlineData(1026011, "A#.B", 3)]
    [InlineData(1001011, "A#.B", 3)]
    public void Aims_where_the_skill_does_good(int skill, string board, int column)
    {
        var (match, casts) = Play(board, skill);
        match.Run(5);
        Assert.Equal(column, casts[0].TargetCoord.X);
    }

    /// <summary>
    /// Skill 1004011 is cast when B stands behind the wall, but here only the friend F does. Skill
    /// 2013011 purifies, and nothing ails A.
    /// </summary>
    [Theory]
    [InlineData(1006011, "A#.F.B")]
    [InlineData(1004011, "A#..F")]
    [InlineData(2013011, "A#.B")]
    [InlineData(990008, "A#.B")]
    public void Keeps_a_skill_that_would_do_no_good(int skill, string board)
    {
        var (match, casts) = Play(board, skill);
        match.Run(5);
        Assert.Empty(casts);
    }

    /// <summary>From a pocket, the player couldn't get out again before the next jump. In the fog, they don't see B.</summary>
    [Theory]
    [InlineData(1110011, "A+..B", false)]
    [InlineData(1004011, "A#...B", true)]
    public void Keeps_a_skill_that_leads_into_a_pocket_or_needs_an_unseen_rival(int skill, string board, bool isInFog)
    {
        // Both rows are close to rows of Aims_where_the_skill_does_good, where the skill is cast.
        // The first has a shorter board, which ends at B, and the second adds only the fog.
        var (match, casts) = Play(board, skill);
        if (isInFog)
            match.Core.AppendBuffs(match['A'], 0, EBuffGoodness.kBad, 20, 0, EBuffType.kFog);
        match.Run(5);
        Assert.Empty(casts);
    }

    /// <summary>It would also end what friends have done to the rival.</summary>
    [Theory]
    [InlineData(EBuffGoodness.kGood, true)]
    [InlineData(EBuffGoodness.kBad, false)]
    public void Keeps_a_heat_wave_while_a_rival_suffers(EBuffGoodness effect, bool isCast)
    {
        var (match, casts) = Play("A#B", 1028011);
        // Both rows use the same buff type, so only its goodness can decide whether A casts.
        match.Core.AppendBuffs(match['B'], 0, effect, 20, 0, EBuffType.kReverseController);
        match.Run(5);
        Assert.Equal(isCast, casts.Count > 0);
    }

    /// <summary>B leaves the copy on their cell and goes to the other side.</summary>
    [Fact]
    public void Falls_for_a_decoy()
    {
        var match = TestMatch.On("A....B........", "A B").Equip('B', 1021011).PressSkill('B').Run(0.3f);
        // B moves eight cells away from the copy in column 5 before A gets its AIView, so the bot
        // starts with the copy as the nearer target. A may not put bubbles and so can't trap
        // itself with one of its own.
        match.Core.SetPlayerPosition(match['B'], TestMatch.Cell(13, 0).Center);
        _ = new AIView(match.Core, match['A'], 1, 0, 10) { IsAllowedToPutBubble = false };
        Assert.True(match.Run(2)['A'].IsInBalloonState, match.ToString());
    }

    [Fact]
    public void Waits_for_the_water_of_a_remote_bubble_only_at_first_and_when_it_is_set_off()
    {
        var match = TestMatch.On("A#B...").Equip('B', 2005011).PressSkill('B').Run(1);
        // The inactive bot leaves A where it is. It is made before the warnings are read from the
        // board data that the computer players share.
        _ = new AIView(match.Core, match['A'], 1, 0, 10) { IsActive = false };
        var board = match.Core.AICommonDataProvider!;
        Assert.True(board.IsWarningCoord(TestMatch.Cell(3, 0)));
        match.Run(3);
        Assert.False(board.IsWarningCoord(TestMatch.Cell(3, 0)));
        match.Core.LightRemoteBubbles(match['B']);
        // One tick has to pass after the bubbles are set off before the warning is back.
        Assert.True(match.Run(TestMatch.Tick).Core.AICommonDataProvider!.IsWarningCoord(TestMatch.Cell(3, 0)));
    }

    /// <summary>The clam of A lies on the cell at the left.</summary>
    [Theory]
    [InlineData("A............", false)]
    [InlineData("A....", true)]
    public void Crosses_its_own_trap_only_to_leave_a_pocket(string board, bool crosses)
    {
        var match = TestMatch.On(board).Equip('A', 2007011).PressSkill('A').Run(0.3f);
        _ = new AIView(match.Core, match['A'], 1, 0, 10) { IsActive = false };
        match.Run(0.1f);
        var search = new CellSearch((AISystem)match.Core.AICommonDataProvider!);
        // Starts on the cell beside the clam and asks whether column 0, under the clam, can be
        // reached. On the short board only columns 1 to 4 lie on this side, which makes them a
        // pocket. The long board leaves room enough, so the search stays off the trap.
        search.Run(match['A'], TestMatch.Cell(1, 0), int.MaxValue, 0);
        Assert.Equal(crosses, search.IsFound(0));
    }

    [Fact]
    public void Warps_over_a_wall_to_pop_a_trapped_rival()
    {
        var (match, _) = Play("A#...B", 1023011);
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
        // Holding the capture time keeps B from dying merely because it runs out. A is walled off
        // and has no bubbles, so B's death shows that A warped across.
        match.Run(0.1f)['B'].HoldCaptureTimeLeft();
        Assert.IsType<Player.PlayerDeadState>(match.Run(10)['B'].State);
    }

    [Fact]
    public void Buries_the_bubble_that_has_shut_it_in_under_a_wall()
    {
        var (match, _) = Play("A...#B", 1002011);
        // A stands in column 0 with the edge of the board on one side and this bubble on the
        // other, so walking away is no help.
        match.AddBubble('B', new(1, 0), 2);
        Assert.False(match.Run(3)['A'].IsInBalloonState);
    }

    /// <summary>
    /// The last column names who is trapped: the rival B, the friend F or A itself. Where it is
    /// another player, a wall stands between them and A.
    /// </summary>
    [Theory]
    [InlineData(2006011, "A.#..B", 'B')]
    [InlineData(2006011, "A.#..F", 'F')]
    [InlineData(1015011, "A#F", 'F')]
    [InlineData(1007011, "A.#..F", 'F')]
    [InlineData(2016011, "A.B", 'A')]
    public void Acts_on_the_trapped_whom_nobody_can_reach(int skill, string board, char trapped)
    {
        var (match, casts) = Play(board, skill);
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match[trapped]);
        match.Run(4);
        Assert.NotEmpty(casts);
    }

    [Fact]
    public void Finds_time_for_its_skill_between_items()
    {
        var (match, casts) = Play("A......#B", 1101011);
        for (var i = 0; i < 16; i++)
        {
            // i % 2 * 6 gives columns 0, 6, 0, 6 and so on, the two ends of A's side of the wall.
            // For 16 × 0.25 = 4 seconds there is a new item to run for, and a bot that put items
            // first each time would never cast.
            match.Core.InjectItem(ItemObject.SpeedItemID, TestMatch.Cell(i % 2 * 6, 0));
            match.Run(0.25f);
        }
        Assert.NotEmpty(casts);
    }

    [Fact]
    public void Purifies_itself_while_it_is_held()
    {
        var (match, _) = Play("A#.B", 2013011);
        // Using skills is disabled as well as moving, so the bot must not take that ban as a
        // reason to keep this skill.
        match.Core.AppendBuffs(match['A'], 0, EBuffGoodness.kBad, 20, 0, EBuffType.kDisableMove, EBuffType.kDisableUseSkill);
        Assert.True(match.Run(4)['A'].CanMove);
    }

    [Fact]
    public void Forgets_a_cast_when_it_is_switched_off()
    {
        var (match, casts) = Play("A#.B", 1006011);
        var bot = (AIView)match.Core.AIViews[0];
        // A turns right, towards B, before it casts. Stopping at that moment catches the bot with
        // a cast decided on but not yet made.
        while (match['A'].Facing != EDirectionType.kRight)
            match.Run(TestMatch.Tick);
        bot.IsActive = false;
        // With B dead there is no reason for a new cast, so one that came after the bot is
        // switched on again could only be the remembered one.
        match.Core.ChangePlayerStateForcibly<Player.PlayerDeadState>(match['B']);
        match.Run(1);
        bot.IsActive = true;
        match.Run(1);
        Assert.Empty(casts);
    }

    /// <summary>B is nearer than C, but behind a rock.</summary>
    [Fact]
    public void Runs_as_a_bomb_at_a_rival_whom_it_can_reach()
    {
        var match = TestMatch.On("B#A.....C", "A BC").Equip('A', 1005011).PressSkill('A').Run(0.8f);
        var bot = new AIView(match.Core, match['A'], 1, 0, 10);
        match.Run(0.5f);
        // C in column 8 is six cells from A, and B in column 0 only two. A choice by distance
        // alone would go for B and run against the rock.
        Assert.Equal((true, TestMatch.Cell(8, 0)), (bot.IsForcedToMove, bot.TargetCoord));
    }

    [Fact]
    public void Steps_out_of_the_water_that_a_skill_announces()
    {
        // Where nobody comes back, nobody is careless.
        var match = TestMatch.On("B.A....", mode: GameMode.GM_21_CLASSIC_4V4).Equip('B', 1019011);
        _ = new AIView(match.Core, match['A'], 1, 0, 10) { IsAllowedToPutBubble = false };
        match.PressSkill('B').Run(3.8f);
        // B, who stays put, must be caught. This proves that the water really came, since
        // otherwise a dry A would say nothing about the bot.
        Assert.Equal((false, true), (match['A'].IsInBalloonState, match['B'].IsInBalloonState));
    }

    /// <summary>Eight computer players with eight different skills play each match. An error in any skill ends the match.</summary>
    [Fact]
    public void Every_offered_skill_gets_used_in_real_matches()
    {
        TestTables.Load();
        var unused = SkillDescriptionTable.Get()!.Rows.Where(row => row.AIAvailable).Select(row => row.ID).ToList();
        // Each match takes its first seven skills from those still unused and repeats them when
        // fewer are left: with three left the order is 0, 1, 2, 0, 1, 2, 0. The check on Count
        // also keeps the remainder below from dividing by zero.
        for (ulong seed = 1; seed <= 30 && unused.Count > 0; seed++)
        {
            // The last skill harms the other players, so that they have something to purify.
            int[] skills = [.. Enumerable.Range(0, 7).Select(i => unused[i % unused.Count]), 1010011];
            using var match = new LocalMatch(new()
            {
                Mode = GameMode.GM_STANDARD,
                MapID = 4,
                Seed = seed,
                Duration = 100,
                Players = [.. skills.Select((skill, i) => new MatchPlayer(4, i % 2) { AI = new(1, 0, 8), Skills = new(skill, 0, 0, 0) })],
                Log = (message, error) => throw new InvalidOperationException(message, error),
            });
            // Takes a skill off the list once its effect occurs, whoever cast it. Remove does
            // nothing for an id that is already gone, so repeated casts do no harm.
            match.Core.Events.RegisterEventCallback<EffectOfSkillEventData>(effect => unused.Remove(effect.SkillId));
            while (!match.IsOver)
                match.Update(TestMatch.Tick);
        }
        Assert.Empty(unused);
    }

    /// <summary>
    /// A and F form one team, and B, who isn't named in it, is a rival. A may not put bubbles, so
    /// whatever it achieves comes from moving or from the skill. The list is returned empty and
    /// fills while the match runs, so read it only after Run.
    /// </summary>
    private static (TestMatch Match, List<EffectOfSkillEventData> Casts) Play(string board, int skill)
    {
        var match = TestMatch.On(board, teams: "AF").Equip('A', skill);
        _ = new AIView(match.Core, match['A'], 1, 0, 10) { IsAllowedToPutBubble = false };
        return (match, match.Watch<EffectOfSkillEventData>());
    }
}
