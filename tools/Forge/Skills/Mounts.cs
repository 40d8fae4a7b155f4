/*
 * Draws animal faces from the back to the front, so that heads, muzzles and collars hide the ends
 * of the parts behind them. SkillArt adds the table to its signs and makes icons of them. None of
 * the keys stands in its Sizes table, so these faces get no scaled copy for the match.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Skills;

/// <summary>The faces of the animals that skills call, for the skills' buttons and items.</summary>
static class Mounts
{
    public static readonly Dictionary<string, Action<SKCanvas>> Pictures = new()
    {
        ["toad"] = DrawToad, ["ostrich"] = DrawOstrich, ["octopus"] = DrawOctopus, ["hippo"] = DrawHippo,
    };

    static void DrawToad(SKCanvas canvas)
    {
        canvas.Part(Leaf, Oval(0, 7, 27, 18), Circle(-14, -11, 11), Circle(14, -11, 11));
        canvas.Fill(Union(Circle(-14, -11, 7.5f), Circle(14, -11, 7.5f)), White);
        // The pupils sit 13 units from the middle and the whites 14, so the toad squints slightly
        // inwards.
        canvas.Eyes(0, -11, 13, 3.4f);
        canvas.Stroke(Curve(-15, 7, 0, 19, 15, 7), SignPen.Edge, 2.8f);
        canvas.Fill(Union(Oval(-20, 11, 3.6f, 2.6f), Oval(20, 11, 3.6f, 2.6f)), Pink);
    }

    static void DrawOstrich(SKCanvas canvas)
    {
        canvas.Part(Grape, Oval(-6, -23, 3.4f, 7, -25), Oval(0, -24, 3.4f, 7), Oval(6, -23, 3.4f, 7, 25));
        canvas.Part(Pink.Light, Oval(0, -5, 18, 15), Edges(-6, 0, 6, 24, 3));
        canvas.Part(White, Circle(-10, 24, 5), Circle(0, 25, 5.5f), Circle(10, 24, 5));
        canvas.Eyes(0, -9, 8.5f, 3.4f);
        canvas.Part(Tangerine, Oval(0, 3, 10, 4.4f));
    }

    static void DrawOctopus(SKCanvas canvas)
    {
        // The arms begin inside the head and are united with it, so no edge crosses the joints.
        canvas.Part(Salmon, Oval(0, -7, 21, 20), Tube("M-12,6 Q-16,22 -26,15 M12,6 Q16,22 26,15 M-5,8 Q-5,22 -10,25 M5,8 Q5,22 10,25", 7));
        canvas.Eyes(0, -8, 9, 3.2f);
        canvas.Part(Salmon.Light, Circle(0, 3, 5));
        canvas.Fill(Circle(0, 3, 2.4f), SignPen.Edge);
        canvas.Shine(-10, -19, 5, 2.6f);
    }

    static void DrawHippo(SKCanvas canvas)
    {
        var skin = Rgb(0xB49BFF);
        canvas.Part(skin, Oval(0, -7, 19, 16), Circle(-16, -20, 6), Circle(16, -20, 6));
        // The teeth lie between head and muzzle in the order of drawing. The muzzle covers their
        // roots down to about 21, and the rest, down to 28, sticks out.
        canvas.Part(White, Edges(-11, 18, -4, 28, 2), Edges(4, 18, 11, 28, 2));
        canvas.Part(Rgb(0xE4D6FF), Oval(0, 9, 25, 13));
        canvas.Eyes(0, -11, 8, 2.8f);
        canvas.Fill(Union(Oval(-9, 6, 2.6f, 3.4f), Oval(9, 6, 2.6f, 3.4f)), Grape.Dark);
    }
}
