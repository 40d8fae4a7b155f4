using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;

namespace Kiv.Simulation.Tests;

/// <summary>The few rows that matches need. Tables are shared by all tests, so no test changes them.</summary>
public static class TestTables
{
    public const string Theme = "test";
    public const int Character = 1;

    static TestTables()
    {
        Register(new GameModesConfigTable(), """{"data":{}}""");
        Register(new InGameConfigTable(), """
            {"in_game":{
                "bubble_expire_in_ms":2500,"bubble_burst_duration_in_ms":500,
                "bubble_duration_in_ms":[5000],"bubble_duration_penalty_in_ms":[0],
                "user_speed":[3000,3500,4000],"escape_bubble_invul_expire_in_ms":1000,
                "revive_duration_in_ms":3000,"revive_superman_expire_in_ms":[2000]}}
            """);
        Register(new CharacterTable(), """
            [{"ID":1,"MinBalloon":[1],"MaxBalloon":[6],"MinWater":[1],"MaxWater":[7],"MinSpeed":[1],"MaxSpeed":[2]}]
            """);
        Register(new MapObjectsTable(), """
            [
            {"ID":1,"key":"box","theme":"test","hp":1},
            {"ID":2,"key":"wall","theme":"test"},
            {"ID":3,"key":"crate","theme":"test","hp":1,"can_move":true},
            {"ID":4,"key":"bush","theme":"test","can_pass":true,"can_pass_air":true,"can_stack":true,"hp":1},
            {"ID":5,"key":"pipe_left","theme":"test","specialty":"pipe_left"},
            {"ID":6,"key":"pipe_right","theme":"test","specialty":"pipe_right"},
            {"ID":7,"key":"raft","theme":"test","can_move":true,"specialty":"water_movable"},
            {"ID":8,"key":"fort","theme":"test","hp":2},
            {"ID":9,"key":"annex","theme":"test","hp":1,"specialty":"hpcon"},
            {"ID":10,"key":"moss","theme":"test","can_pass":true,"can_pass_air":true,"can_stack":true},
            {"ID":11,"key":"spikes","theme":"test","specialty":"spike_right"}
            ]
            """);
    }

    /// <summary>The table of the numbers, registered with the others.</summary>
    public static InGameConfigTable Constants => InGameConfigTable.Get()!;

    private static void Register(TableDataBase table, string text)
    {
        if (!table.LoadDataFromText(text))
            throw new InvalidOperationException($"{table.SourceName} has a fault");
        DataTableLoader.Instance.SetTableData(table);
    }
}
