/*
 * Pairs each mark's key with an action that draws it around the origin. SupplyArt puts the keys
 * under "ui/mark/" and frames each drawing from -36 to 36, so coordinates have to stay within that
 * box. Simple marks are lambdas or come from Disc, and the others have a method of their own.
 * Shapes are painted from back to front, so the order of the calls decides what is hidden.
 */
using Kiv.Forge.Drawing;
using Kiv.Forge.Interface;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Supplies.Signs;

namespace Kiv.Forge.Supplies;

/// <summary>Small signs on buttons, cards and icons.</summary>
static class Marks
{
    /// <summary>
    /// The arguments of Disc are evaluated once, when the dictionary is built, while plain lambdas
    /// build their paths when they draw. In "ban" the slash is joined after the hole is cut, since
    /// the hole would otherwise swallow its middle.
    /// </summary>
    public static readonly Dictionary<string, Action<SKCanvas>> Pictures = new()
    {
        ["left"] = canvas => canvas.Stroke(Svg("M7,-15 L-8,0 L7,15"), Ink, 9),
        ["right"] = canvas => canvas.Stroke(Svg("M-7,-15 L8,0 L-7,15"), Ink, 9),
        ["back"] = canvas => canvas.Stroke(Svg("M-2,-17 L-19,0 L-2,17 M-17,0 L19,0"), Ink, 9),
        ["info"] = Disc(Blue, Tube("M-8,-8 C-8,-20 9,-20 9,-8 C9,0 0,0 0,6", 7).With(Circle(0, 17, 4.4f))),
        ["warning"] = DrawWarning,
        ["ban"] = canvas => canvas.Toy(Circle(0, 0, 30).Without(Circle(0, 0, 22)).With(Tube("M-17,-17 L17,17", 8)), Coral, 2),
        ["done"] = Disc(Leaf, Tube("M-13,1 L-4,11 L14,-10", 8)),
        ["up"] = canvas => canvas.Toy(Arrow.At(0, 0, 1.9f), Leaf, 4),
        ["star"] = canvas => canvas.Toy(PuffyStar(0, 1, 31, 18), Sun, 4),
        ["level"] = canvas => canvas.Toy(PuffyStar(0, 2, 32, 24), Tangerine, 4),
        ["crown"] = canvas => canvas.Toy(Svg("M-22,20 L-27,-14 L-12,-1 L0,-22 L12,-1 L27,-14 L22,20 Z").Puffed(4), Sun, 4),
        ["male"] = Disc(Blue, Circle(-4, 4, 12).Without(Circle(-4, 4, 7)).With(Tube("M4,-4 L14,-14 M4,-14 L14,-14 L14,-4", 5))),
        ["female"] = Disc(Pink, Circle(0, -7, 12).Without(Circle(0, -7, 7)).With(Tube("M0,4 L0,19 M-7,12 L7,12", 5))),
        ["secret"] = Disc(Steel, Circle(0, -7, 12).Without(Circle(0, -7, 7)).With(Tube("M0,4 L0,19", 5))),
        ["online"] = canvas => canvas.Toy(Circle(0, 0, 26), Leaf, 6, 6),
        ["offline"] = canvas => canvas.Toy(Circle(0, 0, 26).Without(Circle(0, 0, 14)), Steel, 6, 3),
        ["playing"] = Disc(Tangerine, Svg("M-8,-14 L15,0 L-8,14 Z").Puffed(3)),
        ["computer"] = DrawRobot,
        ["chat"] = DrawChat,
        ["invite"] = DrawInvite,
        ["book"] = DrawBook,
        ["cup"] = DrawCup,
        ["spinner"] = DrawSpinner,
    };

    static Action<SKCanvas> Disc(Tone tone, SKPath sign) => canvas =>
    {
        // With four arguments the numbers are edge and depth. With three, the Toy in Signs is
        // chosen, which takes the number as depth and uses Edge.
        canvas.Toy(Circle(0, 0, 29), tone, 3, 4);
        canvas.Print(sign, tone);
    };

