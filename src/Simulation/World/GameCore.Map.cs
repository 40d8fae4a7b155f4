/*
 * Turns the JSON of a map into tiles, start cells, warp groups, waves and goals. LoadMap drives
 * it: LoadTiles sets the size and fills the tile array through LoadTile, and only then can team
 * areas, items and goals be worked out, since they look up tiles by cell. Results are appended to
 * the lists of the game core without clearing them, so LoadMap counts on a fresh instance.
 * RemoveOtherModes works on the finished goals and needs the scoring type of the match. Bad map
 * data ends in a MapException.
 */
using System.Text.Json;

namespace Kiv.Simulation.World;

/// <summary>Builds the board from a map file.</summary>
public abstract partial class GameCore
{
    /// <summary>
    /// The tile takes the first UID of its block, which leaves three for its objects.
    /// </summary>
    private const int UIDsPerCell = 4;
    private const uint FirstMapUID = 100;
    /// <summary>
    /// Even a board of 32767 by 32767 has 1,073,676,289 tiles, so rows times columns, and twice
    /// that for the passage answers, still fit in an int.
    /// </summary>
    private const int LongestSide = short.MaxValue;

    /// <summary>Builds the board. Call it before <see cref="Initialize"/>. If it throws, the match can't be used.</summary>
    /// <param name="mapID">The row of the map; 0 if it has none.</param>
    public void LoadMap(JsonElement map, InGameConfigTable constants, int mapID = 0)
    {
        Constants = constants;
        try
        {
            // The table's settings win over those already set, and the map's own values override
            // both.
            GameModeConfig = (GameModesConfigTable.Get()?.Data ?? GameModeConfig).OverrideFromMapData(map);
            MapID = mapID;
            Theme = map.Text("theme") ?? "";
            Trigger = map.Text("trigger")?.ToLowerInvariant() ?? "";
            var content = map.Find("content") ?? default;
            LoadWaves(content);
            BordersInfoList.AddRange(content.List("borders").Select(border => border.Cell()));
            LoadTiles(map);
            // The presence of the key counts, not its entries: an empty list of borders still
            // starts the search, which then fails if the starts of two groups can reach each
            // other.
            if (content.Find("borders") != null)
                FindTeamAreas();
            foreach (var item in map.List("items"))
                SetInitialItem(item.Cell(), item.Int("item_id"));
            LoadContent(content);
        }
        catch (Exception error) when (error is InvalidOperationException or FormatException or KeyNotFoundException or JsonException)
        {
            // The JSON readers throw these types when a value is missing or has the wrong kind.
            // Wrapping them here lets the loading methods read values without checks of their own.
            throw new MapException("the map holds a value of the wrong kind: " + error.Message, error);
        }
    }

    /// <summary>
    /// Reads the tiles row by row from the lower left corner, so that index equals x + y * Width,
    /// as TileAt expects. The size is checked first, because LoadTile divides by Width.
    /// </summary>
    private void LoadTiles(JsonElement map)
    {
        int rows = map.Int("rows");
        int columns = map.Int("cols");
        var tiles = map.Find("tiles") ?? default;
        if (rows is < 1 or > LongestSide || columns is < 1 or > LongestSide)
            throw new MapException($"{columns} columns and {rows} rows make no board");
        if (tiles.ValueKind != JsonValueKind.Array || tiles.GetArrayLength() != (long)rows * columns)
            throw new MapException($"a board of {columns}x{rows} needs as many tiles");

        Width = columns;
        Height = rows;
        _tiles = new Tile[rows * columns];
        _passageAnswers = new PassageAnswer[_tiles.Length * 2];
        _passageTick = 1;
        var palette = StTileObject.CreatePalette(Theme, out string? paletteFault);
        List<StCellCoord> secondary = [];
        int index = 0;
        foreach (var node in tiles.EnumerateArray())
        {
            var tile = LoadTile(node, index, palette, paletteFault);
            // The tile must be in the array before the next one is read, because ConnectHP finds
            // earlier neighbours through TileAt.
            _tiles[index++] = tile;
            foreach (var tileObject in tile.ObjectCaches)
            {
                // LoadTile adds objects straight to the tile, so they get their UID entry here.
                // Unlike AddObjectIntoTile, this sends no trigger event while the board is half
                // built.
                CacheUIDToTileObject(tileObject);
                if (tileObject.Specialty.IsSpecialty(EMapObjectSpecialty.kHpConn))
                    ConnectHP(tileObject, tile);
            }
            if (tile.IsStarting)
                (tile.Starting == EMapStartingType.kPrimary ? Startings : secondary).Add(tile.Coordinate);
            if (tile.WarpGroup >= 0)
                GetWarpGroup(tile.WarpGroup).Add(tile.Coordinate);
        }
        // Secondary starts go behind all primary ones, wherever they lie on the map, because the
        // order of Startings decides which are used first.
        Startings.AddRange(secondary);
    }

