using System.Numerics;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Ui;

/// <summary>A window onto longer content, moved by dragging, by the wheel or by scroll bars.</summary>
[TemplateKind("scroll")]
public sealed class ScrollRect : Component, IBeginDrag, IDrag, IEndDrag, IScroll, ILateUpdate
{
    private const float Elasticity = 0.1f;
    private const float DecelerationRate = 0.06f;

    /// <summary>Less than this is hidden of content that only its padding makes too long.</summary>
    private const float LeastHidden = 12;

    private static readonly List<ScrollRect> Live = [];

    private Vector2 _velocity;
    private Vector2 _dragStart;
    private Vector2 _contentStart;
    private Vector2 _lastPosition;
    private Vector2 _lastSizes;
    private bool _isDragged;
    private bool _isMovingBar;
    private ScrollBar? _horizontalBar;
    private ScrollBar? _verticalBar;

    /// <summary>Raised when the content moved, with the normalised position.</summary>
    public event Action<Vector2>? ValueChanged;

    internal static IReadOnlyList<ScrollRect> All => Live;

    public UiRect Rect => field ??= Object.GetOrAdd<UiRect>();
    public UiRect? Content { get; set; }
    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;

    /// <summary>Whether the content goes on moving after it was let go.</summary>
    public bool Inertia { get; set; } = true;

    /// <summary>Whether the content can be pulled a little beyond its ends. Endless lists have none.</summary>
    public bool IsUnlimited { get; set; }

    /// <summary>Canvas units for a step of the wheel.</summary>
    public float Sensitivity { get; set; } = 50;

    /// <summary>Whether a bar goes away while all of the content is in view.</summary>
    [Authored]
    public bool HidesIdleBars { get; set; }

    public Vector2 Velocity { get => _velocity; set => _velocity = value; }

    public ScrollBar? HorizontalBar
    {
        get => _horizontalBar;
        set => Connect(ref _horizontalBar, value, 0);
    }

    public ScrollBar? VerticalBar
    {
        get => _verticalBar;
        set => Connect(ref _verticalBar, value, 1);
    }

    /// <summary>0 to 1 along each axis; the top and the right end are 1. Content that fits has 0 across and 1 up.</summary>
    public Vector2 NormalizedPosition
    {
        get => new(GetNormalized(0), GetNormalized(1));
        set
        {
            SetNormalized(0, value.X);
            SetNormalized(1, value.Y);
        }
    }

    public void SetNormalized(int axis, float value)
    {
        if (Content == null || float.IsNaN(value))
            return;
        var hidden = GetHidden(axis);
        if (hidden <= 0)
            value = axis;
        var position = Content.AnchoredPosition;
        position[axis] = GetStart(axis) + (axis == 0 ? -value * hidden : (1 - value) * hidden);
        Content.AnchoredPosition = position;
    }

    /// <summary>For new content, which is read from its beginning.</summary>
    public void ScrollToTop()
    {
        Stop();
        SetNormalized(1, 1);
    }

    /// <summary>Whether a finger holds the content.</summary>
    public bool IsDragged => _isDragged;

    public void Stop() => _velocity = Vector2.Zero;

    /// <summary>Whether there is more to be seen along an axis.</summary>
    public bool CanScroll(int axis) => IsActive && Content != null && (axis == 0 ? Horizontal : Vertical) && GetHidden(axis) > LeastHidden;

    /// <summary>Moves the view over the content, x right and y up, and returns how far it went.</summary>
    public float ScrollBy(Vector2 way)
    {
        var before = Content!.AnchoredPosition;
        _velocity = Vector2.Zero;
        Content.AnchoredPosition -= OnlyOpenAxes(way);
        Content.AnchoredPosition -= GetOverrun();
        var moved = Vector2.Distance(before, Content.AnchoredPosition);
        // A list makes the rows that have come into view.
        Notify();
        UiLayout.Rebuild(Content);
        return moved;
    }

    /// <summary>Moves the content just so far that an element in it can be seen.</summary>
    public void Reveal(UiRect element)
    {
        if (Content == null || !element.Object.IsBelow(Content.Object))
            return;
        Span<Vector3> corners = stackalloc Vector3[4];
        element.GetWorldCorners(corners);
        var min = Rect.ToLocal(new Vector2(corners[0].X, corners[0].Y));
        var max = Rect.ToLocal(new Vector2(corners[2].X, corners[2].Y));
        var view = Rect.Rect.Grow(-8);
        var shift = Vector2.Zero;
        for (var axis = 0; axis < 2; axis++)
            if (axis == 0 ? Horizontal : Vertical)
                shift[axis] = min[axis] < view.Min[axis] ? view.Min[axis] - min[axis] : Math.Min(0, view.Max[axis] - max[axis]);
        _velocity = Vector2.Zero;
        Content.AnchoredPosition += shift;
        Content.AnchoredPosition -= GetOverrun();
        Notify();
    }

    public void OnBeginDrag(PointerEvent pointer)
    {
        if (Content == null)
            return;
        _isDragged = true;
        _dragStart = Rect.ToLocal(pointer.PressPosition);
        _contentStart = Content.AnchoredPosition;
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (!_isDragged || Content == null)
            return;
        var position = _contentStart + OnlyOpenAxes(Rect.ToLocal(pointer.Position) - _dragStart);
        Content.AnchoredPosition = position;
        var overrun = GetOverrun();
        for (var axis = 0; axis < 2; axis++)
            if (overrun[axis] != 0)
                position[axis] += Stretch(overrun[axis], Rect.Size[axis]) - overrun[axis];
        Content.AnchoredPosition = position;
    }

    public void OnEndDrag(PointerEvent pointer) => _isDragged = false;

