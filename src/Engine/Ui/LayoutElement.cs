using System.Numerics;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Ui;

public enum LayoutAlign { Auto, Start, Center, End, Stretch }

/// <summary>
/// The sizes that a template sets for an element. They override the size of the content. Negative values mean that there is none.
/// </summary>
public sealed class LayoutElement : Component
{
    private Vector2 _min = new(-1);
    private Vector2 _preferred = new(-1);
    private Vector2 _flexible = new(-1);
    private bool _ignoresLayout;

    public float MinWidth { get => _min.X; set => Change(ref _min.X, value); }
    public float MinHeight { get => _min.Y; set => Change(ref _min.Y, value); }
    public float PreferredWidth { get => _preferred.X; set => Change(ref _preferred.X, value); }
    public float PreferredHeight { get => _preferred.Y; set => Change(ref _preferred.Y, value); }
    public float FlexibleWidth { get => _flexible.X; set => Change(ref _flexible.X, value); }
    public float FlexibleHeight { get => _flexible.Y; set => Change(ref _flexible.Y, value); }

    /// <summary>Whether the element keeps its own position instead of being arranged by the row, column or grid around it.</summary>
    public bool IgnoresLayout
    {
        get => _ignoresLayout;
        set
        {
            _ignoresLayout = value;
            MarkDirty();
        }
    }

    /// <summary>The alignment across the direction of the row or column. By default, elements without a fixed size are stretched.</summary>
    public LayoutAlign Align { get; set; }

    internal bool HasFixedSize(int axis) => _preferred[axis] >= 0;

    internal LayoutSize Apply(LayoutSize content, int axis) => new(
        _min[axis] >= 0 ? _min[axis] : _preferred[axis] >= 0 ? _preferred[axis] : content.Min,
        _preferred[axis] >= 0 ? _preferred[axis] : content.Preferred,
        _flexible[axis] >= 0 ? _flexible[axis] : content.Flexible);

    private void Change(ref float field, float value)
    {
        if (field == value)
            return;
        field = value;
        MarkDirty();
    }

    private void MarkDirty()
    {
        if (Object?.Get<UiRect>() is { } rect)
            UiLayout.MarkDirty(rect);
    }
}
