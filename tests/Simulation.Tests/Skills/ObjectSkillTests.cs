/*
 * Plays scenes in which skills and items leave something on the board, throw something, change the
 * player for a time or replace the skill on the button. A test sets up a board, presses the button
 * or sends the event behind it, lets the match run and then looks at positions, states and the
 * objects that are left. Most expected cells are column numbers on a board with a single row. Cast
 * is the short way for skills that act as soon as they are pressed, while the others equip A
 * themselves to prepare something first.
 */
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Xunit;
using static Kiv.Common.EDirectionType;

namespace Kiv.Simulation.Tests.Skills;

/// <summary>Tests skills that put something on the board, throw something, or lead to other skills.</summary>
public class ObjectSkillTests
{
    [Fact]
    public void A_wall_stops_rivals_for_a_while()
    {
        var match = Cast("A......B", 1002011);
        // B holds left to the end of the test. The wall stops B in column 6 after a second, and
        // once it is gone B walks on to column 0 without another key press.
        match.Hold('B', kLeft).Run(1);
        Assert.Equal(6, match['B'].TargetCoord.X);
        match.Run(5);
        Assert.Empty(match.Core.GetTileObjects<SkillWallObject>());
        Assert.Equal(0, match['B'].TargetCoord.X);
    }

    /// <summary>
    /// Each row has a board, the bubble's column and whether the dart bursts it. The dart reaches a
    /// bubble three cells away, but not one behind a wall, in A's own cell or 19 cells away.
    /// </summary>
    [Theory]
    [InlineData("A...", 3, true)]
    [InlineData("A#..", 3, false)]
    [InlineData("A..B", 0, false)]
    [InlineData("A...................", 19, false)]
    public void A_dart_finds_only_bubbles_that_it_can_reach(string board, int bubble, bool isFound)
    {
        var match = TestMatch.On(board).Equip('A', 2001011);
        // The fuse of nine seconds is far longer than the run, so a missing bubble was burst by
        // the dart.
        match.AddBubble('A', new(bubble, 0), 0, fuse: 9);
        match['A'].SetFacingAngleForce(StFacingAngle.Right);
        Assert.Equal(isFound, match.PressSkill('A').Run(1).Core.GetAllBubbles().Count == 0);
        // The cooldown must have begun in all cases, even where the dart has hit nothing.
        Assert.True(match['A'].TryGetSkillAvailability(2001011, out var wait, out _) && wait > 0, "a throw at nothing counts, too");
    }

    [Fact]
    public void An_effect_that_fails_is_logged_and_the_match_goes_on()
    {
        const int Wall = 1002011, Robe = 2020011;
        var match = TestMatch.On("A.......B").Equip('B', Wall);
        var log = new List<string>();
        // Collects the messages so that they can be counted: exactly one is expected, from the
        // failed effect.
        match.Core.Environment.Log = (message, _) => log.Add(message);
        // Any buff given to A now throws, which makes the effect sent below fail in the middle of
        // its work.
        match['A'].CustomizeBuffParameters = static (_, _, _) => throw new InvalidOperationException();
        match.Core.Events.SendEvent(new EffectOfSkillEventData(match['A'].UID, Robe, 1, match['A'].TargetCoord, ScopeAreaData.EmptyAreaData));
        match['B'].SetFacingAngleForce(StFacingAngle.Left);
        // B's wall is a skill used after the failure. Its appearance shows that later events are
        // still handled.
        match.PressSkill('B').Run(0.5f);
        Assert.Single(log);
        Assert.NotEmpty(match.Core.GetTileObjects<SkillWallObject>());
    }

