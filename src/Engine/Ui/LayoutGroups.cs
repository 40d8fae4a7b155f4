/*
 * Arranges the children of a UI element in a row, a column or a grid, and can size an element to
 * its content. Work goes one axis at a time, 0 for width and 1 for height: Measure reports the
 * sizes a group wants, and Arrange places its children within the size its rect already has. Both
 * start from GetItems, which picks the children that take part, and Place writes the result into
 * each child's rect. StackLayout asks UiLayout for the sizes of its children, while GridLayout
 * uses only its own cell size. A grid's height depends on its current width, so the width must be
 * settled first.
 */
using System.Numerics;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Ui;

public readonly record struct Padding(float Left, float Top, float Right, float Bottom)
{
    public Padding(float all) : this(all, all, all, all) { }

    public float Before(int axis) => axis == 0 ? Left : Top;
    public float Total(int axis) => axis == 0 ? Left + Right : Top + Bottom;
}

public abstract class LayoutGroup : Component, ILayoutSource, ILayoutGroup
{
    /// <summary>
    /// Refilled by each GetItems call and handed out without a copy, so a result is valid only
    /// until the next call on the same group.
    /// </summary>
    private readonly List<UiRect> _items = [];

    [Authored]
    public Padding Padding { get; set; }

    public abstract LayoutSize Measure(int axis);
    public abstract void Arrange(int axis);

    /// <summary>Returns the children that the layout arranges, in their order.</summary>
    protected List<UiRect> GetItems()
    {
        _items.Clear();
        // Takes direct children only. Inactive ones and those without a UiRect are left out; a
        // child without a LayoutElement still takes part, because the pattern rejects only an
        // element that ignores the layout.
        foreach (var child in Object.Children)
            if (child.ActiveSelf && child.Get<UiRect>() is { } rect && child.Get<LayoutElement>() is not { IgnoresLayout: true })
                _items.Add(rect);
        return _items;
    }

    /// <summary>Sets the position of a child by its distance from the upper left corner.</summary>
    protected static void Place(UiRect item, int axis, float distance, float size)
    {
        var (min, max) = (item.AnchorMin, item.AnchorMax);
        // Both anchors go to the upper left corner, which is 0 on the horizontal axis and 1 on the
        // vertical one, so the axis number is itself the anchor value. With equal anchors,
        // SizeDelta is the plain size.
        min[axis] = max[axis] = axis;
        (item.AnchorMin, item.AnchorMax) = (min, max);
        var (sizeDelta, position) = (item.SizeDelta, item.AnchoredPosition);
        sizeDelta[axis] = size;
        // The position is that of the pivot, and y grows upwards, hence the negative sign. With
        // distance 10, size 40 and a pivot in the middle, x becomes 30 and y becomes -30.
        position[axis] = axis == 0 ? distance + size * item.Pivot.X : -distance - size * (1 - item.Pivot.Y);
        (item.SizeDelta, item.AnchoredPosition) = (sizeDelta, position);
    }

    /// <summary>
    /// Turning the group on or off changes who decides the children's positions, so both ask for a
    /// new layout.
    /// </summary>
    protected override void OnEnable() => MarkDirty();
    protected override void OnDisable() => MarkDirty();

    private void MarkDirty()
    {
        if (Object.Get<UiRect>() is { } rect)
            UiLayout.MarkDirty(rect);
    }
}

/// <summary>Arranges its children one after another, in a row or a column.</summary>
public sealed class StackLayout : LayoutGroup
{
    [Authored("column")]
    public bool IsColumn { get; set; }
    [Authored]
    public float Gap { get; set; }

    /// <summary>The position of the children if they don't fill the whole length.</summary>
    [Authored("pack")]
    public LayoutAlign Align { get; set; } = LayoutAlign.Start;

    /// <summary>
    /// The axis on which children follow one another; on the other axis they share the same room.
    /// </summary>
    private int Along => IsColumn ? 1 : 0;

    public override LayoutSize Measure(int axis)
    {
        var (min, preferred, flexible) = (0f, 0f, 0f);
        var items = GetItems();
        for (var i = 0; i < items.Count; i++)
        {
            var size = UiLayout.Measure(items[i], axis);
            // Sizes add up along the stack, while across it the largest child decides. Children of
            // 40 and 60 with a gap of 10 and a padding of 5 on each side prefer 120 along the
            // stack; across it the same two sizes give 70.
            min = axis == Along ? min + size.Min : Math.Max(min, size.Min);
            preferred = axis == Along ? preferred + size.Preferred : Math.Max(preferred, size.Preferred);
            flexible = Math.Max(flexible, size.Flexible);
        }
        // There is one gap fewer than there are children; the lower limit keeps an empty stack
        // from subtracting a gap.
        var rest = Padding.Total(axis) + (axis == Along ? Gap * Math.Max(0, items.Count - 1) : 0);
        return new LayoutSize(min + rest, preferred + rest, 0);
    }

    public override void Arrange(int axis)
    {
        var room = Object.Get<UiRect>()!.Size[axis] - Padding.Total(axis);
        if (axis == Along)
            ArrangeAlong(axis, room);
        else
            ArrangeAcross(axis, room);
    }

