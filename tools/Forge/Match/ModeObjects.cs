using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>Objects on the board that belong to one mode and look the same in every theme.</summary>
static class ModeObjects
{
    public static IEnumerable<Sprite> Sprites(string folder) => [new($"{folder}/spout", DrawSpout), new($"{folder}/exit", DrawExit)];

    /// <summary>Draws an angry mole with full cheeks, which looks out of its hill.</summary>
    static void DrawSpout(SKCanvas canvas)
    {
        canvas.Fill(Oval(3, 22, 30, 11), GroundShade.Alpha(.3f), 2);
        canvas.Plump(Svg("M-21,16 C-25,-44 25,-44 21,16 Z"), Rgb(0x9C7FB8), 1.2f, 2.8f);
        foreach (int side in new[] { -1, 1 })
        {
            canvas.Plump(Circle(side * 14, -1, 8.5f), Pink.Light, .6f, 2);
            canvas.Fill(Oval(side * 7, -14, 2.6f, 3.4f), Ink);
            canvas.Stroke(Line(side * 3.5f, -19, side * 12, -22), Ink, 2.2f);
        }
        canvas.Plump(Circle(0, 1, 6.5f), Blue, .5f, 2.2f);
        canvas.Plump(Oval(0, -8, 4.4f, 3.2f), Coral, .3f, 1.6f);
        canvas.Plump(Blob(-30, 22, -24, 10, -10, 12, 0, 10, 12, 12, 24, 10, 30, 22, 16, 28, -16, 28), Wood, 1, 2.8f);
    }

    static void DrawExit(SKCanvas canvas)
    {
        canvas.Fill(Circle(0, 0, 33), Sun.Light.Alpha(.8f), 5);
        var ring = Circle(0, 0, 27);
        canvas.Plump(ring, Leaf, 1, 2.8f);
        canvas.Fill(Circle(0, 0, 20), Radial(0, 0, 20, White, Sun.Light));
        var arrow = Polygon(0, -15, 13, 0, 5, 0, 5, 14, -5, 14, -5, 0, -13, 0).Rounded(2);
        canvas.Stroke(arrow, Outline(Leaf), 3);
        canvas.Fill(arrow, Leaf);
    }
}
