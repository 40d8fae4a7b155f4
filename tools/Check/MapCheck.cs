/*
 * Tests each row of the maps table by loading its board into a real SingleGameCore, then tests the
 * modes, and last looks for boards that nothing names. Look hands the loaded core and the raw JSON
 * to the LookAt methods, so these run only after LoadMap has succeeded. A JsonException or
 * MapException ends the tests of that one map with a finding, and the next map follows. The tables
 * must be loaded before Run, because rows of several tables are compared with each other.
 */
using System.Text.Json;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Check;

/// <summary>
/// Checks the map files: a match must be able to start on each map, with enough room for the players of all its modes. Each mode needs maps
/// and a goal.
/// </summary>
internal sealed class MapCheck(Findings findings)
{
    /// <summary>No board comes twice in a row, so a mode needs several.</summary>
    private const int FewestMaps = 2;

    /// <summary>
    /// Program finds this method through the attribute and passes in the Findings that all checks
    /// share.
    /// </summary>
    [Check("maps")]
    public static void Run(Findings findings)
    {
        var check = new MapCheck(findings);
        foreach (var map in MapsTable.Get()?.Rows ?? [])
            check.Look(map);
        // Inactive modes and the random mode are exempt from the demands for a goal, maps and
        // hours.
        foreach (var mode in GameModesTable.Get()?.Rows.Where(static mode => mode.Active && mode.ID != (int)GameMode.GM_21_RANDOM_MODE) ?? [])
            check.LookAtMode(mode);
        check.LookForUnused();
    }

    /// <summary>Finds boards that nothing shows. Those of lessons have no row, but the code names them.</summary>
    private void LookForUnused()
    {
        // All client sources become one string, in which each board's name is then sought.
        var lessons = string.Concat(findings.SourceFiles("src/Client").Select(File.ReadAllText));
        var boards = MapThemesTable.Get()!.Rows.SelectMany(theme => findings.Texts.PathsBelow($"Ingame/Map/{theme.Symbol}/map/"));
        // The quotes are part of the search, so a lesson that names "forest_12" doesn't make
        // forest_1 count as used. Distinct matters if two themes have the same symbol, since both
        // then list the same folder.
        foreach (var path in boards.Distinct())
            if (Path.GetFileName(path) is var name && MapsTable.Get()!.GetRowByFilename(name) == null && !lessons.Contains($"\"{name}\""))
                findings.Add(path, 1, "no row of maps.json names this board, so no match uses it; copy the row of a similar board");
    }

    private void LookAtMode(GameModesTable.GameModesData mode)
    {
        // Comparing with true makes a missing referee table count as having no goal.
        if (RefereeTable.Get()?.Referee.Goals.Any(goal => goal.Mode == mode.ID) != true)
            findings.Add(GameModesTable.Get()!, mode, $"mode {mode.ID} has no goal; add one to Goals in referee.json");
        // The pattern tests the count and names it in one step: 0 or 1 map is reported with its
        // number, 2 maps pass.
        if (MapsTable.Get()!.Rows.Count(map => map.EnableGameMode.Contains(mode.ID)) is < FewestMaps and var count)
            findings.Add(GameModesTable.Get()!, mode, $"mode {mode.ID} has {count} maps; add it to EnableGameMode of at least {FewestMaps} in maps.json");
        // Hours may belong to the mode itself or to its group; either is enough.
        if (mode.PeriodLimit && !GameModeHoursTable.Get()!.Rows.Any(hours => hours.Mode == mode.ID || hours.Mode == mode.ModeGroup))
            findings.Add(GameModesTable.Get()!, mode, $"mode {mode.ID} has PeriodLimit, but no hours; add some to gamemodehours.json");
    }

