/*
 * Paints the stands with flat shapes around the origin, where the character's feet are. Make uses
 * each painter twice, once for the picture on the screen and once for the item's icon. Later
 * shapes cover earlier ones, so the painters work from back to front and hide the ends of poles,
 * crystals and the like under what follows. Slab gives a flat outline its thickness, Pool lays
 * water under the stands that float, and Thing draws the other outlined pieces.
 */
using Kiv.Forge.Drawing;
using Kiv.Forge.Wardrobe.Tailoring;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Wardrobe.Footholds;

/// <summary>Stands for characters on screens. They are 320 units wide, with the pivot at the feet, and their middle stays free.</summary>
internal static class FootholdForge
{
    /// <summary>
    /// The item id is for the icon and the name is part of the picture's path, so a new stand needs
    /// just one entry here.
    /// </summary>
    private static readonly (int Item, string Name, Action<SKCanvas> Draw)[] All =
    [
        (122001, "lily_pad", LilyPad), (122002, "cake", Cake), (122003, "cloud", Cloud), (122004, "raft", Raft), (122005, "ice_floe", IceFloe),
        (122006, "moon", Moon),
    ];

    [Forge("footholds", "tools/Forge/Drawing", "tools/Forge/Wardrobe/Tailoring/ItemIcon.cs")]
    private static void Make(ForgeContext context) => SpriteWriter.Write(context,
    [
        .. All.Select(one => new Sprite($"ui/commons/footholds/{one.Name}_picture", one.Draw) { Reach = 200, Scale = 1.75f }),
        .. All.Select(one => ItemIcon.Of(one.Item, one.Draw, width: 344)),
    ]);

    private static void Thing(SKCanvas canvas, SKPath shape, Tone tone, float depth = 4) => canvas.Toy(shape, tone, 3.2f, depth);

    /// <summary>Draws a stand with a top and a side below it.</summary>
    private static void Slab(SKCanvas canvas, SKPath top, float height, Tone above, Tone side)
    {
        // Nine copies of the top, from 0 to the full height, are joined into one solid side. For
        // the cake's height of 42 they are 5.25 apart. A much greater height would need more
        // copies, or the side's edge would show steps.
        var body = Union(Enumerable.Range(0, 9).Select(step => top.Moved(0, height * step / 8)));
        // The line is drawn before the fills, which cover its inner half, so about 3.2 of its 6.4
        // units stay visible around the stand.
        canvas.Stroke(body, side.Line, 6.4f);
        canvas.Fill(body, Linear(-150, 0, 150, 0, side.Light, side.Base, side.Dark));
        canvas.Fill(top, Down(top.Bounds.Top, top.Bounds.Bottom, above.Base, Mix(above.Base, above.Light, .7f)));
        canvas.Rim(top, 0, -4, 1.5f, above.Light);
    }

    /// <summary>
    /// Must be called before the stand is drawn, since it would cover it.
    /// </summary>
    private static void Pool(SKCanvas canvas, float y)
    {
        // The water covers the ground, so that it looks like a pond where the stand is on land.
        canvas.Fill(Oval(0, y, 162, 52), Blue.Dark.Alpha(.5f));
        canvas.Fill(Oval(0, y, 160, 50), Down(y - 50, y + 50, Blue.Base, Blue.Light));
        canvas.Dashes(Oval(0, y, 150, 44), White, 4, 70, 14, SKStrokeCap.Round);
    }

    private static void LilyPad(SKCanvas canvas)
    {
        Pool(canvas, 8);
        // The notch is cut out of the outline itself, so the side from Slab follows it too. It
        // opens at the front left, where the flower lies.
        var pad = Oval(0, 0, 138, 43).Without(Polygon(-52, 16, -150, 40, -92, 62));
        Slab(canvas, pad, 8, Leaf, new(Leaf.Base, Leaf.Dark, Leaf.Dark));
        // Ten veins run outwards along flattened circles, 36 degrees apart. The clip keeps them
        // out of the notch.
        using (canvas.Inside(pad))
            for (var turn = 10; turn < 360; turn += 36)
                canvas.Stroke(Line(SinCos(turn).Cos * 26, SinCos(turn).Sin * 8, SinCos(turn).Cos * 118, SinCos(turn).Sin * 35), Leaf.Dark.Alpha(.35f), 3);
        // Pets stand at the left, and bubbles lie at the right.
        foreach (var turn in new[] { -72, 72, -38, 38, 0 })
            Thing(canvas, Svg("M0 0 C-15 -10 -11 -29 0 -38 C11 -29 15 -10 0 0Z").Turned(turn, 0, 0).Moved(-84, 44), Math.Abs(turn) == 38 ? Paper : Pink);
        // All petals start at (-84, 44), the outer ones first and the upright one last. This
        // centre comes after them to cover the point where they meet.
        Thing(canvas, Oval(-84, 41, 9, 6), Sun, 2);
    }

