namespace Kiv.Client.Stages;

/// <summary>A popup or panel that the back key closes before it goes back in the history.</summary>
public interface IClosePopup
{
    /// <summary>Whether the popup stays open when the stage changes, like a notice or the curtain that hides the change.</summary>
    bool OutlivesStage => false;

    /// <summary>Higher for popups that stay in front of those that open later, such as message boxes.</summary>
    int FrontOrder => 0;

    bool CanClosePopup();
    bool ClosePopup();
}

public interface IBackBtnPolicy;

/// <summary>The back key closes the popup.</summary>
public sealed class AllowBackBtn : IBackBtnPolicy;

/// <summary>The back key does nothing while the popup is open.</summary>
public sealed class DiscardBackBtn : IBackBtnPolicy;

/// <summary>A panel that receives the back key first while it is visible.</summary>
public class PopupImpl<T>(UISlotType slotType = UISlotType.kUndefined) : PartialPanelImpl(slotType), IClosePopup where T : IBackBtnPolicy
{
    public virtual bool OutlivesStage => false;

    public int FrontOrder => KivUIs.Instance.GetSlotFromAllBones(SlotType)?.Row is { Layer: >= SlotLayer.Notice } row ? row.StartSortingOrder : 0;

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
