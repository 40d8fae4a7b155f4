using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>Objects with special rules, which look the same in every theme, and the fences between cells.</summary>
static class Hazards
{
    static readonly SKColor Thorn = Rgb(0x8C5BC8), Rope = Rgb(0xE9C98F);

    public static IEnumerable<Sprite> Sprites(string folder) =>
    [
        new($"{folder}/bramble", DrawBramble), new($"{folder}/dam", canvas => DrawDam(canvas, cracked: false)),
        new($"{folder}/dam_link", canvas => DrawDam(canvas, cracked: false)),
        new($"{folder}/dam_cracked", canvas => DrawDam(canvas, cracked: true)), new($"{folder}/float", DrawFloat), new($"{folder}/net", DrawNet),
        new($"{folder}/plate", DrawPlate), new($"{folder}/basket", DrawBasket), new($"{folder}/fence", DrawFence), new($"{folder}/fence_side", DrawSideFence),
        new($"{folder}/bunting", DrawBunting), new($"{folder}/bunting_side", DrawSideBunting),
        .. Enum.GetValues<Way>().Select(way => new Sprite($"{folder}/gate_{way.ToString().ToLowerInvariant()}", canvas => DrawGate(canvas, way))),
    ];

    /// <summary>Draws a ball of thorns that point into all neighbouring cells.</summary>
    static void DrawBramble(SKCanvas canvas)
    {
        canvas.Fill(Oval(4, 18, 32, 17), GroundShade.Alpha(.3f), 2.5f);
        var thorns = Star(0, -3, 34, 20, 12, -90, 1.2f);
        // The tips have the colour of danger.
        canvas.Plump(thorns, Coral, 1, 2.8f);
        using (canvas.Inside(thorns))
            canvas.Fill(Circle(0, -3, 27), Thorn);
        canvas.Stroke(thorns, Outline(Thorn), 2.8f);
        var ball = Circle(0, -3, 19);
        canvas.Plump(ball, Lit(Thorn, .12f), 1.1f, 2.2f);
        foreach (var (x, y, turn) in new[] { (-8, -8, -30), (7, -11, 25), (9, 4, 70), (-5, 7, -70) })
            canvas.Plump(Blob(x - 4, y + 3, x, y - 6, x + 4, y + 3).Turned(turn, x, y), Leaf, .4f, 1.8f);
        canvas.Shine(-8, -14, 4.5f, 2.2f, -35);
    }

    /// <summary>Draws logs that reach over the edges of the cell, so that several cells look like one wall.</summary>
    static void DrawDam(SKCanvas canvas, bool cracked)
    {
        canvas.Fill(Edges(-34, -20, 42, 36, 10), GroundShade.Alpha(.32f), 3);
        foreach (int i in new[] { 0, 1, 2 })
        {
            float y = -28 + i * 18;
            var log = Edges(-35, y, 35, y + 20, 6);
            canvas.Plump(log, i == 1 ? Wood.Light : Wood.Base, 1, 2.6f);
            canvas.Stroke(Line(-24 + i * 9, y + 8, -4 + i * 9, y + 8), Wood.Dark.Alpha(.55f), 2);
            canvas.Stroke(Line(8 - i * 6, y + 13, 22 - i * 6, y + 13), Wood.Dark.Alpha(.45f), 2);
        }
        // Draws the bands that hold the logs together.
        foreach (int side in new[] { -1, 1 })
        {
            var band = Edges(side * 22 - 4.5f, -31, side * 22 + 4.5f, 29, 3);
            canvas.Plump(band, Blue, .6f, 2.2f);
            canvas.Fill(Circle(side * 22, -19, 2), White);
            canvas.Fill(Circle(side * 22, 17, 2), White);
        }
        canvas.Fill(Teams.Drop(0, 0, 8), Paper);
        if (!cracked)
            return;
        var crack = Svg("M-12,-29 L-5,-14 L-13,-4 L-3,10 L-9,26 M-5,-14 L6,-8 M-3,10 L9,16");
        canvas.Stroke(crack, Outline(Wood), 4.2f);
        canvas.Stroke(crack, Ink.Alpha(.55f), 2);
    }

