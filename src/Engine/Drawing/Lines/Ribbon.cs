using System.Numerics;
using Kiv.Engine.Platform;

namespace Kiv.Engine.Drawing.Lines;

/// <summary>Draws a band along a list of points. The corners are mitred, so that there are no gaps between the segments.</summary>
internal static class Ribbon
{
    public static void Draw(Renderer2D renderer, ReadOnlySpan<Vector2> points, RibbonLook look, in Matrix3x2 world, SortKey sort)
    {
        if (points.Length < 2)
            return;
        var uv = look.Sprite?.Uv ?? new Rect(0, 0, 1, 1);
        var corners = renderer.AddQuads(look.Sprite?.Texture, points.Length - 1, sort, Look.Plain with { Material = look.Material }, out var place);
        var area = place.Map(uv);
        for (var i = 0; i < points.Length; i++)
        {
            var share = i / (points.Length - 1f);
            var side = Side(points, i) * look.Width * (look.Widths?.At(share) ?? 1) / 2;
            var color = (look.Colors == null ? look.Color : look.Color * look.Colors.At(share)).Premultiplied(look.Additive);
            var u = area.X + area.Width * share;
            var left = new Vertex { Position = Vector2.Transform(points[i] + side, world), Uv = new(u, area.Y), Color = color };
            var right = new Vertex { Position = Vector2.Transform(points[i] - side, world), Uv = new(u, area.Y + area.Height), Color = color };
            if (i > 0)
                (corners[i * 4 - 3], corners[i * 4 - 2]) = (right, left);
            if (i < points.Length - 1)
                (corners[i * 4], corners[i * 4 + 3]) = (right, left);
        }
    }

    /// <summary>
    /// Returns the distance from the path to the band's edge at a point. It is longer at corners, so that the edges stay parallel to the
    /// path.
    /// </summary>
    private static Vector2 Side(ReadOnlySpan<Vector2> points, int i)
    {
        var before = Across(points[Math.Max(i - 1, 0)], points[Math.Max(i, 1)]);
        var after = Across(points[Math.Min(i, points.Length - 2)], points[Math.Min(i + 1, points.Length - 1)]);
        var middle = before + after;
        if (middle.LengthSquared() < 0.01f)
            return after;
        middle = Vector2.Normalize(middle);
        return middle / MathF.Max(0.5f, Vector2.Dot(middle, after));
    }

    private static Vector2 Across(Vector2 from, Vector2 to)
    {
        var way = to - from;
        var length = way.Length();
        return length > 0 ? new Vector2(-way.Y, way.X) / length : Vector2.UnitY;
    }
}

/// <summary>The width and colour of a band. The curves contain factors for both, from 0 at the band's start to 1 at its end.</summary>
internal readonly record struct RibbonLook(float Width, Color Color)
{
    public Sprite? Sprite { get; init; }
    public Curve? Widths { get; init; }
    public ColorCurve? Colors { get; init; }
    public bool Additive { get; init; }
    public Material? Material { get; init; }
}
