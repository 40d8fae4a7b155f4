using SkiaSharp;

namespace Kiv.Engine.Drawing;

/// <summary>Pixels in memory: rows from top to bottom, four bytes each, colours multiplied by alpha.</summary>
public sealed record Picture(int Width, int Height, byte[] Pixels)
{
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

    public byte[] ToPng()
    {
        var info = new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var image = SKImage.FromPixelCopy(info, Pixels);
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }
}
