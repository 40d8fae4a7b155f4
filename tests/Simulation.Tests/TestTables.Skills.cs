/*
 * Adds rows for buffs and skills so that tests can reach a buff type or a skill condition by a
 * computed id. Buff rows are generated from the enum and a dictionary of parameters, condition
 * skills from their enum, and the remaining skills are written by hand. The rows refer to one
 * another by id across both tables, so renumbering one means following its references. Both sets
 * of skills go into a single Extend call, because each call starts again from the project's own
 * table text and a second one would replace the first.
 */
using System.Text.Json;
using Kiv.Tables.Skills;

namespace Kiv.Simulation.Tests;

public static partial class TestTables
{
    /// <summary>Adds a buff of each type, whose id is 900000 plus the type's value, and the skills that some of these buffs cast.</summary>
    private static void ExtendSkills()
    {
        // Only types that need parameters are listed; the others get an empty array below. Some
        // values are ids of other rows: 990001 is a skill from the handwritten list, while 900101
        // and 900607 are the generated buffs whose type values are 101 and 607. If one of those
        // enum values changes, the id here has to change with it.
        Dictionary<EBuffType, int[]> parameters = new()
        {
            [EBuffType.kFixedSpeed] = [0],
            [EBuffType.kChangeSpeed] = [1],
            [EBuffType.kChangeSpeedInBalloon] = [2],
            [EBuffType.kCastSkillOnTouch] = [990001],
            [EBuffType.kPiercingBurst] = [7, 8],
            [EBuffType.kNormalBurst] = [1],
            [EBuffType.kReduceBubbledTime] = [900],
            [EBuffType.kDecreaseSuperSkillCooltime] = [20000],
            [EBuffType.kDecreaseNormalSkillCooltime] = [20000],
            [EBuffType.kIncreaseSuperSkillCooltime] = [20000],
            [EBuffType.kIncreaseNormalSkillCooltime] = [20000],
            [EBuffType.kSpitoutRandom] = [1],
            [EBuffType.kIncreaseRandomStat] = [2, 1, 900607],
            [EBuffType.kIncreaseSpeedStat] = [1],
            [EBuffType.kIncreasePowerStat] = [2],
            [EBuffType.kIncreaseBubleStat] = [1],
            [EBuffType.kFixSpeedMinOrMax] = [1],
            [EBuffType.kFixBubbleMinOrMax] = [1],
            [EBuffType.kFixPowerMinOrMax] = [1],
            [EBuffType.kPolymorph] = [1002, 1, 0, 0, 990001, 0, 0, 0],
            [EBuffType.kGiantization] = [200, 990001],
            [EBuffType.kGhostCape] = [50, 10],
            [EBuffType.kTakeVehicle] = [3014],
            [EBuffType.kMinorGiantization] = [150],
            [EBuffType.kPlayerHeadUpDisplayVisibilityPolicy] = [3],
            [EBuffType.kPlayerEffectVisibilityPolicy] = [3],
            [EBuffType.kRandomBuff] = [900101],
        };
        // A new enum member gets a row without further work, apart from the two markers that are
        // filtered out. The type with value 101, for example, becomes row 900101, which skill
        // 990002 applies. The property names of the anonymous object become the JSON keys, so they
        // have to match the table's columns.
        var buffs = Enum.GetValues<EBuffType>().Where(type => type is not (EBuffType.kNone or EBuffType.kMax))
            .Select(type => new
            {
                ID = 900000 + (int)type, BuffType = (int)type, Params = parameters.GetValueOrDefault(type, []), BeginParticleID = 5,
                SoundClip = type == EBuffType.kForEffect ? "hum" : "",
            });
        // Serializing the sequence gives one JSON array, which is the form that Extend parses. The
        // condition skills below follow the same scheme, so condition 5 becomes skill 991005, and
        // negative values are left out. In the handwritten list, 990008 and 990009 name each other
        // as the next skill and so form a loop.
        Extend(new SkillBuffTable(), JsonSerializer.Serialize(buffs));
        // Adds a skill for each condition, whose id is 991000 plus the condition's value.
        var conditions = Enum.GetValues<ESkillConditionType>()
            .Where(type => type is >= 0 and not (ESkillConditionType.kSeperateForPassive or ESkillConditionType.kMax))
            .Select(type => new
            {
                ID = 991000 + (int)type, ClassType = 1, ActivateType = 1, ConditionType = (int)type, ConditionParam = 3, TargetType = 1,
                ScopeType = (int[])[(int)EScopeType.kSquare], ScopeRange = (int[])[2],
            });
        // Among these skills are one that makes water around the caster, one that holds rivals
        // beside the caster, and one that has to be charged.
        Extend(new SkillTable(), JsonSerializer.Serialize(conditions), """
            [
            {"ID":990001,"ClassType":1,"ActivateType":1,"ConditionType":5,"TargetType":1,"ScopeType":[9],"ScopeRange":[1],"EnemyType01":6,"BuffID01":[900202]},
            {"ID":990002,"ClassType":2,"ActivateType":1,"TargetType":1,"ScopeType":[2],"ScopeRange":[1],"EnemyType01":3,"BuffID01":[900101],"BuffTime01":60000,"BuffGoodness01":1},
            {"ID":990003,"ClassType":1,"ActivateType":1,"TargetType":1,"ChargingTime":[500,1000],"ScopeType":[4,4],"ScopeRange":[1,3],"EnemyType01":6,"BuffID01":[900201]},
            {"ID":990004,"ClassType":1,"ActivateType":1,"TargetType":1,"ScopeType":[9],"ScopeRange":[1],"EnemyType01":6,"BuffID01":[900202]},
            {"ID":990005,"ClassType":1,"ActivateType":1,"TargetType":1,"ScopeType":[7],"ScopeRange":[0],"EnemyType01":1,"BuffID01":[900703],"BuffTime01":500,"NextSkillId01":990001},
            {"ID":990006,"ClassType":3,"ActivateType":2,"TargetType":1,"ScopeType":[7],"ScopeRange":[0],"EnemyType01":1,"BuffID01":[900703],"BuffTime01":100},
            {"ID":990008,"ClassType":1,"ActivateType":1,"TargetType":1,"EnemyType01":1,"BuffID01":[900703],"NextSkillId01":990009},
             {"ID":990009,"ConditionType":5,"TargetType":1,"EnemyType01":1,"BuffID01":[900406],"NextSkillId01":990008},
             {"ID":990010,"ClassType":1,"ActivateType":1,"TargetType":1,"ScopeType":[7],"EnemyType01":1,"NextSkillId01":990001},
             {"ID":990007,"ClassType":1,"ActivateType":1,"TargetType":1,"ScopeType":[7],"ScopeRange":[0],"EnemyType01":3,"BuffID01":[900101],"BuffTime01":1000,"ObjectID":3}
            ]
            """);
    }
}
