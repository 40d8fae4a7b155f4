using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Drawing;

/// <summary>Methods for painting, and the materials of which all things are made: plump bodies, wet highlights and soft edges.</summary>
static class Painting
{
    public static void Fill(this SKCanvas canvas, SKPath shape, SKColor color, float blur = 0)
    {
        using var paint = new SKPaint { Color = color, IsAntialias = true, MaskFilter = Blur(blur) };
        canvas.DrawPath(shape, paint);
    }

    /// <summary>Fills a plain area, such as a background.</summary>
    public static void Fill(this SKCanvas canvas, SKRect area, SKColor color)
    {
        using var paint = new SKPaint { Color = color, IsAntialias = true };
        canvas.DrawRect(area, paint);
    }

    /// <summary>Fills the shape with a gradient, and disposes the gradient.</summary>
    public static void Fill(this SKCanvas canvas, SKPath shape, SKShader gradient)
    {
        using (gradient)
        {
            using var paint = new SKPaint { IsAntialias = true, Shader = gradient };
            canvas.DrawPath(shape, paint);
        }
    }

    public static void Stroke(this SKCanvas canvas, SKPath line, SKColor color, float width, float blur = 0)
    {
        using var pen = Pen(color, width);
        pen.MaskFilter = Blur(blur);
        canvas.DrawPath(line, pen);
    }

    public static void Dashes(this SKCanvas canvas, SKPath line, SKColor color, float width, float dash, float gap, SKStrokeCap cap)
    {
        using var pen = Pen(color, width);
        pen.StrokeCap = cap;
        pen.PathEffect = SKPathEffect.CreateDash([dash, gap], 0);
        canvas.DrawPath(line, pen);
    }

    public static SKPaint Pen(SKColor color, float width) => new()
    {
        Color = color, IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = width,
        StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round,
    };