    [Fact]
    public void A_trap_catches_who_comes_next_not_who_laid_it()
    {
        // The trap is laid in A's own cell, where A stays during the whole test.
        var match = Cast("A..B.....C", 2015011);
        // C is popped and waits where A stands, but doesn't set off the trap there.
        Assert.True(match.Core.TryPop(match['C']));
        match.Core.PerformSetPlayerPosition(match['C'], match['A'].Position, StFacingAngle.Down, stopped: true, ignorePass: true);
        match.Run(0.1f);
        Assert.Single(match.Core.GetTileObjects<SkillTrapObject>());
        // B walks the three cells to A and must be held there. That uses up the trap, while A, who
        // stood on it all the time, can still move.
        match.Hold('B', kLeft).Run(1.2f);
        Assert.Equal(0, match['B'].TargetCoord.X);
        Assert.True(match['B'].HasDisableMove);
        Assert.Empty(match.Core.GetTileObjects<SkillTrapObject>());
        Assert.False(match['A'].HasDisableMove);
    }

    [Fact]
    public void A_player_who_leaves_the_match_above_a_trap_does_not_set_it_off()
    {
        const int Owl = 2;
        var match = Cast("A....B", 2015011);
        match['B'].SetVehicle(Vehicle.Create(Owl, itemId: 0, invokedSkillId: 0));
        match.Run(2);
        // Without this check the test could pass with B still on the ground, where the next steps
        // would mean something else.
        Assert.True(match['B'].InTheAir);
        match.Core.PerformSetPlayerPosition(match['B'], match['A'].Position, StFacingAngle.Down, stopped: true, ignorePass: true);
        match.Run(0.1f);
        // Flying over the trap doesn't set it off. The same check after the removal shows that
        // leaving doesn't either.
        Assert.Single(match.Core.GetTileObjects<SkillTrapObject>());
        match.Core.RemovePlayer(match['B']);
        match.Run(0.1f);
        Assert.Single(match.Core.GetTileObjects<SkillTrapObject>());
    }

    [Fact]
    public void A_bubble_on_a_tack_bursts_at_once()
    {
        var match = Cast("A..B", 2015011);
        // The bubble is placed in A's own cell, on the tack that A has just laid. It bursts within
        // 0.2 seconds, which uses up the tack and traps A as well.
        match.PressBubble('A').Run(0.2f);
        Assert.True(match['A'].IsInBalloonState);
        Assert.Empty(match.Core.GetTileObjects<SkillTrapObject>());
    }

    [Fact]
    public void The_owner_of_a_whirlpool_has_the_old_skill_back_when_it_closes()
    {
        // The button stays down, because the skill waits for a cell, which is chosen in the next
        // step.
        var match = TestMatch.On("A...B").Equip('A', 1023011).PressSkill('A', isReleased: false).Run(0.3f);
        match['A'].CastSkillIfWaitForSelectedCell(1023011, new(2, 0));
        // While the whirlpool is open, the button holds another skill, 1023013. It has to change
        // back when the whirlpool closes.
        Assert.Equal(1023013, match.Run(0.1f)['A'].SuperSkillId);
        match.Run(12.1f);
        Assert.Empty(match.Core.GetTileObjects<SkillTrapObject>());
        Assert.Equal(1023011, match['A'].SuperSkillId);
        // No one may still be listening for removed objects, or each whirlpool would leave a
        // callback behind.
        Assert.False(match.Core.Events.HasCallback<RemoveInstalledTileObjectEventData>());
    }

    [Fact]
    public void A_line_pulls_the_first_rival_it_meets()
    {
        var match = TestMatch.On("A...B.C").Equip('A', 2010011);
        // The bubble under B shows that the line takes hold of the player only: B ends up in
        // column 0, while the bubble stays in column 4 and C in column 6.
        match.AddBubble('B', match['B'].TargetCoord, 0, fuse: 9);
        match['A'].SetFacingAngleForce(StFacingAngle.Right);
        match.PressSkill('A').Run(1);
        Assert.Equal((0, 6), (match['B'].TargetCoord.X, match['C'].TargetCoord.X));
        Assert.Equal(4, Assert.Single(match.Core.GetAllBubbles()).Coordinate.X);
        Assert.Empty(match.Core.ProjectileList);
    }

