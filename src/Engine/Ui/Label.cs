using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Engine.Text;
using UnicodeCategory = System.Globalization.UnicodeCategory;

namespace Kiv.Engine.Ui;

public enum TextOverflow
{
    /// <summary>The text continues beyond the rectangle.</summary>
    None,

    /// <summary>The text becomes smaller, then uses two lines if there is room, and is finally cut with an ellipsis.</summary>
    Fit,

    /// <summary>The text is cut with an ellipsis.</summary>
    Dots,
}

/// <summary>Shows a text.</summary>
[TemplateKind("text")]
public class Label : Graphic, ILayoutSource
{
    /// <summary>The smallest factor for the size of a text that has to fit into its rectangle.</summary>
    private const float SmallestFit = 0.8f;
    private const float SmallestOfTwoLines = 0.6f;

    /// <summary>Longer texts are sentences. Chinese and Thai ones have no spaces either.</summary>
    private const int LongestName = 16;

    private readonly TextLayout _layout = new() { Align = TextAlign.Left };
    private string _text = "";
    private TextStyle _style = new() { Color = Color.White };
    private bool _wraps;
    private TextOverflow _overflow;
    private bool _isStale = true;
    private Vector2 _laidOutFor;

    public virtual string Text
    {
        get => _text;
        set
        {
            value ??= "";
            if (_text == value)
                return;
            _text = value;
            Invalidate();
        }
    }

    /// <summary>The size, weight, outline and so on. The colour of the letters is <see cref="Graphic.Color"/>.</summary>
    public TextStyle Style
    {
        get => _style;
        set
        {
            if (_style == value)
                return;
            _style = value;
            Invalidate();
        }
    }

    [Authored("size")]
    public float FontSize { get => _style.Size; set => Style = _style with { Size = value }; }

    [Authored]
    public FontWeight Weight { get => _style.Weight; set => Style = _style with { Weight = value }; }

    /// <summary>Replaces the game's usual fonts for the letters that it has.</summary>
    public FontFile? Font { get => _style.Font; set => Style = _style with { Font = value }; }

    /// <summary>The colour at the bottom of the letters, for a gradient.</summary>
    [Authored("lower")]
    public Color? LowerColor { get => _style.LowerColor; set => Style = _style with { LowerColor = value }; }

    [Authored("across")]
    public bool IsGradientAcross { get => _style.IsGradientAcross; set => Style = _style with { IsGradientAcross = value }; }

    [Authored]
    public float GradientOffset { get => _style.GradientOffset; set => Style = _style with { GradientOffset = value }; }

    [Authored]
    public float Outline { get => _style.Outline; set => Style = _style with { Outline = value }; }

    [Authored]
    public Color OutlineColor { get => _style.OutlineColor; set => Style = _style with { OutlineColor = value }; }

    [Authored]
    public Vector2 Shadow { get => _style.Shadow; set => Style = _style with { Shadow = value }; }

    [Authored]
    public Color ShadowColor { get => _style.ShadowColor; set => Style = _style with { ShadowColor = value }; }

    /// <summary>Makes the letters thicker.</summary>
    [Authored]
    public float Stroke { get => _style.Stroke; set => Style = _style with { Stroke = value }; }

    [Authored("spacing")]
    public float LetterSpacing { get => _style.LetterSpacing; set => Style = _style with { LetterSpacing = value }; }

    [Authored("lines")]
    public float LineSpacing { get => _style.LineSpacing; set => Style = _style with { LineSpacing = value }; }

    [Authored("text-align")]
    public TextAlign Align
    {
        get => _layout.Align;
        set => _layout.Align = value;
    }

    [Authored("wrap")]
    public bool Wraps
    {
        get => _wraps;
        set
        {
            _wraps = value;
            Invalidate();
        }
    }

    /// <summary>Whether the lines are about equally long, so that no single word stands on the last one.</summary>
    [Authored("even")]
    public bool IsEven { get => _layout.IsEven; set => _layout.IsEven = value; }

    /// <summary>The largest width that a text with several lines asks for in a layout. 0 means no limit.</summary>
    [Authored]
    public float Widest { get; set; }

    [Authored]
    public TextOverflow Overflow
    {
        get => _overflow;
        set
        {
            _overflow = value;
            Invalidate();
        }
    }

    /// <summary>Whether tags such as &lt;b&gt; change the look of the text.</summary>
    [Authored("rich")]
    public bool RichText { get => _layout.Markup; set => _layout.Markup = value; }

    /// <summary>
    /// The number of visible characters, for a text that appears letter by letter. The lines are those of the whole text.
    /// </summary>
    public int Revealed { get => _layout.Revealed; set => _layout.Revealed = value; }

    /// <summary>Finds the pictures that the text names.</summary>
    public Func<string, Sprite?>? Pictures { get => _layout.Pictures; set => _layout.Pictures = value; }

    protected float PictureScale { get => _layout.PictureScale; set => _layout.PictureScale = value; }

    protected float PictureBaseline { get => _layout.PictureBaseline; set => _layout.PictureBaseline = value; }

    /// <summary>Whether the end of the text was replaced by an ellipsis.</summary>
    public bool IsCut => GetLayout().Text != _text;

