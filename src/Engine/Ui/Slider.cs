using System.Numerics;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Ui;

public enum SlideDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom }

/// <summary>A value between two ends, shown by a fill and a handle and moved by dragging or by direction keys.</summary>
public class Slider : Selectable, IDrag, IMove
{
    private float _min;
    private float _max = 1;
    private float _value;
    private UiRect? _fill;
    private UiRect? _handle;

    /// <summary>Raised after every change, also when code makes it.</summary>
    public event Action<float>? ValueChanged;

    [Authored]
    public SlideDirection Direction { get; set; }
    [Authored("whole")]
    public bool WholeNumbers { get; set; }
    [Authored("min")]
    public float MinValue { get => _min; set => SetRange(value, _max); }
    [Authored("max")]
    public float MaxValue { get => _max; set => SetRange(_min, value); }

    /// <summary>Grows from its start to the value, inside its parent.</summary>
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

    /// <summary>Stands at the value, inside its parent.</summary>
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

/// <summary>Shows which part of something long is seen, and moves it. 1 is the top.</summary>
public class ScrollBar : Selectable, IBeginDrag, IDrag
{
    private float _value;
    private float _visiblePart = 1;
    private float _grabbed;

    /// <summary>Keys scroll by moving the focus.</summary>
    public ScrollBar() => TakesFocus = false;

    public event Action<float>? ValueChanged;

    [Authored("vertical")]
    public bool IsVertical { get; set; } = true;

    /// <summary>Lies in a track and takes the visible part of it.</summary>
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

    /// <summary>Moves the handle without telling anybody.</summary>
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
        // Pressing the track brings the handle there; pressing the handle keeps it where it was grabbed.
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
        // A handle stays long enough to be grabbed.
        var track = HandleRect.Parent?.Size[Axis] ?? 0;
        var part = track > 0 ? Math.Clamp(Math.Max(_visiblePart, 24 / track), 0, 1) : _visiblePart;
        var (min, max) = (HandleRect.AnchorMin, HandleRect.AnchorMax);
        min[Axis] = _value * (1 - part);
        max[Axis] = min[Axis] + part;
        (HandleRect.AnchorMin, HandleRect.AnchorMax) = (min, max);
    }
}
