using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>What lies on the floor or floats over heads to tell something: danger, whose character is whose, steps, shadows.</summary>
static class Marks
{
    public static IEnumerable<Sprite> Sprites(string folder)
    {
        yield return new(folder + "/danger", DrawDanger);
        yield return new(folder + "/danger_arrow", DrawDangerArrow);
        yield return new(folder + "/own_ring", DrawRing);
        yield return new(folder + "/own_arrow", DrawArrow);
        yield return new(folder + "/shadow", canvas => canvas.Fill(Oval(5, 0, 22.5f, 8.6f), GroundShade.Alpha(.32f), 2));
        yield return new(folder + "/dust", DrawDust);
        foreach (var team in Enum.GetValues<Team>())
            yield return new($"{folder}/team_{(int)team}", canvas => DrawSign(canvas, team)) { Scale = 6 };
    }

    /// <summary>One cell that water will reach.</summary>
    static void DrawDanger(SKCanvas canvas)
    {
        var mark = Edges(-28, -28, 28, 28, 13);
        canvas.Fill(mark, Rgb(0x8FE0FF, .82f));
        canvas.Fill(Edges(-20, -20, 20, 20, 9), Rgb(0xBDF0FF, .75f));
        canvas.Stroke(mark, White.Alpha(.95f), 3.4f);
        canvas.Stroke(Edges(-29.8f, -29.8f, 29.8f, 29.8f, 14), Blue.Dark.Alpha(.75f), 1.8f);
    }

    /// <summary>Points up; the game turns it to where the water runs.</summary>
    static void DrawDangerArrow(SKCanvas canvas)
    {
        var arrow = Curve(-11, 6, -3, -3, 0, -5, 3, -3, 11, 6);
        canvas.Stroke(arrow, Blue.Dark.Alpha(.85f), 10);
        canvas.Stroke(arrow, White, 6);
    }

    /// <summary>Around the feet of one's own character.</summary>
    static void DrawRing(SKCanvas canvas)
    {
        var ring = Oval(1, -1, 29, 13);
        canvas.Fill(ring, Rgb(0xC9EEFF, .785f));
        canvas.Stroke(ring, Outline(Team.Blue.Color()), 7.5f);
        canvas.Stroke(ring, White, 4.4f);
    }

    static void DrawArrow(SKCanvas canvas)
    {
        var arrow = Polygon(-9, -6, 9, -6, 0, 6).Rounded(3);
        canvas.Stroke(arrow, Ink, 5);
        canvas.Fill(arrow, Sun);
        canvas.Stroke(arrow, Sun, 1.5f);
    }

    static void DrawDust(SKCanvas canvas)
    {
        canvas.Fill(Circle(0, 0, 7.8f), Rgb(0xB7CF8F, .667f));
        canvas.Fill(Circle(0, 0, 6.5f), White.Alpha(.95f));
    }

    /// <summary>The team's shape beside a name.</summary>
    static void DrawSign(SKCanvas canvas, Team team)
    {
        var color = team.Color();
        var sign = team.Sign(0, 0, 5.2f);
        canvas.Stroke(sign, Mix(Shaded(color, .55f), Ink, .55f), 4.4f);
        canvas.Fill(sign, Lit(color, .12f));
    }
}
