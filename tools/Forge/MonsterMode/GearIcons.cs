/*
 * Draws equipment icons in three kinds for each slot. Slots maps the slot's name to its draw
 * method, and Sprites calls that method with kind 0 to 2 while the sprite names count from 1. Each
 * method picks shapes and colours by kind from switches and three-entry arrays, so a fourth kind
 * needs a new entry in those arrays or it fails with an index out of range.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.MonsterMode;

/// <summary>The twelve pieces of equipment, three for each slot.</summary>
static class GearIcons
{
    const float Edge = 2;

    static readonly Dictionary<string, Action<SKCanvas, int>> Slots = new()
    {
        ["weapon"] = DrawNozzle, ["vest"] = DrawVest, ["necklace"] = DrawNecklace, ["ring"] = DrawRing,
    };

    public static IEnumerable<Sprite> Sprites() =>
        from slot in Slots
        from kind in Enumerable.Range(0, 3)
        select new Sprite($"monstermode/icons/gear_{slot.Key}_{kind + 1}", canvas => slot.Value(canvas, kind)) { Frame = new(-36, -36, 36, 36), Scale = 3 };

    /// <summary>A piece for any weapon, since each character carries a weapon of their own.</summary>
    static void DrawNozzle(SKCanvas canvas, int kind)
    {
        // The turn and the scale hold for everything below, so the nozzle can be drawn lying flat
        // with its mouth to the right. The body comes after the mouthpiece and hides its rear end.
        canvas.RotateDegrees(-30);
        canvas.Scale(.86f);
        canvas.Toy(kind switch { 0 => Tube("M2,0 H21", 13), 1 => Svg("M0,-8 L24,-20 V20 L0,8 Z").Rounded(4), _ => Tube("M2,-5 L18,-12 M2,5 L18,12", 11) },
            Sun, Edge, 2);
        foreach (var (x, y) in kind switch { 0 => new[] { (34, 0) }, 1 => [(31, -12), (35, 0), (31, 12)], _ => [(30, -16), (30, 16)] })
            canvas.Toy(Circle(x, y, kind == 1 ? 4 : 5.5f), Blue, Edge, 1);
        canvas.Toy(Edges(-20, -14, 9, 14, 9), new[] { Leaf, Coral, Grape }[kind], Edge, 3);
        canvas.Toy(Edges(-34, -18, -18, 18, 6), new[] { Tangerine, Blue, Teal }[kind], Edge, 3);
        foreach (var y in new[] { -9, 0, 9 })
            canvas.Stroke(Line(-30, y, -22, y), White.Alpha(.75f), 2.6f);
        canvas.Shine(-5, -8, 7, 2, 0);
    }

    static void DrawVest(SKCanvas canvas, int kind)
    {
        // Only the right half is described. It starts at x 2, so its mirror image leaves a gap of
        // 4 units for the opening, which the straps then cross.
        var half = Svg("M2,-6 L9,-27 L19,-25 Q17,-8 27,-4 L25,27 L2,27 Z").Rounded(5);
        foreach (var side in new[] { half, half.Mirrored() })
            canvas.Toy(side, new[] { Tangerine, Teal, Pink }[kind], Edge, 3);
        foreach (var y in kind == 0 ? new[] { 9 } : [3, 16])
        {
            canvas.Stroke(Line(-24, y, 24, y), kind == 2 ? Sun : White, 4.6f);
            canvas.Toy(Edges(-4.5f, y - 3.5f, 4.5f, y + 3.5f, 2), Grape, 1.2f, 1);
        }
    }

    static void DrawNecklace(SKCanvas canvas, int kind)
    {
        // Twelve beads, 30 degrees apart, circle the point (0, -7) at a distance of 20. The lowest
        // one lands at (0, 13), where the pendant drawn afterwards covers it.
        for (int i = 0; i < 12; i++)
            canvas.Toy(Circle(0, -27, 4.4f).Turned(i * 30, 0, -7), new[] { Cream, Blue, Foam }[kind], 1.3f, 1.2f);
        var pendant = kind switch { 0 => Blob(-16, 17, -11, 7, 0, 3, 11, 7, 16, 17, 6, 27, 5, 31, -5, 31, -6, 27), 1 => Star(0, 17, 18, 9, 5), _ =>
            Circle(0, 18, 13) };
        canvas.Toy(pendant, new[] { Pink, Tangerine, Grape }[kind], Edge, 3);
        canvas.Shine(-5, 12, 4, 2);
    }

    static void DrawRing(SKCanvas canvas, int kind)
    {
        // The hole sits 2 units higher than the outer oval, which makes the band 18 units thick at
        // the bottom and 14 at the top.
        var ring = Oval(0, 6, 31, 24).Without(Oval(0, 4, 13, 8));
        canvas.Toy(ring, new[] { Coral, Sun, Pink }[kind], Edge, 3);
        if (kind == 1)
            Interface.Props.DuckHead(canvas, -8, -14, .42f, Edge);
        else
            using (canvas.Inside(ring))
                canvas.Dashes(Oval(0, 5, 22, 16), White.Alpha(.9f), kind == 0 ? 22 : 4, kind == 0 ? 13 : 3, kind == 0 ? 17 : 9, kind == 0
                    ? SKStrokeCap.Butt : SKStrokeCap.Round);
    }
}
