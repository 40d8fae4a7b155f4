using System.Numerics;

namespace Kiv.Common;

/// <summary>
/// A cell of the board; X grows to the right and Y upwards. Comparisons and hash codes use only 16 bits of each coordinate.
/// </summary>
public readonly struct StCellCoord(int x, int y) : IEquatable<StCellCoord>
{
    public static readonly StCellCoord InvalidCoord = new(-1, -1);

    public readonly int X = x;
    public readonly int Y = y;

    public StCellCoord(Vector2 position)
        : this((int)MathF.Floor(position.X), (int)MathF.Floor(position.Y))
    {
    }

    public StCellCoord(uint x, uint y)
        : this((int)x, (int)y)
    {
    }

    public Vector2 Center => new(X + 0.5f, Y + 0.5f);

    public static StCellCoord FromHash(int hash) => new((short)hash, hash >> 16);

    public static implicit operator StCellCoord((int X, int Y) cell) => new(cell.X, cell.Y);

    public static bool operator ==(StCellCoord a, StCellCoord b) => a.GetHashCode() == b.GetHashCode();

    public static bool operator !=(StCellCoord a, StCellCoord b) => a.GetHashCode() != b.GetHashCode();

    public static StCellCoord operator +(StCellCoord a, StCellCoord b) => new(a.X + b.X, a.Y + b.Y);

    public static StCellCoord operator -(StCellCoord a, StCellCoord b) => new(a.X - b.X, a.Y - b.Y);

    /// <summary>Adds the whole cells of the vector. Fractions are cut off.</summary>
    public static StCellCoord operator +(StCellCoord a, Vector2 b) => new(a.X + (int)b.X, a.Y + (int)b.Y);

    /// <summary>Returns the number of steps between two cells. A diagonal step counts as one.</summary>
    public static int CalcDistanceCoord(StCellCoord a, StCellCoord b) =>
        Math.Max(Math.Abs(a.X - b.X), Math.Abs(a.Y - b.Y));

    /// <summary>Returns the number of steps between two cells, without diagonal steps.</summary>
    public static int CalcBetweenCellCount(StCellCoord a, StCellCoord b) =>
        Math.Abs(a.X - b.X) + Math.Abs(a.Y - b.Y);

    public bool Equals(StCellCoord other) => this == other;

    public override bool Equals(object? obj) => obj is StCellCoord other && CellCoordUtil.Equals(this, other);

    public override int GetHashCode() => (Y << 16) | (X & 0xFFFF);

    public override string ToString() => $"[CellCoord({X},{Y})]";
}
