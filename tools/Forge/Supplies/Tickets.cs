/*
 * Maps item ids to drawings that SupplyArt frames from -36 to 36. Ticket, Token and Scroll each
 * return an action that draws a common body in the given tone with a sign or motif on it, and the
 * remaining items have their own methods. Tilted pictures are drawn upright in simple coordinates
 * while canvas.At turns the canvas, and anything that must stay upright comes after that scope.
 */
using Kiv.Forge.Drawing;
using Kiv.Forge.Interface;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Supplies.Signs;

namespace Kiv.Forge.Supplies;

/// <summary>
/// Things that players exchange for a turn or an advantage, by item id: tickets, the tokens of the pass, the die and the key.
/// </summary>
static class Tickets
{
    /// <summary>
    /// Signs passed to Ticket and Scroll are built once with the dictionary and reused at each
    /// drawing, so the helpers mustn't change them.
    /// </summary>
    public static readonly Dictionary<string, Action<SKCanvas>> Pictures = new()
    {
        ["1018"] = Ticket(Leaf, Union(Tube("M-9,-10 Q-5,0 -10,10", 4), Tube("M0,-12 Q4,0 -1,12", 4), Tube("M9,-10 Q13,0 8,10", 4))),
        ["16000003"] = Ticket(Teal, Hexagon), ["16000004"] = Ticket(Teal, Hexagon, count: 3),
        ["16000005"] = Ticket(Tangerine, Face), ["16000006"] = Ticket(Tangerine, Face, count: 3),
        ["16000007"] = Ticket(Grape, Bolt), ["16000008"] = Ticket(Grape, Bolt, count: 3),
        ["16000009"] = Ticket(Blue, Tube("M-6,-6 C-6,-15 7,-15 7,-6 C7,0 0,0 0,5", 5).With(Circle(0, 12, 3))),
        ["16000010"] = Ticket(Sun, Svg("M-12,9 L-14,-8 L-6,-1 L0,-12 L6,-1 L14,-8 L12,9 Z").Puffed(1.5f), count: 3),
        ["16000011"] = Ticket(Coral, Star(0, 1, 14, 7, 5)),
        ["16000012"] = Ticket(Pink, Paw), ["16000013"] = Ticket(Pink, Paw, count: 3),
        ["210000"] = Scroll(Coral, Union(Rect(-14, -8, 6, 16, 2), Rect(-10, -6, 13, 12, 3), Rect(2, -3, 6, 6), Circle(13, 0, 3)).Turned(-35, 0, 0)),
        ["220000"] = Scroll(Blue, Svg("M-5,-12 L0,-5 L5,-12 L10,-11 Q8,-3 12,-1 L11,12 L-11,12 L-12,-1 Q-8,-3 -10,-11 Z")),
        ["230000"] = Scroll(Grape, Tube("M-10,-11 Q-10,2 0,3 Q10,2 10,-11", 2.6f).With(Circle(0, 8, 5))),
        ["240000"] = Scroll(Teal, Circle(0, 0, 13).Without(Union(Circle(0, 0, 5), Tube("M-14,0 H14 M0,-14 V14", 2.4f).Turned(45, 0, 0)))),
        ["17011001"] = DrawKey,
        ["17020001"] = canvas => DrawCard(canvas, Leaf, 1), ["17021001"] = canvas => DrawCard(canvas, Blue, 2),
        ["17022001"] = canvas => DrawCard(canvas, Coral, 3),
        ["11010000"] = DrawDie,
        ["13010001"] = DrawPassPoint,
        ["13020001"] = Token(Grape, canvas => canvas.Toy(Bolt, Sun, 2)),
        ["13030001"] = Token(Tangerine, canvas => canvas.DrawIcon(Icon.Coin, 0, 0, .58f)),
        ["13040001"] = Token(Leaf, canvas => Money.DrawExperience(canvas, 0, 0, .55f)),
        ["13050001"] = DrawPurse, ["13050002"] = DrawPiggyBank,
        ["13060001"] = DrawPremiumPass,
    };

