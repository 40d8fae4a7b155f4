using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>Items that give players an ability for a while.</summary>
static class Powers
{
    public static void DrawBoot(SKCanvas canvas)
    {
        var boot = Blob(17, 13, 24, 10, 33, 13, 35, 26, 45, 29, 52, 35, 52, 45, 44, 48, 20, 48, 14, 42, 16, 26);
        var burst = Star(50, 20, 11, 6, 7, 10, 2);
        canvas.Sticker(boot, burst);
        canvas.Plump(burst, Sun, .7f, 2.4f, Outline(Tangerine));
        canvas.Plump(boot, Grape, 1, 2.6f);
        using (canvas.Inside(boot))
        {
            canvas.Fill(Edges(8, 42, 60, 52), Paper);
            canvas.Stroke(Line(8, 42, 60, 42), Outline(Grape), 1.8f);
            canvas.Fill(Edges(8, 8, 40, 17), Lit(Grape, .55f));
        }
        canvas.Stroke(boot, Outline(Grape), 2.6f);
        canvas.Shine(22, 25, 2.4f, 5, 8);
    }

    public static void DrawGlove(SKCanvas canvas)
    {
        var palm = Union(Blob(16, 25, 20, 14, 32, 9, 45, 13, 50, 25, 46, 36, 36, 41, 24, 40, 17, 35), Oval(14, 32, 7, 9, 35));
        var cuff = Edges(20, 38, 44, 50, 5);
        canvas.Sticker(palm, cuff);
        canvas.Plump(palm, Tangerine, 1.1f, 2.6f);
        foreach (float x in new[] { 27, 35.5f })
            canvas.Stroke(Curve(x, 13, x + .5f, 18, x, 23), Outline(Tangerine).Alpha(.75f), 2);
        canvas.Plump(cuff, Paper, .8f, 2.6f, Outline(Tangerine));
        canvas.Fill(Edges(23, 42, 41, 45, 1.5f), Coral);
        canvas.Shine(22, 19, 4.5f, 2.4f, -40);
    }

    public static void DrawGhost(SKCanvas canvas)
    {
        var ghost = Blob(14, 44, 13, 26, 18, 13, 32, 8, 46, 13, 51, 26, 51, 44, 46, 50, 41, 45, 36.5f, 50, 32, 45, 27, 50, 22.5f, 45, 18, 50);
        canvas.Sticker(ghost);
        canvas.Plump(ghost, Rgb(0xDAD5FF), 1.2f, 2.8f, Outline(Grape));
        foreach (float x in new[] { 25.5f, 38.5f })
        {
            canvas.Fill(Oval(x, 25, 3.2f, 4.6f), Ink);
            canvas.Fill(Circle(x - 1, 23.4f, 1.2f), White);
        }
        canvas.Fill(Oval(32, 33, 2.6f, 3.2f), Outline(Grape));
        canvas.Fill(Oval(20, 31, 3, 1.8f), Pink.Base.Alpha(.7f));
        canvas.Fill(Oval(44, 31, 3, 1.8f), Pink.Base.Alpha(.7f));
        canvas.Shine(23, 15, 4.5f, 2.2f, -35);
    }

    public static void DrawDevil(SKCanvas canvas)
    {
        var face = Circle(32, 31, 17.5f);
        SKPath left = Blob(17, 22, 11, 14, 13, 5, 19, 11, 26, 16), right = left.Scaled(-1, 1, 32, 0);
        canvas.Sticker(face, left, right);
        canvas.Plump(left, Sun, .7f, 2.6f);
        canvas.Plump(right, Sun, .7f, 2.6f);
        canvas.Plump(face, Coral, 1.2f, 2.8f);
        foreach (int side in new[] { -1, 1 })
        {
            canvas.Fill(Oval(32 + side * 7, 30, 2.8f, 4), Ink);
            canvas.Fill(Circle(32 + side * 7 - 1, 28.6f, 1.1f), White);
            canvas.Stroke(Line(32 + side * 3.5f, 25, 32 + side * 11, 21.5f), Ink, 2.2f);
        }
        canvas.Stroke(Curve(25, 38, 32, 43.5f, 39, 38), Ink, 2);
        canvas.Fill(Polygon(27, 39.4f, 31, 40.8f, 28.6f, 44.4f), White);
        canvas.Shine(22, 20.5f, 4, 2, -38);
    }

    public static void DrawRoyalBubble(SKCanvas canvas)
    {
        var crown = Polygon(18, 20, 15, 3, 25, 10, 32, 0, 39, 10, 49, 3, 46, 20).Rounded(2.5f);
        canvas.Sticker(Circle(32, 33, 20), crown);
        Bubbles.Ball(canvas, 32, 33, 18.5f);
        canvas.Plump(crown, Sun, .8f, 2.6f, Outline(Tangerine));
        foreach (var (x, tone) in new[] { (25, Coral), (32, Teal), (39, Coral) })
            canvas.Fill(Circle(x, 15, 2), tone);
    }
}
