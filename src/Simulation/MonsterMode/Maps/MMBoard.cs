namespace Kiv.Simulation.MonsterMode;

public readonly record struct MMTile(bool IsBlock, bool IsPond, Vector2 AddSpeed);

/// <summary>The obstacles that a body can pass through or over.</summary>
[Flags]
public enum EMMPassage { None = 0, Blocks = 1, Water = 2, All = Blocks | Water }

/// <summary>The cells of a stage: where somebody can stand, the ways between cells, and the currents.</summary>
public sealed partial class MMBoard
{
    private const float COORD_CROSS_VALUE = -0.00001f;
    private const int MaxCrossings = 16;

    private static readonly (int X, int Y)[] Sides = [(-1, 0), (1, 0), (0, -1), (0, 1), (-1, -1), (-1, 1), (1, -1), (1, 1)];

    private readonly MMTile[,] _tiles;

    public MMBoard(MMMapFile map)
    {
        (Width, Height) = (map.Cols, map.Rows);
        _tiles = new MMTile[Width, Height];
        Cells = [.. map.Coords];
        foreach (var cell in Cells)
        {
            var (floor, thing) = (FloorInfo.Get(map[cell].Floor), ObjectInfo.Get(map[cell].Object));
            _tiles[cell.X, cell.Y] = new(thing is { ID: not 0, CanPass: false }, floor.IsPool, thing.AddSpeed);
        }
    }

    public int Width { get; }

    public int Height { get; }

    public IReadOnlyList<StMMCellCord> Cells { get; }

    /// <summary>The cell in the right wall through which the hero leaves. The stairs are in the next cell.</summary>
    public StMMCellCord Corridor => new(Width, Height / 2);

    /// <summary>Cells outside the board count as plain floor.</summary>
    public MMTile this[StMMCellCord cell] => Contains(cell) ? _tiles[cell.X, cell.Y] : default;

    public bool Contains(StMMCellCord cell) => (uint)cell.X < Width && (uint)cell.Y < Height;

    public bool IsPassable(StMMCellCord cell, EMMPassage passage) =>
        Contains(cell) && _tiles[cell.X, cell.Y] is var tile
        && (!tile.IsBlock || (passage & EMMPassage.Blocks) != 0) && (!tile.IsPond || (passage & EMMPassage.Water) != 0);

    /// <summary>Returns up to eight neighbours. A diagonal step is possible only if it doesn't touch an obstacle beside it.</summary>
    public IEnumerable<StMMCellCord> GetNeighbours(StMMCellCord cell, EMMPassage passage)
    {
        foreach (var (x, y) in Sides)
            if (CanStep(cell, x, y, passage))
                yield return cell.Offset(x, y);
    }

    /// <summary>Returns the path with its first and its last cell. It is empty if there is no way.</summary>
    public List<StMMCellCord> GetShortestPath(StMMCellCord from, StMMCellCord to, EMMPassage passage)
    {
        if (!IsPassable(to, passage) || Search(from, to, passage) is var parents && parents[to.X, to.Y] == null)
            return [];
        List<StMMCellCord> path = [to];
        while (path[^1] != from)
            path.Add(parents[path[^1].X, path[^1].Y]!.Value);
        path.Reverse();
        return path;
    }

    public List<StMMCellCord> GetReachable(StMMCellCord from, EMMPassage passage)
    {
        var parents = Search(from, StMMCellCord.InvalidCoord, passage);
        return [.. Cells.Where(cell => parents[cell.X, cell.Y] != null)];
    }

    /// <summary>Returns where a body gets with this velocity and the currents on its way. Obstacles don't count.</summary>
    public Vector2 CalcMovePos(Vector2 position, Vector2 moveDeltaPerSec, float timeDelta)
    {
        // Two opposite currents would push a body to and fro for ever, so the number of cells is limited.
        for (var i = 0; i < MaxCrossings && timeDelta > 1e-6f; i++)
        {
            var cell = new StMMCellCord(position);
            var velocity = moveDeltaPerSec + this[cell].AddSpeed;
            var timeX = TimeToEdge(position.X, cell.X, velocity.X);
            var timeY = TimeToEdge(position.Y, cell.Y, velocity.Y);
            var time = Math.Min(timeX, timeY);
            if (time >= timeDelta)
                return position + velocity * timeDelta;
            position += velocity * time;
            if (timeX <= timeY)
                position.X = cell.X + (velocity.X > 0 ? 1 : COORD_CROSS_VALUE);
            else
                position.Y = cell.Y + (velocity.Y > 0 ? 1 : COORD_CROSS_VALUE);
            timeDelta -= time;
        }
        return position;
    }

    private static float TimeToEdge(float at, int cell, float speed) => speed == 0 ? float.PositiveInfinity : (cell + (speed > 0 ? 1 : 0) - at) / speed;

    private bool CanStep(StMMCellCord cell, int x, int y, EMMPassage passage) =>
        IsPassable(cell.Offset(x, y), passage) && (x == 0 || y == 0 || IsPassable(cell.Offset(x, 0), passage) && IsPassable(cell.Offset(0, y), passage));

    /// <summary>Returns, for each cell that was reached, the cell before it on the path.</summary>
    private StMMCellCord?[,] Search(StMMCellCord from, StMMCellCord to, EMMPassage passage)
    {
        var parents = new StMMCellCord?[Width, Height];
        if (!IsPassable(from, passage))
            return parents;
        parents[from.X, from.Y] = from;
        var queue = new Queue<StMMCellCord>([from]);
        while (queue.TryDequeue(out var cell) && cell != to)
            foreach (var (x, y) in Sides)
                if (CanStep(cell, x, y, passage) && parents[cell.X + x, cell.Y + y] == null)
                {
                    parents[cell.X + x, cell.Y + y] = cell;
                    queue.Enqueue(cell.Offset(x, y));
                }
        return parents;
    }
}
