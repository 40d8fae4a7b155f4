using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>
/// The interface over a match: panels, scores, the player's own portrait and skill buttons. It
/// is drawn in units of the canvas, without text.
/// </summary>
static class Hud
{
    const string Folder = "ui/ingame";

    public static IEnumerable<Sprite> Sprites()
    {
        yield return Stretching("panel", 44, 42, 20, 12, canvas => DrawPanel(canvas, Edges(0, 0, 44, 42, 18), Paper));
        yield return Stretching("panel_dark", 44, 42, 20, 12, canvas => DrawPanel(canvas, Edges(0, 0, 44, 42, 18), Rgb(0x4A44A8)));
        yield return Stretching("key", 20, 18, 8, 8, canvas => DrawPanel(canvas, Edges(0, 0, 20, 18, 6), Paper, 2.5f));
        yield return Stretching("log", 26, 23, 11.5f, 1, canvas => canvas.Fill(Rect(0, 0, 26, 23, 11.5f), Rgb(0x322F7E, .82f)));
        yield return new(Folder + "/log_splash", canvas =>
        {
            canvas.Fill(Star(0, 0, 8.6f, 4.8f, 8, 10, 2), Blue.Light);
            canvas.Fill(Circle(0, 0, 3.4f), White);
        });
        yield return new(Folder + "/log_caught", canvas =>
        {
            canvas.Stroke(Circle(0, 0, 6), Coral.Light, 3);
            canvas.Fill(Circle(0, 0, 2.4f), White);
        });
        yield return new(Folder + "/crown", canvas =>
        {
            var crown = Polygon(-10, 6, -11, -6, -5, -1, 0, -8, 5, -1, 11, -6, 10, 6);
            canvas.Stroke(crown, Outline(Sun), 5);
            canvas.Fill(crown, Down(-8, 6, Sun.Light, Sun));
        });
        // This is drawn small and shown large, since its edge is soft anyway.
        yield return new(Folder + "/spotlight", canvas => canvas.Fill(Rect(-64, -64, 128, 128, 0),
            Radial(0, 0, 64, [Rgb(0x2C3480, 0), Rgb(0x2C3480, 0), Rgb(0x2C3480, .6f)], [0, .05f, .11f])))
        { Frame = new(-64, -64, 64, 64) };
        yield return new(Folder + "/edge", canvas => canvas.Fill(Rect(-64, -36, 128, 72, 0),
            Radial(0, 0, 74, [White.Alpha(0), White.Alpha(0), White.Alpha(.85f)], [0, .62f, 1])))
        { Frame = new(-64, -36, 64, 36) };
        // The colours nine to sixteen are paler versions of the first eight, with the same shapes.
        foreach (var index in Enumerable.Range(0, 16))
        {
            var team = (Team)(index % 8);
            var color = index < 8 ? team.Color() : Lit(team.Color(), .42f);
            yield return Score($"score_{index}", team, color, 64, 33);
            yield return Score($"score_{index}_own", team, color, 64, 33, own: true);
            yield return new($"{Folder}/portrait_{index}", canvas => DrawPortraitFrame(canvas, color));
            yield return new($"{Folder}/portrait_{index}_sign", canvas => DrawPortraitSign(canvas, team, color));
        }

        foreach (var (name, tone) in new[] { ("tangerine", Tangerine), ("teal", Teal), ("grape", Grape), ("coral", Coral), ("blue", Blue), ("foam", Foam) })
            yield return new($"{Folder}/skill_{name}", canvas => DrawSkill(canvas, tone));
        yield return new(Folder + "/skill_glow", canvas => canvas.Stroke(Circle(0, 0, 40), Rgb(0xFFE98A, .785f), 15, 4));
        yield return new(Folder + "/skill_ready", canvas => canvas.Stroke(Circle(0, 0, 38), Sun, 3.4f));
        yield return new(Folder + "/skill_sweep", canvas => canvas.Fill(Circle(0, 0, 36), Rgb(0x3A2F9E, .55f))) { Frame = new(-40, -40, 40, 40) };
        yield return new(Folder + "/stick_frame", canvas =>
        {
            canvas.Fill(Circle(0, 0, 98), Rgb(0x322F7E, .22f));
            canvas.Stroke(Circle(0, 0, 98), White.Alpha(.75f), 5);
        });
        yield return new(Folder + "/stick_thumb", canvas =>
        {
            canvas.Fill(Circle(0, 6, 40), GroundShade.Alpha(.3f), 4);
            canvas.Fill(Circle(0, 0, 40), White.Alpha(.9f));
            canvas.Stroke(Circle(0, 0, 40), Blue.Light, 5);
        });
        yield return new(Folder + "/skill_lock", canvas =>
        {
            canvas.Stroke(Circle(0, 0, 20), Outline(Coral), 11);
            canvas.Stroke(Line(-14, -14, 14, 14), Outline(Coral), 11);
            canvas.Stroke(Circle(0, 0, 20), Coral, 6);
            canvas.Stroke(Line(-14, -14, 14, 14), Coral, 6);
        });
    }

