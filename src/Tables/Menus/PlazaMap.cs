using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;
using Kiv.Common;

namespace Kiv.Tables.Menus;

/// <summary>The map file of a plaza. The client and the server both read it. The tiles are listed row by row, from the front.</summary>
public sealed record PlazaMap(int Rows, int Cols, PlazaMap.TileInfo[] Tiles)
{
    /// <summary>
    /// The number of an action has two parts. The high bits are the kind of board. The low bits are the new value of a cell, or
    /// say that stones are turned over.
    /// </summary>
    public const int GoID = 0, CheckerID = 0x10000000, Empty = 0, Black = 1, White = 2, Flip = 3;
    public const int CellsPerWord = 16;

    public static IReadOnlyList<int> Boards { get; } = [GoID, CheckerID];

    public IEnumerable<StCellCoord> Coords => Enumerable.Range(0, Tiles.Length).Select(index => new StCellCoord(index % Cols, index / Cols));

    public TileInfo? this[StCellCoord cell] => cell.X >= 0 && cell.X < Cols && cell.Y >= 0 && cell.Y < Rows ? Tiles[IndexOf(cell)] : null;

    /// <summary>Returns null if the row or the file is missing, or if the file isn't complete.</summary>
    public static PlazaMap? Load(int mapID)
    {
        if (PlazaTable.GetTableRow(mapID) is not { } row || DataTableLoader.Instance.Texts.Read($"plaza/map/{row.JsonPath}") is not { } file)
            return null;
        try
        {
            var map = JsonSerializer.Deserialize<PlazaMap>(file, JsonSerializerOptions.Web);
            return map is { Rows: > 0, Cols: > 0, Tiles: not null } && map.Tiles.Length == map.Rows * map.Cols ? map : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>Returns the value of a cell. There are two bits for each cell of the map.</summary>
    public static int ValueAt(IReadOnlyList<int> board, int index) => (board[index / CellsPerWord] >> (2 * (index % CellsPerWord))) & 3;

    public int IndexOf(StCellCoord cell) => cell.Y * Cols + cell.X;

    public bool CanPass(Vector2 position) => position is { X: >= 0 and < 1000, Y: >= 0 and < 1000 } && this[new StCellCoord(position)] is { CanPass: true };

    public Vector2 RandomPassPosition(Random random) => Pick(random, static tile => tile.CanPass) ?? default;

    public Vector2 RandomStartingPosition(Random random) => Pick(random, static tile => tile.Starting) ?? RandomPassPosition(random);

    /// <summary>
    /// Returns a random place for a computer player. It isn't on a board, where they would hide the stones, and
    /// not where other players arrive.
    /// </summary>
    public Vector2 RandomStrollPosition(Random random) =>
        Pick(random, static tile => tile is { CanPass: true, Starting: false, BoardID: null }) ?? RandomPassPosition(random);

    /// <summary>Returns the nearest place beside the boards, for a player who has to step aside.</summary>
    public Vector2 NearestOffBoards(StCellCoord from) => Coords.Where(cell => this[cell] is { CanPass: true, BoardID: null })
        .MinBy(cell => StCellCoord.CalcBetweenCellCount(cell, from)).Center;

    private Vector2? Pick(Random random, Func<TileInfo, bool> suits) =>
        Coords.Where(cell => suits(this[cell]!)).ToList() is [_, ..] cells ? cells[random.Next(cells.Count)].Center : null;

    public sealed record TileInfo(JsonElement Floor, string? Object, [property: JsonPropertyName("can_pass")] bool CanPass = true, bool Starting = false)
    {
        /// <summary>The templates of the floor, from the lowest. A value that isn't a list is ignored.</summary>
        public IEnumerable<string> Floors => Floor.ValueKind == JsonValueKind.Array ? Floor.EnumerateArray().Select(static name => $"{name}") : [];

        /// <summary>Whether the object is furniture, which faces in a direction.</summary>
        public bool IsFixture => Object is [.., '@', _];

        public int? BoardID => Object switch { "go_stone" => GoID, "checker_stone" => CheckerID, _ => null };
    }
}
