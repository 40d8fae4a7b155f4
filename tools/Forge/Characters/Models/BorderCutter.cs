using System.Numerics;
using Kiv.Forge.Characters.Surfaces;

namespace Kiv.Forge.Characters.Models;

/// <summary>
/// Splits triangles at borders between colours and at the edges of pictures. Colours belong to vertices,
/// so the borders would be blurred without this.
/// </summary>
public sealed class BorderCutter
{
    /// <summary>The distance that is left between two colours.</summary>
    private const float Gap = 0.002f;

    private const float LeastChange = 0.06f;

    private readonly Func<Vector3, Vector4> _paint;
    private readonly Func<Vector3, Vector2?> _picture;
    private readonly List<Corner> _corners;
    private readonly List<int> _triangles = [];
    private readonly Dictionary<(int, int), (int, int)?> _cuts = [];

    private BorderCutter(Surface surface, Func<Vector3, Vector4> paint, Func<Vector3, Vector2?> picture)
    {
        (_paint, _picture) = (paint, picture);
        _corners = surface.Points.ConvertAll(point => Describe(point));
        for (var i = 0; i < surface.Triangles.Count; i += 3)
            Cut(surface.Triangles[i], surface.Triangles[i + 1], surface.Triangles[i + 2]);
    }

    public static ColouredSurface Cut(Surface surface, Func<Vector3, Vector4> paint, Func<Vector3, Vector2?> picture)
    {
        var cutter = new BorderCutter(surface, paint, picture);
        return new(surface.Solid, cutter._corners, cutter._triangles);
    }

    private Corner Describe(in SurfacePoint point) => new(point, _paint(point.Position), _picture(point.Position));

    private void Cut(int a, int b, int c)
    {
        var (ab, bc, ca) = (CutEdge(a, b), CutEdge(b, c), CutEdge(c, a));
        switch (ab != null, bc != null, ca != null)
        {
            case (false, false, false):
                Add(a, b, c);
                break;
            case (true, false, true):
                CutOff(a, b, c, ab!.Value, ca!.Value);
                break;
            case (true, true, false):
                CutOff(b, c, a, bc!.Value, ab!.Value);
                break;
            case (false, true, true):
                CutOff(c, a, b, ca!.Value, bc!.Value);
                break;
            default:
                Fan(a, b, c, ab, bc, ca);
                break;
        }
    }

    /// <summary>Splits a triangle whose border separates one vertex from the other two.</summary>
    private void CutOff(int tip, int next, int last, (int Near, int Far) toNext, (int Far, int Near) fromLast)
    {
        Add(tip, toNext.Near, fromLast.Near);
        AddQuad(toNext.Near, toNext.Far, fromLast.Far, fromLast.Near);
        AddQuad(toNext.Far, next, last, fromLast.Far);
    }

    private void AddQuad(int a, int b, int c, int d)
    {
        Add(a, b, c);
        Add(a, c, d);
    }

    /// <summary>Skips triangles without area, which appear if a border ends at a corner.</summary>
    private void Add(int a, int b, int c)
    {
        if (a != b && b != c && c != a)
            _triangles.AddRange([a, b, c]);
    }

    /// <summary>Splits a triangle in which three colours meet or a border ends. All parts meet in its middle.</summary>
    private void Fan(int a, int b, int c, (int, int)? ab, (int, int)? bc, (int, int)? ca)
    {
        var ring = new List<int>();
        foreach (var (corner, cut) in new[] { (a, ab), (b, bc), (c, ca) })
        {
            ring.Add(corner);
            if (cut is var (first, second))
                ring.AddRange([first, second]);
        }
        var middle = Corner.Lerp(Corner.Lerp(_corners[a], _corners[b], 0.5f), _corners[c], 1 / 3f);
        _corners.Add(Describe(middle.Point));
        for (var i = 0; i < ring.Count; i++)
            Add(ring[i], ring[(i + 1) % ring.Count], _corners.Count - 1);
    }

    /// <summary>
    /// Cuts the edge from a to b at a border between colours. Returns the two new vertices beside the border
    /// in this order, or null if there is no border.
    /// </summary>
    private (int, int)? CutEdge(int a, int b)
    {
        if (a > b)
            return CutEdge(b, a) is var (far, near) ? (near, far) : null;
        if (!_cuts.TryGetValue((a, b), out var cut))
            _cuts[(a, b)] = cut = FindBorder(a, b);
        return cut;
    }

    private (int, int)? FindBorder(int first, int last)
    {
        var (a, b) = (_corners[first], _corners[last]);
        var change = Change(a, b);
        if (change < LeastChange)
            return null;
        var length = Vector3.Distance(a.Point.Position, b.Point.Position);
        var ((from, near), (to, far)) = ((0f, a), (1f, b));
        while ((to - from) * length > Gap)
        {
            var share = (from + to) / 2;
            var middle = Describe(SurfacePoint.Lerp(a.Point, b.Point, share));
            if (Change(near, middle) > Change(middle, far))
                (to, far) = (share, middle);
            else
                (from, near) = (share, middle);
        }
        // A smooth gradient is not a border.
        if (Change(near, far) < change / 2)
            return null;
        // If the border is at an end of the edge, the existing vertex is used. The simplifier would move a copy away and tear the surface.
        return (from == 0 ? first : Add(near), to == 1 ? last : Add(far));
    }

    private int Add(in Corner corner)
    {
        _corners.Add(corner);
        return _corners.Count - 1;
    }

    private static float Change(in Corner a, in Corner b) => Vector4.Distance(a.Colour, b.Colour) + (a.Picture == null == (b.Picture == null) ? 0 : 1);
}
