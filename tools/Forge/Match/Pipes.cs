using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>
/// Solid blocks with one open side, such as a hollow trunk, a water tap or an organ pipe. An arrow on top points to the opening.
/// </summary>
static class Pipes
{
    public static void Draw(SKCanvas canvas, Way way, SKColor body, SKColor top, SKColor rim)
    {
        var block = Edges(5, -4, 59, 62, 14);
        canvas.Plump(block, body, 1.2f);
        using (canvas.Inside(block))
        {
            canvas.Fill(Edges(-4, 36, 70, 70), Shaded(body, .2f).Alpha(.7f));
            foreach (float x in new[] { 14, 27, 43, 52 })
                canvas.Stroke(Curve(x, 40, x + 1, 50, x, 58), Shaded(body, .42f).Alpha(.5f), 2);
        }
        canvas.Stroke(block, Outline(body), 3);
        canvas.Plump(Edges(5, -9, 59, 39, 15), top, 1.1f);
        DrawArrow(canvas, way, top);
        canvas.Shine(17, -3, 7, 2.2f, -8, .8f);
        switch (way)
        {
            case Way.Up: DrawMouth(canvas, 32, -6, 19, 9.5f, rim); break;
            case Way.Down: DrawMouth(canvas, 32, 48, 18, 14.5f, rim); break;
            case Way.Left: DrawMouth(canvas, 6, 33, 9.5f, 20, rim); break;
            case Way.Right: DrawMouth(canvas, 58, 33, 9.5f, 20, rim); break;
        }
    }

    static void DrawMouth(SKCanvas canvas, float x, float y, float radiusX, float radiusY, SKColor rim)
    {
        canvas.Plump(Oval(x, y, radiusX, radiusY), rim, .8f, 3);
        var hole = Oval(x, y, radiusX * .68f, radiusY * .68f);
        canvas.Fill(hole, Rgb(0x2C3F7E));
        canvas.Rim(hole, 1.5f, 3, 1.5f, Rgb(0x161E4B));
        using (canvas.Inside(hole))
            canvas.Fill(Oval(x, y + radiusY * .62f, radiusX * .7f, radiusY * .34f), Blue);
    }

    static void DrawArrow(SKCanvas canvas, Way way, SKColor top)
    {
        float turn = way switch { Way.Up => 0, Way.Right => 90, Way.Down => 180, _ => 270 };
        using (canvas.At(32, way == Way.Up ? 22 : 14, 1, turn))
        {
            var arrow = Curve(-9, 5, -2.5f, -2.5f, 0, -4.5f, 2.5f, -2.5f, 9, 5);
            canvas.Stroke(arrow, Shaded(top, .45f), 8.4f);
            canvas.Stroke(arrow, Rgb(0xFFF6DE), 4.6f);
        }
    }
}
