namespace Kiv.Simulation.MonsterMode;

/// <summary>Column and row; row 0 is at the bottom.</summary>
public readonly record struct StMMCellCord(int X, int Y)
{
    public static readonly StMMCellCord InvalidCoord = new(-1, -1);

    public StMMCellCord(Vector2 position) : this((int)MathF.Floor(position.X), (int)MathF.Floor(position.Y))
    {
    }

    public Vector2 Corner => new(X, Y);

    public Vector2 Center => new(X + 0.5f, Y + 0.5f);

    /// <summary>Turns the result of <see cref="GetHashCode"/> back into a cell.</summary>
    public static StMMCellCord FromHashCode(int hash) => new(hash & 0xFFFF, hash >>> 16);

    public StMMCellCord Offset(int x, int y) => new(X + x, Y + y);

    public override int GetHashCode() => Y << 16 | X & 0xFFFF;

    public override string ToString() => $"({X},{Y})";
}
