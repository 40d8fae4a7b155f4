/*
 * Numbers connected cells by flood fill. Find starts a group at each matching cell that has no
 * number yet and spreads it in four directions, so cells that touch only at a corner don't join.
 * The indexer reads the result, which stays as it was until Find runs again.
 */
using Kiv.Common;
using Kiv.Simulation.Board;
using Kiv.Simulation.World;

namespace Kiv.Client.View.Map;

/// <summary>Neighbouring cells that hold the same kind of thing, such as one bush or one roof. Groups count from 0.</summary>
public sealed class CellGroups(GameCore core, Func<TileObjectBase, bool> belongs)
{
    public const int None = -1;

    private readonly int[] _groups = new int[core.Width * core.Height];
    private readonly Stack<StCellCoord> _waiting = [];

    public int Count { get; private set; }

    /// <summary>
    /// Until Find has run, cells on the board read 0 rather than None.
    /// </summary>
    public int this[StCellCoord cell] => core.InBounds(cell) ? _groups[cell.X + cell.Y * core.Width] : None;

    public void Find()
    {
        Array.Fill(_groups, None);
        Count = 0;
        foreach (var tile in core.AllTiles)
        {
            if (!IsNew(tile))
                continue;
            _waiting.Push(tile.Coordinate);
            while (_waiting.TryPop(out var cell))
            {
                // A cell may be waiting twice, pushed by two neighbours, but it then just gets the
                // same number again.
                _groups[cell.X + cell.Y * core.Width] = Count;
                foreach (var direction in DirectionExtension.FourDirections)
                    if (core.TileAt(cell + direction.ToCellCoord()) is { } next && IsNew(next))
                        _waiting.Push(next.Coordinate);
            }
            Count++;
        }
    }

    private bool IsNew(Tile tile)
    {
        if (this[tile.Coordinate] != None)
            return false;
        foreach (var tileObject in tile.ObjectCaches)
            if (belongs(tileObject))
                return true;
        return false;
    }
}