    /// <summary>Draws a buoy in a puddle. Water carries it away.</summary>
    static void DrawFloat(SKCanvas canvas)
    {
        var puddle = Oval(0, 17, 31, 13);
        canvas.Fill(puddle, Blue.Base);
        canvas.Fill(Oval(0, 15.5f, 27, 10), Blue.Light);
        canvas.Stroke(Curve(-27, 18, -20, 23, -12, 24), White.Alpha(.9f), 2.4f);
        canvas.Stroke(Curve(12, 24, 20, 23, 27, 18), White.Alpha(.9f), 2.4f);
        canvas.Stroke(puddle, Outline(Blue), 2.2f);
        var ball = Circle(0, -3, 22);
        canvas.Plump(ball, Paper, 1.1f, 2.8f, Outline(Coral));
        using (canvas.Inside(ball))
        {
            canvas.Fill(Blob(-30, -12, 0, -17, 30, -12, 30, 4, 0, -1, -30, 4), Coral);
            canvas.Fill(Blob(-30, 10, 0, 14, 30, 10, 30, 30, -30, 30), Coral);
            canvas.Rim(ball, -3, -4, 2.6f, GroundShade.Alpha(.4f));
        }
        canvas.Stroke(ball, Outline(Coral), 2.8f);
        canvas.Plump(Edges(-4.5f, -32, 4.5f, -22, 3), Sun, .5f, 2.2f);
        canvas.Shine(-9, -14, 4.6f, 2.4f, -35);
    }

    /// <summary>Draws posts with a net, through which the board is visible. Things that skills throw fly through it.</summary>
    static void DrawNet(SKCanvas canvas)
    {
        canvas.Fill(Oval(5, 24, 32, 9), GroundShade.Alpha(.28f), 2);
        using (canvas.Inside(Edges(-24, -24, 24, 22)))
            for (int i = -5; i <= 5; i++)
                foreach (int side in new[] { -1, 1 })
                {
                    var cord = Line(i * 11 - 26, side * 26 - 1, i * 11 + 26, side * -26 - 1);
                    canvas.Stroke(cord, Outline(Wood).Alpha(.75f), 4);
                    canvas.Stroke(cord, Rope, 2.2f);
                }
        foreach (int side in new[] { -1, 1 })
            canvas.Plump(Edges(side * 25 - 4.5f, -30, side * 25 + 4.5f, 28, 4), Wood, .7f, 2.6f);
        foreach (var (y, color) in new[] { (-25f, Teal.Base), (22f, Wood.Base) })
            canvas.Plump(Edges(-30, y - 4, 30, y + 4, 4), color, .7f, 2.6f);
    }

    /// <summary>Draws a button in the floor.</summary>
    static void DrawPlate(SKCanvas canvas)
    {
        var rim = Edges(-27, -26, 27, 28, 12);
        canvas.Plump(rim, Rgb(0xAFA6C8), .8f, 2.6f);
        canvas.Fill(Edges(-21, -18, 21, 24, 9), Shaded(Sun, .35f));
        var button = Edges(-21, -21, 21, 19, 9);
        canvas.Plump(button, Sun, 1, 2.2f);
        canvas.Fill(Teams.Drop(0, 0, 11), Blue);
        canvas.Stroke(Teams.Drop(0, 0, 11), Outline(Blue), 2.2f);
    }

    /// <summary>Draws a basket from above, as it lies on a goal.</summary>
    static void DrawBasket(SKCanvas canvas)
    {
        var ring = Circle(0, 0, 20).Without(Circle(0, 0, 13.5f));
        canvas.Fill(Circle(1, 3, 20), GroundShade.Alpha(.25f), 2);
        canvas.Fill(Circle(0, 0, 14), Shaded(Wood, .35f).Alpha(.35f));
        canvas.Plump(ring, Rope, .7f, 2.2f, Outline(Wood));
        for (int i = 0; i < 16; i++)
        {
            var (sin, cos) = SinCos(i * 22.5f);
            canvas.Stroke(Line(14.5f * cos, 14.5f * sin, 18.5f * cos, 18.5f * sin), Wood.Dark.Alpha(.7f), 2);
        }
    }

    /// <summary>Draws a fence between a cell and the one above it. The pivot is the middle of that edge.</summary>
    static void DrawFence(SKCanvas canvas)
    {
        canvas.Fill(Edges(-33, 2, 36, 9, 3), GroundShade.Alpha(.28f), 1.5f);
        foreach (float y in new[] { -9, 0 })
            canvas.Plump(Edges(-34, y - 2.6f, 34, y + 2.6f, 2), Wood.Light, .4f, 2);
        foreach (int x in new[] { -24, -8, 8, 24 })
            canvas.Plump(Svg($"M{x - 4.5f},6 L{x - 4.5f},-13 L{x},-19 L{x + 4.5f},-13 L{x + 4.5f},6 Z"), Paper, .5f, 2.2f, Outline(Wood));
    }

