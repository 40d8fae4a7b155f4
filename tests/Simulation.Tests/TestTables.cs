using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Kiv.Common;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Simulation.Tests;

/// <summary>
/// The game's own tables, and a few rows with round numbers for scripted matches. Tables are shared by all tests, so
/// no test changes them.
/// </summary>
public static class TestTables
{
    public const string Theme = "test";
    public const int Character = 901;

    static TestTables()
    {
        DataTableLoader.Instance.Texts = FolderTextSource.OfProject();
        DataTableLoader.Instance.AddSet(MatchTables.Set);
        DataTableLoader.Instance.Initialized();
        Extend(new CharacterTable(), """
            [{"ID":901,"MinBalloon":[1],"MaxBalloon":[6],"MinWater":[1],"MaxWater":[7],"MinSpeed":[1],"MaxSpeed":[2]}]
            """);
        Extend(new MapObjectsTable(), """
            [
            {"ID":9001,"key":"box","theme":"test","hp":1},
            {"ID":9002,"key":"wall","theme":"test"},
            {"ID":9003,"key":"crate","theme":"test","hp":1,"can_move":true},
            {"ID":9004,"key":"bush","theme":"test","can_pass":true,"can_pass_air":true,"can_stack":true,"hp":1},
            {"ID":9005,"key":"pipe_left","theme":"test","specialty":"pipe_left"},
            {"ID":9006,"key":"pipe_right","theme":"test","specialty":"pipe_right"},
            {"ID":9007,"key":"raft","theme":"test","can_move":true,"specialty":"water_movable"},
            {"ID":9008,"key":"fort","theme":"test","hp":2},
            {"ID":9009,"key":"annex","theme":"test","hp":1,"specialty":"hpcon"},
            {"ID":9010,"key":"moss","theme":"test","can_pass":true,"can_pass_air":true,"can_stack":true},
            {"ID":9011,"key":"spikes","theme":"test","specialty":"spike_right"},
            {"ID":9012,"key":"tube","theme":"test","specialty":"pipe_left pipe_right"}
            ]
            """);
        ExtendSkills();
        if (!Constants.LoadDataFromText("""
            {"in_game":{
                "bubble_expire_in_ms":2500,"bubble_burst_duration_in_ms":500,
                "bubble_duration_in_ms":[5000],"bubble_duration_penalty_in_ms":[0],
                "user_speed":[3000,3500,4000],"escape_bubble_invul_expire_in_ms":1000,
                "revive_duration_in_ms":3000,"revive_superman_expire_in_ms":[2000]}}
            """))
            throw new InvalidOperationException("the numbers have a fault");
    }

    /// <summary>The numbers of scripted matches; other matches are played with the game's.</summary>
    public static InGameConfigTable Constants { get; } = new();

    /// <summary>Loads the game's tables; for tests that need nothing else of this class.</summary>
    public static void Load()
    {
    }

    /// <summary>A buff of each type, under the type's value and nine hundred thousand, and the skills that some of them cast.</summary>
    private static void ExtendSkills()
    {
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
        var buffs = Enum.GetValues<EBuffType>().Where(type => type is not (EBuffType.kNone or EBuffType.kMax))
            .Select(type => new { ID = 900000 + (int)type, BuffType = (int)type, Params = parameters.GetValueOrDefault(type, []), BeginParticleID = 5 });
        Extend(new SkillBuffTable(), JsonSerializer.Serialize(buffs));
        // Water on the cells round the caster; held rivals next to it; a cast that has to be charged.
        Extend(new SkillTable(), """
            [
            {"ID":990001,"ClassType":1,"ActivateType":1,"ConditionType":5,"TargetType":1,"ScopeType":[9],"ScopeRange":[1],"EnemyType01":6,"BuffID01":[900202]},
            {"ID":990002,"ClassType":2,"ActivateType":1,"TargetType":1,"ScopeType":[2],"ScopeRange":[1],"EnemyType01":3,"BuffID01":[900101],"BuffTime01":60000,"BuffGoodness01":1},
            {"ID":990003,"ClassType":1,"ActivateType":1,"TargetType":1,"ChargingTime":[500,1000],"ScopeType":[4,4],"ScopeRange":[1,3],"EnemyType01":6,"BuffID01":[900201]},
            {"ID":990004,"ClassType":1,"ActivateType":1,"TargetType":1,"ScopeType":[9],"ScopeRange":[1],"EnemyType01":6,"BuffID01":[900202]},
            {"ID":990005,"ClassType":1,"ActivateType":1,"TargetType":1,"ScopeType":[7],"ScopeRange":[0],"EnemyType01":1,"BuffID01":[900703],"BuffTime01":500,"NextSkillId01":990001}
            ]
            """);
    }

    private static void Extend(TableDataBase table, string rows)
    {
        var all = JsonNode.Parse(DataTableLoader.Instance.Texts.Read(table.GetLocalDataPath())!)!.AsArray();
        foreach (var row in JsonNode.Parse(rows)!.AsArray())
            all.Add(row!.DeepClone());
        if (!table.LoadDataFromText(Encoding.UTF8.GetBytes(all.ToJsonString())))
            throw new InvalidOperationException($"{table.SourceName} has a fault");
        DataTableLoader.Instance.SetTableData(table);
    }
}