    public void OnScroll(PointerEvent pointer)
    {
        if (Content == null)
            return;
        var steps = new Vector2(-pointer.Scroll.X, -pointer.Scroll.Y);
        if (Horizontal && !Vertical && steps.X == 0)
            steps = new Vector2(-steps.Y, 0);
        _velocity = Vector2.Zero;
        Content.AnchoredPosition += OnlyOpenAxes(steps * Sensitivity);
        Content.AnchoredPosition -= GetOverrun();
    }

    public void LateUpdate()
    {
        if (Content == null)
            return;
        var time = Host.Clock.UnscaledDelta;
        if (_isDragged && time > 0)
        {
            var moved = (Content.AnchoredPosition - _lastPosition) / time;
            _velocity = Inertia ? Vector2.Lerp(_velocity, moved, Math.Min(1, time * 10)) : Vector2.Zero;
        }
        else if (!_isDragged)
        {
            Glide(time);
        }
        Notify();
    }

    protected override void OnEnable() => Live.Add(this);

    protected override void OnDisable()
    {
        Live.Remove(this);
        _isDragged = false;
        _velocity = Vector2.Zero;
    }

    private void Glide(float time)
    {
        var overrun = GetOverrun();
        if (overrun == Vector2.Zero && _velocity == Vector2.Zero)
            return;
        var position = Content!.AnchoredPosition;
        for (var axis = 0; axis < 2; axis++)
        {
            if (overrun[axis] != 0)
            {
                // Springs back to its end.
                position[axis] -= overrun[axis] * (1 - MathF.Exp(-time / Elasticity * 2));
                if (Math.Abs(overrun[axis]) < 0.5f)
                    position[axis] -= GetRest(axis, position[axis]);
                _velocity[axis] = 0;
            }
            else if (Inertia)
            {
                _velocity[axis] *= MathF.Pow(DecelerationRate, time);
                if (Math.Abs(_velocity[axis]) < 1)
                    _velocity[axis] = 0;
                position[axis] += _velocity[axis] * time;
            }
            else
            {
                _velocity[axis] = 0;
            }
        }
        Content.AnchoredPosition = position;
    }

    private void Notify()
    {
        var position = Content!.AnchoredPosition;
        var sizes = Content.Size - Rect.Size;
        if (position == _lastPosition && sizes == _lastSizes)
            return;
        (_lastPosition, _lastSizes) = (position, sizes);
        ShowBars();
        ValueChanged?.Invoke(NormalizedPosition);
    }

    private void ShowBars()
    {
        ShowBar(_horizontalBar, 0);
        ShowBar(_verticalBar, 1);
    }

    private void ShowBar(ScrollBar? bar, int axis)
    {
        if (!bar.IsAlive())
            return;
        bar.VisiblePart = Content!.Size[axis] > 0 ? Rect.Size[axis] / Content.Size[axis] : 1;
        if (HidesIdleBars)
            bar.Object.ActiveSelf = Content.Size[axis] > Rect.Size[axis];
        // Listeners of the bar are called, but the content must not follow the bar that follows it.
        _isMovingBar = true;
        bar.Value = GetNormalized(axis);
        _isMovingBar = false;
    }

    private void Connect(ref ScrollBar? field, ScrollBar? bar, int axis)
    {
        if (field != null)
            field.ValueChanged -= axis == 0 ? FollowHorizontalBar : FollowVerticalBar;
        field = bar;
        if (bar == null)
            return;
        bar.IsVertical = axis == 1;
        bar.ValueChanged += axis == 0 ? FollowHorizontalBar : FollowVerticalBar;
    }

    private void FollowHorizontalBar(float value) => FollowBar(0, value);

    private void FollowVerticalBar(float value) => FollowBar(1, value);

    private void FollowBar(int axis, float value)
    {
        if (_isMovingBar)
            return;
        Stop();
        SetNormalized(axis, value);
    }

    private Vector2 OnlyOpenAxes(Vector2 move) => new(Horizontal ? move.X : 0, Vertical ? move.Y : 0);

    private float GetHidden(int axis) => Content!.Size[axis] - Rect.Size[axis];

    /// <summary>The anchored position at which the content shows its start: its left or upper end.</summary>
    private float GetStart(int axis)
    {
        var content = Content!;
        var anchor = content.AnchorMin[axis] + (content.AnchorMax[axis] - content.AnchorMin[axis]) * content.Pivot[axis];
        return axis == 0
            ? content.Pivot.X * content.Width - anchor * Rect.Width
            : (1 - anchor) * Rect.Height - (1 - content.Pivot.Y) * content.Height;
    }

    private float GetNormalized(int axis)
    {
        if (Content == null || GetHidden(axis) <= 0)
            return axis;
        var moved = Content.AnchoredPosition[axis] - GetStart(axis);
        return axis == 0 ? -moved / GetHidden(axis) : 1 - moved / GetHidden(axis);
    }

    /// <summary>How far the content lies beyond where it should end.</summary>
    private Vector2 GetOverrun() => IsUnlimited || Content == null
        ? Vector2.Zero
        : new Vector2(Horizontal ? GetRest(0, Content.AnchoredPosition.X) : 0, Vertical ? GetRest(1, Content.AnchoredPosition.Y) : 0);

    private float GetRest(int axis, float position)
    {
        var moved = position - GetStart(axis);
        var hidden = Math.Max(0, GetHidden(axis));
        return axis == 0 ? moved - Math.Clamp(moved, -hidden, 0) : moved - Math.Clamp(moved, 0, hidden);
    }

    /// <summary>The further it is pulled, the less it follows.</summary>
    private static float Stretch(float overrun, float viewSize) =>
        viewSize <= 0 ? 0 : (1 - 1 / (Math.Abs(overrun) * 0.55f / viewSize + 1)) * viewSize * Math.Sign(overrun);
}
