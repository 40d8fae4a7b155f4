using System.Globalization;
using System.Text;
using Buffer = HarfBuzzSharp.Buffer;

namespace Kiv.Engine.Text;

/// <summary>A glyph in reading order, before the text is divided into lines. Lengths are in the units of the text.</summary>
internal readonly record struct ShapedGlyph(FontFace? Face, ushort Glyph, int Character, int Span, float Advance, float OffsetX, float OffsetY);

/// <summary>Chooses the font of each character, and lets the font combine and space its glyphs.</summary>
internal static class TextShaper
{
    private static readonly Buffer Shaping = new();

    public static void Shape(string text, List<TextSpan> spans, FontFile? font, float letterSpacing, List<ShapedGlyph> glyphs)
    {
        glyphs.Clear();
        for (var span = 0; span < spans.Count; span++)
        {
            var end = span + 1 < spans.Count ? spans[span + 1].Start : text.Length;
            if (spans[span].Picture != null)
            {
                glyphs.Add(new ShapedGlyph(null, 0, spans[span].Start, span, 0, 0, 0));
                continue;
            }
            for (int start = spans[span].Start, next; start < end; start = next)
            {
                next = start + 1;
                // PERF: no font has a glyph for a line break. The search for one would load all font files.
                if (text[start] == '\n')
                    continue;
                var face = FaceFor(CharacterAt(text, start), spans[span].Weight, font);
                while (next < end && text[next] != '\n' && Continues(text, next, face, spans[span].Weight, font))
                    next++;
                ShapeRun(text, start, next, face, spans[span].Size, span, letterSpacing, glyphs);
            }
        }
    }

    private static void ShapeRun(string text, int start, int end, FontFace face, float size, int span, float letterSpacing, List<ShapedGlyph> glyphs)
    {
        Shaping.ClearContents();
        Shaping.AddUtf16(text.AsSpan(), start, end - start);
        Shaping.GuessSegmentProperties();
        Shaping.Direction = HarfBuzzSharp.Direction.LeftToRight;
        face.Font.Shape(Shaping);
        var scale = size / FontFace.Precision;
        var infos = Shaping.GetGlyphInfoSpan();
        var positions = Shaping.GetGlyphPositionSpan();
        for (var i = 0; i < infos.Length; i++)
        {
            var at = positions[i];
            var spacing = at.XAdvance > 0 ? letterSpacing : 0;
            glyphs.Add(new ShapedGlyph(face, (ushort)infos[i].Codepoint, (int)infos[i].Cluster, span, at.XAdvance * scale + spacing, at.XOffset * scale,
                at.YOffset * scale));
        }
    }

    private static bool Continues(string text, int index, FontFace face, FontWeight weight, FontFile? font) =>
        char.IsLowSurrogate(text[index]) || IsMark(text[index]) || FaceFor(CharacterAt(text, index), weight, font) == face;

    private static FontFace FaceFor(int character, FontWeight weight, FontFile? font) =>
        font?.In(weight) is { } face && face.Has(character) ? face : Fonts.For(character, weight);

    /// <summary>Marks and joiners use the font of the letter before them.</summary>
    private static bool IsMark(char character) =>
        character is '\u200D' or '\uFE0F'
        || char.GetUnicodeCategory(character) is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark or UnicodeCategory.SpacingCombiningMark;

    private static int CharacterAt(string text, int index) =>
        Rune.TryGetRuneAt(text, index, out var rune) ? rune.Value : text[index];
}
