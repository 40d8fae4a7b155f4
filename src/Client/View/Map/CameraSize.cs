using System.Numerics;
using Kiv.Common;

namespace Kiv.Client.View.Map;

/// <summary>How much of a board is seen, and how near to its edges the camera goes.</summary>
public static class CameraSize
{
    private const int Margin = 2;

    /// <summary>Cells beyond the board's edge that may be seen.</summary>
    private static readonly Vector2 Beyond = new(2, 0.85f);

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

    /// <summary>The point nearest to the wished one from which little is seen beyond the board. A board smaller than the view stands in its middle.</summary>
    public static Vector2 Within(Vector2 point, Vector2 board, Vector2 halfView, float magnification)
    {
        var half = Vector2.Max(Vector2.Zero, halfView - magnification * Beyond);
        return new Vector2(Clamp(point.X, board.X, half.X), Clamp(point.Y, board.Y, half.Y));
    }

    private static float Clamp(float at, float board, float half) => 2 * half >= board ? board / 2 : Math.Clamp(at, half, board - half);
}
