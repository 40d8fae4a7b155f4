using System.Numerics;

namespace Kiv.Common;

/// <summary>A cell of the finer grid in which paths are searched. Five of them are as wide as one cell of the board.</summary>
public readonly record struct StPathCellCoord(int X, int Y)
{
    public const int PerCell = 5;

    public StPathCellCoord(Vector2 position)
        : this((int)MathF.Floor(position.X * PerCell), (int)MathF.Floor(position.Y * PerCell))
    {
    }

    public static StPathCellCoord FromHash(int hash) => new((short)hash, hash >> 16);

    public StPathCellCoord Offset(EDirectionType direction, int range = 1)
    {
        var step = direction.ToCellCoord();
        return new StPathCellCoord(X + step.X * range, Y + step.Y * range);
    }

    /// <summary>Returns the position of the lower left corner on the board.</summary>
    public Vector2 ToVector2() => new((float)X / PerCell, (float)Y / PerCell);

    public override int GetHashCode() => (Y << 16) | (X & 0xFFFF);

    public override string ToString() => $"[PathCellCoord({X},{Y})]";
}
