using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>Animals and machines that players can ride. Their pictures show the faces.</summary>
static class Rides
{
    public static void DrawTurtle(SKCanvas canvas, bool super)
    {
        var color = super ? Rgb(0xFFB23E) : Leaf.Base;
        var shell = Blob(10, 38, 12, 22, 24, 12, 36, 14, 45, 24, 47, 38, 28, 42);
        var head = Oval(49, 31, 8.5f, 8);
        SKPath front = Oval(40, 43, 6, 5), back = Oval(17, 43, 6, 5);
        canvas.Sticker(shell, head, front, back);
        var skin = Rgb(0xC9F29B);
        canvas.Plump(front, skin, .6f, 2.6f, Outline(Leaf));
        canvas.Plump(back, skin, .6f, 2.6f, Outline(Leaf));
        canvas.Plump(head, skin, .8f, 2.6f, Outline(Leaf));
        canvas.Plump(shell, color, 1.2f, 2.8f);
        using (canvas.Inside(shell))
        {
            canvas.Fill(RegularPolygon(29, 26, 7.5f, 6, 0, 2), Shaded(color, .22f));
            foreach (var (x, y) in new[] { (14, 32), (43, 32), (22, 39), (37, 39), (20, 15), (39, 15) })
                canvas.Fill(Circle(x, y, 4), Shaded(color, .22f));
        }
        canvas.Stroke(shell, Outline(color), 2.8f);
        canvas.Fill(Oval(51, 29.5f, 1.8f, 2.6f), Ink);
        canvas.Stroke(Curve(50, 34.4f, 53, 35.4f, 55, 33.6f), Ink, 1.5f);
        canvas.Shine(20, 20, 4.5f, 2.2f, -35);
        if (!super)
            return;
        var star = Star(29, 26, 7, 3.8f, 5);
        canvas.Stroke(star, Outline(Coral), 3);
        canvas.Fill(star, White);
    }

    public static void DrawOwl(SKCanvas canvas)
    {
        var head = Blob(13, 14, 22, 13, 32, 15, 42, 13, 51, 14, 52, 32, 46, 45, 32, 50, 18, 45, 12, 32);
        SKPath leftEar = Blob(12, 20, 10, 6, 18, 9, 24, 15), rightEar = leftEar.Scaled(-1, 1, 32, 0);
        canvas.Sticker(head, leftEar, rightEar);
        canvas.Plump(leftEar, Grape, .7f, 2.6f);
        canvas.Plump(rightEar, Grape, .7f, 2.6f);
        canvas.Plump(head, Grape, 1.2f, 2.8f);
        using (canvas.Inside(head))
            canvas.Fill(Oval(32, 49, 13, 10), Lit(Grape, .7f));
        foreach (int side in new[] { -1, 1 })
        {
            canvas.Plump(Circle(32 + side * 9, 28, 8.6f), Paper, .7f, 2, Outline(Grape));
            canvas.Fill(Circle(32 + side * 8, 28.5f, 4.6f), Ink);
            canvas.Fill(Circle(32 + side * 8 - 1.6f, 26.6f, 1.7f), White);
        }
        canvas.Plump(Polygon(27.5f, 33, 36.5f, 33, 32, 41).Rounded(2), Tangerine, .5f, 2.2f);
    }

    public static void DrawSaucer(SKCanvas canvas, bool broken)
    {
        using var place = canvas.Turned(broken ? 14 : -6, 32, 30);
        SKPath dome = Oval(32, 22, 13, 13), disc = Oval(32, 33, 24, 10.5f);
        canvas.Sticker(dome, disc);
        canvas.Plump(dome, Rgb(0xA9EBFF), .8f, 2.6f, Outline(Blue));
        canvas.Fill(Circle(29, 21, 2), Ink);
        canvas.Fill(Circle(36, 21, 2), Ink);
        var metal = broken ? Rgb(0xA7A4C4) : Pink.Base;
        canvas.Plump(disc, metal, 1, 2.8f);
        foreach (var (x, y) in new[] { (15, 33), (26, 37.5f), (38, 37.5f), (49, 33) })
        {
            canvas.Fill(Circle(x, y, 3), Outline(metal));
            canvas.Fill(Circle(x, y, 2), broken ? Mix(metal, Ink, .4f) : Sun);
        }
        canvas.Shine(25, 15, 4, 2, -35);
        if (!broken)
            return;
        var crack = Svg("M36,10 L33,16 L38,19 L34,25 M20,28 L26,31 L23,36 L28,40");
        canvas.Stroke(crack, Ink, 2.2f);
    }
}
