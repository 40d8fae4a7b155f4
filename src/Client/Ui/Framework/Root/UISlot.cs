using System.Numerics;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

public enum UISlotStatus
{
    kUnloaded,
    kLoadedButInactive,
    kLoadedAndActive,
}

/// <summary>The place of one screen or popup. Each slot has its own range of drawing orders.</summary>
public sealed class UISlot : Component
{
    private Image? _blocker;
    private SceneObject? _instance;

    public SlotRow Row { get; private set; } = new();
    public UISlotType SlotType => Row.Type;
    public bool IsPopup => Row.IsPopup;
    public bool NeedsAlwaysActivatedProperty { get; set; }
    public UISlotStatus Status { get; private set; }
    public JOVProxyRoot? ProxyRoot { get; private set; }

    /// <summary>The view model of the loaded template.</summary>
    public ProxyData? RuntimeProxy => ProxyRoot.IsAlive() ? ProxyRoot.ProxyData : null;

    internal void Use(SlotRow row)
    {
        (Row, NeedsAlwaysActivatedProperty) = (row, row.IsAlwaysOn);
        Object.Get<Canvas>()!.SortingOrder = row.StartSortingOrder;
    }

    /// <summary>Creates the template or a variant of it, and sets up its controls. The caller binds them later.</summary>
    /// <param name="model">If the template's file doesn't exist yet, the slot shows a simple form for this view model.</param>
    public KivUIs.ProxyRefData LoadUI(string? subspeciesKey, Type? model = null)
    {
        var path = subspeciesKey != null && Row.Variants.TryGetValue(subspeciesKey, out var variant) ? variant : Row.Template;
        var instance = UiTemplates.Current.Create(path, Object, Row.StartSortingOrder)
            ?? CreateScaffold(path, model)
            ?? throw new InvalidOperationException($"{SlotType} has no template: there is no '{path}.ui'.");
        try
        {
            instance.GetOrAdd<UiRect>().Fill();
            instance.Transform.Scale = Vector3.One;
            ProxyRoot = instance.Get<JOVProxyRoot>();
            ProxyRoot?.Init();
        }
        catch
        {
            // Without this, the next attempt would create a second object beside the broken one.
            instance.Destroy();
            ProxyRoot = null;
            throw;
        }
        _instance = instance;
        Status = UISlotStatus.kLoadedButInactive;
        if (IsPopup)
        {
            // The player may have left the focus elsewhere when the popup was open before.
            EventSystem.Current?.ForgetFocusIn(Object);
            // Receives all clicks that no control of the popup takes, so that they don't reach the screen below.
            _blocker ??= Object.Add<Image>();
            (_blocker.Color, _blocker.IsHit, _blocker.Enabled) = (Color.Clear, true, true);
        }
        return new KivUIs.ProxyRefData(ProxyRoot, RuntimeProxy);
    }

    private SceneObject? CreateScaffold(string path, Type? model)
    {
        if (model == null || model.IsAbstract)
            return null;
        Debug.LogWarning($"There is no '{path}.ui' yet: {model.Name} is shown as it comes.");
        return UiTemplates.Current.CreateFromText(Scaffold.Write(model), Object);
    }

    public void UnloadUI()
    {
        Inactivate();
        _instance?.Destroy();
        (_instance, ProxyRoot) = (null, null);
        _blocker?.Enabled = false;
        Status = UISlotStatus.kUnloaded;
    }

    public void Activate()
    {
        Object.ActiveSelf = true;
        if (Object.Children.Count == 0)
            return;
        _blocker?.Enabled = true;
        Status = UISlotStatus.kLoadedAndActive;
    }

    /// <summary>Lets the player click on the screen below the popup, until the popup is activated again.</summary>
    public void LetTouchesThrough() => _blocker?.Enabled = false;

    public void Inactivate()
    {
        if (NeedsAlwaysActivatedProperty)
            return;
        Object.ActiveSelf = false;
        if (Status != UISlotStatus.kUnloaded)
            Status = UISlotStatus.kLoadedButInactive;
    }
}
