using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>Cells of the floor with an effect: currents, slippery cells, swirls and goals. They are drawn around their middle.</summary>
static class Grounds
{
    static readonly SKRect Frame = new(-32, -32, 32, 32);

    public static IEnumerable<Sprite> Sprites(string folder, SKColor floor, SKColor water, SKColor slick)
    {
        foreach (var way in Enum.GetValues<Way>())
            yield return new($"{folder}/flow_{way.ToString().ToLowerInvariant()}", canvas => DrawFlow(canvas, way, water)) { Frame = Frame };
        yield return new(folder + "/ice", canvas => DrawSlick(canvas, slick)) { Frame = Frame };
        yield return new(folder + "/road", canvas => DrawRoad(canvas, floor)) { Frame = Frame };
        yield return new(folder + "/thorns", canvas => DrawThorns(canvas, floor)) { Frame = Frame };
        yield return new(folder + "/reef", canvas => DrawReef(canvas, floor)) { Frame = Frame };
        yield return new(folder + "/swirl_1", canvas => DrawSwirl(canvas, floor, Blue)) { Frame = Frame };
        yield return new(folder + "/swirl_2", canvas => DrawSwirl(canvas, floor, Pink)) { Frame = Frame };
        yield return new(folder + "/goal_1", canvas => DrawGoal(canvas, floor, Team.Red)) { Frame = Frame };
        yield return new(folder + "/goal_2", canvas => DrawGoal(canvas, floor, Team.Blue)) { Frame = Frame };
    }

    /// <summary>Draws water without banks, so that several cells join into a brook. Its waves repeat after each cell.</summary>
    static void DrawFlow(SKCanvas canvas, Way way, SKColor water)
    {
        canvas.Fill(Frame, water);
        float turn = way switch { Way.Up => 0, Way.Right => 90, Way.Down => 180, _ => 270 };
        using var place = canvas.At(0, 0, 1, turn);
        foreach (var (x, y, alpha) in new[] { (-16, 26, .5f), (16, 10, .5f), (-16, -6, .35f), (16, -22, .35f), (16, 42, .35f), (-16, -38, .5f) })
            canvas.Stroke(Curve(x - 11, y + 5, x - 4, y - 2, x, y - 4, x + 4, y - 2, x + 11, y + 5), White.Alpha(alpha), 3);
        var arrow = Curve(-10, 6, -3, -3, 0, -5, 3, -3, 10, 6);
        foreach (float y in new[] { -7, 7 })
        {
            canvas.Stroke(arrow.Moved(0, y), Shaded(water, .35f).Alpha(.55f), 8.5f);
            canvas.Stroke(arrow.Moved(0, y), White.Alpha(.95f), 4.8f);
        }
    }

    static void DrawSlick(SKCanvas canvas, SKColor slick)
    {
        canvas.Fill(Frame, slick);
        canvas.Fill(Edges(-29.5f, -29.5f, 29.5f, 29.5f, 11), Lit(slick, .45f));
        foreach (var (x, y, length, width) in new[] { (-14, -10, 15, 6), (-2, -12, 5, 6), (8, 14, 13, 5), (19, 11, 4, 5) })
            canvas.Stroke(Line(x - length * .5f, y + length * .5f, x + length * .5f, y - length * .5f), White.Alpha(.85f), width);
    }

    /// <summary>Draws a running track without lanes, so that cells can join in any direction.</summary>
    static void DrawRoad(SKCanvas canvas, SKColor floor)
    {
        var track = Mix(Tangerine.Base, floor, .3f);
        canvas.Fill(Frame, track);
        canvas.Fill(Edges(-30, -30, 30, 30, 9), Lit(track, .22f));
        foreach (int turn in new[] { 0, 90, 180, 270 })
            using (canvas.At(0, 0, 1, turn))
                canvas.Stroke(Polygon(-6, -12, 0, -19, 6, -12).Moved(0, 0), White.Alpha(.95f), 4.4f);
        canvas.Fill(Circle(0, 0, 3.4f), White.Alpha(.95f));
    }

