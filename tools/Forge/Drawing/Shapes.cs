using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;

namespace Kiv.Forge.Drawing;

/// <summary>Creates shapes for filling, stroking and clipping. Angles are in degrees, clockwise.</summary>
static class Shapes
{
    public static SKPath Build(Action<SKPathBuilder> steps)
    {
        using var builder = new SKPathBuilder();
        steps(builder);
        return builder.Detach();
    }

    /// <summary>Creates a shape from the notation of SVG paths.</summary>
    public static SKPath Svg(string data) =>
        SKPath.ParseSvgPathData(data) ?? throw new FormatException($"Not a path: {data}");

    public static SKPath Circle(float x, float y, float radius) => Build(path => path.AddCircle(x, y, radius));

    public static SKPath Oval(float x, float y, float radiusX, float radiusY, float turn = 0)
    {
        var oval = Build(path => path.AddOval(new SKRect(x - radiusX, y - radiusY, x + radiusX, y + radiusY)));
        return turn == 0 ? oval : oval.Turned(turn, x, y);
    }

    public static SKPath Rect(float x, float y, float width, float height, float corner = 0) =>
        Edges(x, y, x + width, y + height, corner);

    public static SKPath Edges(float left, float top, float right, float bottom, float corner = 0) =>
        Build(path => path.AddRoundRect(new SKRect(left, top, right, bottom), corner, corner));

    public static SKPath Line(float x0, float y0, float x1, float y1) => Build(path =>
    {
        path.MoveTo(x0, y0);
        path.LineTo(x1, y1);
    });

    /// <summary>Creates an open line. The numbers are the start, and then a control point and an end for each bend.</summary>
    public static SKPath Curve(params float[] points) => Build(path =>
    {
        path.MoveTo(points[0], points[1]);
        for (int i = 2; i + 3 < points.Length; i += 4) path.QuadTo(points[i], points[i + 1], points[i + 2], points[i + 3]);
    });

    public static SKPath Polygon(params float[] points) => Build(path =>
    {
        path.MoveTo(points[0], points[1]);
        for (int i = 2; i < points.Length; i += 2) path.LineTo(points[i], points[i + 1]);
        path.Close();
    });

    /// <summary>Creates a closed, smooth shape through all these points.</summary>
    public static SKPath Blob(params float[] points) => Build(path =>
    {
        int count = points.Length / 2;
        SKPoint Point(int i) => new(points[(i + count) % count * 2], points[(i + count) % count * 2 + 1]);
        path.MoveTo(Point(0));
        for (int i = 0; i < count; i++)
        {
            // the tangent in each point is parallel to the line between its neighbours
            var (before, start, end, after) = (Point(i - 1), Point(i), Point(i + 1), Point(i + 2));
            path.CubicTo(
                start.X + (end.X - before.X) / 6, start.Y + (end.Y - before.Y) / 6,
                end.X - (after.X - start.X) / 6, end.Y - (after.Y - start.Y) / 6, end.X, end.Y);
        }
        path.Close();
    });

    /// <summary>Creates water with even waves, which reaches down to this depth.</summary>
    public static SKPath Wave(float x, float y, float width, float height, float length, float depth) => Build(path =>
    {
        float right = x + width + length;
        path.MoveTo(x, y);
        for (float crest = x; crest <= right; crest += length)
        {
            path.CubicTo(crest + length * .18f, y - height * 1.3f, crest + length * .32f, y - height * 1.3f, crest + length * .5f, y);
            path.CubicTo(crest + length * .68f, y + height * 1.3f, crest + length * .82f, y + height * 1.3f, crest + length, y);
        }
        path.LineTo(right, y + depth);
        path.LineTo(x, y + depth);
        path.Close();
    });

    /// <summary>Creates the outline of a thick line. So arms, poles and tubes can be shaded like any other shape.</summary>
    public static SKPath Tube(string line, float width)
    {
        var outline = Thickened(Svg(line), width);
        return outline.Simplify() ?? outline;
    }

    public static SKPath RegularPolygon(float x, float y, float radius, int corners, float turn, float rounding) =>
        Polygon(Spikes(x, y, corners, turn, _ => radius)).Rounded(rounding);

    public static SKPath Star(float x, float y, float outer, float inner, int tips, float turn = -90, float? rounding = null) =>
        Polygon(Spikes(x, y, tips * 2, turn, i => i % 2 == 0 ? outer : inner)).Rounded(rounding ?? outer * .22f);

    /// <summary>Creates a star that looks inflated, for the interface.</summary>
    public static SKPath PuffyStar(float x, float y, float outer, float inner, float turn = 0)
    {
        var star = Polygon(Spikes(x, y, 10, turn - 90, i => i % 2 == 0 ? outer * .86f : inner * .9f));
        return star.Puffed(outer * .28f);
    }

    static float[] Spikes(float x, float y, int count, float turn, Func<int, float> radius) =>
        [.. Enumerable.Range(0, count).SelectMany(i =>
        {
            var (sin, cos) = SinCos(turn + i * 360f / count);
            return new[] { x + radius(i) * cos, y + radius(i) * sin };
        })];

    public static (float Sin, float Cos) SinCos(float degrees)
    {
        float angle = degrees * MathF.PI / 180;
        return (MathF.Sin(angle), MathF.Cos(angle));
    }

    // ---- shapes from shapes

    public static SKPath Moved(this SKPath shape, float x, float y) => shape.Changed(SKMatrix.CreateTranslation(x, y));
    public static SKPath Turned(this SKPath shape, float turn, float x, float y) =>
        shape.Changed(SKMatrix.CreateRotationDegrees(turn, x, y));
    public static SKPath Scaled(this SKPath shape, float scaleX, float scaleY, float x, float y) =>
        shape.Changed(SKMatrix.CreateScale(scaleX, scaleY, x, y));
    public static SKPath Mirrored(this SKPath shape) => shape.Changed(SKMatrix.CreateScale(-1, 1));

    static SKPath Changed(this SKPath shape, SKMatrix matrix)
    {
        var changed = new SKPath(shape);
        changed.Transform(matrix);
        return changed;
    }

    public static SKPath With(this SKPath shape, SKPath other) => shape.Op(other, SKPathOp.Union);
    public static SKPath Without(this SKPath shape, SKPath other) => shape.Op(other, SKPathOp.Difference);
    public static SKPath Within(this SKPath shape, SKPath other) => shape.Op(other, SKPathOp.Intersect);

    public static SKPath Union(params IEnumerable<SKPath> shapes)
    {
        using var builder = new SKPath.OpBuilder();
        foreach (var shape in shapes) builder.Add(shape, SKPathOp.Union);
        var union = new SKPath();
        builder.Resolve(union);
        return union;
    }

    public static SKPath Rounded(this SKPath shape, float radius)
    {
        using var corners = SKPathEffect.CreateCorner(radius);
        using var paint = new SKPaint { PathEffect = corners };
        return paint.GetFillPath(shape);
    }

    /// <summary>Makes a shape a little larger on all sides, with round corners.</summary>
    public static SKPath Puffed(this SKPath shape, float width) => Thickened(shape, width).With(shape);

    static SKPath Thickened(SKPath line, float width)
    {
        using var pen = Pen(SKColors.Black, width);
        return Build(outline => pen.GetFillPath(line, outline));
    }

    /// <summary>The area around a shape. If it is moved a little, it throws a shadow into the shape.</summary>
    public static SKPath Around(SKPath shape)
    {
        var frame = shape.Bounds;
        frame.Inflate(60, 60);
        return Rect(frame.Left, frame.Top, frame.Width, frame.Height).Without(shape);
    }
}
