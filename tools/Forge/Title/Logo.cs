/*
 * Paints the logo from back to front: the splash, a dark and a white border around the whole word,
 * the letters, a bubble above the middle one, and the glosses. The borders come from one union of
 * the shapes, so they run around the word without lines between the letters. DrawIcon uses the
 * same first letter, so a change to LetterK shows in both pictures.
 */
using Kiv.Forge.Drawing;
using Kiv.Forge.Interface;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Title;

/// <summary>The game's name as three swimming toys in a splash of water. It is about 520 by 290 units large, around its middle.</summary>
static class Logo
{
    const float Thickness = 50;

    public static void Draw(SKCanvas canvas)
    {
        (SKPath Shape, Tone Tone)[] letters =
        [
            (LetterK().Turned(-6, 0, 0).Moved(-128, 4), Sun),
            (Tube("M0 2L0 66", Thickness).Turned(3, 0, 0).Moved(18, 12), Coral),
            (Tube("M-42 -8L0 68L42 -8", Thickness).Turned(7, 0, 0).Moved(132, 10), Leaf),
        ];
        // The circle stands for the bubble drawn later at the same place. It is 4 units larger
        // than that bubble's radius of 32, and makes the borders enclose it too.
        var word = Union([.. letters.Select(letter => letter.Shape), Circle(20, -66, 36)]);
        DrawSplash(canvas);
        canvas.Fill(word.Puffed(36).Moved(0, 11), Mix(Blue.Dark, Ink, .5f));
        // The dark shape is puffed by 36 and the white one by 28, which leaves a rim of 8 units.
        // The copy moved down by 11 makes the rim thicker below.
        canvas.Fill(word.Puffed(36), Mix(Blue.Dark, Ink, .5f));
        canvas.Fill(word.Puffed(28), Down(-100, 120, White, Rgb(0xDDF3FF)));
        foreach (var (shape, tone) in letters)
            canvas.Toy(shape, tone, 4.5f, 9);
        Props.Bubble(canvas, 20, -66, 32, Blue, 4.5f);
        canvas.Gloss(-186, -52, 13, turn: -96);
        canvas.Gloss(-92, -58, 10, turn: -48);
        canvas.Gloss(10, 24, 10, turn: -88);
        canvas.Gloss(86, -2, 10, turn: -112);
    }

    /// <summary>Draws the first letter in a bubble, 120 units wide.</summary>
    public static void DrawIcon(SKCanvas canvas)
    {
        Props.Bubble(canvas, 0, 0, 58, Blue, 4);
        using (canvas.At(4, 3, .36f, -6))
        {
            canvas.Fill(LetterK().Puffed(40), White);
            canvas.Toy(LetterK(), Sun, 8, 9);
        }
    }

    static SKPath LetterK() => Union(Tube("M-44 -72L-44 72", Thickness + 4), Tube("M44 -68L-36 10", Thickness), Tube("M-14 -6L50 72", Thickness));

    static void DrawSplash(SKCanvas canvas)
    {
        var splash = Oval(0, 14, 205, 92);
        for (var i = 0; i < 13; i++)
        {
            var (sin, cos) = SinCos(i * 360f / 13 + 8);
            var (x, y, size) = (cos * (206 + 22 * Scatter(i)), 14 + sin * (98 + 14 * Scatter(i + 20)), 21 + 13 * Scatter(i + 40));
            // Each blob gets a neck from 60 per cent of its way out, inside the oval, so it stays
            // joined to the water. The invariant format keeps a decimal comma of the local culture
            // out of the path text.
            splash = splash.With(Circle(x, y, size)).With(Tube(FormattableString.Invariant($"M{x * .6f} {y * .6f}L{x} {y}"), size * 1.5f));
        }
        canvas.Toy(splash.Rounded(14), Blue, 4, 9, Mix(Blue.Dark, Ink, .35f), .3f);
        foreach (var (x, y, radius) in new[] { (-268, -62, 14), (-238, -108, 9), (256, -78, 16), (286, -34, 8), (214, -118, 8), (-280, 84, 9), (272, 98, 11) })
            Props.Bubble(canvas, x, y, radius, Blue, 2.5f);
    }
}
