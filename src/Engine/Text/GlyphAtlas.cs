using Kiv.Engine.Drawing;
using Kiv.Engine.Platform;
using SkiaSharp;

namespace Kiv.Engine.Text;

/// <summary>
/// The place of a glyph's distance field. <c>Uv</c> is its part of the page, with the y axis downwards. <c>Area</c> is its rectangle around
/// the glyph's origin in ems, with the y axis upwards.
/// </summary>
internal sealed record GlyphPlace(int Texture, Rect Uv, Rect Area);

/// <summary>Stores the distance fields of all glyphs that have been drawn so far on the graphics card.</summary>
internal sealed class GlyphAtlas(IGraphicsDevice device) : IDisposable
{
    public const int PageSize = 2048;

    private readonly Dictionary<(FontFace Face, ushort Glyph), GlyphPlace> _places = [];
    private readonly List<TexturePage> _pages = [];
    private readonly DistanceField _field = new();

    public GlyphPlace Find(FontFace face, ushort glyph)
    {
        if (!_places.TryGetValue((face, glyph), out var place))
            _places[(face, glyph)] = place = Add(face, glyph);
        return place;
    }

    public void Dispose() => _pages.ForEach(page => device.DeleteTexture(page.Texture));

    private GlyphPlace Add(FontFace face, ushort glyph)
    {
        using var font = new SKFont(face.Typeface, DistanceField.Em) { Hinting = SKFontHinting.None, LinearMetrics = true };
        using var outline = font.GetGlyphPath(glyph);
        var bounds = outline == null ? SKRectI.Empty : DistanceField.Measure(outline);
        if (bounds.IsEmpty)
            return new GlyphPlace(0, default, default);
        var pixels = _field.Draw(outline!, bounds);
        var (page, x, y) = Take(bounds.Width, bounds.Height);
        device.WriteTexture(page.Texture, 0, new PixelArea(x, y, bounds.Width, bounds.Height), pixels);
        const float PageShare = 1f / PageSize;
        const float EmShare = 1f / DistanceField.Em;
        return new GlyphPlace(page.Texture,
            new Rect(x * PageShare, y * PageShare, bounds.Width * PageShare, bounds.Height * PageShare),
            new Rect(bounds.Left * EmShare, -bounds.Bottom * EmShare, bounds.Width * EmShare, bounds.Height * EmShare));
    }

    private (TexturePage Page, int X, int Y) Take(int width, int height)
    {
        // A gap of one pixel prevents neighbouring glyphs from mixing.
        foreach (var page in _pages)
            if (page.TryTake(width + 1, height + 1, out var x, out var y))
                return (page, x, y);
        _pages.Add(new TexturePage(null, PageSize, PageSize)
        {
            Texture = device.CreateTexture(new TextureSpec(PageSize, PageSize) { AlphaOnly = true }),
        });
        return Take(width, height);
    }
}
