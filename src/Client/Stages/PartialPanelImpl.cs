namespace Kiv.Client.Stages;

/// <summary>
/// A part of a screen with its own slot. Load it, fill its view and show it. Afterwards hide it to keep it, or unload it.
/// </summary>
public class PartialPanelImpl(UISlotType slotType = UISlotType.kUndefined)
{
    /// <summary>The slot that contains the panel; kUndefined if it has none.</summary>
    public UISlotType SlotType { get; protected set; } = slotType;

    /// <summary>The panel's view; null while it isn't loaded.</summary>
    public ProxyData? ProxyRef { get; protected set; }

    public bool IsShowing { get; protected set; }
    public bool AlreadyUnloaded { get; protected set; }

    /// <summary>Loads the slot and sets up its controls. They are visible at once.</summary>
    public virtual void Load()
    {
        AlreadyUnloaded = false;
        if (SlotType == UISlotType.kUndefined)
            return;
        ProxyRef = KivUIs.Instance.LoadUI<ProxyData>(SlotType);
        if (ProxyRef != null)
            KivUIs.Instance.UpdateProxyAndControls(ProxyRef);
    }

    /// <summary>Loads and shows the panel, and returns its view.</summary>
    public TModel Open<TModel>() where TModel : ProxyData
    {
        Load();
        Show();
        return (TModel)ProxyRef!;
    }

    public virtual void Unload()
    {
        Hide();
        if (SlotType != UISlotType.kUndefined)
            KivUIs.Instance.UnloadUI(SlotType);
        AlreadyUnloaded = true;
        ProxyRef = null;
    }

    public void CloseIfOpen()
    {
        if (IsShowing)
            Unload();
    }

    public virtual void Show()
    {
        if (SlotType == UISlotType.kUndefined)
            return;
        KivUIs.Instance.ActivateSlot(SlotType);
        IsShowing = true;
    }

    public virtual void Hide()
    {
        if (SlotType == UISlotType.kUndefined)
            return;
        KivUIs.Instance.InactivateSlot(SlotType);
        IsShowing = false;
    }

    /// <summary>The owner can call this in each frame. Does nothing by default.</summary>
    public virtual void Update() { }
}
