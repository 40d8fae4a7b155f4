/*
 * Draws decorated rings that go around a round picture, some still and some as loops of numbered
 * pictures. Sprites lists them, and Moving turns one painter into a still sprite for each step of
 * time. Most painters lay a Ring and place ornaments on it with On, which moves the origin to a
 * point of the ring until its result is disposed. Pieces drawn before the ring are partly hidden
 * by it, and those drawn after it lie on top.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Wardrobe.Profiles;

/// <summary>Frames around a profile picture, in a square of 128 units. The picture is a circle with a radius of 48 units.</summary>
internal static class Frames
{
    private const string Folder = "ui/commons/profileimages/frames/";
    /// <summary>
    /// The time of a step is step / 12, so it runs from 0 to 11/12. Time 1 is left out because it
    /// would repeat the first picture, so a moving painter must look the same at 0 and at 1.
    /// </summary>
    private const int Steps = 12;
    /// <summary>
    /// The ornaments sit at this distance from the centre. A ring with half = 3.2 reaches from 46
    /// to 52.4, so they lie close to its middle line.
    /// </summary>
    private const float Middle = 50;

    public static IEnumerable<Sprite> Sprites() =>
    [
        Still("plain", canvas => Ring(canvas, Foam, 3.2f)), Still("lifebuoy", Lifebuoy), Still("wreath", Wreath), Still("shells", Shells),
        Still("kitten", Kitten), Still("champion", Champion), .. Moving("fizz", Fizz), .. Moving("night", Night),
    ];

    /// <summary>
    /// The fixed square gives all frames the same size and centre, however far their ornaments
    /// reach, so the steps of a loop do not jump.
    /// </summary>
    private static Sprite Still(string name, Action<SKCanvas> draw) => new(Folder + name, draw) { Frame = new(-64, -64, 64, 64) };

    /// <param name="draw">The second parameter is the time within the loop, from 0 to 1.</param>
    private static IEnumerable<Sprite> Moving(string name, Action<SKCanvas, float> draw) =>
        Enumerable.Range(0, Steps).Select(step => Still($"{name}/{step + 1:00}", canvas => draw(canvas, (float)step / Steps)));

    /// <summary>
    /// The inner edge of 46 overlaps the picture's radius of 48, so no gap shows between them. The
    /// parameter is half the ring's width. The outline is returned for callers that clip to it, as
    /// Lifebuoy does.
    /// </summary>
    private static SKPath Ring(SKCanvas canvas, Tone tone, float half)
    {
        var ring = Circle(0, 0, 46 + half * 2).Without(Circle(0, 0, 46));
        Bit(canvas, ring, tone);
        return ring;
    }

    private static void Bit(SKCanvas canvas, SKPath shape, Tone tone) => canvas.Toy(shape, tone, 1.7f, 1.5f);

    /// <summary>Lets the code draw at this angle of the ring, clockwise from the top.</summary>
    private static IDisposable On(SKCanvas canvas, float angle, float scale = 1, bool turns = false) =>
        canvas.At(SinCos(angle).Sin * Middle, -SinCos(angle).Cos * Middle, scale, turns ? angle : 0);

    private static void Lifebuoy(SKCanvas canvas)
    {
        // The rope is drawn twice, wide and dark and then narrow and light, which leaves a line of
        // 1.2 on each side. The ring comes later and hides the rope where they cross.
        canvas.Stroke(RegularPolygon(0, 0, 80, 4, 45, 44), Wood.Line, 4.6f);
        canvas.Stroke(RegularPolygon(0, 0, 80, 4, 45, 44), Sand, 2.2f);
        var ring = Ring(canvas, Paper, 6);
        // Wedges from the centre are cut to the ring, so each red field covers about 41 degrees.
        using (canvas.Inside(ring))
            for (var angle = 0; angle < 360; angle += 90)
                canvas.Fill(Polygon(0, 0, -26, -70, 26, -70).Turned(angle, 0, 0), Coral);
        canvas.Rim(ring, -2, -2.5f, 1.2f, Shade.Alpha(.3f));
        canvas.Shine(-14, -51, 6, 1.8f, -15);
    }

    private static void Wreath(SKCanvas canvas)
    {
        Ring(canvas, Leaf, 2.4f);
        // There are 18 leaves, an even number, so the two kinds alternate all the way round
        // without two equal neighbours at the top.
        for (var angle = 0; angle < 360; angle += 20)
            using (On(canvas, angle, turns: true))
                Bit(canvas, Oval(0, angle % 40 == 0 ? -3 : 1, 8, 3.8f, angle % 40 == 0 ? -30 : 25), Leaf);
        foreach (var (angle, size, tone) in new[] { (-68, .7f, Paper), (-22, .75f, Sun), (-45, 1.2f, Pink), (112, .75f, Grape), (158, .7f, Pink),
            (135, 1.1f, Paper) })
            using (On(canvas, angle, size))
            {
                // The five petals are joined first, so the flower gets one outline around it.
                Bit(canvas, Union(Enumerable.Range(0, 5).Select(petal => Circle(0, -6.5f, 5.2f).Turned(petal * 72, 0, 0))), tone);
                canvas.Toy(Circle(0, 0, 3.4f), Tangerine, 1, .6f);
            }
    }

    private static void Shells(SKCanvas canvas)
    {
        // The 36 ovals are less than 9 units apart but almost 13 long, so each overlaps the one
        // before and the tilt makes them look like a twisted rope.
        for (var angle = 0; angle < 360; angle += 10)
            using (On(canvas, angle, turns: true))
                canvas.Toy(Oval(0, 0, 6.4f, 3.6f, 38), Sand, 1.3f, 1);
        using (On(canvas, -42))
            Bit(canvas, PuffyStar(0, 0, 17, 8, -12), Salmon);
        using (canvas.At(34, 48, 1, 20))
        {
            // Five ribs fan out from -48 to 48 degrees around a point near the foot of the shell
            // and are joined with it.
            Bit(canvas, Union([Rect(-6, 2, 12, 7, 2), .. Enumerable.Range(-2, 5).Select(rib => Oval(0, -6, 4.6f, 11).Turned(rib * 24, 0, 6))]), Pink);
            canvas.Stroke(Svg("M-2 3 L-5 -12 M2 3 L5 -12 M-4 4 L-12 -6 M4 4 L12 -6"), Pink.Dark, 1.1f);
        }
        foreach (var angle in new[] { 114, 170, 182 })
            using (On(canvas, angle))
                Bit(canvas, Circle(0, 0, 4.2f), Foam);
    }

    private static void Kitten(SKCanvas canvas)
    {
        var ear = Polygon(18, -47, 53, -63, 48, -20).Rounded(7);
        foreach (var side in new[] { ear, ear.Mirrored() })
        {
            Bit(canvas, side, Fur);
            canvas.Fill(side.Scaled(.5f, .5f, side.Bounds.MidX * 1.25f, -50), Pink.Light);
        }
        // Whiskers and ears come before the ring, whose outer edge at 53.6 hides their inner ends.
        // Stripes and paws come after it, to lie on the fur.
        canvas.Stroke(Svg("M52 4 L62 1 M51 12 L61 14 M-52 4 L-62 1 M-51 12 L-61 14"), Ink, 1.8f);
        Ring(canvas, Fur, 3.8f);
        canvas.Stroke(Svg("M0 -52 V-48 M8 -51.5 L7.5 -47.5 M-8 -51.5 L-7.5 -47.5"), Fur.Dark, 3);
        foreach (var x in new[] { -24, 24 })
        {
            Bit(canvas, Oval(x, 47, 11, 9.5f), Paper);
            canvas.Fill(Union(Oval(x, 50, 4.4f, 3.2f), Circle(x - 5.5f, 45, 1.9f), Circle(x, 42.5f, 1.9f), Circle(x + 5.5f, 45, 1.9f)), Pink);
        }
    }

    private static void Champion(SKCanvas canvas)
    {
        // Eight leaves on each side, from 64 to 169 degrees, leave the top free for the crown and
        // the bottom for the gem.
        foreach (var side in new[] { -1, 1 })
            for (var angle = 64; angle < 170; angle += 15)
                using (On(canvas, side * angle, turns: true))
                    Bit(canvas, Oval(0, -5, 8.5f, 4, side * 40), Sun);
        Ring(canvas, Sun, 3.2f);
        Bit(canvas, Polygon(-15, -42, -19, -59, -8, -52, 0, -63, 8, -52, 19, -59, 15, -42).Rounded(3), Sun);
        canvas.Toy(Circle(0, -48, 3.2f), Blue, 1, .6f);
        Bit(canvas, RegularPolygon(0, 51, 11, 6, 0, 2), Coral);
        canvas.Shine(-3, 47, 3.4f, 1.6f);
    }

    private static void Fizz(SKCanvas canvas, float time)
    {
        Ring(canvas, Blue, 4);
        for (var i = 0; i < 12; i++)
        {
            // The division i / 2 drops the remainder, so the bubbles form six pairs. In one loop a
            // bubble covers a sixth of the way and ends where the next pair began: i = 0 at time 1
            // is where i = 2 is at time 0. The remainder by 1 sends those past the top back to the
            // start.
            var way = (i / 2 + time + i % 2 * .5f) / 6 % 1;
            // Odd bubbles rise on the right and even ones on the left, from 178 degrees near the
            // bottom to 8 near the top. They are smallest at both ends, which hides the jump back,
            // and largest halfway, at 1.3.
            using var place = On(canvas, (i % 2 * 2 - 1) * (178 - way * 170), .25f + 1.05f * MathF.Sin(way * MathF.PI));
            canvas.Toy(Circle(0, 0, 7), new(White, Blue.Light, Blue.Base), 1.3f, 1.4f, Blue.Dark);
            canvas.Shine(-2.4f, -2.8f, 2.4f, 1.4f);
        }
        // The x is also the phase, so the three balls of foam swell at different moments.
        foreach (var (x, size) in new[] { (-11f, 7f), (11, 7), (0, 9) })
            Bit(canvas, Circle(x, 51, size + .8f * MathF.Sin(time * MathF.Tau + x)), Foam);
    }

    private static void Night(SKCanvas canvas, float time)
    {
        Ring(canvas, new(Grape.Base, Grape.Dark, Shade), 4.6f);
        // Nine stars from 8 to 264 degrees leave a gap for the moon at -48. Each shrinks and grows
        // once in a loop, between 0.24 and 1, and i * .37 keeps them out of step.
        for (var i = 0; i < 9; i++)
            using (On(canvas, 8 + i * 32, .62f + .38f * MathF.Sin((time + i * .37f) * MathF.Tau)))
                canvas.Toy(i % 2 == 0 ? PuffyStar(0, 0, 10, 5.4f, i * 20) : Star(0, 0, 9, 3, 4), i % 2 == 0 ? Sun : Foam, 1.3f, 1);
        // On moves the origin first, so the moon then rocks by up to 10 degrees around its own
        // place and not around the picture.
        using (On(canvas, -48))
        using (canvas.Turned(10 * MathF.Sin(time * MathF.Tau), 0, 0))
            Bit(canvas, Circle(-2, -2, 16).Without(Circle(6, -7, 13)), Sun);
    }
}
