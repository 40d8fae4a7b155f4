using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>Boxes that need two hits. They have the same place and size as the lighter ones, but are bound with something hard.</summary>
static class Crates
{
    static readonly SKColor Mark = Rgb(0xFFF3D2);

    public static void IronBound(SKCanvas canvas)
    {
        SKColor wood = Rgb(0xC27C40), iron = Rgb(0x8C96C8);
        var box = Edges(4, 18, 60, 61, 9);
        canvas.Plump(box, wood);
        using (canvas.Inside(box))
        {
            canvas.Fill(Edges(0, 16, 64, 41), GroundShade.Alpha(.22f), 2);
            canvas.Stroke(Curve(5, 51, 32, 52, 59, 51), Outline(wood).Alpha(.55f), 1.8f);
            foreach (float x in new[] { 11, 44 })
                canvas.Plump(Edges(x, 30, x + 9, 70, 1), iron, .5f, 2.2f);
        }
        canvas.Stroke(box, Outline(wood), 3);

        var lid = Edges(2, -8, 62, 41, 11);
        canvas.Plump(lid, Rgb(0xDB9A58), 1.1f);
        using (canvas.Inside(lid))
        {
            canvas.Stroke(Curve(4, 16, 32, 16.5f, 60, 16), Shaded(wood, .25f).Alpha(.35f), 1.8f);
            foreach (float x in new[] { 11, 44 })
                canvas.Plump(Edges(x, -12, x + 9, 46, 1), iron, .6f, 2.2f);
            foreach (float x in new[] { 15.5f, 48.5f })
                foreach (float y in new[] { -2, 34 })
                {
                    canvas.Fill(Circle(x, y, 2.4f), Lit(iron, .8f));
                    canvas.Fill(Circle(x + .6f, y + .7f, 1.5f), Shaded(iron, .25f));
                }
        }
        canvas.Stroke(lid, Outline(wood), 3);
        canvas.Fill(Teams.Drop(32, 17, 11.5f), Mark);
        canvas.Shine(13, -4, 5, 1.8f, 0, .85f);
    }

    public static void CoolBox(SKCanvas canvas)
    {
        SKColor shell = Rgb(0xFFF8EA), lidColor = Rgb(0x3FB4EE), line = Outline(Blue.Dark);
        var box = Edges(5, 18, 59, 61, 9);
        canvas.Plump(box, shell, 1, 3, line);
        using (canvas.Inside(box))
        {
            canvas.Fill(Edges(0, 18, 64, 42), GroundShade.Alpha(.22f), 2);
            canvas.Fill(Edges(0, 49, 64, 55), Coral);
        }
        canvas.Stroke(box, line, 3);
        var handle = Curve(8, 2, 10, -12, 32, -12, 54, -12, 56, 2);
        canvas.Stroke(handle, line, 8.6f);
        canvas.Stroke(handle, shell, 3.4f);
        canvas.Plump(Edges(2, -6, 62, 42, 12), lidColor, 1.2f, 3, line);
        var inset = Edges(9, 0, 55, 35, 8);
        canvas.Fill(inset, Shaded(lidColor, .08f));
        canvas.Rim(inset, 2, 2.5f, 1.2f, Blue.Dark.Alpha(.5f));
        canvas.Fill(Teams.Drop(32, 17, 12), Mark);
        canvas.Shine(15, -2, 7, 1.9f, 0, .85f);
    }

    public static void Chest(SKCanvas canvas)
    {
        SKColor wood = Rgb(0xA9607E), gold = Rgb(0xFFD05A);
        var box = Edges(4, 20, 60, 61, 7);
        canvas.Plump(box, wood);
        using (canvas.Inside(box))
        {
            canvas.Fill(Edges(0, 18, 64, 42), GroundShade.Alpha(.28f), 2);
            foreach (float x in new[] { 3, 51 })
                canvas.Plump(Edges(x, 30, x + 10, 70, 2), gold, .5f, 2.2f, Outline(Tangerine));
        }
        canvas.Stroke(box, Outline(wood), 3);

        var lid = Blob(2, 30, 3, 6, 12, -7, 32, -10, 52, -7, 61, 6, 62, 30, 60, 39, 32, 40, 4, 39);
        canvas.Plump(lid, Rgb(0xC77A92), 1.2f);
        using (canvas.Inside(lid))
        {
            foreach (float x in new[] { 1, 51 })
                canvas.Plump(Edges(x, -16, x + 12, 50, 2), gold, .6f, 2.2f, Outline(Tangerine));
            canvas.Stroke(Curve(12, 31, 32, 33, 52, 31), Outline(wood).Alpha(.4f), 1.8f);
        }
        canvas.Stroke(lid, Outline(wood), 3);
        canvas.Plump(Edges(25.5f, 33, 38.5f, 48, 4), gold, .6f, 2.4f, Outline(Tangerine));
        canvas.Fill(Circle(32, 39, 2.2f), Outline(wood));
        canvas.Fill(Edges(31, 39, 33, 44, 1), Outline(wood));
        canvas.Fill(Teams.Drop(32, 12.5f, 10.5f), Mark);
        canvas.Shine(20, -4, 5, 2, -12, .8f);
    }

    /// <summary>Draws cracks where the water hit the box, which breaks at the next hit.</summary>
    public static void Crack(SKCanvas canvas)
    {
        var cracks =
            Svg("M3,2 L13,9 L9,17 L20,24 L17,33 M13,9 L22,5 M20,24 L30,27 M61,30 L51,25 L54,16 L45,8 M51,25 L43,30 M54,16 L61,12 M10,60 L17,50 L13,44");
        canvas.Stroke(cracks.Moved(1, 1.4f), White.Alpha(.55f), 2.6f);
        canvas.Stroke(cracks, Ink, 2.3f);
        var hole = Polygon(45, 43, 57, 41, 60, 52, 50, 54).Rounded(2);
        canvas.Fill(hole, Rgb(0x2B2144));
        canvas.Stroke(hole, Ink, 2.4f);
    }
}
