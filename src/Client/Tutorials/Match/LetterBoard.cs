using System.Text.Json;
using System.Text.Json.Nodes;
using Kiv.Simulation.World;

namespace Kiv.Client.Tutorials;

/// <summary>A board that is written as letters; the last line is row 0. The letters are explained in docs/tutorials.md.</summary>
public sealed class LetterBoard
{
    private const int Motifs = 7;

    private static readonly Dictionary<char, string> Objects = new()
    {
        ['#'] = "rock", ['~'] = "edge", ['x'] = "box", ['X'] = "crate", ['o'] = "log", ['b'] = "bush",
        ['\''] = "pipe_up", [','] = "pipe_down", ['('] = "pipe_left", [')'] = "pipe_right",
    };

    private static readonly Dictionary<char, string> Surfaces = new()
    {
        ['^'] = "flow_up", ['v'] = "flow_down", ['<'] = "flow_left", ['>'] = "flow_right", ['i'] = "ice",
    };

    private static readonly Dictionary<char, int> Items = new() { ['+'] = 3009, ['!'] = 3010, ['*'] = 3011, ['m'] = 3051, ['M'] = 3062, ['F'] = 3061 };

    private readonly JsonArray _tiles = [];
    private readonly int _width;

    /// <param name="theme">The theme is forest, beach or sea.</param>
    public LetterBoard(string theme, string letters)
    {
        var rows = letters.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
        _width = rows[0].Length;
        Map = new() { ["theme"] = theme, ["rows"] = rows.Length, ["cols"] = _width, ["tiles"] = _tiles, ["content"] = Content };
        for (var y = 0; y < rows.Length; y++)
        {
            if (rows[^(y + 1)].Length != _width)
                throw new ArgumentException($"Row {y} of the board isn't {_width} cells wide.", nameof(letters));
            for (var x = 0; x < _width; x++)
                Lay((x, y), rows[^(y + 1)][x]);
        }
    }

    private LetterBoard(JsonObject map) => (Map, _tiles, _width) = (map, map["tiles"]!.AsArray(), (int)map["cols"]!);

    /// <summary>The board in the format of a map file. Use it for everything that has no letter.</summary>
    public JsonObject Map { get; }

    public JsonObject Content { get; } = [];

    /// <summary>Reads a board from a map file. Use one for a board whose picture players see.</summary>
    public static LetterBoard Load(string mapName) =>
        new(JsonNode.Parse(((ITextSource)Host.Current.Resources).Read(GameMapManager.GetMapFilePath(mapName)))!.AsObject());

    /// <param name="key">The key of the object in the table of map objects.</param>
    public void Put(StCellCoord cell, string key, string tag = "") =>
        TileAt(cell)["objects"] = new JsonArray(new JsonObject { ["key"] = key, ["tag"] = tag });

    public JsonElement ToJson() => JsonElement.Parse(Map.ToJsonString());

    private static void Add(JsonObject parent, string list, StCellCoord cell, string name, int value) =>
        (parent[list] ??= new JsonArray()).AsArray().Add((JsonNode)new JsonObject { ["col"] = cell.X, ["row"] = cell.Y, [name] = value });

    private JsonNode TileAt(StCellCoord cell) => _tiles[cell.X + cell.Y * _width]!;

    private void Lay(StCellCoord cell, char letter)
    {
        var scatter = cell.X * 7 + cell.Y * 13 + cell.X * cell.Y;
        var tile = new JsonObject { ["visual"] = ((cell.X + cell.Y) % 2 == 0 ? "floor_a" : "floor_b") + (scatter % 5 == 0 ? $"_{2 + scatter % Motifs}" : "") };
        _tiles.Add((JsonNode)tile);
        if (Objects.TryGetValue(letter, out var key))
            Put(cell, key);
        else if (Surfaces.TryGetValue(letter, out var surface))
            (tile["surface"], tile["visual"]) = (surface, surface);
        else if (Items.TryGetValue(letter, out var item))
            Add(Map, "items", cell, "item_id", item);
        else if (letter is 'P' or 'Q')
            Add(Content, "basements", cell, "team", letter - 'P');
        else if (letter is '@' or '&')
            tile["warp_group"] = letter == '@' ? 0 : 1;
        else if (letter is >= '1' and <= '8')
            (tile["starting"], tile["starting_group"]) = (true, letter - '1');
        else if (letter != '.')
            throw new ArgumentException($"'{letter}' at {cell} means nothing on a board.", nameof(letter));
    }
}
