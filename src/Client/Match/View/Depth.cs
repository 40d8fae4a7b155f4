

namespace Kiv.Client.Match;

/// <summary>
/// The order of drawing in a match, as z: smaller is in front. A row of the board is three units deep, so what stands
/// further down covers what stands behind it. Boards are at most 64 cells high.
/// </summary>
public static class Depth
{
    public const float Row = 3;

    /// <summary>Sea, beach and hedge round the board.</summary>
    public const float Scenery = 384;

    public const float Light = 191.9f;

    /// <summary>Danger marks and everything else painted on the floor.</summary>
    public const float Marks = 191.7f;

    /// <summary>Lines of water. Their layers are told apart by the sorting order.</summary>
    public const float Water = 191.5f;

    /// <summary>The closed part of a field lies over the floor and all that is painted on it.</summary>
    public const float Field = 191.3f;

    /// <summary>Things in the air, above all rows.</summary>
    public const float Air = -1;

    /// <summary>Over the board, below the names of those who are still seen.</summary>
    public const float Fog = -15;

    /// <summary>Names and signs, above everything on the board.</summary>
    public const float Signs = -20;

    public static float Floor(int row) => Row * (row + 64);

    /// <summary>Blocks, boxes, bushes and items.</summary>
    public static float Object(int row) => Row * row - 0.1f;

    public static float Bubble(int row) => Row * row - 0.15f;

    /// <summary>What happens in a cell, in front of all that stands there.</summary>
    public static float Effect(int row) => Row * row - 1;

    /// <summary>Walkers hide the bubbles and blocks of their row until they are about to leave it upwards.</summary>
    public static float Walker(float y)
    {
        var row = MathF.Floor(y);
        return Row * row - 1 + (y - row);
    }
}
