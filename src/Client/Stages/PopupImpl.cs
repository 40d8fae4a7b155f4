namespace Kiv.Client.Stages;

/// <summary>What the back key closes before it moves the history.</summary>
public interface IClosePopup
{
    /// <summary>Whether it stays when its stage is left, like a notice or the curtain over the change.</summary>
    bool OutlivesStage => false;

    bool CanClosePopup();
    bool ClosePopup();
}

public interface IBackBtnPolicy;

/// <summary>The back key closes the popup.</summary>
public sealed class AllowBackBtn : IBackBtnPolicy;

/// <summary>The back key does nothing while the popup is open.</summary>
public sealed class DiscardBackBtn : IBackBtnPolicy;

/// <summary>A panel that gets the back key first while it is shown.</summary>
public class PopupImpl<T>(UISlotType slotType = UISlotType.kUndefined) : PartialPanelImpl(slotType), IClosePopup where T : IBackBtnPolicy
{
    public virtual bool OutlivesStage => false;

    public override void Show()
    {
        UISceneManager.OnPopupOpened(this);
        base.Show();
    }

    public override void Hide()
    {
        UISceneManager.OnPopupClosed(this);
        base.Hide();
    }

    public virtual bool CanClosePopup() => typeof(T) == typeof(AllowBackBtn);

    public virtual bool ClosePopup()
    {
        Unload();
        return true;
    }
}

public class PopupImpl(UISlotType slotType = UISlotType.kUndefined) : PopupImpl<DiscardBackBtn>(slotType);
