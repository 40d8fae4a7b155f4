/*
 * Holds the cells of a map and converts them from and to text. Load fetches the text and Parse
 * picks the format; for JSON, Read checks the size and ReadCell turns each tile into a cell.
 * ToJsonString writes the same form back. Tiles, _cells and Coords share one order, row by row,
 * and reading and writing both depend on it. Validate is a separate step that parsing doesn't run.
 */
using System.Text;
using System.Text.Json;

namespace Kiv.Simulation.MonsterMode;

/// <param name="Monster">The id of a monster or of a tag; 0 for none.</param>
/// <param name="Angle">Where the monster looks: 0 is right, 90 is up.</param>
public readonly record struct MMMapCell(int Floor, int Object = 0, int Monster = 0, int Angle = MMMapCell.DefaultAngle)
{
    public const int DefaultAngle = 270;
}

/// <summary>A map as it is stored: in the JSON that the editor writes, or as a <see cref="MMMapSketch"/>.</summary>
public sealed class MMMapFile(int cols, int rows)
{
    public const string Folder = "MonsterMode/Maps/";

    private const int MaxSide = 256;

    /// <summary>
    /// Filled through the constructor, because a default MMMapCell would have angle 0 instead of
    /// 270.
    /// </summary>
    private readonly MMMapCell[] _cells = [.. Enumerable.Repeat(new MMMapCell(0), cols * rows)];

    public int Cols { get; } = cols;

    public int Rows { get; } = rows;

    /// <summary>All cells, row by row from the bottom.</summary>
    public IEnumerable<StMMCellCord> Coords => Enumerable.Range(0, _cells.Length).Select(i => new StMMCellCord(i % Cols, i / Cols));

    /// <summary>
    /// The cell must lie on the map. With 5 columns, (5, 0) would give index 5, which is the cell
    /// (0, 1).
    /// </summary>
    public MMMapCell this[StMMCellCord cell]
    {
        get => _cells[cell.Y * Cols + cell.X];
        set => _cells[cell.Y * Cols + cell.X] = value;
    }

    public static MMMapFile Load(ITextSource texts, string name) =>
        Parse(Encoding.UTF8.GetString(texts.Read(Folder + name) ?? throw new MMMapException($"there is no map {Folder}{name}")));

    /// <exception cref="MMMapException">The message says what is wrong.</exception>
    public static MMMapFile Parse(string text)
    {
        if (text.StartsWith(MMMapSketch.Heading, StringComparison.Ordinal))
            return MMMapSketch.Parse(text);
        try
        {
            using var json = JsonDocument.Parse(text);
            // The document is disposed on return, so Read has to copy all it needs into the map.
            return Read(json.RootElement);
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException)
        {
            // InvalidOperationException comes from valid JSON of the wrong shape, such as a root
            // that is no object or "tiles" that is no array.
            throw new MMMapException("failed to parse");
        }
    }

    public IEnumerable<StMMCellCord> GetCoordsWithTag(int tagID) => Coords.Where(cell => this[cell].Monster == tagID);

    /// <summary>
    /// Checks whether the map can be saved. Returns null if so; otherwise the key of the text that says why not, with its arguments.
    /// </summary>
    public (string Text, object[] Args)? Validate()
    {
        // No start is as wrong as two.
        if (GetCoordsWithTag(MonsterInfo.PLAYER_MONSTER_ID).Count() is not 1 and var starts)
            return ("MM_EDITOR:MSG_STARTS", [starts]);
        // Each of these tags may be absent, but not occur twice.
        foreach (var tag in (int[])[MonsterInfo.ANGEL_MONSTER_ID, MonsterInfo.DEMON_MONSTER_ID, MonsterInfo.WHEEL_MONSTER_ID])
            if (GetCoordsWithTag(tag).Count() is > 1 and var count)
                return ("MM_EDITOR:MSG_TAGS", [MonsterInfo.GetTag(tag)!, count]);
        // Only an odd number of rows has a middle one for the board's corridor: with 9 rows,
        // Height / 2 is row 4, with four rows on either side.
        return Rows % 2 == 0 ? ("MM_EDITOR:MSG_ROWS", [Rows]) : null;
    }

    public string ToJsonString() => $"{{\"cols\":{Cols},\"rows\":{Rows},\"tiles\":[{string.Join(',', _cells.Select(ToJson))}]}}";

    private static string ToJson(MMMapCell cell)
    {
        var text = new StringBuilder($"{{\"floor\":{cell.Floor}");
        if (cell.Object != 0)
            text.Append($",\"object\":{cell.Object}");
        // A tag is written without its angle, so it comes back with the default one.
        if (MonsterInfo.GetTag(cell.Monster) is { } tag)
            text.Append($",\"tag\":\"{tag}\"");
        else if (cell.Monster != 0)
            text.Append($",\"monster\":{cell.Monster}").Append(cell.Angle == MMMapCell.DefaultAngle ? "" : $",\"mangle\":{cell.Angle}");
        return text.Append('}').ToString();
    }

    private static MMMapFile Read(JsonElement root)
    {
        JsonElement Get(string key) => root.TryGetProperty(key, out var value) ? value : throw new MMMapException($"\"{key}\" not found");
        var cols = ToInt(Get("cols"));
        var rows = ToInt(Get("rows"));
        var tiles = Get("tiles").EnumerateArray().ToList();
        // The sides are checked before they are multiplied, which keeps the product at 65536 or
        // less. Surplus tiles are ignored: a 3x2 map takes the first 6.
        if (cols is < 1 or > MaxSide || rows is < 1 or > MaxSide || tiles.Count < cols * rows)
            throw new MMMapException($"{tiles.Count} tiles don't make a map of {cols}x{rows}");
        var map = new MMMapFile(cols, rows);
        foreach (var cell in map.Coords)
            map[cell] = ReadCell(tiles[cell.Y * cols + cell.X], cell);
        return map;
    }

    private static MMMapCell ReadCell(JsonElement tile, StMMCellCord cell)
    {
        // Null means that the key is missing; a value that is no whole number throws.
        int? Get(string key) => tile.TryGetProperty(key, out var value) ? ToInt(value) : null;
        var floor = FloorInfo.Get(Get("floor") ?? throw new MMMapException($"\"floor\" not found in tile at {cell}"));
        var monster = Get("monster") ?? 0;
        var angle = (monster == 0 ? null : Get("mangle")) ?? MMMapCell.DefaultAngle;
        // A monster other than 0 wins, and the tag is then not even looked at.
        if (monster == 0 && tile.TryGetProperty("tag", out var tag) && !MonsterInfo.ParseTagID(tag.ToString(), out monster))
            throw new MMMapException($"tag \"{tag}\" not supported in tile at {cell}");
        return new(floor.ID, ObjectInfo.Get(Get("object") ?? 0).ID, monster, angle);
    }

    /// <summary>
    /// Going through the text accepts both 5 and "5", but not 5.5.
    /// </summary>
    private static int ToInt(JsonElement value) => int.TryParse(value.ToString(), out var number) ? number : throw new MMMapException($"{value} is no number");
}
