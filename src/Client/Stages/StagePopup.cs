namespace Kiv.Client.Stages;

/// <summary>A screen that opens as a popup over its stage and stays out of the history. The back key closes it, and so does leaving the stage.</summary>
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

    /// <summary>Called while the view is still loaded.</summary>
    protected virtual void OnClosing() { }
}
