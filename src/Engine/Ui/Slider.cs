using System.Numerics;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Ui;

public enum SlideDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom }

/// <summary>A value between two ends, shown by a fill and a handle. The player changes it by dragging or with the arrow keys.</summary>
public class Slider : Selectable, IDrag, IMove
{
    private float _min;
    private float _max = 1;
    private float _value;
    private UiRect? _fill;
    private UiRect? _handle;

    /// <summary>Raised after every change, including changes by code.</summary>
    public event Action<float>? ValueChanged;

    [Authored]
    public SlideDirection Direction { get; set; }
    [Authored("whole")]
    public bool WholeNumbers { get; set; }
    [Authored("min")]
    public float MinValue { get => _min; set => SetRange(value, _max); }
    [Authored("max")]
    public float MaxValue { get => _max; set => SetRange(_min, value); }

    /// <summary>The fill. It reaches from the start of its parent to the value.</summary>
    [Authored]
    public UiRect? FillRect
    {
        get => _fill;
        set
        {
            _fill = value;
            ShowValue();
        }
    }

    public override UiRect FocusRect => HandleRect ?? Rect;

    /// <summary>The handle. Its position inside its parent shows the value.</summary>
    [Authored]
    public UiRect? HandleRect
    {
        get => _handle;
        set
        {
            _handle = value;
            ShowValue();
        }
    }

    [Authored]
    public virtual float Value
    {
        get => WholeNumbers ? MathF.Round(_value) : _value;
        set => SetValue(value, notify: true);
    }

    public float NormalizedValue
    {
        get => _max == _min ? 0 : Math.Clamp((Value - _min) / (_max - _min), 0, 1);
        set => Value = _min + (_max - _min) * value;
    }

    protected float StoredValue => _value;

    private int Axis => Direction is SlideDirection.LeftToRight or SlideDirection.RightToLeft ? 0 : 1;
    private bool IsReversed => Direction is SlideDirection.RightToLeft or SlideDirection.TopToBottom;

    public void SetValue(float value, bool notify)
    {
        value = Math.Clamp(value, Math.Min(_min, _max), Math.Max(_min, _max));
        if (WholeNumbers)
            value = MathF.Round(value);
        if (_value == value)
            return;
        _value = value;
        ShowValue();
        if (notify)
            ValueChanged?.Invoke(Value);
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        Follow(pointer);
    }

    public void OnDrag(PointerEvent pointer) => Follow(pointer);

    public bool Takes(Vector2 direction) => direction[Axis] != 0;

    public void OnMove(Vector2 direction) => Value += (IsReversed ? -1 : 1) * direction[Axis] * (WholeNumbers ? 1 : (_max - _min) / 20);

    protected override void OnCreate()
    {
        base.OnCreate();
        ShowValue();
    }

    private void SetRange(float min, float max)
    {
        (_min, _max) = (min, max);
        SetValue(_value, notify: true);
        ShowValue();
    }

    private void Follow(PointerEvent pointer)
    {
        var track = _handle?.Parent ?? _fill?.Parent ?? Rect;
        if (!Interactable || track.Size[Axis] <= 0)
            return;
        var at = (track.ToLocal(pointer.Position) - track.Rect.Min) / track.Size;
        NormalizedValue = Math.Clamp(IsReversed ? 1 - at[Axis] : at[Axis], 0, 1);
    }

    private void ShowValue()
    {
        var at = IsReversed ? 1 - NormalizedValue : NormalizedValue;
        if (_fill != null)
        {
            var (min, max) = (_fill.AnchorMin, _fill.AnchorMax);
            min[Axis] = IsReversed ? at : 0;
            max[Axis] = IsReversed ? 1 : at;
            (_fill.AnchorMin, _fill.AnchorMax) = (min, max);
        }
        if (_handle != null)
        {
            var (min, max) = (_handle.AnchorMin, _handle.AnchorMax);
            min[Axis] = max[Axis] = at;
            (_handle.AnchorMin, _handle.AnchorMax) = (min, max);
        }
    }
}

/// <summary>Shows which part of a long content is visible, and scrolls it. A value of 1 means the top.</summary>
public class ScrollBar : Selectable, IBeginDrag, IDrag
{
    private float _value;
    private float _visiblePart = 1;
    private float _grabbed;

    /// <summary>With keys, the player scrolls by moving the focus, so the bar itself never gets the focus.</summary>
    public ScrollBar() => TakesFocus = false;

    public event Action<float>? ValueChanged;

    [Authored("vertical")]
    public bool IsVertical { get; set; } = true;

    /// <summary>The handle. Its length inside its parent shows how much of the content is visible.</summary>
    [Authored]
    public UiRect? HandleRect { get; set; }

    public override UiRect FocusRect => HandleRect ?? Rect;

    [Authored]
    public float Value
    {
        get => _value;
        set
        {
            if (!SetValue(value))
                return;
            ValueChanged?.Invoke(_value);
        }
    }

    [Authored("part")]
    public float VisiblePart
    {
        get => _visiblePart;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (_visiblePart == value)
                return;
            _visiblePart = value;
            ShowValue();
        }
    }

    private int Axis => IsVertical ? 1 : 0;

    /// <summary>Moves the handle without raising an event. Returns whether the value has changed.</summary>
    public bool SetValue(float value)
    {
        value = float.IsNaN(value) ? 0 : Math.Clamp(value, 0, 1);
        if (_value == value)
            return false;
        _value = value;
        ShowValue();
        return true;
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (HandleRect == null)
            return;
        // A press beside the handle moves the handle there. A press on the handle keeps the handle in its place.
        _grabbed = HandleRect.ContainsWorld(pointer.Position)
            ? (HandleRect.ToLocal(pointer.Position) - HandleRect.Rect.Min)[Axis]
            : HandleRect.Size[Axis] / 2;
        Follow(pointer);
    }

    public void OnBeginDrag(PointerEvent pointer) => Follow(pointer);

    public void OnDrag(PointerEvent pointer) => Follow(pointer);

    protected override void OnCreate()
    {
        base.OnCreate();
        ShowValue();
    }

    private void Follow(PointerEvent pointer)
    {
        if (HandleRect?.Parent is not { } track || !Interactable)
            return;
        var room = track.Size[Axis] - HandleRect.Size[Axis];
        if (room > 0)
            Value = ((track.ToLocal(pointer.Position) - track.Rect.Min)[Axis] - _grabbed) / room;
    }

    private void ShowValue()
    {
        if (HandleRect == null)
            return;
        // The handle never becomes too short for the player to grab it.
        var track = HandleRect.Parent?.Size[Axis] ?? 0;
        var part = track > 0 ? Math.Clamp(Math.Max(_visiblePart, 24 / track), 0, 1) : _visiblePart;
        var (min, max) = (HandleRect.AnchorMin, HandleRect.AnchorMax);
        min[Axis] = _value * (1 - part);
        max[Axis] = min[Axis] + part;
        (HandleRect.AnchorMin, HandleRect.AnchorMax) = (min, max);
    }
}
