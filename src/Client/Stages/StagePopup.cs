namespace Kiv.Client.Stages;

/// <summary>
/// A screen that opens as a popup above its stage and isn't part of the history. It closes when the player presses the back key or leaves
/// the stage.
/// </summary>
public abstract class StagePopup(UISlotType slot) : StageImpl, IClosePopup
{
    public override bool Close()
    {
        if (!IsVisible)
            return true;
        IsVisible = false;
        OnClosing();
        KivUIs.Instance.UnloadUI(slot);
        UISceneManager.OnPopupClosed(this);
        return base.Close();
    }

    public override void ExitStage(StageEnum targetStage) => Close();

    public bool CanClosePopup() => true;

    public bool ClosePopup() => Close();

    protected T ShowView<T>() where T : ProxyData
    {
        IsVisible = true;
        var view = KivUIs.Instance.Open<T>(slot);
        UISceneManager.OnPopupOpened(this);
        return view;
    }

    /// <summary>
    /// Hides the popup while its data is on the way. The returned action then shows it, or closes it if the player has opened something else
    /// meanwhile.
    /// </summary>
    protected Action HideUntilReady()
    {
        KivUIs.Instance.InactivateSlot(slot);
        var view = KivUIs.Instance.FindProxyBySlotType<ProxyData>(slot);
        var show = UISceneManager.IfStillHere<UISlotType>(KivUIs.Instance.ActivateSlot, () => Close(), opensPopup: true);
        return () =>
        {
            // If the player has closed the popup and opened it again, it waits for the data of the second time.
            if (IsVisible && KivUIs.Instance.FindProxyBySlotType<ProxyData>(slot) == view)
                show(slot);
        };
    }

    /// <summary>Called before the view is unloaded.</summary>
    protected virtual void OnClosing() { }
}
