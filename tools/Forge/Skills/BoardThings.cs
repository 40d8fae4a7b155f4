/*
 * Draws the pictures that skills put on the board, around a middle at 0, 0. SkillArt turns each
 * entry of the table into a sprite under ingame/skill, and Gadgets borrows the dart and the magnet
 * for its signs. Later shapes cover earlier ones, so the order of calls inside a method decides
 * what stays visible.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Skills.SignPen;

namespace Kiv.Forge.Skills;

/// <summary>Pictures that skills show in a match and that differ from their signs. Flying things point up.</summary>
static class BoardThings
{
    /// <summary>
    /// SkillArt writes its scaled signs to the same folder, so a key must not also stand in its
    /// Sizes table. A key written twice here raises no error: the later picture wins.
    /// </summary>
    public static readonly Dictionary<string, Action<SKCanvas>> Pictures = new()
    {
        ["wall"] = DrawWall, ["dart"] = DrawDart, ["magnet"] = DrawMagnet, ["ice"] = DrawIce, ["feather"] = SignPen.Feather,
        ["crown"] = DrawCrown, ["umbrella"] = canvas => DrawUmbrella(canvas, Teal),
        ["big_umbrella"] = canvas => DrawUmbrella(canvas, Coral), ["arm"] = DrawArm, ["hand"] = DrawHand,
    };

    public static void DrawDart(SKCanvas canvas)
    {
        // The body comes last and spans -14 to 12, so it hides the foot of the tip at -12 and the
        // top of the fins at 6.
        canvas.Part(Coral, Svg("M0,6 L12,20 L10,30 L0,24 L-10,30 L-12,20 Z"));
        canvas.Part(White, Polygon(0, -33, 3.4f, -12, -3.4f, -12));
        canvas.Part(Sun, Edges(-5.5f, -14, 5.5f, 12, 5));
    }

    public static void DrawMagnet(SKCanvas canvas)
    {
        var shoe = Svg("M-22,-22 L-8,-22 L-8,2 C-8,13 8,13 8,2 L8,-22 L22,-22 L22,2 C22,32 -22,32 -22,2 Z").Rounded(2);
        canvas.Part(Coral, shoe);
        // The white band is one rectangle across both poles, and the clip keeps it out of the gap
        // between -8 and 8.
        using (canvas.Inside(shoe))
            canvas.Fill(Edges(-24, -24, 24, -10), White);
    }

    public static void DrawCloud(SKCanvas canvas, float y)
    {
        canvas.Part(Rgb(0xB9C4F0), Cloud(y));
        canvas.Eyes(1, y + 2, 7, 2.6f);
        canvas.Stroke(Svg("M-10,-6 L-3,-3 M12,-6 L5,-3").Moved(0, y), Edge, 2.2f);
    }

    static void DrawCrown(SKCanvas canvas)
    {
        canvas.Part(Sun, Polygon(-18, 11, -22, -11, -9, -1, 0, -16, 9, -1, 22, -11, 18, 11).Rounded(2));
        canvas.Fill(Circle(0, 4, 3.6f), Coral);
    }

    /// <summary>Draws an umbrella as a player holds it up. The stick leans to one side, so that the face stays visible.</summary>
    static void DrawUmbrella(SKCanvas canvas, SKColor color)
    {
        using var leaning = canvas.At(-2, 0, 1, -13);
        canvas.Lines(White, 2.2f, Svg("M2,-26 L2,24 C2,31 10,31 10,25"));
        var cloth = Svg("M-30,-4 C-29,-24 -14,-31 2,-31 C18,-31 31,-24 32,-4 C26,-9 18,-9 13,-4 C9,-9 -5,-9 -9,-4 C-14,-9 -24,-9 -30,-4 Z");
        canvas.Plump(cloth, White, .7f, 2.6f, Edge);
        using (canvas.Inside(cloth))
        {
            canvas.Fill(Svg("M2,-32 C-7,-24 -10,-14 -9,0 L13,0 C14,-14 11,-24 2,-32 Z"), color);
            canvas.Fill(Svg("M2,-32 C-16,-30 -26,-18 -24,0 L-40,0 L-40,-32 Z M2,-32 C20,-30 30,-18 27,0 L42,0 L42,-32 Z"), color);
        }
        // The coloured panels have painted over the inner half of the cloth's edge, so the same
        // line is drawn again.
        canvas.Stroke(cloth, Edge, 2.6f);
    }

    /// <summary>Draws a sleeve that is one cell long. The game stretches it.</summary>
    static void DrawArm(SKCanvas canvas)
    {
        // No line crosses the ends and nothing changes from top to bottom, so stretching the
        // sleeve lengthwise keeps its look. The edge shows 7 - 4.4 = 2.6 units on each side.
        canvas.Fill(Edges(-7, -32, 7, 32), Edge);
        canvas.Fill(Edges(-4.4f, -32, 4.4f, 32), White);
        canvas.Fill(Edges(1.6f, -32, 4.4f, 32), Grape.Light.Alpha(.5f));
    }

    static void DrawHand(SKCanvas canvas)
    {
        canvas.Part(White, Circle(0, 2, 14), Oval(-15, -4, 5.4f, 9, -38), Oval(-6, -16, 5.4f, 10, -10), Oval(7, -16, 5.4f, 10, 12), Oval(16, -2, 5, 8, 48));
        canvas.Fill(Circle(0, 3, 5), Sun);
        canvas.Part(Coral, Edges(-11, 14, 11, 22, 4));
    }

    static void DrawWall(SKCanvas canvas)
    {
        canvas.Fill(Edges(-30, 14, 34, 34, 8), GroundShade.Alpha(.3f), 2);
        canvas.Plump(Edges(-30, -24, 30, 29, 7), Sand.Dark, 1.2f, 2.8f);
        canvas.Stroke(Svg("M-27,8 L27,8 M-27,19 L27,19 M-11,8 L-11,19 M11,8 L11,19 M0,19 L0,27"), Wood.Dark.Alpha(.55f), 2);
        // The top covers the front down to -1, which leaves the joints visible, since they start
        // at 8.
        canvas.Plump(Edges(-30, -36, 30, -1, 7), Sand, 1, 2.8f);
        foreach (var (x, y) in new[] { (-29, -44), (13, -44), (-29, -20), (13, -20) })
            canvas.Plump(Rect(x, y, 16, 17, 4), Sand, .7f, 2.2f);
        canvas.Plump(Star(0, -19, 9, 4.6f, 5), Coral, .4f, 1.8f);
    }

    /// <summary>Draws faint ice, since several layers lie on top of each other and the player must stay visible.</summary>
    static void DrawIce(SKCanvas canvas)
    {
        var block = Edges(-27, -31, 27, 31, 8);
        // Layers add up: at .22, two of them hide about 39 percent of what lies below, and three
        // about 53.
        canvas.Fill(block, Blue.Light.Alpha(.22f));
        canvas.Stroke(block, Blue.Dark, 4.4f);
        canvas.Stroke(block, White, 2);
        canvas.Stroke(Svg("M-19,-8 L-6,-23 M-19,3 L-15,-2 M12,23 L19,15"), White, 3);
    }
}
