using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>
/// Water bubbles, either at rest with a burning fuse or floating with a player inside. Their pivots are in the middle of the cell.
/// </summary>
static class Bubbles
{
    /// <summary>
    /// The number of pictures of the cord, from a whole cord to a burnt one. The game moves the sparks, which hide the cord's ends.
    /// </summary>
    const int CordSteps = 32;

    /// <summary>The oval on which the cord lies and the sparks move.</summary>
    const float CordY = -1, CordWidth = 29, CordHeight = 22.5f;

    public const float BallY = -8, BallRadius = 23.5f;

    public static IEnumerable<Sprite> Sprites(string folder)
    {
        yield return new(folder + "/shadow", canvas => canvas.Fill(Oval(7, 11, 30, 19), GroundShade.Alpha(.34f), 3));
        foreach (var team in TeamLook.All)
        {
            yield return new($"{folder}/ball_{team.Index}", canvas => Ball(canvas, 0, BallY, BallRadius, team));
            yield return new($"{folder}/ball_{team.Index}_hot", canvas => Ball(canvas, 0, BallY, BallRadius, team, heat: 1));
        }
        yield return new(folder + "/ball", canvas => Ball(canvas, 0, BallY, BallRadius));
        yield return new(folder + "/ball_hot", canvas => Ball(canvas, 0, BallY, BallRadius, heat: 1));
        // Round, wavy and spiky, so that nobody has to distinguish colours.
        yield return new(folder + "/ring_own", canvas => Ring(canvas, Circle(0, BallY - 1, BallRadius + 7)));
        yield return new(folder + "/ring_friend", canvas => Ring(canvas, Star(0, BallY, BallRadius + 8.5f, BallRadius + 3.5f, 12, -90, 6)));
        yield return new(folder + "/ring_rival", canvas => Ring(canvas, Star(0, BallY, BallRadius + 11, BallRadius + 3, 12, -90, 1)));
        for (int step = 0; step < CordSteps; step++)
        {
            float left = 1 - (float)step / CordSteps;
            yield return new($"{folder}/fuse_{step:00}", canvas => DrawCord(canvas, left)) { Frame = new(-36, -30, 36, 28) };
        }
        yield return new(folder + "/spark", DrawSpark);
        yield return new(folder + "/trap_shadow", canvas => canvas.Fill(Oval(5, 28, 26, 9), GroundShade.Alpha(.32f), 3));
        yield return new(folder + "/trap_back", DrawTrapBack);
        yield return new(folder + "/trap_water", canvas => canvas.Fill(TrapShape(), White));
        yield return new(folder + "/trap_front", DrawTrapFront);
    }

    /// <summary>Draws the plain ball. With a heat from 0 to 1 it becomes white before it bursts.</summary>
    public static void Ball(SKCanvas canvas, float x, float y, float radius, TeamLook? owner = null, float heat = 0)
    {
        if (heat > 0)
        {
            canvas.Fill(Circle(x, y, radius + 9), White.Alpha(.95f * heat), 5);
            canvas.Fill(Circle(x, y, radius + 5), Rgb(0xFFF3B0).Alpha(.8f * heat), 3);
        }
        var ball = Circle(x, y, radius);
        var water = owner is { } side ? side.Water : Blue;
        SKColor[] colors =
        [
            Mix(water.Light, White, .45f + heat * .4f), Mix(water, White, heat * .6f),
            Mix(water.Dark, water, .1f + heat * .9f), Mix(water.Dark, water, heat * .6f),
        ];
        canvas.Fill(ball, Radial(x - radius * .3f, y - radius * .42f, radius * 1.6f, colors, [0, .42f, .86f, 1]));

        // light that falls through the ball gathers at the far side
        var dark = Oval(x - radius * .1f, y - radius * .24f, radius * 1.02f, radius * .98f);
        using (canvas.Inside(ball))
            canvas.Fill(Circle(x, y, radius * 1.02f).Without(dark), water.Light.Alpha(.95f), 1.1f);
        if (owner is { } team)
        {
            var sign = team.Sign(x + radius * .04f, y + radius * .1f, radius * .4f);
            canvas.Fill(sign.Moved(1, 2), water.Dark.Alpha(.55f), 1);
            canvas.Stroke(sign, Mix(water.Dark, Ink, .4f), 3.6f);
            canvas.Fill(sign, White);
        }
        canvas.Shine(x - radius * .4f, y - radius * .5f, radius * .34f, radius * .2f, -38, .97f, .3f);
        canvas.Fill(Circle(x - radius * .68f, y - radius * .1f, radius * .085f), White.Alpha(.95f));
        canvas.Stroke(ball, Mix(water.Dark, Ink, .55f), 3);
    }

