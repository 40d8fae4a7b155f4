/*
 * Plays short scripted matches to check when a passive skill is cast. A test builds a board, gives
 * a player the skill AnyPassive, sends an event that ties this skill to a condition and a
 * parameter, plays on and counts the skill's state changes. The table Chances feeds the first
 * test, and small helpers stage what its scripts share, such as a trap, a touch or a ride. A watch
 * has to be opened before the action it should count.
 */
using Kiv.Common;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Tables.Skills;
using Xunit;
using static Kiv.Tables.Skills.EPassiveSkillConditionType;

namespace Kiv.Simulation.Tests.Skills;

/// <summary>Tests passive skills and what triggers them.</summary>
public class PassiveSkillTests
{
    private const int AnyPassive = 990006;

    /// <summary>By condition: what A, A's friend B and their rival C do, and how often this triggers A's skill.</summary>
    private static readonly Dictionary<EPassiveSkillConditionType, (Action<TestMatch> Script, int Param, int Casts)> Chances = new()
    {
        [kSelfBubbled] = (m => Trap(m, 'A', by: 'C'), 0, 1),
        [kEnemyBubbled] = (m => Trap(m, 'C', by: 'A'), 0, 1),
        [kTakeItem] = (m => Repeat(4, () => { m.Core.InjectItem(3010, m['A'].TargetCoord); m.Run(0.1f); }), 2, 2),
        [kBlockDestroyCount] = (m => { m.AddBubble('A', new(3, 1), power: 1, fuse: 0); m.Run(0.1f); }, 1, 1),
        [kPutBubbleCount] = (m => { m['A'].BubbleLevel = 6; Repeat(5, () => { m.PressBubble('A').Run(0.1f); Step(m, 'A'); }); }, 2, 2),
        [kUseNormalSkillCount] = (m => m.Equip('A', 990002).PressSkill('A').Run(0.1f), 1, 1),
        [kUseSuperSkillCount] = (m => m.Equip('A', 990004).PressSkill('A').Run(0.1f), 1, 1),
        [kKickBubbleCount] = (m => m.Core.PerformKickBubble(m['A'], m.AddBubble('A', new(1, 0), 0), EDirectionType.kRight), 1, 1),
        [kThrowBubbleCount] = (m =>
            { m['A'].CanThrow = true; m['A'].SetFacingAngleForce(StFacingAngle.Right); m.AddBubble('A', m['A'].TargetCoord, 0); m.PressBubble('A').Run(1); },
            1, 1),
        [kTakeVehicle] = (Ride, 0, 1),
        [kRemoveVehicle] = (m => { Ride(m); m['A'].RideOff(); }, 0, 1),
        [kRevive] = (m => m.Core.RespawnPlayer(m['A']), 1, 1),
        [kSaveAlly] = (m => Touch(m, 'A', 'B'), 0, 1),
        [kSaveAllyByBody] = (m => Touch(m, 'A', 'B'), 0, 1),
        [kKillEnemy] = (m => Touch(m, 'A', 'C'), 0, 1),
        [kDead] = (m => Touch(m, 'C', 'A'), 1, 1),
        [kKilledAlly] = (m => { Touch(m, 'A', 'B'); m.Run(3); Touch(m, 'C', 'B'); }, 0, 2),
        [kEscapeInBalloon] = (m => { Trap(m, 'A', by: 'C'); m.Run(7); }, 0, 1),
        [kHitWaterAndNotBubbled] = (m => { Ride(m); Trap(m, 'A', by: 'C'); }, 1, 1),
    };

    public static TheoryData<EPassiveSkillConditionType> Types => [.. Chances.Keys];

    [Theory]
    [MemberData(nameof(Types))]
    public void A_skill_is_cast_when_its_chance_comes(EPassiveSkillConditionType type)
    {
        // For the counting conditions, the parameter is how often something must happen per cast:
        // four items with a parameter of 2 give two casts, and of five bubbles the last one is
        // left over.
        var (script, param, casts) = Chances[type];
        // The last line is row 0, so A stands at (0, 1), B at (4, 1) and C at (4, 0). The bubble
        // that kBlockDestroyCount puts at (3, 1) lies right below the box at (3, 2).
        var match = TestMatch.On("""
            ...++..
            A...B..
            ....C..
            """, teams: "AB");
        match.Core.SetupPlayerSkills(match['A'], new(0, 0, 0, AnyPassive));
        match.Core.Events.SendEvent(new AdditionalPassiveSkillCheckerEventData(match['A'], AnyPassive, type, param));
        var cast = match.Watch<SkillStateChangeEventData>();
        match.Run(0.1f);
        script(match);
        // Some scripts, such as the kick and the respawn, end without letting time pass, so this
        // gives the skill a moment to be cast.
        match.Run(0.1f);
        Assert.Equal(casts, cast.Count(change => change.SkillId == AnyPassive));
    }

