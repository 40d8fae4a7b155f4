using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Skills;

/// <summary>Methods for drawing the signs of skills: light shapes with a dark edge, in a box of 64 units around 0, 0.</summary>
static class SignPen
{
    public static readonly SKColor Edge = Outline(Grape);

    /// <summary>Draws several shapes in one colour, with one edge around them.</summary>
    public static void Part(this SKCanvas canvas, SKColor color, params SKPath[] shapes)
    {
        var whole = shapes.Length == 1 ? shapes[0] : Union(shapes);
        canvas.Stroke(whole, Edge, 5.4f);
        canvas.Fill(whole, color);
        canvas.Rim(whole, -2, -3, 1.5f, Shaded(color, .4f).Alpha(.4f));
    }

    public static void Lines(this SKCanvas canvas, SKColor color, float width, params SKPath[] lines)
    {
        foreach (var line in lines)
            canvas.Stroke(line, Edge, width + 4.6f);
        foreach (var line in lines)
            canvas.Stroke(line, color, width);
    }

    /// <param name="apart">The distance from the middle to each eye.</param>
    public static void Eyes(this SKCanvas canvas, float x, float y, float apart, float size = 3)
    {
        foreach (float eye in new[] { x - apart, x + apart })
        {
            canvas.Fill(Oval(eye, y, size, size * 1.35f), Edge);
            canvas.Fill(Circle(eye - size * .3f, y - size * .45f, size * .4f), White);
        }
    }

    public static void Smile(this SKCanvas canvas, float x, float y, float half) =>
        canvas.Stroke(Curve(x - half, y, x, y + half * .9f, x + half, y), Edge, 2.2f);

    public static void Ball(this SKCanvas canvas, float x, float y, float radius, SKColor color)
    {
        canvas.Part(color, Circle(x, y, radius));
        canvas.Shine(x - radius * .4f, y - radius * .48f, radius * .3f, radius * .16f, -38);
    }

    public static SKPath Cloud(float y) => Union(Circle(-15, y + 2, 11), Circle(1, y - 5, 14), Circle(17, y + 3, 10), Edges(-26, y + 1, 27, y + 13, 6));

    /// <summary>Draws a feather that points up.</summary>
    public static void Feather(this SKCanvas canvas)
    {
        canvas.Part(White, Svg("M0,-27 C14,-16 14,6 0,18 C-14,6 -14,-16 0,-27 Z"));
        canvas.Fill(Svg("M0,-27 C7,-22 9,-16 10,-11 L0,-5 L-10,-11 C-9,-16 -7,-22 0,-27 Z"), Pink);
        canvas.Stroke(Line(0, -12, 0, 27), Edge, 2.6f);
    }
}
