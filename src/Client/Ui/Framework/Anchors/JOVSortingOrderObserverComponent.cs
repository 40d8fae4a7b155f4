/*
 * Passes a drawing order and layer from the code that assigns them to renderers on the same
 * object. The observer raises events, and an injector, which adds the observer if it is missing,
 * copies the sorting layer and order into its renderer. Only the order is stored in the observer,
 * so an injector created later can still read it, whereas layers reach just the current
 * subscribers.
 */
using Kiv.Engine.Drawing.Particles;
using Kiv.Engine.Drawing;

namespace Kiv.Client.Ui;

/// <summary>Reports the drawing order and layer that an anchor assigns, for content that isn't a plain renderer.</summary>
public sealed class JOVSortingOrderObserverComponent : Component
{
    public event Action<int>? OnNewSortingOrderNotified;
    public event Action<int>? OnNewLayerNotified;
    public event Action<int>? OnNewSortingLayerNotified;

    public int SortingOrder { get; private set; }

    public void NotifyNewLayer(int layer) => OnNewLayerNotified.SafeInvoke(layer);

    public void NotifyNewSortingLayer(int sortingLayer) => OnNewSortingLayerNotified.SafeInvoke(sortingLayer);

    public void NotifyNewSortingOrder(int sortingOrder, bool forceNotify = false)
    {
        // A new observer holds 0, so a first report of 0 raises no event unless it is forced. A
        // forced call repeats the stored order for listeners that need it again.
        if (sortingOrder == SortingOrder && !forceNotify)
            return;
        SortingOrder = sortingOrder;
        OnNewSortingOrderNotified.SafeInvoke(sortingOrder);
    }

    /// <summary>Uses the order of the nearest anchor at or above an object.</summary>
    public void TryLookupSortingOrder(SceneObject? start = null)
    {
        // Without an anchor, the order and layer stay as they were.
        if ((start ?? Object).FindAbove<JOVObjectAnchor>() is not { } anchor)
            return;
        NotifyNewSortingOrder(anchor.SortingOrder, forceNotify: true);
        NotifyNewSortingLayer(Layers.Ui);
    }

    internal void Notify(int layer, int order)
    {
        NotifyNewLayer(layer);
        NotifyNewSortingLayer(layer);
        NotifyNewSortingOrder(order);
    }
}

/// <summary>Gives the renderer on the same object the order and layer that the object's observer reports.</summary>
public abstract class JOVRendererSortingOrderInjectorBase<TRenderer> : Component where TRenderer : Renderer
{
    private JOVSortingOrderObserverComponent? _observer;
    private TRenderer? _target;

    protected override void OnCreate()
    {
        _observer = Object.GetOrAdd<JOVSortingOrderObserverComponent>();
        _observer.OnNewSortingLayerNotified += OnSortingLayerChanged;
        _observer.OnNewSortingOrderNotified += OnSortingOrderChanged;
        _target = Object.Get<TRenderer>();
        // Events raised before the subscription are lost, so the current state is applied by hand.
        // This must follow the lookup of the target, because both handlers do nothing while it is
        // null.
        OnSortingOrderChanged(_observer.SortingOrder);
        OnSortingLayerChanged(Object.Layer);
    }

    protected override void OnDestroy()
    {
        if (_observer == null)
            return;
        _observer.OnNewSortingOrderNotified -= OnSortingOrderChanged;
        _observer.OnNewSortingLayerNotified -= OnSortingLayerChanged;
    }

    public void OnSortingOrderChanged(int sortingOrder) => _target?.SortOrder = sortingOrder;

    public void OnSortingLayerChanged(int sortingLayer) => _target?.SortingLayer = sortingLayer;
}

public sealed class JOVSpriteRendererSortingOrderInjector : JOVRendererSortingOrderInjectorBase<SpriteRenderer>;

public sealed class JOVParticleSystemRendererSortingOrderInjector : JOVRendererSortingOrderInjectorBase<ParticleSystem>;
