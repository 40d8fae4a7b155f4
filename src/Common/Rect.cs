using System.Numerics;

namespace Kiv.Common;

/// <summary>A rectangle from its left bottom corner; y grows upwards. The right and top edges count as outside.</summary>
public readonly record struct Rect(float X, float Y, float Width, float Height)
{
    public float XMin => X;
    public float XMax => X + Width;
    public float YMin => Y;
    public float YMax => Y + Height;
    public Vector2 Size => new(Width, Height);
    public Vector2 Center => new(X + Width / 2, Y + Height / 2);
    public Vector2 LeftTop => new(XMin, YMax);
    public Vector2 RightTop => new(XMax, YMax);
    public Vector2 LeftBottom => new(XMin, YMin);
    public Vector2 RightBottom => new(XMax, YMin);

    public bool Contains(Vector2 point) => point.X >= XMin && point.X < XMax && point.Y >= YMin && point.Y < YMax;

    /// <summary>Grown by the padding on each side.</summary>
    public Rect Padding(float padding) => new(X - padding, Y - padding, Width + 2 * padding, Height + 2 * padding);

    /// <summary>Where a point lies between the edges, each ratio between 0 and 1.</summary>
    public Vector2 InverseLerp(Vector2 position) =>
        new(Ratio(XMin, XMax, position.X), Ratio(YMin, YMax, position.Y));

    public Vector2 Lerp(Vector2 ratio) =>
        LeftBottom + Size * Vector2.Clamp(ratio, Vector2.Zero, Vector2.One);

    /// <summary>Where the way from a point inside to one outside crosses the edge, or null.</summary>
    public Vector2? GetBoundaryIntersectionPoint(Vector2 inner, Vector2 outer)
    {
        if (!Contains(inner) || Contains(outer))
            return null;
        return FindCollisionPoint(LeftTop, RightTop, inner, outer)
            ?? FindCollisionPoint(RightTop, RightBottom, inner, outer)
            ?? FindCollisionPoint(LeftBottom, RightBottom, inner, outer)
            ?? FindCollisionPoint(LeftBottom, LeftTop, inner, outer);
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
