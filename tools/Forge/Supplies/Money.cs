/*
 * Maps item ids to drawings, which SupplyArt puts into its common folder under the id and frames
 * from -36 to 36. Some entries only place a ready icon, and the others paint their own shapes from
 * back to front. Raised, DrawRocket and DrawDrink take an action for the part that varies, so one
 * picture can serve several items. DrawExperience is also the motif of a token in Tickets.
 */
using Kiv.Forge.Drawing;
using Kiv.Forge.Interface;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Supplies.Signs;

namespace Kiv.Forge.Supplies;

/// <summary>
/// Currencies, powders and boosters, by item id. Each one has its own outline, so that players needn't distinguish colours.
/// </summary>
static class Money
{
    /// <summary>
    /// Tickets and Presents write to the same folder, so an id may occur in just one of the three
    /// dictionaries. Within one, a repeated key would silently replace the earlier entry.
    /// </summary>
    public static readonly Dictionary<string, Action<SKCanvas>> Pictures = new()
    {
        ["1001"] = canvas => canvas.DrawIcon(Icon.Coin, 0, 0, 1.12f),
        ["1002"] = canvas => canvas.DrawIcon(Icon.Shell, 0, 0, 1.12f),
        ["1004"] = canvas => DrawExperience(canvas, 0, 1, 1),
        ["1005"] = DrawFlame,
        ["1006"] = DrawFlask,
        ["1007"] = DrawPouch,
        ["1008"] = DrawJar,
        ["1009"] = canvas => canvas.DrawIcon(Icon.Gem, 0, 0, 1.12f),
        ["1010"] = canvas => canvas.DrawIcon(Icon.Gem, 0, 0, 1.12f),
        ["1013"] = DrawBowl,
        ["1014"] = DrawMonsterCoin,
        ["1015"] = canvas => Raised(canvas, () => canvas.DrawIcon(Icon.Club, -4, -2, 1)),
        ["1016"] = DrawPennant,
        ["3011001"] = canvas => DrawRocket(canvas, Tangerine, () => canvas.DrawIcon(Icon.Coin, 14, 15, .62f)),
        ["3021001"] = canvas => DrawDrink(canvas, () => DrawExperience(canvas, 14, 15, .6f)),
    };

    public static void DrawExperience(SKCanvas canvas, float x, float y, float scale)
    {
        // Positions, radii and depth follow the scale, but the edge stays at Signs.Edge, so a
        // badge at .6 has star radii of 18 and 10.8 and the same outline as the full picture.
        canvas.Toy(PuffyStar(x, y, 30 * scale, 18 * scale), Blue, 4 * scale);
        canvas.Print(Arrow.At(x, y + scale, .8f * scale), Blue);
        canvas.Gloss(x - 13 * scale, y - 7 * scale, 3 * scale, .9f);
    }

    /// <summary>
    /// Runs the given drawing first, so that the green arrow lies over its lower right corner.
    /// </summary>
    static void Raised(SKCanvas canvas, Action draw)
    {
        draw();
        canvas.Toy(Arrow.At(19, 17, .95f), Leaf, 2);
    }

    static void DrawFlame(SKCanvas canvas)
    {
        canvas.Toy(Svg("M2,-31 C6,-18 24,-12 24,8 C24,22 13,30 0,30 C-14,30 -24,21 -24,8 C-24,-2 -19,-9 -15,-13 L-10,-5 C-9,-15 -5,-25 2,-31 Z"), Tangerine, 5);
        // The inner flame is the pale ground for the eyes, which therefore come last.
        canvas.Fill(Svg("M1,-4 C4,3 13,7 13,16 C13,23 7,27 0,27 C-7,27 -13,23 -13,16 C-13,8 -3,5 1,-4 Z"), Sun.Light);
        canvas.Eyes(0, 16, 5, 1.9f);
    }

    static void DrawFlask(SKCanvas canvas)
    {
        var glass = Svg("M-7,-22 L7,-22 L7,-10 L24,20 C27,27 23,30 18,30 L-18,30 C-23,30 -27,27 -24,20 L-7,-10 Z");
        canvas.Toy(glass, Foam);
        // The liquid's outline is wider and deeper than the glass, and Within cuts it to the
        // glass. Only its wavy top is its own, so the glass can change without leaving gaps at the
        // sides.
        canvas.Toy(glass.Within(Svg("M-30,2 Q-8,-6 4,-1 T30,0 L30,34 L-30,34 Z")), Grape, .6f, 4);
        canvas.Toy(Rect(-10, -31, 20, 11, 4), Wood, 2);
        canvas.Print(Bolt.At(0, 14, .72f), Grape);
        canvas.Twinkle(22, -14);
    }

    static void DrawPouch(SKCanvas canvas)
    {
        canvas.Toy(Svg("M-13,-13 C-22,-28 -8,-31 -4,-24 C0,-33 6,-31 7,-24 C14,-30 22,-24 13,-13 Z"), Tangerine);
        canvas.Toy(Svg("M-11,-12 C-33,0 -34,30 0,30 C34,30 33,0 11,-12 Z"), Tangerine, 5);
        // The band hides the seam between the gathered top and the bag, which meet near -12.
        canvas.Toy(Rect(-15, -16, 30, 7, 3.5f), Coral, 1.5f);
        canvas.Print(Face.At(0, 11, .95f), Tangerine);
        canvas.Twinkle(26, -12);
    }

