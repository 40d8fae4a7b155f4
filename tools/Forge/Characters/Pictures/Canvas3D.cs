using System.Numerics;
using SkiaSharp;

namespace Kiv.Forge.Characters.Pictures;

/// <summary>Returns the surface colour and the outline colour at a point of a triangle, given its barycentric coordinates.</summary>
public delegate (Vector3 Colour, Vector3 Line) Shader(Vector3 shares);

/// <summary>Draws triangles with a depth buffer, and then outlines where one surface is in front of another.</summary>
public sealed class Canvas3D
{
    private const float Nothing = float.MinValue;
    private const int TileSize = 8;

    /// <summary>The smallest distance between two solids for which a line is drawn.</summary>
    private const float LeastStep = 0.018f;
    private readonly Camera _camera;
    private readonly int _width;
    private readonly int _height;
    private readonly float[] _depth;
    private readonly int[] _owner;
    private readonly Shader?[] _shaders;
    private readonly Vector3[] _shares;
    private readonly float[] _nearest;
    private readonly Vector3[] _colour;
    private readonly Vector3[] _line;
    private readonly Step[] _steps;

    public Canvas3D(Camera camera)
    {
        _camera = camera;
        (_width, _height) = (camera.Width * camera.Samples, camera.Height * camera.Samples);
        _steps = Steps((int)MathF.Ceiling(camera.Outline * SamplesPerUnit) + 1);
        _depth = new float[_width * _height];
        _owner = new int[_depth.Length];
        _shaders = new Shader?[_depth.Length];
        _shares = new Vector3[_depth.Length];
        _nearest = new float[TilesAcross * (_height / TileSize + 1)];
        _colour = new Vector3[_depth.Length];
        _line = new Vector3[_depth.Length];
        Array.Fill(_depth, Nothing);
    }

    private float SamplesPerUnit => _camera.Scale * _camera.Samples;

    /// <summary>Converts a point that the camera has already turned to a place on the canvas.</summary>
    public Vector3 Project(Vector3 point) =>
        new((point.X - _camera.Centre.X) * SamplesPerUnit + _width / 2f, _height / 2f - (point.Y - _camera.Centre.Y) * SamplesPerUnit, point.Z);

