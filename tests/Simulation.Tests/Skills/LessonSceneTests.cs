/*
 * Plays scenes with the game's loaded constants and checks that skills reach far enough and last
 * long enough. Most tests get their match from Equip, which makes A and F friends and everybody
 * else a rival, turns A to the right and lets the match run for a moment. Some then make a form
 * last without end or hold a trap, so that long waits don't end what is being tested. The board is
 * passed as the message of many assertions, to show how a failed scene ended.
 */
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Xunit;
using static Kiv.Common.EDirectionType;

namespace Kiv.Simulation.Tests.Skills;

/// <summary>
/// Tests distances and times that the trainings depend on. A training would wait for ever if its
/// skill didn't reach far enough. A faces right.
/// </summary>
public class LessonSceneTests
{
    [Fact]
    public void A_charge_runs_over_a_rival_and_frees_a_friend_twelve_cells_away()
    {
        // A starts in column 1 and F in column 13, with B in the way in column 6.
        var match = Equip(".A....B......F.", 1012011);
        Trap(match, 'F');
        match.PressSkill('A').Run(3);
        Assert.False(match['F'].IsInBalloonState, match.ToString());
    }

    [Fact]
    public void A_charge_goes_through_a_bubble_and_is_stopped_by_hand_among_three_rivals()
    {
        // B is in column 10 of A's row, C and D in column 12 of the rows beside it. The charge has
        // to get past the bubble in column 7 and past B before it is stopped.
        var match = Equip("............C..\nA.........B....\n............D..", 1012011);
        match.AddBubble('B', new(7, 1), 1, fuse: 99);
        match.PressSkill('A');
        // The second press ends the charge, once A is in column 11 or after three seconds. There
        // all three rivals are within one cell of A.
        Until(match, () => match['A'].TargetCoord.X >= 11, 3).PressSkill('A').Run(0.5f);
        Assert.True("BCD".All(rival => match[rival].HasStun), match.ToString());
    }

    [Fact]
    public void A_bomb_flies_over_bubbles_and_pops_whom_it_meets()
    {
        // The form is made to last, because A waits nine seconds before moving.
        var match = Lasting(Equip("A.....B", 1005011), 1005012);
        match.AddBubble('B', new(2, 0), 1, fuse: 99);
        match.AddBubble('B', new(3, 0), 1, fuse: 99);
        match.PressSkill('A').Run(9).Hold('A', kRight).Run(5);
        // B has to be dead and not just trapped: the bomb must trap B, and A must then pop B.
        Assert.True(match['B'].State is Player.PlayerDeadState, match.ToString());
    }

    [Fact]
    public void A_bomb_soaks_rivals_two_cells_away_on_both_sides()
    {
        var match = Lasting(Equip("B.A.C", 1005011), 1005012);
        // The first press turns A into the bomb, and the second sets it off by hand.
        match.PressSkill('A').Run(2).PressSkill('A').Run(1);
        Assert.True("BC".All(rival => match[rival].IsInBalloonState), match.ToString());
    }

    /// <summary>
    /// The end of a form has an ID of its own that can't be worked out from the others: it is one
    /// above the form in the first row, but three above it in the second.
    /// </summary>
    [Theory]
    [InlineData(1005011, 1005012, 1005013)]
    [InlineData(1029011, 1029012, 1029015)]
    public void A_form_that_lasts_ends_with_the_button_and_can_be_taken_again(int skill, int form, int end)
    {
        var match = Lasting(Equip("A....B", skill), form);
        // Must be watching before the first press, since the expected list begins with that cast.
        var casts = match.Watch<SkillStateChangeEventData>();
        match.PressSkill('A').Run(9).PressSkill('A').Run(2);
        // Ends the cooldown by hand, so that the third press can start the skill again without a
        // long wait.
        match['A'].ApplySkillCooltimeExpires(skill, 0);
        match.PressSkill('A').Run(1);
        Assert.Equal([skill, form, end, skill, form], casts.Select(cast => cast.SkillId));
        Assert.False(match['A'].IsInBalloonState);
    }

    [Fact]
    public void A_bombing_that_is_let_go_at_once_still_falls()
    {
        var match = Equip("A...........B", 1004011);
        match['A'].TryCastSkill(1004011);
        // The cell is chosen right after the cast, without a tick between them, as if the button
        // were let go at once.
        match['A'].CastSkillIfWaitForSelectedCell(1004011, match['B'].TargetCoord);
        Assert.True(match.Run(1)['B'].IsInBalloonState);
    }

