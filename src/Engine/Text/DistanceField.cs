using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Kiv.Engine.Text;

/// <summary>
/// Converts the outline of a glyph to a small picture that contains the distance of each point from the edge. This gives sharp edges at any
/// size, and can also draw wider outlines and shadows.
/// </summary>
internal sealed class DistanceField
{
    /// <summary>The number of pixels per em.</summary>
    public const int Em = 64;

    /// <summary>The largest distance from the edge that is stored, in pixels. It is the same inside and outside.</summary>
    public const int Reach = 14;

    private readonly List<(Vector2 From, Vector2 To)> _lines = [];
    private float[] _squares = [];
    private bool[] _crossings = [];
    private int _stride;

    /// <summary>Returns the rectangle of the picture around the glyph's origin, in pixels. The y axis points downwards.</summary>
    public static SKRectI Measure(SKPath outline)
    {
        var bounds = outline.TightBounds;
        return bounds.IsEmpty
            ? SKRectI.Empty
            : new SKRectI((int)MathF.Floor(bounds.Left) - Reach, (int)MathF.Floor(bounds.Top) - Reach, (int)MathF.Ceiling(bounds.Right) + Reach,
                (int)MathF.Ceiling(bounds.Bottom) + Reach);
    }

    /// <returns>One byte per pixel. It is 128 at the edge, and larger inside.</returns>
    public byte[] Draw(SKPath outline, SKRectI bounds)
    {
        var (width, height) = (bounds.Width, bounds.Height);
        _stride = (width / Vector<float>.Count + 1) * Vector<float>.Count;
        if (_squares.Length < _stride * height)
            (_squares, _crossings) = (new float[_stride * height], new bool[_stride * height]);
        Array.Fill(_squares, Reach * Reach);
        Array.Clear(_crossings);
        OutlineReader.Read(outline, new Vector2(bounds.Left, bounds.Top), _lines);
        foreach (var (from, to) in _lines)
        {
            Measure(from, to, width, height);
            Cross(from, to, width, height);
        }

        var pixels = new byte[width * height];
        for (var y = 0; y < height; y++)
        {
            var isInside = false;
            for (var x = 0; x < width; x++)
            {
                isInside ^= _crossings[y * _stride + x];
                var distance = MathF.Sqrt(_squares[y * _stride + x]) * (isInside ? 1 : -1);
                pixels[y * width + x] = (byte)Math.Clamp(127.5f + distance * 127.5f / Reach + 0.5f, 0, 255);
            }
        }
        return pixels;
    }

    /// <summary>
    /// Updates the distances of all pixels near a line of the outline. PERF: processes several pixels at once, and is fully optimised from
    /// its first call. Most of the time for a new text is spent here.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void Measure(Vector2 from, Vector2 to, int width, int height)
    {
        var way = to - from;
        var scale = 1 / MathF.Max(way.LengthSquared(), 1e-9f);
        var left = Math.Max(0, (int)(MathF.Min(from.X, to.X) - Reach)) / Vector<float>.Count * Vector<float>.Count;
        var right = Math.Min(width, (int)(MathF.Max(from.X, to.X) + Reach) + 1);
        var bottom = Math.Min(height, (int)(MathF.Max(from.Y, to.Y) + Reach) + 1);
        for (var y = Math.Max(0, (int)(MathF.Min(from.Y, to.Y) - Reach)); y < bottom; y++)
        {
            var awayY = new Vector<float>(y + 0.5f - from.Y);
            var row = MemoryMarshal.Cast<float, Vector<float>>(_squares.AsSpan(y * _stride, _stride));
            for (var x = left; x < right; x += Vector<float>.Count)
            {
                var awayX = Vector<float>.Indices + new Vector<float>(x + 0.5f - from.X);
                var share = Vector.Min(Vector<float>.One, Vector.Max(Vector<float>.Zero, (awayX * way.X + awayY * way.Y) * scale));
                var (restX, restY) = (awayX - share * way.X, awayY - share * way.Y);
                ref var nearest = ref row[x / Vector<float>.Count];
                nearest = Vector.Min(nearest, restX * restX + restY * restY);
            }
        }
    }

    /// <summary>Marks the first pixel behind the line in each row. From there on, inside and outside are swapped.</summary>
    private void Cross(Vector2 from, Vector2 to, int width, int height)
    {
        if (from.Y > to.Y)
            (from, to) = (to, from);
        var end = Math.Min(height, (int)MathF.Ceiling(to.Y - 0.5f));
        for (var y = Math.Max(0, (int)MathF.Ceiling(from.Y - 0.5f)); y < end; y++)
        {
            var x = from.X + (y + 0.5f - from.Y) * (to.X - from.X) / (to.Y - from.Y);
            var pixel = Math.Max(0, (int)MathF.Ceiling(x - 0.5f));
            if (pixel < width)
                _crossings[y * _stride + pixel] ^= true;
        }
    }
}
