/*
 * Checks in which situations a skill's condition lets a player use it. One test runs each
 * condition through eight situations and compares the list of those that allow it; CanUse builds a
 * new match for each, so none affects the next. The other test checks which obstacles can be
 * jumped over and where the jump ends.
 */
using Kiv.Common;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using Xunit;

namespace Kiv.Simulation.Tests.Skills;

public class SkillConditionTests
{
    /// <summary>
    /// For each condition: the situations in which A can use a skill that has this condition. A's friend B stands next to A.
    /// </summary>
    [Theory]
    [InlineData(ESkillConditionType.kNoneCondition, "free, friend trapped, friend popped, before a box, on a bubble, owns a trap")]
    [InlineData(ESkillConditionType.kSelfInBubble, "trapped")]
    [InlineData(ESkillConditionType.kSelfDead, "popped")]
    [InlineData(ESkillConditionType.kMyTeamInBubble, "trapped, friend trapped")]
    [InlineData(ESkillConditionType.kMyTeamDead, "popped, friend popped")]
    [InlineData(ESkillConditionType.kNoCheck, "free, friend trapped, friend popped, before a box, on a bubble, owns a trap")]
    [InlineData(ESkillConditionType.kCheckCanJump, "before a box")]
    [InlineData(ESkillConditionType.kCheckInstallable, "free, friend trapped, friend popped, before a box, owns a trap")]
    [InlineData(ESkillConditionType.kCheckInstalledSpecificObject, "owns a trap")]
    [InlineData(ESkillConditionType.kStartWhenMatch, "free, trapped, popped, friend trapped, friend popped, before a box, on a bubble, owns a trap")]
    public void A_condition_tells_when_a_skill_may_be_used(ESkillConditionType condition, string situations)
    {
        // The expected texts must list the situations in this order, because the matches are
        // joined in it. A situation missing from a text is thereby expected to forbid the skill.
        string[] all = ["free", "trapped", "popped", "friend trapped", "friend popped", "before a box", "on a bubble", "owns a trap"];
        Assert.Equal(situations, string.Join(", ", all.Where(situation => CanUse(condition, situation))));
    }

    [Theory]
    // The player jumps over up to two blocks, and lands on the first free cell behind them.
    [InlineData("A+..", 2)]
    [InlineData("A++.", 3)]
    [InlineData("A+++.", null)]
    [InlineData("A.+.", null)]
    [InlineData("A#.", 2)]
    public void A_jump_needs_something_to_jump_over_and_room_behind(string board, int? landing)
    {
        var match = TestMatch.On(board).Equip('A', 991006);
        match['A'].SetFacingAngleForce(StFacingAngle.Right);
        var result = match['A'].CanUseSkill(991006, isFromPassiveSystem: false, out var target);
        // Both halves must fit: "A++." expects success and column 3, while "A+++." expects a
        // refusal that gives no target either.
        Assert.Equal((landing != null, landing), (result == PlayerResultType.kSuccess, target?.X));
    }

    private static bool CanUse(ESkillConditionType condition, string situation)
    {
        // B is at column 0 and A at column 1, so the box is right in front of A, with a free cell
        // behind it at column 3.
        var match = TestMatch.On(situation == "before a box" ? "BA+." : "BA..", teams: "AB");
        var (player, friend) = (match['A'], match['B']);
        player.SetFacingAngleForce(StFacingAngle.Right);
        // "free" and "before a box" have no case, as the board alone makes them. States are set by
        // force, so no bubble is left lying about that could affect another condition.
        switch (situation)
        {
            case "trapped":
                match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(player);
                break;
            case "popped":
                match.Core.ChangePlayerStateForcibly<Player.PlayerDeadState>(player);
                break;
            case "friend trapped":
                match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(friend);
                break;
            case "friend popped":
                match.Core.ChangePlayerStateForcibly<Player.PlayerDeadState>(friend);
                break;
            case "on a bubble":
                match.AddBubble('A', player.TargetCoord, power: 0);
                break;
            case "owns a trap":
                match.Equip('A', 990007).PressSkill('A').Run(0.05f);
                // A has to leave the cell of the trap, since standing on it could make the cell
                // unfit for kCheckInstallable, which should allow this situation.
                match.Core.PerformSetPlayerPosition(player, new StCellCoord(3, 0).Center, StFacingAngle.Up, stopped: true, ignorePass: false);
                break;
        }
        // The skill for a condition has the ID 991000 plus the condition's number. It is equipped
        // last because laying the trap needs another skill first.
        var skillId = 991000 + (int)condition;
        match.Equip('A', skillId);
        return player.CanUseSkill(skillId, isFromPassiveSystem: true, out _) == PlayerResultType.kSuccess;
    }
}
