using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Events;

/// <summary>Things on banners, boards and cards. Each one is about 100 units large, around the origin.</summary>
internal static class EventProps
{
    public static void Chest(this SKCanvas canvas, Tone tone, bool isOpen)
    {
        if (isOpen)
        {
            canvas.Toy(Rect(-42, -48, 84, 44, 12), tone, 3, 4);
            foreach (var (x, y) in new[] { (-26, -6), (26, -6), (-10, -14), (10, -12), (0, -4) })
                canvas.Toy(Circle(x, y, 14), Sun, 2.5f, 3);
        }
        canvas.Toy(Rect(-44, -4, 88, 46, 8), tone, 3, 5);
        if (!isOpen)
            canvas.Toy(Svg("M-47,2 L-47,-12 C-47,-46 47,-46 47,-12 L47,2 Z"), tone, 3, 5);
        foreach (var x in new[] { -34, 24 })
            canvas.Toy(isOpen ? Rect(x, -4, 10, 46, 3) : Rect(x, -30, 10, 72, 3), Sun, 2, 2);
        canvas.Toy(Rect(-10, -7, 20, 24, 6), Sun, 2.5f, 3);
        canvas.Fill(Circle(0, 4, 3.5f), Ink);
    }

    public static void Die(this SKCanvas canvas, int face)
    {
        canvas.Toy(Rect(-42, -42, 84, 84, 20), Foam, 3, 6);
        (int X, int Y, bool IsOn)[] pairs = [(1, 1, face > 1), (1, -1, face > 3), (1, 0, face == 6), (0, 0, face % 2 == 1)];
        foreach (var (x, y, _) in pairs.Where(pair => pair.IsOn))
            canvas.Fill(Circle(x * 21, y * 21 - 2, 8).With(Circle(x * -21, y * -21 - 2, face == 1 ? 13 : 8)), face == 1 ? Coral : Ink);
    }

    public static void Key(this SKCanvas canvas) => canvas.Toy(
        Union(Circle(-22, 0, 22), Rect(-6, -6, 52, 13, 5), Rect(20, 0, 9, 22, 3), Rect(36, 0, 10, 18, 3)).Without(Circle(-24, 0, 9)).Turned(-35, 0, 0), Sun, 3,
            4);

    /// <summary>Draws a calendar without marked days, since players might think that the marks are their own.</summary>
    public static void Calendar(this SKCanvas canvas)
    {
        canvas.Toy(Rect(-44, -40, 88, 84, 10), Paper, 3, 4);
        canvas.Toy(Rect(-44, -44, 88, 24, 9), Coral, 3, 3);
        canvas.Toy(PuffyStar(0, 13, 25, 15), Sun, 2.5f, 3);
    }

    public static void Cup(this SKCanvas canvas)
    {
        canvas.Toy(Oval(0, -18, 44, 19).Without(Oval(0, -18, 35, 11)), Sun, 3, 2);
        canvas.Toy(Svg("M-29,-42 L29,-42 C31,-4 18,8 6,12 L6,26 L22,32 L22,42 L-22,42 L-22,32 L-6,26 L-6,12 C-18,8 -31,-4 -29,-42 Z"), Sun, 3, 5);
        canvas.Fill(Star(0, -19, 15, 7, 5), White);
    }

    public static void Boat(this SKCanvas canvas)
    {
        canvas.Stroke(Line(0, -46, 0, 20), Wood.Line, 5);
        canvas.Toy(Svg("M5,-44 C30,-30 38,-8 36,8 L5,8 Z"), Foam, 3, 3);
        canvas.Toy(Svg("M-5,-32 L-5,8 L-32,8 Z"), Coral, 3, 3);
        canvas.Toy(Svg("M-46,16 L46,16 C40,38 30,42 20,42 L-20,42 C-30,42 -40,38 -46,16 Z"), Wood, 3, 4);
    }

    public static void Palm(this SKCanvas canvas)
    {
        canvas.Toy(Tube("M-4,46 C4,20 6,0 2,-20", 11), Wood, 2, 2);
        foreach (var turn in new[] { 160, 20, 205, -25, -90 })
            canvas.Toy(Oval(26, -24, 25, 10).Turned(turn, 2, -24), Leaf, 2, 3);
        canvas.Toy(Circle(3, -19, 6), Wood, 2, 2);
    }

    public static void Flag(this SKCanvas canvas, Tone tone)
    {
        canvas.Toy(Rect(-24, -46, 8, 90, 4), Wood, 2.5f, 2);
        canvas.Toy(Svg("M-17,-44 C0,-54 16,-32 38,-42 L38,-2 C16,8 0,-14 -17,-4 Z"), tone, 3, 4);
        canvas.Fill(Star(10, -23, 12, 6, 5), White);
    }

    public static void BingoCard(this SKCanvas canvas)
    {
        canvas.Toy(Rect(-44, -44, 88, 88, 12), Paper, 3, 4);
        for (var cell = 0; cell < 9; cell++)
            canvas.Toy(cell % 4 == 0 ? PuffyStar(cell % 3 * 26 - 26, cell / 3 * 26 - 27, 13, 8) : Circle(cell % 3 * 26 - 26, cell / 3 * 26 - 27, 9),
                cell % 4 == 0 ? Coral : Blue, 1.5f, 2);
    }

    public static void Medal(this SKCanvas canvas, Tone tone)
    {
        canvas.Toy(Star(0, 0, 47, 40, 14), Sun, 3, 4);
        canvas.Toy(Circle(0, 0, 33), tone, 2.5f, 5);
    }

    public static void Put(this SKCanvas canvas, float x, float y, float scale, float turn, Action<SKCanvas> draw)
    {
        using (canvas.At(x, y, scale, turn))
            draw(canvas);
    }
}