    static SKMaskFilter? Blur(float blur) => blur > 0 ? SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur) : null;

    // ---- gradients

    public static SKShader Down(float top, float bottom, params SKColor[] colors) => Linear(0, top, 0, bottom, colors);

    public static SKShader Linear(float x0, float y0, float x1, float y1, params SKColor[] colors) => Linear(x0, y0, x1, y1, colors, null);

    public static SKShader Linear(float x0, float y0, float x1, float y1, SKColor[] colors, float[]? stops) =>
        SKShader.CreateLinearGradient(new(x0, y0), new(x1, y1), colors, stops, SKShaderTileMode.Clamp);

    public static SKShader Radial(float x, float y, float radius, params SKColor[] colors) => Radial(x, y, radius, colors, null);

    public static SKShader Radial(float x, float y, float radius, SKColor[] colors, float[]? stops) =>
        SKShader.CreateRadialGradient(new(x, y), radius, colors, stops, SKShaderTileMode.Clamp);

    // ---- places to paint in, left at the end of a using block

    public static IDisposable At(this SKCanvas canvas, float x, float y, float scale = 1, float turn = 0)
    {
        var place = new SKAutoCanvasRestore(canvas);
        canvas.Translate(x, y);
        canvas.RotateDegrees(turn);
        canvas.Scale(scale);
        return place;
    }

    public static IDisposable Turned(this SKCanvas canvas, float turn, float x, float y)
    {
        var place = new SKAutoCanvasRestore(canvas);
        canvas.RotateDegrees(turn, x, y);
        return place;
    }

    public static IDisposable Inside(this SKCanvas canvas, SKPath shape)
    {
        var place = new SKAutoCanvasRestore(canvas);
        canvas.ClipPath(shape, SKClipOperation.Intersect, antialias: true);
        return place;
    }

    public static IDisposable Faded(this SKCanvas canvas, float alpha)
    {
        var place = new SKAutoCanvasRestore(canvas, doSave: false);
        using var paint = new SKPaint { Color = White.Alpha(alpha) };
        canvas.SaveLayer(paint);
        return place;
    }

    // ---- materials

    /// <summary>
    /// Draws a small, plump thing for a match. It has strong light and clear rims, so that it is recognisable at 64 pixels.
    /// </summary>
    public static void Plump(this SKCanvas canvas, SKPath shape, SKColor color, float depth = 1, float outline = 3,
        SKColor? outlineColor = null)
    {
        var bounds = shape.Bounds;
        float left = bounds.Left, width = bounds.Width;
        canvas.Fill(shape, Linear(left + width * .2f, bounds.Top, left + width * .6f, bounds.Bottom,
            Lit(color, .32f), color, Shaded(color, .1f)));
        canvas.Rim(shape, -3 * depth, -4.5f * depth, 2.6f * depth, Shaded(color, .42f).Alpha(.55f));
        canvas.Rim(shape, 2 * depth, 3 * depth, 1.4f * depth, Lit(color, .85f).Alpha(.75f));
        canvas.Stroke(shape, outlineColor ?? Outline(color), outline);
    }

    /// <summary>Draws a large toy for the interface, with round light, a violet shadow, and the outline outside the shape.</summary>
    public static void Toy(this SKCanvas canvas, SKPath shape, Tone tone, float outline, float depth,
        SKColor? outlineColor = null, float shade = .55f)
    {
        var bounds = shape.TightBounds;
        canvas.Stroke(shape, outlineColor ?? tone.Line, outline * 2);
        float size = Math.Max(bounds.Width, bounds.Height);
        canvas.Fill(shape, Radial(bounds.Left + bounds.Width * .34f, bounds.Top + bounds.Height * .26f, size * .95f,
            Mix(tone.Base, tone.Light, .75f), tone.Base, Mix(tone.Base, tone.Dark, .55f)));
        canvas.Rim(shape, -depth, -depth * 1.15f, depth * .55f, Mix(tone.Dark, Shade, .18f).Alpha(shade));
        canvas.Rim(shape, depth * .55f, depth * .6f, depth * .35f, tone.Light.Alpha(.75f));
    }

    /// <summary>Draws a soft edge inside a shape. x and y say how far it is pushed in: (-2, -3) gives an edge at the lower right.</summary>
    public static void Rim(this SKCanvas canvas, SKPath shape, float x, float y, float blur, SKColor color)
    {
        var frame = shape.Bounds;
        frame.Inflate(80, 80);
        var around = Build(path =>
        {
            path.AddRect(frame);
            path.AddPath(shape, x, y);
            path.FillType = SKPathFillType.EvenOdd;
        });
        using (canvas.Inside(shape))
            canvas.Fill(around, color, blur);
    }

    /// <summary>Draws a tilted highlight of a pill and a dot, which makes a thing look like wet plastic.</summary>
    public static void Gloss(this SKCanvas canvas, float x, float y, float radius, float alpha = .85f, float turn = -32)
    {
        float blur = Math.Max(.35f, radius * .07f);
        using (canvas.At(x, y, 1, turn))
        {
            canvas.Fill(Rect(-radius, -radius * .45f, radius * 2, radius * .9f, radius * .45f), White.Alpha(alpha), blur);
            canvas.Fill(Circle(-radius * 1.75f, radius * .1f, radius * .34f), White.Alpha(alpha), blur);
        }
    }

    /// <summary>Draws a single highlight, for small things.</summary>
    public static void Shine(this SKCanvas canvas, float x, float y, float radiusX, float radiusY, float turn = -28,
        float alpha = .9f, float blur = .5f) =>
        canvas.Fill(Oval(x, y, radiusX, radiusY, turn), White.Alpha(alpha), blur);

    /// <summary>A pseudo-random number from 0 to 1 that depends only on the seed, so that pictures are the same in every run.</summary>
    public static float Scatter(float seed)
    {
        float value = MathF.Sin(seed * 91.7f + 3.1f) * 4375.5453f;
        return value - MathF.Floor(value);
    }
}