    private void ArrangeAlong(int axis, float room)
    {
        var items = GetItems();
        // From here on, room is what the children themselves can fill.
        room -= Gap * Math.Max(0, items.Count - 1);
        var (min, preferred, flexible) = (0f, 0f, 0f);
        foreach (var item in items)
        {
            // Growing children share the space that the others leave. The size of their own content doesn't matter.
            var size = UiLayout.Measure(item, axis);
            (min, flexible) = (min + size.Min, flexible + size.Flexible);
            preferred += size.Flexible > 0 ? size.Min : size.Preferred;
        }
        // Between minimum and preferred size, all children give up the same share of their slack.
        // Two children with minimum 50 and preferred 100 in a room of 150 get a factor of 0.5 and
        // a length of 75 each. Below the total minimum the factor is 0, so children keep their
        // minimum and run past the end. The second condition also prevents a division by zero.
        var shrink = preferred > room && preferred > min ? Math.Clamp((room - min) / (preferred - min), 0, 1) : 1;
        var extra = Math.Max(0, room - preferred);
        var at = Padding.Before(axis);
        // Growing children use up the extra space, so packing matters only when there are none.
        if (flexible == 0)
            at += Align switch { LayoutAlign.Center => extra / 2, LayoutAlign.End => extra, _ => 0 };
        foreach (var item in items)
        {
            var size = UiLayout.Measure(item, axis);
            // A growing child gets its minimum plus a share of the extra space by weight: with 90
            // left over, weights 1 and 2 add 30 and 60. The division is reached only with a
            // positive weight.
            var length = size.Flexible > 0 ? size.Min + extra * size.Flexible / flexible : size.Min + (size.Preferred - size.Min) * shrink;
            Place(item, axis, at, length);
            at += length + Gap;
        }
    }

    private void ArrangeAcross(int axis, float room)
    {
        foreach (var item in GetItems())
        {
            var size = UiLayout.Measure(item, axis);
            var wishes = item.Object.Get<LayoutElement>();
            var align = wishes?.Align ?? LayoutAlign.Auto;
            // Without an explicit alignment, a child with a preferred size of its own, or content
            // that keeps its size, is centered rather than stretched.
            if (align == LayoutAlign.Auto)
                align = wishes?.HasFixedSize(axis) == true || item.Object.Get<IKeepsSize>() is { KeepsSize: true } ? LayoutAlign.Center : LayoutAlign.Stretch;
            // Unless stretched, a child takes its preferred size, cut to the room but not below
            // its minimum. In a room of 100, a child preferring 150 with a minimum of 120 gets
            // 120, and centering then starts it at -10, so it sticks out equally on both sides.
            var length = align == LayoutAlign.Stretch ? room : Math.Min(size.Preferred, Math.Max(room, size.Min));
            var before = align switch { LayoutAlign.Center => (room - length) / 2, LayoutAlign.End => room - length, _ => 0 };
            Place(item, axis, Padding.Before(axis) + before, length);
        }
    }
}

/// <summary>Marks content that a row or column must not stretch, such as a picture.</summary>
public interface IKeepsSize
{
    bool KeepsSize { get; }
}

/// <summary>Arranges its children in a grid of equal cells, starting at the upper left corner.</summary>
public sealed class GridLayout : LayoutGroup
{
    [Authored]
    public Vector2 Cell { get; set; } = new(100);
    [Authored]
    public Vector2 Gap { get; set; }

    /// <summary>The number of columns. 0 uses as many as fit.</summary>
    [Authored("cols")]
    public int Columns { get; set; }

    public override LayoutSize Measure(int axis)
    {
        var count = GetItems().Count;
        // A free column count asks for all children in one row. With no children this is 0, which
        // does no harm because only the vertical axis divides by it.
        var columns = axis == 0 && Columns == 0 ? count : CountColumns();
        // The vertical case rounds up, so a partly filled row counts: 7 children in 3 columns need
        // 3 rows.
        var cells = axis == 0 ? Math.Min(columns, count) : (count + columns - 1) / columns;
        // The last cell has no gap after it: 3 cells of 100 with a gap of 10 take 320. The lower
        // limit covers a grid without cells.
        var length = Padding.Total(axis) + Math.Max(0, cells * (Cell[axis] + Gap[axis]) - Gap[axis]);
        // With a free column count the grid can shrink to a single column, so its minimum width is
        // one cell, while the preferred width is the whole row.
        return new LayoutSize(axis == 0 && Columns == 0 ? Padding.Total(0) + Cell.X : length, length, 0);
    }

    public override void Arrange(int axis)
    {
        var items = GetItems();
        var columns = CountColumns();
        // Cells fill row by row: with 3 columns, index 4 lands in column 1 of row 1, both counted
        // from 0.
        for (var i = 0; i < items.Count; i++)
            Place(items[i], axis, Padding.Before(axis) + (axis == 0 ? i % columns : i / columns) * (Cell[axis] + Gap[axis]), Cell[axis]);
    }

    private int CountColumns()
    {
        if (Columns > 0)
            return Columns;
        // One gap is added because the last column needs none: a width of 320 with cells of 100
        // and gaps of 10 gives 330 / 110, which is 3 columns.
        var room = Object.Get<UiRect>()!.Width - Padding.Total(0) + Gap.X;
        // The small addition keeps rounding errors from losing a column that fits exactly. The
        // result is at least 1, since callers divide by it.
        return Math.Max(1, (int)((room + 0.01f) / Math.Max(1, Cell.X + Gap.X)));
    }
}

/// <summary>Makes an element as large as its content.</summary>
public sealed class ContentFit : Component, ILayoutGroup
{
    [Authored("width")]
    public bool FitsWidth { get; set; } = true;

    public bool FitsHeight { get; set; } = true;

    /// <summary>
    /// Sets the rect to its own preferred size on the axes that are switched on and leaves the
    /// others alone. The object must have a UiRect.
    /// </summary>
    public void Arrange(int axis)
    {
        var rect = Object.Get<UiRect>()!;
        if (axis == 0 ? FitsWidth : FitsHeight)
            rect.SetSize(axis, UiLayout.Measure(rect, axis).Preferred);
    }
}
