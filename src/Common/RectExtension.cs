using System.Numerics;

namespace Kiv.Common;

public static class RectExtension
{
    public static Vector2 LeftTop(this Rect rect) => new(rect.Left, rect.Top);

    public static Vector2 RightTop(this Rect rect) => rect.Max;

    public static Vector2 LeftBottom(this Rect rect) => rect.Min;

    public static Vector2 RightBottom(this Rect rect) => new(rect.Right, rect.Bottom);

    // Moves this edge outwards. The other edges stay where they are.
    public static Rect PaddingLeft(this Rect rect, float by) => rect with { X = rect.X - by, Width = rect.Width + by };

    public static Rect PaddingRight(this Rect rect, float by) => rect with { Width = rect.Width + by };

    public static Rect PaddingTop(this Rect rect, float by) => rect with { Height = rect.Height + by };

    public static Rect PaddingBottom(this Rect rect, float by) => rect with { Y = rect.Y - by, Height = rect.Height + by };

    /// <summary>Returns where a point is between the edges, as two numbers from 0 to 1.</summary>
    public static Vector2 InverseLerp(this Rect rect, Vector2 position) =>
        new(Ratio(rect.Left, rect.Right, position.X), Ratio(rect.Bottom, rect.Top, position.Y));

    public static Vector2 Lerp(this Rect rect, Vector2 ratio) =>
        rect.Min + rect.Size * Vector2.Clamp(ratio, Vector2.Zero, Vector2.One);

    /// <summary>
    /// Returns the point where the line from a point inside to one outside crosses the edge. Returns null if
    /// they aren't on different sides.
    /// </summary>
    public static Vector2? GetBoundaryIntersectionPoint(this Rect rect, Vector2 inner, Vector2 outer)
    {
        if (!rect.Contains(inner) || rect.Contains(outer))
            return null;
        return FindCollisionPoint(rect.LeftTop(), rect.RightTop(), inner, outer)
            ?? FindCollisionPoint(rect.RightTop(), rect.RightBottom(), inner, outer)
            ?? FindCollisionPoint(rect.LeftBottom(), rect.RightBottom(), inner, outer)
            ?? FindCollisionPoint(rect.LeftBottom(), rect.LeftTop(), inner, outer);
    }

    /// <summary>Returns the point where two lines cross, or null. Parallel lines never cross.</summary>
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