    static void DrawJar(SKCanvas canvas)
    {
        var glass = Rect(-21, -19, 42, 49, 11);
        canvas.Toy(glass, Foam);
        // Filled like the flask: the curve sets the level, and the jar's outline limits the rest.
        canvas.Toy(glass.Within(Svg("M-30,-4 Q0,-16 30,-4 L30,34 L-30,34 Z")), Teal, .6f, 4);
        canvas.Toy(Rect(-19, -29, 38, 12, 4), Steel, 2);
        canvas.Print(Hexagon.At(0, 11, .9f), Teal);
        canvas.Twinkle(27, -16);
    }

    static void DrawBowl(SKCanvas canvas)
    {
        // The tone is moved one step lighter, with pink's light shade as base, so the heap stands
        // out from the bowl in plain pink. The bowl comes later and covers the heap's lower edge,
        // which reaches 2 units below the rim.
        canvas.Toy(Svg("M-22,2 C-16,-10 -8,-22 0,-22 C8,-22 16,-10 22,2 Z"), new(White, Pink.Light, Pink.Base));
        foreach (var (x, y) in new[] { (-8, -7), (2, -14), (9, -6), (0, -5) })
            canvas.Fill(Spark.At(x, y, .2f), White);
        canvas.Toy(Svg("M-24,0 L24,0 L30,21 C31,25 28,27 24,27 L-24,27 C-28,27 -31,25 -30,21 Z"), Pink, 4);
        canvas.Print(Paw.At(0, 14, .72f), Pink);
        canvas.Twinkle(22, -19);
    }

    public static void DrawMonsterCoin(SKCanvas canvas)
    {
        var horn = Svg("M8,-18 C14,-22 19,-26 21,-31 C27,-24 26,-14 21,-8 Z");
        // Both horns are one shape, and the coin painted next covers their roots. Its top is at
        // -22, so the tips at -31 stand out.
        canvas.Toy(horn.With(horn.Mirrored()), Cream, 2);
        canvas.Toy(Circle(0, 4, 26), Coral, 4);
        canvas.Stroke(Circle(0, 4, 19.5f), Coral.Dark.Alpha(.6f), 2);
        canvas.Eyes(0, -1, 8, 3);
        canvas.Stroke(Svg("M-10,10 Q0,15 10,10"), Props.EyeColor, 2.4f);
        canvas.Fill(Svg("M-8,11 L-3,12.5 L-6,18 Z M8,11 L3,12.5 L6,18 Z"), White);
        canvas.Gloss(-12, -12, 3.6f);
    }

    static void DrawPennant(SKCanvas canvas)
    {
        canvas.Toy(Svg("M-18,-25 C-2,-30 10,-18 29,-22 L20,-7 L29,7 C10,12 -2,0 -18,6 Z"), Grape, 4);
        canvas.Print(Star(1, -10, 10, 5, 5), Grape);
        // The pole comes after the flag to cover its left end at -18.
        canvas.Toy(Rect(-24, -26, 6, 57, 3), Wood, 1.5f);
        canvas.Toy(Circle(-21, -27, 5), Sun, 1.5f);
    }

    static void DrawRocket(SKCanvas canvas, Tone tone, Action badge)
    {
        // The tilt holds only inside this block, so the badge after it stays upright and in the
        // box's own coordinates.
        using (canvas.At(-5, -3, 1, 32))
        {
            canvas.Toy(Svg("M-6,16 C-8,26 -3,28 0,33 C3,28 8,26 6,16 Z"), Sun, 2);
            canvas.Toy(Svg("M-9,0 L-20,19 L20,19 L9,0 Z").Puffed(1), tone, 2);
            var body = Svg("M0,-31 C15,-19 14,4 9,18 L-9,18 C-14,4 -15,-19 0,-31 Z");
            canvas.Toy(body, Foam);
            // Cutting the body with a rectangle gives a nose that follows its curve, from the tip
            // at -31 down to -17.
            canvas.Fill(body.Within(Rect(-20, -34, 40, 17)), tone);
            canvas.Toy(Circle(0, -5, 5), Blue, 1.6f, 1);
        }
        badge();
    }

    static void DrawDrink(SKCanvas canvas, Action badge)
    {
        // As with the rocket, the badge is drawn after the tilt has ended. The lid comes after
        // straw and cup, and hides the end of the one and the rim of the other.
        using (canvas.At(-6, 1, 1, -10))
        {
            canvas.Toy(Tube("M2,-18 L4,-27 L14,-29", 4), Coral, 1);
            canvas.Toy(Svg("M-16,-14 L16,-14 L12,27 L-12,27 Z").Puffed(2), Leaf, 4);
            canvas.Toy(Rect(-20, -20, 40, 8, 4), Foam, 2);
            canvas.Print(Bolt.At(-1, 7, .8f), Leaf);
        }
        badge();
    }
}