    [Fact]
    public void A_line_thrown_from_above_a_wall_pulls_the_rival_only_up_to_the_wall()
    {
        const int Owl = 2;
        var match = TestMatch.On("#A...B").Equip('A', 2010011);
        // A needs to fly to get above the wall in column 0, since nobody can stand there on foot.
        match['A'].SetVehicle(Vehicle.Create(Owl, itemId: 0, invokedSkillId: 0));
        match.Run(2);
        match.Core.PerformSetPlayerPosition(match['A'], TestMatch.Cell(0, 0).Center, StFacingAngle.Right, stopped: true, ignorePass: true);
        match.PressSkill('A').Run(1);
        // A is in column 0, but B has to stop in column 1, the last one in front of the wall.
        Assert.Equal(1, match['B'].TargetCoord.X);
    }

    [Fact]
    public void A_skill_s_bubble_reaches_as_far_as_its_owner_s_own()
    {
        var match = TestMatch.On("A...B");
        // B is four cells away, so the bubble reaches B only if it takes over A's power of 4.
        match['A'].Power = 4;
        match.Equip('A', 2005011).PressSkill('A').Run(0.1f);
        // The skill's bubble is not taken from A's stock, which still has its one bubble. The
        // second press then bursts the bubble that the first has placed.
        Assert.Equal(1, match['A'].BubbleLeft);
        Assert.True(match.PressSkill('A').Run(0.2f)['B'].IsInBalloonState);
    }

    [Fact]
    public void Bubbles_can_be_placed_on_a_goal()
    {
        const int RemoteBubble = 2005011;
        var match = TestMatch.On("A...").Equip('A', RemoteBubble);
        var home = match['A'].TargetCoord;
        // An object with the flag base specialty lies under A, where the bubble is to go.
        var basket = new StTileObject(false, true, true, true, 0, EMapObjectSpecialty.kFlagBase, "").Create(match.Core, 0, "");
        match.Core.AddObjectIntoTile(match.Core.TileAt(home)!, basket);
        // Asks the rule itself first and then places a bubble by the skill, so that both have to
        // agree.
        Assert.Equal(PlayerResultType.kSuccess, match.Core.CanPlaceBubbleAt(home));
        Assert.Single(match.PressSkill('A').Run(0.1f).Core.GetAllBubbles());
    }

    [Fact]
    public void A_group_without_buffs_leads_on() => Assert.True(Cast("AB", 990010).Run(0.2f)['B'].IsInBalloonState);

    [Fact]
    public void A_bomb_bursts_on_a_rival()
    {
        var match = Cast("A.B..", 1005011);
        // A is still the bomb 0.7 seconds after the press. So it is the meeting with B that ends
        // the form below, not the time.
        match.Run(0.6f);
        Assert.True(match['A'].IsTransformBomb);
        match.Hold('A', kRight).Run(0.9f);
        Assert.False(match['A'].IsTransformBomb);
        // The burst trapped B, and A popped B when the bomb was over.
        Assert.IsType<Player.PlayerDeadState>(match['B'].State);
        Assert.False(match['A'].IsInBalloonState);
    }

    [Fact]
    public void A_rain_cloud_rains_once_and_gives_the_old_skill_back()
    {
        var match = Cast("AB...", 1029011).Run(0.5f);
        // The button now holds the skill that ends the cloud, so the next press makes it rain on B
        // in the next cell. After that the first skill is back and the cloud is gone.
        Assert.Equal(1029015, match['A'].SuperSkillId);
        match.PressSkill('A').Run(0.3f);
        Assert.True(match['B'].IsInBalloonState);
        Assert.Equal((1029011, false), (match['A'].SuperSkillId, match['A'].HasRainCloudBuff));
    }

