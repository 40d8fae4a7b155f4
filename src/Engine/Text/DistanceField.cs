using SkiaSharp;

namespace Kiv.Engine.Text;

/// <summary>
/// Turns the outline of a glyph into a small picture of how far each point is from its edge. Drawn at any size
/// it gives a sharp edge, and just as easily a wider one for rims and shadows.
/// </summary>
internal sealed class DistanceField
{
    /// <summary>Pixels to the em.</summary>
    public const int Em = 64;

    /// <summary>How many pixels from the edge distances are known, inside and outside.</summary>
    public const int Reach = 14;

    private const float Far = 1e12f;

    private float[] _outside = [];
    private float[] _inside = [];
    private float[] _line = [];
    private float[] _borders = [];
    private int[] _sites = [];

    /// <param name="bounds">Where the picture lies round the glyph's origin, in pixels, y down.</param>
    public static SKRectI Measure(SKPath outline)
    {
        var bounds = outline.TightBounds;
        return bounds.IsEmpty
            ? SKRectI.Empty
            : new SKRectI((int)MathF.Floor(bounds.Left) - Reach, (int)MathF.Floor(bounds.Top) - Reach, (int)MathF.Ceiling(bounds.Right) + Reach, (int)MathF.Ceiling(bounds.Bottom) + Reach);
    }

    /// <returns>One byte a pixel: 128 on the edge, more inside.</returns>
    public byte[] Draw(SKPath outline, SKRectI bounds)
    {
        var (width, height) = (bounds.Width, bounds.Height);
        var coverage = Fill(outline, bounds);
        Prepare(width * height, Math.Max(width, height));
        for (var i = 0; i < coverage.Length; i++)
        {
            // Partly covered pixels tell how far the edge is from their middle.
            var covered = coverage[i] / 255f;
            _outside[i] = covered >= 1 ? 0 : covered <= 0 ? Far : Square(Math.Max(0, 0.5f - covered));
            _inside[i] = covered <= 0 ? 0 : covered >= 1 ? Far : Square(Math.Max(0, covered - 0.5f));
        }
        Spread(_outside, width, height);
        Spread(_inside, width, height);
        for (var i = 0; i < coverage.Length; i++)
        {
            var distance = MathF.Sqrt(_inside[i]) - MathF.Sqrt(_outside[i]);
            coverage[i] = (byte)Math.Clamp(127.5f + distance * 127.5f / Reach + 0.5f, 0, 255);
        }
        return coverage;
    }

    private static byte[] Fill(SKPath outline, SKRectI bounds)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(bounds.Width, bounds.Height, SKColorType.Alpha8, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        canvas.Translate(-bounds.Left, -bounds.Top);
        canvas.DrawPath(outline, paint);
        canvas.Flush();
        var pixels = new byte[bounds.Width * bounds.Height];
        var source = bitmap.GetPixelSpan();
        for (var y = 0; y < bounds.Height; y++)
            source.Slice(y * bitmap.RowBytes, bounds.Width).CopyTo(pixels.AsSpan(y * bounds.Width));
        return pixels;
    }

    /// <summary>Gives each pixel the least sum of a pixel's value and the squared distance to it: first along columns, then along rows.</summary>
    private void Spread(float[] field, int width, int height)
    {
        for (var x = 0; x < width; x++)
            SpreadLine(field, x, width, height);
        for (var y = 0; y < height; y++)
            SpreadLine(field, y * width, 1, width);
    }

    /// <summary>The lower envelope of one parabola per pixel.</summary>
    private void SpreadLine(float[] field, int start, int step, int length)
    {
        var last = 0;
        _sites[0] = 0;
        _borders[0] = -Far;
        _borders[1] = Far;
        for (var i = 0; i < length; i++)
            _line[i] = field[start + i * step];
        for (var i = 1; i < length; i++)
        {
            float border;
            do
            {
                var site = _sites[last];
                border = (_line[i] - _line[site] + (float)i * i - (float)site * site) / (2 * (i - site));
            }
            while (border <= _borders[last] && --last >= 0);
            last++;
            _sites[last] = i;
            _borders[last] = border;
            _borders[last + 1] = Far;
        }
        for (int i = 0, at = 0; i < length; i++)
        {
            while (_borders[at + 1] < i)
                at++;
            field[start + i * step] = _line[_sites[at]] + Square(i - _sites[at]);
        }
    }

    private void Prepare(int pixels, int longest)
    {
        if (_outside.Length < pixels)
            (_outside, _inside) = (new float[pixels], new float[pixels]);
        if (_line.Length < longest)
            (_line, _borders, _sites) = (new float[longest], new float[longest + 1], new int[longest]);
    }

    private static float Square(float value) => value * value;
}
