using SkiaSharp;

namespace Kiv.Engine.Text;

/// <summary>A font file. It contains one weight, or two in a collection: first the thin one, then the bold one.</summary>
public sealed class FontFile : IDisposable
{
    public const string Extensions = ".ttc .ttf .otf";

    private readonly FontFace _plain;
    private readonly FontFace _bold;
    private bool _isDisposed;

    private FontFile(FontFace plain, FontFace? bold) => (_plain, _bold) = (plain, bold ?? plain);

    /// <summary>Returns null if the file isn't a font.</summary>
    public static FontFile? Read(byte[] file)
    {
        using var data = SKData.CreateCopy(file);
        return ReadFace(data, 0) is { } plain ? new FontFile(plain, ReadFace(data, 1)) : null;
    }

    public void Dispose()
    {
        if (_isDisposed)
            return;
        _isDisposed = true;
        _plain.Dispose();
        if (_bold != _plain)
            _bold.Dispose();
    }

    /// <summary>Returns null if the file has been unloaded.</summary>
    internal FontFace? In(FontWeight weight) => _isDisposed ? null : weight >= FontWeight.SemiBold ? _bold : _plain;

    private static FontFace? ReadFace(SKData data, int index) => SKTypeface.FromData(data, index) is { } face ? new FontFace(face) : null;
}