    /// <summary>Draws spikes that stick out of the floor. Players can walk between them, but bubbles burst there.</summary>
    static void DrawThorns(SKCanvas canvas, SKColor floor)
    {
        canvas.Fill(Frame, floor);
        canvas.Fill(Edges(-29, -29, 29, 29, 12), Shaded(floor, .22f));
        foreach (var (x, y) in new[] { (-16, -12), (0, -16), (16, -11), (-9, 3), (9, 2), (-17, 17), (0, 18), (17, 17) })
        {
            canvas.Fill(Oval(x + 2, y + 6, 6.5f, 3), GroundShade.Alpha(.35f), .8f);
            var spike = Polygon(x, y - 12, x + 5.2f, y + 6, x - 5.2f, y + 6).Rounded(1.4f);
            canvas.Plump(spike, Rgb(0xD9CFF2), .5f, 2, Outline(Grape));
            canvas.Fill(Polygon(x, y - 11, x + 2.4f, y - 3, x - 2.4f, y - 3).Rounded(.8f), Coral);
        }
    }

    /// <summary>Draws the line between two sides.</summary>
    static void DrawReef(SKCanvas canvas, SKColor floor)
    {
        canvas.Fill(Frame, Shaded(floor, .12f));
        canvas.Fill(Edges(-32, -32, 32, 32), Mix(floor, Blue.Light, .45f));
        canvas.Dashes(Line(0, -32, 0, 32), White.Alpha(.95f), 7, 20, 12, SKStrokeCap.Butt);
        canvas.Dashes(Line(0, -32, 0, 32), Blue, 3, 20, 12, SKStrokeCap.Butt);
    }

    static void DrawSwirl(SKCanvas canvas, SKColor floor, Tone tone)
    {
        canvas.Fill(Frame, floor);
        canvas.Fill(Circle(0, 1.5f, 29), Shaded(floor, .25f));
        canvas.Fill(Circle(0, 0, 28), White);
        var pool = Circle(0, 0, 25);
        canvas.Fill(pool, Radial(0, 0, 25, tone.Dark, Mix(tone.Dark, tone.Base, .6f), tone.Base, tone.Light));
        canvas.Rim(pool, 2, 4, 2.4f, tone.Dark.Alpha(.6f));
        for (int arm = 0; arm < 3; arm++)
        {
            int start = arm * 120;
            var spiral = Build(path =>
            {
                for (int i = 0; i <= 22; i++)
                {
                    var (sin, cos) = SinCos(start + i * 11);
                    float radius = 22 - i * .86f;
                    if (i == 0)
                        path.MoveTo(radius * cos, radius * sin);
                    else
                        path.LineTo(radius * cos, radius * sin);
                }
            });
            canvas.Stroke(spiral, White.Alpha(.9f), 3.4f);
        }
        canvas.Fill(Circle(0, 0, 3), tone.Dark);
    }

    static void DrawGoal(SKCanvas canvas, SKColor floor, Team team)
    {
        var color = team.Color();
        canvas.Fill(Frame, floor);
        var pad = Edges(-29, -29, 29, 29, 13);
        canvas.Fill(pad.Moved(0, 1.6f), Shaded(floor, .3f));
        canvas.Fill(pad, Mix(color, White, .55f));
        canvas.Stroke(Edges(-25.5f, -25.5f, 25.5f, 25.5f, 10), color, 5);
        canvas.Dashes(Edges(-25.5f, -25.5f, 25.5f, 25.5f, 10), White.Alpha(.9f), 5, 8, 9.4f, SKStrokeCap.Butt);
        var sign = team.Sign(0, 0, 13);
        canvas.Stroke(sign, White, 6);
        canvas.Fill(sign, color);
    }
}
