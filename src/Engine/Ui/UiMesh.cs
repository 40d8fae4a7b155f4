/*
 * Collects textured, coloured triangles in a graphic's own coordinates and hands them to the
 * renderer in runs that share a texture and a material. After Clear, each shape calls Begin, which
 * reserves space and opens or continues a run, and then fills it through Add and AddTriangle. Draw
 * reads the transformed copy that Place makes, so Place has to run after the shapes are added. The
 * untransformed vertices stay, so a graphic that only moves needs just another Place.
 */
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Platform;

namespace Kiv.Engine.Ui;

/// <summary>The triangles of one graphic. They are kept until its look changes.</summary>
public sealed class UiMesh
{
    private readonly List<Part> _parts = [];
    private Vertex[] _vertices = [];
    private Vertex[] _placed = [];
    private int[] _indices = [];
    private int _vertexCount;
    private int _indexCount;
    private float _alpha = 1;

    /// <summary>Fills an area with a part of a texture. The part is given as fractions from 0 to 1, with the y axis upwards.</summary>
    public void AddQuad(Texture? texture, Rect area, Rect uv, Color color, Material? material = null) =>
        AddQuad(texture, area, uv, color, color, material);

    public void AddQuad(Texture? texture, Rect area, Rect uv, Color top, Color bottom, Material? material = null)
    {
        var first = Begin(texture, material, 4, 6);
        Add(area.Min, uv.Min, bottom);
        Add(new Vector2(area.Right, area.Bottom), new Vector2(uv.Right, uv.Bottom), bottom);
        Add(area.Max, uv.Max, top);
        Add(new Vector2(area.Left, area.Top), new Vector2(uv.Left, uv.Top), top);
        AddTriangle(first, first + 1, first + 2);
        AddTriangle(first, first + 2, first + 3);
    }

    /// <summary>Fills the largest ellipse in an area with the same part of a texture.</summary>
    public void AddDisc(Texture? texture, Rect area, Rect uv, Color color, Material? material = null)
    {
        const int Corners = 48;
        // The triangles form a fan around corner 0, so 48 corners need 46 triangles, which is 138
        // indices.
        var first = Begin(texture, material, Corners, (Corners - 2) * 3);
        for (var corner = 0; corner < Corners; corner++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * corner / Corners);
            // Half a unit long, so that multiplying by the full size gives the radius. Corner 0 is
            // (0.5, 0), the middle of the right edge.
            var way = new Vector2(cos, sin) / 2;
            Add(area.Center + way * area.Size, uv.Center + way * uv.Size, color);
            if (corner >= 2)
                AddTriangle(first, first + corner - 1, first + corner);
        }
    }

    /// <summary>Starts a series of triangles. Returns the number of its first vertex, which <see cref="AddTriangle"/> needs.</summary>
    public int Begin(Texture? texture, Material? material, int vertices, int indices)
    {
        // Add and AddTriangle don't grow the arrays, so both counts have to cover everything that
        // is added before the next Begin.
        Grow(ref _vertices, _vertexCount + vertices);
        Grow(ref _indices, _indexCount + indices);
        if (_parts.Count == 0 || _parts[^1] is var last && (last.Texture != texture || last.Material != material))
            _parts.Add(new Part(texture, material, _vertexCount, _indexCount));
        // Indices count from the first vertex of the part, because Draw passes each part as its
        // own span. A second quad with the same texture and material gets 4 here, and its first
        // triangle is 4, 5, 6.
        return _vertexCount - _parts[^1].FirstVertex;
    }

    public void Add(Vector2 position, Vector2 uv, Color color, uint effect = 0) =>
        _vertices[_vertexCount++] = new Vertex { Position = position, Uv = uv, Color = Pack(color), Effect = effect };

    public void AddTriangle(int a, int b, int c)
    {
        _indices[_indexCount++] = a;
        _indices[_indexCount++] = b;
        _indices[_indexCount++] = c;
    }

    internal void Clear(float alpha)
    {
        // The arrays keep their capacity for the next fill. The new alpha only affects vertices
        // that are added from now on, since Pack writes it into their colours.
        _parts.Clear();
        (_vertexCount, _indexCount, _alpha) = (0, 0, alpha);
    }

    internal void Place(in Matrix4x4 world)
    {
        Grow(ref _placed, _vertexCount);
        // Keeps only what the matrix does to x and y; depth is dropped.
        var flat = new Matrix3x2(world.M11, world.M12, world.M21, world.M22, world.M41, world.M42);
        for (var i = 0; i < _vertexCount; i++)
        {
            _placed[i] = _vertices[i];
            _placed[i].Position = Vector2.Transform(_vertices[i].Position, flat);
        }
    }

    internal void Draw(Renderer2D renderer, SortKey sort)
    {
        for (var i = 0; i < _parts.Count; i++)
        {
            var part = _parts[i];
            // A part ends where the next one begins, and the last one ends at the current totals.
            var (vertexEnd, indexEnd) = i + 1 < _parts.Count ? (_parts[i + 1].FirstVertex, _parts[i + 1].FirstIndex) : (_vertexCount, _indexCount);
            renderer.DrawTriangles(part.Texture, _placed.AsSpan(part.FirstVertex, vertexEnd - part.FirstVertex),
                _indices.AsSpan(part.FirstIndex, indexEnd - part.FirstIndex), sort, part.Material);
        }
    }

    /// <summary>
    /// The alpha is scaled before premultiplying, so that the colour channels fade with it.
    /// </summary>
    private uint Pack(Color color) => (color with { A = color.A * _alpha }).Premultiplied();

    private static void Grow<T>(ref T[] array, int needed)
    {
        // Doubling keeps repeated small additions cheap: a length of 4 becomes 8 when 6 are
        // needed, but 20 when 20 are needed.
        if (array.Length < needed)
            Array.Resize(ref array, Math.Max(needed, array.Length * 2));
    }

    private readonly record struct Part(Texture? Texture, Material? Material, int FirstVertex, int FirstIndex);
}
