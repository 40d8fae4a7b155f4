using System.Numerics;

namespace Kiv.Client.Match;

/// <summary>How much of a board is seen, and how near to its edges the camera goes. The canvas is the interface's, 1280x720 or more.</summary>
public static class CameraSize
{
    // In units of the canvas: the room of the interface at each side, and of the clock, the scores and the faces above, whose gauges hang a little lower.
    public const float SidePanels = 160;
    public const float ClockRow = 56;
    public const float ScoreGauges = 20;
    public const float ClockRowWidth = 700;

    /// <summary>At the end of a match, the room of headline and scores above, and of the players' table below.</summary>
    public const float VerdictRow = 205;
    public const float TableRow = 250;

    /// <summary>A board whose cells would be smaller than this on the canvas is seen in parts. One of 15x13 just fits.</summary>
    private const float SmallestCell = 47;
    private const int Margin = 2;

    // In cells: for the heads in the top row, and the hedge below the last.
    private const float Above = 0.55f;
    private const float Below = 0.3f;

    /// <summary>Half the height of the view that shows a board of that size with room at its sides.</summary>
    public static float HalfHeight(float aspect, int width, int height)
    {
        aspect = aspect < 1 ? 1 / aspect : aspect;
        var shape = GameHelper.GetScreenType(aspect) switch
        {
            GameHelper.EScreenType.kOver1609 or GameHelper.EScreenType.k1609 => 16 / 9f,
            GameHelper.EScreenType.kFrom1610To1609 or GameHelper.EScreenType.k1610 => 16 / 10f,
            _ => aspect,
        };
        var side = MathF.Max(Margin, MathF.Ceiling((height * shape - width) / 2) + 1);
        return (width + 2 * side) / shape / 2;
    }

    /// <summary>Half the height of the closest view in which the interface covers nothing of the board.</summary>
    public static float WholeHalfHeight(Vector2 canvas, Vector2 board) => canvas.Y / CellOfWhole(canvas, board) / 2;

    /// <summary>Whether the whole board is large enough to play on.</summary>
    public static bool FitsWhole(Vector2 canvas, Vector2 board) => CellOfWhole(canvas, board) >= SmallestCell;

    /// <summary>
    /// The point nearest to the wished one from which no more is seen beyond the board than the interface needs. A board smaller than
    /// the view stands in its middle.
    /// </summary>
    public static Vector2 Within(Vector2 point, Vector2 board, Vector2 canvas, float halfHeight, float topRow = ClockRow, float bottomRow = 0)
    {
        var unit = 2 * halfHeight / canvas.Y;
        return new Vector2(
            Clamp(point.X, -SidePanels * unit, board.X + SidePanels * unit, canvas.X * unit / 2),
            Clamp(point.Y, -Below - bottomRow * unit, board.Y + Above + topRow * unit, halfHeight));
    }

    private static float CellOfWhole(Vector2 canvas, Vector2 board) =>
        MathF.Min((canvas.X - 2 * SidePanels) / board.X, (canvas.Y - ClockRow) / (board.Y + Above + Below));

    private static float Clamp(float at, float low, float high, float half) =>
        2 * half >= high - low ? (low + high) / 2 : Math.Clamp(at, low + half, high - half);
}
