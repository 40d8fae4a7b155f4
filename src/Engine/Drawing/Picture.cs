using SkiaSharp;

namespace Kiv.Engine.Drawing;

/// <summary>Pixels in memory: rows from top to bottom, four bytes each, colours multiplied by alpha.</summary>
public sealed record Picture(int Width, int Height, byte[] Pixels)
{
    private const long MostForeignPixels = 64_000_000;

    private SKImageInfo Info => new(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul);

    /// <summary>Reads PNG, JPEG or WebP; null when the data is none of them.</summary>
    public static Picture? Decode(ReadOnlySpan<byte> file)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        if (codec == null)
            return null;
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        var pixels = new byte[info.BytesSize];
        unsafe
        {
            fixed (byte* start = pixels)
                if (codec.GetPixels(info, (nint)start) is not (SKCodecResult.Success or SKCodecResult.IncompleteInput))
                    return null;
        }
        return new Picture(info.Width, info.Height, pixels);
    }

    /// <summary>Reads only the size; null when the data is no picture.</summary>
    public static (int Width, int Height)? MeasureFile(ReadOnlySpan<byte> file)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        return codec == null ? null : (codec.Info.Width, codec.Info.Height);
    }

    /// <summary>For files from outside, where a few bytes may claim any size. Of an animation it reads the first frame.</summary>
    public static Picture? DecodeForeign(ReadOnlySpan<byte> file) =>
        MeasureFile(file) is var (width, height) && (long)width * height <= MostForeignPixels ? Decode(file) : null;

    public byte[] ToPng() => Encode(SKEncodedImageFormat.Png, 100);

    public byte[] ToJpeg(int quality) => Encode(SKEncodedImageFormat.Jpeg, quality);

    /// <summary>A part of it, or all, at another size. What is made smaller is averaged.</summary>
    public Picture Resized(int width, int height, Rect? part = null)
    {
        var from = part ?? new Rect(0, 0, Width, Height);
        using var image = SKImage.FromPixelCopy(Info, Pixels);
        using var bitmap = new SKBitmap(Info.WithSize(width, height));
        using (var canvas = new SKCanvas(bitmap))
        {
            canvas.Clear();
            canvas.DrawImage(image, SKRect.Create(from.X, from.Y, from.Width, from.Height), SKRect.Create(width, height),
                new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        }
        return new Picture(width, height, bitmap.Bytes);
    }

    private byte[] Encode(SKEncodedImageFormat format, int quality)
    {
        using var image = SKImage.FromPixelCopy(Info, Pixels);
        using var data = image.Encode(format, quality);
        return data.ToArray();
    }
}
