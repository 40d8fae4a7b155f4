/*
 * Flattens a glyph outline into line segments relative to a given origin. Read clears the caller's
 * list, walks the simplified path verb by verb, copies straight edges and passes curves to Follow,
 * which splits them evenly in t. Move and close verbs add nothing themselves.
 */
using System.Numerics;
using SkiaSharp;

namespace Kiv.Engine.Text;

/// <summary>Converts an outline to straight lines that follow its curves closely.</summary>
internal static class OutlineReader
{
    /// <summary>The largest distance of a line from its curve, in pixels.</summary>
    private const float Tolerance = 0.04f;

    public static void Read(SKPath outline, Vector2 origin, List<(Vector2 From, Vector2 To)> lines)
    {
        lines.Clear();

        // Removes the edges inside a letter where its strokes overlap.
        using var simple = outline.Simplify() ?? new SKPath(outline);
        // Forced closing makes an open contour return to its start with an ordinary line.
        using var iterator = simple.CreateIterator(forceClose: true);
        var points = new SKPoint[4];
        for (var verb = iterator.Next(points); verb != SKPathVerb.Done; verb = iterator.Next(points))
        {
            var a = At(0);
            var b = At(1);
            var c = At(2);
            var d = At(3);
            switch (verb)
            {
                case SKPathVerb.Line:
                    lines.Add((a, b));
                    break;
                case SKPathVerb.Quad or SKPathVerb.Conic:
                    // A parabola is farthest from its chord at t = 0.5, by exactly this length.
                    Follow(a, c, (a - 2 * b + c).Length() / 4, t => Vector2.Lerp(Vector2.Lerp(a, b, t), Vector2.Lerp(b, c, t), t));
                    break;
                case SKPathVerb.Cubic:
                    var bend = MathF.Max((a - 2 * b + c).Length(), (b - 2 * c + d).Length());
                    // Three quarters of the larger second difference is an upper bound for a
                    // cubic's distance from its chord.
                    Follow(a, d, bend * 0.75f, t =>
                    {
                        var ab = Vector2.Lerp(a, b, t);
                        var bc = Vector2.Lerp(b, c, t);
                        var cd = Vector2.Lerp(c, d, t);
                        return Vector2.Lerp(Vector2.Lerp(ab, bc, t), Vector2.Lerp(bc, cd, t), t);
                    });
                    break;
            }
        }

        Vector2 At(int index) => new Vector2(points[index].X, points[index].Y) - origin;

        void Follow(Vector2 from, Vector2 to, float bend, Func<float, Vector2> curve)
        {
            // The distance shrinks with the square of the count: a bend of 0.5 gives √12.5, so 4
            // lines. A bend of 0 still needs one.
            var count = Math.Clamp((int)MathF.Ceiling(MathF.Sqrt(bend / Tolerance)), 1, 32);
            for (var i = 1; i <= count; i++)
            {
                // Ending exactly on the end point keeps rounding from opening a gap.
                var next = i == count ? to : curve(i / (float)count);
                lines.Add((from, next));
                from = next;
            }
        }
    }
}
