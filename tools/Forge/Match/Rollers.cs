using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>Objects that players can push. They are round, so that they seem to roll, and water breaks them like boxes.</summary>
static class Rollers
{
    public static void Log(SKCanvas canvas)
    {
        SKColor bark = Rgb(0xB07846), cut = Rgb(0xFFDDA6);
        var trunk = Blob(10, 6, 32, 3, 54, 5, 61, 14, 62, 32, 60, 50, 52, 59, 32, 60, 12, 59, 6, 48, 4, 32, 5, 15);
        canvas.Plump(trunk, bark, 1.3f);
        using (canvas.Inside(trunk))
        {
            canvas.Fill(Blob(-4, 42, 32, 46, 70, 42, 70, 70, -4, 70), Shaded(bark, .35f).Alpha(.4f), 2);
            foreach (var (x, y, length) in new[] { (30, 13, 18), (44, 51, 12), (27, 53, 9), (50, 16, 6) })
                canvas.Stroke(Line(x, y, x + length, y), Shaded(bark, .4f).Alpha(.6f), 2);
        }
        canvas.Stroke(trunk, Outline(bark), 3);
        canvas.Plump(Oval(13, 32, 11.5f, 26.5f), cut, .8f, 2.8f, Outline(bark));
        canvas.Stroke(Oval(13, 32, 7, 18), Shaded(cut, .22f).Alpha(.8f), 1.8f);
        canvas.Stroke(Oval(13, 32, 3, 9), Shaded(cut, .22f).Alpha(.8f), 1.8f);
        canvas.Fill(Teams.Drop(42, 31, 11.5f), Rgb(0xFFF3D2));
        canvas.Shine(38, 9, 9, 2.2f, 0, .7f);
        canvas.Plump(Oval(54, 5, 7, 4.4f, -35), Leaf, .5f, 2.2f);
    }

    public static void Barrel(SKCanvas canvas)
    {
        SKColor wood = Rgb(0xFFB35E), band = Rgb(0x2FBFB4);
        var barrel = Blob(10, 2, 32, 8, 54, 2, 60, 16, 62, 32, 59, 50, 52, 59, 32, 62, 12, 59, 5, 50, 2, 32, 4, 16);
        canvas.Plump(barrel, wood, 1.4f);
        using (canvas.Inside(barrel))
        {
            foreach (float x in new[] { 15, 27, 40, 51 })
                canvas.Stroke(Curve(x, -4, x + (x - 32) * .16f, 32, x, 70), Shaded(wood, .35f).Alpha(.55f), 1.8f);
            foreach (float y in new[] { 15, 47 })
            {
                var hoop = Curve(-2, y - 2, 32, y + 8, 66, y - 2);
                canvas.Stroke(hoop, Outline(band), 9.6f);
                canvas.Stroke(hoop, band, 5.4f);
                canvas.Stroke(hoop.Moved(0, -1.4f), White.Alpha(.5f), 1.4f);
            }
        }
        canvas.Stroke(barrel, Outline(wood), 3);
        canvas.Plump(Oval(32, 1, 22, 8.5f), Rgb(0xFFCB86), .8f, 3, Outline(wood));
        canvas.Stroke(Oval(32, 1, 16, 5), Shaded(wood, .25f).Alpha(.6f), 1.8f);
        canvas.Fill(Teams.Drop(32, 34, 11), Rgb(0xFFF6DE));
    }

    public static void Float(SKCanvas canvas)
    {
        SKColor cork = Rgb(0xF2B27C), paint = Rgb(0xFF6F7D);
        canvas.Stroke(Circle(32, -4, 6), Outline(Grape), 8);
        canvas.Stroke(Circle(32, -4, 6), Lit(Grape, .4f), 3.4f);
        var ball = Circle(32, 31, 29.5f);
        canvas.Plump(ball, cork, 1.5f);
        using (canvas.Inside(ball))
        {
            canvas.Fill(Blob(-4, -6, 32, -12, 70, -6, 70, 17, 50, 22, 32, 23.5f, 14, 22, -4, 17), Linear(10, 0, 50, 24, Lit(paint, .3f), paint));
            canvas.Stroke(Curve(-2, 18, 32, 29, 66, 18), White, 3.6f);
            foreach (var (x, y) in new[] { (13, 36), (20, 50), (49, 40), (42, 53), (53, 30) })
                canvas.Fill(Oval(x, y, 2.4f, 1.5f, 20), Shaded(cork, .3f).Alpha(.5f));
        }
        canvas.Rim(ball, -3, -5, 3, Shaded(cork, .45f).Alpha(.5f));
        canvas.Stroke(ball, Outline(cork), 3);
        canvas.Fill(Teams.Drop(32, 39.5f, 11), Rgb(0xFFF6DE));
        canvas.Shine(19, 11, 7, 3.6f, -35);
    }
}
