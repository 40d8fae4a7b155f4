using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>
/// White signs with a dark edge for skill buttons. Each one fits into a box of 64 units around 0, 0, and has one other colour.
/// </summary>
static class SkillIcons
{
    static readonly SKColor Edge = Outline(Grape);

    static readonly Dictionary<string, Action<SKCanvas>> Pictures = new()
    {
        ["palm_sprint"] = DrawDash, ["long_pour"] = DrawPour, ["not_here"] = DrawHide, ["ring_toss"] = DrawRing, ["gulp"] = DrawGulp,
        ["wrong_way"] = DrawConfuse, ["shell"] = DrawShell, ["drift"] = DrawDrift, ["drum_roll"] = DrawDrum, ["paper_boat"] = DrawBoat,
        ["drizzle"] = DrawDrizzle, ["puff"] = DrawPuff, ["rescue_call"] = DrawWhistle, ["big_umbrella"] = canvas => DrawUmbrella(canvas, large: true),
        ["fresh_wind"] = DrawWind, ["quick_feet"] = DrawFeet, ["pin"] = DrawPin, ["umbrella"] = canvas => DrawUmbrella(canvas, large: false),
        ["long_arm"] = DrawArm, ["shake_off"] = DrawShake, ["puddle"] = DrawPuddle, ["cancel"] = DrawCancel, ["sprint"] = DrawDash, ["shield"] = DrawShield,
        ["wave"] = DrawWave, ["kick"] = canvas => Item(canvas, Powers.DrawBoot), ["throw"] = canvas => Item(canvas, Powers.DrawGlove),
        // The item with this number can give players any super skill.
        ["3042"] = DrawDie,
    };

    public static IEnumerable<Sprite> Sprites(string folder) => Pictures.Select(picture => new Sprite($"{folder}/{picture.Key}", picture.Value));

    /// <summary>Signs that float over a player who has an ability from an item.</summary>
    public static IEnumerable<Sprite> PowerSigns(string folder) =>
        new[] { "drift", "sprint", "shield", "puff" }.Select(name => new Sprite($"{folder}/{name}", Pictures[name]));

    /// <summary>Things that players hold or wear on the board while they use a skill.</summary>
    public static IEnumerable<Sprite> Things(string folder) =>
        new[] { "pin", "ring_toss", "shell", "drum_roll", "paper_boat", "gulp" }.Select(name => new Sprite($"{folder}/{name}", Pictures[name]));

    static void Item(SKCanvas canvas, Action<SKCanvas> draw)
    {
        canvas.Translate(-32, -30);
        draw(canvas);
    }

    static void Sign(SKCanvas canvas, params SKPath[] parts)
    {
        foreach (var part in parts)
            canvas.Stroke(part, Edge, 6);
        foreach (var part in parts)
            canvas.Fill(part, White);
    }

    static void Strokes(SKCanvas canvas, float width, params SKPath[] lines)
    {
        foreach (var line in lines)
            canvas.Stroke(line, Edge, width + 5);
        foreach (var line in lines)
            canvas.Stroke(line, White, width);
    }

    static void DrawDash(SKCanvas canvas)
    {
        Strokes(canvas, 4.4f, Line(-30, -9, -15, -9), Line(-33, 1, -18, 1), Line(-28, 11, -13, 11));
        using (canvas.At(-24, -30))
        {
            Sign(canvas, Items.Shoe);
            using (canvas.Inside(Items.Shoe))
                canvas.Fill(Edges(8, 40, 60, 50), Coral);
            Items.DrawLaces(canvas, Coral, 2.6f);
        }
    }

    static void DrawPour(SKCanvas canvas)
    {
        var jet = Svg("M-30,-7 C-12,-13 6,-13 16,-16 C12,-24 30,-14 32,0 C30,14 12,24 16,16 C6,13 -12,13 -30,7 Z");
        Sign(canvas, jet);
        canvas.Fill(Svg("M-24,-2.5 C-8,-5 6,-5 18,-4 C22,-3 22,3 18,4 C6,5 -8,5 -24,2.5 Z"), Blue);
    }

    static void DrawHide(SKCanvas canvas)
    {
        var box = Edges(-21, -16, 21, 22, 6);
        Sign(canvas, box, Edges(-25, -22, 25, -9, 5));
        canvas.Stroke(Line(-21, -8.5f, 21, -8.5f), Edge, 2.6f);
        foreach (int side in new[] { -1, 1 })
            canvas.Fill(Oval(side * 7.5f, 4, 3.6f, 5.4f), Edge);
        canvas.Fill(Circle(-8.6f, 2, 1.4f), White);
        canvas.Fill(Circle(6.4f, 2, 1.4f), White);
    }

    static void DrawRing(SKCanvas canvas)
    {
        var ring = Circle(0, 0, 23).Without(Circle(0, 0, 9.5f));
        Sign(canvas, ring);
        using (canvas.Inside(ring))
            for (int i = 0; i < 4; i++)
                using (canvas.At(0, 0, 1, i * 90 + 45))
                    canvas.Fill(Polygon(0, 0, 30, -9, 30, 9), Coral);
    }