    private void Look(MapsTable.MapsData map)
    {
        // The folder comes from the name up to its first underscore: forest_12 is sought at
        // Ingame/Map/forest/map/forest_12. A board under another theme's folder is therefore
        // reported as missing.
        var theme = map.JsonPath.Split('_')[0];
        var path = $"Ingame/Map/{theme}/map/{map.JsonPath}";
        if (findings.Texts.Read(path) is not { } text)
        {
            findings.Add(path, 1, $"the file is missing; map {map.ID} of the maps table names it");
            return;
        }
        try
        {
            using var json = JsonDocument.Parse(text);
            using var core = new SingleGameCore();
            // This is the simulation's own loading, so what it refuses with a MapException is
            // reported here. The steps below read the state that it leaves in core.
            core.LoadMap(json.RootElement, InGameConfigTable.Get() ?? new InGameConfigTable(), map.ID);
            LookAtItems(path, json.RootElement, core);
            LookAtStarts(path, map, core.Startings.Count);
            LookAtGates(path, core);
            // Only goals with an EndScore above 0 clash with lives. The first such mode is named,
            // even if the map has several.
            if (core.GameModeConfig.ScoringLifeCount > 0
                && RefereeTable.Get()!.Referee.Goals.FirstOrDefault(goal => goal.EndScore > 0 && map.EnableGameMode.Contains(goal.Mode)) is { } goal)
                findings.Add(path, 1, $"the map gives each player a number of lives, so mode {goal.Mode}, which ends at a score, can't use it");
            LookAtGoals(path, map, core);
            LookAtFloors(path, json.RootElement, core.Theme);
            LookAtDisguises(path, json.RootElement, map);
        }
        catch (JsonException error)
        {
            findings.Add(path, (int)(error.LineNumber ?? 0) + 1, error.Message);
        }
        catch (MapException error)
        {
            findings.Add(path, FindLine(text, error), error.Message);
        }
    }

    private void LookAtItems(string path, JsonElement map, GameCore core)
    {
        // A map without an items list is valid and has nothing to test here.
        if (!map.TryGetProperty("items", out var items))
            return;
        foreach (var item in items.EnumerateArray())
        {
            // All three values are needed for the tests below, so an incomplete item is reported
            // once and then skipped.
            if (!item.TryGetProperty("col", out var x) || !item.TryGetProperty("row", out var y) || !item.TryGetProperty("item_id", out var number))
            {
                findings.Add(path, 1, $"the item {item.GetRawText()} needs col, row and item_id");
                continue;
            }
            var (column, row, id) = (x.GetInt32(), y.GetInt32(), number.GetInt32());
            if (IngameItemTable.GetTableRow(id) == null)
                findings.Add(path, 1, $"item {id} at column {column}, row {row} has no row in the item table");
            // Columns and rows count from 0, so on a board 15 wide, column 14 is the last and 15
            // is reported. An item can get both this finding and the one about its missing row.
            if (column < 0 || column >= core.Width || row < 0 || row >= core.Height)
                findings.Add(path, 1, $"item {id} lies beside the board: columns end at {core.Width - 1}, rows at {core.Height - 1}");
        }
    }

    private void LookAtStarts(string path, MapsTable.MapsData map, int starts)
    {
        // The pattern only gives the result a name, so that it can stand in the message. As many
        // start cells as players are enough: 6 for 6 pass, 5 are reported.
        foreach (var mode in map.EnableGameMode)
            if (GetFewestPlayers(mode) is var players && players > starts)
                findings.Add(path, 1, $"{starts} start cells are too few for the {players} players of mode {mode}");
    }

    /// <summary>Without these places, nobody could score, and each match would end 0:0.</summary>
    private void LookAtGoals(string path, MapsTable.MapsData map, GameCore core)
    {
        // Only the two match types below depend on such places; goals of other types pass without
        // a test.
        foreach (var goal in RefereeTable.Get()!.Referee.Goals.Where(goal => map.EnableGameMode.Contains(goal.Mode)))
        {
            if (goal.MatchType == (int)ScoringMatchType.SMT_TEAM_MOVE_DUMPLING && core.FlagBases.Count == 0)
                findings.Add(path, 1, $"mode {goal.Mode} needs bases, which this map doesn't have");
            if (goal.MatchType == (int)ScoringMatchType.SMT_TEAM_DOMINATION && core.DominionInfo == null)
                findings.Add(path, 1, $"mode {goal.Mode} needs zones, which this map doesn't have");
        }
    }

