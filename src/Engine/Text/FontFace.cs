using HarfBuzzSharp;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Kiv.Engine.Text;

/// <summary>One font in one weight: it shapes text and has the outlines of its glyphs.</summary>
internal sealed class FontFace
{
    /// <summary>Numbers that come out of shaping are parts of the em, this many to one.</summary>
    public const float Precision = 16384;

    private readonly SKFont _characters;

    public FontFace(SKTypeface typeface)
    {
        Typeface = typeface;
        _characters = new SKFont(typeface);
        using var blob = typeface.OpenStream(out var index).ToHarfBuzzBlob();
        Font = new Font(new Face(blob, index));
        Font.SetScale((int)Precision, (int)Precision);
        IsDense = Has('永') || Has('한');
    }

    public SKTypeface Typeface { get; }
    public Font Font { get; }

    /// <summary>Chinese and Korean letters have gaps too narrow for thicker strokes: they would run together.</summary>
    public bool IsDense { get; }

    public bool Has(int character) => _characters.GetGlyph(character) != 0;
}
