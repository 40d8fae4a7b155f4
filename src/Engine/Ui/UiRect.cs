using System.Numerics;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Ui;

/// <summary>
/// Place and size of an interface element. Its edges hang on two anchors, given as parts of the parent's rectangle:
/// where they coincide <see cref="SizeDelta"/> is the size, where they lie apart the element grows with its parent.
/// </summary>
public sealed class UiRect : Component, IPlaceInTree
{
    private static readonly Vector2 Half = new(0.5f);
    private Vector2 _anchorMin = Half;
    private Vector2 _anchorMax = Half;
    private Vector2 _pivot = Half;
    private Vector2 _anchoredPosition;
    private Vector2 _sizeDelta;
    private Vector2 _shift;
    private Vector2 _size;

    /// <summary>Raised after the size changed, however it came to that.</summary>
    public event Action? SizeChanged;

    public Vector2 AnchorMin { get => _anchorMin; set => Change(ref _anchorMin, value); }
    public Vector2 AnchorMax { get => _anchorMax; set => Change(ref _anchorMax, value); }

    /// <summary>The point that position, turn and scale refer to, as a part of the own size.</summary>
    public Vector2 Pivot { get => _pivot; set => Change(ref _pivot, value); }

    /// <summary>From the point between the anchors that the pivot selects to the pivot.</summary>
    public Vector2 AnchoredPosition { get => _anchoredPosition; set => Change(ref _anchoredPosition, value); }

    /// <summary>Shows the element elsewhere without changing its place, for motions on top of any layout.</summary>
    public Vector2 Shift { get => _shift; set => Change(ref _shift, value); }

    /// <summary>How much larger the element is than the rectangle between its anchors.</summary>
    public Vector2 SizeDelta { get => _sizeDelta; set => Change(ref _sizeDelta, value); }

    /// <summary>From the lower left anchor to the lower left corner.</summary>
    public Vector2 OffsetMin
    {
        get => _anchoredPosition - _sizeDelta * _pivot;
        set => SetOffsets(value, OffsetMax);
    }

    /// <summary>From the upper right anchor to the upper right corner.</summary>
    public Vector2 OffsetMax
    {
        get => _anchoredPosition + _sizeDelta * (Vector2.One - _pivot);
        set => SetOffsets(OffsetMin, value);
    }

    public Vector2 Size => _size;
    public float Width => _size.X;
    public float Height => _size.Y;

    /// <summary>In the element's own space, whose origin is the pivot.</summary>
    public Rect Rect => new(-_pivot.X * _size.X, -_pivot.Y * _size.Y, _size.X, _size.Y);

    public UiRect? Parent => Object.Parent?.Get<UiRect>();

    /// <summary>The pivot's place in the parent's space.</summary>
    public Vector3 LocalPosition
    {
        get => Transform.Position;
        set
        {
            Transform.Position = value with { X = Transform.Position.X, Y = Transform.Position.Y };
            AnchoredPosition = new Vector2(value.X, value.Y) - _shift - GetAnchorPoint();
        }
    }

    public Vector3 WorldPosition
    {
        get => Transform.WorldPosition;
        set
        {
            Transform.WorldPosition = value;
            _anchoredPosition = new Vector2(Transform.Position.X, Transform.Position.Y) - _shift - GetAnchorPoint();
        }
    }

    internal LayoutMemory Layout;

    public static UiRect Create(string name, SceneObject? parent, bool active = true) =>
        new SceneObject(name, parent, active).Add<UiRect>();

    public void SetOffsets(Vector2 min, Vector2 max)
    {
        _sizeDelta = max - min;
        _anchoredPosition = min + _sizeDelta * _pivot;
        Refresh();
    }

    /// <summary>Covers the parent, but for the given distance at each side.</summary>
    public UiRect Fill(float margin = 0)
    {
        (_anchorMin, _anchorMax) = (Vector2.Zero, Vector2.One);
        SetOffsets(new Vector2(margin), new Vector2(-margin));
        return this;
    }

    /// <summary>Hangs the element with a point of its own on the same point of its parent.</summary>
    /// <param name="point">(0, 0) is the lower left corner, (1, 1) the upper right one.</param>
    public UiRect At(Vector2 point, Vector2 offset, Vector2 size)
    {
        _anchorMin = _anchorMax = _pivot = point;
        (_anchoredPosition, _sizeDelta) = (offset, size);
        Refresh();
        return this;
    }

