using System.Runtime.InteropServices;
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
        if (MeasureFile(file) is not var (width, height))
            return null;
        var pixels = new byte[checked(width * height * 4)];
        return DecodeInto(file, MemoryMarshal.Cast<byte, uint>(pixels.AsSpan()), width) ? new Picture(width, height, pixels) : null;
    }

    /// <summary>Into rows that begin <paramref name="stride"/> pixels apart.</summary>
    internal static unsafe bool DecodeInto(ReadOnlySpan<byte> file, Span<uint> target, int stride)
    {
        fixed (byte* bytes = file)
        {
            using var data = SKData.Create((nint)bytes, file.Length);
            using var codec = SKCodec.Create(data);
            if (codec == null || (long)(codec.Info.Height - 1) * stride + codec.Info.Width > target.Length)
                return false;
            var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
            fixed (uint* start = target)
                return codec.GetPixels(info, (nint)start, stride * 4, SKCodecOptions.Default) is SKCodecResult.Success or SKCodecResult.IncompleteInput;
        }
    }

    /// <summary>Reads only the size; null when the data is no picture.</summary>
    public static unsafe (int Width, int Height)? MeasureFile(ReadOnlySpan<byte> file)
    {
        fixed (byte* bytes = file)
        {
            using var data = SKData.Create((nint)bytes, file.Length);
            using var codec = SKCodec.Create(data);
            return codec == null ? null : (codec.Info.Width, codec.Info.Height);
        }
    }

    /// <summary>For untrusted files, where a few bytes may claim a picture of any size. Of an animation it reads the first frame.</summary>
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