    static void DrawGulp(SKCanvas canvas)
    {
        Sign(canvas, Svg("M-26,-14 C-6,-26 20,-20 30,-10 L-4,-2 Z"), Svg("M-26,14 C-6,26 20,20 30,10 L-4,2 Z"));
        canvas.Stroke(Circle(15, 0, 7.5f), Edge, 5);
        canvas.Fill(Circle(15, 0, 7.5f), Blue);
        canvas.Fill(Circle(12.6f, -2.6f, 2), White);
        canvas.Fill(Circle(-8, -13, 2.8f), Edge);
    }

    static void DrawConfuse(SKCanvas canvas)
    {
        Strokes(canvas, 7, Svg("M-18,-14 C-2,-26 20,-18 20,2 M12,-6 L20,3 L28,-6"), Svg("M18,14 C2,26 -20,18 -20,-2 M-12,6 L-20,-3 L-28,6"));
    }

    static void DrawShell(SKCanvas canvas)
    {
        var shell = Svg("M-27,14 C-28,-10 -14,-22 0,-22 C14,-22 28,-10 27,14 C20,20 -20,20 -27,14 Z");
        Sign(canvas, shell);
        canvas.Fill(RegularPolygon(0, -2, 9, 6, 0, 2), Leaf);
        foreach (var (x, y) in new[] { (-18, 6), (18, 6), (-9, -16), (9, -16) })
            canvas.Fill(Circle(x, y, 3.8f), Leaf);
    }

    static void DrawDrift(SKCanvas canvas)
    {
        Strokes(canvas, 4, Curve(-14, 4, -18, 14, -12, 22), Curve(0, 4, -4, 15, 2, 25), Curve(14, 4, 10, 14, 16, 22));
        Sign(canvas, Svg("M-24,5 C-26,-16 -12,-25 0,-25 C12,-25 26,-16 24,5 C16,9 10,3 0,7 C-10,3 -16,9 -24,5 Z"));
        canvas.Fill(Oval(-7, -8, 2.6f, 3.8f), Edge);
        canvas.Fill(Oval(7, -8, 2.6f, 3.8f), Edge);
    }

    static void DrawDrum(SKCanvas canvas)
    {
        Sign(canvas, Svg("M-22,-8 L-18,18 C-8,24 8,24 18,18 L22,-8 Z"), Oval(0, -8, 22, 8));
        canvas.Stroke(Oval(0, -8, 22, 8), Edge, 2.4f);
        canvas.Stroke(Svg("M-20,2 L-8,18 L0,4 L8,18 L20,2"), Coral, 3.4f);
        Strokes(canvas, 4, Line(-6, -12, -20, -26), Line(6, -12, 20, -26));
    }

    static void DrawBoat(SKCanvas canvas)
    {
        Sign(canvas, Polygon(-29, 4, 29, 4, 17, 20, -17, 20).Rounded(3), Polygon(0, -25, 17, 2, -17, 2).Rounded(2));
        canvas.Fill(Polygon(0, -22, 15, 1, 0, 1), Rgb(0xC9E8FF));
        canvas.Stroke(Line(-26, 4, 26, 4), Edge, 2.4f);
    }

    static void DrawDrizzle(SKCanvas canvas)
    {
        Sign(canvas, Union(Circle(-13, -8, 11), Circle(3, -14, 13), Circle(17, -6, 9.5f), Edges(-23, -9, 26, 3, 6)));
        foreach (var (x, y) in new[] { (-13, 14), (2, 20), (16, 13) })
        {
            var drop = Teams.Drop(x, y, 6);
            canvas.Stroke(drop, Edge, 4);
            canvas.Fill(drop, Blue.Light);
        }
    }

    static void DrawPuff(SKCanvas canvas)
    {
        Sign(canvas, Star(0, 0, 28, 20, 12, 15, 3));
        canvas.Fill(Oval(-8, -4, 3.4f, 4.8f), Edge);
        canvas.Fill(Oval(8, -4, 3.4f, 4.8f), Edge);
        canvas.Fill(Oval(0, 7, 3.6f, 4), Coral);
        canvas.Fill(Oval(-14, 5, 3.4f, 2.2f), Pink);
        canvas.Fill(Oval(14, 5, 3.4f, 2.2f), Pink);
    }

    static void DrawWave(SKCanvas canvas)
    {
        var wave = Blob(-27, 20, -25, 0, -14, -19, 4, -24, 17, -16, 18, -5, 10, -8, 3, -5, 4, 5, 14, 10, 28, 10, 27, 20, 0, 24);
        Sign(canvas, wave);
        canvas.Fill(Circle(24, -18, 4), White);
        canvas.Fill(Circle(27, -6, 2.6f), White);
    }

    static void DrawShield(SKCanvas canvas)
    {
        canvas.Stroke(Circle(0, -2, 20), Edge, 11);
        canvas.Stroke(Circle(0, -2, 20), White, 6);
        canvas.Fill(Teams.Heart(0, -1, 11), White);
        canvas.Fill(Oval(-9, -14, 5, 2.5f, -35), White);
    }