    [Theory]
    [InlineData(1010011, 'A', 1)]
    [InlineData(1012011, 'A', 1)]
    [InlineData(1014011, 'A', 1)]
    [InlineData(1014011, 'B', 0)]
    [InlineData(1029011, 'A', 1)]
    public void The_steps_of_a_skill_count_as_one_use(int skill, char counter, int uses)
    {
        var match = TestMatch.On("A....B...");
        match.Core.SetupPlayerSkills(match[counter], new(0, 0, 0, AnyPassive));
        match.Equip('A', skill);
        match.Core.Events.SendEvent(new AdditionalPassiveSkillCheckerEventData(match[counter], AnyPassive, kUseSuperSkillCount, 1));
        var cast = match.Watch<SkillStateChangeEventData>();
        // Four seconds leave room for the later steps, so counting each step as a use would give
        // more than one cast.
        match.Run(0.1f).PressSkill('A').Run(4);
        Assert.Equal(uses, cast.Count(change => change.SkillId == AnyPassive));
    }

    [Fact]
    public void A_blocked_player_tries_on_and_on()
    {
        var match = TestMatch.On("A#");
        match.Core.SetupPlayerSkills(match['A'], new(0, 0, 0, AnyPassive));
        match.Core.Events.SendEvent(new AdditionalPassiveSkillCheckerEventData(match['A'], AnyPassive, kBlockToMove, 500));
        var cast = match.Watch<SkillStateChangeEventData>();
        // With a parameter of 500, pushing against the block for 0.4 seconds gives no cast yet.
        // The key stays held, and 1.4 seconds in all give at least two.
        match.Hold('A', EDirectionType.kRight).Run(0.4f);
        Assert.Empty(cast);
        match.Run(1);
        Assert.True(cast.Count > 1);
    }

    [Fact]
    public void A_transformation_without_a_passive_skill_keeps_the_players_own()
    {
        const int BubbleBomb = 1005011;
        var match = TestMatch.On("A....B");
        match.Core.SetupPlayerSkills(match['A'], new(BubbleBomb, 0, 0, AnyPassive) { CooltimeSpecified = true });
        match.Core.Events.SendEvent(new AdditionalPassiveSkillCheckerEventData(match['A'], AnyPassive, kPutBubbleCount, 1));
        match.Run(0.1f).PressSkill('A').Run(10);
        var cast = match.Watch<SkillStateChangeEventData>();
        match.PressBubble('A').Run(0.1f);
        Assert.Contains(cast, change => change.SkillId == AnyPassive);
    }

    private static void Repeat(int times, Action action)
    {
        for (; times > 0; times--)
            action();
    }

    /// <summary>
    /// Shifts the player by one unit without walking, so that the five bubbles of kPutBubbleCount
    /// each get a cell of their own.
    /// </summary>
    private static void Step(TestMatch match, char player) => match.Core.PerformSetPlayerPosition(
        match[player], match[player].Position + System.Numerics.Vector2.UnitX, StFacingAngle.Right, stopped: true, ignorePass: true);

    /// <summary>
    /// Callers go on only when A is riding: RideOff needs a ride to leave, and
    /// kHitWaterAndNotBubbled needs water that hits a rider.
    /// </summary>
    private static void Ride(TestMatch match)
    {
        match['A'].SetVehicle(Board.Vehicle.Create(1, 0, 0));
        match.Run(1);
    }

    /// <summary>
    /// With no power and no fuse, the bubble bursts at once and wets only the cell of its victim,
    /// so neighbours stay out of it.
    /// </summary>
    private static void Trap(TestMatch match, char player, char by)
    {
        match.AddBubble(by, match[player].TargetCoord, power: 0, fuse: 0);
        match.Run(0.1f);
    }

    /// <summary>
    /// The contact comes 0.7 seconds after the bubble is placed, 0.1 of them spent in Trap. The
    /// teams decide what it does: a friend is saved, a rival is popped.
    /// </summary>
    private static void Touch(TestMatch match, char toucher, char touched)
    {
        Trap(match, touched, by: toucher);
        match.Run(0.6f);
        match.Core.PerformSetPlayerPosition(match[toucher], match[touched].Position, StFacingAngle.Up, stopped: true, ignorePass: true);
        match.Run(0.1f);
    }
}
