using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>
/// Things that fly around: the dust and splinters of a breaking box, the ring of a popped bubble, stars, hearts and notes.
/// </summary>
static class Breaking
{
    public static IEnumerable<Sprite> Sprites(string folder)
    {
        yield return new(folder + "/puff", DrawPuff);
        yield return new(folder + "/glow", canvas => canvas.Fill(Circle(0, 0, 44), Rgb(0xFFF3B0, .746f), 8));
        foreach (var (name, light, dark) in new[]
        {
            ("forest", 0xF6B765u, 0xD9934Au), ("beach", 0xF0A452u, 0xE08A3Cu), ("sea", 0xFF9A5Cu, 0xE07D48u),
        })
        {
            yield return new($"{folder}/splinter_{name}", canvas => Splinter(canvas, 22, Rgb(light)));
            yield return new($"{folder}/splinter_{name}_2", canvas => Splinter(canvas, 17, Rgb(dark)));
        }
        yield return new(folder + "/leaf", canvas => canvas.Plump(Oval(0, 0, 7, 4.4f, -35), Leaf, .5f, 2.2f));
        yield return new(folder + "/bubble", canvas => Bubbles.Ball(canvas, 0, 0, 9));
        yield return new(folder + "/ripple", DrawRipple);
        yield return new(folder + "/star", canvas => Toy(canvas, Star(0, 0, 10, 5.4f, 5), Sun));
        yield return new(folder + "/heart", canvas => Toy(canvas, Teams.Heart(0, 0, 9), Coral));
        yield return new(folder + "/sparkle", DrawSparkle);
        yield return new(folder + "/splash", DrawSplash);
        yield return new(folder + "/ring", canvas => canvas.Stroke(Circle(0, 0, 30), White, 5, 1));
        yield return new(folder + "/soft", canvas => canvas.Fill(Circle(0, 0, 18), White, 8));
        yield return new(folder + "/wave_middle", DrawWaveMiddle) { Frame = new(-28, -32, 28, 32) };
        yield return new(folder + "/chain", canvas =>
        {
            canvas.Stroke(Edges(-6, -11, 6, 11, 6), Outline(Foam), 7);
            canvas.Stroke(Edges(-6, -11, 6, 11, 6), Foam.Dark, 3);
            canvas.Plump(Edges(-2.5f, 6, 2.5f, 26, 2.5f), Foam, .3f, 2);
        });
        yield return new(folder + "/swish", DrawSwish);
        yield return new(folder + "/streak", canvas => canvas.Fill(Edges(-2, -18, 2, 18, 2), White, .6f));
    }

    /// <summary>Draws one cell of a wave that is rising. The game stretches it in its direction.</summary>
    static void DrawWaveMiddle(SKCanvas canvas)
    {
        canvas.Fill(Edges(-25, -32, 25, 32), Blue.Dark.Alpha(.7f));
        canvas.Fill(Edges(-23, -32, 23, 32), FoamWhite);
        canvas.Fill(Edges(-15, -32, 15, 32), Blue);
        foreach (var (x, from, to) in new[] { (-8, -26, -4), (1, 2, 27), (8, -20, 6) })
            canvas.Stroke(Line(x, from, x, to), White.Alpha(.8f), 3);
    }

    /// <summary>Draws the trail of a swing.</summary>
    static void DrawSwish(SKCanvas canvas)
    {
        var arc = Circle(0, 0, 30).Without(Circle(0, 9, 31));
        canvas.Stroke(arc, Outline(Sun).Alpha(.6f), 2.4f);
        canvas.Fill(arc, Sun.Light);
    }

    static void Toy(SKCanvas canvas, SKPath shape, SKColor color)
    {
        canvas.Plump(shape, color, .6f, 2.4f);
        canvas.Shine(-3, -3.4f, 2.2f, 1.2f);
    }

    static void DrawPuff(SKCanvas canvas)
    {
        var puff = Union(Circle(-20, 8, 14), Circle(20, 8, 14), Circle(0, 12, 16), Circle(-14, -12, 15), Circle(14, -13, 14), Circle(0, -2, 18));
        canvas.Fill(puff.Moved(4, 8), GroundShade.Alpha(.25f), 3);
        canvas.Plump(puff, Rgb(0xFFF6E0), 1, 2.6f, Outline(Wood));
    }

    static void Splinter(SKCanvas canvas, float length, SKColor color) =>
        canvas.Plump(Rect(-length / 2, -5.5f, length, 11, 4), color, .6f, 2.6f);

    static void DrawRipple(SKCanvas canvas)
    {
        canvas.Stroke(Oval(0, 0, 28, 19), White.Alpha(.9f), 3.4f);
        canvas.Stroke(Oval(0, 0, 24, 15.5f), Blue.Light.Alpha(.8f), 2.4f);
    }

    static void DrawSparkle(SKCanvas canvas)
    {
        canvas.Fill(Circle(0, 0, 9), Rgb(0xFFF3B0, .7f), 4);
        canvas.Fill(Star(0, 0, 11, 2.8f, 4, -90, 1), White);
    }

    /// <summary>Draws a drop of water that bursts, for a popped player.</summary>
    static void DrawSplash(SKCanvas canvas)
    {
        var splash = Star(0, 0, 40, 23, 9, 12, 9);
        canvas.Stroke(splash, Mix(Blue.Dark, Ink, .42f), 5);
        canvas.Fill(splash, Radial(0, 0, 40, White, Rgb(0xD8F7FF), Blue.Light, Blue));
        canvas.Rim(splash, -2, -4, 2.4f, Blue.Dark.Alpha(.4f));
        canvas.Rim(splash, 2, 3, 1.4f, White.Alpha(.9f));
    }
}
