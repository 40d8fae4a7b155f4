using System.Numerics;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Ui;

/// <summary>Shows a part of longer content. The player moves it by dragging, with the mouse wheel or with scroll bars.</summary>
[TemplateKind("scroll")]
public sealed class ScrollRect : Component, IBeginDrag, IDrag, IEndDrag, IScroll, ILateUpdate
{
    private const float Elasticity = 0.1f;
    private const float DecelerationRate = 0.06f;

    /// <summary>If less than this is hidden, the content counts as fitting, because only its padding is too long.</summary>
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

    /// <summary>Raised with the normalised position when the content has moved.</summary>
    public event Action<Vector2>? ValueChanged;

    internal static IReadOnlyList<ScrollRect> All => Live;

    public UiRect Rect => field ??= Object.GetOrAdd<UiRect>();
    public UiRect? Content { get; set; }
    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;

    /// <summary>Whether the content continues to move after the player has released it.</summary>
    public bool Inertia { get; set; } = true;

    /// <summary>
    /// Whether the content has no ends, as in endless lists. Otherwise the player can pull it only slightly beyond its ends.
    /// </summary>
    public bool IsUnlimited { get; set; }

    /// <summary>The number of canvas units for each step of the mouse wheel.</summary>
    public float Sensitivity { get; set; } = 50;

    /// <summary>Whether a scroll bar disappears while the whole content is visible.</summary>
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

    /// <summary>
    /// The position from 0 to 1 on each axis. 1 is the right end and the top. For content that fits, it is 0 horizontally and 1 vertically.
    /// </summary>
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

    /// <summary>For new content, which the player reads from its beginning.</summary>
    public void ScrollToTop()
    {
        Stop();
        SetNormalized(1, 1);
    }

    /// <summary>Whether the player is dragging the content.</summary>
    public bool IsDragged => _isDragged;

    public void Stop() => _velocity = Vector2.Zero;

    /// <summary>Returns whether a part of the content is hidden along this axis.</summary>
    public bool CanScroll(int axis) => IsActive && Content != null && (axis == 0 ? Horizontal : Vertical) && GetHidden(axis) > LeastHidden;

    /// <summary>
    /// Moves the visible area over the content, and returns the distance that it has moved. The x axis points to the right and the y axis
    /// upwards.
    /// </summary>
    public float ScrollBy(Vector2 way)
    {
        var before = Content!.AnchoredPosition;
        _velocity = Vector2.Zero;
        Content.AnchoredPosition -= OnlyOpenAxes(way);
        Content.AnchoredPosition -= GetOverrun();
        var moved = Vector2.Distance(before, Content.AnchoredPosition);
        // Lists create the rows that have become visible.
        Notify();
        UiLayout.Rebuild(Content);
        return moved;
    }

    /// <summary>Scrolls only as far as necessary to make an element of the content visible.</summary>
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
        // The usual wheel also moves a row sideways, but not one inside a page that it can move.
        if (Horizontal && !Vertical && steps.X == 0 && Object.Parent?.FindAbove<ScrollRect>()?.CanScroll(1) != true)
            steps = new Vector2(-steps.Y, 0);
        // At its end, a list inside a page leaves the wheel to the page.
        if (ScrollBy(-steps * Sensitivity) < 0.5f)
            EventSystem.SendUp<IScroll>(Object.Parent, pointer, static (handler, at) => handler.OnScroll(at));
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
                // The content moves back to its end.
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
        // The bar still notifies its listeners. This flag prevents the content from following the bar.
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

    /// <summary>Returns the anchored position at which the left or upper end of the content is visible.</summary>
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

    /// <summary>Returns how far the content is beyond its ends.</summary>
    private Vector2 GetOverrun() => IsUnlimited || Content == null
        ? Vector2.Zero
        : new Vector2(Horizontal ? GetRest(0, Content.AnchoredPosition.X) : 0, Vertical ? GetRest(1, Content.AnchoredPosition.Y) : 0);

    private float GetRest(int axis, float position)
    {
        var moved = position - GetStart(axis);
        var hidden = Math.Max(0, GetHidden(axis));
        return axis == 0 ? moved - Math.Clamp(moved, -hidden, 0) : moved - Math.Clamp(moved, 0, hidden);
    }

    /// <summary>The farther the player pulls the content beyond its end, the less it follows.</summary>
    private static float Stretch(float overrun, float viewSize) =>
        viewSize <= 0 ? 0 : (1 - 1 / (Math.Abs(overrun) * 0.55f / viewSize + 1)) * viewSize * Math.Sign(overrun);
}
