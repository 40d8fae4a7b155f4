

namespace Kiv.Client.Match;

/// <summary>
/// The drawing order of a match as z values; smaller values are in front. Each row of the board takes up three units, so things in lower
/// rows cover those in the rows above. Boards can be up to 64 cells high.
/// </summary>
public static class Depth
{
    public const float Row = 3;

    /// <summary>The sea, the beach and the hedge around the board.</summary>
    public const float Scenery = 384;

    public const float Light = 191.9f;

    /// <summary>The marks for danger and everything else that is painted on the floor.</summary>
    public const float Marks = 191.7f;

    /// <summary>The water of bubbles. All its layers have the same depth, so the sorting order separates them.</summary>
    public const float Water = 191.5f;

    /// <summary>The area outside the safe zone. It covers the floor and everything that is painted on it.</summary>
    public const float Field = 191.3f;

    /// <summary>The marks for danger on cells that will be flooded next.</summary>
    public const float TideMarks = 191.2f;

    /// <summary>Things that fly above all rows of the board.</summary>
    public const float Air = -1;

    /// <summary>Fog that covers the board, but not the names of visible players.</summary>
    public const float Fog = -15;

    /// <summary>Names and signs, in front of everything on the board.</summary>
    public const float Signs = -20;

    /// <summary>The frame around the visible part of a large board.</summary>
    public const float Frame = -30;

    public static float Floor(int row) => Row * (row + 64);

    /// <summary>The depth of blocks, boxes, bushes and items.</summary>
    public static float Object(int row) => Row * row - 0.1f;

    public static float Bubble(int row) => Row * row - 0.15f;

    /// <summary>The depth of colours that lie on a cell and its objects, but not on players.</summary>
    public static float Cover(int row) => Row * row - 0.2f;

    /// <summary>The depth of effects in a cell, in front of everything else in this cell.</summary>
    public static float Effect(int row) => Row * row - 1;

    /// <summary>The depth of a player. Players cover the bubbles and blocks in their row until they have almost left it upwards.</summary>
    public static float Walker(float y)
    {
        var row = MathF.Floor(y);
        return Row * row - 1 + (y - row);
    }
}