    /// <param name="owner">The number of the solid. Within one solid, lines are drawn only at large distances.</param>
    public void Draw(int owner, Vector3 a, Vector3 b, Vector3 c, Shader shader)
    {
        var area = (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
        if (MathF.Abs(area) < 1e-6f)
            return;
        var (low, high) = (Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c)));
        var (left, right) = (Math.Max(0, (int)low.X), Math.Min(_width - 1, (int)high.X + 1));
        var (top, bottom) = (Math.Max(0, (int)low.Y), Math.Min(_height - 1, (int)high.Y + 1));
        for (var y = top; y <= bottom; y++)
            for (var x = left; x <= right; x++)
            {
                var (px, py) = (x + 0.5f, y + 0.5f);
                var u = ((b.X - px) * (c.Y - py) - (b.Y - py) * (c.X - px)) / area;
                var v = ((c.X - px) * (a.Y - py) - (c.Y - py) * (a.X - px)) / area;
                var w = 1 - u - v;
                if (u < -1e-4f || v < -1e-4f || w < -1e-4f)
                    continue;
                var depth = a.Z * u + b.Z * v + c.Z * w;
                var place = y * _width + x;
                if (depth <= _depth[place])
                    continue;
                _depth[place] = depth;
                _owner[place] = owner;
                _shaders[place] = shader;
                _shares[place] = new(u, v, w);
            }
    }

    public SKBitmap Finish()
    {
        Parallel.For(0, _height / TileSize + 1, tile => Shade(tile * TileSize, Math.Min(_height, (tile + 1) * TileSize)));
        var lined = new Vector4[_depth.Length];
        Parallel.For(0, _height, y =>
        {
            for (var x = 0; x < _width; x++)
                lined[y * _width + x] = _depth[y * _width + x] == Nothing ? Outside(x, y) : Inside(x, y);
        });
        return Shrink(lined);
    }

    private int TilesAcross => _width / TileSize + 1;

    private void Shade(int top, int bottom)
    {
        _nearest.AsSpan(top / TileSize * TilesAcross, TilesAcross).Fill(Nothing);
        for (var y = top; y < bottom; y++)
            for (var x = 0; x < _width; x++)
            {
                var place = y * _width + x;
                if (_shaders[place] is not { } shader)
                    continue;
                (_colour[place], _line[place]) = shader(_shares[place]);
                ref var nearest = ref _nearest[y / TileSize * TilesAcross + x / TileSize];
                nearest = MathF.Max(nearest, _depth[place]);
            }
    }

    private Vector4 Outside(int x, int y)
    {
        var line = _camera.Outline * SamplesPerUnit;
        if (NearestAround(x, y, (int)line + 1) == Nothing)
            return Vector4.Zero;
        var (nearest, at) = (float.MaxValue, 0);
        foreach (var step in StepsWithin(line))
            if (Find(x, y, step) is >= 0 and var place)
            {
                // The steps are sorted, so the first one found is the nearest.
                (nearest, at) = (step.Distance, place);
                break;
            }
        var cover = Math.Clamp(line + 0.5f - nearest, 0, 1);
        return cover > 0 ? new Vector4(_line[at], 1) * cover : Vector4.Zero;
    }

    /// <summary>
    /// The colour of a point inside the figure. If something is in front of the point nearby, this is the line of that object.
    /// The line is thinner if the distance is small.
    /// </summary>
    private Vector4 Inside(int x, int y)
    {
        var here = y * _width + x;
        var line = _camera.Outline * _camera.InnerLine * SamplesPerUnit;
        var (cover, at) = (0f, here);
        if (NearestAround(x, y, (int)line + 1) - _depth[here] <= LeastStep)
            return new(_colour[here], 1);
        foreach (var step in StepsWithin(line))
        {
            if (Find(x, y, step) is not (>= 0 and var place))
                continue;
            // Subtracts the slope of the surface, which must not count as a distance between two surfaces.
            var gap = _depth[place] - _depth[here] - step.Distance / SamplesPerUnit * 2.2f;
            var least = _owner[place] == _owner[here] ? 0.045f : LeastStep;
            if (gap <= least)
                continue;
            var share = line * Solids.Colours.Step(least * 0.6f, least * 3.2f, gap) + 0.5f - step.Distance;
            if (share > cover)
                (cover, at) = (share, place);
        }
        return new(Vector3.Lerp(_colour[here], _line[at], MathF.Min(cover, 1)), 1);
    }

    // PERF: skips most samples quickly, since nothing near them needs a line.
    private float NearestAround(int x, int y, int reach)
    {
        var nearest = Nothing;
        for (var j = Math.Max(0, y - reach) / TileSize; j <= Math.Min(_height - 1, y + reach) / TileSize; j++)
            for (var i = Math.Max(0, x - reach) / TileSize; i <= Math.Min(_width - 1, x + reach) / TileSize; i++)
                nearest = MathF.Max(nearest, _nearest[j * TilesAcross + i]);
        return nearest;
    }

    /// <summary>Returns the sample at this distance, or -1 if nothing was drawn there.</summary>
    private int Find(int x, int y, in Step step)
    {
        var (i, j) = (x + step.X, y + step.Y);
        return (uint)i < (uint)_width && (uint)j < (uint)_height && _depth[j * _width + i] != Nothing ? j * _width + i : -1;
    }

    private ReadOnlySpan<Step> StepsWithin(float line)
    {
        var count = 0;
        while (count < _steps.Length && _steps[count].Distance < line + 0.5f)
            count++;
        return _steps.AsSpan(0, count);
    }

    private static Step[] Steps(int reach) =>
        [.. from x in Enumerable.Range(-reach, reach * 2 + 1)
            from y in Enumerable.Range(-reach, reach * 2 + 1)
            let distance = MathF.Sqrt(x * x + y * y)
            orderby distance
            select new Step(x, y, distance)];

    private readonly record struct Step(int X, int Y, float Distance);

    private SKBitmap Shrink(Vector4[] samples)
    {
        var bitmap = new SKBitmap(new SKImageInfo(_camera.Width, _camera.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        var pixels = bitmap.GetPixelSpan();
        var side = _camera.Samples;
        for (var y = 0; y < _camera.Height; y++)
            for (var x = 0; x < _camera.Width; x++)
            {
                var sum = Vector4.Zero;
                for (var j = 0; j < side; j++)
                    for (var i = 0; i < side; i++)
                        sum += samples[(y * side + j) * _width + x * side + i];
                sum = Vector4.Clamp(sum / (side * side), Vector4.Zero, Vector4.One) * 255;
                for (var channel = 0; channel < 4; channel++)
                    pixels[(y * _camera.Width + x) * 4 + channel] = (byte)(sum[channel] + 0.5f);
            }
        return bitmap;
    }
}