    static void DrawWhistle(SKCanvas canvas)
    {
        Sign(canvas, Union(Circle(-6, 6, 17), Edges(-6, -11, 28, 3, 3)));
        canvas.Fill(Circle(-6, 6, 7), Coral);
        canvas.Fill(Edges(8, -11, 14, -3, 1), Edge);
        Strokes(canvas, 3.6f, Line(-18, -20, -22, -27), Line(-6, -22, -6, -30), Line(6, -20, 10, -27));
    }

    static void DrawUmbrella(SKCanvas canvas, bool large)
    {
        using var place = canvas.At(0, 0, large ? 1 : .82f);
        Strokes(canvas, 4.4f, Svg("M0,-4 L0,18 C0,26 11,26 11,18"));
        var cloth = Svg("M-29,2 C-28,-20 -12,-27 0,-27 C12,-27 28,-20 29,2 C24,-3 15,-3 10,2 C6,-3 -6,-3 -10,2 C-15,-3 -24,-3 -29,2 Z");
        Sign(canvas, cloth);
        using (canvas.Inside(cloth))
            canvas.Fill(Svg("M0,-30 C-9,-20 -11,-8 -10,6 L10,6 C11,-8 9,-20 0,-30 Z"), large ? Coral : Teal);
    }

    static void DrawWind(SKCanvas canvas) => Strokes(canvas, 5.4f,
        Svg("M-28,-8 L8,-8 C20,-8 20,-24 9,-23 C4,-22 3,-18 5,-15"), Svg("M-22,4 L18,4 C30,4 30,19 19,18 C14,17 13,13 15,10"), Svg("M-28,15 L2,15"));

    static void DrawFeet(SKCanvas canvas)
    {
        foreach (var (x, y, turn) in new[] { (-11, 7, -14), (12, -8, -14) })
            using (canvas.At(x, y, .9f, turn))
            {
                Sign(canvas, Oval(0, 5, 8, 12), Circle(-7.5f, -11, 3.4f), Circle(-.5f, -13.5f, 3.8f), Circle(7, -11, 3.4f));
                canvas.Fill(Oval(0, 7, 4, 6), Sun);
            }
    }

    static void DrawPin(SKCanvas canvas)
    {
        using var place = canvas.At(0, 0, 1, 35);
        Strokes(canvas, 4, Line(0, 8, 0, 28));
        Sign(canvas, Edges(-8, -20, 8, 4, 3), Edges(-15, 1, 15, 10, 4), Edges(-13, -28, 13, -19, 4));
        canvas.Fill(Edges(-3, -18, 1, 0, 2), Coral);
    }

    static void DrawArm(SKCanvas canvas)
    {
        Strokes(canvas, 9, Svg("M-27,22 C-14,22 -14,2 2,0"));
        Sign(canvas, Union(Circle(11, -6, 12), Oval(23, -15, 4.6f, 8, 40), Oval(25, -3, 4.4f, 8, 80), Oval(9, -20, 4.4f, 7, -5)));
        canvas.Fill(Circle(11, -6, 4.5f), Sun);
    }

    static void DrawShake(SKCanvas canvas)
    {
        Sign(canvas, Circle(0, 0, 14));
        canvas.Fill(Oval(-5, -2, 2.4f, 3.6f), Edge);
        canvas.Fill(Oval(5, -2, 2.4f, 3.6f), Edge);
        canvas.Stroke(Curve(-4, 5, 0, 8, 4, 5), Edge, 2.2f);
        Strokes(canvas, 4, Svg("M-20,-12 C-25,-4 -25,4 -20,12"), Svg("M20,-12 C25,-4 25,4 20,12"), Svg("M-28,-7 C-31,-2 -31,2 -28,7"),
            Svg("M28,-7 C31,-2 31,2 28,7"));
    }

    static void DrawPuddle(SKCanvas canvas)
    {
        var water = Union(Oval(0, 8, 27, 12), Oval(12, 15, 15, 8), Oval(-13, 1, 12, 7));
        canvas.Stroke(water, Edge, 6);
        canvas.Fill(water, Blue.Light);
        canvas.Fill(Oval(-9, 5, 8, 2.8f, -10), White);
        Strokes(canvas, 4, Line(-10, -12, -10, -20), Line(2, -14, 2, -26), Line(14, -12, 14, -20));
    }

    static void DrawDie(SKCanvas canvas)
    {
        using var place = canvas.At(0, 0, 1, 12);
        Sign(canvas, Edges(-22, -22, 22, 22, 9));
        foreach (int pip in new[] { -1, 0, 1 })
            canvas.Fill(Circle(pip * 12, pip * -12, 5), pip == 0 ? Coral : Edge);
    }

    static void DrawCancel(SKCanvas canvas) => Strokes(canvas, 9, Line(-15, -15, 15, 15), Line(15, -15, -15, 15));
}
