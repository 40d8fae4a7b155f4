using System.Runtime.InteropServices;
using SkiaSharp;

namespace Kiv.Engine.Drawing;

/// <summary>Pixels in memory. Rows run from top to bottom, each pixel has four bytes, and the colours are multiplied by alpha.</summary>
public sealed record Picture(int Width, int Height, byte[] Pixels)
{
    private const long MostForeignPixels = 64_000_000;

    private SKImageInfo Info => new(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul);

    /// <summary>Reads a PNG, JPEG or WebP file. Returns null for any other data.</summary>
    public static Picture? Decode(ReadOnlySpan<byte> file)
    {
        if (MeasureFile(file) is not var (width, height))
            return null;
        var pixels = new byte[checked(width * height * 4)];
        return DecodeInto(file, MemoryMarshal.Cast<byte, uint>(pixels.AsSpan()), width) ? new Picture(width, height, pixels) : null;
    }

    /// <summary>Writes the pixels into rows that start <paramref name="stride"/> pixels apart.</summary>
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

    /// <summary>Reads only the size of a picture. Returns null if the data isn't a picture.</summary>
    public static unsafe (int Width, int Height)? MeasureFile(ReadOnlySpan<byte> file)
    {
        fixed (byte* bytes = file)
        {
            using var data = SKData.Create((nint)bytes, file.Length);
            using var codec = SKCodec.Create(data);
            return codec == null ? null : (codec.Info.Width, codec.Info.Height);
        }
    }

    /// <summary>
    /// For files from other players. Refuses pictures that claim a huge size, and reads only the first frame of an animation.
    /// </summary>
    public static Picture? DecodeForeign(ReadOnlySpan<byte> file) =>
        MeasureFile(file) is var (width, height) && (long)width * height <= MostForeignPixels ? Decode(file) : null;

    public byte[] ToPng() => Encode(SKEncodedImageFormat.Png, 100);

    public byte[] ToJpeg(int quality) => Encode(SKEncodedImageFormat.Jpeg, quality);

    /// <summary>Returns a copy of the picture, or of a part of it, in another size. Smaller copies use average colours.</summary>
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
