using System.Numerics;

namespace Kiv.Common;

public static class RectExtension
{
    /// <summary>Where a point lies between the edges, each ratio between 0 and 1.</summary>
    public static Vector2 InverseLerp(this Rect rect, Vector2 position) =>
        new(Ratio(rect.Left, rect.Right, position.X), Ratio(rect.Bottom, rect.Top, position.Y));

    public static Vector2 Lerp(this Rect rect, Vector2 ratio) =>
        rect.Min + rect.Size * Vector2.Clamp(ratio, Vector2.Zero, Vector2.One);

    /// <summary>Where the way from a point inside to one outside crosses the edge, or null.</summary>
    public static Vector2? GetBoundaryIntersectionPoint(this Rect rect, Vector2 inner, Vector2 outer)
    {
        if (!rect.Contains(inner) || rect.Contains(outer))
            return null;
        var (leftTop, rightBottom) = (new Vector2(rect.Left, rect.Top), new Vector2(rect.Right, rect.Bottom));
        return FindCollisionPoint(leftTop, rect.Max, inner, outer)
            ?? FindCollisionPoint(rect.Max, rightBottom, inner, outer)
            ?? FindCollisionPoint(rect.Min, rightBottom, inner, outer)
            ?? FindCollisionPoint(rect.Min, leftTop, inner, outer);
    }

    /// <summary>The point where two segments cross, or null; parallel ones never do.</summary>
    public static Vector2? FindCollisionPoint(Vector2 a1, Vector2 a2, Vector2 b1, Vector2 b2)
    {
        var a = a2 - a1;
        var b = b2 - b1;
        var offset = a1 - b1;
        var determinant = a.X * b.Y - a.Y * b.X;
        var alongB = (a.X * offset.Y - a.Y * offset.X) / determinant;
        var alongA = (offset.Y * b.X - offset.X * b.Y) / determinant;
        return alongB is >= 0 and <= 1 && alongA is >= 0 and <= 1 ? a1 + a * alongA : null;
    }

    private static float Ratio(float min, float max, float value) =>
        min == max ? 0 : Math.Clamp((value - min) / (max - min), 0, 1);
}