    private static void Cake(SKCanvas canvas)
    {
        Slab(canvas, Oval(0, 44, 160, 47), 5, Foam, Foam);
        Slab(canvas, Oval(0, 0, 136, 40), 42, Pink, Sand);
        // Angles run clockwise from the right, so 4 to 176 degrees is the front half. The arc is
        // close to the top's edge lowered by 29, which puts the stripe on the side of the cake.
        canvas.Stroke(Build(path => path.AddArc(new SKRect(-134, -11, 134, 69), 4, 172)), Coral, 6);
        // The drips stand at 20 to 160 degrees along the front edge. Their length follows the
        // curve of that edge, and each second one is 9 longer. The middle one, at 90 degrees, is
        // 40 + 14 = 54 long, and the first about 28.
        var drips = Enumerable.Range(0, 9)
            .Select(i => Rect(SinCos(20 + i * 17.5f).Cos * 128 - 12, 0, 24, SinCos(20 + i * 17.5f).Sin * 40 + 14 + i % 2 * 9, 12));
        Thing(canvas, Union([Oval(0, 2, 137, 42), .. drips]), new(Rgb(0xFFE6F1), Pink.Light, Pink.Base), 5);
        Tone[] sprinkles = [Sun, Blue, Leaf, Paper];
        // Steps of 47 degrees do not repeat an angle within the 22 sprinkles. The same Scatter
        // value goes into both radii, so a sprinkle moves out along the oval of the icing.
        for (var i = 0; i < 22; i++)
        {
            var (sin, cos) = SinCos(i * 47);
            canvas.Fill(Oval(cos * (70 + Scatter(i) * 48), sin * (20 + Scatter(i) * 14), 5.5f, 2.2f, i * 53), sprinkles[i % 4]);
        }
        foreach (var side in new[] { -1, 1 })
        {
            Thing(canvas, Rect(side * 108 - 6, -62, 12, 56, 4), side < 0 ? Blue : Grape, 2);
            Thing(canvas, Teams.Drop(side * 108, -78, 11), Sun, 2);
            Thing(canvas, Union(Oval(side * 112, 6, 20, 10), Oval(side * 112, -2, 14, 9)), Paper, 3);
            Thing(canvas, Circle(side * 112, -13, 9), Coral, 2);
        }
    }

    private static void Cloud(SKCanvas canvas)
    {
        Tone[] bands = [Coral, Sun, Leaf, Blue, Grape];
        // The bow is the upper half of a ring between 96 and 146. The discs below shrink by 10
        // each, from 146 to 106, so every disc leaves a band of the one before. The clip opens the
        // last one at 96, so five bands fill the 50 units exactly. Another number of colours needs
        // another width.
        var bow = Circle(0, 0, 146).Without(Circle(0, 0, 96)).Within(Rect(-160, -160, 320, 160));
        using (canvas.Faded(.85f))
        using (canvas.Inside(bow))
            foreach (var (i, tone) in bands.Index())
                canvas.Fill(Circle(0, 0, 146 - i * 10), Mix(tone.Base, tone.Light, .4f));
        // Twelve puffs in two sizes stand in an oval ring, and the large oval fills the hole
        // between them. They are joined before drawing, so the outline runs around the whole cloud
        // and not around each puff.
        var puffs = Enumerable.Range(0, 12).Select(i => Oval(SinCos(i * 30).Cos * 122, 12 + SinCos(i * 30).Sin * 30, 38 + i % 2 * 4, 25 + i % 2 * 5));
        var cloud = Union([Oval(0, 10, 125, 36), .. puffs]);
        canvas.Toy(cloud, new(White, Rgb(0xF6F8FF), Rgb(0xB9C4F5)), 3.2f, 10, Rgb(0x6E78C9));
        canvas.Stroke(Svg("M-28 44 Q-20 52 -12 44 M12 44 Q20 52 28 44 M-5 54 Q0 59 5 54"), Ink, 3.2f);
        canvas.Fill(Union(Oval(-42, 53, 9, 5), Oval(42, 53, 9, 5)), Pink.Light);
    }

