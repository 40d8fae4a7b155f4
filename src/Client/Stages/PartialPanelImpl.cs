namespace Kiv.Client.Stages;

/// <summary>A part of a screen that owns one slot. Its life: load, fill the view model, show; then hide to keep it, or unload.</summary>
public class PartialPanelImpl(UISlotType slotType = UISlotType.kUndefined)
{
    /// <summary>kUndefined for a panel without slot.</summary>
    public UISlotType SlotType { get; protected set; } = slotType;

    /// <summary>The view model, while loaded.</summary>
    public ProxyData? ProxyRef { get; protected set; }

    public bool IsShowing { get; protected set; }
    public bool AlreadyUnloaded { get; protected set; }

    /// <summary>Loads the slot, visible at once, and binds its controls.</summary>
    public virtual void Load()
    {
        AlreadyUnloaded = false;
        if (SlotType == UISlotType.kUndefined)
            return;
        ProxyRef = KivUIs.Instance.LoadUI<ProxyData>(SlotType);
        if (ProxyRef != null)
            KivUIs.Instance.UpdateProxyAndControls(ProxyRef);
    }

    /// <summary>Loads and shows it; the view model can be filled at once.</summary>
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

    /// <summary>For the owner to call each frame, if it needs to.</summary>
    public virtual void Update() { }
}
