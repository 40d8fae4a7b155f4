using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>
/// Juices that make a skill ready sooner. Teal juice is for the character's own skill, and grape juice for the super skill.
/// </summary>
static class Drinks
{
    public static void Draw(SKCanvas canvas, Tone juice, bool large)
    {
        using var place = canvas.At(32, 31, large ? 1.08f : .9f);
        canvas.Translate(-32, -31);
        if (large)
            DrawJug(canvas, juice);
        else
            DrawBox(canvas, juice);
    }

    static void DrawBox(SKCanvas canvas, Tone juice)
    {
        var box = Edges(18, 16, 46, 51, 5);
        const string line = "M36,18 Q38,10 39,6 Q41,3 47,3";
        var straw = Svg(line);
        canvas.Sticker(box, Tube(line, 5));
        canvas.Stroke(straw, Outline(juice), 6.4f);
        canvas.Stroke(straw, Coral, 2.8f);
        canvas.Plump(box, juice, 1, 2.8f);
        canvas.Fill(Edges(21.5f, 25, 42.5f, 44, 4), Paper);
        canvas.Fill(Teams.Drop(32, 34.5f, 7), juice);
        canvas.Shine(25, 20.5f, 4, 1.6f, 0, .85f);
    }

    static void DrawJug(SKCanvas canvas, Tone juice)
    {
        var bottle = Blob(24, 10, 40, 10, 41, 19, 50, 28, 51, 44, 46, 50, 32, 52, 18, 50, 13, 44, 14, 28, 23, 19);
        var cap = Edges(23, 3, 41, 12, 3);
        canvas.Sticker(bottle, cap);
        canvas.Plump(bottle, Mix(juice.Light, White, .5f), 1, 2.8f, Outline(juice));
        using (canvas.Inside(bottle))
            canvas.Fill(Wave(6, 26, 50, 2, 22, 40), Linear(14, 24, 48, 54, juice.Light, juice.Base, juice.Dark));
        canvas.Stroke(bottle, Outline(juice), 2.8f);
        canvas.Plump(cap, Coral, .7f, 2.6f);
        var star = Star(32, 38, 9, 4.8f, 5);
        canvas.Stroke(star, Outline(juice), 3);
        canvas.Fill(star, Sun);
        canvas.Shine(20, 31, 2.2f, 5, 12);
    }
}