    /// <summary>Players who come out of a gate between boxes need a corner to hide behind when they break out. Otherwise, they would trap themselves.</summary>
    private void LookAtGates(string path, GameCore core)
    {
        foreach (var gate in core.WarpGroups.SelectMany(static group => group.Value))
        {
            // A corner counts if the diagonal cell is free and so is at least one of the two cells
            // that lead to it. For x = 1, y = -1 these are (1, 0) and (0, -1).
            var corners = from x in new[] { -1, 1 }
                          from y in new[] { -1, 1 }
                          where IsFree(x, y) && (IsFree(x, 0) || IsFree(0, y))
                          select (x, y);
            if (!corners.Any())
                findings.Add(path, 1, $"the gate at column {gate.X}, row {gate.Y} is shut in; remove boxes until there is a free corner beside it");

            // Offsets are relative to the gate. Where TileAt gives null, the comparison with true
            // makes the cell count as blocked.
            bool IsFree(int x, int y) => core.TileAt(gate + new StCellCoord(x, y))?.CanMoveThrough(inTheAir: false) == true;
        }
    }

    private void LookAtFloors(string path, JsonElement map, string theme)
    {
        // Before the forge has run, the floor pictures don't exist, and every map would be
        // reported for them.
        if (!findings.IsForged)
            return;
        // Tiles without a visual are left out. The folder is that of the theme which the core has
        // loaded, not the one taken from the file's name.
        var floors = from tile in map.GetProperty("tiles").EnumerateArray()
                     where tile.TryGetProperty("visual", out _)
                     select $"Ingame/Map/{theme}/tile/{tile.GetProperty("visual").GetString()}";
        foreach (var floor in floors.Distinct().Where(floor => !findings.Resources.Exists(floor)))
            findings.Add(path, 1, $"there is no floor {floor}");
    }

    /// <summary>
    /// Checks that players can only disguise themselves as blocks that stand on the map. Otherwise everybody would notice them at once.
    /// </summary>
    private void LookAtDisguises(string path, JsonElement map, MapsTable.MapsData row)
    {
        // Collects the key of each block on each tile; tiles without objects add nothing.
        var blocks = (from tile in map.GetProperty("tiles").EnumerateArray()
                      where tile.TryGetProperty("objects", out _)
                      from block in tile.GetProperty("objects").EnumerateArray()
                      select block.GetProperty("key").GetString()).ToHashSet();
        // An id without a row in the object table is passed over, so a map may offer fewer than
        // three disguises.
        foreach (var id in new[] { row.CamouflagableTileObject1, row.CamouflagableTileObject2, row.CamouflagableTileObject3 })
            if (MapObjectsTable.GetTableRow(id) is { } look && !blocks.Contains(look.Key))
                findings.Add(path, 1, $"players can disguise themselves as \"{look.Key}\", which doesn't stand on the map");
    }

    /// <summary>The smallest number of players for a mode. Some modes have goals for several numbers of players.</summary>
    private static int GetFewestPlayers(int mode)
    {
        // Goals for 2, 4 and 8 players give 2. A mode without goals falls back on the PlayerCount
        // of its row, and one without a row gives 0, which any number of start cells satisfies.
        var sizes = (RefereeTable.Get()?.Referee.Goals ?? []).Where(goal => goal.Mode == mode).Select(goal => goal.Players).ToList();
        return sizes.Count > 0 ? sizes.Min() : GameModesTable.GetTableRow(mode)?.PlayerCount ?? 0;
    }

    private static int FindLine(byte[] text, MapException error)
    {
        // The file is parsed a second time because JsonDocument doesn't tell the lines of its
        // values.
        var map = LocatedJson.Parse(text);
        var tiles = map.Members.Find(member => member.Name == "tiles").Value;
        var columns = map.Members.Find(member => member.Name == "cols").Value;
        if (error.Cell is not { } cell || tiles == null || !int.TryParse(columns?.Text, out var width))
            return 1;
        // Tiles are listed row by row: with 10 columns, the cell at X = 3, Y = 2 is item 23.
        return tiles.Items[cell.X + cell.Y * width].Line;
    }
}
