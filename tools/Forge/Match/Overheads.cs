using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>Things that float over heads and at the edge of the screen: frames, speech balloons and pointers.</summary>
static class Overheads
{
    static readonly SKColor Plate = Rgb(0x5A43A8);

    public static IEnumerable<Sprite> Sprites(string folder)
    {
        yield return new(folder + "/name_plate", canvas => canvas.Fill(Edges(-100, -9.5f, 100, 9.5f, 9), White)) { Reach = 104 };
        yield return new(folder + "/big_arrow", DrawBigArrow);
        yield return new(folder + "/pointer", DrawPointer);
        yield return new(folder + "/balloon", DrawBalloon);
        yield return new(folder + "/map_own", canvas => Disc(canvas, White, Sun));
        yield return new(folder + "/skill_ready", canvas => Disc(canvas, Plate, Sun)) { Scale = 4 };
        yield return new(folder + "/skill_dim", canvas => Disc(canvas, Rgb(0x4A4470), Rgb(0x8D88AE)));
        yield return new(folder + "/ping_medium", canvas => DrawPing(canvas, 2, Sun));
        yield return new(folder + "/ping_bad", canvas => DrawPing(canvas, 1, Coral));
        foreach (var (rank, metal) in new[] { (0, Sun.Base), (1, Rgb(0xD5DEF0)), (2, Rgb(0xE09A5A)) })
            yield return new($"{folder}/rank_{rank}", canvas => DrawRank(canvas, metal, isCrowned: rank == 0));
    }

    static void Disc(SKCanvas canvas, SKColor inside, SKColor ring)
    {
        canvas.Fill(Circle(0, 0, 13), Ink);
        canvas.Fill(Circle(0, 0, 11.8f), ring);
        canvas.Fill(Circle(0, 0, 9.8f), inside);
    }

    static void DrawBigArrow(SKCanvas canvas)
    {
        var arrow = Polygon(-8, -22, 8, -22, 8, -4, 19, -4, 0, 18, -19, -4, -8, -4).Rounded(4);
        canvas.Stroke(arrow, White, 8);
        canvas.Plump(arrow, Sun, .8f, 3, Outline(Tangerine));
    }

    /// <summary>Draws a disc for a sign, with a tip that points up.</summary>
    static void DrawPointer(SKCanvas canvas)
    {
        var shape = Union(Circle(0, 0, 25), Polygon(-15, -18, 0, -43, 15, -18).Rounded(3));
        canvas.Stroke(shape, Ink, 5);
        canvas.Fill(shape, Sun);
        canvas.Fill(Circle(0, 0, 21), Paper);
    }

    /// <summary>Draws a speech balloon. The pivot is the tip of its tail.</summary>
    static void DrawBalloon(SKCanvas canvas)
    {
        var shape = Union(Edges(-5, -71, 59, -9, 24), Polygon(0, 0, 6, -24, 26, -12).Rounded(2));
        canvas.Fill(shape.Moved(2, 3), GroundShade.Alpha(.3f), 2);
        canvas.Fill(shape, White);
        canvas.Stroke(shape, Ink, 2.8f);
    }

    static void DrawPing(SKCanvas canvas, int bars, SKColor color)
    {
        for (var i = 0; i < 3; i++)
        {
            var bar = Edges(-9 + i * 6.5f, 1 - i * 4.5f, -4.5f + i * 6.5f, 7, 1.5f);
            canvas.Stroke(bar, Ink, 3.4f);
            canvas.Fill(bar, i < bars ? color : Rgb(0x8D88AE));
        }
    }

    static void DrawRank(SKCanvas canvas, SKColor metal, bool isCrowned)
    {
        if (isCrowned)
            canvas.Plump(Polygon(-11, -8, -13, -22, -6, -16, 0, -25, 6, -16, 13, -22, 11, -8).Rounded(1.5f), metal, .4f, 2.2f);
        canvas.Plump(Edges(-18, -11, 18, 11, 11), metal, .5f, 2.4f);
        canvas.Fill(Edges(-14.5f, -7.6f, 14.5f, 7.6f, 7.6f), Plate);
    }
}
