/*
 * Plays a match in which the served tables differ from the client's own, then checks that none of
 * it stays behind. Change rewrites one table on the server through its JSON text, with Rows and
 * AddMode as helpers for finding and copying rows. The tables are altered while the sign-up is on
 * screen, the match follows, and the last part removes the host entry and restarts.
 */
using System.Text.Json.Nodes;
using Kiv.Client.Launch;
using Kiv.Client.Platform;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;

namespace Kiv.Journeys.Launch;

/// <summary>A friend's copy of the game lacks what the host has added to the tables.</summary>
internal static class HostTableJourneys
{
    /// <summary>
    /// NewCharacter and OldMode must exist in the tables already: one row is altered, the other
    /// copied. NewMode and NoModel are numbers put in by this journey.
    /// </summary>
    private const int NewCharacter = 5, OldMode = (int)GameMode.GM_21_CLASSIC_3V3, NewMode = 2310, NoModel = 99999;

    [Journey("Launch")]
    private static void A_friend_plays_with_what_only_the_host_has(Driver game)
    {
        // With this entry the client joins the driver's server and not the one the game runs for
        // itself.
        ConnectionJourneys.WriteHosts(game, ConnectionJourneys.Entry(game));
        game.Launch();
        game.See(UISlotType.kLogin_SignUp);
        Change<CharacterTable>(game, static table => Rows(table).First(static row => (int)row["ID"]! == NewCharacter)["ModelID"] = NoModel);
        Change<PetTable>(game, static table => table[0]!["ModelID"] = NoModel);
        Change<MapObjectsTable>(game, static table =>
        {
            foreach (var row in Rows(table).Where(static row => (string)row["key"]! is "box" or "rock"))
                row["visual"] = $"new_{row["key"]}";
        });
        // The new mode needs a row in the modes table, goals for the referee and maps that allow
        // it, hence three changes.
        Change<GameModesTable>(game, static table => AddMode(table, "ID"));
        Change<RefereeTable>(game, static table => AddMode(table["referee"]!["Goals"]!, "Mode"));
        Change<MapsTable>(game, static table =>
        {
            // The number is added to the inner list of a map while the loop walks over the maps,
            // so the loop is not disturbed.
            foreach (var modes in Rows(table).Select(static row => row["EnableGameMode"]!.AsArray()))
                if (modes.Any(static mode => (int)mode! == OldMode))
                    modes.Add(NewMode);
        });
        game.SignUp();
        ServedMatch.SkipGuides(game);

        var match = new ServedMatch(game, (GameMode)NewMode, seconds: 5);
        match.WaitForStart();
        // Shows that the client reads the host's row, not that the match merely ran on its own
        // table.
        game.Equal(NoModel, CharacterTable.GetTableRow(NewCharacter)!.ModelID);
        game.Shot("match");
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 60);
        game.Shot("result");
        ServedMatch.ShowLastPage(game);
        ServedMatch.ReturnToLobby(game);

        // At home, the game's own server reads the same tables as the client, so the host's rows must be gone before it starts.
        File.Delete(HostSetting.Factory.RuntimeJsonPath);
        game.Restart();
        game.Until(static () => Bootstrap.IsBootDone);
        game.Check(CharacterTable.GetTableRow(NewCharacter)!.ModelID != NoModel);
    }

    /// <summary>Changes a table that the server sends.</summary>
    private static void Change<T>(Driver game, Action<JsonNode> change) where T : TableDataBase, new()
    {
        // The action changes the parsed tree in place and returns nothing. The whole table is then
        // served from the new text, so later changes build on earlier ones.
        var tables = game.Server.Server.Service<ServedTables>();
        var table = JsonNode.Parse(tables.TextOf<T>())!;
        change(table);
        tables.Replace<T>(table.ToJsonString());
    }

    /// <summary>
    /// Needs an array and throws on any other node. Null elements are skipped.
    /// </summary>
    private static IEnumerable<JsonNode> Rows(JsonNode table) => table.AsArray().OfType<JsonNode>();

    private static void AddMode(JsonNode table, string column)
    {
        // A JSON node can have only one parent, so the row is cloned before it is added. The
        // column is a parameter because the tables name the mode differently, ID in one and Mode
        // in the other.
        var row = Rows(table).First(row => (int)row[column]! == OldMode).DeepClone();
        row[column] = NewMode;
        table.AsArray().Add(row);
    }
}
