using System.Numerics;

namespace Kiv.Client.Match;

/// <summary>
/// Calculates how much of the board the camera shows and how close it may get to the edges of the board. The canvas is the area of the
/// interface, which measures at least 1280x720 units.
/// </summary>
public static class CameraSize
{
    // The space that the interface needs, in units of the canvas: the panels at each side, the line of hints at the bottom, and the row at
    // the top with the clock, the scores and the portraits. The gauges hang below this row, and a line of news is below them.
    public const float SidePanels = 160;
    public const float HintRow = 38;
    public const float ClockRow = 56;
    public const float ScoreGauges = 20;
    private const float NewsLine = 28;
    private const float TopRows = ClockRow + ScoreGauges + NewsLine;

    /// <summary>From the top of the screen to the frame's coast. The teams' gauges are above it.</summary>
    public const float FrameTop = 68;
    public const float ClockRowWidth = 700;

    /// <summary>From the left edge of the screen to the end of the card with the goal, and half a name beyond it.</summary>
    public const float GoalWidth = 300;

    /// <summary>
    /// If the cells of the whole board would be smaller than this, the camera shows only a part of the board. A board of 15x12 cells is
    /// just small enough to be shown whole.
    /// </summary>
    private const float SmallestCell = 46;
    private const int Margin = 2;

    /// <summary>Returns half the height of the view that shows a board of this size with some space at its sides.</summary>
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

    /// <summary>
    /// Returns half the height of the smallest view that shows the whole board without the interface covering any part of it.
    /// </summary>
    public static float WholeHalfHeight(Vector2 canvas, Vector2 board) => canvas.Y / CellOfWhole(canvas, board) / 2;

    /// <summary>How many times higher the screen is than the part of it that the panels leave free.</summary>
    public static float AroundWindow(Vector2 canvas) => canvas.Y / (canvas.Y - FrameTop - HintRow);

    /// <summary>Whether the cells are still large enough to play if the camera shows the whole board.</summary>
    public static bool FitsWhole(Vector2 canvas, Vector2 board) => CellOfWhole(canvas, board) >= SmallestCell;

    /// <summary>
    /// Moves the point so that the camera shows no more of the area outside the board than the interface covers. If the board is smaller
    /// than the view, the result is its middle.
    /// </summary>
    /// <param name="shore">How much more of this area may be visible, in cells.</param>
    /// <param name="table">
    /// How much more the result covers at the right and at the bottom, in units of the canvas. The point is in the middle of what is left.
    /// </param>
    public static Vector2 Within(Vector2 point, Vector2 board, Vector2 canvas, float halfHeight, float shore = 0, Vector2 table = default)
    {
        var unit = 2 * halfHeight / canvas.Y;
        return new Vector2(
            Clamp(point.X + table.X * unit / 2, -SidePanels * unit - shore, board.X + (SidePanels + table.X) * unit + shore, canvas.X * unit / 2),
            Clamp(point.Y - table.Y * unit / 2, -(HintRow + table.Y) * unit - shore, board.Y + shore + TopRows * unit, halfHeight));
    }

    private static float CellOfWhole(Vector2 canvas, Vector2 board) =>
        MathF.Min((canvas.X - 2 * SidePanels) / board.X, (canvas.Y - TopRows - HintRow) / board.Y);

    private static float Clamp(float at, float low, float high, float half) =>
        2 * half >= high - low ? (low + high) / 2 : Math.Clamp(at, low + half, high - half);
}