    private Tile LoadTile(
        JsonElement node, int index, Dictionary<string, StTileObject> palette, string? paletteFault)
    {
        var cell = new StCellCoord(index % Width, index / Width);
        if (node.ValueKind != JsonValueKind.Object)
            throw new MapException($"tile {cell} must be an object") { Cell = cell };
        // On a board 10 wide, index 23 is cell (3, 2). Its tile gets UID 100 + 4 * 23 = 192, its
        // objects 193 to 195, and the next tile starts at 196. UIDs thus depend only on the map,
        // and moving this scheme changes them all.
        uint uid = FirstMapUID + (uint)(UIDsPerCell * index);
        var tile = new Tile(this, cell, uid)
        {
            OpenGround = Parse<ECellGridSet>(node, "ground_open", cell, MapWords.TryParseSides),
            OpenAir = Parse<ECellGridSet>(node, "air_open", cell, MapWords.TryParseSides),
            Surface = Parse<EMapSurfaceType>(node, "surface", cell, MapWords.TryParseSurface),
            Trigger = Parse<ETriggerSet>(node, "trigger", cell, MapWords.TryParseTrigger),
            WarpGroup = node.Int("warp_group", -1),
            Visual = node.Text("visual") ?? "",
        };
        if (tile.Trigger != ETriggerSet.kNone)
            tile.TriggerData = node.Text("trigger_data") ?? "";
        if (node.Bool("starting"))
        {
            // A missing or different word makes the start primary.
            bool isSecondary = string.Equals(
                node.Text("starting_type"), "secondary", StringComparison.OrdinalIgnoreCase);
            tile.Starting = isSecondary ? EMapStartingType.kSecondary : EMapStartingType.kPrimary;
            tile.StartingGroup = node.Int("starting_group", -1);
        }

        uint next = uid + 1;
        foreach (var reference in node.List("objects"))
        {
            string key = reference.Text("key") ?? "";
            // A fault in the palette doesn't stop loading by itself. It only shows up in this
            // message, once a tile names an object that the palette lacks.
            if (!palette.TryGetValue(key, out var template))
                throw new MapException($"tile {cell}: theme \"{Theme}\" has no object \"{key}\". {paletteFault}") { Cell = cell };
            // Inert objects all get INVALID_UID and use up no number, so a tile can hold any
            // number of them. A fourth other object would take the UID of the next tile.
            if (!template.IsInert && next == uid + UIDsPerCell)
                throw new MapException($"tile {cell} holds more than {UIDsPerCell - 1} objects besides decorations") { Cell = cell };
            tile.Add(template.Create(this, template.IsInert ? UIDHolder.INVALID_UID : next++, reference.Text("tag") ?? ""));
        }
        return tile;
    }

    private static T Parse<T>(JsonElement node, string key, StCellCoord cell, TryParse<T> tryParse)
    {
        // The text can be null, and goes to the parser all the same, which decides whether that is
        // valid.
        string? text = node.Text(key);
        return tryParse(text, out var value)
            ? value
            : throw new MapException($"tile {cell}: \"{text}\" holds an unknown word for \"{key}\"") { Cell = cell };
    }

