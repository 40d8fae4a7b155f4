using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>Marks on the floor and over heads. They show danger, which character belongs to whom, steps and shadows.</summary>
static class Marks
{
    public static IEnumerable<Sprite> Sprites(string folder)
    {
        yield return new(folder + "/danger", DrawDanger);
        yield return new(folder + "/danger_arrow", DrawDangerArrow);
        yield return new(folder + "/own_ring", DrawRing);
        yield return new(folder + "/own_arrow", DrawArrow);
        yield return new(folder + "/shadow", canvas => canvas.Fill(Oval(5, 0, 22.5f, 8.6f), GroundShade.Alpha(.32f), 2));
        yield return new(folder + "/return", DrawReturn);
        yield return new(folder + "/cloud", DrawCloud);
        yield return new(folder + "/dust", DrawDust);
        foreach (var team in TeamLook.All)
            yield return new($"{folder}/team_{team.Index}", canvas => DrawSign(canvas, team)) { Scale = 6 };
    }

    /// <summary>
    /// Draws a cell that water will reach next. The mark is red and striped like a warning sign, and the stripes go on in the next cell.
    /// In blue, it would look like a place to walk to.
    /// </summary>
    static void DrawDanger(SKCanvas canvas)
    {
        var mark = Edges(-32, -32, 32, 32, 0);
        canvas.Fill(mark, Rgb(0xFF6B78, .62f));
        using (canvas.Inside(mark))
            for (var x = -64; x <= 64; x += 32)
                canvas.Stroke(Line(x - 40, 40, x + 40, -40), White.Alpha(.42f), 9);
    }

    /// <summary>Draws an arrow that points up. The game turns it in the direction in which a player walks or aims.</summary>
    static void DrawDangerArrow(SKCanvas canvas)
    {
        var arrow = Curve(-11, 6, -3, -3, 0, -5, 3, -3, 11, 6);
        canvas.Stroke(arrow, Blue.Dark.Alpha(.85f), 10);
        canvas.Stroke(arrow, White, 6);
    }

    /// <summary>Draws a ring around the feet of the user's own character.</summary>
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

    /// <summary>Marks the place where a player comes back. The game tints it.</summary>
    static void DrawReturn(SKCanvas canvas)
    {
        canvas.Fill(Circle(0, 0, 27), White.Alpha(.45f));
        canvas.Stroke(Circle(0, 0, 27), Rgb(0x606078), 8.5f);
        canvas.Stroke(Circle(0, 0, 27), White, 5);
        canvas.Dashes(Circle(0, 0, 16), White, 3.5f, 5, 7.5f, SKStrokeCap.Round);
    }

    /// <summary>Draws a rain cloud on which a player sits. Its pivot is at the rider's feet.</summary>
    static void DrawCloud(SKCanvas canvas)
    {
        foreach (var (x, y) in new[] { (-17, 21), (0, 25), (17, 21) })
            canvas.Plump(Teams.Drop(x, y, 4), Blue, .3f, 1.8f);
        var cloud = Union(Circle(-23, 2, 11), Circle(-9, -3, 13), Circle(9, -2, 13), Circle(23, 3, 10), Edges(-26, 0, 26, 14, 7));
        canvas.Plump(cloud, Rgb(0xDDE6FA), 1, 2.8f, Outline(Blue));
        canvas.Shine(-13, -8, 5, 2.2f);
    }

    static void DrawDust(SKCanvas canvas)
    {
        canvas.Fill(Circle(0, 0, 7.8f), Rgb(0xB7CF8F, .667f));
        canvas.Fill(Circle(0, 0, 6.5f), White.Alpha(.95f));
    }

    /// <summary>Draws the team's shape beside a name.</summary>
    static void DrawSign(SKCanvas canvas, TeamLook team)
    {
        var color = team.Color;
        var sign = team.Sign(0, 0, 5.2f);
        canvas.Stroke(sign, Mix(Shaded(color, .55f), Ink, .55f), 4.4f);
        canvas.Fill(sign, Lit(color, .12f));
    }
}
