namespace Kiv.Simulation.World;

/// <summary>Whether players can get through a cell.</summary>
public abstract partial class GameCore
{
    // The answers are kept for a tick. So the first answer for a cell counts until the next tick, even if the board changes.
    private PassageAnswer[] _passageAnswers = [];
    private uint _passageTick;

    public bool CanMoveThroughTile(StCellCoord cell, bool inTheAir, bool ignoreBubble, out TileObjectBase? obstacle)
    {
        obstacle = null;
        if (!InBounds(cell))
            return false;
        int index = cell.X + cell.Y * Width;
        ref var answer = ref _passageAnswers[index * 2 + (inTheAir ? 1 : 0)];
        if (answer.Tick != _passageTick)
        {
            bool canMove = _tiles[index].CanMoveThrough(inTheAir, out var found);
            answer = new PassageAnswer(_passageTick, canMove, found);
        }
        obstacle = answer.Obstacle;
        return answer.CanMove || (ignoreBubble && obstacle is Bubble);
    }

    /// <summary>
    /// Whether a player can enter the cell in this direction. Flying players also need the side to be open on the ground.
    /// </summary>
    public bool CanMoveToCoord(StCellCoord to, EDirectionType direction, bool inTheAir) =>
        TileAt(to) is { } tile
        && direction is > EDirectionType.kNone and < EDirectionType.kMax
        && (tile.OpenGround & Tile.EntrySide(direction)) != 0
        && CanMoveThroughTile(to, inTheAir, ignoreBubble: false, out _);

    private void ClearMoveThroughCache() => _passageTick++;

    private readonly record struct PassageAnswer(uint Tick, bool CanMove, TileObjectBase? Obstacle);
}
