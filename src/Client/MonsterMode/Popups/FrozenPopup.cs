using Kiv.Engine.Ui;

namespace Kiv.Client.MonsterMode;

/// <summary>A window that pauses the run. Each window has its own pause, so the run continues only when all of them are closed.</summary>
public abstract class FrozenPopup(UISlotType slotType) : PopupImpl<DiscardBackBtn>(slotType)
{
    private IDisposable? _pause;

    public override void Load()
    {
        base.Load();
        // The message about the last ability would cover the top of the window.
        KivUIs.Instance.InactivateSlot(UISlotType.kMMIngame_AddOnSplash);
        _pause ??= Host.Current.Clock.Pause();
        EventSystem.Current?.FocusDefault();
    }

    public override void Unload()
    {
        base.Unload();
        _pause?.Dispose();
        _pause = null;
    }

    /// <summary>Creates an action for a button, which first closes the window. It runs only once.</summary>
    protected Action Closing(Action then) => () =>
    {
        if (!AlreadyUnloaded && ClosePopup())
            then();
    };
}
