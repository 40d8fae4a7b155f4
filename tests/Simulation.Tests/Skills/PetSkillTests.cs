/*
 * Checks that each listed pet skill takes effect once its own condition is met. The main test
 * finds the skill by name in the description table, registers it for A with the condition from its
 * table row, and compares the state of the match before and after a script. Two more tests look at
 * single skills: whether one is worth using on a rival, and whom another one reaches. The helpers
 * place players and trap them.
 */
using Kiv.Common;
using Kiv.Simulation.Board;
using Kiv.Simulation.Buffs;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Kiv.Tables.Skills;
using Xunit;

namespace Kiv.Simulation.Tests.Skills;

/// <summary>Tests what the pets' skills do when they are triggered. A has the pet, B is A's friend, and C is their rival.</summary>
public class PetSkillTests
{
    /// <summary>
    /// Each key is the end of a name in the description table. Happened must be false on the
    /// untouched board, since the test checks it before the script, too. In BANDAGE, for example,
    /// the script raises MaxHP to 2, and only a heal then brings HP to 2.
    /// </summary>
    private static readonly Dictionary<string, (Action<TestMatch> Script, Func<TestMatch, bool> Happened)> Cases = new()
    {
        ["CHEER"] = (m => m.AddBubble('A', m['C'].TargetCoord, power: 0, fuse: 0), m => m['A'].HasAbnormalityType(EBuffType.kChangeSpeed)),
        ["SECOND_WIND"] = (m => m.Core.RespawnPlayer(m['A']), m => m['A'].BubbleStatLevel + m['A'].PowerStatLevel + m['A'].SpeedStatLevel
            > m['A'].MinBubbleLevel + m['A'].MinPowerLevel + m['A'].MinSpeedLevel),
        ["DUST_KICK"] = (m => m.PressBubble('A'), m => m['C'].HasAbnormalityType(EBuffType.kChangeSpeed)),
        ["LOOK_THERE"] = (m => m.Equip('C', 1001011).PressBubble('A'), m => m['C'].CanUseSkill(1001011) == PlayerResultType.kInCooltime),
        ["FAREWELL"] = (m => Touch(m, 'C', 'A'), m => m['B'].HasShield),
        ["BANDAGE"] = (m => { m['A'].MaxHP = 2; Touch(m, 'A', 'B'); }, m => m['A'].HP == 2),
        ["SHOWER"] = (m => { m['A'].SetFacingAngleForce(StFacingAngle.Up); m.PressBubble('A'); }, m => m['C'].IsInBalloonState),
        ["SPARE_RIDE"] = (m => m.Core.RespawnPlayer(m['A']), m => m['A'].Riding is not EmptyVehicle),
        ["PAYBACK"] = (m => { Touch(m, 'C', 'B'); Stand(m, 'A', m['C'].TargetCoord); m.Run(0.1f); }, m => m['C'].HasStun),
        ["GALLOP"] = (m => m.Core.RespawnPlayer(m['A']), m => m['A'].HasAbnormalityType(EBuffType.kThroughBubble)),
    };

    public static TheoryData<string> Names => [.. Cases.Keys];

    [Theory]
    [MemberData(nameof(Names))]
    public void A_pet_helps_when_its_chance_comes(string name)
    {
        var match = TestMatch.On("""
            .........
            A.C...B..
            .........
            .........
            .........
            """, teams: "AB");
        match['A'].SetFacingAngleForce(StFacingAngle.Right);
        var skill = SkillTable.GetTableRow(PetSkillDescriptionTable.Get()!.Rows.First(row => row.Name == "PET:SKILL_NAME_" + name).ID)!;
        match.Core.SetupPlayerSkills(match['A'], new(0, 0, 0, skill.ID));
        // Condition and parameter come from the skill's own row, so the case fails if the table
        // names a trigger that the script doesn't bring about.
        match.Core.Events.SendEvent(new AdditionalPassiveSkillCheckerEventData(
            match['A'], skill.ID, skill.GetPassiveSkillConditionType(), skill.ConditionParam));
        match.Run(0.1f);
        // Without this check, a case whose effect is there from the start would pass although the
        // skill did nothing.
        Assert.False(Cases[name].Happened(match));
        Cases[name].Script(match);
        match.Run(0.2f);
        Assert.True(Cases[name].Happened(match), match.ToString());
    }

    /// <summary>A pet saves its skill while nobody in reach would feel it.</summary>
    [Fact]
    public void Kicking_dust_is_of_no_use_against_a_rival_who_has_just_come_back()
    {
        const int DustKick = 6011011;
        var match = TestMatch.On("A.C");
        // The same question is asked before and after the barrier, with no time in between, so
        // only the barrier can change the answer.
        Assert.True(BuffActivator.IsOfUseTo(match['A'], match['C'], SkillTable.GetTableRow(DustKick)!));
        match['C'].ApplySpawnBarrier(1000);
        Assert.False(BuffActivator.IsOfUseTo(match['A'], match['C'], SkillTable.GetTableRow(DustKick)!));
    }

    [Fact]
    public void A_farewell_goes_to_all_friends()
    {
        const int Farewell = 6013011;
        var match = TestMatch.On("A..B..D..C", teams: "ABD");
        match.Core.SetupPlayerSkills(match['A'], new(0, 0, 0, Farewell));
        match.Core.Events.SendEvent(new AdditionalPassiveSkillCheckerEventData(match['A'], Farewell, EPassiveSkillConditionType.kDead, 1));
        Touch(match, 'C', 'A');
        match.Run(0.2f);
        // Touch has put C on A's cell, nearer than B at column 3 and D at column 6, so it is the
        // team and not the distance that keeps the shield from C.
        Assert.True(match['B'].HasShield && match['D'].HasShield && !match['C'].HasShield);
    }

    /// <summary>
    /// Keeps the facing angle and lets no time pass, so callers must run the match before the new
    /// place can have an effect.
    /// </summary>
    private static void Stand(TestMatch match, char player, StCellCoord cell) =>
        match.Core.PerformSetPlayerPosition(match[player], cell.Center, match[player].FacingAngle, stopped: true, ignorePass: true);

    /// <summary>
    /// The bubble belongs to its victim, so the trap itself isn't the work of the player who comes
    /// to touch.
    /// </summary>
    private static void Splash(TestMatch match, char player)
    {
        match.AddBubble(player, match[player].TargetCoord, power: 0, fuse: 0);
        match.Run(0.1f);
    }

    /// <summary>
    /// For a friend this is a rescue, as BANDAGE needs it, and for a rival it is a kill, as
    /// FAREWELL needs it.
    /// </summary>
    private static void Touch(TestMatch match, char toucher, char touched)
    {
        Splash(match, touched);
        match.Run(0.6f);
        Stand(match, toucher, match[touched].TargetCoord);
        match.Run(0.1f);
    }
}
