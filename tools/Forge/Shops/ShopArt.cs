/*
 * Paints the shop sprites that go under ui/shops: money heaps, gift boxes, capsules with their
 * halves, capsule machines, a rosette and banners. Make lists the sprites and passes them to
 * SpriteWriter, and Picture gives each one its path and default frame. The two tables supply names
 * and colours, and their order matters as well as their content. Each Draw method paints from back
 * to front around the origin, so a call that moves up or down changes what is hidden. DrawBanner
 * and DrawMachine reuse the smaller drawings by shifting and shrinking the canvas first.
 */
using Kiv.Forge.Drawing;
using Kiv.Forge.Interface;
using Kiv.Forge.Supplies;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Supplies.Signs;

namespace Kiv.Forge.Shops;

/// <summary>Heaps of money, gift boxes, capsule machines and their capsules.</summary>
internal static class ShopArt
{
    /// <summary>
    /// The position of a row is part of the output: the first becomes machine_0 and the last
    /// machine_6. A row inserted in the middle therefore renumbers the machines after it, and also
    /// shifts the colours that DrawMachine picks by index.
    /// </summary>
    private static readonly (string Name, Tone Tone, SKPath Sign)[] Capsules =
    [
        ("core", Teal, Hexagon), ("character", Tangerine, Face), ("skill", Grape, Bolt), ("pet", Pink, Paw), ("normal", Blue, Spark),
        ("special", Sun, Star(0, 1, 14, 7, 5)), ("collabo", Coral, Heart),
    ];

    /// <summary>
    /// Banners are made from the second to the fourth row only, so reordering the rows changes
    /// which banners exist.
    /// </summary>
    private static readonly (string Name, Tone Tone, Tone Ribbon)[] Boxes =
        [("leaf", Leaf, Sun), ("blue", Blue, Coral), ("grape", Grape, Sun), ("sun", Sun, Coral), ("coral", Coral, Foam)];

    /// <summary>
    /// Coins and shells have four sprites but use heap sizes 1, 3, 4 and 6, because size + size / 2
    /// with whole numbers skips 2 and 5. For example, coins_3 is 3 + 1 = 4, the pail.
    /// </summary>
    [Forge("shops", "tools/Forge/Drawing", "tools/Forge/Interface", "tools/Forge/Supplies/Signs.cs")]
    private static void Make(ForgeContext context) => SpriteWriter.Write(context,
    [
        .. Enumerable.Range(1, 6).Select(size => Picture($"gems_{size}", canvas => DrawHeap(canvas, Icon.Gem, size))),
        .. Enumerable.Range(1, 4).Select(size => Picture($"coins_{size}", canvas => DrawHeap(canvas, Icon.Coin, size + size / 2))),
        .. Enumerable.Range(1, 4).Select(size => Picture($"shells_{size}", canvas => DrawHeap(canvas, Icon.Shell, size + size / 2))),
        .. Boxes.Select(box => Picture($"box_{box.Name}", canvas => DrawBox(canvas, box.Tone, box.Ribbon))),
        .. Capsules.SelectMany(look => new[]
        {
            Picture($"capsule_{look.Name}", canvas => DrawCapsule(canvas, look.Tone, look.Sign)),
            Picture($"capsule_{look.Name}_top", canvas => DrawLid(canvas, look.Tone, look.Sign)),
            Picture($"capsule_{look.Name}_bottom", DrawCup),
        }),
        .. Capsules.Select((look, visual) =>
            Picture($"machine_{visual}", canvas => DrawMachine(canvas, look.Tone, look.Sign)) with { Frame = new(-66, -80, 66, 80), Scale = 5 }),
        Picture("discount", DrawRosette),
        .. Boxes.Skip(1).Take(3).Select(box =>
            Picture($"banner_{box.Name}", canvas => DrawBanner(canvas, box.Tone, box.Ribbon)) with { Frame = new(-187, -42, 187, 42) }),
    ]);

    /// <summary>
    /// The frame is a square of 120 units around the origin. Machines and banners don't fit it, so
    /// Make replaces their frame with a "with" expression.
    /// </summary>
    private static Sprite Picture(string name, Action<SKCanvas> draw) => new("ui/shops/" + name, draw) { Frame = new(-60, -60, 60, 60), Scale = 4 };

