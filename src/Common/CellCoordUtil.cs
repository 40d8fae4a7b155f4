using System.Numerics;

namespace Kiv.Common;

public static class CellCoordUtil
{
    public static StCellCoord Offset(this StCellCoord cell, int dx, int dy) => new(cell.X + dx, cell.Y + dy);

    public static StCellCoord Offset(this StCellCoord cell, EDirectionType direction, int range = 1)
    {
        if (direction == EDirectionType.kNone)
            throw new ArgumentException("invalid direction: " + direction);
        var step = direction.ToCellCoord();
        return new StCellCoord(cell.X + step.X * range, cell.Y + step.Y * range);
    }

    public static StCellCoord Offset(this StCellCoord cell, StDiagonal diagonal, int repeat = 1) =>
        Offset(Offset(cell, diagonal.Horizontal, repeat), diagonal.Vertical, repeat);

    /// <summary>If a cell has just left the board, brings it back in on the opposite side.</summary>
    public static StCellCoord Wrap(StCellCoord cell, int columns, int rows) =>
        new((columns + cell.X) % columns, (rows + cell.Y) % rows);

    public static bool InArea(StCellCoord cell, int columns, int rows) =>
        (uint)cell.X < (uint)columns && (uint)cell.Y < (uint)rows;

    public static StCellCoord InvertY(StCellCoord cell, int height) => new(cell.X, height - cell.Y - 1);

    public static Vector2 ToVector2(StCellCoord cell) => new(cell.X, cell.Y);

    /// <summary>Compares the whole coordinates. The operator compares only 16 bits of each.</summary>
    public static bool Equals(StCellCoord a, StCellCoord b) => a.X == b.X && a.Y == b.Y;

    /// <summary>
    /// Returns the main direction from one cell to another. If it is halfway between two directions, the vertical one counts.
    /// </summary>
    public static EDirectionType CalcDirectinType(StCellCoord from, StCellCoord to)
    {
        var d = to - from;
        if (Math.Abs(d.Y) < Math.Abs(d.X))
            return d.X < 0 ? EDirectionType.kLeft : EDirectionType.kRight;
        return d.Y < 0 ? EDirectionType.kDown : EDirectionType.kUp;
    }

    /// <summary>Returns the cell that a player is about to enter if they move in the direction <paramref name="toward"/>.</summary>
    public static StCellCoord CalculateNextCellCoord(Vector2 position, EDirectionType toward, float colliderSize) =>
        new(position + toward.ToVector2() * (0.1f + colliderSize * 0.5f));

    /// <summary>
    /// Adds the cells that a square touches. It checks only the cell of the position and the cells to the right,
    /// above, and above to the right.
    /// </summary>
    public static void FromCollision(Vector2 position, Vector2 centerOffset, float size, List<StCellCoord> result)
    {
        var cell = new StCellCoord(position);
        float half = size * 0.5f;
        float x = centerOffset.X + (position.X - cell.X);
        float y = centerOffset.Y + (position.Y - cell.Y);
        if (x - half < 1)
            AddColumn(cell.X);
        if (x + half >= 1)
            AddColumn(cell.X + 1);

        void AddColumn(int column)
        {
            if (y - half < 1)
                result.Add(new StCellCoord(column, cell.Y));
            if (y + half >= 1)
                result.Add(new StCellCoord(column, cell.Y + 1));
        }
    }
}