    /// <summary>
    /// C is three cells from A. So 0.7 seconds trap only B, while 1.2 seconds trap C as well.
    /// </summary>
    [Theory]
    // After half a second of charging the skill reaches one cell, and after a whole second three. Less
    // than half a second counts like the first level.
    [InlineData(0.2f, "Ab.C")]
    [InlineData(0.7f, "Ab.C")]
    [InlineData(1.2f, "Ab.c")]
    public void The_longer_a_skill_is_charged_the_farther_it_reaches(float seconds, string expected)
    {
        var match = TestMatch.On("AB.C").Equip('A', 990003);
        match['A'].SetFacingAngleForce(StFacingAngle.Right);
        match.PressSkill('A', isReleased: false).Run(seconds);
        // The player is still charging, and can't move during this time.
        Assert.True(match['A'].IsCharging(990003));
        // The button is let go by an event of its own, after the charge has been checked. Until
        // then the skill has trapped nobody.
        match.Core.Events.SendEvent(new UserSkillButtonUpEventData(match['A'].UID, EInputType.kSuperSkillButton, 990003, match['A'].TargetCoord));
        Assert.Equal(expected, match.Run(0.2f).ToString().Trim());
    }

    /// <summary>
    /// The second press comes while the first charge is still running, and must not start another.
    /// After the release the skill counts as used once.
    /// </summary>
    [Fact]
    public void A_second_press_does_not_charge_a_skill_twice()
    {
        var match = TestMatch.On("AB.C").Equip('A', 990003);
        match.PressSkill('A', isReleased: false).Run(0.2f).PressSkill('A', isReleased: false).Run(0.2f);
        match.Core.Events.SendEvent(new UserSkillButtonUpEventData(match['A'].UID, EInputType.kSuperSkillButton, 990003, match['A'].TargetCoord));
        Assert.Equal(1, match.Run(0.2f)['A'].PlayerSkillStatusInfos[990003].UseCount);
    }

    [Fact]
    public void Water_ends_what_a_player_charges()
    {
        var match = TestMatch.On("AB.C").Equip('A', 990003);
        match.PressSkill('A', isReleased: false).Run(0.2f);
        // B's bubble bursts in A's cell while A is charging. A must be trapped and the charge
        // gone, without the button being let go.
        match.AddBubble('B', match['A'].TargetCoord, power: 0, fuse: 0);
        match.Run(0.2f);
        Assert.Equal((true, false), (match['A'].IsInBalloonState, match['A'].IsCharging(990003)));
    }

    /// <summary>
    /// Each row has the item and the levels of speed, power and bubbles while it works. A normal
    /// level is 1, so 3017 raises none of them and gives the ghost cape instead.
    /// </summary>
    [Theory]
    // These items give the player more speed, power or bubbles for a while.
    [InlineData(3016, 2, 7, 6)]
    [InlineData(3025, 2, 1, 1)]
    [InlineData(3026, 1, 7, 1)]
    [InlineData(3017, 1, 1, 1)]
    public void Items_give_powers_for_a_time(int item, int speed, int power, int bubbles)
    {
        var match = TestMatch.On("A..");
        match.Core.InjectItem(item, match['A'].TargetCoord);
        match.Run(0.2f);
        Assert.Equal((speed, power, bubbles), (match['A'].SpeedLevel, match['A'].Power, match['A'].BubbleLevel));
        Assert.Equal(item == 3017, match['A'].HasGhostCapeBuff);
        // After 9.2 seconds in all, each level has to be back at 1, so nothing of an item may stay
        // behind.
        match.Run(9);
        Assert.Equal((1, 1, 1), (match['A'].SpeedLevel, match['A'].Power, match['A'].BubbleLevel));
    }

    /// <summary>
    /// A faces right before the press, because some skills go where the player looks. The 0.1
    /// seconds after the press count towards the times in the tests.
    /// </summary>
    private static TestMatch Cast(string board, int skillId)
    {
        var match = TestMatch.On(board).Equip('A', skillId);
        match['A'].SetFacingAngleForce(StFacingAngle.Right);
        return match.PressSkill('A').Run(0.1f);
    }
}
