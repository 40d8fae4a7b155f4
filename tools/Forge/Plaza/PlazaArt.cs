/*
 * Paints the plaza's sprites in code and registers them as the generator "plaza". Make hands
 * SpriteWriter a list in which each sprite pairs a path under Folder with a drawing callback.
 * Tile, BoardRim and Stone build related sprites from a few parameters, while the Draw methods
 * paint one picture each. Within a picture later calls cover earlier ones, so the order runs from
 * shadow to highlight.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Plaza;

/// <summary>
/// Things that only the plaza has, in addition to those of a match. A tile is 64 units wide and 32 deep, with the pivot in its middle.
/// </summary>
internal static class PlazaArt
{
    private const string Folder = "ingame/plaza/";

    [Forge("plaza", "tools/Forge/Drawing")]
    private static void Make(ForgeContext context) => SpriteWriter.Write(context,
    [
        new Sprite(Folder + "island", DrawIsland) { Frame = new(-1080, -420, 1080, 420), Scale = 1 },
        new Sprite(Folder + "fountain", DrawFountain), new Sprite(Folder + "bench", DrawBench), new Sprite(Folder + "bench_side", DrawBenchFromSide),
        new Sprite(Folder + "shade", canvas => canvas.Fill(Oval(0, 0, 52, 20), GroundShade.Alpha(.22f), 5)),
        new Sprite(Folder + "shadow", canvas => canvas.Fill(Oval(0, 0, 20, 8), GroundShade.Alpha(.3f), 2)),
        Tile("paving", Sand.Base, canvas => canvas.Fill(Union(Rect(-30, -14, 28, 28, 6), Rect(2, -14, 28, 28, 6)), Sand.Light)),
        Tile("go", Wood.Light, canvas => canvas.Stroke(Svg("M-33,0 L33,0 M0,-17 L0,17"), Wood.Dark, 2)),
        Tile("light", Foam.Base, _ => { }), Tile("dark", Teal.Base, _ => { }), BoardRim("go_rim", 9), BoardRim("checker_rim", 8),
        Stone("go_black", Dark, isDisc: false), Stone("go_white", Foam, isDisc: false), Stone("checker_black", Dark, true), Stone("checker_white", Cream, true),
    ]);

    private static Tone Dark => new(Rgb(0x7C88B0), Rgb(0x414D75), Ink);

    /// <summary>
    /// The frame reaches one unit past the 64 by 32 tile on each side, so neighbours overlap
    /// instead of showing a seam. The ground goes one unit further still, which keeps its edge
    /// outside the frame.
    /// </summary>
    private static Sprite Tile(string name, SKColor ground, Action<SKCanvas> pattern) => new(Folder + name, canvas =>
    {
        canvas.Fill(Rect(-34, -18, 68, 36), ground);
        pattern(canvas);
    }) { Frame = new(-33, -17, 33, 17) };

    private static Sprite BoardRim(string name, int cells) => new(Folder + name, canvas =>
    {
        // Half the board's size, as a cell is 64 by 32: 9 cells give x = 288 and y = 144.
        var (x, y) = (cells * 32, cells * 16);
        // The hole is one unit smaller than the board on each side, so the rim covers the edges of
        // the outer tiles.
        canvas.Toy(Rect(-x - 11, -y - 8, 2 * x + 22, 2 * y + 21, 12).Without(Rect(-x + 1, -y + 1, 2 * x - 2, 2 * y - 2, 4)), Wood, 2, 3);
    }) { Frame = new(-cells * 32 - 18, -cells * 16 - 14, cells * 32 + 18, cells * 16 + 20) };

    private static Sprite Stone(string name, Tone tone, bool isDisc) => new(Folder + name, canvas =>
    {
        canvas.Fill(Oval(3, 4, 23, 11), GroundShade.Alpha(.3f), 2);
        canvas.Toy(Oval(0, -3, 21, 13), tone, 2, 4);
        if (isDisc)
            canvas.Stroke(Oval(0, -5, 12, 6), tone.Dark, 2);
    });

    private static void DrawIsland(SKCanvas canvas)
    {
        // Each layer lies inside the one before, whose margin stays visible: sand reaches x = 1022
        // and grass 974, which leaves a beach 48 wide.
        canvas.Fill(Rect(-1066, -396, 2132, 806, 130), Blue.Light.Alpha(.7f), 4);
        canvas.Fill(Rect(-1036, -380, 2072, 768, 110), White);
        canvas.Toy(Rect(-1022, -370, 2044, 744, 100), Sand, 3, 10);
        canvas.Toy(Rect(-974, -332, 1948, 668, 24), Leaf, 3, 6);
    }

    private static void DrawFountain(SKCanvas canvas)
    {
        canvas.Fill(Oval(8, 16, 104, 46), GroundShade.Alpha(.25f), 4);
        // Two equal ovals, 16 apart in height, give the basin its thick wall.
        canvas.Toy(Union(Oval(0, 6, 94, 42), Oval(0, -10, 94, 42)), Cream, 3, 8);
        canvas.Fill(Oval(0, -12, 80, 32), Blue.Dark);
        // Smaller and 3 lower than the dark oval, so the dark band is widest below the far rim.
        canvas.Fill(Oval(0, -9, 77, 28), Blue.Base);
        canvas.Stroke(Oval(0, -9, 48, 17), Blue.Light, 3);
        canvas.Toy(Rect(-12, -66, 24, 62, 10), Cream, 3, 4);
        canvas.Toy(Svg("M-42,-74 C-38,-42 38,-42 42,-74 C30,-90 -30,-90 -42,-74 Z"), Coral, 3, 5);
        canvas.Fill(Oval(0, -74, 32, 8), Blue.Light);
        canvas.Toy(Circle(0, -94, 15), Blue, 3, 4);
    }

    private static void DrawBench(SKCanvas canvas)
    {
        // The legs come first, so that the back and the seat cover them and they show only in the
        // gap between and below.
        canvas.Toy(Union(Rect(-26, -40, 7, 50, 3), Rect(19, -40, 7, 50, 3)), Dark, 2, 2);
        canvas.Toy(Rect(-32, -42, 64, 20, 6), Wood, 2, 3);
        canvas.Toy(Rect(-34, -17, 68, 17, 6), Wood, 2, 4);
    }

    private static void DrawBenchFromSide(SKCanvas canvas)
    {
        canvas.Toy(Union(Rect(-15, -10, 7, 24, 3), Rect(10, -10, 7, 24, 3)), Dark, 2, 2);
        canvas.Toy(Rect(-14, -32, 34, 36, 6), Wood, 2, 4);
        canvas.Toy(Rect(-22, -54, 12, 54, 5), Wood, 2, 3);
    }
}