    static Sprite Stretching(string name, float width, float height, float corner, float below, Action<SKCanvas> draw)
    {
        const float outset = 14;
        return new($"{Folder}/{name}", draw)
        {
            Frame = new(-outset, -outset, width + outset, height + outset),
            Border = new(corner + outset, height / 2 - 1 + outset, corner + outset, Math.Max(below, height / 2 - 1) + outset),
            Outset = outset,
        };
    }

    /// <summary>Draws a raised panel with a darker edge below.</summary>
    static void DrawPanel(SKCanvas canvas, SKPath face, SKColor color, float lip = 4)
    {
        var side = face.Moved(0, lip);
        canvas.Fill(face.Moved(2, lip + 4), GroundShade.Alpha(.3f), 4);
        canvas.Stroke(Union(face, side), Mix(Outline(color), Ink, .5f), 5);
        canvas.Fill(side, Shaded(color, .2f));
        canvas.Fill(face, Down(face.Bounds.Top, face.Bounds.Bottom, Lit(color, .5f), color));
        canvas.Rim(face, 0, 2, .8f, White.Alpha(.9f));
    }

    /// <summary>Draws a team's score. The team's shape is at the left, and the player's own team has a white ring.</summary>
    static Sprite Score(string name, Team team, SKColor color, float width, float height, bool own = false) =>
        Stretching(name, width, height, width * .26f + height * .27f, 1, canvas =>
        {
            DrawPanel(canvas, Rect(0, 0, width, height, height / 2), color, 3);
            canvas.Fill(team.Sign(width * .26f, height / 2, height * .27f), White);
            if (own)
                canvas.Stroke(Rect(-3.6f, -3.6f, width + 7.2f, height + 10.2f, height / 2 + 4), White, 2.6f);
        });

    static void DrawPortraitFrame(SKCanvas canvas, SKColor color)
    {
        var frame = Circle(0, 0, 41);
        canvas.Fill(frame.Moved(2, 7), GroundShade.Alpha(.3f), 4);
        canvas.Fill(frame.Moved(0, 4), Shaded(color, .4f));
        canvas.Stroke(frame.Moved(0, 3), Outline(color), 5);
        canvas.Fill(frame, color);
        canvas.Stroke(frame, Outline(color), 2.5f);
        canvas.Fill(Circle(0, 0, 39.5f), White);
        canvas.Fill(Circle(0, 0, 35), Linear(-21, -32, 29, 38, Rgb(0xBFE6FF), Rgb(0x7DB8FF)));
    }

    static void DrawPortraitSign(SKCanvas canvas, Team team, SKColor color)
    {
        canvas.Fill(Circle(0, 0, 11.5f), White);
        canvas.Fill(Circle(0, 0, 9.5f), color);
        canvas.Fill(team.Sign(0, 0, 5.4f), White);
        canvas.Stroke(Circle(0, 0, 11.5f), Outline(color), 2);
    }

    static void DrawSkill(SKCanvas canvas, SKColor color)
    {
        const float radius = 40;
        var button = Circle(0, 0, radius);
        canvas.Fill(button.Moved(2, 8), GroundShade.Alpha(.32f), 4);
        canvas.Stroke(Union(button, button.Moved(0, 5)), Outline(color), 6);
        canvas.Fill(button.Moved(0, 5), Shaded(color, .4f));
        canvas.Fill(button, White);
        var face = Circle(0, 0, radius - 4);
        canvas.Fill(face, Linear(-radius * .5f, -radius, radius * .4f, radius, Lit(color, .35f), color, Shaded(color, .16f)));
        canvas.Rim(face, -2, -4, 2.4f, Shaded(color, .5f).Alpha(.5f));
        using (canvas.Inside(face))
            canvas.Shine(-radius * .1f, -radius * .62f, radius * .62f, radius * .26f, -8, .32f, 1);
    }
}
