/*
 * Holds the signs, tones and painting helpers that the other pictures share. Signs are paths
 * around the origin, which callers place with At and then paint with Toy as an object or with
 * Print as a white symbol. Each access to a sign builds a new path.
 */
using Kiv.Forge.Drawing;
using Kiv.Forge.Interface;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Supplies;

/// <summary>Signs that show what a thing is for. They are the same on every powder, ticket and token, and about 28 units wide.</summary>
static class Signs
{
    public const float Edge = 2.3f;

    public static readonly Tone Steel = new(White, Rgb(0xC9D6EA), Rgb(0x7F8FB8));
    public static readonly Tone Night = new(Rgb(0x6C7BC4), Rgb(0x424C94), Rgb(0x272A63));

    public static SKPath Bolt => Svg("M4,-15 L-9,2 L-1,3 L-4,15 L9,-3 L1,-4 Z").Puffed(2);
    public static SKPath Heart => Svg("M0,13 C-22,-2 -11,-19 0,-7 C11,-19 22,-2 0,13 Z");
    public static SKPath Drop => Svg("M0,-15 C4,-8 11,-2 11,4 C11,18 -11,18 -11,4 C-11,-2 -4,-8 0,-15 Z");
    public static SKPath Hexagon => RegularPolygon(0, 0, 14, 6, -90, 2).Without(Circle(0, 0, 5));
    public static SKPath Shield => Svg("M0,-14 L12,-10 C13,3 8,10 0,15 C-8,10 -13,3 -12,-10 Z").Puffed(1);
    public static SKPath Arrow => Svg("M0,-14 L12,0 L5,0 L5,13 L-5,13 L-5,0 L-12,0 Z").Puffed(2);
    public static SKPath Spark => Star(0, 0, 15, 6, 4, -90, 1.5f);
    public static SKPath Paw => Union(Oval(0, 6, 8.5f, 7), Oval(-11, -2, 3.4f, 4.4f, -20), Oval(-4.2f, -8, 3.6f, 4.8f), Oval(4.2f, -8, 3.6f, 4.8f),
        Oval(11, -2, 3.4f, 4.4f, 20));
    /// <summary>
    /// Eyes and mouth are holes, so a printed face shows the ground's colour in them.
    /// </summary>
    public static SKPath Face => Union(Oval(0, 2, 13, 11), Circle(-9, -8, 5), Circle(9, -8, 5)).Without(Oval(-5, 1, 1.9f, 2.8f))
        .Without(Oval(5, 1, 1.9f, 2.8f)).Without(Tube("M-2.5,7 Q0,9.5 2.5,7", 1.6f));

    /// <summary>
    /// Scales around the origin before moving, so x and y are not scaled: the arrow's tip at -14
    /// lands on 3.7 for y 17 and scale .95.
    /// </summary>
    public static SKPath At(this SKPath sign, float x, float y, float scale) => sign.Scaled(scale, scale, 0, 0).Moved(x, y);

    /// <summary>
    /// Passes four arguments on, which this overload can't take, so the call goes to the general
    /// Toy and doesn't recurse.
    /// </summary>
    public static void Toy(this SKCanvas canvas, SKPath shape, Tone tone, float depth = 3) => canvas.Toy(shape, tone, Edge, depth);

    /// <summary>Prints a sign in white on a coloured thing.</summary>
    public static void Print(this SKCanvas canvas, SKPath sign, Tone ground)
    {
        // The darker copy lies slightly lower and to the right, and has to come first to look like
        // a shadow.
        canvas.Fill(sign.Moved(.5f, 1.3f), ground.Dark);
        canvas.Fill(sign, White);
    }

    public static void Twinkle(this SKCanvas canvas, float x, float y, float size = .45f) => canvas.Toy(Spark.At(x, y, size), Sun, 1.3f, .8f);

    public static void Eyes(this SKCanvas canvas, float x, float y, float apart, float size)
    {
        foreach (var side in new[] { -1, 1 })
        {
            canvas.Fill(Oval(x + side * apart, y, size, size * 1.4f), Props.EyeColor);
            // The glint sits at the upper left in both eyes and isn't mirrored, as if light came
            // from one side.
            canvas.Fill(Circle(x + side * apart - size * .3f, y - size * .5f, size * .42f), White);
        }
    }
}
