/*
 * Maps item ids to drawings that SupplyArt frames from -36 to 36 and puts beside those of Money
 * and Tickets. Ring supplies the band and the gloss for four of them and takes the stone as an
 * action. DrawBlossom serves both a ring and the flower.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Supplies.Signs;

namespace Kiv.Forge.Supplies;

/// <summary>Things that players use for each other, by item id: the flower, the rings and the megaphone.</summary>
static class Presents
{
    public static readonly Dictionary<string, Action<SKCanvas>> Pictures = new()
    {
        ["5000001"] = DrawMegaphone,
        ["10010001"] = DrawFlower,
        ["10020001"] = Ring(Sun, canvas => canvas.Toy(Heart.At(0, -15, 1.1f), Coral)),
        ["10020002"] = Ring(Leaf, canvas => DrawBlossom(canvas, 0, -15, .75f, Foam)),
        ["10020003"] = Ring(Steel, DrawPearl),
        ["10020004"] = Ring(Sun, DrawBrilliant),
    };

    static Action<SKCanvas> Ring(Tone metal, Action<SKCanvas> stone) => canvas =>
    {
        // The band's top is at -10, so stones are drawn around -15 and after it, to cover the
        // place where they are set.
        canvas.Toy(Circle(0, 11, 21).Without(Circle(0, 11, 13.5f)), metal, 2.4f);
        stone(canvas);
        canvas.Gloss(-5, -21, 2.4f);
    };

    static void DrawPearl(SKCanvas canvas)
    {
        // Five ribs turn around a point at their foot, from -64 to 64 degrees, and fan out into a
        // shell behind the pearl.
        canvas.Toy(Union(Enumerable.Range(-2, 5).Select(rib => Oval(0, -18, 6, 13).Turned(rib * 32, 0, -6))), Teal);
        canvas.Toy(Circle(0, -13, 9), new(White, Rgb(0xFFF0F7), Rgb(0xD9B8E8)));
    }

    static void DrawBrilliant(SKCanvas canvas)
    {
        canvas.Toy(Svg("M-10,-30 L10,-30 L18,-20 L0,-2 L-18,-20 Z").Puffed(1), Blue);
        canvas.Stroke(Svg("M-17,-20 L17,-20 M-5,-29 L-7,-20 L0,-4 L7,-20 L5,-29"), White.Alpha(.8f), 1.4f);
        canvas.Twinkle(26, -24);
        canvas.Twinkle(-26, -8, .35f);
    }

    static void DrawBlossom(SKCanvas canvas, float x, float y, float scale, Tone petals)
    {
        // The petals turn around the origin, so the blossom is moved and scaled only once it is
        // complete. The circle closes the gaps in its middle.
        canvas.Toy(Union(Enumerable.Range(0, 6).Select(petal => Oval(0, -12, 8, 10).Turned(petal * 60, 0, 0))).With(Circle(0, 0, 9)).At(x, y, scale), petals);
        canvas.Toy(Circle(x, y, 8 * scale), Sun, 1.6f, 2);
    }

    static void DrawFlower(SKCanvas canvas)
    {
        // The stem begins at 5, underneath the petals that reach down to 12.
        canvas.Toy(Union(Tube("M0,5 Q-3,20 0,31", 5), Oval(13, 21, 11, 5, -28), Oval(-13, 23, 10, 4.5f, 24)), Leaf, 2);
        DrawBlossom(canvas, 0, -10, 1, Pink);
    }

    static void DrawMegaphone(SKCanvas canvas)
    {
        // Lasts to the end of the method, so the sound lines tilt with the megaphone.
        using var place = canvas.At(-3, 2, 1, -16);
        canvas.Toy(Rect(-15, 4, 10, 21, 4), Night, 2);
        canvas.Toy(Rect(-28, -10, 14, 20, 6), Sun, 2);
        canvas.Toy(Svg("M-17,-9 C-4,-10 6,-15 15,-23 L15,23 C6,15 -4,10 -17,9 Z"), Coral, 4);
        canvas.Toy(Oval(16, 0, 6, 24), Foam, 2);
        canvas.Stroke(Svg("M28,-10 L33,-13 M29,0 L35,0 M28,10 L33,13"), Sun.Dark, 3);
    }
}
