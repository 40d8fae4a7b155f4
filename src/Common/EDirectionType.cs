/*
 * Describes the four directions of a grid and how to turn, mirror and convert them to steps. Most
 * conversions look up an array with the number of the direction as index, so the enum's numbers
 * and the order in each array must change together. Diagonals are pairs of a horizontal and a
 * vertical direction. The lists are handed out as read-only spans, since their arrays are shared.
 */
using System.Numerics;

namespace Kiv.Common;

public enum EDirectionType
{
    kNone = 0,
    kLeft = 1,
    kRight = 2,
    kUp = 3,
    kDown = 4,
    /// <summary>
    /// The number of entries in the lookup arrays, not a direction. Looking it up throws an
    /// IndexOutOfRangeException.
    /// </summary>
    kMax = 5,
}

/// <summary>A direction between a horizontal and a vertical one.</summary>
public readonly record struct StDiagonal(EDirectionType Horizontal, EDirectionType Vertical)
{
    /// <summary>
    /// A default value has kNone twice and is not valid, and neither is a pair with its parts
    /// swapped.
    /// </summary>
    public bool IsValid => Horizontal.IsHorizontal() && Vertical.IsVertical();
}

public static class DirectionExtension
{
    /// <summary>
    /// The entries stand in the order none, left, right, up, down, as in the arrays below.
    /// </summary>
    private static readonly EDirectionType[] OppositeCache =
        [EDirectionType.kNone, EDirectionType.kRight, EDirectionType.kLeft, EDirectionType.kDown, EDirectionType.kUp];

    private static readonly EDirectionType[] SymmetricCache =
        [EDirectionType.kNone, EDirectionType.kDown, EDirectionType.kUp, EDirectionType.kRight, EDirectionType.kLeft];

    /// <summary>
    /// Clockwise: left becomes up, up becomes right, right becomes down, and down becomes left.
    /// </summary>
    private static readonly EDirectionType[] RotateRightCache =
        [EDirectionType.kNone, EDirectionType.kUp, EDirectionType.kDown, EDirectionType.kRight, EDirectionType.kLeft];

    /// <summary>
    /// Y grows upwards, so up is (0, 1). No direction gives no step.
    /// </summary>
    private static readonly StCellCoord[] CoordCache = [new(0, 0), new(-1, 0), new(1, 0), new(0, 1), new(0, -1)];

    private static readonly EDirectionType[] Four =
        [EDirectionType.kDown, EDirectionType.kUp, EDirectionType.kLeft, EDirectionType.kRight];

    private static readonly EDirectionType[] HorizontalPair = [EDirectionType.kLeft, EDirectionType.kRight];
    private static readonly EDirectionType[] VerticalPair = [EDirectionType.kUp, EDirectionType.kDown];

    /// <summary>Down, up, left and right, in the order in which water leaves a bubble.</summary>
    public static ReadOnlySpan<EDirectionType> FourDirections => Four;

    public static ReadOnlySpan<EDirectionType> Horizontals => HorizontalPair;

    public static ReadOnlySpan<EDirectionType> Verticals => VerticalPair;

    public static EDirectionType Opposite(this EDirectionType direction) => OppositeCache[(int)direction];

    /// <summary>Swaps the axes: up becomes right, and left becomes down.</summary>
    public static EDirectionType Symmetric(this EDirectionType direction) => SymmetricCache[(int)direction];

    public static EDirectionType RotateRight(this EDirectionType direction) => RotateRightCache[(int)direction];

    /// <summary>
    /// Three quarter turns to the right make one to the left: left turns to up, and its opposite is
    /// down.
    /// </summary>
    public static EDirectionType RotateLeft(this EDirectionType direction) => direction.RotateRight().Opposite();

    public static StCellCoord ToCellCoord(this EDirectionType direction) => CoordCache[(int)direction];

    public static Vector2 ToVector2(this EDirectionType direction)
    {
        var step = CoordCache[(int)direction];
        return new Vector2(step.X, step.Y);
    }

    public static bool IsHorizontal(this EDirectionType direction) =>
        direction is EDirectionType.kLeft or EDirectionType.kRight;

    public static bool IsVertical(this EDirectionType direction) =>
        direction is EDirectionType.kUp or EDirectionType.kDown;

    /// <summary>Returns by how many degrees to turn a picture that points down, so that it points in this direction.</summary>
    public static float GetRotation(this EDirectionType direction) => direction switch
    {
        EDirectionType.kLeft => -90,
        EDirectionType.kRight => 90,
        EDirectionType.kUp => 180,
        _ => 0,
    };
}

public static class DiagonalExtension
{
    /// <summary>
    /// The upper two come first, and left comes before right in each row.
    /// </summary>
    private static readonly StDiagonal[] Four =
    [
        new(EDirectionType.kLeft, EDirectionType.kUp),
        new(EDirectionType.kRight, EDirectionType.kUp),
        new(EDirectionType.kLeft, EDirectionType.kDown),
        new(EDirectionType.kRight, EDirectionType.kDown),
    ];

    public static ReadOnlySpan<StDiagonal> FourDiagonal => Four;
}
