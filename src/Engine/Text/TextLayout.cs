using System.Numerics;
using Kiv.Engine.Drawing;

namespace Kiv.Engine.Text;

/// <summary>
/// A line of a text: the characters that it contains, and its place relative to the text's upper left corner. The y axis points upwards.
/// </summary>
public readonly record struct TextLine(int Start, int End, Rect Area);

/// <summary>
/// Divides a text into lines, finds the position of each letter, and draws the text. The positions are only calculated again after a
/// property has changed.
/// </summary>
public sealed class TextLayout
{
    // The proportions of the game's own font. They are used for all fonts, so that the height of a line doesn't depend on its characters.
    private const float Ascent = 0.97f;
    private const float Descent = 0.24f;

    private readonly List<TextSpan> _spans = [];
    private readonly List<ShapedGlyph> _shaped = [];
    private readonly List<PlacedGlyph> _glyphs = [];
    private readonly List<PlacedPicture> _pictures = [];
    private readonly List<TextLine> _lines = [];
    private readonly GlyphPainter _painter = new();
    private string _text = "";
    private string _plain = "";
    private TextStyle _style = TextStyle.Default;
    private TextAlign _align = TextAlign.TopLeft;
    private float? _width;
    private bool _markup = true;
    private bool _isEven;
    private Vector2 _size;
    private bool _isStale = true;
    private int _fontReleases;
    private bool _cutsWords;

    public string Text
    {
        get => _text;
        set => Change(ref _text, value);
    }

    public TextStyle Style
    {
        get => _style;
        set => Change(ref _style, value);
    }

    /// <summary>The alignment of the lines, and of the whole text in the area in which it is drawn.</summary>
    public TextAlign Align
    {
        get => _align;
        set => Change(ref _align, value);
    }

    /// <summary>The largest width of a line. If null, lines end only where the text contains a line break.</summary>
    public float? Width
    {
        get => _width;
        set => Change(ref _width, value);
    }

    /// <summary>Whether the lines are about equally long. Those of a centred text always are.</summary>
    public bool IsEven
    {
        get => _isEven;
        set => Change(ref _isEven, value);
    }

    /// <summary>Whether tags such as &lt;b&gt; change the look of the text. Otherwise they are shown as text.</summary>
    public bool Markup
    {
        get => _markup;
        set => Change(ref _markup, value);
    }

    /// <summary>Finds the pictures that tags name. If null, the tags are left out.</summary>
    public Func<string, Sprite?>? Pictures { get; set; }

    /// <summary>The height of pictures, as a factor of the letters' size.</summary>
    public float PictureScale { get; set; } = 1;

    /// <summary>How much lower pictures stand, multiplied by <see cref="PictureScale"/>.</summary>
    public float PictureBaseline { get; set; }

    /// <summary>The number of characters of <see cref="PlainText"/> that are drawn.</summary>
    public int Revealed { get => _painter.Revealed; set => _painter.Revealed = value; }

    /// <summary>The text without its tags. The numbers of characters refer to it.</summary>
    public string PlainText
    {
        get
        {
            Refresh();
            return _plain;
        }
    }

    /// <summary>The width of the widest line, and the height of all lines together.</summary>
    public Vector2 Size
    {
        get
        {
            Refresh();
            return _size;
        }
    }

    public IReadOnlyList<TextLine> Lines
    {
        get
        {
            Refresh();
            return _lines;
        }
    }

    /// <summary>Returns the upper left corner of the text if it is drawn in <paramref name="area"/>.</summary>
    public Vector2 PlaceIn(Rect area)
    {
        Refresh();
        var (x, y) = Shares(_align);
        return new Vector2(area.Left + (area.Width - _size.X) * x, area.Top - (area.Height - _size.Y) * y);
    }

    /// <summary>
    /// Returns the place of the cursor before this character, with a width of 0. It is relative to the text's upper left corner, and the y
    /// axis points upwards.
    /// </summary>
    public Rect CaretAt(int character)
    {
        Refresh();
        var line = _lines[LineOf(character)];
        var x = line.Area.Right;
        foreach (var glyph in _glyphs)
            if (glyph.Character >= character && glyph.Character < line.End)
            {
                x = glyph.Position.X;
                break;
            }
        return new Rect(x, line.Area.Y, 0, line.Area.Height);
    }