    /// <summary>Draws a fence between a cell and the one to its right, seen from its end.</summary>
    static void DrawSideFence(SKCanvas canvas)
    {
        canvas.Fill(Edges(-2, -32, 9, 34, 3), GroundShade.Alpha(.28f), 1.5f);
        canvas.Plump(Edges(-2.6f, -42, 2.6f, 26, 2), Wood.Light, .4f, 2);
        foreach (int y in new[] { -24, -8, 8, 24 })
            canvas.Plump(Svg($"M-4,{y + 8} L-4,{y - 10} L0,{y - 16} L4,{y - 10} L4,{y + 8} Z"), Paper, .5f, 2.2f, Outline(Wood));
    }

    /// <summary>Flags on a line between two posts, too low to fly over and high enough to walk under.</summary>
    static void DrawBunting(SKCanvas canvas)
    {
        canvas.Fill(Edges(-32, 4, 36, 9, 3), GroundShade.Alpha(.2f), 2);
        DrawPost(canvas, -32, 6);
        DrawPost(canvas, 32, 6);
        canvas.Stroke(Svg("M-32,-41 Q0,-29 32,-41"), Outline(Wood), 4.4f);
        canvas.Stroke(Svg("M-32,-41 Q0,-29 32,-41"), Rope, 2.2f);
        foreach (var (x, y, turn, color) in new[] { (-21, -37, 12, Coral), (-7, -34.5f, 4, Sun), (7, -34.5f, -4, Teal), (21, -37, -12, Coral) })
            canvas.Plump(Polygon(x - 6, y, x + 6, y, x, y + 15).Turned(turn, x, y), color, .5f, 2);
    }

    /// <summary>The same line seen from its end.</summary>
    static void DrawSideBunting(SKCanvas canvas)
    {
        canvas.Fill(Edges(-2, -30, 8, 36, 3), GroundShade.Alpha(.2f), 2);
        DrawPost(canvas, 0, -26);
        canvas.Stroke(Line(0, -73, 0, -9), Outline(Wood), 4.4f);
        canvas.Stroke(Line(0, -73, 0, -9), Rope, 2.2f);
        foreach (var (y, color) in new[] { (-64, Coral), (-49, Sun), (-34, Teal), (-19, Coral) })
            canvas.Plump(Polygon(-1, y - 6, -1, y + 6, 9, y + 7), color, .5f, 2);
        DrawPost(canvas, 0, 38);
    }

    static void DrawPost(SKCanvas canvas, int x, int foot)
    {
        canvas.Plump(Edges(x - 2.6f, foot - 48, x + 2.6f, foot, 2), Paper, .4f, 2, Outline(Wood));
        canvas.Plump(Circle(x, foot - 49, 4), Sun, .4f, 2);
    }

    /// <summary>Draws a gate in a fence. Its arrow shows in which direction players can pass.</summary>
    static void DrawGate(SKCanvas canvas, Way way)
    {
        var isSide = way is Way.Left or Way.Right;
        foreach (int end in new[] { -1, 1 })
        {
            var (x, y) = isSide ? (0, end * 27) : (end * 27, 0);
            canvas.Plump(Edges(x - 4.5f, y - 17, x + 4.5f, y + 7, 3), Wood, .6f, 2.4f);
            canvas.Fill(Circle(x, y - 17, 4), Coral);
            canvas.Stroke(Circle(x, y - 17, 4), Outline(Coral), 2);
        }
        using var place = canvas.At(0, -2, 1, way switch { Way.Up => 0, Way.Right => 90, Way.Down => 180, _ => 270 });
        var arrow = Polygon(0, -17, 16, 1, 6.5f, 1, 6.5f, 13, -6.5f, 13, -6.5f, 1, -16, 1).Rounded(2.5f);
        canvas.Stroke(arrow, Outline(Leaf), 5.5f);
        canvas.Fill(arrow, Leaf);
        canvas.Rim(arrow, 2, 3, 1.4f, White.Alpha(.6f));
    }
}
