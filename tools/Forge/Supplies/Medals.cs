/*
 * Builds the medal sprites by splitting a running index into a class and a number of pearls.
 * Sprites walks through the levels, and Draw looks up the class's colour and sign, picks a rim by
 * rank and hangs the pearls on it last.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Supplies.Signs;

namespace Kiv.Forge.Supplies;

/// <summary>A swimmer's medal for each level. Every five levels have another sign, and each level adds a pearl.</summary>
static class Medals
{
    const int LevelsPerClass = 5;

    /// <summary>
    /// The order is the order of the levels, so a class inserted in the middle renumbers the files
    /// after it. The array is built anew at each access.
    /// </summary>
    static (Tone Tone, SKPath Sign)[] Classes =>
    [
        (Blue, Drop),
        (Leaf, Oval(-3, 0, 11, 8.5f).With(Svg("M5,0 L15,-8 L15,8 Z").Puffed(1)).Without(Circle(-8, -2, 2))),
        (Pink, Union(Enumerable.Range(-2, 5).Select(rib => Oval(0, -2, 3.6f, 11).Turned(rib * 27, 0, 9))).With(Rect(-6, 7, 12, 6, 2))),
        (Coral, Circle(0, 0, 14).Without(Circle(0, 0, 6.5f)).Without(Tube("M-12,-12 L12,12 M12,-12 L-12,12", 2))),
        (Tangerine, PuffyStar(0, 1, 16, 8)),
        (Teal, Tube("M-13,-8 Q-6,-14 0,-8 T13,-8 M-13,1 Q-6,-5 0,1 T13,1 M-13,10 Q-6,4 0,10 T13,10", 4)),
        (Night, Tube("M0,-9 L0,13 M-6,-4 L6,-4 M-12,4 Q-9,13 0,13 Q9,13 12,4", 4).With(Circle(0, -12, 4))),
        (Grape, Svg("M1,-15 L13,4 L1,4 Z M-2,-9 L-2,4 L-11,4 Z M-14,7 L14,7 L9,14 L-9,14 Z")),
        (Blue, Tube("M0,-14 L0,14 M-10,-11 L-10,-4 Q-10,3 0,3 Q10,3 10,-4 L10,-11", 4.4f)),
        (Coral, Svg("M-11,10 L-14,-8 L-6,-1 L0,-12 L6,-1 L14,-8 L11,10 Z").Puffed(2)),
    ];

    /// <summary>
    /// Ten classes of five give "001" to "050". Index 7, for example, is written as "008" and has
    /// rank 1 and 3 pearls.
    /// </summary>
    public static IEnumerable<Sprite> Sprites() => Enumerable.Range(0, Classes.Length * LevelsPerClass).Select(index =>
        SupplyArt.Boxed($"ui/commons/classmedal/image/slice/{index + 1:000}", canvas => Draw(canvas, index / LevelsPerClass, index % LevelsPerClass + 1)));

    static void Draw(SKCanvas canvas, int rank, int pearls)
    {
        var (tone, sign) = Classes[rank];
        var (rim, metal) = rank switch
        {
            < 3 => (Circle(0, -2, 29), Wood),
            < 7 => (Star(0, -2, 32, 27, 12, -90, 2), Steel),
            _ => (Star(0, -2, 33, 25.5f, 8, -67.5f, 3), Sun),
        };
        canvas.Toy(rim, metal);
        canvas.Toy(Circle(0, -2, 22), tone, 1.4f, 4);
        canvas.Print(sign.At(0, -3, 1), tone);
        for (var pearl = 0; pearl < pearls; pearl++)
        {
            // Centres the row at the bottom of the rim: two pearls hang at -13.5 and 13.5 degrees,
            // five at -54 to 54. Dividing by 2f keeps the half step.
            var (sin, cos) = SinCos((pearl - (pearls - 1) / 2f) * 27);
            canvas.Toy(Circle(sin * 27, cos * 27 - 1, 5.2f), Foam, 1.6f, 1.5f);
        }
    }
}
