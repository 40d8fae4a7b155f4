using HarfBuzzSharp;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Kiv.Engine.Text;

/// <summary>A font in one weight. It knows which characters it contains, and provides the outlines of its glyphs.</summary>
internal sealed class FontFace : IDisposable
{
    /// <summary>The lengths that text shaping returns are in units of the em divided by this number.</summary>
    public const float Precision = 16384;

    private readonly SKFont _characters;
    private readonly Face _face;

    public FontFace(SKTypeface typeface)
    {
        Typeface = typeface;
        _characters = new SKFont(typeface);
        using var blob = typeface.OpenStream(out var index).ToHarfBuzzBlob();
        Font = new Font(_face = new Face(blob, index));
        Font.SetScale((int)Precision, (int)Precision);
        IsDense = Has('永') || Has('한');
    }

    public SKTypeface Typeface { get; }
    public Font Font { get; }

    /// <summary>
    /// Whether the font has Chinese or Korean characters. The gaps between their strokes are narrow, so thicker strokes would fill them.
    /// </summary>
    public bool IsDense { get; }

    public bool Has(int character) => _characters.GetGlyph(character) != 0;

    /// <summary>Without this call, the whole font file would stay in memory: the finalizers of these objects free nothing.</summary>
    public void Dispose()
    {
        Font.Dispose();
        _face.Dispose();
        _characters.Dispose();
        Typeface.Dispose();
    }
}