    /// <summary>The area that the letters cover, in the element's own coordinates.</summary>
    public Rect TextArea
    {
        get
        {
            var layout = GetLayout();
            var corner = layout.PlaceIn(Rect.Rect);
            return new Rect(corner.X, corner.Y - layout.Size.Y, layout.Size.X, layout.Size.Y);
        }
    }

    /// <summary>Returns the current layout of the text, which contains the positions of cursors and links.</summary>
    public TextLayout GetLayout()
    {
        if (_isStale || _laidOutFor != Rect.Size)
            LayOut();
        return _layout;
    }

    public LayoutSize Measure(int axis)
    {
        // Measures the text at its full size. It only becomes smaller if the layout has no room for that.
        _isStale = true;
        (_layout.Text, _layout.Style) = (_text, GetStyle());
        _layout.Width = !_wraps ? null : axis == 1 ? Rect.Width : Widest > 0 ? Widest : null;
        var size = _text.Length == 0 && axis == 0 ? 0 : MathF.Ceiling(_layout.Size[axis]);
        return new LayoutSize(axis == 0 && (_wraps || _overflow != TextOverflow.None) ? 0 : size, size, 0);
    }

    protected internal override void Draw(Renderer2D renderer, SortKey sort, float alpha)
    {
        if (_text.Length == 0 || Color.A <= 0 || alpha <= 0)
            return;
        var layout = GetLayout();
        if (layout.Style.Color != Color)
            layout.Style = layout.Style with { Color = Color };
        layout.Draw(renderer, Rect.Rect, Transform.World.Flat(), sort, new Color(1, 1, 1, alpha));
    }

    /// <summary>Call this when the text or its look has changed.</summary>
    protected void Invalidate()
    {
        _isStale = true;
        if (Object != null && IsActive)
            UiLayout.MarkDirty(Rect);
    }

    /// <summary>PERF: returns the same object while nothing changes, so that the layout doesn't calculate the lines again.</summary>
    private TextStyle GetStyle() => _style.Color == Color ? _style : _style = _style with { Color = Color };

    private void LayOut()
    {
        _isStale = false;
        _laidOutFor = Rect.Size;
        var width = Rect.Width;
        (_layout.Text, _layout.Style, _layout.Width) = (_text, GetStyle(), _wraps ? width : null);
        if (_overflow == TextOverflow.None || width <= 0 || _text.Length == 0)
            return;
        if (_overflow == TextOverflow.Fit)
            Shrink(width);
        if (IsTooLarge(width))
            Cut(width);
    }

    /// <summary>A text may be slightly too high, because cutting words would be worse.</summary>
    private bool IsTooLarge(float width) => _layout.Size.X > width + 0.5f
        || _wraps && Rect.Height > 0 && _layout.Lines.Count > 1 && _layout.Size.Y > Rect.Height + _layout.Size.Y / _layout.Lines.Count / 2;

    private void Shrink(float width)
    {
        if (Fits(width))
            return;
        if (_wraps)
        {
            // Tries several sizes, because a slightly smaller text may need one line less.
            for (var percent = 95; percent >= 100 * SmallestFit && !Fits(width); percent -= 5)
                SetScale(percent / 100f);
            return;
        }
        // A player's name is a single word, so it stays on one line. So does a number, such as the player's money.
        var isName = _text.Length <= LongestName && !_text.Contains(' ') && (!RichText || _text.All(char.IsAsciiDigit));
        var scale = Math.Max(isName ? SmallestOfTwoLines : SmallestFit, width / _layout.Size.X);
        SetScale(scale);
        if (isName || Fits(width))
            return;
        // Uses two lines if there is room, and makes the text even smaller if necessary. Then it may also fit into one line.
        _layout.Width = width;
        for (scale = SmallestFit; scale >= SmallestOfTwoLines; scale -= 0.05f)
        {
            SetScale(scale);
            if (_layout.Lines.Count <= 2 && _layout.Size.Y <= Rect.Height * 1.05f && _layout.Size.X <= width + 0.5f)
                return;
        }
        SetScale(SmallestFit);
        _layout.Width = null;
    }

    private bool Fits(float width) => _layout.Size.X <= width + 0.5f && (!_wraps || _layout.Size.Y <= Rect.Height + 0.5f);

    private void SetScale(float scale) => _layout.Style = _layout.Style with
    {
        Size = _style.Size * scale, Outline = _style.Outline * scale, Stroke = _style.Stroke * scale,
    };

    private void Cut(float width)
    {
        var (fits, tooLong) = (0, _text.Length);
        while (tooLong - fits > 1)
        {
            var middle = (fits + tooLong) / 2;
            _layout.Text = CutAt(middle);
            if (IsTooLarge(width))
                tooLong = middle;
            else
                fits = middle;
        }
        _layout.Text = CutAt(fits);
    }

    /// <summary>Doesn't cut inside a tag, or between a letter and its marks.</summary>
    private string CutAt(int place)
    {
        if (RichText && place > 0 && _text.LastIndexOf('<', place - 1) is >= 0 and var tag && _text.IndexOf('>', tag) >= place)
            place = tag;
        while (place > 0 && place < _text.Length && (char.IsLowSurrogate(_text[place])
            || char.GetUnicodeCategory(_text[place]) is UnicodeCategory.NonSpacingMark or UnicodeCategory.SpacingCombiningMark))
            place--;
        return string.Concat(_text.AsSpan(0, place).TrimEnd(), "…");
    }
}
