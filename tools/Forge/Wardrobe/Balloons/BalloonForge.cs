/*
 * Draws the bubbles as vector pictures around the origin, and writes them as sprites for the game,
 * larger sprites for the interface and item icons. The table All pairs an item and a name with a
 * drawing method, and Make runs through it once per kind of picture. Most of the look comes from
 * Ball, which shades a shape, clips a pattern to it and lays highlights and the outline on top.
 * Around that call the order matters: what is drawn before Ball ends up behind the bubble, and
 * what is drawn after it lies in front.
 */
using Kiv.Forge.Drawing;
using Kiv.Forge.Wardrobe.Tailoring;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Wardrobe.Balloons;

/// <summary>
/// Bubbles that players can own. All are as round and large as the plain one, so that they look just as dangerous.
/// Their lower middle stays free for the team's sign.
/// </summary>
internal static class BalloonForge
{
    /// <summary>
    /// Shared by the shading, the outline and several patterns. Other drawings have coordinates
    /// that were chosen to fit this size, such as the spikes of Puffer, so they need a look too
    /// when it changes.
    /// </summary>
    private const float Radius = 23.5f;

    /// <summary>How far the middle of the ball is above the middle of its cell.</summary>
    private const float Lift = 8;

    private static readonly SKColor EyeColor = Rgb(0x2B2350);

    /// <summary>
    /// The plain bubble has to stay first, because Make skips the first entry when it makes icons.
    /// The last two digits of an item must be unique here, since they name the sprite in the game.
    /// </summary>
    private static readonly (int Item, string Name, Action<SKCanvas> Draw)[] All =
    [
        (0, "plain", canvas => Ball(canvas, Blue)),
        (121001, "melon", Melon), (121002, "beach_ball", BeachBall), (121003, "kitten", Kitten), (121004, "strawberry", Strawberry),
        (121005, "puffer", Puffer), (121006, "octopus", Octopus), (121007, "fish_bowl", FishBowl), (121008, "planet", Planet),
        (121009, "pumpkin", Pumpkin), (121010, "mirror_ball", MirrorBall),
    ];

    /// <summary>
    /// Makes a new path on each call, so nobody shares one.
    /// </summary>
    private static SKPath Round => Circle(0, 0, Radius);

    /// <summary>
    /// Item 121003 becomes ballon_03, and the plain one, item 0, becomes ballon_00. The game's
    /// sprite has the middle of the ball Lift above the origin; the interface's sprite is raised by
    /// the whole radius, so the ball rests with its lowest point on the origin.
    /// </summary>
    [Forge("balloons", "tools/Forge/Drawing", "tools/Forge/Wardrobe/Tailoring/ItemIcon.cs")]
    private static void Make(ForgeContext context) => SpriteWriter.Write(context,
    [
        .. All.Select(one => new Sprite($"ingame/game/ballon_{one.Item % 100:00}", canvas => Draw(canvas, one.Draw, -Lift)) { Reach = 50 }),
        .. All.Select(one => new Sprite($"ui/commons/balloons/{one.Name}", canvas => Draw(canvas, one.Draw, -Radius)) { Reach = 64, Scale = 5 }),
        .. All.Skip(1).Select(one => ItemIcon.Of(one.Item, one.Draw, width: 76, y: -2)),
    ]);

    private static void Draw(SKCanvas canvas, Action<SKCanvas> ball, float y)
    {
        using (canvas.At(0, y))
            ball(canvas);
    }

