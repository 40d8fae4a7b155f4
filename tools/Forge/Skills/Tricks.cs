/*
 * Draws each sign in a method of its own, with SignPen's helpers for edges, eyes and balls, and
 * lists the methods by skill. SkillArt merges the table into its signs, makes icons of them, and
 * draws some again at another scale for the match. Shapes are layered from back to front, and
 * turns of the canvas are undone within the method that makes them.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Skills.SignPen;

namespace Kiv.Forge.Skills;

/// <summary>Signs of skills that hinder rivals, or that hide or help the player.</summary>
static class Tricks
{
    /// <summary>
    /// Keys must differ from those of the other sign classes, or SkillArt's merge throws. "devil",
    /// "silence", "overheat", "ginseng", "scuba" and "robe" also stand in its Sizes table and must
    /// be renamed there too.
    /// </summary>
    public static readonly Dictionary<string, Action<SKCanvas>> Pictures = new()
    {
        ["devil"] = DrawImp, ["silence"] = DrawSilence, ["fog"] = DrawFog, ["exhaust"] = DrawWeight, ["overheat"] = DrawFlame, ["dummy"] = DrawDecoy,
        ["ghost"] = DrawGhost, ["ginseng"] = DrawGinseng, ["scuba"] = DrawMask, ["freezer"] = DrawIce, ["camouflage"] = DrawDisguise, ["robe"] = DrawRobe,
        ["clock"] = DrawClock, ["gift"] = DrawGift,
    };

    static void DrawImp(SKCanvas canvas)
    {
        // Only the right horn and wing are described, and mirroring adds the left ones. Both start
        // inside the ball, which is drawn later and hides their roots.
        SKPath horn = Polygon(6, -12, 19, -27, 19, -4).Rounded(2), wing = Svg("M16,0 L30,-6 L29,12 L24,9 L17,15 Z");
        canvas.Part(Grape.Dark, wing, wing.Mirrored());
        canvas.Part(White, horn, horn.Mirrored());
        canvas.Ball(0, 4, 19, Grape.Light);
        canvas.Eyes(0, 2, 7.5f);
        canvas.Fill(Svg("M-9,10 Q0,13 9,10 Q0,24 -9,10 Z"), Edge);
        canvas.Fill(Polygon(2, 11, 7, 10.5f, 4.5f, 15.5f), White);
    }

    static void DrawSilence(SKCanvas canvas)
    {
        canvas.Part(White, Edges(-26, -23, 26, 15, 14), Polygon(-16, 10, -2, 12, -19, 27).Rounded(2));
        canvas.Stroke(Svg("M-9,-13 L9,5 M9,-13 L-9,5"), Coral, 7);
    }

    static void DrawFog(SKCanvas canvas)
    {
        canvas.Part(White, Cloud(-10));
        canvas.Lines(Rgb(0xC9D6F2), 4.6f, Line(-25, 13, 8, 13), Line(19, 13, 25, 13), Line(-12, 24, 20, 24));
    }

    static void DrawWeight(SKCanvas canvas)
    {
        // The ring reaches down to -9 and the body starts at -10, so the body, drawn second,
        // closes over it.
        canvas.Lines(White, 4.4f, Circle(0, -17, 8));
        canvas.Part(White, Polygon(-16, -10, 16, -10, 26, 25, -26, 25).Rounded(5));
        canvas.Fill(Polygon(-4.5f, -3, 4.5f, -3, 4.5f, 7, 12, 7, 0, 20, -12, 7, -4.5f, 7).Rounded(1.5f), Grape);
    }

    static void DrawFlame(SKCanvas canvas)
    {
        canvas.Part(Tangerine, Svg("M2,-29 C6,-14 22,-8 22,8 C22,34 -22,34 -22,8 C-22,0 -18,-6 -14,-12 C-12,-7 -10,-5 -8,-4 C-8,-14 -5,-22 2,-29 Z"));
        canvas.Fill(Teams.Drop(0, 11, 12), Sun.Light);
    }

    static void DrawDecoy(SKCanvas canvas)
    {
        canvas.Ball(0, 0, 26, Blue.Light);
        canvas.Part(White, Circle(0, -5, 10), Svg("M-13,18 C-13,2 13,2 13,18 Q0,23 -13,18 Z"));
        canvas.Fill(Circle(-4, -6, 1.9f), Edge);
        canvas.Stroke(Line(2, -6, 6.5f, -6), Edge, 2);
        canvas.Smile(0, -1, 3.4f);
    }

    static void DrawGhost(SKCanvas canvas)
    {
        canvas.Part(White, Svg("M-21,24 L-21,-4 C-21,-33 21,-33 21,-4 L21,24 Q14,14 7,24 Q0,14 -7,24 Q-14,14 -21,24 Z"));
        canvas.Eyes(0, -6, 8, 3.6f);
        canvas.Fill(Oval(0, 6, 4, 5), Pink);
    }

    static void DrawGinseng(SKCanvas canvas)
    {
        canvas.Part(Leaf, Oval(-10, -21, 10, 5, 30), Oval(10, -21, 10, 5, -30));
        canvas.Part(Cream, Oval(0, -1, 13, 16), Tube("M-5,8 Q-6,20 -14,26 M5,8 Q6,20 14,26", 7), Tube("M-9,2 Q-20,4 -22,-5 M9,2 Q20,4 22,-5", 5));
        canvas.Eyes(0, -4, 5, 2.2f);
        canvas.Smile(0, 3, 3.6f);
    }

    static void DrawMask(SKCanvas canvas)
    {
        foreach (int side in new[] { -1, 1 })
        {
            // Disposing the place at the end of each round puts the canvas back. Without that, the
            // second move of 13 would start from the first at -13 and end near the middle. The
            // turns of -14 and 14 degrees spread the upper ends apart.
            using var place = canvas.At(side * 13, 0, 1, side * 14);
            canvas.Part(Teal.Light, Svg("M-5,24 L-12,-24 Q-6,-18 0,-25 Q6,-18 12,-24 L5,24 Q0,29 -5,24 Z"));
            canvas.Stroke(Svg("M-4,-14 L-2,2 M4,-14 L2,2"), Teal.Dark, 2);
            canvas.Fill(Oval(0, 15, 3.6f, 7), Edge);
        }
    }

    static void DrawIce(SKCanvas canvas)
    {
        canvas.Part(Rgb(0xCFF3FF), Edges(-23, -23, 23, 23, 8));
        // Each line runs through the middle and has barbs at both ends, so turns of 0, 60 and 120
        // degrees give six arms. A fourth turn, by 180, would repeat the first.
        for (int i = 0; i < 3; i++)
        {
            using (canvas.At(0, 0, 1, i * 60))
                canvas.Stroke(Svg("M0,-16 L0,16 M-5,-14 L0,-9 L5,-14 M-5,14 L0,9 L5,14"), Blue.Dark, 2.8f);
        }
    }

    static void DrawDisguise(SKCanvas canvas)
    {
        canvas.Part(White, Oval(-11, 24, 7, 4), Oval(11, 24, 7, 4));
        canvas.Part(Leaf, Circle(-14, 5, 13), Circle(14, 5, 13), Circle(0, -9, 17), Edges(-16, 2, 16, 19, 6));
        canvas.Fill(Edges(-16, -6, 16, 7, 6), Edge);
        // Eyes paints dark ovals, which would vanish on the dark band, so these are white with
        // dark pupils. Both pupils move 1.6 to the right, so the eyes look the same way.
        foreach (int x in new[] { -7, 7 })
        {
            canvas.Fill(Circle(x, .5f, 4.4f), White);
            canvas.Fill(Circle(x + 1.6f, .5f, 2), Edge);
        }
    }

    static void DrawRobe(SKCanvas canvas)
    {
        canvas.Part(Grape.Light, Svg("M0,-29 C14,-22 17,-10 14,-2 C22,6 25,16 25,25 Q0,30 -25,25 C-25,16 -22,6 -14,-2 C-17,-10 -14,-22 0,-29 Z"));
        canvas.Fill(Oval(0, -9, 9.5f, 9), Edge);
        canvas.Fill(Union(Circle(-4, -9, 2), Circle(4, -9, 2)), White);
        canvas.Fill(Union(Star(-11, 16, 6, 2.4f, 4), Star(11, 12, 5, 2, 4)), White);
    }

    static void DrawClock(SKCanvas canvas)
    {
        canvas.Part(Sun, Edges(-7, -29, 7, -18, 3));
        canvas.Part(White, Circle(0, 4, 22));
        // The slice keeps its centre at 0, 4 only while both ends of the arc lie 17 units from it:
        // -13 is 4 - 17, and 15, 12 is 15 across and 8 down, which also gives 17. The hands point
        // along its two sides, so change them together.
        canvas.Fill(Svg("M0,4 L0,-13 A17,17 0 0 1 15,12 Z"), Leaf);
        canvas.Stroke(Svg("M0,-10 L0,4 L11,10"), Edge, 3.2f);
    }

    static void DrawGift(SKCanvas canvas)
    {
        canvas.Part(Sun, PuffyStar(0, 2, 27, 16));
        // The corners run clockwise from the tip at -11, and the shaft is 8 wide and ends at 12,
        // so the arrow points up.
        canvas.Fill(Polygon(0, -11, 10, 1, 4, 1, 4, 12, -4, 12, -4, 1, -10, 1).Rounded(1.5f), Edge);
    }
}
