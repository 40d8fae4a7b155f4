using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Supplies.Signs;

namespace Kiv.Forge.Supplies;

/// <summary>
/// A pet's egg in three pictures, which form a whole egg when they lie on top of each other: 1 is
/// the cap, 2 the left part, and 3 the right part.
/// </summary>
static class Eggs
{
    static SKPath Shell => Svg("M0,-33 C15,-33 26,-8 26,8 C26,24 14,33 0,33 C-14,33 -26,24 -26,8 C-26,-8 -15,-33 0,-33 Z");
    static SKPath Cap => Svg("M-36,-40 L36,-40 L36,-4 L18,-10 L10,-1 L0,-10 L-10,-1 L-18,-10 L-36,-4 Z");
    static SKPath Left => Svg("M-36,-40 L0,-40 L0,-10 L5,4 L-4,13 L4,23 L-1,40 L-36,40 Z");

    static (string Pet, Tone Tone, Action<SKCanvas> Pattern)[] All =>
    [
        ("pim", Sun, canvas => Band(canvas, Coral)),
        ("nubi", Steel, canvas => Scatter(canvas, Circle(0, 0, 11), Night.Light)),
        ("pogo", Sand, canvas => Scatter(canvas, Paw, Wood)),
        ("tink", Salmon, canvas => canvas.Stroke(Svg("M-30,-17 Q-22,-24 -15,-17 T0,-17 T15,-17 T30,-17 M-30,14 Q-22,7 -15,14 T0,14 T15,14 T30,14"), White, 5)),
        ("drip", Blue, canvas => Scatter(canvas, Drop, White)),
        ("bean", Leaf, canvas => Scatter(canvas, Heart, Pink.Light)),
    ];

    public static IEnumerable<Sprite> Sprites() =>
        from egg in All
        from part in new[] { Cap, Left.Without(Cap), Rect(-36, -40, 72, 80).Without(Left).Without(Cap) }.Index()
        select SupplyArt.Boxed($"ui/jovscenes/pet/image/slice/egg_{egg.Pet}{part.Index + 1}", canvas => Draw(canvas, part.Item, egg.Tone, egg.Pattern))
            with { Scale = 6 };

    static void Draw(SKCanvas canvas, SKPath part, Tone tone, Action<SKCanvas> pattern)
    {
        // The parts overlap a little, so that the ground doesn't shine through the seams.
        using var cut = canvas.Inside(part.Puffed(.6f));
        // Cuts the finished picture. If each colour were cut by itself, the lower ones would shine through at the edge.
        using var whole = canvas.Faded(1);
        canvas.Toy(Shell, tone, 1.6f, 5);
        using (canvas.Inside(Shell))
            pattern(canvas);
        canvas.Gloss(-10, -21, 3.4f);
    }

    static void Band(SKCanvas canvas, Tone tone)
    {
        var band = Tube("M-32,6 Q0,20 32,6", 13);
        canvas.Fill(band, White);
        canvas.Fill(band.Within(Union(Rect(-23, 0, 9, 30), Rect(-5, 0, 10, 30), Rect(14, 0, 9, 30))), tone);
    }

    static void Scatter(SKCanvas canvas, SKPath sign, SKColor color)
    {
        foreach (var (x, y, size) in new[] { (7, -20, .4f), (-13, -4, .45f), (15, 4, .5f), (-3, 13, .36f), (-19, 20, .4f), (10, 26, .36f) })
            canvas.Fill(sign.At(x, y, size), color);
    }
}
