/*
 * Holds one drawing routine for each feature, found by its key in Pictures. An entry draws nothing
 * until it is called with a canvas, and then paints around the origin, which the caller has to
 * place. Shapes cover what was painted before them, so the order of calls within each method
 * matters. The core picture comes from Cores.Draw, and both slots share Socket.
 */
using Kiv.Forge.Drawing;
using Kiv.Forge.Interface;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Supplies.Signs;

namespace Kiv.Forge.Supplies;

/// <summary>The signs of the features that open as players reach new levels.</summary>
static class Features
{
    /// <summary>
    /// The two calls of Socket run when the dictionary is created, so each slot's shape is built
    /// once and used for every drawing.
    /// </summary>
    public static readonly Dictionary<string, Action<SKCanvas>> Pictures = new()
    {
        ["core"] = canvas => Cores.Draw(canvas, 3, Teal, Spark),
        ["core_slot"] = Socket(RegularPolygon(0, 0, 31, 6, -90, 5), Teal),
        ["skill_slot"] = Socket(Circle(0, 0, 29), Blue),
        ["training"] = DrawTarget,
        ["calendar"] = DrawCalendar,
        ["island"] = DrawMap,
        ["monster"] = DrawMonster,
        ["replay"] = DrawClapper,
        ["capsule"] = DrawCapsule,
        ["quest"] = DrawList,
    };

    /// <summary>
    /// Returns a routine that remembers shape and tone. The dark inside is the same shape at 0.72
    /// of its size, so a circle of 29 gets a hole of about 21.
    /// </summary>
    static Action<SKCanvas> Socket(SKPath shape, Tone tone) => canvas =>
    {
        canvas.Toy(shape, tone, 4);
        canvas.Fill(shape.At(0, 0, .72f), tone.Line);
        canvas.Fill(Tube("M-9,0 L9,0 M0,-9 L0,9", 6), White);
    };

    static void DrawTarget(SKCanvas canvas)
    {
        canvas.Toy(Circle(-2, 3, 27), Coral, 4);
        foreach (var (radius, color) in new[] { (20, White), (13, Coral.Base), (6, White) })
            canvas.Fill(Circle(-2, 3, radius), color);
        // The shaft ends at (20, -19) beneath the feathers, which therefore come after it.
        canvas.Toy(Tube("M-1,2 L20,-19", 3.4f), Wood, 1.6f, 1);
        canvas.Toy(Svg("M15,-14 L15,-24 L23,-32 L24,-23 L32,-22 L25,-14 Z"), Sun, 1.6f, 1);
    }

    static void DrawCalendar(SKCanvas canvas)
    {
        var sheet = Rect(-27, -24, 54, 54, 9);
        canvas.Toy(sheet, Paper, 4);
        // The coloured head is cut to the sheet, so it keeps the sheet's round corners and covers
        // the part above y = -9.
        canvas.Fill(sheet.Within(Rect(-30, -30, 60, 21)), Coral);
        canvas.Toy(Rect(-16, -31, 6, 14, 3).With(Rect(10, -31, 6, 14, 3)), Steel, 1.6f, 1);
        canvas.Toy(PuffyStar(0, 11, 14, 8), Sun, 1.6f, 2);
    }

    static void DrawMap(SKCanvas canvas)
    {
        canvas.Toy(Svg("M-30,-21 L-10,-27 L10,-21 L30,-27 L30,21 L10,27 L-10,21 L-30,27 Z").Puffed(1), Sand, 4);
        canvas.Toy(Blob(-22, 8, -17, -12, 2, -13, 20, -16, 23, 6, 6, 16, -10, 13), Leaf, 1.2f, 2);
        canvas.Dashes(Svg("M-15,6 Q-6,-12 -1,2 T10,0"), White, 2.4f, 2, 4.5f, SKStrokeCap.Round);
        // The cross is centred on (14, -6), just beyond the end of the dashed route at (10, 0).
        canvas.Stroke(Svg("M9,-11 L19,-1 M19,-11 L9,-1"), Coral.Dark, 4);
    }

    static void DrawMonster(SKCanvas canvas)
    {
        var horn = Svg("M7,-18 C13,-22 18,-26 20,-32 C27,-25 25,-15 20,-9 Z");
        // Both horns come from the right one. They are painted before the body, which hides their
        // lower ends.
        canvas.Toy(horn.With(horn.Mirrored()), Cream, 2);
        canvas.Toy(Svg("M-28,22 C-32,-34 32,-34 28,22 C24,33 16,30 14,25 C9,33 3,32 0,26 C-3,32 -9,33 -14,25 C-16,30 -24,33 -28,22 Z"), Grape, 5);
        canvas.Toy(Circle(0, -3, 10), Foam, 1.4f, 1);
        // The small circle is a hole that lies fully within the pupil, and the light eyeball shows
        // through it as a glint.
        canvas.Fill(Circle(1, -2, 5).Without(Circle(-1, -4, 1.8f)), Props.EyeColor);
        canvas.Fill(Svg("M-12,12 Q0,26 12,12 Z"), Props.EyeColor);
        // The teeth hang from the mouth's upper edge at y = 12. Their tips at 17 stay just inside
        // the lower edge, which is at about 17.8 there.
        canvas.Fill(Svg("M-8,12 L-2,12 L-5,17 Z M8,12 L2,12 L5,17 Z"), White);
    }

    static void DrawClapper(SKCanvas canvas)
    {
        canvas.Toy(Rect(-27, -8, 54, 37, 6), Night);
        canvas.Print(Svg("M-6,0 L11,10 L-6,20 Z").Puffed(2), Night);
        // The tilt lasts until the method ends, so it turns the bar and its stripes but not the
        // board. It pivots on the bar's lower left corner, like a hinge.
        using var tilt = canvas.Turned(-14, -27, -9);
        canvas.Toy(Rect(-27, -20, 54, 11, 3), Foam, 1.5f);
        canvas.Fill(Svg("M-18,-20 h8 l-5,11 h-8 Z M-1,-20 h8 l-5,11 h-8 Z M16,-20 h8 l-5,11 h-8 Z"), Night);
    }

    static void DrawCapsule(SKCanvas canvas)
    {
        using (canvas.At(0, 1, 1, -20))
        {
            canvas.Toy(Circle(0, 0, 27), Foam, 4);
            canvas.Toy(PuffyStar(0, -6, 15, 9), Sun, 1.4f, 2);
            // The lower half comes after the star and hides the part of it below y = 2, so the
            // star seems to sit inside.
            canvas.Toy(Circle(0, 0, 27).Within(Rect(-30, 2, 60, 30)), Grape, 4);
            canvas.Gloss(-12, -17, 3.6f);
        }
        // This stands outside the block, so the capsule's shift and turn don't affect the twinkle.
        canvas.Twinkle(26, -24);
    }

    static void DrawList(SKCanvas canvas)
    {
        canvas.Toy(Rect(-24, -26, 48, 57, 7), Wood);
        canvas.Fill(Rect(-19, -20, 38, 46, 4), Paper);
        canvas.Toy(Rect(-10, -31, 20, 11, 4), Steel, 1.6f, 1.5f);
        foreach (var y in new[] { -9, 4, 17 })
        {
            // The tick is relative to its row: for y = -9 it runs from (-14, -9) down to (-11, -6)
            // and up to (-5, -13), clear of the line that starts at x = 1.
            canvas.Stroke(Svg($"M-14,{y} l3,3 l6,-7"), Leaf.Dark, 3);
            canvas.Stroke(Line(1, y, 13, y), Materials.NoteInk, 3);
        }
    }
}