    [Fact]
    public void Water_flies_burst_though_their_caster_is_trapped_meanwhile()
    {
        var match = Equip("A..B", 1019011).PressSkill('A').Run(0.3f);
        // Traps the caster 0.3 seconds after the press, while the water is still on its way to B.
        Trap(match, 'A');
        Assert.True(match.Run(3.5f)['B'].IsInBalloonState);
    }

    /// <summary>Water that comes a second after the cast stays for a while, so the shield must last longer.</summary>
    [Theory]
    [InlineData(2003011, 1.1f)]
    [InlineData(1008011, 1.1f)]
    [InlineData(2018011, 2.1f)]
    public void A_shield_outlasts_the_water_that_it_was_raised_for(int skill, float seconds)
    {
        var match = Equip("A..B", skill);
        // The bubble lies beside A and bursts after the given time. For 1.1 seconds the match runs
        // for 2.6, so A is checked 1.5 seconds after the burst.
        match.AddBubble('B', new(1, 0), 1, fuse: seconds);
        Assert.False(match.PressSkill('A').Run(seconds + 1.5f)['A'].IsInBalloonState);
    }

    /// <summary>
    /// In the first round B still has the toad from its own skill, and the decoy costs B only that.
    /// In the second round nothing protects B any more, so the decoy traps B.
    /// </summary>
    [Fact]
    public void A_decoy_can_be_left_by_hand_twice_and_takes_a_toad_first()
    {
        var match = Lasting(Equip(".A...B", 1021011), 1021011).Equip('B', 1016011).PressSkill('B').Run(2);
        for (var round = 0; round < 2; round++)
        {
            match['A'].ApplySkillCooltimeExpires(1021011, 0);
            match.PressSkill('A').Run(0.1f);
            // The follow-up skill leaves the decoy behind by hand, before it would happen by
            // itself.
            Assert.Equal(PlayerResultType.kSuccess, match['A'].TryCastSkill(1021012));
            match.Run(0.1f).Hold('A', kRight).Run(1).Release('A');
            // Single also proves in the second round that the first decoy was used up.
            var decoy = Assert.Single(match.Core.GetTileObjects<SkillTrapObject>());
            match.Core.PerformSetPlayerPosition(match['B'], decoy.Coordinate.Center, StFacingAngle.Down, stopped: true, ignorePass: true);
            Assert.Equal(round == 1, match.Run(2)['B'].IsInBalloonState);
        }
    }

    [Fact]
    public void A_hammer_tells_what_it_has_knocked_out_of_each()
    {
        var match = Equip("B...\n....\n.A..\n..C.", 2011011);
        // Gives each rival something different to lose: B an extra level of power, C an extra
        // bubble.
        match['B'].Power++;
        match['C'].BubbleLevel++;
        var hits = match.Watch<BuffsAppliedEventData>();
        match.PressSkill('A').Run(0.5f);
        // Superset wants the listed IDs among the actual ones and allows others. 60100 is expected
        // for both, 60300 only for B and 60400 only for C.
        Assert.Superset(new HashSet<int> { 60100, 60300 }, hits.Single(hit => hit.TargetPlayer == match['B']).BuffIds.ToHashSet());
        Assert.Superset(new HashSet<int> { 60100, 60400 }, hits.Single(hit => hit.TargetPlayer == match['C']).BuffIds.ToHashSet());
    }

    [Fact]
    public void A_magnet_pulls_a_bubble()
    {
        var match = Equip("A.....", 2010011);
        var bubble = match.AddBubble('A', new(5, 0), 1, fuse: 99);
        match.PressSkill('A').Run(1.2f);
        Assert.Equal(0, bubble.Coordinate.X);
    }