    static void DrawWarning(SKCanvas canvas)
    {
        // The centre lies 8 below the origin because a triangle's point is twice as far from it as
        // its base: 38 up and 19 down, so -30 to 27 before rounding.
        canvas.Toy(RegularPolygon(0, 8, 38, 3, -90, 8), Sun, 4);
        canvas.Fill(Tube("M0,-11 L0,6", 7).With(Circle(0, 17, 4.2f)), Ink);
    }

    static void DrawRobot(SKCanvas canvas)
    {
        // The head covers the middle of this shape, so only the aerial and 6 units of each ear
        // stay visible.
        canvas.Toy(Union(Rect(-2, -26, 4, 14), Circle(0, -26, 5), Rect(-31, -1, 62, 16, 5)), Coral, 2);
        canvas.Toy(Rect(-25, -15, 50, 44, 13), Steel, 4);
        canvas.Fill(Rect(-19, -8, 38, 28, 9), Night.Dark);
        canvas.Fill(Union(Oval(-8, 3, 3.6f, 5), Oval(8, 3, 3.6f, 5), Tube("M-4,12 Q0,15 4,12", 2.4f)), Teal.Light);
    }

    static void DrawChat(SKCanvas canvas)
    {
        canvas.Toy(Rect(-29, -24, 58, 42, 17).With(Svg("M-16,14 L-19,29 L0,15 Z").Puffed(1)), Blue, 4);
        canvas.Print(Union(Circle(-13, -3, 4.4f), Circle(0, -3, 4.4f), Circle(13, -3, 4.4f)), Blue);
    }

    static void DrawInvite(SKCanvas canvas)
    {
        canvas.DrawIcon(Icon.People, -3, -3, 1);
        canvas.Toy(Circle(19, 18, 13), Leaf, 2);
        canvas.Print(Tube("M12,18 L26,18 M19,11 L19,25", 4.4f), Leaf);
    }

    static void DrawBook(SKCanvas canvas)
    {
        canvas.Toy(Rect(-31, -17, 62, 43, 6), Coral);
        var page = Svg("M0,-17 C7,-24 18,-25 27,-22 L27,17 C18,14 7,15 0,21 Z");
        canvas.Toy(page, Cream, 1.8f, 2);
        canvas.Toy(page.Mirrored(), Cream, 1.8f, 2);
        canvas.Stroke(Svg("M7,-11 Q14,-15 21,-14 M7,-2 Q14,-6 21,-5 M7,7 Q14,3 21,4"), Wood, 2.4f);
        Props.Bubble(canvas, -14, -3, 8, Blue, 1.4f);
    }

    static void DrawCup(SKCanvas canvas)
    {
        canvas.Toy(Circle(19, 5, 11).Without(Circle(19, 5, 5.5f)), Foam, 2);
        canvas.Toy(Svg("M-25,-9 L17,-9 C17,16 9,26 -4,26 C-17,26 -25,16 -25,-9 Z").Puffed(2), Foam, 4);
        canvas.Fill(Oval(-4, -7, 18, 3.6f), Wood.Dark);
        canvas.Fill(Heart.At(-4, 10, .6f), Coral);
        canvas.Stroke(Svg("M-11,-17 Q-16,-23 -11,-29 M2,-17 Q-3,-23 2,-29"), Foam.Dark, 3.4f);
    }

    static void DrawSpinner(SKCanvas canvas)
    {
        for (var step = 0; step < 7; step++)
        {
            // The gaps widen by 4 degrees as the bubbles grow: the angles are 0, 38, 80, 126, 176,
            // 230 and 288. Zero is at the top, because y is the negative cosine.
            var (sin, cos) = SinCos(step * (36 + step * 2));
            Props.Bubble(canvas, sin * 23, -cos * 23, 3.6f + step * .95f, Blue, 1.5f);
        }
    }
}
