using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>Roofs hide the players below them. Several join into a larger one, which lies a little above its cells.</summary>
static class Roofs
{
    const float Up = 14;

    public static void Leaves(SKCanvas canvas) => Draw(canvas, Rgb(0x57C262), (color, x, y) =>
    {
        var leaf = Svg("M-17,-6 C-10,-12 10,-12 17,-6 C14,8 5,14 0,16 C-5,14 -14,8 -17,-6 Z").Moved(x, y);
        canvas.Stroke(leaf, Outline(color), 3.4f);
        canvas.Fill(leaf, Down(y - 10, y + 16, Lit(color, .4f), color));
        canvas.Stroke(Line(x, y - 7, x, y + 9), Shaded(color, .3f).Alpha(.6f), 2);
    });

    public static void Cloth(SKCanvas canvas) => Draw(canvas, Rgb(0xFFF6E6), (color, x, y) =>
    {
        var stripe = Edges(x - 16, y - 9, x + 16, y + 14, 9);
        bool red = MathF.Abs(x) < 1 || MathF.Abs(x) > 31;
        canvas.Stroke(stripe, Outline(Coral), 3.2f);
        canvas.Fill(stripe, red ? Down(y - 9, y + 14, Coral.Light, Coral.Base) : Down(y - 9, y + 14, White, Rgb(0xFFEBD6)));
    });

    public static void Shells(SKCanvas canvas) => Draw(canvas, Rgb(0xB79CFF), (color, x, y) =>
    {
        var scale = Circle(x, y, 16.5f);
        canvas.Stroke(scale, Outline(color), 3.2f);
        canvas.Fill(scale, Radial(x - 4, y - 6, 24, Lit(color, .6f), color, Shaded(color, .15f)));
        canvas.Fill(Oval(x - 6, y - 7, 4, 2.2f, -30), White.Alpha(.8f));
    });

    /// <summary>Draws rows of tiles that overlap downwards. The pattern repeats after each cell.</summary>
    static void Draw(SKCanvas canvas, SKColor color, Action<SKColor, float, float> drawTile)
    {
        canvas.Translate(0, -Up);
        canvas.Fill(new SKRect(-32, -32, 32, 32), Shaded(color, .25f));
        for (int row = -2; row <= 2; row++)
            for (int column = -2; column <= 2; column++)
                drawTile(color, column * 32 + (row % 2 == 0 ? 0 : 16), row * 16 + 6);
    }

    /// <summary>Draws a beam along the lower edge of a roof, and its shadow on the floor.</summary>
    public static void Eaves(SKCanvas canvas)
    {
        canvas.Fill(Edges(-32, 32 - Up, 32, 32), GroundShade.Alpha(.55f));
        canvas.Fill(Edges(-32, 27 - Up, 32, 37 - Up), Outline(Wood));
        canvas.Fill(Edges(-32, 29.5f - Up, 32, 34.5f - Up), Wood.Light);
    }

    public static readonly SKRect EavesFrame = new(-32, 26 - Up, 32, 32);
    public static readonly SKRect Frame = new(-32, -32 - Up, 32, 32 - Up);
}