    static Action<SKCanvas> Ticket(Tone tone, SKPath sign, int count = 1) => canvas =>
    {
        var paper = Rect(-28, -17, 56, 34, 6).Without(Circle(-28, 0, 5)).Without(Circle(28, 0, 5));
        // Goes from the rearmost ticket to the front. With a count of 3 they are turned by -28 and
        // then -17 degrees, and a single ticket skips the loop.
        for (var behind = count - 1; behind > 0; behind--)
            using (canvas.At(-behind, 7 - 6 * behind, .92f, -6 - 11 * behind))
                canvas.Toy(paper, tone);
        // The front ticket of a stack sits lower and flatter to leave room for those behind, while
        // a single one is centred, slightly larger and more tilted.
        using var place = count > 1 ? canvas.At(0, 9, 1, -4) : canvas.At(0, 0, 1.04f, -14);
        canvas.Toy(paper, tone);
        canvas.Dashes(Line(14, -13, 14, 13), White.Alpha(.9f), 2.4f, 2.5f, 5, SKStrokeCap.Round);
        canvas.Print(sign.At(-5, 0, .85f), tone);
    };

    static Action<SKCanvas> Token(Tone tone, Action<SKCanvas> motif) => canvas =>
    {
        // The motif is drawn around the origin and has to fit the cream disc of radius 21. The
        // experience star at .55, for example, has a radius of 16.5.
        canvas.Toy(Star(0, 0, 32, 27, 12, -90, 3), tone, 4);
        canvas.Toy(Circle(0, 0, 21), Cream, 1.4f, 2);
        motif(canvas);
    };

    static Action<SKCanvas> Scroll(Tone tone, SKPath sign) => canvas =>
    {
        using var place = canvas.At(0, 0, 1, 8);
        canvas.Toy(Rect(-20, -24, 40, 48, 2), Cream);
        // Filled in the dark tone because the white of Print would hardly show on cream paper.
        canvas.Fill(sign, tone.Dark);
        // The rollers come last and cover the paper's ends at -24 and 24.
        canvas.Toy(Rect(-26, -29, 52, 10, 5).With(Rect(-26, 19, 52, 10, 5)), tone, 2);
    };

    static void DrawKey(SKCanvas canvas)
    {
        using var place = canvas.At(0, 0, 1, 42);
        var bow = Union(Circle(-8, -17, 9), Circle(8, -17, 9), Circle(0, -26, 9), Circle(0, -12, 9));
        // The hole is cut after everything is joined, or the overlapping circles would fill it
        // again.
        canvas.Toy(Union(bow, Rect(-4, -8, 8, 42, 4), Rect(0, 15, 14, 6, 2), Rect(0, 26, 14, 6, 2)).Without(Circle(0, -18, 5)), Sun);
        canvas.Gloss(-8, -25, 2.4f);
    }

    /// <summary>Draws a bingo card. Harder games have more stamped lines.</summary>
    static void DrawCard(SKCanvas canvas, Tone tone, int lines)
    {
        using var place = canvas.At(0, 0, 1, -7);
        canvas.Toy(Rect(-24, -29, 48, 58, 8), tone, 4);
        for (var star = 0; star < lines; star++)
            canvas.Print(Star((star - (lines - 1) / 2f) * 13, -21, 6, 3, 5), tone);
        for (var cell = 0; cell < 9; cell++)
        {
            var (column, row) = (cell % 3, cell / 3);
            // Cells are 12 wide at a distance of 13, which leaves gaps of 1 and centres the grid
            // between -19 and 19.
            canvas.Fill(Rect(-19 + column * 13, -13 + row * 13, 12, 12, 3), White);
            // The diagonal is always stamped, the top row from two lines on and the left column
            // with three. Lines share corners, so that makes 3, 5 and 7 stamps.
            if (column == row || lines > 1 && row == 0 || lines > 2 && column == 0)
                canvas.Fill(Circle(-13 + column * 13, -7 + row * 13, 4), tone.Dark);
        }
    }

