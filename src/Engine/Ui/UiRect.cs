using System.Numerics;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Ui;

/// <summary>
/// The position and size of an interface element. Its edges are attached to two anchors, which are fractions of the parent's rectangle. If
/// both anchors are the same, <see cref="SizeDelta"/> is the size. Otherwise the element grows with its parent.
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

    /// <summary>Raised after any change of the size.</summary>
    public event Action? SizeChanged;

    public Vector2 AnchorMin { get => _anchorMin; set => Change(ref _anchorMin, value); }
    public Vector2 AnchorMax { get => _anchorMax; set => Change(ref _anchorMax, value); }

    /// <summary>The point that position, rotation and scale refer to, as a fraction of the element's size.</summary>
    public Vector2 Pivot { get => _pivot; set => Change(ref _pivot, value); }

    /// <summary>
    /// The position of the pivot, relative to a point between the two anchors. The pivot also decides where that point is.
    /// </summary>
    public Vector2 AnchoredPosition { get => _anchoredPosition; set => Change(ref _anchoredPosition, value); }

    /// <summary>Shows the element in another place without changing its position, for animations of elements inside a layout.</summary>
    public Vector2 Shift { get => _shift; set => Change(ref _shift, value); }

    /// <summary>The difference between the element's size and the rectangle between its anchors.</summary>
    public Vector2 SizeDelta { get => _sizeDelta; set => Change(ref _sizeDelta, value); }

    /// <summary>The distance from the lower left anchor to the lower left corner.</summary>
    public Vector2 OffsetMin
    {
        get => _anchoredPosition - _sizeDelta * _pivot;
        set => SetOffsets(value, OffsetMax);
    }

    /// <summary>The distance from the upper right anchor to the upper right corner.</summary>
    public Vector2 OffsetMax
    {
        get => _anchoredPosition + _sizeDelta * (Vector2.One - _pivot);
        set => SetOffsets(OffsetMin, value);
    }

    public Vector2 Size => _size;
    public float Width => _size.X;
    public float Height => _size.Y;

    /// <summary>The rectangle in the element's own coordinates, with the pivot as the origin.</summary>
    public Rect Rect => new(-_pivot.X * _size.X, -_pivot.Y * _size.Y, _size.X, _size.Y);

    public UiRect? Parent => Object.Parent?.Get<UiRect>();

    /// <summary>The position of the pivot in the parent's coordinates.</summary>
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

    /// <summary>Makes the element cover its parent, except for a margin on each side.</summary>
    public UiRect Fill(float margin = 0)
    {
        (_anchorMin, _anchorMax) = (Vector2.Zero, Vector2.One);
        SetOffsets(new Vector2(margin), new Vector2(-margin));
        return this;
    }

    /// <summary>Attaches a point of the element to the same point of its parent.</summary>
    /// <param name="point">(0, 0) is the lower left corner, and (1, 1) is the upper right corner.</param>
    public UiRect At(Vector2 point, Vector2 offset, Vector2 size)
    {
        _anchorMin = _anchorMax = _pivot = point;
        (_anchoredPosition, _sizeDelta) = (offset, size);
        Refresh();
        return this;
    }

    /// <summary>Sets the size along one axis, whatever the anchors are. Axis 0 is x.</summary>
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

    /// <summary>The order is lower left, upper left, upper right, lower right.</summary>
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

    /// <summary>Returns whether the element contains a point of the canvas.</summary>
    public bool ContainsWorld(Vector2 worldPoint) => Rect.Contains(ToLocal(worldPoint));

    /// <summary>Returns the rectangle that encloses the element, in canvas units from the middle of the view.</summary>
    public Rect GetWorldArea()
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        GetWorldCorners(corners);
        var (min, max) = (corners[0], corners[0]);
        foreach (var corner in corners)
            (min, max) = (Vector3.Min(min, corner), Vector3.Max(max, corner));
        return Rect.Between(min.AsVector2(), max.AsVector2());
    }

    /// <summary>Returns the part of <see cref="GetWorldArea"/> that isn't hidden by masks.</summary>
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

    /// <summary>Returns the point in the parent's coordinates from which <see cref="AnchoredPosition"/> is measured.</summary>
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
