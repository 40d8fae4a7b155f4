using SkiaSharp;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Drawing;

/// <summary>The jigsaw piece that stands for a part of a character, skill, core or pet.</summary>
static class PieceShape
{
    /// <summary>Reaches a little more than <paramref name="half"/> to every side.</summary>
    public static SKPath Of(float half) =>
        Union(Rect(-50, -36, 86, 86, 12), Circle(-7, -42, 14), Circle(42, 7, 14)).Without(Circle(-50, 7, 10)).Without(Circle(-7, 51, 10))
            .Scaled(half / 50, half / 50, 0, 0);
}
