namespace Kiv.Simulation.Board;

/// <summary>Groups neighbouring cells that hold the same kind of thing, such as one bush or one roof. Groups count from 0.</summary>
/// <param name="joins">Says which of the things form groups with their neighbours. Each of the rest is a group of its own.
/// Without this, all join.</param>
public sealed class CellGroups(GameCore core, Func<TileObjectBase, bool> belongs, Func<TileObjectBase, bool>? joins = null)
{
    public const int None = -1;

    private readonly int[] _groups = new int[core.Width * core.Height];
    private readonly Stack<StCellCoord> _waiting = [];

    public int Count { get; private set; }

    public int this[StCellCoord cell] => core.InBounds(cell) ? _groups[cell.X + cell.Y * core.Width] : None;

    public void Find()
    {
        Array.Fill(_groups, None);
        Count = 0;
        foreach (var tile in core.AllTiles)
        {
            if (!IsNew(tile, belongs))
                continue;
            var spreads = IsNew(tile, joins ?? belongs);
            _waiting.Push(tile.Coordinate);
            while (_waiting.TryPop(out var cell))
            {
                _groups[cell.X + cell.Y * core.Width] = Count;
                foreach (var direction in DirectionExtension.FourDirections)
                    if (spreads && core.TileAt(cell + direction.ToCellCoord()) is { } next && IsNew(next, joins ?? belongs))
                        _waiting.Push(next.Coordinate);
            }
            Count++;
        }
    }

    private bool IsNew(Tile tile, Func<TileObjectBase, bool> fits)
    {
        if (this[tile.Coordinate] != None)
            return false;
        foreach (var tileObject in tile.ObjectCaches)
            if (fits(tileObject))
                return true;
        return false;
    }
}
