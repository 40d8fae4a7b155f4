using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>
/// Things that belong to single modes: the aeroplane and the marks where its load lands, the tide that closes in, and the teams' goals.
/// </summary>
static class ModeThings
{
    public static IEnumerable<Sprite> Sprites(string folder)
    {
        yield return new(folder + "/airplane", DrawAirplane);
        yield return new(folder + "/airplane_shadow", canvas => canvas.Fill(Airplane(), GroundShade.Alpha(.3f), 4));
        yield return new(folder + "/airplane_propeller", canvas =>
        {
            canvas.Fill(Oval(0, 0, 4, 23), White.Alpha(.55f));
            canvas.Stroke(Line(0, -20, 0, 20), Outline(Wood), 6);
            canvas.Stroke(Line(0, -20, 0, 20), Sand, 3);
            canvas.Plump(Circle(0, 0, 4.5f), Coral, .5f, 2);
        });
        yield return new(folder + "/parachute", DrawParachute);
        yield return new(folder + "/drop_mark", DrawDropMark);
        yield return new(folder + "/tide", canvas => DrawTide(canvas)) { Frame = new(-32, -32, 32, 32) };
        yield return new(folder + "/tide_line", canvas => DrawTideEdge(canvas, corner: false)) { Frame = new(-32, -22, 32, 22) };
        yield return new(folder + "/tide_corner", canvas => DrawTideEdge(canvas, corner: true)) { Frame = new(-22, -22, 22, 22) };
        yield return new(folder + "/drop_box", DrawDropBox);
        yield return new(folder + "/buoy", canvas => canvas.Plump(Circle(0, 0, 8), White, .6f, 2.6f));
        foreach (var team in TeamLook.All.Append(TeamLook.Any))
        {
            yield return new($"{folder}/base_{team}", canvas => DrawBase(canvas, team));
            yield return new($"{folder}/banner_{team}", canvas => DrawBanner(canvas, team));
        }
    }

    // ---- aeroplane: seen from above, flying to the right

    static SKPath Airplane() => Union(
        Blob(-58, -5, -30, -11, 20, -15, 48, -11, 58, 0, 48, 11, 20, 15, -30, 11, -58, 5),
        Blob(-4, -66, 12, -70, 24, -64, 24, 64, 12, 70, -4, 66, -8, 0),
        Blob(-58, -25, -48, -27, -42, -22, -42, 22, -48, 27, -58, 25, -56, 0));

    static void DrawAirplane(SKCanvas canvas)
    {
        foreach (var wing in new[] { Blob(-58, -25, -48, -27, -42, -22, -42, 22, -48, 27, -58, 25, -56, 0),
            Blob(-4, -66, 12, -70, 24, -64, 24, 64, 12, 70, -4, 66, -8, 0) })
        {
            canvas.Plump(wing, Coral, 1, 3.2f);
            using (canvas.Inside(wing))
                foreach (int side in new[] { -1, 1 })
                    canvas.Fill(Rect(-70, side * 47 - 5, 110, 10), Paper);
            canvas.Stroke(wing, Outline(Coral), 3.2f);
        }
        canvas.Plump(Blob(-58, -5, -30, -11, 20, -15, 48, -11, 58, 0, 48, 11, 20, 15, -30, 11, -58, 5), Sun, 1.3f, 3.2f, Outline(Tangerine));
        canvas.Plump(Edges(38, -11.5f, 51, 11.5f, 6), Coral, .8f, 2.6f);
        canvas.Plump(Oval(14, 0, 13, 8.5f), Rgb(0xA9EBFF), .8f, 2.8f, Outline(Blue));
        canvas.Shine(10, -3, 5, 2, -12);
        canvas.Fill(Teams.Drop(-24, 0, 7).Turned(90, -24, 0), White);
    }

    /// <summary>Draws the parachute over falling things. Its strings end in the pivot.</summary>
    static void DrawParachute(SKCanvas canvas)
    {
        foreach (float x in new[] { -24, -8, 8, 24 })
            canvas.Stroke(Line(0, 0, x, -34), Outline(Coral), 2);
        var cloth = Svg("M-32,-32 C-32,-60 -16,-70 0,-70 C16,-70 32,-60 32,-32 C26,-38 20,-38 16,-33 C11,-38 5,-38 0,-33 C-5,-38 -11,-38 -16,-33 C-20,-38 -26,-38 -32,-32 Z");
        canvas.Plump(cloth, Coral, 1.2f);
        using (canvas.Inside(cloth))
        {
            canvas.Fill(Svg("M0,-74 C-8,-62 -17,-46 -16,-28 L0,-28 C0,-46 0,-60 0,-74 Z"), Paper);
            canvas.Fill(Svg("M0,-74 C18,-66 32,-50 33,-28 L16,-28 C16,-46 10,-62 0,-74 Z"), Paper);
        }
        canvas.Stroke(cloth, Outline(Coral), 3);
        canvas.Shine(-17, -58, 5, 2.4f, -40);
    }

    static void DrawDropBox(SKCanvas canvas)
    {
        var box = Edges(-18, -14, 18, 18, 6);
        canvas.Plump(box, Sun, .9f, 2.8f, Outline(Tangerine));
        using (canvas.Inside(box))
            canvas.Fill(Union(Edges(-4, -20, 4, 20), Edges(-20, -2, 20, 6)), Coral);
        canvas.Stroke(box, Outline(Tangerine), 2.8f);
        canvas.Shine(-10, -8, 4, 2);
    }

