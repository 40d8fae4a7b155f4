/*
 * Holds the drawing routines for the stickers, laid out around the origin in the 100-unit square.
 * The Things table calls those with a swing: 0 gives the still picture, and values from -1 to 1
 * give the frames of the emoji. Parts are painted from back to front, mostly through Thing, so
 * later calls cover the ends of earlier ones. Where a whole picture moves, a canvas transform is
 * held by a using declaration and applies until the method ends.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Wardrobe.Stickers;

internal static partial class StickerForge
{
    /// <summary>
    /// The face has a fixed size and reaches 22 units to either side of x, so the shape below must
    /// be wider than 44 there.
    /// </summary>
    private static void Smile(SKCanvas canvas, float x, float y)
    {
        canvas.Fill(Union(Oval(x - 17, y + 6, 5, 3.2f), Oval(x + 17, y + 6, 5, 3.2f)), Coral.Base.Alpha(.6f));
        canvas.Stroke(Svg("M-15 1 Q-11 -6 -7 1 M7 1 Q11 -6 15 1 M-5 7 Q0 13 5 7").Moved(x, y), Ink, 3);
    }

    /// <summary>
    /// Draws a four-pointed star whose inner radius is a third of the outer one. Callers pass swing
    /// through the size, which makes it sparkle.
    /// </summary>
    private static void Twinkle(SKCanvas canvas, float x, float y, float size) => canvas.Toy(Star(x, y, size, size * .33f, 4), Paper, 1.6f, .5f);

    private static void Splash(SKCanvas canvas, float swing)
    {
        // Odd arms grow while even ones shrink: at swing 1 their half-lengths are 17 and 11. As
        // seven is odd, the last arm and the first move alike.
        var arms = Enumerable.Range(0, 7).Select(i => Oval(0, -27, 8.5f, 14 + 3 * swing * (i % 2 * 2 - 1)).Turned(i * 360f / 7, 0, 0));
        // Body and arms become one path first, so Thing paints them as a single shape.
        Thing(canvas, Union([Circle(0, 0, 27), .. arms]), Blue);
        canvas.Stroke(Svg("M-16 -9 L-7 -4 L-16 1 M16 -9 L7 -4 L16 1"), Ink, 3.4f);
        canvas.Toy(Svg("M-8 6 H8 Q8 18 0 18 Q-8 18 -8 6Z"), Coral, 2, 1, Ink);
    }

    private static void Fishbone(SKCanvas canvas, float swing)
    {
        // The fish rocks around a resting tilt of -18 degrees, between -27 and -9.
        using var tilt = canvas.Turned(-18 + 9 * swing, 0, 0);
        Thing(canvas, Union(Tube("M-14 0 H30 M-2 -17 Q4 0 -2 17 M11 -14 Q17 0 11 14", 6), Polygon(24, 0, 43, -17, 38, 0, 43, 17).Rounded(3),
            Svg("M-14 -22 Q-38 -20 -45 0 Q-38 20 -14 22 Q-8 0 -14 -22Z")), Paper);
        canvas.Stroke(Svg("M-31 -10 L-21 0 M-21 -10 L-31 0 M-38 7 Q-30 12 -25 9"), Ink, 3);
    }

    private static void Lifebuoy(SKCanvas canvas, float swing)
    {
        var ring = Circle(0, 0, 42).Without(Circle(0, 0, 19));
        Thing(canvas, ring, Paper);
        // The wedges reach out to 54 units and in to the centre, so they need the clip to stay on
        // the ring. Only they turn with swing; the ring itself looks the same at any angle.
        using (canvas.Inside(ring))
            for (var angle = 0; angle < 360; angle += 90)
                canvas.Fill(Polygon(0, 0, -22, -54, 22, -54).Turned(angle + 45 + 14 * swing, 0, 0), Coral);
        // Comes after the stripes, which would otherwise cover it, and outside the clip.
        canvas.Rim(ring, -3, -4, 2, Shade.Alpha(.3f));
        canvas.Gloss(-19, -26, 7);
    }

    private static void Heart(SKCanvas canvas, float swing)
    {
        // Scales between 0.93 and 1.07 around the origin, so the face and the patch beat along
        // with the heart.
        using var beat = canvas.At(0, 0, 1 + .07f * swing);
        Thing(canvas, Svg("M0 38 C-60 2 -42 -44 -14 -34 Q-5 -30 0 -21 Q5 -30 14 -34 C42 -44 60 2 0 38Z"), Pink);
        Smile(canvas, 0, 0);
        // The turn is around the middle of the rectangle: 10 + 28 / 2 = 24 and -29 + 12 / 2 = -23.
        // Move both together.
        canvas.Toy(Rect(10, -29, 28, 12, 5).Turned(38, 24, -23), Sand, 1.8f, 1);
    }

    private static void Sunrise(SKCanvas canvas, float swing)
    {
        // Only the rays take the swing. The disc and the face come later and stay still.
        Thing(canvas, Star(0, 0, 48, 30, 10, 9 * swing, 5), Tangerine);
        Thing(canvas, Circle(0, 0, 27), Sun);
        Smile(canvas, 0, -1);
    }

    private static void Popper(SKCanvas canvas, float swing)
    {
        var cone = Polygon(-42, 42, -20, -14, 14, 20).Rounded(5);
        Thing(canvas, cone, Grape);
        // The stripes run past the edges of the cone, and the clip trims them.
        using (canvas.Inside(cone))
            canvas.Stroke(Svg("M-36 4 L-4 36 M-46 20 L-20 46"), Sun, 6);
        Thing(canvas, Oval(-3, 3, 24, 7, 45), Pink);
        // From here on, coordinates count from the mouth of the cone at (-3, 3), so the spray
        // grows out of it, at a scale from 0.86 to 1.02.
        using var spray = canvas.At(-3, 3, .94f + .08f * swing);
        canvas.Toy(Tube("M2 -10 Q-4 -24 6 -28 Q14 -32 8 -44", 4), Coral, 1.8f, 1);
        canvas.Toy(Tube("M12 -2 Q22 -12 28 -4 Q34 2 44 -6", 4), Blue, 1.8f, 1);
        canvas.Toy(PuffyStar(32, -30, 13, 7, 20 * swing), Sun, 2, 1.5f);
        canvas.Toy(Union(Circle(-14, -34, 4), Circle(34, 18, 4)), Leaf, 1.8f, 1);
    }

    private static void Trophy(SKCanvas canvas, float swing)
    {
        // The handles come first so that the cup hides their inner ends.
        Thing(canvas, Tube("M-24 -28 C-46 -32 -42 -2 -18 0 M24 -28 C46 -32 42 -2 18 0", 5), Sun);
        Thing(canvas, Svg("M-28 -38 H28 C28 -4 18 8 6 12 L9 30 H-9 L-6 12 C-18 8 -28 -4 -28 -38Z").Rounded(4), Sun);
        Thing(canvas, Rect(-21, 29, 42, 14, 5), Grape);
        canvas.Fill(Star(0, -16, 14, 7, 5), Tangerine.Dark);
        Twinkle(canvas, 33, -35, 10 + 4 * swing);
        // Uses the opposite sign to the other twinkle: at swing 1 the sizes are 14 and 5, at -1
        // they are 6 and 11.
        Twinkle(canvas, -34, 20, 8 - 3 * swing);
    }

    private static void Crown(SKCanvas canvas, float swing)
    {
        using var tilt = canvas.Turned(6 * swing, 0, 20);
        Thing(canvas, Polygon(-30, 32, -39, -16, -17, 2, 0, -28, 17, 2, 39, -16, 30, 32).Rounded(5), Sun);
        Thing(canvas, Rect(-33, 24, 66, 12, 6), Paper);
        // Three jewels sit near the tips of the polygon above, so they must move with it. The
        // fourth lies on the front.
        foreach (var (x, y, tone) in new[] { (-37, -18, Blue), (0, -31, Coral), (37, -18, Leaf), (0, 9, Grape) })
            canvas.Toy(Circle(x, y, 6.5f), tone, 2.4f, 1.5f);
        Twinkle(canvas, 21, -35, 8 + 3 * swing);
    }

    private static void Mallet(SKCanvas canvas, float swing)
    {
        using var blow = canvas.Turned(-22 + 10 * swing, 0, 6);
        // The handle starts at -6, inside the head, which ends at -2 and is painted over it.
        Thing(canvas, Tube("M0 -6 V38", 9), Sun);
        Thing(canvas, Rect(-28, -32, 56, 30, 6), Coral);
        canvas.Stroke(Svg("M-17 -30 V-4 M17 -30 V-4"), Coral.Dark, 2.4f);
        Thing(canvas, Union(Rect(-35, -34, 10, 34, 5), Rect(25, -34, 10, 34, 5)), Sun);
        canvas.Fill(Star(0, -17, 10, 5, 5), Paper);
    }

    private static void Ghost(SKCanvas canvas, float swing)
    {
        // Moves up and down by 3 units and tilts by up to 5 degrees at the same time.
        using var drift = canvas.At(0, 3 * swing, 1, 5 * swing);
        Thing(canvas, Union(Svg("M-29 -8 C-29 -50 29 -50 29 -8 V32 Q20 44 11 32 Q0 44 -11 32 Q-20 44 -29 32Z"), Oval(-33, 4, 10, 6, 25),
            Oval(33, -2, 10, 6, -35)), Foam);
        Smile(canvas, 0, -10);
    }

    private static void Umbrella(SKCanvas canvas, float swing)
    {
        using var tilt = canvas.Turned(8 * swing, 0, 0);
        // The shaft starts at -42 while the canopy tops out at about -36, so a tip still shows
        // above it.
        Thing(canvas, Tube("M0 -42 V32 Q0 42 -9 41 Q-15 40 -15 33", 5), Wood);
        Thing(canvas, Svg("M-43 6 C-40 -50 40 -50 43 6 Q30 -4 15 7 Q0 -4 -15 7 Q-30 -4 -43 6Z"), Teal);
        Smile(canvas, 0, -16);
    }

    private static void Shield(SKCanvas canvas, float swing)
    {
        var shield = Svg("M0 -41 Q16 -30 35 -31 C38 10 22 32 0 43 C-22 32 -38 10 -35 -31 Q-16 -30 0 -41Z");
        Thing(canvas, shield, Sun);
        // The smaller copy of the same path leaves the first one visible as a border, so both
        // follow any change to the outline.
        canvas.Toy(shield.Scaled(.78f, .78f, 0, 0), Blue, 1.6f, 3);
        canvas.Toy(Teams.Heart(0, 0, 15 + 2 * swing), Paper, 1.6f, 1.5f);
        Twinkle(canvas, 32, -33, 9 + 3 * swing);
    }

    private static void Rocket(SKCanvas canvas, float swing)
    {
        // The rocket is drawn upright, and the fixed 40 degrees lean it into flight. Swing only
        // shifts it and lengthens the flame.
        using var flight = canvas.At(2 * swing, 0, 1, 40);
        Thing(canvas, Polygon(-10, 24, 10, 24, 0, 52 + 5 * swing).Rounded(5), Tangerine);
        Thing(canvas, Polygon(0, -10, 28, 16, 27, 32, 0, 18, -27, 32, -28, 16).Rounded(5), Coral);
        var body = Svg("M0 -50 C26 -28 20 10 12 26 H-12 C-20 10 -26 -28 0 -50Z");
        Thing(canvas, body, Paper);
        // The circle is larger than the nose, and the clip cuts it to the body, colouring it from
        // the tip at -50 down to -28.
        using (canvas.Inside(body))
            canvas.Fill(Circle(0, -58, 30), Coral);
        canvas.Toy(Circle(0, -8, 9), Blue, 2.4f, 2);
    }

    private static void Bell(SKCanvas canvas, float swing)
    {
        using var ring = canvas.Turned(11 * swing, 0, -20);
        // The clapper gets its own shift on top of the bell's turn. It is painted first, so the
        // bell hides its upper part.
        Thing(canvas, Circle(-7 * swing, 33, 9), Tangerine);
        Thing(canvas, Svg("M-36 28 C-22 12 -34 -32 0 -32 C34 -32 22 12 36 28 Q0 36 -36 28Z"), Sun);
        Thing(canvas, Union(Oval(-12, -35, 12, 7, 15), Oval(12, -35, 12, 7, -15)), Coral);
        Smile(canvas, 0, 3);
    }

    private static void Medal(SKCanvas canvas, float swing)
    {
        // The pivot lies near the top of the ribbon, so the medal hangs from there.
        using var dangle = canvas.Turned(6 * swing, 0, -42);
        var band = Polygon(-28, -43, -8, -43, 10, -8, -8, -4);
        Thing(canvas, band, Blue);
        // The mirrored half crosses over the first one, and the disc then covers the lower ends of
        // both.
        Thing(canvas, band.Mirrored(), Coral);
        Thing(canvas, Circle(0, 15, 28), Sun);
        canvas.Stroke(Circle(0, 15, 20), Sun.Dark, 2.4f);
        canvas.Stroke(Svg("M-6 9 L1 4 V26 M-6 26 H8"), Tangerine.Dark, 5);
    }

    private static void CoolStar(SKCanvas canvas, float swing)
    {
        using var tilt = canvas.Turned(9 * swing, 0, 4);
        Thing(canvas, PuffyStar(0, 4, 48, 27), Sun);
        // The bar overlaps both lenses, and the union makes one pair of glasses of them. The
        // glints must follow, or the dark fill would hide them.
        canvas.Fill(Union(Rect(-22, -7, 19, 14, 6), Rect(3, -7, 19, 14, 6), Rect(-25, -7, 50, 4, 2)), Ink);
        canvas.Stroke(Svg("M-17 -2 L-13 -4 M8 -2 L12 -4"), White, 2);
        canvas.Stroke(Svg("M-6 15 Q3 20 9 13"), Ink, 3);
    }

    /// <summary>
    /// Takes no swing because it is used only as a still picture in text, so it has no place in the
    /// Things table.
    /// </summary>
    private static void Megaphone(SKCanvas canvas)
    {
        Thing(canvas, Tube("M-24 10 L-18 34", 11), Blue);
        Thing(canvas, Polygon(-43, -12, -20, -12, 16, -33, 16, 33, -20, 12, -43, 12).Rounded(5), Coral);
        Thing(canvas, Oval(16, 0, 9, 33), Paper);
        canvas.Toy(Tube("M34 -18 L43 -25 M36 0 H45 M34 18 L43 25", 4), Sun, 2, 1);
    }
}
