using Kiv.Engine.Ui;

namespace Kiv.Client.MonsterMode;

/// <summary>A window that pauses the run. Each holds its own pause, so closing one doesn't resume the game while another is open.</summary>
public abstract class FrozenPopup(UISlotType slotType) : PopupImpl<DiscardBackBtn>(slotType)
{
    private IDisposable? _pause;

    public override void Load()
    {
        base.Load();
        _pause ??= Host.Current.Clock.Pause();
        EventSystem.Current?.FocusDefault();
    }

    public override void Unload()
    {
        base.Unload();
        _pause?.Dispose();
        _pause = null;
    }

    /// <summary>A button's handler that closes the window first, and acts only once.</summary>
    protected Action Closing(Action then) => () =>
    {
        if (!AlreadyUnloaded && ClosePopup())
            then();
    };
}