    /// <summary>Draws a wet ball with a pattern under its highlights.</summary>
    private static void Ball(SKCanvas canvas, Tone tone, Action? pattern = null, SKPath? shape = null)
    {
        // Without a shape of its own the ball is a circle. Strawberry and Pumpkin pass another
        // outline, which then bounds the shading, the pattern and the line alike.
        shape ??= Round;
        canvas.Fill(shape, Radial(-7, -10, Radius * 1.6f, [tone.Light, tone.Base, Mix(tone.Base, tone.Dark, .7f)], [0, .45f, 1]));
        // The clip lets patterns run past the edge without care. It ends before the highlights, so
        // these lie on top of the pattern, and the outline comes last to cover the cut edge.
        using (canvas.Inside(shape))
            pattern?.Invoke();
        canvas.Rim(shape, -3, -4.5f, 2.6f, Mix(tone.Dark, Shade, .3f).Alpha(.4f));
        canvas.Rim(shape, -1.2f, -2.6f, .8f, White.Alpha(.5f));
        canvas.Shine(-10, -14, 6.4f, 3.4f, -36, .95f, .3f);
        canvas.Fill(Circle(-17, -6.5f, 1.7f), White.Alpha(.95f));
        canvas.Stroke(shape, tone.Line, 2.6f);
    }

    /// <summary>
    /// Draws cheeks, eyes and glints at the height y. The distance is from the middle to each eye:
    /// 9.5 puts the eyes at -9.5 and 9.5 and the cheeks 5 farther out, at -14.5 and 14.5.
    /// </summary>
    private static void Face(SKCanvas canvas, float y, float apart = 9.5f)
    {
        foreach (var side in new[] { -1, 1 })
        {
            canvas.Fill(Oval(side * (apart + 5), y + 5.5f, 3.8f, 2.4f), Coral.Base.Alpha(.6f), .5f);
            canvas.Fill(Oval(side * apart, y, 3, 3.9f), EyeColor);
            // The glint is not mirrored: it sits left of the middle in both eyes, as if from one
            // light.
            canvas.Fill(Circle(side * apart - .9f, y - 1.4f, 1.25f), White);
        }
    }

    private static void Bit(SKCanvas canvas, SKPath shape, Tone tone) => canvas.Toy(shape, tone, 1.9f, 1.3f);

    private static void Melon(SKCanvas canvas)
    {
        // The stalk comes before the ball, which hides its lower end.
        canvas.Stroke(Curve(0, -22, 0, -30, 6, -29, 10, -27, 8, -25), Leaf.Line, 3);
        Ball(canvas, Leaf, () =>
        {
            for (var i = -2; i <= 2; i++)
            {
                // Each stripe runs from pole to pole in 13 points. The sine bulges it like a line
                // of longitude, and odd and even steps shift it by 1.2 to either side for the
                // zigzag. For i = 2, step 6 gives x = 21 - 1.2 = 19.8 at y = 0; for i = 0 only the
                // zigzag is left.
                var points = Enumerable.Range(0, 13).SelectMany(step =>
                    new[] { i * 10.5f * MathF.Sin(step * MathF.PI / 12) + (step % 2 - .5f) * 2.4f, -Radius * MathF.Cos(step * MathF.PI / 12) });
                canvas.Stroke(Curve([.. points]), Rgb(0x13794F), 4.4f);
            }
        });
    }

    private static void BeachBall(SKCanvas canvas) => Ball(canvas, Foam, () =>
    {
        // Three panels, turned by 8, 128 and 248 degrees, leave gaps in which the pale ball shows
        // as the other panels. They are turned around the origin first and moved afterwards, so
        // that they all meet at (5, -9), where the white cap covers the joint.
        foreach (var (i, tone) in new[] { Coral, Sun, Blue }.Index())
            canvas.Fill(Svg("M0 0 Q24 -8 44 14 L22 50 Q20 14 0 0Z").Turned(i * 120 + 8, 0, 0).Moved(5, -9), tone);
        canvas.Fill(Circle(5, -9, 4.6f), White);
        canvas.Stroke(Circle(5, -9, 4.6f), Foam.Line, 1.4f);
    });

