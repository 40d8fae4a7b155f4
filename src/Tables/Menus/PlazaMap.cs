using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;
using Kiv.Common;

namespace Kiv.Tables.Menus;

/// <summary>The file of a plaza, which client and server both read. Its tiles go row by row, from the nearest.</summary>
public sealed record PlazaMap(int Rows, int Cols, PlazaMap.TileInfo[] Tiles)
{
    /// <summary>The high bits of an action's data name the kind of board; the low ones are a cell's value, or a flip.</summary>
    public const int GoID = 0, CheckerID = 0x10000000, Empty = 0, Black = 1, White = 2, Flip = 3;
    public const int CellsPerWord = 16;

    public static IReadOnlyList<int> Boards { get; } = [GoID, CheckerID];

    public IEnumerable<StCellCoord> Coords => Enumerable.Range(0, Tiles.Length).Select(index => new StCellCoord(index % Cols, index / Cols));

    public TileInfo? this[StCellCoord cell] => cell.X >= 0 && cell.X < Cols && cell.Y >= 0 && cell.Y < Rows ? Tiles[IndexOf(cell)] : null;

    /// <summary>Null when the row or the file is missing, or the file is no whole map.</summary>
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

    /// <summary>A board holds two bits for each cell of the whole map.</summary>
    public static int ValueAt(IReadOnlyList<int> board, int index) => (board[index / CellsPerWord] >> (2 * (index % CellsPerWord))) & 3;

    public int IndexOf(StCellCoord cell) => cell.Y * Cols + cell.X;

    public bool CanPass(Vector2 position) => position is { X: >= 0 and < 1000, Y: >= 0 and < 1000 } && this[new StCellCoord(position)] is { CanPass: true };

    public Vector2 RandomPassPosition(Random random) => Pick(random, static tile => tile.CanPass) ?? default;

    public Vector2 RandomStartingPosition(Random random) => Pick(random, static tile => tile.Starting) ?? RandomPassPosition(random);

    /// <summary>For computer players. They keep off the boards, where they would hide the stones, and off the places where somebody may arrive.</summary>
    public Vector2 RandomStrollPosition(Random random) =>
        Pick(random, static tile => tile is { CanPass: true, Starting: false, BoardID: null }) ?? RandomPassPosition(random);

    /// <summary>Where a player steps aside from a board.</summary>
    public Vector2 NearestOffBoards(StCellCoord from) => Coords.Where(cell => this[cell] is { CanPass: true, BoardID: null })
        .MinBy(cell => StCellCoord.CalcBetweenCellCount(cell, from)).Center;

    private Vector2? Pick(Random random, Func<TileInfo, bool> suits) =>
        Coords.Where(cell => suits(this[cell]!)).ToList() is [_, ..] cells ? cells[random.Next(cells.Count)].Center : null;

    public sealed record TileInfo(string[]? Floor, string? Object, [property: JsonPropertyName("can_pass")] bool CanPass = true, bool Starting = false)
    {
        public int? BoardID => Object switch { "go_stone" => GoID, "checker_stone" => CheckerID, _ => null };
    }
}