    /// <summary>
    /// The objects of a group share their hit points, which one of them holds. This finds that one for a new object: on the
    /// same cell, or through a neighbour.
    /// </summary>
    private void ConnectHP(TileObjectBase tileObject, Tile tile)
    {
        foreach (var other in tile.ObjectCaches)
        {
            if (other == tileObject || other.HP < 1)
                continue;
            tileObject.HPConnectedUID = other.UID;
            // The holder also points to itself, so that objects on later cells can find the group
            // through it.
            other.HPConnectedUID = other.UID;
            return;
        }
        // These are the left cell and the three below, the only neighbours already loaded. For
        // cell (3, 2) on a board 10 wide they have the indices 22, 11 + 1 - 0 = 12, 13 and 14;
        // cells further on are still null in the array.
        ReadOnlySpan<StCellCoord> neighbours = [new(-1, 0), new(-1, -1), new(0, -1), new(1, -1)];
        foreach (var offset in neighbours)
        {
            foreach (var other in TileAt(tile.Coordinate + offset)?.ObjectCaches ?? [])
            {
                if (other.HPConnectedUID == TileObjectBase.NoHPConnection)
                    continue;
                tileObject.HPConnectedUID = other.HPConnectedUID;
                return;
            }
        }
    }

    private List<StCellCoord> GetWarpGroup(int group)
    {
        if (!WarpGroups.TryGetValue(group, out var cells))
            WarpGroups.Add(group, cells = []);
        return cells;
    }

    /// <summary>Finds the cells of each team: those that it can reach from its first start cell without crossing a border.</summary>
    private void FindTeamAreas()
    {
        // One start stands for each group, and the areas follow the order of Startings, not the
        // group numbers.
        foreach (var start in StartingTiles.Where(tile => tile.Starting == EMapStartingType.kPrimary)
            .DistinctBy(tile => tile.StartingGroup))
        {
            List<StCellCoord> area = [];
            // Borders count as visited from the outset, so one check stops the search at them and
            // at cells already seen. Each team needs a fresh set.
            HashSet<StCellCoord> closed = [.. BordersInfoList];
            Stack<Tile> waiting = new([start]);
            while (waiting.TryPop(out var tile))
            {
                // This comes before the check for closed cells, so a foreign start on a border
                // cell that the search touches is refused too.
                if (tile.StartingGroup >= 0 && tile.StartingGroup != start.StartingGroup)
                    throw new MapException($"no border parts start {tile.Coordinate} from start {start.Coordinate}");
                if (!closed.Add(tile.Coordinate))
                    continue;
                area.Add(tile.Coordinate);
                // Without diagonal steps, border cells that touch only at their corners still
                // divide the map.
                ReadOnlySpan<StCellCoord> neighbours = [new(1, 0), new(-1, 0), new(0, 1), new(0, -1)];
                foreach (var offset in neighbours)
                {
                    if (TileAt(tile.Coordinate + offset) is { } next)
                        waiting.Push(next);
                }
            }
            if (area.Count == 0)
                throw new MapException($"start {start.Coordinate} lies on a border");
            TeamAreaList.Add(area);
        }
    }

    private void LoadWaves(JsonElement content)
    {
        string type = content.Text("type") ?? "";
        var waves = content.List("waves").Where(wave => wave.ValueKind == JsonValueKind.Object)
            .Select(wave => new StSpoutWaveData(
                wave.Int("time_pct") / 100f,
                wave.List("bubbles").Where(bubble => bubble.ValueKind == JsonValueKind.Object)
                    .Select(bubble => LoadWaveBubble(bubble, type)).ToArray()));
        // A higher share comes earlier, so 75, read as 0.75, precedes 50. Waves with equal shares
        // keep their order in the file.
        SpoutWaveData.AddRange(waves.OrderByDescending(wave => wave.TimePct));
    }