    /// <summary>
    /// Draws a heap of money. The sizes 1 to 3 lie on the ground, 4 is in a pail, and 5 and 6 are in a
    /// chest. The shadow is part of the card behind it.
    /// </summary>
    internal static void DrawHeap(SKCanvas canvas, Icon money, int size)
    {
        // The floor is the y of the lowest row, and the rows above it are 36 * scale apart. Size 3
        // gives 28, 6.4 and -15.2. The last case serves size 6 and whatever else isn't listed.
        var (rows, floor, scale) =
            size switch { 1 => (1, 8, 1.15f), 2 => (2, 22, .8f), 3 => (3, 28, .6f), 4 => (3, 2, .48f), 5 => (3, 4, .55f), _ => (4, 4, .46f) };
        // The open lid comes before the money, and the body of the chest after it, so that the
        // money seems to lie inside.
        if (size >= 5)
            canvas.Toy(Svg("M-42,8 L-46,-26 Q0,-46 46,-26 L42,8 Z").Puffed(2), size == 5 ? Wood : Coral, 4);
        // Row n counts from the top and holds n icons centred on x = 0. At size 3 the lowest row
        // lies at -30, 0 and 30. Lower rows are painted later and overlap those above.
        for (var row = 1; row <= rows; row++)
        {
            for (var place = 0; place < row; place++)
                canvas.DrawIcon(money, (place - (row - 1) / 2f) * 50 * scale, floor - (rows - row) * 36 * scale, scale);
        }

        // The pail or chest front is painted over the finished heap and hides its lower part. The
        // floor of 2 or 4 in the table is chosen to match these rims, so move them together.
        if (size == 4)
        {
            canvas.Toy(Svg("M-36,10 L36,10 L28,46 L-28,46 Z").Puffed(2), Coral, 4);
            canvas.Toy(Rect(-42, 6, 84, 10, 5), Sun, 2);
            canvas.Print(Star(0, 32, 11, 5.5f, 5), Coral);
        }
        else if (size >= 5)
        {
            canvas.Toy(Rect(-48, 10, 96, 38, 6), size == 5 ? Wood : Coral, 4);
            canvas.Toy(Union(Rect(-51, 7, 102, 9, 4), Rect(-38, 9, 9, 40, 2), Rect(29, 9, 9, 40, 2), Rect(-9, 9, 18, 24, 6)), Sun, 2);
            canvas.Fill(Circle(0, 22, 3.4f), Wood.Dark);
        }

        canvas.Twinkle(44, -38, .6f);
        canvas.Twinkle(-46, size > 4 ? -44 : -20);
    }

    private static void DrawBox(SKCanvas canvas, Tone tone, Tone ribbon)
    {
        canvas.Fill(Oval(0, 49, 44, 6), Shade.Alpha(.22f), 2);
        canvas.Toy(Rect(-37, -8, 74, 56, 7), tone, 5);
        // The dots are painted before the ribbon and the lid, which may cover them.
        foreach (var (x, y) in new[] { (-25, 18), (-17, 36), (24, 34), (19, 16) })
            canvas.Fill(Circle(x, y, 4), White.Alpha(.6f));
        canvas.Toy(Rect(-8, -8, 16, 56), ribbon, 2);
        canvas.Toy(Rect(-44, -20, 88, 22, 6), tone, 4);
        canvas.Toy(Rect(-9, -20, 18, 22), ribbon, 2);
        // Only the right loop is described; the left one is its mirror image. The knot comes
        // afterwards and covers the point where they meet.
        var loop = Svg("M0,-22 C8,-52 40,-54 34,-32 C31,-22 14,-20 0,-22 Z");
        canvas.Toy(loop.With(loop.Mirrored()), ribbon);
        canvas.Toy(Circle(0, -25, 8), ribbon, 2);
        canvas.Gloss(-28, -13, 5, turn: 0);
        canvas.Twinkle(50, -36, .55f);
        canvas.Twinkle(-50, 22);
    }

