/*
 * Puts one object or mesh at a time under the anchor, fits it to the rectangle and numbers its
 * drawing order. Content arrives through the setters, which the bound proxy field can call too.
 * They forget the old content, attach the new, and end in OnRefreshOrders, which picks the
 * numbering by the kind of content. The anchor only refers to its content: it may be destroyed
 * elsewhere, and the anchor then counts as empty.
 */
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>Shows one scene object or mesh inside its rectangle, in the right drawing order among the elements of the interface.</summary>
[TemplateKind("anchor")]
public sealed class JOVObjectAnchor : Component, IJOVControl, IOrderSpan, IUIComponentEventListener
{
    /// <summary>Half a turn, which makes a character face the player.</summary>
    private static readonly Quaternion FacingPlayer = Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI);

    private SceneObject? _takenObj;
    private IAnchoredMesh? _takenMesh;
    /// <summary>
    /// The content that follows the size of the rectangle. Stays null for an object that was set
    /// without fitting.
    /// </summary>
    private SceneObject? _fitted;

    public ProxyData? ProxyData;

    [FieldPath(typeof(ProxyData.ObjectAnchorField)), Authored]
    public string ProxyFieldName = "";

    public ProxyData.ObjectAnchorField? ProxyField;

    public int SortingOrder { get; set; }

    public enum ETakenType
    {
        kNone,
        kObject,
        kMesh,
    }

    /// <summary>
    /// A destroyed object reads as null here, so the rest of the class should use these two
    /// properties and not the fields.
    /// </summary>
    private SceneObject? TakenObj => _takenObj.IsAlive() ? _takenObj : null;
    private IAnchoredMesh? TakenMesh => _takenMesh?.Object.IsAlive() == true ? _takenMesh : null;

    public void Init() => UpdateBindingProxy();

    public bool UpdateBindingProxy()
    {
        ProxyData = JOVDefaultControls.GetProxyDataInParent(this);
        if (ProxyData == null)
            return false;
        if (!string.IsNullOrEmpty(ProxyFieldName))
        {
            ProxyField = ProxyData.Resolve<ProxyData.ObjectAnchorField>(ProxyFieldName, this);
            Serve(ProxyField);
        }
        // The slot hasn't set this order, so it counts from the order of the canvas above.
        if (Object.FindAbove<Canvas>() is { } canvas && canvas.SortingOrder > SortingOrder)
        {
            // With order 3 below a canvas of order 100 this gives 103. A second binding adds
            // nothing, because 100 is no longer greater than 103.
            SortingOrder += canvas.SortingOrder;
            OnRefreshOrders();
        }
        return true;
    }

    public void OnSetObject(SceneObject? obj) => Take(obj, fits: true);

    public void SetObjectWithNoTransformConfig(SceneObject? obj) => Take(obj, fits: false);

    /// <summary>
    /// Null is ignored and leaves the current content in place; use OnRelease to empty the anchor.
    /// </summary>
    public void OnSetMesh(IAnchoredMesh? mesh)
    {
        if (mesh == null)
            return;
        OnRelease();
        mesh.SetParent(Object);
        mesh.SetLayerAll(Layers.Ui);
        Fit(mesh.Object);
        // Fit has just reset the rotation of the mesh's object, so the turn is given to the
        // character's body instead.
        mesh.SetCharacterRotation(FacingPlayer);
        mesh.SetActive(true);
        _takenMesh = mesh;
        OnRefreshOrders();
    }

    /// <summary>
    /// Only forgets the content. It is neither destroyed, hidden nor detached, so that is up to the
    /// caller.
    /// </summary>
    public void OnRelease() => (_takenMesh, _takenObj, _fitted) = (null, null, null);

    public SceneObject? GetObject() => TakenObj;

    public IAnchoredMesh? GetMesh() => TakenMesh;

    /// <summary>
    /// The object stays a child of the anchor until the caller moves it. Gives null if it has been
    /// destroyed.
    /// </summary>
    public SceneObject? PopObject()
    {
        var popped = TakenObj;
        (_takenObj, _fitted) = (null, null);
        return popped;
    }

    public ETakenType GetCurrentTakenType() => (TakenMesh, TakenObj) switch
    {
        ({ }, null) => ETakenType.kMesh,
        (null, { }) => ETakenType.kObject,
        _ => ETakenType.kNone,
    };

    public void OnSetInputEnabled(bool value)
    {
        if (Object.Get<IAnchorInput>() is { } input)
            input.Enabled = value;
    }

    public void OnUIComponentEventFromEachComponent(object? message) => ProxyField?.UIComponentEvent(message);

    /// <summary>Sets the drawing order of the content from the anchor's own order. Call it after the content has changed.</summary>
    public void OnRefreshOrders()
    {
        switch (GetCurrentTakenType())
        {
            case ETakenType.kMesh:
                // One less than the anchor's order, so that elements with the anchor's order are drawn over the mesh.
                TakenMesh!.SetLayerAll(Layers.Ui);
                TakenMesh.SetSortingOrder(SortingOrder - 1);
                // Observers get the same number as the mesh, so that what they control is drawn at
                // its level.
                foreach (var observer in Object.FindAll<JOVSortingOrderObserverComponent>(includeInactive: true))
                    observer.Notify(Layers.Ui, SortingOrder - 1);
                break;
            case ETakenType.kObject:
                NumberObject();
                break;
        }
    }

    private void Take(SceneObject? obj, bool fits)
    {
        if (obj == null)
            return;
        OnRelease();
        // Keeps the object's local position, rotation and scale, which then count from the anchor.
        // Without fitting they stay as they are.
        obj.SetParent(Object, keepWorld: false);
        obj.Layer = Layers.Ui;
        if (fits)
            Fit(obj);
        obj.ActiveSelf = true;
        _takenObj = obj;
        // Must come after the field is set, since the numbering depends on the kind of content
        // that is held.
        OnRefreshOrders();
    }

    /// <summary>Scales the content to the size of the anchor. The content must be one unit large.</summary>
    private void Fit(SceneObject content)
    {
        content.Transform.Position = Vector3.Zero;
        content.Transform.Rotation = Quaternion.Identity;
        _fitted = content;
        if (Object.Get<UiRect>() is { } rect)
        {
            // In a row or column the rectangle may not have its final size yet, so the layout must run first.
            UiLayout.Settle(rect);
            // Removing the handler first keeps it subscribed just once, however many contents the
            // anchor has shown.
            rect.SizeChanged -= Scale;
            rect.SizeChanged += Scale;
        }
        // Needed even with the handler, which only runs when the size changes later.
        Scale();
    }

    private void Scale()
    {
        var size = Object.Get<UiRect>()?.Size ?? Vector2.One;
        // Content that has moved to another parent is left alone. The depth follows the width, so
        // a rectangle of 200 by 300 gives a scale of (200, 300, 200). Without a rectangle the
        // scale is 1.
        if (_fitted.IsAlive() && _fitted.IsBelow(Object))
            _fitted.Transform.Scale = new Vector3(size.X, size.Y, size.X);
    }

    /// <summary>
    /// Replaces the authored orders with consecutive numbers from the anchor's own order, keeping
    /// their sequence. With anchor order 10, the orders 0, 0 and 5 become 10, 10 and 11.
    /// </summary>
    private void NumberObject()
    {
        var items = new List<(int Order, Component Component)>();
        foreach (var renderer in Object.FindAll<Renderer>(includeInactive: true))
            items.Add((renderer.SortOrder, renderer));
        foreach (var observer in Object.FindAll<JOVSortingOrderObserverComponent>(includeInactive: true))
            items.Add((observer.SortingOrder, observer));

        // Starts one too low because the first item already raises the order: its authored value
        // differs from int.MinValue.
        var (order, previous) = (SortingOrder - 1, int.MinValue);
        foreach (var (authored, component) in items.OrderBy(static item => item.Order))
        {
            if (authored != previous)
                (order, previous) = (order + 1, authored);
            if (component is Renderer renderer)
            {
                renderer.Object.Layer = Layers.Ui;
                (renderer.SortingLayer, renderer.SortOrder) = (Layers.Ui, order);
            }
            else
            {
                ((JOVSortingOrderObserverComponent)component).Notify(Layers.Ui, order);
            }
        }
    }

    private void Serve(ProxyData.ObjectAnchorField? field)
    {
        if (field == null)
            return;
        field.OnSetObjectEvent = OnSetObject;
        field.SetObjectWithNoTransformConfigureDelegate = SetObjectWithNoTransformConfig;
        field.GetObjectDelegate = GetObject;
        field.PopObjectDelegate = PopObject;
        field.OnSetMeshEvent = OnSetMesh;
        field.OnRefreshOrdersEvent = OnRefreshOrders;
        field.OnReleaseEvent = OnRelease;
        field.OnSetInputEnabledEvent = OnSetInputEnabled;
        field.GetMeshCharacterDelegate = GetMesh;
        // Looks for the component at each call, so one that is added after the binding is found
        // too.
        field.GetMeshUIInputterDelegate = () => Object.Get<IAnchorInput>();
        // Drops a handler that an earlier binding may have left in the field.
        field.OnChangedEvent = null;
    }
}