    /// <summary>Draws the mark on a cell on which a box from the aeroplane will land.</summary>
    static void DrawDropMark(SKCanvas canvas)
    {
        canvas.Fill(Oval(0, 0, 27, 24), Mix(Sun.Light, White, .35f).Alpha(.6f));
        canvas.Stroke(Oval(0, 0, 26, 23), Outline(Tangerine).Alpha(.7f), 7.5f);
        canvas.Dashes(Oval(0, 0, 26, 23), Sun, 5, 14, 6.3f, SKStrokeCap.Butt);
        foreach (int turn in new[] { 0, 90, 180, 270 })
            using (canvas.At(0, 0, 1, turn))
            {
                var arrow = Polygon(-5, -16, 5, -16, 0, -8).Rounded(1.5f);
                canvas.Stroke(arrow, Outline(Tangerine), 3.6f);
                canvas.Fill(arrow, White);
            }
    }

    // ---- the tide that takes the edges of the board

    static readonly SKColor Deep = Rgb(0x6B4BE0);

    /// <summary>Draws one flooded cell, which joins to its neighbours.</summary>
    static void DrawTide(SKCanvas canvas)
    {
        canvas.Fill(new SKRect(-32, -32, 32, 32), Deep.Alpha(.62f));
        foreach (var (x, y) in new[] { (-14, -12), (14, 12) })
            canvas.Stroke(Curve(x - 11, y, x - 5.5f, y - 5, x, y, x + 5.5f, y + 5, x + 11, y), Rgb(0xD9C9FF, .7f), 3);
    }

    /// <summary>
    /// Draws the foam between dry floor below and the tide above. At a corner, the tide is also at the left. The game turns the picture.
    /// </summary>
    static void DrawTideEdge(SKCanvas canvas, bool corner)
    {
        List<SKPath> parts = [];
        float[] radii = [8.5f, 7, 9.5f, 7.5f];
        for (int i = -4; i < 8; i++)
            parts.Add(Circle((i + .5f) * 16 - 32, -2, radii[(i + 8) % 4]));
        parts.Add(Edges(-90, -12, 90, 0));
        if (corner)
        {
            parts.Clear();
            for (int i = 0; i < 4; i++)
            {
                parts.Add(Circle((i + .5f) * 16 - 2, -2, radii[i]));
                parts.Add(Circle(-2, (i + .5f) * 16 - 2, radii[i]));
            }
            parts.Add(Circle(-2, -2, 10));
            parts.Add(Edges(-12, -12, 90, 0, 6));
            parts.Add(Edges(-12, -12, 0, 90, 6));
        }
        // The foam ends in froth on the side of the tide.
        float[] froth = [5.5f, 4, 6.5f, 4.5f];
        for (int i = corner ? 0 : -4; i < 8; i++)
        {
            parts.Add(Circle(i * 16 + (corner ? 0 : -32), -11, froth[(i + 8) % 4]));
            if (corner)
                parts.Add(Circle(-11, i * 16, froth[i % 4]));
        }
        var foam = Union(parts);
        canvas.Stroke(foam, Rgb(0xF4E9FF, .35f), 6);
        using (canvas.Inside(Edges(corner ? -11 : -99, -11, 99, 99))) // no line towards the tide
        {
            canvas.Stroke(foam, Rgb(0xFF8FE0, .5f), 12, 4);
            canvas.Stroke(foam, Outline(Deep), 4.6f);
        }
        canvas.Fill(foam, Rgb(0xF4E9FF));
        canvas.Rim(foam, -1, -3, 1.8f, Rgb(0xB79CFF, .9f));
    }

    // ---- goals

    /// <summary>Draws a banner for the middle of a zone. Its pivot is at its foot.</summary>
    static void DrawBanner(SKCanvas canvas, TeamLook team)
    {
        canvas.Fill(Oval(2, 1, 15, 6), GroundShade.Alpha(.35f), 2);
        canvas.Stroke(Line(0, 0, 0, -52), Outline(Wood), 8);
        canvas.Stroke(Line(0, 0, 0, -52), Sand, 3.6f);
        canvas.Plump(Svg("M1,-53 C14,-59 26,-46 42,-52 L42,-25 C26,-19 14,-32 1,-26 Z"), team.Color, 1, 3);
        canvas.Fill(team.Sign(21, -39, 8.5f), White);
        canvas.Plump(Circle(0, -56, 4.5f), Sun, .5f, 2.2f);
    }

    /// <summary>Draws a flat basket in which players can stand, with the team's flag behind it.</summary>
    static void DrawBase(SKCanvas canvas, TeamLook team)
    {
        var color = team.Color;
        canvas.Fill(Oval(5, 12, 33, 20), GroundShade.Alpha(.3f), 3);
        canvas.Stroke(Line(-20, 2, -20, -40), Outline(Wood), 7);
        canvas.Stroke(Line(-20, 2, -20, -40), Sand, 3.2f);
        var flag = Svg("M-19,-42 C-8,-47 2,-36 16,-41 L16,-20 C2,-15 -8,-26 -19,-21 Z");
        canvas.Plump(flag, color, 1, 3);
        canvas.Fill(team.Sign(-2, -31, 7), White);
        canvas.Plump(Oval(0, 8, 31, 20), Rgb(0xE9B36B), 1.2f, 3, Outline(Wood));
        canvas.Dashes(Oval(0, 8, 27, 16.5f), Outline(Wood).Alpha(.45f), 4.5f, 3, 6, SKStrokeCap.Butt);
        var inside = Oval(0, 7, 22.5f, 13.5f);
        canvas.Fill(inside, Mix(color, White, .45f));
        canvas.Rim(inside, 2, 5, 2.5f, Shaded(color, .5f).Alpha(.6f));
        canvas.Stroke(inside, Outline(Wood), 2.4f);
        canvas.Fill(team.Sign(0, 8, 7.5f), White.Alpha(.95f));
    }
}