    /// <summary>Draws a banner whose lower right corner stays free for the button.</summary>
    private static void DrawBanner(SKCanvas canvas, Tone tone, Tone ribbon)
    {
        var plate = Rect(-185, -40, 370, 80, 10);
        canvas.Toy(plate, tone, 3);
        // The rays are longer than the plate, so they are clipped to an area slightly smaller than
        // it, which keeps its edge clean. Twelve steps of 30 degrees make a full circle around
        // (-110, 0), where the box stands.
        using (canvas.Inside(Rect(-183, -38, 366, 75, 8)))
        {
            for (var ray = 0; ray < 12; ray++)
                canvas.Fill(Svg("M-110,0 L300,-50 L300,50 Z").Turned(ray * 30, -110, 0), White.Alpha(.18f));
        }

        using (canvas.At(-110, 2, .66f, -6))
            DrawBox(canvas, Foam, ribbon);
        // With the heaps at -35 and 35, the right end of the plate stays empty.
        foreach (var (x, money) in new[] { (-35, Icon.Coin), (35, Icon.Gem) })
        {
            using (canvas.At(x, 2, .58f))
                DrawHeap(canvas, money, 3);
        }
    }

    private static void DrawCapsule(SKCanvas canvas, Tone tone, SKPath sign)
    {
        DrawCup(canvas);
        DrawLid(canvas, tone, sign);
    }

    /// <summary>
    /// The cup is the lower half of a circle of radius 50 around the origin. The lid uses the same
    /// circle, so the separate top and bottom sprites line up when they are laid on each other.
    /// </summary>
    private static void DrawCup(SKCanvas canvas) => canvas.Toy(Circle(0, 0, 50).Within(Rect(-60, 0, 120, 60)), Foam, 3, 6);

    private static void DrawLid(SKCanvas canvas, Tone tone, SKPath sign)
    {
        // The lid is cut at y = 2 rather than 0. These two units overlap the cup, so no gap shows
        // between the halves.
        canvas.Toy(Circle(0, 0, 50).Within(Rect(-60, -60, 120, 62)), tone, 3, 6);
        canvas.Toy(Rect(-53, -2, 106, 10, 5), tone, 3, 2);
        canvas.Print(sign.At(0, -24, 1.15f), tone);
        canvas.Gloss(-26, -31, 7, turn: -44);
    }

    private static void DrawMachine(SKCanvas canvas, Tone tone, SKPath sign)
    {
        var globe = Circle(0, -24, 44);
        canvas.Fill(Oval(0, 73, 52, 5), Shade.Alpha(.25f), 2);
        canvas.Toy(globe, Foam, 4);
        // Without this clip, capsules near the edge, with a radius of 50 * .22 = 11, would stick
        // out of the globe.
        using (canvas.Inside(globe))
        {
            (int X, int Y)[] places = [(-10, -38), (13, -35), (-27, -24), (31, -20), (-5, -19), (15, -14), (-33, -4), (-15, -2), (5, 2), (27, 1)];
            // Capsules with an even index have the machine's own tone. The odd ones, 1, 3, 5, 7
            // and 9, take rows 1, 3, 5, 0 and 2 of the table. The sign is the machine's on all of
            // them.
            foreach (var (index, (x, y)) in places.Index())
            {
                using (canvas.At(x, y, .22f, Painting.Scatter(index) * 120 - 60))
                    DrawCapsule(canvas, index % 2 == 0 ? tone : Capsules[index % Capsules.Length].Tone, sign);
            }
        }

        canvas.Gloss(-22, -49, 8, turn: -42);
        canvas.Toy(Svg("M-22,-62 Q0,-80 22,-62 Z").Puffed(2), tone);
        // The globe reaches down to y = 20 and the body begins near 14, so the body must come
        // later to cover its lower end.
        canvas.Toy(Svg("M-36,14 L36,14 L44,66 L-44,66 Z").Puffed(3), tone, 5);
        canvas.Toy(Rect(-44, 8, 88, 10, 5).With(Rect(-52, 63, 104, 10, 5)), Cream, 2);
        canvas.Toy(Circle(-20, 39, 13), Cream, 2);
        canvas.Toy(Rect(-31, 36, 22, 6, 3).Turned(-30, -20, 39), Sun, 1.5f);
        canvas.Print(sign.At(19, 30, .6f), tone);
        canvas.Fill(Svg("M6,61 L6,53 C6,38 32,38 32,53 L32,61 Z"), tone.Line);
        canvas.Twinkle(52, -56, .6f);
        canvas.Twinkle(-55, -8);
    }

    private static void DrawRosette(SKCanvas canvas)
    {
        canvas.Toy(Star(0, 0, 56, 48, 16, -90, 3), Sun, 4);
        canvas.Toy(Circle(0, 0, 42), Coral, 3);
        canvas.Dashes(Circle(0, 0, 38), White.Alpha(.8f), 1.4f, 3, 4, SKStrokeCap.Round);
    }
}