    private static void Raft(SKCanvas canvas)
    {
        Pool(canvas, 16);
        // Mast and sail come before the logs, so that the first log hides the foot of the mast.
        Thing(canvas, Tube("M-112 -20 V-132", 7), Wood, 2);
        Thing(canvas, Svg("M-116 -130 Q-136 -136 -162 -122 L-150 -108 L-162 -92 Q-138 -102 -116 -94Z"), Coral, 3);
        // The logs go from back to front and grow wider, from 116 to 140 for the half width, as
        // nearer things do. They are 16.5 apart but 23 high, so each covers the lower 6.5 of the
        // one behind it.
        for (var log = 0; log < 5; log++)
        {
            var (half, y) = (116 + log * 6f, -36 + log * 16.5f);
            Thing(canvas, Rect(-half, y, half * 2, 23, 11), Wood, 4);
            // The remainders only vary the grain: log 0 has a line from -60 to -10, and log 3 one
            // from -59 to 59.
            canvas.Stroke(Line(-60 + log * 17 % 50, y + 8, -10 + log * 23 % 70, y + 8), Wood.Dark.Alpha(.4f), 2);
            foreach (var side in new[] { -1, 1 })
                canvas.Toy(Rect(side * (half - 30) - 5, y, 10, 23, 5), Sand, 2, 1.5f);
        }
        // The gold is drawn first, so that the box hides its lower part.
        Thing(canvas, Union(Circle(104, -44, 9), Circle(118, -47, 10), Circle(132, -43, 9)), Sun, 2);
        Thing(canvas, Rect(90, -42, 56, 34, 6), new(Coral.Light, Rgb(0xB5623C), Wood.Dark), 4);
        canvas.Toy(Rect(111, -40, 14, 17, 4), Sun, 2, 1.5f);
    }

    private static void IceFloe(SKCanvas canvas)
    {
        Pool(canvas, 24);
        var ice = new Tone(White, Rgb(0xBDEBFF), Rgb(0x5FB4EE));
        // Each crystal stands on the origin, is tilted around its foot and only then moved.
        // Turning it after the move would swing it away from its place. The floe is drawn
        // afterwards and covers the feet.
        foreach (var (x, height, turn) in new[] { (126f, 52f, 22f), (92, 48, -18), (108, 86, 3) })
        {
            var crystal = Polygon(-9, 0, -15, -height * .72f, 0, -height, 15, -height * .72f, 9, 0).Rounded(3);
            Thing(canvas, crystal.Turned(turn, 0, 0).Moved(x, -12), ice, 5);
        }
        Slab(canvas, Polygon(-140, -6, -92, -36, 10, -42, 112, -30, 142, 2, 98, 34, 6, 42, -98, 30).Rounded(12), 24, Foam, ice);
        canvas.Stroke(Svg("M-98 34 V50 M6 46 V62 M98 38 V54 M40 30 L58 20 L52 12 M58 20 L78 20"), ice.Dark.Alpha(.6f), 3);
        // The two balls overlap between -41 and -36, and the scarf covers this joint.
        Thing(canvas, Circle(-112, -20, 21), Foam, 4);
        Thing(canvas, Circle(-112, -52, 16), Foam, 3);
        canvas.Toy(Tube("M-125 -38 Q-112 -32 -99 -38", 6), Coral, 2, 1);
        canvas.Fill(Union(Circle(-116, -55, 2.4f), Circle(-104, -55, 2.4f)), Ink);
        canvas.Toy(Polygon(-111, -52, -95, -48, -111, -46), Tangerine, 1.2f, .5f);
    }

    private static void Moon(SKCanvas canvas)
    {
        var rock = new Tone(Rgb(0xF1ECFF), Rgb(0xCFC4F5), Rgb(0x8E7CD6));
        // The underside has a flat upper edge at height 0, which the oval ground hides later.
        Thing(canvas, Svg("M-140 0 C-140 110 140 110 140 0Z"), new(rock.Base, Rgb(0xA898E6), Grape.Dark), 10);
        canvas.Fill(Union(Oval(-74, 52, 16, 8, 22), Oval(14, 62, 21, 9), Oval(92, 46, 12, 6, -28)), Grape.Dark.Alpha(.4f));
        Thing(canvas, Oval(0, 0, 140, 41), rock, 4);
        foreach (var (x, y, size) in new[] { (-92f, 4f, 24f), (74, 16, 19), (-34, 26, 12), (48, -24, 13) })
        {
            canvas.Fill(Oval(x, y, size, size * .36f), rock.Dark.Alpha(.5f));
            canvas.Rim(Oval(x, y, size, size * .36f), 0, 3, .6f, Grape.Dark.Alpha(.6f));
        }
        // The pole comes after the flag, so that it covers the flag's left edge.
        Thing(canvas, Rect(115, -98, 46, 34, 5), Blue, 3);
        canvas.Fill(Star(139, -81, 12, 6, 5), Sun);
        Thing(canvas, Tube("M112 -4 V-100", 5), Foam, 1);
        Thing(canvas, PuffyStar(-126, -62, 19, 10, -14), Sun, 3);
    }
}
