using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Ui;

/// <summary>
/// Draws the graphics below its object, in the order of the scene tree. Canvases and the renderers of scene objects inside the interface
/// use the same orders, so a character can stand between two panels.
/// </summary>
[TemplateKind("canvas")]
public sealed class Canvas : Component
{
    private static readonly List<Canvas> Live = [];
    private static int _treeVersion;
    private static bool _isSorted = true;

    private readonly List<Entry> _entries = [];
    private int _sortingOrder;
    private int _seenVersion = -1;

    [Authored("order")]
    public int SortingOrder
    {
        get => _sortingOrder;
        set
        {
            _isSorted &= _sortingOrder == value;
            _sortingOrder = value;
        }
    }

    /// <summary>The time in seconds at which the canvas has appeared.</summary>
    public double OpenedAt { get; private set; }

    /// <summary>
    /// Creates the canvas that contains all others. It covers the visible part of the window, and its middle is the origin.
    /// </summary>
    public static Canvas CreateRoot(SceneObject parent, string name = "MainCanvas")
    {
        var rect = UiRect.Create(name, parent);
        rect.Object.Layer = Layers.Ui;
        rect.SetSize(parent.Host.Screen.CanvasSize);
        parent.Host.Screen.Resized += () => rect.SetSize(parent.Host.Screen.CanvasSize);
        rect.Object.Add<CanvasRenderer>();
        return rect.Object.Add<Canvas>();
    }

    /// <summary>Draws all canvases.</summary>
    internal static void DrawAll(Renderer2D renderer)
    {
        Sort();
        foreach (var canvas in Live)
            canvas.Draw(renderer);
        renderer.Clip = null;
    }

    /// <summary>Call this when an object below has appeared, disappeared or moved to another place among its siblings.</summary>
    internal static void MarkStructure(SceneObject sceneObject)
    {
        // PERF: only the nearest canvas above is affected, and walking up the tree is faster than searching all canvases.
        if (sceneObject.FindAbove<Canvas>() is { } canvas)
            canvas._seenVersion = -1;
    }

    /// <summary>Like <see cref="MarkStructure"/>, but also marks the canvases below the object.</summary>
    internal static void MarkAllBelow(SceneObject sceneObject)
    {
        MarkStructure(sceneObject);
        foreach (var canvas in Live)
            if (canvas.Object.IsBelow(sceneObject))
                canvas._seenVersion = -1;
    }

    internal static void MarkTreeChanged()
    {
        _treeVersion++;
        _isSorted = false;
    }

    /// <summary>Returns all graphics at this position that can be hit, with the front one first.</summary>
    internal static void Raycast(Vector2 position, List<Graphic> hits)
    {
        Sort();
        for (var i = Live.Count - 1; i >= 0; i--)
        {
            var entries = Live[i].GetEntries();
            for (var j = entries.Count - 1; j >= 0; j--)
            {
                var (graphic, mask, _) = entries[j];
                if (graphic is { IsHit: true, IsActive: true } && graphic.Rect.ContainsWorld(position)
                    && IsInside(mask, position) && graphic.AcceptsHit(position))
                    hits.Add(graphic);
            }
        }
    }

    protected override void OnEnable()
    {
        OpenedAt = Host.Clock.UnscaledTime;
        Live.Add(this);
        MarkTreeChanged();
    }

    protected override void OnDisable()
    {
        Live.Remove(this);
        MarkTreeChanged();
        // The entries would otherwise keep a closed screen in memory until the next one opens in its place.
        _entries.Clear();
    }

    private static bool IsInside(Mask? mask, Vector2 position)
    {
        for (; mask != null; mask = mask.Outer)
            if (!mask.Rect.ContainsWorld(position))
                return false;
        return true;
    }

    private static void Sort()
    {
        if (_isSorted)
            return;
        _isSorted = true;
        Live.Sort(static (a, b) => a._sortingOrder != b._sortingOrder
            ? a._sortingOrder.CompareTo(b._sortingOrder) : TreeOrder.Compare(a.Object, b.Object));
    }

    private void Draw(Renderer2D renderer)
    {
        var sort = SortKey.OfInterface(_sortingOrder);
        Mask? mask = null;
        renderer.Clip = null;
        foreach (var entry in GetEntries())
        {
            if (entry.Mask != mask)
            {
                mask = entry.Mask;
                renderer.Clip = mask?.GetWorldArea();
            }
            entry.Graphic.Draw(renderer, sort, entry.Alpha);
        }
    }

    private List<Entry> GetEntries()
    {
        if (_seenVersion == _treeVersion)
            return _entries;
        _seenVersion = _treeVersion;
        _entries.Clear();
        Collect(Object, Object.Parent?.FindAbove<Mask>(), Fade.GetAlphaOf(Object.Parent));
        return _entries;
    }

    private void Collect(SceneObject at, Mask? mask, float alpha)
    {
        var components = at.Components;
        for (var i = 0; i < components.Count; i++)
            if (components[i] is Fade { Enabled: true } fade)
                alpha *= fade.Alpha;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is Graphic { IsActive: true } graphic)
                _entries.Add(new Entry(graphic, mask, alpha));
            else if (components[i] is Mask { IsActive: true } inner)
                (inner.Outer, mask) = (mask, inner);
        }
        var children = at.Children;
        for (var i = 0; i < children.Count; i++)
            if (children[i].ActiveSelf && children[i].Get<Canvas>() is not { Enabled: true })
                Collect(children[i], mask, alpha);
    }

    private readonly record struct Entry(Graphic Graphic, Mask? Mask, float Alpha);
}

/// <summary>
/// Draws all canvases together. Canvases with the same order must be drawn in the order of the scene tree, and not in the order of their
/// creation.
/// </summary>
internal sealed class CanvasRenderer : Renderer
{
    public override void Draw(Renderer2D renderer) => Canvas.DrawAll(renderer);
}
