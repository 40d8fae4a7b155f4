/*
 * Collects the tokens about size, place, margin and alignment of one template element and turns
 * them into settings of its UiRect. Read takes one token at a time and only stores values, a later
 * token replacing an earlier one of the same kind. Apply changes none of them and picks one of
 * three ways: wishes that a parent group takes into account, filling the parent, or a point with a
 * size.
 */
using System.Globalization;
using System.Numerics;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>The position and size of an element, as its line in the template describes them.</summary>
internal sealed class LayoutSpec
{
    /// <summary>
    /// Fractions of the parent, counted from its bottom left corner, so 'top' has a Y of 1.
    /// </summary>
    private static readonly Dictionary<string, Vector2> Points = new()
    {
        ["top-left"] = new(0, 1), ["top"] = new(0.5f, 1), ["top-right"] = new(1, 1),
        ["left"] = new(0, 0.5f), ["center"] = new(0.5f), ["right"] = new(1, 0.5f),
        ["bottom-left"] = new(0, 0), ["bottom"] = new(0.5f, 0), ["bottom-right"] = new(1, 0),
    };

    private float? _width;
    private float? _height;
    private float? _grow;
    private Padding? _fill;
    private Vector2? _point;
    private Vector2 _offset;
    private Vector2? _pivot;
    private LayoutAlign _align;

    /// <summary>
    /// With w=200 alone this is 200x0. The zero marks a direction that Apply leaves to ContentFit.
    /// </summary>
    public Vector2? Size => _width != null || _height != null ? new Vector2(_width ?? 0, _height ?? 0) : null;

    /// <summary>Reads a token about position or size. Returns false for any other token.</summary>
    public bool Read(TemplateToken token, Func<string, Type, object> convert)
    {
        switch (token)
        {
            case { Type: TokenType.Size }:
                var x = token.Name.IndexOf('x');
                (_width, _height) = (Number(token.Name[..x]), Number(token.Name[(x + 1)..]));
                return true;
            case { Type: TokenType.Word, Name: "grow" }:
                _grow = 1;
                return true;
            case { Type: TokenType.Word, Name: "fill" }:
                _fill = default(Padding);
                return true;
            // Only attributes carry a value, so no other token may reach the switch below.
            case { Type: not TokenType.Attribute }:
                return false;
        }
        switch (token.Name)
        {
            case "w":
                _width = Number(token.Value);
                return true;
            case "h":
                _height = Number(token.Value);
                return true;
            case "grow":
                _grow = Number(token.Value);
                return true;
            case "fill":
                _fill = (Padding)convert(token.Value, typeof(Padding));
                return true;
            case "at":
                ReadPlace(token.Value);
                return true;
            case "pivot":
                _pivot = (Vector2)convert(token.Value, typeof(Vector2));
                return true;
            case "align":
                _align = (LayoutAlign)convert(token.Value, typeof(LayoutAlign));
                return true;
            default:
                return false;
        }
    }

    /// <param name="isInGroup">Whether the parent is a row, column or grid.</param>
    public void Apply(SceneObject sceneObject, UiRect rect, bool isInGroup)
    {
        // An 'at' or 'fill' takes the element out of the arrangement of its group. A size alone
        // doesn't.
        var places = _point != null || _fill != null;
        if (isInGroup && !places)
        {
            if (_width != null || _height != null || _grow != null || _align != LayoutAlign.Auto)
                SetWishes(sceneObject.Add<LayoutElement>());
            return;
        }
        // The element is still a child of the group, which would otherwise arrange it and override
        // its place.
        if (isInGroup)
            sceneObject.Add<LayoutElement>().IgnoresLayout = true;
        if (_fill is { } margin)
        {
            FillParent(rect, margin);
            return;
        }
        // An element without position and size covers its parent.
        if (_point == null && Size == null)
        {
            rect.Fill();
            return;
        }
        // A size without 'at' puts the element in the middle of its parent.
        var point = _point ?? new Vector2(0.5f);
        rect.At(point, GetOffset(point), Size ?? Vector2.Zero);
        if (_pivot is { } pivot)
            rect.Pivot = pivot;
        if (_width != null && _height != null)
            return;
        // The content decides each direction that has no size: w=200 alone keeps the width and
        // fits the height.
        var fit = sceneObject.Add<ContentFit>();
        (fit.FitsWidth, fit.FitsHeight) = (_width == null, _height == null);
    }

    private void SetWishes(LayoutElement wishes)
    {
        (wishes.PreferredWidth, wishes.PreferredHeight) = (_width ?? -1, _height ?? -1);
        // One number serves both directions. Without 'grow', LayoutElement keeps its own flexible
        // values.
        if (_grow is { } grow)
            (wishes.FlexibleWidth, wishes.FlexibleHeight) = (grow, grow);
        wishes.Align = _align;
    }

    private void FillParent(UiRect rect, Padding margin)
    {
        (rect.AnchorMin, rect.AnchorMax) = (Vector2.Zero, Vector2.One);
        // The second offset counts from the top right corner, so the margins there are negative:
        // fill=24 gives 24,24 and -24,-24.
        rect.SetOffsets(new Vector2(margin.Left, margin.Bottom), new Vector2(-margin.Right, -margin.Top));
        // If the template gives a width or height, the element fills its parent only in the other direction.
        if (_width is { } width)
            Pin(rect, 0, width);
        if (_height is { } height)
            Pin(rect, 1, height);
    }

    /// <summary>
    /// Replaces the stretching along one axis (0 is X, 1 is Y) with a fixed size at the chosen
    /// point. For 'fill h=60 at=top+0,8', both anchors and the pivot get Y 1, the height becomes 60
    /// and the position -8, while X still stretches.
    /// </summary>
    private void Pin(UiRect rect, int axis, float size)
    {
        var point = _point ?? new Vector2(0.5f);
        // The vectors are values: setting an axis on what a property returns would change only a
        // copy. So they are read, changed and written back whole.
        var min = rect.AnchorMin;
        var max = rect.AnchorMax;
        var pivot = rect.Pivot;
        var sizeDelta = rect.SizeDelta;
        var position = rect.AnchoredPosition;
        min[axis] = max[axis] = pivot[axis] = point[axis];
        (sizeDelta[axis], position[axis]) = (size, GetOffset(point)[axis]);
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (min, max, pivot);
        (rect.SizeDelta, rect.AnchoredPosition) = (sizeDelta, position);
    }

    /// <summary>From an edge, offsets count inwards. From the middle, they count to the right and down.</summary>
    private Vector2 GetOffset(Vector2 point) => new(point.X == 1 ? -_offset.X : _offset.X, point.Y == 0 ? _offset.Y : -_offset.Y);

    /// <summary>
    /// For 'top-right+8,4' the point is 1,1 and the offset 8,4, which GetOffset later turns into
    /// -8,-4. An unknown name, or anything but two numbers after the plus, throws a
    /// FormatException.
    /// </summary>
    private void ReadPlace(string text)
    {
        var plus = text.IndexOf('+');
        var name = plus < 0 ? text : text[..plus];
        _point = Points.TryGetValue(name, out var point) ? point
            : throw new FormatException($"'{name}' is none of {string.Join(", ", Points.Keys)}");
        if (plus >= 0)
            _offset = text[(plus + 1)..].Split(',') is [var x, var y] ? new Vector2(Number(x), Number(y))
                : throw new FormatException($"'{text}' should be like {name}+8,-4");
    }

    /// <summary>
    /// The invariant culture reads '0.5' the same way on a computer whose language writes a decimal
    /// comma.
    /// </summary>
    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
