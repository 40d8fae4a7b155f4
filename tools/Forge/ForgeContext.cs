using System.Text;
using SkiaSharp;

namespace Kiv.Forge;

/// <summary>
/// Receives a generator's results. Paths are relative to the content folder and include the
/// extension. Several threads may write at the same time.
/// </summary>
public sealed class ForgeContext(string folder)
{
    public void Write(string path, ReadOnlySpan<byte> bytes)
    {
        using var file = Create(path);
        file.Write(bytes);
    }

    public void WriteText(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text));

    public void WritePng(string path, SKBitmap bitmap)
    {
        using var file = Create(path);
        if (!bitmap.Encode(file, SKEncodedImageFormat.Png, 100))
            throw new InvalidOperationException($"{path} can't be written as PNG");
    }

    public Stream Create(string path)
    {
        var full = Path.GetFullPath(Path.Combine(folder, path.ToLowerInvariant()));
        if (!full.StartsWith(Path.GetFullPath(folder) + Path.DirectorySeparatorChar, StringComparison.Ordinal))
            throw new ArgumentException($"{path} leads out of the content folder");
        Directory.CreateDirectory(Path.GetDirectoryName(full)!);
        return File.Create(full);
    }
}
