using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Drawing;

/// <summary>
/// A component that draws. In the world smaller z covers larger z, and equal z falls back to <see cref="SortOrder"/>;
/// on the interface's layer the order alone decides. Then the younger covers the older.
/// </summary>
public abstract class Renderer : Component
{
    private int? _sortingLayer;

    /// <summary>Higher layers cover lower ones whatever their z. By default the object's own layer.</summary>
    [Authored("sortinglayer")]
    public int SortingLayer
    {
        get => _sortingLayer ?? Object.Layer;
        set => _sortingLayer = value;
    }

    [Authored("order")] public int SortOrder { get; set; }

    /// <summary>Moves it back (or forth, below 0) for sorting alone.</summary>
    [Authored("depth")] public float DepthOffset { get; set; }

    public SortKey SortKey => SortingLayer == Layers.Ui
        ? SortKey.OfInterface(SortOrder)
        : new SortKey(SortingLayer, Transform.World.M43 + DepthOffset, SortOrder);

    /// <summary>Where it may draw; cameras that see nothing of it pass it over. Null is always drawn.</summary>
    public virtual Rect? Bounds => null;

    /// <summary>Hands over what is to be seen now. Called once for each camera that shows the object's layer.</summary>
    public abstract void Draw(Renderer2D renderer);

    protected override void OnEnable() => Host.Graphics.Add(this);

    protected override void OnDisable() => Host.Graphics.Remove(this);
}
