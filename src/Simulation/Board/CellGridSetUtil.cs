namespace Kiv.Simulation.Board;

public static class CellGridSetUtil
{
    /// <summary>Whether the set contains the side that faces this direction.</summary>
    public static bool Contains(this ECellGridSet sides, EDirectionType direction) =>
        direction is > EDirectionType.kNone and < EDirectionType.kMax && ((int)sides & (1 << ((int)direction - 1))) != 0;
}
