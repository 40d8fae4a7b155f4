using SkiaSharp;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Drawing;

/// <summary>The shape of a jigsaw piece. It stands for a piece of a character, skill, core or pet.</summary>
static class PieceShape
{
    /// <summary>Creates the shape, which reaches a little more than <paramref name="half"/> to each side.</summary>
    public static SKPath Of(float half) =>
        Union(Rect(-50, -36, 86, 86, 12), Circle(-7, -42, 14), Circle(42, 7, 14)).Without(Circle(-50, 7, 10)).Without(Circle(-7, 51, 10))
            .Scaled(half / 50, half / 50, 0, 0);
}