    /// <summary>Draws what stands out around a ball and shows whose it is, whatever the ball looks like. The game gives it its colour.</summary>
    static void Ring(SKCanvas canvas, SKPath shape)
    {
        canvas.Stroke(shape, Ink, 3);
        canvas.Fill(shape, White);
    }

    // ---- fuse

    /// <summary>
    /// Draws the fuse, which lies on the floor around the ball. Two sparks run from the back to
    /// the front, and the ball bursts when they meet.
    /// </summary>
    static void DrawCord(SKCanvas canvas, float fuse)
    {
        var track = Oval(0, CordY, CordWidth, CordHeight);
        canvas.Stroke(track, Mix(Blue.Dark, Ink, .4f).Alpha(.5f), 8.4f);
        canvas.Stroke(track, Rgb(0xBDEBFF, .746f), 4.6f);

        float reach = Math.Min(179.9f, 180 * fuse);
        SKColor color = fuse > .5f ? Rgb(0xF6E7D0) : fuse > .25f ? Tangerine : Coral;
        var cord = Build(path => path.AddArc(track.Bounds, 90 - reach, 2 * reach));
        canvas.Stroke(cord, Mix(Shaded(color, .4f), Ink, .5f), 9.6f);
        canvas.Stroke(cord, color, 5.6f);
        canvas.Dashes(cord, Shaded(color, .3f), 5.2f, 2.4f, 6.4f, SKStrokeCap.Butt);
        canvas.Stroke(cord.Moved(-.3f, -1.3f), White.Alpha(.5f), 1.5f);
    }

    static void DrawSpark(SKCanvas canvas)
    {
        canvas.Fill(Circle(0, 0, 10), Rgb(0xFFE680, .824f), 3);
        var spark = Star(0, 0, 8.4f, 4.2f, 4, 20, 2);
        canvas.Stroke(spark, Mix(Tangerine, Coral, .5f), 2.6f);
        canvas.Fill(spark, White);
        canvas.Fill(Circle(0, 0, 2.4f), Rgb(0xFFE27A));
    }

    // ---- a trap: half of it behind the player inside, half in front; its middle stays clear, so that the face can be read

    const float TrapY = -15, TrapRadius = 41;

    static SKPath TrapShape()
    {
        const float y = TrapY, radius = TrapRadius;
        return Blob(0, y - radius * .98f, radius * .7f, y - radius * .72f, radius * 1.02f, y, radius * .72f, y + radius * .7f,
            0, y + radius * .97f, -radius * .72f, y + radius * .7f, -radius * 1.02f, y, -radius * .7f, y - radius * .72f);
    }

    static void DrawTrapBack(SKCanvas canvas) =>
        canvas.Fill(TrapShape(), Radial(-8, TrapY - 10, TrapRadius * 1.25f,
            [Rgb(0xF0FCFF, .8f), Rgb(0xCDF1FF, .8f), Blue.Light.Alpha(.9f)], [0, .55f, 1]));

    static void DrawTrapFront(SKCanvas canvas)
    {
        const float y = TrapY, radius = TrapRadius;
        var bubble = TrapShape();
        canvas.Fill(bubble, Radial(-4, y - 6, radius * 1.12f,
            [Blue.Light.Alpha(0), Blue.Light.Alpha(0), Blue.Base.Alpha(.3f), Blue.Dark.Alpha(.7f)], [0, .66f, .87f, 1]));
        using (canvas.Inside(bubble))
            canvas.Fill(Circle(0, y, radius * 1.04f).Without(Oval(-3, y - 6, radius, radius * .97f)), FoamWhite.Alpha(.85f), 1.4f);
        canvas.Shine(-23, y - 21, 10, 5, -45, .95f, .4f);
        canvas.Fill(Circle(-33, y - 6, 2.6f), White.Alpha(.95f));
        canvas.Shine(20, y + 23, 7, 3, -42, .55f, .6f);
        canvas.Stroke(bubble, Mix(Blue.Dark, Ink, .4f), 3);
    }
}
