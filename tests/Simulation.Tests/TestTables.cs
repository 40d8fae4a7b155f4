/*
 * Prepares the tables once per process, in the static constructor, which runs when a test first
 * touches a static member such as Constants or Load. It loads the project's tables, then Extend
 * replaces some of them with longer versions, and finally the match settings are filled in.
 */
using System.Text;
using System.Text.Json.Nodes;
using Kiv.Common;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;

namespace Kiv.Simulation.Tests;

/// <summary>
/// The game's own tables, with a few additional rows that have round numbers for scripted matches. All tests
/// share the tables, so no test may change them.
/// </summary>
public static partial class TestTables
{
    /// <summary>
    /// Map rows below carry this theme, and TestMatch writes it into its maps, so both have to
    /// agree. Reading a constant doesn't run the static constructor.
    /// </summary>
    public const string Theme = "test";
    public const int Character = 901;

    /// <summary>
    /// An exception in here makes every later use of the class fail with a
    /// TypeInitializationException. Constants already exists at this point, because property
    /// initializers run before the constructor's body.
    /// </summary>
    static TestTables()
    {
        GameTables.Load(FolderTextSource.OfProject());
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
            {"ID":9012,"key":"tube","theme":"test","specialty":"pipe_left pipe_right"},
            {"ID":9013,"key":"spitter","theme":"test","specialty":"spit_bubble"}
            ]
            """);
        ExtendSkills();
        ExtendMonsterMode();
        // The 2500 ms expiry equals the default fuse of 2.5 seconds in TestMatch.AddBubble, and
        // the spitter test counts on it too.
        if (!Constants.LoadDataFromText("""
            {"in_game":{
                "bubble_expire_in_ms":2500,"bubble_burst_duration_in_ms":500,
                "bubble_duration_in_ms":[5000],"bubble_duration_penalty_in_ms":[0],
                "user_speed":[3000,3500,4000],"escape_bubble_invul_expire_in_ms":1000,
                "revive_duration_in_ms":3000,"revive_superman_expire_in_ms":[2000]}}
            """))
            throw new InvalidOperationException("the numbers have a fault");
    }

    /// <summary>The settings for scripted matches. Other matches use the game's own settings.</summary>
    public static InGameConfigTable Constants { get; } = new();

    /// <summary>Loads the game's tables. Call this in tests that need nothing else from this class.</summary>
    public static void Load()
    {
    }

    /// <summary>
    /// Expects a new table object and texts that each hold a JSON array. Rows are appended to the
    /// project's text, not to an earlier extension, so pass all rows for a table in one call.
    /// </summary>
    private static void Extend(TableDataBase table, params string[] rows)
    {
        var all = JsonNode.Parse(DataTableLoader.Instance.Texts.Read(table.GetLocalDataPath())!)!.AsArray();
        // A JsonNode can have only one parent, so adding a row that still belongs to its parsed
        // array would throw; the clone has none.
        foreach (var row in rows.SelectMany(text => JsonNode.Parse(text)!.AsArray()))
            all.Add(row!.DeepClone());
        if (!table.LoadDataFromText(Encoding.UTF8.GetBytes(all.ToJsonString())))
            throw new InvalidOperationException($"{table.SourceName} has a fault");
        // The table is registered only after its text has loaded.
        DataTableLoader.Instance.SetTableData(table);
    }
}