    [Fact]
    public void A_bubble_that_is_pulled_to_another_one_bounces_on()
    {
        var match = Equip("...A.....", 2010011);
        // One bubble lies in A's own cell, column 3, where the pulled one would stop. As that cell
        // is taken, the pulled one goes on to column 2.
        var (here, pulled) = (match.AddBubble('A', new(3, 0), 1, fuse: 99), match.AddBubble('A', new(8, 0), 1, fuse: 99));
        match.PressSkill('A').Run(1.5f);
        Assert.Equal((3, 2), (here.Coordinate.X, pulled.Coordinate.X));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_urchin_bursts_a_bubble_that_is_kicked_or_thrown_onto_it_much_later(bool isThrown)
    {
        // A leaves the urchin in column 5, below B, walks to the left end and waits 40 seconds, so
        // the urchin must not run out by then.
        var match = Equip(".....B...\n.....A...", 2015011).PressSkill('A').Run(0.1f).Hold('A', kLeft).Run(3).Release('A').Run(40);
        (match['A'].CanKick, match['A'].CanThrow) = (true, true);
        match['A'].SetFacingAngleForce(StFacingAngle.Right);
        // For a throw the bubble lies under A in column 0. For a kick it lies in column 1, and A
        // walks into it. With its fuse of 99 seconds it can't burst by itself in time.
        match.AddBubble('A', new(isThrown ? 0 : 1, 0), 1, fuse: 99);
        (isThrown ? match.PressBubble('A') : match.Hold('A', kRight).Run(0.6f).Release('A')).Run(1.5f);
        Assert.True(match['B'].IsInBalloonState, match.ToString());
        Assert.Empty(match.Core.GetTileObjects<SkillTrapObject>());
    }

    [Fact]
    public void A_banana_slides_a_rival_into_a_trap_however_long_that_has_waited()
    {
        var match = Equip("B.....A......", 2014011);
        var area = new ScopeAreaData(match.Core);
        area.Add(new(12, 0));
        // The trap in column 12 is laid by sending the effect itself, since A's only skill is the
        // banana.
        match.Core.Events.SendEvent(new EffectOfSkillEventData(1, 2007011, 1, new(12, 0), area));
        match.Run(50).PressSkill('A').Run(0.1f).Hold('B', kRight).Run(2.2f).Release('B').Run(2);
        Assert.True(match['B'].IsInBalloonState, match.ToString());
    }

    [Fact]
    public void A_slide_goes_eleven_cells()
    {
        // B walks for just 0.4 seconds, enough to step from column 12 onto the banana in column
        // 11. The eleven cells to column 0 are left to the slide.
        var match = Equip("...........AB", 2014011).PressSkill('A').Run(0.1f).Hold('B', kLeft).Run(0.4f).Release('B').Run(3);
        Assert.Equal(0, match['B'].TargetCoord.X);
    }

    [Fact]
    public void Flippers_stay_on_as_long_as_the_trap_lasts()
    {
        var match = Equip("A.B", 2017011);
        Trap(match, 'A');
        // The skill is used while A is already trapped, and Trap has stopped the time that would
        // otherwise run out during these 30 seconds.
        Assert.True(match.PressSkill('A').Run(30)['A'].HasScubaBuff);
        match.Core.ChangePlayerStateForcibly<Player.PlayerOutBalloonState>(match['A']);
        Assert.False(match.Run(0.1f)['A'].HasScubaBuff);
    }

    [Fact]
    public void An_octopus_lines_up_five_bubbles_before_the_first_bursts()
    {
        var match = Equip("A............", 1018011).PressSkill('A').Run(2);
        // Sets the stock that A needs to have all five bubbles on the board at once.
        match['A'].BubbleLevel = 5;
        for (var i = 0; i < 5; i++)
            match.PressBubble('A').Run(0.25f);
        // The first bubble is 2.35 seconds old by now, 5 * 0.25 + 1.1, and must still be there
        // while all five lie in the columns 8 to 12.
        Assert.Equal("A.......ooooo", match.Run(1.1f).ToString().Trim());
    }

    /// <summary>
    /// The tables have to be loaded before InGameConfigTable.Get is called for the constants.
    /// </summary>
    private static TestMatch Equip(string board, int skill)
    {
        TestTables.Load();
        var match = TestMatch.On(board, teams: "AF", constants: InGameConfigTable.Get()).Equip('A', skill).Run(0.6f);
        match['A'].SetFacingAngleForce(StFacingAngle.Right);
        return match;
    }

    /// <summary>
    /// Gives the buffs of one skill the duration -1, so that they don't end by themselves, and
    /// leaves other skills as they are. It sets A's only hook, so a second call would replace the
    /// first.
    /// </summary>
    private static TestMatch Lasting(TestMatch match, int skill)
    {
        match['A'].CustomizeBuffParameters = (_, id, buffs) => id == skill ? buffs with { DurationInMs = -1 } : buffs;
        return match;
    }

    /// <summary>
    /// Changes the state directly, without water, and then holds the capture time, so that the
    /// player stays trapped through scenes of any length.
    /// </summary>
    private static void Trap(TestMatch match, char player)
    {
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match[player]);
        match.Run(0.1f)[player].HoldCaptureTimeLeft();
    }

    /// <summary>
    /// Checks the condition before each tick, so nothing runs if it is already met. Running out of
    /// time is no failure here: the caller's own assertions have to notice it.
    /// </summary>
    private static TestMatch Until(TestMatch match, Func<bool> isDone, float atMost)
    {
        for (var end = match.Core.CurrentTime + atMost; !isDone() && match.Core.CurrentTime < end;)
            match.Run(TestMatch.Tick);
        return match;
    }
}
