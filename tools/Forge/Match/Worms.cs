using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>The worms on the board. Each trigger in their table has two pictures, with the pivot on the ground below the worm.</summary>
static class Worms
{
    enum Mood { Glad, Asleep, Frightened, Dizzy, Popped, Cheeky }

    public static IEnumerable<Sprite> Sprites(string folder)
    {
        foreach (var (name, color) in new[] { ("worm", Rgb(0xFF62A8)), ("worm_purple", Rgb(0xA678FF)) })
            foreach (var (trigger, draw) in Triggers(color))
            {
                yield return new($"{folder}/{name}/{trigger}", canvas => draw(canvas, -1));
                yield return new($"{folder}/{name}/{trigger}_2", canvas => draw(canvas, 1));
            }
    }

    /// <summary>Each picture is drawn twice, with a swing of -1 and of 1.</summary>
    static IEnumerable<(string Trigger, Action<SKCanvas, float> Draw)> Triggers(SKColor color)
    {
        foreach (var (ending, pace) in new[] { ("", .3f), ("_walk", 1) })
        {
            yield return ("front" + ending, (canvas, swing) => Front(canvas, color, swing * pace, Mood.Glad));
            yield return ("back" + ending, (canvas, swing) => Back(canvas, color, swing * pace));
            yield return ("left" + ending, (canvas, swing) => Side(canvas, color, swing * pace, -1));
            yield return ("right" + ending, (canvas, swing) => Side(canvas, color, swing * pace, 1));
        }
        foreach (var (trigger, mood) in new[]
        {
            ("stand", Mood.Glad), ("spawn", Mood.Asleep), ("lock", Mood.Frightened), ("stun", Mood.Dizzy), ("death", Mood.Popped), ("escape", Mood.Cheeky),
        })
            yield return (trigger, (canvas, swing) => Front(canvas, color, swing * .6f, mood));
    }

    static void Front(SKCanvas canvas, SKColor color, float swing, Mood mood)
    {
        Ring(canvas, color, 14 + 4 * swing, -17, 9);
        Ring(canvas, color, 7 - 2 * swing, -12, 12);
        Feet(canvas, color, 0, 9, swing);
        Ring(canvas, color, 0, -12, 13);
        Head(canvas, color, swing, -33, swing);
        Face(canvas, color, swing, -32, 8, mood);
    }

    static void Back(SKCanvas canvas, SKColor color, float swing)
    {
        Head(canvas, color, swing, -35, swing);
        Feet(canvas, color, 0, 11, swing);
        Ring(canvas, color, -2 * swing, -19, 14);
        Ring(canvas, color, 2 * swing, -11, 11.5f);
        Ring(canvas, color, 5 * swing, -5, 7.5f);
    }

    /// <param name="way">1 if the worm looks to the right, and -1 for the left.</param>
    static void Side(SKCanvas canvas, SKColor color, float swing, float way)
    {
        Feet(canvas, color, -3 * way, 8, swing);
        Ring(canvas, color, (-24 + 2 * swing) * way, -8, 7.5f);
        Ring(canvas, color, -13 * way, -12 - 3 * swing, 10.5f);
        Ring(canvas, color, 2 * way, -13 + swing, 12.5f);
        Head(canvas, color, 9 * way, -32, swing - 2 * way);
        Face(canvas, color, 15 * way, -31, 6.5f, Mood.Glad);
    }

    static void Feet(SKCanvas canvas, SKColor color, float x, float apart, float swing)
    {
        foreach (var side in new[] { -1, 1 })
            canvas.Plump(Oval(x + side * apart, -1 - side * swing * 1.5f, 5, 3.4f), Shaded(color, .35f), .3f, 2.2f);
    }

    static void Ring(SKCanvas canvas, SKColor color, float x, float y, float radius)
    {
        canvas.Plump(Circle(x, y, radius), color, .8f, 2.8f);
        canvas.Fill(Oval(x, y + radius * .25f, radius * .42f, radius * .3f), Lit(color, .7f));
    }

    static void Head(SKCanvas canvas, SKColor color, float x, float y, float lean)
    {
        foreach (var side in new[] { -1, 1 })
        {
            var (tipX, tipY) = (x + side * 12 + 2 * lean, y - 25);
            canvas.Stroke(Curve(x + side * 6, y - 12, x + side * 6, y - 21, tipX, tipY), Outline(color), 3);
            canvas.Plump(Circle(tipX, tipY, 4), Sun, .3f, 2.2f);
        }
        canvas.Plump(Oval(x, y, 20, 17.5f), color, 1.1f);
        canvas.Shine(x - 10, y - 10, 4.5f, 2.2f);
    }

    static void Face(SKCanvas canvas, SKColor color, float x, float y, float apart, Mood mood)
    {
        foreach (var side in new[] { -1, 1 })
        {
            canvas.Fill(Oval(x + side * (apart + 4), y + 6.5f, 3.4f, 2.2f), Mix(color, Coral.Dark, .55f));
            Eye(canvas, x + side * apart, y, side, mood);
        }
        if (mood is Mood.Frightened or Mood.Popped)
            canvas.Fill(Oval(x, y + 9, 3, 3.6f), Ink);
        else if (mood == Mood.Dizzy)
            canvas.Stroke(Curve(x - 5, y + 9, x - 2.5f, y + 6, x, y + 9, x + 2.5f, y + 12, x + 5, y + 9), Ink, 1.8f);
        else
            canvas.Stroke(Curve(x - 4, y + 7, x, y + 11, x + 4, y + 7), Ink, 2);
        if (mood == Mood.Cheeky)
            canvas.Plump(Edges(x - 1, y + 9, x + 4.5f, y + 15, 2.7f), Pink, .2f, 1.5f);
    }

    static void Eye(SKCanvas canvas, float x, float y, int side, Mood mood)
    {
        switch (mood)
        {
            case Mood.Asleep:
                canvas.Stroke(Curve(x - 4, y, x, y + 4, x + 4, y), Ink, 2.2f);
                break;
            case Mood.Popped or Mood.Cheeky:
                canvas.Stroke(Line(x + side * 3, y - 3, x - side * 3, y), Ink, 2.2f);
                canvas.Stroke(Line(x + side * 3, y + 3, x - side * 3, y), Ink, 2.2f);
                break;
            case Mood.Dizzy or Mood.Frightened:
                canvas.Fill(Circle(x, y, 5.5f), White);
                canvas.Stroke(Circle(x, y, 5.5f), Ink, 1.6f);
                canvas.Stroke(Circle(x, y, mood == Mood.Dizzy ? 2.6f : .8f), Ink, 1.6f);
                break;
            default:
                canvas.Fill(Oval(x, y, 3.6f, 4.8f), Ink);
                canvas.Fill(Circle(x - 1.1f, y - 1.8f, 1.5f), White);
                break;
        }
    }
}
