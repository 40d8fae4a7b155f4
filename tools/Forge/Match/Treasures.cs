using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>Things that players collect for points or carry home.</summary>
static class Treasures
{
    public static void DrawPearl(SKCanvas canvas, float radius)
    {
        canvas.Sticker(Circle(32, 31, radius));
        Pearl(canvas, 32, 31, radius);
    }

    public static void DrawLuckyPearl(SKCanvas canvas, float x, float y)
    {
        var leaves = new[] { 45, 135, 225, 315 }.Select(turn => SinCos(turn)).Select(way => Circle(x + 12.5f * way.Cos, y + 12.5f * way.Sin, 8.5f)).ToArray();
        canvas.Sticker(leaves);
        foreach (var leaf in leaves)
            canvas.Plump(leaf, Leaf, .8f, 2.6f);
        Pearl(canvas, x, y, 11);
    }

    static void Pearl(SKCanvas canvas, float x, float y, float radius)
    {
        var pearl = Circle(x, y, radius);
        canvas.Fill(pearl, Radial(x - radius * .3f, y - radius * .4f, radius * 1.6f, White, Rgb(0xFFF0F8), Rgb(0xE9C8F2), Rgb(0xB9A8F0)));
        using (canvas.Inside(pearl))
            canvas.Fill(Circle(x, y, radius * 1.04f).Without(Oval(x - radius * .12f, y - radius * .2f, radius, radius)), Rgb(0xBFF3FF, .9f), 1);
        canvas.Shine(x - radius * .38f, y - radius * .45f, radius * .3f, radius * .18f, -38);
        canvas.Stroke(pearl, Outline(Grape), 2.6f);
    }

    public static void DrawShell(SKCanvas canvas)
    {
        var lid = Blob(10, 24, 14, 11, 24, 5, 32, 7, 40, 5, 50, 11, 54, 24, 44, 31, 32, 33, 20, 31);
        var bowl = Blob(9, 33, 20, 31, 32, 33, 44, 31, 55, 33, 49, 46, 32, 51, 15, 46);
        canvas.Sticker(lid, bowl);
        canvas.Plump(lid, Pink, 1.1f, 2.8f);
        using (canvas.Inside(lid))
            foreach (float x in new[] { 16, 24, 32, 40, 48 })
                canvas.Stroke(Line(32 + (x - 32) * .2f, 34, x, 4), Lit(Pink, .6f), 2.2f);
        canvas.Stroke(lid, Outline(Pink), 2.8f);
        Pearl(canvas, 32, 30, 10.5f);
        canvas.Plump(bowl, Pink, 1, 2.8f);
        canvas.Shine(20, 37, 5, 1.8f, 8, .7f);
    }

    public static void DrawCrown(SKCanvas canvas)
    {
        var crown = Polygon(11, 44, 8, 17, 20, 25, 32, 9, 44, 25, 56, 17, 53, 44).Rounded(3);
        var band = Edges(10, 39, 54, 50, 5);
        canvas.Sticker(crown, band, Circle(32, 9, 7), Circle(9, 17, 5), Circle(55, 17, 5));
        canvas.Plump(crown, Sun, 1.1f, 2.8f, Outline(Tangerine));
        canvas.Plump(band, Tangerine, .8f, 2.6f);
        Pearl(canvas, 32, 10, 6.5f);
        Pearl(canvas, 9, 18, 4.5f);
        Pearl(canvas, 55, 18, 4.5f);
        Pearl(canvas, 32, 34, 8);
    }

    public static void DrawAcorn(SKCanvas canvas)
    {
        var nut = Blob(15, 25, 49, 25, 49, 35, 42, 46, 34, 51, 32, 55, 30, 51, 22, 46, 15, 35);
        var cap = Blob(10, 25, 13, 14, 24, 8, 40, 8, 51, 14, 54, 25, 44, 29, 32, 30, 20, 29);
        var stalk = Edges(29, 1, 36, 11, 3);
        canvas.Sticker(nut, cap, stalk);
        canvas.Plump(stalk, Wood, .6f, 2.6f);
        canvas.Plump(nut, Rgb(0xFFBE63), 1.2f, 2.8f);
        canvas.Plump(cap, Rgb(0xB87545), 1, 2.8f);
        using (canvas.Inside(cap))
            for (int i = 0; i < 5; i++)
            {
                canvas.Stroke(Line(i * 11 + 2, 32, i * 11 + 18, 4), Shaded(Wood, .3f).Alpha(.4f), 1.8f);
                canvas.Stroke(Line(i * 11 + 18, 32, i * 11 + 2, 4), Shaded(Wood, .3f).Alpha(.4f), 1.8f);
            }
        canvas.Shine(23, 35, 2.6f, 5, 14);
        canvas.Shine(21, 14, 5, 2, -22, .7f);
    }

    public static void DrawBall(SKCanvas canvas)
    {
        var ball = Circle(32, 30, 20.5f);
        canvas.Sticker(ball);
        canvas.Plump(ball, Paper, 1.2f, 2.8f, Outline(Blue));
        using (canvas.Inside(ball))
            for (int i = 0; i < 3; i++)
            {
                var (start, end) = (SinCos(i * 120 - 70), SinCos(i * 120 - 10));
                canvas.Fill(Polygon(28, 23, 28 + 60 * start.Cos, 23 + 60 * start.Sin, 28 + 60 * end.Cos, 23 + 60 * end.Sin),
                    i switch { 0 => Coral, 1 => Blue, _ => Sun });
            }
        canvas.Rim(ball, -3, -4, 2.6f, GroundShade.Alpha(.4f));
        canvas.Fill(Circle(28, 23, 3.4f), White);
        canvas.Shine(22, 17, 4, 2, -35);
        canvas.Stroke(ball, Outline(Blue), 2.8f);
    }
}