    private static void Kitten(SKCanvas canvas)
    {
        canvas.Toy(Tube("M16 14 Q31 14 29 1", 5.5f), Fur, 2, 1);
        var ear = Polygon(7, -20, 22, -32, 22.5f, -7).Rounded(4);
        // Tail and ears are drawn before the ball, so that it covers where they join.
        foreach (var side in new[] { ear, ear.Mirrored() })
        {
            Bit(canvas, side, Fur);
            canvas.Fill(side.Scaled(.5f, .55f, side.Bounds.MidX * 1.2f, -22), Pink.Light);
        }
        Ball(canvas, Fur, () =>
        {
            canvas.Fill(Oval(0, 13, 17, 15), Paper);
            canvas.Stroke(Svg("M0 -24 V-15 M6 -24 L5 -17 M-6 -24 L-5 -17"), Fur.Dark, 2.8f);
        });
        Face(canvas, -6);
        canvas.Stroke(Svg("M-4 -3 Q-2 0 0 -3.5 Q2 0 4 -3 M18 -2 L27 -4 M18 2 L26 3 M-18 -2 L-27 -4 M-18 2 L-26 3"), EyeColor, 1.3f);
    }

    private static void Strawberry(SKCanvas canvas)
    {
        Ball(canvas, new(Coral.Light, Rgb(0xFF4D63), Coral.Dark), () =>
        {
            // Odd rows start 5 farther right, which staggers the seeds: -20, -10, 0, 10, 20 and
            // then -15, -5, 5, 15. The column is also the angle of the seed, so seeds lean more
            // towards the sides.
            for (var row = 0; row < 4; row++)
                for (var x = -20 + row % 2 * 5; x < 24; x += 10)
                    canvas.Fill(Oval(x, -8 + row * 8.5f, 1.2f, 2, x), Sun.Light);
        }, Blob(0, -22, 18, -18, 24, -2, 16, 16, 0, 25, -16, 16, -24, -2, -18, -18));
        Bit(canvas, Tube("M1 -21 Q1 -27 5 -30", 3), Leaf);
        // Flattened around the origin before it moves to the top; the other way round, the scaling
        // would change its height on the ball as well. The leaves follow the ball because they lie
        // on it.
        Bit(canvas, Star(0, 0, 18, 7, 6, -90, 3).Scaled(1, .5f, 0, 0).Moved(1, -20), Leaf);
    }

    private static void Puffer(SKCanvas canvas)
    {
        // The spikes reach 30.5 and the notches between them 21. The ball, with its radius of
        // 23.5, therefore hides the notches and leaves 7 units of each spike visible.
        Bit(canvas, Star(0, 0, 30.5f, 21, 14, -90, 2), Tangerine);
        Ball(canvas, Sun, () => canvas.Fill(Oval(0, 18, 27, 16), Paper));
        Face(canvas, -7, 11);
        canvas.Toy(Oval(0, -4, 3.6f, 2.9f), Coral, 1, .6f);
        canvas.Fill(Circle(0, -4, 1.3f), EyeColor);
    }

    private static void Octopus(SKCanvas canvas)
    {
        foreach (var arm in new[] { "M12 12 Q28 22 29 8", "M6 16 Q12 28 20 23" })
        {
            Bit(canvas, Tube(arm, 6.5f), Pink);
            Bit(canvas, Tube(arm, 6.5f).Mirrored(), Pink);
        }
        Ball(canvas, Pink, () => canvas.Fill(Union(Circle(9, -17, 3.4f), Circle(16, -12, 2.2f), Circle(2, -20, 1.8f)), Pink.Light));
        Face(canvas, -5);
        canvas.Stroke(Curve(-2.6f, -3, 0, 0, 2.6f, -3), EyeColor, 1.4f);
    }

    private static void FishBowl(SKCanvas canvas)
    {
        // Water, weeds, sand and fish are all part of the pattern, so the glass clips them and its
        // highlights lie over them.
        Ball(canvas, Foam, () =>
        {
            canvas.Fill(Wave(-30, -13, 60, 1.6f, 16, 50), Down(-14, 24, Blue.Light, Blue));
            canvas.Stroke(Svg("M-14 20 Q-19 12 -15 7 Q-12 3 -15 -1 M16 20 Q20 14 16 9"), Leaf.Dark, 3);
            canvas.Fill(Oval(0, 25, 22, 8), Sand);
            canvas.Toy(Oval(4, -4, 8, 5.6f).With(Polygon(9, -4, 18, -10, 17, 2).Rounded(2)), Tangerine, 1.2f, 1);
            canvas.Fill(Circle(0, -5, 1.4f), EyeColor);
        });
        Bit(canvas, Rect(-12, -26, 24, 5, 2.5f), Foam);
    }