    private static StSpoutWaveData.StWaveBubble LoadWaveBubble(JsonElement bubble, string type) =>
        new(
            bubble.Int("skin_id"),
            bubble.Int("power"),
            bubble.Int("col"),
            bubble.Int("row"),
            bubble.Int("delay"),
            $"{type}_{bubble.Text("tag")}",
            bubble.Int("layer"));

    private void LoadContent(JsonElement content)
    {
        foreach (var node in content.List("navigations"))
        {
            if (TileOf(node) is not { } tile)
                continue;
            tile.NavigationInfo = new ScoringMode.NavigationInfo(
                node.Int("team", -1), tile.Coordinate, node.Text("property") ?? "");
            Navigations.Add(tile.NavigationInfo);
        }
        foreach (var node in content.List("basements"))
        {
            if (TileOf(node) is not { } tile)
                continue;
            tile.FlagBase = new CaptureTheFlag.BaseInfo(node.Int("team", -1), tile.Coordinate);
            FlagBases.Add(tile.FlagBase);
        }
        // The speed is fixed unless the map's row has rule 12 or 13; a map without a row counts as
        // fixed. Without the key the property stays false.
        if (content.Find("basements") != null)
            FixFlagSpeed = MapID < 1 || MapsTable.GetTableRow(MapID)?.AdditionalRule is not (12 or 13);
        if (content.Find("seize_mode") is { } seize)
            SeizeInfo = new SeizeMode.Info(LoadZones(seize, "seize_zone"));
        if (content.Find("dominion_mode") is { } dominion)
            DominionInfo = new DominionMode.Info(dominion.Int("seize_time"), LoadZones(dominion, "dominion_zone"));
    }

    /// <summary>Returns the tile of a goal. A goal with a negative column or row is switched off and has none.</summary>
    private Tile? TileOf(JsonElement goal)
    {
        var cell = goal.Cell();
        // Only the upper limits are checked here. A negative column or row passes them, and TileAt
        // then returns null, which makes the caller skip the goal.
        return cell.X < Width && cell.Y < Height ? TileAt(cell)
            : throw new MapException($"a goal lies beside the board, at column {cell.X}, row {cell.Y}");
    }

    /// <summary>Removes the goals of other modes, because a map has the goals of all its modes.</summary>
    private void RemoveOtherModes()
    {
        if (ScoringMatchType == ScoringMatchType.SMT_INVALID)
            return;
        if (ScoringMatchType != ScoringMatchType.SMT_TEAM_DOMINATION)
            DominionInfo = null;
        if (ScoringMatchType == ScoringMatchType.SMT_TEAM_MOVE_DUMPLING)
            return;
        // A base is held by its tile as well as by the list, so the tiles are cleared first, while
        // the list still gives their cells.
        foreach (var goal in FlagBases)
            TileAt(goal.Coordinate)!.FlagBase = null;
        FlagBases.Clear();
    }

    private static StZone[] LoadZones(JsonElement mode, string key)
    {
        // A missing key is an error, but an empty list is accepted and gives no zones.
        if (mode.Find(key) == null)
            throw new MapException($"a mode with zones needs \"{key}\"");
        return [.. mode.List(key).Select(zone => new StZone(Corner(zone, "left_bottom"), Corner(zone, "right_top")))];
    }

    private static StCellCoord Corner(JsonElement zone, string key)
    {
        // A missing corner or one that isn't an array throws here, and LoadMap turns that into a
        // MapException.
        var corner = zone.GetProperty(key);
        if (corner.GetArrayLength() < 2)
            throw new MapException($"\"{key}\" of a zone needs a column and a row");
        return new StCellCoord(corner[0].GetInt32(), corner[1].GetInt32());
    }

    /// <summary>
    /// Func has no out parameters, so the parsers need a delegate type of their own.
    /// </summary>
    private delegate bool TryParse<T>(string? text, out T value);
}
