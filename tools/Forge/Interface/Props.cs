using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Interface;

/// <summary>Toys that appear in several places. The width of the outline is measured at the toy's own scale.</summary>
static class Props
{
    public static readonly SKColor EyeColor = Rgb(0x2B2566);

    /// <summary>Draws a shining bubble of water, or of another colour.</summary>
    public static void Bubble(SKCanvas canvas, float x, float y, float radius, Tone tone, float outline)
    {
        var ball = Circle(x, y, radius);
        canvas.Stroke(ball, Mix(tone.Dark, Ink, .35f), outline * 2);
        canvas.Fill(ball, Radial(x - radius * .25f, y - radius * .3f, radius * 1.4f,
            [Mix(tone.Light, White, .45f), tone.Light, tone.Base, tone.Dark], [0, .35f, .72f, 1]));
        canvas.Rim(ball, -radius * .1f, -radius * .14f, radius * .1f, Mix(tone.Light, White, .4f).Alpha(.85f));
        canvas.Rim(ball, -radius * .02f, -radius * .03f, radius * .06f, tone.Dark.Alpha(.8f));
        canvas.Gloss(x - radius * .38f, y - radius * .45f, radius * .26f, .98f);
        canvas.Fill(Circle(x + radius * .42f, y + radius * .3f, radius * .09f), White.Alpha(.75f));
        canvas.Fill(Circle(x + radius * .25f, y + radius * .5f, radius * .05f), White.Alpha(.75f));
    }

    /// <summary>Draws a swimming ring from the side, without its hole. The stripes run towards the middle of the hole.</summary>
    public static void Ring(SKCanvas canvas, float x, float y, float radiusX, float radiusY, Tone tone, float outline, bool striped)
    {
        const float hole = 19; // how far the hole lies above the middle
        var ring = Oval(x, y, radiusX, radiusY);
        canvas.Toy(ring, striped ? new Tone(White, Rgb(0xFDFDFF), Rgb(0xB9C9F2)) : tone, outline, 9, tone.Line);
        if (striped)
        {
            using (canvas.Inside(ring))
                for (int stripe = 0; stripe < 6; stripe++)
                {
                    List<float> wedge = [x, y - hole];
                    for (float turn = stripe * 60 - 18; turn <= stripe * 60 + 12; turn += 5)
                    {
                        var (sin, cos) = SinCos(turn);
                        wedge.AddRange([x + cos * radiusX * 1.5f, y - hole + sin * radiusY * 2.2f]);
                    }
                    canvas.Fill(Polygon([.. wedge]),
                        Down(y - radiusY, y + radiusY, Mix(tone.Base, tone.Light, .35f), tone.Base, tone.Dark));
                }
            canvas.Rim(ring, -7, -13, 7, Mix(tone.Dark, Shade, .4f).Alpha(.5f));
            canvas.Rim(ring, 4, 6, 3, White.Alpha(.55f));
        }
        canvas.Gloss(x - radiusX * .62f, y + radiusY * .22f, radiusX * .105f, .95f, 28);
    }

    /// <summary>Draws a ring that lies on the ground, with its hole seen from above.</summary>
    public static void LyingRing(SKCanvas canvas, float x, float y, float scale, Tone tone, float outline, bool striped)
    {
        outline /= scale;
        using var place = canvas.At(x, y, scale);
        Ring(canvas, 0, 0, 122, 64, tone, outline, striped);
        var hole = Oval(0, -16, 70, 24);
        canvas.Fill(hole, Down(-40, 8, Mix(tone.Dark, Shade, .35f), Mix(tone.Dark, Shade, .05f), tone.Base));
        canvas.Stroke(hole, tone.Line, outline * .8f);
        if (!striped) canvas.Rim(hole, 0, 9, 4, Shade.Alpha(.35f));
    }

    public static void DuckHead(SKCanvas canvas, float x, float y, float scale, float outline)
    {
        using var place = canvas.At(x, y, scale);
        canvas.Toy(Oval(0, -14, 34, 31), Sun, outline, 7);
        canvas.Gloss(-17.68f, -32.6f, 12.4f);
        canvas.Toy(Svg("M-28,-12 C-44,-18 -58,-10 -54,-2 C-50,6 -34,8 -24,2 Z"), Tangerine, outline, 3);
        canvas.Fill(Oval(-10, -18, 5.5f, 7.5f), EyeColor);
        canvas.Fill(Circle(-12, -21, 2.3f), White);
    }
}
