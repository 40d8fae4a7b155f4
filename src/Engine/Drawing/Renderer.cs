using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Drawing;

/// <summary>
/// The base of components that draw. In the world, a smaller z is in front, and for the same z a higher <see cref="SortOrder"/>. In the
/// interface's layer only the order matters. If all are equal, the newer component is in front.
/// </summary>
public abstract class Renderer : Component
{
    private int? _sortingLayer;

    /// <summary>Higher layers are in front of lower ones, whatever their z. The default is the object's own layer.</summary>
    [Authored("sortinglayer")]
    public int SortingLayer
    {
        get => _sortingLayer ?? Object.Layer;
        set => _sortingLayer = value;
    }

    [Authored("order")] public int SortOrder { get; set; }

    /// <summary>Added to z for sorting only. Positive values move the component back.</summary>
    [Authored("depth")] public float DepthOffset { get; set; }

    public SortKey SortKey => SortingLayer == Layers.Ui
        ? SortKey.OfInterface(SortOrder)
        : new SortKey(SortingLayer, Transform.World.M43 + DepthOffset, SortOrder);

    /// <summary>
    /// The area in which the component draws. Cameras that don't show this area skip the component. If null, it is always drawn.
    /// </summary>
    public virtual Rect? Bounds => null;

    /// <summary>Draws the component's current look. Called once for each camera that shows the object's layer.</summary>
    public abstract void Draw(Renderer2D renderer);

    protected override void OnEnable() => Host.Graphics.Add(this);

    protected override void OnDisable() => Host.Graphics.Remove(this);
}
