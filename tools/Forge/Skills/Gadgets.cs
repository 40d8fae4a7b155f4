/*
 * Draws signs as layers of simple shapes, from the back to the front, and offers them in a table
 * from skill to drawing method. SkillArt merges this table with those of the other sign classes
 * and makes an icon of each entry. Dart and magnet reuse the upright board pictures, turned on the
 * canvas.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Skills;

/// <summary>Signs of skills that throw something or put something down.</summary>
static class Gadgets
{
    /// <summary>
    /// SkillArt's merge throws on a key that another sign class also has. Its Sizes table looks up
    /// several of these keys, such as "warp", only while drawing, so a renamed key fails there and
    /// not earlier.
    /// </summary>
    public static readonly Dictionary<string, Action<SKCanvas>> Pictures = new()
    {
        ["wall"] = DrawWall, ["warp"] = DrawWhirlpool, ["remote_bomb"] = DrawMine, ["remote_bubble"] = DrawRemoteBubble, ["spring"] = DrawSpring,
        ["trap"] = DrawClam, ["banana"] = DrawBanana, ["spike"] = DrawUrchin,
        ["dart"] = canvas => Tilted(canvas, BoardThings.DrawDart), ["magnet"] = canvas => Tilted(canvas, BoardThings.DrawMagnet),
    };

    static void Tilted(SKCanvas canvas, Action<SKCanvas> draw)
    {
        // The turn must come before the drawing. It takes the dart's tip from 0, -33 to about 23,
        // -23, at the upper right, and stays on the canvas after the method returns.
        canvas.RotateDegrees(45);
        draw(canvas);
    }

    static void DrawWall(SKCanvas canvas)
    {
        canvas.Part(Sand, Edges(-27, -10, 27, 23, 3), Edges(-27, -23, -14, 0, 3), Edges(-6.5f, -23, 6.5f, 0, 3), Edges(14, -23, 27, 0, 3));
        canvas.Stroke(Svg("M-25,1 L25,1 M-25,12 L25,12 M-10,1 L-10,12 M10,1 L10,12 M0,12 L0,21 M0,-8 L0,1"), Wood, 2.4f);
    }

    static void DrawWhirlpool(SKCanvas canvas)
    {
        canvas.Part(Grape, Oval(0, 0, 27, 24));
        canvas.Stroke(Svg("M1,1 C-4,1 -4,-6 2,-6 C12,-6 11,9 0,9 C-17,9 -16,-14 1,-14 C24,-14 24,17 -1,17 C-10,17 -16,13 -20,7"), White, 3.8f);
    }

    static void DrawMine(SKCanvas canvas)
    {
        // Six studs, 60 degrees apart, reach from 14 to 28 units from the middle. The ball with
        // radius 20 then hides their inner ends.
        canvas.Part(Sun, [.. Enumerable.Range(0, 6).Select(i => Edges(-4, -28, 4, -14, 3).Turned(i * 60, 0, 0))]);
        canvas.Ball(0, 0, 20, Blue.Dark);
        canvas.Part(Coral, Circle(0, 1, 6));
        canvas.Fill(Circle(-1.6f, -1, 2), White);
    }

    static void DrawRemoteBubble(SKCanvas canvas)
    {
        // The line starts inside the later ball, about 19 units from its middle with radius 21, so
        // no gap shows.
        canvas.Lines(White, 2.6f, Line(5, -12, 12, -23));
        canvas.Part(Coral, Circle(13, -24, 4));
        canvas.Ball(0, 6, 21, Blue);
        canvas.Stroke(Svg("M-6,10 Q0,5 6,10 M-11,4 Q0,-5 11,4"), White, 3);
        canvas.Fill(Circle(0, 15, 2.6f), White);
    }

    static void DrawSpring(SKCanvas canvas)
    {
        canvas.Lines(White, 4.6f, Svg("M-14,20 L14,13 L-14,5 L14,-3 L-14,-11 L8,-17"));
        canvas.Part(Coral, Edges(-21, -27, 21, -18, 4), Edges(-21, 20, 21, 27, 3));
    }

    static void DrawClam(SKCanvas canvas)
    {
        canvas.Part(Pink.Light, Blob(-27, 2, -23, -15, -11, -23, 0, -26, 11, -23, 23, -15, 27, 2, 0, 10));
        canvas.Stroke(Svg("M0,4 L0,-20 M-5,4 L-15,-16 M5,4 L15,-16"), Pink.Dark, 2.2f);
        canvas.Part(Pink, Svg("M-27,6 Q0,-2 27,6 C24,28 -24,28 -27,6 Z"));
        canvas.Fill(Oval(0, 8, 20, 5), Pink.Dark);
        canvas.Ball(0, 3, 7.5f, Blue.Light);
    }

    static void DrawBanana(SKCanvas canvas)
    {
        var side = Svg("M0,-16 C10,-14 10,8 29,12 C22,22 4,18 0,2 Z");
        canvas.Part(Wood, Edges(-3, -26, 3, -14, 2));
        canvas.Part(Sun.Dark, side, side.Mirrored());
        canvas.Part(Sun, Svg("M0,-18 C12,-12 12,14 0,26 C-12,14 -12,-12 0,-18 Z"));
        canvas.Stroke(Curve(-3, -8, -5, 2, -2, 12), Sun.Light, 2.6f);
    }

    static void DrawUrchin(SKCanvas canvas)
    {
        canvas.Part(Grape, Star(0, 0, 31, 16, 11, -90, 1));
        // The circle reaches at most 14.5 units from the middle and the notches lie at 16, so a
        // darker rim remains.
        canvas.Fill(Circle(0, 1, 13.5f), Grape.Light);
        canvas.Eyes(0, -1, 5.5f, 2.6f);
        canvas.Smile(0, 6, 3);
    }
}