    /// <summary>
    /// Returns where a click at this point places the cursor, as the number of the character after it. The point is relative to the text's
    /// upper left corner, and the y axis points upwards.
    /// </summary>
    public int CharacterAt(Vector2 point)
    {
        Refresh();
        var index = _lines.FindIndex(line => point.Y >= line.Area.Bottom);
        var line = index < 0 ? _lines[^1] : _lines[index];
        foreach (var glyph in _glyphs)
            if (glyph.Character >= line.Start && glyph.Character < line.End && point.X < glyph.Position.X + glyph.Advance / 2)
                return glyph.Character;
        return line.End;
    }

    public void Draw(Renderer2D renderer, Rect area, in Matrix3x2 world, SortKey sort, Color tint) =>
        Draw(renderer, Matrix3x2.CreateTranslation(PlaceIn(area)) * world, sort, tint);

    /// <summary>Draws the text with its upper left corner at the origin of <paramref name="world"/>.</summary>
    public void Draw(Renderer2D renderer, in Matrix3x2 world, SortKey sort, Color tint)
    {
        Refresh();
        _painter.Draw(renderer, _glyphs, _style, world, sort, tint);
        foreach (var picture in _pictures)
            if (picture.Character < Revealed)
                renderer.Draw(picture.Sprite.Texture, picture.Area, picture.Sprite.Uv, world, sort, new Look(tint));
    }