    /// <summary>Sets the size along one axis (0 is x), whatever the anchors are.</summary>
    public void SetSize(int axis, float size)
    {
        var between = (_anchorMax[axis] - _anchorMin[axis]) * (Parent?.Size[axis] ?? 0);
        var sizeDelta = _sizeDelta;
        sizeDelta[axis] = size - between;
        SizeDelta = sizeDelta;
    }

    public void SetSize(Vector2 size)
    {
        SetSize(0, size.X);
        SetSize(1, size.Y);
    }

    /// <summary>Lower left, upper left, upper right, lower right.</summary>
    public void GetWorldCorners(Span<Vector3> corners)
    {
        var rect = Rect;
        var world = Transform.World;
        corners[0] = Vector3.Transform(new Vector3(rect.Left, rect.Bottom, 0), world);
        corners[1] = Vector3.Transform(new Vector3(rect.Left, rect.Top, 0), world);
        corners[2] = Vector3.Transform(new Vector3(rect.Right, rect.Top, 0), world);
        corners[3] = Vector3.Transform(new Vector3(rect.Right, rect.Bottom, 0), world);
    }

    public Vector2 ToLocal(Vector2 worldPoint) =>
        Matrix4x4.Invert(Transform.World, out var inverse) ? Vector2.Transform(worldPoint, inverse) : new Vector2(float.NaN);

    /// <summary>Whether a point of the interface's plane lies inside.</summary>
    public bool ContainsWorld(Vector2 worldPoint) => Rect.Contains(ToLocal(worldPoint));

    /// <summary>The upright rectangle around it, in canvas units from the middle of the view.</summary>
    public Rect GetWorldArea()
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        GetWorldCorners(corners);
        var (min, max) = (corners[0], corners[0]);
        foreach (var corner in corners)
            (min, max) = (Vector3.Min(min, corner), Vector3.Max(max, corner));
        return Rect.Between(min.AsVector2(), max.AsVector2());
    }

    /// <summary>What the masks around it let be seen of <see cref="GetWorldArea"/>.</summary>
    public Rect GetSeenArea()
    {
        var area = GetWorldArea();
        for (var mask = Object.Parent?.FindAbove<Mask>(); mask != null; mask = mask.Object.Parent?.FindAbove<Mask>())
            area = area.Intersect(mask.Rect.GetWorldArea());
        return area;
    }

    public void PlaceChanged(bool keptWorld)
    {
        if (keptWorld)
            _anchoredPosition = new Vector2(Transform.Position.X, Transform.Position.Y) - _shift - GetAnchorPoint();
        Refresh();
        UiLayout.MarkDirty(this);
        Canvas.MarkTreeChanged();
    }

    protected override void OnCreate() => Refresh();

    protected override void OnEnable() => UiLayout.MarkDirty(this);

    protected override void OnDisable() => UiLayout.MarkDirty(this);

    private void Change(ref Vector2 field, Vector2 value)
    {
        if (field == value)
            return;
        field = value;
        Refresh();
    }

    /// <summary>The point of the parent's space from which <see cref="AnchoredPosition"/> counts.</summary>
    private Vector2 GetAnchorPoint() =>
        Parent is { } parent ? parent.Size * (Vector2.Lerp(_anchorMin, _anchorMax, _pivot) - parent._pivot) : Vector2.Zero;

    private void Refresh()
    {
        if (Object == null)
            return;
        var size = _sizeDelta + (_anchorMax - _anchorMin) * (Parent?.Size ?? Vector2.Zero);
        Transform.Position = new Vector3(GetAnchorPoint() + _anchoredPosition + _shift, Transform.Position.Z);
        if (size == _size && Layout.Pivot == _pivot)
            return;
        var sizeChanged = size != _size;
        _size = size;
        Layout.Pivot = _pivot;
        foreach (var child in Object.Children)
            child.Get<UiRect>()?.Refresh();
        if (!sizeChanged)
            return;
        UiLayout.SizeChanged(this);
        SizeChanged?.Invoke();
    }
}
