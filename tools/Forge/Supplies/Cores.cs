/*
 * Draws the icons of the cores, each as three layers from back to front: a setting, a smaller
 * stone and a sign. Sprites gives each entry of All a file name made from its position and grade,
 * and leaves the drawing to Draw. Features calls Draw too, so a change there also alters the
 * picture of the core feature.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Supplies.Signs;

namespace Kiv.Forge.Supplies;

/// <summary>Cores are six-sided stones with the sign of their ability. The frame shows their grade.</summary>
static class Cores
{
    /// <summary>
    /// A ring 3.2 wide, measured inwards from the radius, which therefore has to be larger than
    /// that.
    /// </summary>
    static SKPath Hoop(float x, float radius) => Circle(x, 0, radius).Without(Circle(x, 0, radius - 3.2f));

    /// <summary>All cores in the order of their ids.</summary>
    static (int Grade, Tone Tone, SKPath Sign)[] All =>
    [
        (2, Blue, Hoop(0, 14).With(Tube("M0,-7 L0,0 L6,3", 3.2f))),
        (3, Grape, Bolt),
        (2, Teal, Svg("M-9,-13 L9,-13 C9,-5 3,-3 2,0 C3,3 9,5 9,13 L-9,13 C-9,5 -3,3 -2,0 C-3,-3 -9,-5 -9,-13 Z").Puffed(1.5f)),
        (1, Teal, Union(Hoop(5, 10), Tube("M-14,-6 L-8,-6 M-15,0 L-9,0 M-14,6 L-8,6", 2.8f))),
        (2, Leaf, Arrow),
        (2, Pink, Svg("M-14,1 C-14,-17 14,-17 14,1 Z").With(Tube("M0,0 L0,10 Q-3,16 -6,10", 3))),
        (1, Tangerine, Union(Circle(0, 5, 10), Rect(-4, -12, 8, 10), Rect(-7, -15, 14, 4, 2))),
        (1, Coral, Heart),
        (1, Blue, Spark),
        (3, Grape, Star(0, 1, 15, 7.5f, 5)),
        (3, Leaf, Tube("M10,3 A10.5,10.5 0 1 1 4,-9", 4).With(Svg("M2,-16 L14,-6 L0,-2 Z"))),
        (2, Blue, Tube("M-13,-8 Q-6,-14 0,-8 T13,-8 M-13,1 Q-6,-5 0,1 T13,1 M-13,10 Q-6,4 0,10 T13,10", 3.4f)),
        (2, Coral, Union(Hoop(0, 11), Circle(0, 0, 3.4f), Tube("M0,-15 L0,-9 M0,15 L0,9 M-15,0 L-9,0 M15,0 L9,0", 3))),
        (1, Teal, Shield),
        (1, Pink, Tube("M0,0 C4,-2 5,5 0,6 C-8,7 -8,-6 0,-7 C12,-8 13,12 0,13 C-16,13 -17,-11 -3,-14", 3.2f)),
        (2, Grape, Svg("M-15,0 Q0,-17 15,0 Q0,17 -15,0 Z").Without(Circle(0, 0, 6)).With(Circle(0, 0, 3))),
        (1, Tangerine, Union(Tube("M-7,-13 L-7,13 M-12,13 L-1,13", 3.2f), Svg("M-7,-14 L13,-7 L-7,1 Z"))),
    ];

    /// <summary>
    /// The first core becomes 6011002 and the second 6021003: 10,000 per position, plus the grade.
    /// New cores belong at the end of All, because one in the middle would shift the ids after it.
    /// </summary>
    public static IEnumerable<Sprite> Sprites() => All.Select((core, index) =>
        SupplyArt.Boxed($"ui/icons/core/image/slice/{6_011_000 + index * 10_000 + core.Grade}", canvas => Draw(canvas, core.Grade, core.Tone, core.Sign)));

    public static void Draw(SKCanvas canvas, int grade, Tone tone, SKPath sign)
    {
        // Grade 1 keeps the plain hexagon. Higher grades join a star to it, whose inner radius of
        // 22 disappears inside the hexagon of 30, so that just the tips stick out.
        var setting = RegularPolygon(0, 0, 30, 6, -90, 4);
        if (grade > 1)
            setting = setting.With(Star(0, 0, grade > 2 ? 35 : 32, 22, 6, grade > 2 ? 0 : -90, 2));
        canvas.Toy(setting, grade switch { 1 => Wood, 2 => Steel, _ => Sun });
        // The stone is smaller than the setting, which stays visible as a rim around it.
        canvas.Toy(RegularPolygon(0, 0, 23.5f, 6, -90, 3), tone, 1.4f, 4);
        canvas.Print(sign.At(0, 0, .92f), tone);
    }
}
