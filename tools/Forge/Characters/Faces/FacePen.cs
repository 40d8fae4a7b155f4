/*
 * Wraps a Skia canvas with short calls for lines, filled shapes and ovals. Outlines become paths,
 * and each call makes its own paint and disposes it after drawing. The canvas belongs to the
 * caller, whose transform and clip apply to everything drawn here.
 */
using System.Globalization;
using SkiaSharp;

namespace Kiv.Forge.Characters.Faces;

/// <summary>Draws outlines given as SVG paths.</summary>
internal sealed class FacePen(SKCanvas canvas)
{
    public const string Ink = "#2B2350";

    public SKCanvas Canvas => canvas;

    /// <summary>Creates a path from a text with numbers in braces, such as <c>$"M{x},{y} h{width}"</c>.</summary>
    public static SKPath Path(FormattableString outline) =>
        SKPath.ParseSvgPathData(outline.ToString(CultureInfo.InvariantCulture)) ?? throw new FormatException($"No path: {outline}");

    /// <summary>
    /// Takes a FormattableString so that Path can format the numbers itself. A plain string would
    /// use the current culture, and where that writes 1.5 as 1,5, SVG would read two numbers.
    /// </summary>
    public void Line(FormattableString outline, float width, string colour = Ink)
    {
        using var path = Path(outline);
        Stroke(path, width, colour);
    }

    public void Shape(FormattableString outline, string fill, string line, float width)
    {
        // The fill comes first, so that the inner half of the line isn't covered.
        using var path = Path(outline);
        Fill(path, fill);
        Stroke(path, width, line);
    }

    public void Stroke(SKPath path, float width, string colour)
    {
        using var paint = StrokePaint(width, colour);
        canvas.DrawPath(path, paint);
    }

    public void Polyline(IEnumerable<SKPoint> points, float width)
    {
        using var paint = StrokePaint(width, Ink);
        // Polygon mode joins each point to the next but doesn't close the line.
        canvas.DrawPoints(SKPointMode.Polygon, [.. points], paint);
    }

    public void Fill(SKPath path, string colour)
    {
        using var paint = Paint(colour);
        canvas.DrawPath(path, paint);
    }

    /// <summary>
    /// Width and height are radii, measured from the centre, so the oval is twice as large as they
    /// say.
    /// </summary>
    public void Oval(float x, float y, float width, float height, string colour, float alpha = 1)
    {
        using var paint = Paint(colour, alpha);
        canvas.DrawOval(x, y, width, height, paint);
    }

    /// <summary>Draws an oval with a line around it.</summary>
    public void RingedOval(float x, float y, float width, float height, string colour, float line = 6)
    {
        Oval(x, y, width, height, colour);
        using var paint = StrokePaint(line, Ink);
        canvas.DrawOval(x, y, width, height, paint);
    }

    /// <summary>Lets the action draw only inside the outline.</summary>
    public void Within(SKPath outline, Action draw)
    {
        // Clips can only shrink, so the saved state is what brings back the full canvas
        // afterwards.
        canvas.Save();
        canvas.ClipPath(outline, antialias: true);
        draw();
        canvas.Restore();
    }

    /// <summary>
    /// The caller must dispose the paint, here and in Paint below.
    /// </summary>
    public static SKPaint StrokePaint(float width, string colour) => new()
    {
        IsAntialias = true, IsStroke = true, StrokeWidth = width, Color = SKColor.Parse(colour),
        StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round,
    };

    /// <summary>
    /// Alpha goes from 0 to 1, and the half rounds it to the nearest byte: 0.5 becomes 128.
    /// </summary>
    public static SKPaint Paint(string colour, float alpha = 1) =>
        new() { IsAntialias = true, Color = SKColor.Parse(colour).WithAlpha((byte)(alpha * 255 + 0.5f)) };
}
