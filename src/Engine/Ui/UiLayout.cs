using System.Numerics;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Ui;

/// <summary>The sizes that an element asks for along one axis.</summary>
/// <param name="Flexible">The element's part of the space that is left over.</param>
public readonly record struct LayoutSize(float Min, float Preferred, float Flexible);

/// <summary>A component with a natural size, such as a text, a picture or a row of other elements.</summary>
public interface ILayoutSource
{
    /// <param name="axis">0 is the x axis. The element already has its width when its height is measured.</param>
    LayoutSize Measure(int axis);
}

/// <summary>A component that arranges the children of its object, or sets the size of the object itself.</summary>
public interface ILayoutGroup
{
    void Arrange(int axis);
}

internal struct LayoutMemory
{
    public Vector2 Pivot;
    public bool IsQueued;
    public LayoutSize Width;
    public LayoutSize Height;
    public long WidthPass;
    public long HeightPass;
}

/// <summary>Arranges all elements that have changed, once per frame before drawing.</summary>
public static class UiLayout
{
    /// <summary>The largest number of repetitions. After that, elements whose sizes still change are left as they are.</summary>
    private const int MostRounds = 16;

    private static readonly List<UiRect> Dirty = [];
    private static readonly List<UiRect> Round = [];
    private static Host? _host;
    private static UiRect? _arranging;
    private static long _pass;

    /// <summary>
    /// Call this when an element, its layout or its content has changed. It is then arranged again before the next drawing.
    /// </summary>
    public static void MarkDirty(UiRect rect)
    {
        if (_arranging != null && rect.Object.IsBelow(_arranging.Object))
            return;
        Watch(rect.Host);
        var top = rect;
        for (var parent = rect.Parent; parent != null && (HasGroup(parent) || HasGroup(top)); parent = parent.Parent)
            top = parent;
        if (top.Layout.IsQueued)
            return;
        top.Layout.IsQueued = true;
        Dirty.Add(top);
    }

    /// <summary>Arranges an element and everything below it at once, for code that reads sizes directly after a change.</summary>
    public static void Rebuild(UiRect rect)
    {
        var outer = _arranging;
        _arranging = rect;
        try
        {
            for (var axis = 0; axis < 2; axis++)
            {
                _pass++;
                Arrange(rect, axis);
            }
        }
        finally
        {
            _arranging = outer;
        }
    }

    /// <summary>
    /// Gives the element its final size now, instead of at the end of the frame. The rows and columns around it decide about the size.
    /// </summary>
    public static void Settle(UiRect rect)
    {
        if (_arranging != null || Dirty.Count == 0 && rect.IsActive)
            return;
        UiRect? top = null;
        for (var at = rect; at != null; at = at.Parent)
            if (HasGroup(at))
                top = at;
        if (top != null)
            Rebuild(top);
    }

    /// <summary>Returns the size that an element asks for. The sizes in its template come first, and then that of its content.</summary>
    public static LayoutSize Measure(UiRect rect, int axis)
    {
        ref var memory = ref rect.Layout;
        if (axis == 0 ? memory.WidthPass == _pass && _pass > 0 : memory.HeightPass == _pass && _pass > 0)
            return axis == 0 ? memory.Width : memory.Height;
        var size = default(LayoutSize);
        LayoutElement? wishes = null;
        foreach (var component in rect.Object.Components)
        {
            if (component is LayoutElement element)
                wishes = element;
            else if (component is ILayoutSource source && component.Enabled && source.Measure(axis) is var own)
                size = new LayoutSize(Math.Max(size.Min, own.Min), Math.Max(size.Preferred, own.Preferred), Math.Max(size.Flexible, own.Flexible));
        }
        if (wishes != null)
            size = wishes.Apply(size, axis);
        if (size.Preferred < size.Min)
            size = size with { Preferred = size.Min };
        if (axis == 0)
            (memory.Width, memory.WidthPass) = (size, _pass);
        else
            (memory.Height, memory.HeightPass) = (size, _pass);
        return size;
    }

    internal static void SizeChanged(UiRect rect)
    {
        if (HasGroup(rect) || rect.Object.Get<ILayoutSource>() != null)
            MarkDirty(rect);
    }

    private static bool HasGroup(UiRect rect) => rect.Object.Get<ILayoutGroup>() != null;

    private static void Watch(Host host)
    {
        if (_host == host)
            return;
        _host = host;
        Dirty.Clear();
        host.On(FramePhase.Layout, Run);
        host.Disposed += static () =>
        {
            Dirty.Clear();
            _host = null;
        };
    }

    private static void Run()
    {
        for (var round = 0; Dirty.Count > 0 && round < MostRounds; round++)
        {
            Round.AddRange(Dirty);
            Dirty.Clear();
            foreach (var rect in Round)
            {
                rect.Layout.IsQueued = false;
                if (rect is { IsDestroyed: false, IsActive: true })
                    Rebuild(rect);
            }
            Round.Clear();
        }
    }

    private static void Arrange(UiRect rect, int axis)
    {
        var components = rect.Object.Components;
        for (var i = 0; i < components.Count; i++)
            if (components[i] is ILayoutGroup group && components[i].Enabled)
                group.Arrange(axis);
        var children = rect.Object.Children;
        for (var i = 0; i < children.Count; i++)
            if (children[i].ActiveSelf && children[i].Get<UiRect>() is { } child)
                Arrange(child, axis);
    }
}
