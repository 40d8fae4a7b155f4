/*
 * Draws the chests, their keys, and heaps of coins and gems for the shop. Large gives chests and
 * coin heaps a common frame and folder, while Key writes to another folder under an item number.
 * The two keys repeat the main colours of the two chests, so a change to one should be made to the
 * other.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.MonsterMode;

/// <summary>The two chests with their keys, and heaps of coins and gems.</summary>
static class ShopPictures
{
    const float Edge = 2;

    /// <summary>
    /// The places of the coins in each heap. They run from top to bottom, because a later coin
    /// covers the earlier ones.
    /// </summary>
    static readonly (float X, float Y)[][] Heaps =
    [
        [(-11, 8), (11, 12)],
        [(0, -8), (-17, 12), (17, 12), (0, 17)],
        [(0, -17), (-12, -2), (12, -2), (-20, 14), (20, 14), (0, 18)],
    ];

    public static IEnumerable<Sprite> Sprites() =>
    [
        Large("chest_0", canvas => DrawChest(canvas, Wood, Teal, Cream)), Large("chest_1", canvas => DrawChest(canvas, Grape, Sun, Foam)),
        .. Heaps.Select((heap, i) => Large($"coins_{i + 1}", canvas => DrawHeap(canvas, heap))),
        new("monstermode/shop/gems", canvas => Shops.ShopArt.DrawHeap(canvas, Interface.Icon.Gem, 5)) { Frame = new(-60, -60, 60, 60), Scale = 4 },
        Key(260000, Wood, Teal), Key(260001, Sun, Grape),
    ];

    static Sprite Large(string name, Action<SKCanvas> draw) => new($"monstermode/shop/{name}", draw) { Frame = new(-38, -38, 38, 38), Scale = 4 };

    static Sprite Key(int item, Tone metal, Tone stone) => new($"ui/commons/unclassified/image/slice/{item}", canvas =>
    {
        // Everything after this is turned with it, so the key can be drawn lying along the x axis.
        canvas.RotateDegrees(-40);
        canvas.Toy(Union(Tube("M-8,0 H28", 8), Tube("M16,0 V11 M26,0 V13", 7), Circle(-17, 0, 15)), metal, Edge, 3);
        canvas.Toy(Circle(-17, 0, 7), stone, 1.4f, 1.5f);
        canvas.Shine(-19, -3, 2.5f, 1.5f);
    }) { Frame = new(-36, -36, 36, 36), Scale = 3 };

    static void DrawChest(SKCanvas canvas, Tone wood, Tone band, Tone pearl)
    {
        canvas.Toy(Edges(-30, -2, 30, 29, 6), wood, Edge, 3);
        canvas.Toy(Svg("M-32,3 V-8 Q-32,-27 -12,-27 H12 Q32,-27 32,-8 V3 Z").Rounded(3), wood, Edge, 3);
        // The bands run over both box and lid. The rim, the clasp and the pearl then follow, each
        // on top of the last.
        foreach (var x in new[] { -19, 19 })
            canvas.Toy(Edges(x - 4, -27, x + 4, 30, 3), band, 1.5f, 2);
        canvas.Toy(Edges(-33, -2, 33, 5, 3), band, 1.5f, 2);
        canvas.Toy(Blob(-11, 4, -8, -5, 0, -8, 8, -5, 11, 4, 4, 13, -4, 13), Pink, 1.5f, 2);
        canvas.Toy(Circle(0, 3, 4.6f), pearl, 1.2f, 1);
        canvas.Shine(-5, -19, 7, 2, 0);
    }

    static void DrawHeap(SKCanvas canvas, (float X, float Y)[] heap)
    {
        foreach (var (x, y) in heap)
        {
            // The coin is drawn around the origin, so each one needs its own offset. Without the
            // restore, offsets and scales would add up from coin to coin. Two coins are drawn at
            // .66, larger heaps at .52.
            canvas.Save();
            canvas.Translate(x, y);
            canvas.Scale(heap.Length > 2 ? .52f : .66f);
            Supplies.Money.DrawMonsterCoin(canvas);
            canvas.Restore();
        }
    }
}