    static void DrawDie(SKCanvas canvas)
    {
        // A hexagon standing on its point is the outline of a cube seen from a corner. The three
        // strokes from the centre divide it into faces, and the right one is shaded before they
        // are drawn.
        canvas.Toy(RegularPolygon(0, 0, 32, 6, -90, 6), Foam, 4);
        canvas.Fill(Svg("M0,0 L26,-14 L26,13 L0,29 Z").Rounded(4), Foam.Dark.Alpha(.5f));
        canvas.Stroke(Svg("M-25,-14 L0,0 L25,-14 M0,0 L0,28"), Foam.Dark, 2);
        canvas.Fill(Oval(0, -15, 7, 4.4f), Coral);
        // The first two pips are on the left face and the other three on the right. They are
        // narrow ovals to suit the slanted faces, as the top pip is a flat one.
        foreach (var (x, y) in new[] { (-20, -2), (-7, 16), (7, 5), (13.5f, 8), (20f, 11f) })
            canvas.Fill(Oval(x, y, 3, 3.9f), Blue.Dark);
    }

    static void DrawPassPoint(SKCanvas canvas)
    {
        Props.Bubble(canvas, -2, 2, 27, Teal, Edge);
        canvas.Toy(PuffyStar(-2, 4, 16, 9.5f), Sun, 1.6f, 2);
        Props.Bubble(canvas, 24, -23, 7, Teal, 1.8f);
    }

    static void DrawPurse(SKCanvas canvas)
    {
        // The coin comes first, so that the purse and its clasp cover the lower part and it seems
        // to drop in.
        canvas.DrawIcon(Icon.Coin, 0, -15, .6f);
        canvas.Toy(Svg("M-21,-6 L21,-6 C32,10 31,29 14,29 L-14,29 C-31,29 -32,10 -21,-6 Z"), Teal, 5);
        canvas.Toy(Rect(-24, -10, 48, 8, 4), Sun, 1.5f);
        canvas.Print(Arrow.At(0, 14, .7f), Teal);
    }

    static void DrawPiggyBank(SKCanvas canvas)
    {
        canvas.DrawIcon(Icon.Coin, 3, -19, .5f);
        // Body, legs and ear are joined to get one outline. The body also hides the lower part of
        // the coin drawn before it.
        canvas.Toy(Union(Oval(2, 7, 27, 20), Rect(-15, 18, 10, 13, 4), Rect(10, 18, 10, 13, 4), Svg("M-19,-4 L-18,-18 L-6,-10 Z").Puffed(2)), Pink, 5);
        canvas.Toy(Oval(-25, 9, 6, 8), Salmon, 1.5f);
        canvas.Fill(Oval(-13, 2, 2.4f, 3.3f), Props.EyeColor);
        canvas.Print(Arrow.At(9, 8, .7f), Pink);
    }

    static void DrawPremiumPass(SKCanvas canvas)
    {
        using (canvas.At(0, 2, 1, -10))
        {
            canvas.Toy(Rect(-29, -20, 58, 40, 8), Sun, 4);
            canvas.Stroke(Rect(-25, -16, 50, 32, 5), Sun.Dark, 1.6f);
            Props.Bubble(canvas, -11, 0, 11, Blue, 1.6f);
            canvas.Print(Star(-11, 1, 7, 3.5f, 5), Blue);
            canvas.Stroke(Svg("M6,-6 L19,-6 M6,1 L19,1 M6,8 L13,8"), Wood.Dark, 3);
        }
        // Drawn after the tilt has ended, so its position is in the box's own coordinates.
        canvas.Twinkle(24, -24, .55f);
    }
}