    private static void Planet(SKCanvas canvas)
    {
        // The ring goes around the planet by being drawn twice: whole before the ball, which hides
        // its middle, and then only its lower half in front. The tilt lasts to the end of the
        // method, so both halves and the clip turn together and meet.
        var ring = Oval(0, 0, 34, 10.5f).Without(Oval(0, -1.2f, 26, 5.6f));
        using var tilt = canvas.Turned(-14, 0, 0);
        Bit(canvas, ring, Sun);
        Ball(canvas, Grape, () =>
        {
            canvas.Stroke(Svg("M-26 -12 Q0 -3 26 -12 M-26 12 Q0 22 26 12"), Pink.Base.Alpha(.7f), 4.4f);
            canvas.Fill(Star(11, -15, 4.6f, 1.6f, 4), White);
        });
        using (canvas.Inside(Rect(-40, 0, 80, 20)))
            Bit(canvas, ring, Sun);
    }

    private static void Pumpkin(SKCanvas canvas)
    {
        Bit(canvas, Tube("M0 -19 Q0 -26 5 -28", 5), Leaf);
        Ball(canvas, Tangerine, () =>
        {
            canvas.Stroke(Oval(0, 0, 7, 24), Tangerine.Dark.Alpha(.6f), 1.5f);
            canvas.Stroke(Oval(0, 0, 16.5f, 23), Tangerine.Dark.Alpha(.6f), 1.5f);
            // One eye is made on the right and mirrored. Eyes and mouth form one path, stroked
            // first and filled afterwards, so the fill covers the inner half of the line.
            var eye = Polygon(4, -3, 15, -3, 9.5f, -12.5f).Rounded(2);
            var cuts = Union(eye, eye.Mirrored(), Svg("M-17 3 L-9 6 L-7 10 L-3 7 H3 L7 10 L9 6 L17 3 Q13 18 0 18 Q-13 18 -17 3Z"));
            canvas.Stroke(cuts, Tangerine.Line, 2.2f);
            canvas.Fill(cuts, Sun.Light);
        }, Union(Oval(-11, 1, 14, 21), Oval(11, 1, 14, 21), Oval(0, 1, 13, 23)));
    }

    private static void MirrorBall(SKCanvas canvas)
    {
        canvas.Stroke(Circle(0, -26, 3.4f), Grape.Line, 2.4f);
        Ball(canvas, Grape, () =>
        {
            SKColor[] tiles = [White, Blue.Light, Grape.Light, Pink.Light, Foam, Teal.Light];
            // Tiles are 0.88 of a cell wide and high, and the grape ball shows through the gaps as
            // joints. Eight columns against a factor of 9 give every tile a different number for
            // Scatter, whose result has to stay below 1 to be a valid index.
            for (var row = -4; row < 4; row++)
                for (var column = -4; column < 4; column++)
                {
                    var (right, below) = (column + .88f, row + .88f);
                    canvas.Fill(Polygon([.. On(column, row), .. On(right, row), .. On(right, below), .. On(column, below)]),
                        tiles[(int)(Scatter(row * 9 + column) * tiles.Length)]);
                }
        });
        // The sparkles are drawn after the ball and outside its clip, so they can stick out over
        // the edge.
        foreach (var (x, y, size) in new[] { (20f, -18f, 9f), (-22, 13, 6.5f) })
            canvas.Toy(Star(x, y, size, size * .3f, 4, -90, 1), Sun, 1, .4f);

        // Projects a point of the grid onto a sphere, with 4 steps from the middle to the edge.
        // Columns 0, 2 and 4 of row 0 give x = 0, 17 and 24, so tiles get narrower towards the
        // side. The sphere's 24 is a little more than the ball's radius, which leaves no bare rim.
        static float[] On(float column, float row) =>
            [24 * MathF.Sin(column * MathF.PI / 8) * MathF.Cos(row * MathF.PI / 8), 24 * MathF.Sin(row * MathF.PI / 8)];
    }
}