    private void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        _isStale = true;
    }

    private void Refresh()
    {
        if (!_isStale && _fontReleases == Fonts.Releases)
            return;
        (_isStale, _fontReleases) = (false, Fonts.Releases);
        if (_markup)
            _plain = TextMarkup.Parse(_text, _style, _spans);
        else
        {
            _plain = _text;
            _spans.Clear();
            _spans.Add(new TextSpan(0, _style.Weight, _style.Italic, _style.Size, null));
        }
        TextShaper.Shape(_plain, _spans, _style.Font, _style.LetterSpacing * _style.Size / 100, _shaped);
        MeasurePictures();
        MakeLines();
        _painter.Forget();
    }

    private void MeasurePictures()
    {
        for (var i = 0; i < _shaped.Count; i++)
            if (_shaped[i].Face == null && _spans[_shaped[i].Span] is { Picture: { } name } span && Pictures?.Invoke(name) is { } sprite)
                _shaped[i] = _shaped[i] with { Advance = span.Size * PictureScale * sprite.Size.X / sprite.Size.Y };
    }

    private void MakeLines()
    {
        _glyphs.Clear();
        _pictures.Clear();
        _lines.Clear();
        Span<bool> breaks = _plain.Length <= 512 ? stackalloc bool[_plain.Length] : new bool[_plain.Length];
        if (_width != null)
            LineBreaks.Find(_plain, breaks);
        var width = _width ?? float.MaxValue;
        if (_width != null && (_isEven || Shares(_align).X == 0.5f))
            width = FindEvenWidth(width, breaks);
        BreakIntoLines(width, breaks, isKept: true);
        AlignLines();
    }

    /// <summary>Makes the lines of a text about equally long, so that the last line never contains a single word.</summary>
    private float FindEvenWidth(float width, ReadOnlySpan<bool> breaks)
    {
        var count = BreakIntoLines(width, breaks, isKept: false);
        if (count == 1 || _cutsWords)
            return width;
        for (var (tooNarrow, step) = (width / 2, 0); step < 6; step++)
        {
            var middle = (tooNarrow + width) / 2;
            if (BreakIntoLines(middle, breaks, isKept: false) == count && !_cutsWords)
                width = middle;
            else
                tooNarrow = middle;
        }
        return width;
    }

    /// <summary>Returns the number of lines.</summary>
    /// <param name="isKept">Whether to store the lines. If false, they are only counted.</param>
    private int BreakIntoLines(float width, ReadOnlySpan<bool> breaks, bool isKept)
    {
        var (top, count) = (0f, 0);
        var (glyph, start) = (0, 0);
        _cutsWords = false;
        while (true)
        {
            var hardEnd = _plain.IndexOf('\n', start);
            var end = hardEnd < 0 ? _plain.Length : hardEnd;
            var next = FindLineEnd(glyph, end, width, breaks, out var stop);
            count++;
            if (isKept)
                top -= AddLine(start, stop, glyph, next, top);
            glyph = next;
            start = stop;
            if (stop < end)
                continue;
            if (hardEnd < 0)
                return count;
            start = hardEnd + 1;
        }
    }

    /// <summary>Returns the first glyph of the next line. <paramref name="stop"/> is the character with which that line begins.</summary>
    private int FindLineEnd(int first, int end, float widest, ReadOnlySpan<bool> breaks, out int stop)
    {
        var width = 0f;
        var (breakGlyph, breakCharacter) = (-1, 0);
        for (var i = first; i < _shaped.Count && _shaped[i].Character < end; i++)
        {
            var character = _shaped[i].Character;
            var isNewLetter = i > first && character != _shaped[i - 1].Character;
            if (isNewLetter && _width != null && breaks[character])
                (breakGlyph, breakCharacter) = (i, character);
            width += _shaped[i].Advance;

            // Spaces at the end of a line may extend beyond its width.
            if (width <= widest + 0.01f || !isNewLetter || _plain[character] == ' ')
                continue;
            if (breakGlyph < 0)
                (breakGlyph, breakCharacter, _cutsWords) = (i, character, true);
            stop = breakCharacter;
            return breakGlyph;
        }
        stop = end;
        var next = first;
        while (next < _shaped.Count && _shaped[next].Character < end)
            next++;
        return next;
    }

    /// <summary>Returns the line's height.</summary>
    private float AddLine(int start, int end, int first, int next, float top)
    {
        var (size, letters) = (first == next ? _style.Size : 0, 0f);
        for (var i = first; i < next; i++)
        {
            size = Math.Max(size, _spans[_shaped[i].Span].Size);
            if (_shaped[i].Face != null)
                letters = Math.Max(letters, _spans[_shaped[i].Span].Size);
        }
        if (letters == 0)
            letters = size;
        var height = size * (Ascent + Descent);
        var spacing = height * (_style.LineSpacing - 1);

        // Letters and pictures stand in the middle of the line, also beside a picture that is higher than the letters.
        var baseline = top - height / 2 - letters * (Ascent - Descent) / 2;
        var (x, width) = (0f, 0f);
        for (var i = first; i < next; i++)
        {
            var shaped = _shaped[i];
            var span = _spans[shaped.Span];
            if (shaped.Face != null)
                _glyphs.Add(new PlacedGlyph(shaped.Face, shaped.Glyph, shaped.Character, shaped.Advance,
                    new Vector2(x + shaped.OffsetX, baseline + shaped.OffsetY), span));
            else if (shaped.Advance > 0)
            {
                var (tall, share) = (span.Size * PictureScale, Shares(_align).Y);
                var bottom = baseline + letters * 0.32f - span.Size / 2 + (share - 1) * (tall - span.Size) - PictureBaseline * PictureScale;
                _pictures.Add(new PlacedPicture(Pictures!(span.Picture!)!, new Rect(x, bottom, shaped.Advance, tall), shaped.Character, start));
            }
            x += shaped.Advance;
            if (_plain[shaped.Character] != ' ' || end == _plain.Length)
                width = x;
        }
        _lines.Add(new TextLine(start, end, new Rect(0, top - height, width, height)));
        return height + spacing;
    }

    private void AlignLines()
    {
        var widest = 0f;
        foreach (var line in _lines)
            widest = Math.Max(widest, line.Area.Width);
        _size = new Vector2(widest, -_lines[^1].Area.Bottom);
        var share = Shares(_align).X;
        if (share == 0)
            return;
        var glyph = 0;
        for (var i = 0; i < _lines.Count; i++)
        {
            var line = _lines[i];
            var shift = (widest - line.Area.Width) * share;
            _lines[i] = line with { Area = line.Area with { X = shift } };
            for (; glyph < _glyphs.Count && _glyphs[glyph].Character < line.End; glyph++)
                _glyphs[glyph] = _glyphs[glyph] with { Position = _glyphs[glyph].Position + new Vector2(shift, 0) };
            for (var picture = 0; picture < _pictures.Count; picture++)
                if (_pictures[picture].LineStart == line.Start)
                    _pictures[picture] = _pictures[picture] with { Area = _pictures[picture].Area with { X = _pictures[picture].Area.X + shift } };
        }
    }

    private int LineOf(int character)
    {
        for (var i = 0; i < _lines.Count - 1; i++)
            if (character < _lines[i + 1].Start)
                return i;
        return _lines.Count - 1;
    }

    /// <summary>Returns the parts of the free space that are to the left of the text and above it.</summary>
    private static (float X, float Y) Shares(TextAlign align) => ((int)align % 3 / 2f, (int)align / 3 / 2f);

    private readonly record struct PlacedPicture(Sprite Sprite, Rect Area, int Character, int LineStart);
}

/// <summary>A glyph on its line. Its origin is on the baseline.</summary>
internal readonly record struct PlacedGlyph(FontFace Face, ushort Glyph, int Character, float Advance, Vector2 Position, TextSpan Span);
