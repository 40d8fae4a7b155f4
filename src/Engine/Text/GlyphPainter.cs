using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Platform;

namespace Kiv.Engine.Text;

/// <summary>
/// Draws glyphs from the atlas. All shadows come first, then all outlines and then the letters, so that no letter is covered by its
/// neighbour. While a text fades, its outlines go before its letters, because they overlap and would hide them.
/// </summary>
internal sealed class GlyphPainter
{
    private const float CapitalHeight = 0.73f;
    private const float ItalicSlant = 0.2f;

    private readonly List<GlyphPlace> _places = [];
    private readonly List<(int Texture, int Count)> _pages = [];
    private GlyphAtlas? _atlas;
    private Rect _extent;

    public int Revealed { get; set; } = int.MaxValue;

    /// <summary>Call this when the glyphs have changed.</summary>
    public void Forget() => _atlas = null;

    public void Draw(Renderer2D renderer, List<PlacedGlyph> glyphs, TextStyle style, in Matrix3x2 world, SortKey sort, Color tint)
    {
        Find(renderer.Glyphs, glyphs);
        var edge = tint.WithAlpha(tint.A * tint.A);
        if (style.ShadowColor.A > 0)
        {
            var shifted = Matrix3x2.CreateTranslation(style.Shadow) * world;
            Draw(renderer, glyphs, new Pass(style.Outline + style.Stroke) { Color = style.ShadowColor * edge }, shifted, sort);
        }
        if (style.Outline > 0)
            Draw(renderer, glyphs, new Pass(style.Outline + style.Stroke) { Color = style.OutlineColor * edge }, world, sort);
        Draw(renderer, glyphs, new Pass(style.Stroke) { Style = style, Tint = tint, Extent = _extent }, world, sort);
    }

    private void Find(GlyphAtlas atlas, List<PlacedGlyph> glyphs)
    {
        if (_atlas == atlas)
            return;
        _atlas = atlas;
        _places.Clear();
        _pages.Clear();
        var (low, high) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var glyph in glyphs)
        {
            var place = atlas.Find(glyph.Face, glyph.Glyph);
            _places.Add(place);
            if (place.Texture == 0)
                continue;
            // Marks stand above or below the letters, and don't count.
            if (glyph.Advance > 0)
            {
                low = Vector2.Min(low, glyph.Position);
                high = Vector2.Max(high, glyph.Position + new Vector2(glyph.Advance, CapitalHeight * glyph.Span.Size));
            }
            var page = _pages.FindIndex(page => page.Texture == place.Texture);
            if (page < 0)
                _pages.Add((place.Texture, 1));
            else
                _pages[page] = (place.Texture, _pages[page].Count + 1);
        }
        _extent = Rect.Between(low, Vector2.Max(high, low + new Vector2(0.001f)));
    }

    private void Draw(Renderer2D renderer, List<PlacedGlyph> glyphs, in Pass pass, in Matrix3x2 world, SortKey sort)
    {
        foreach (var (texture, count) in _pages)
        {
            var corners = renderer.AddGlyphs(count, texture, sort);
            var next = 0;
            for (var i = 0; i < glyphs.Count; i++)
                if (_places[i].Texture == texture && glyphs[i].Character < Revealed)
                    Write(corners.Slice(next++ * 4, 4), glyphs[i], _places[i], pass, world);
            corners[(next * 4)..].Clear();
        }
    }

    private static void Write(Span<Vertex> corners, in PlacedGlyph glyph, GlyphPlace place, in Pass pass, in Matrix3x2 world)
    {
        var size = glyph.Span.Size;
        var isAcross = pass.Style?.IsGradientAcross == true;
        var (first, last) = pass.ColorsOf(glyph, place.Area, isAcross);
        var effect = (pass.Style != null && glyph.Face.IsDense ? pass with { Grow = 0 } : pass).EffectAt(size);
        var (area, uv) = (place.Area, place.Uv);
        corners[0] = Corner(area.Left, area.Bottom, uv.Left, uv.Top, first, glyph, world, effect);
        corners[1] = Corner(area.Right, area.Bottom, uv.Right, uv.Top, isAcross ? last : first, glyph, world, effect);
        corners[2] = Corner(area.Right, area.Top, uv.Right, uv.Bottom, last, glyph, world, effect);
        corners[3] = Corner(area.Left, area.Top, uv.Left, uv.Bottom, isAcross ? first : last, glyph, world, effect);
    }

    private static Vertex Corner(float x, float y, float u, float v, uint color, in PlacedGlyph glyph, in Matrix3x2 world, uint effect)
    {
        if (glyph.Span.Italic)
            x += y * ItalicSlant;
        return new Vertex
        {
            Position = Vector2.Transform(glyph.Position + new Vector2(x, y) * glyph.Span.Size, world),
            Uv = new Vector2(u, v),
            Color = color,
            Effect = effect,
        };
    }

    /// <summary>One layer of the text. It can be thicker. Its colour is either a single one or those of the letters.</summary>
    private readonly record struct Pass(float Grow)
    {
        public Color Color { get; init; }
        public TextStyle? Style { get; init; }
        public Color Tint { get; init; }
        /// <summary>Upwards, it reaches from the lowest baseline to the top of the highest capital letters.</summary>
        public Rect Extent { get; init; }

        public uint EffectAt(float size)
        {
            // Converts lengths to parts of the distance that the field stores. Half of that distance is outside the edge.
            var share = DistanceField.Em / (2f * DistanceField.Reach) / size;
            return (uint)(Math.Clamp(0.5f - Grow * share, 0.03f, 1) * 255 + 0.5f);
        }

        /// <summary>The colours at both ends of a letter: at its bottom and top, or on its left and right side.</summary>
        public (uint First, uint Last) ColorsOf(in PlacedGlyph glyph, Rect area, bool isAcross)
        {
            if (Style == null)
                return (Color.Premultiplied(), Color.Premultiplied());
            if (glyph.Span.Color is { } own)
                return ((own * Tint).Premultiplied(), (own * Tint).Premultiplied());
            if (Style.LowerColor is not { } foot)
                return ((Style.Color * Tint).Premultiplied(), (Style.Color * Tint).Premultiplied());

            var (size, from) = (glyph.Span.Size, glyph.Position - Extent.Min);
            return isAcross ? (Mix(foot, (from.X + area.Left * size) / Extent.Width), Mix(foot, (from.X + area.Right * size) / Extent.Width))
                : (Mix(foot, (from.Y + area.Bottom * size) / Extent.Height), Mix(foot, (from.Y + area.Top * size) / Extent.Height));
        }

        private uint Mix(Color foot, float share)
        {
            if (Style!.GradientOffset != 0)
                share = Math.Clamp(share - Style.GradientOffset, 0, 1);
            return ((Color)(foot + ((Vector4)Style.Color - foot) * share) * Tint).Premultiplied();
        }
    }
}
