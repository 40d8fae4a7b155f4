/*
 * Opens and closes a window above the lobby, with View as the only mark of whether it is open.
 * Open creates the view and then hands it to OnOpened, and Close calls OnClosing before it unloads
 * the view. Repeated calls of either return early.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Root;

namespace Kiv.Client.Shops;

/// <summary>A shop that lies over the lobby as a window, and stays out of the history.</summary>
public abstract class LobbyPopup<TView>(UISlotType slot) : StageImpl, IClosePopup where TView : ProxyData
{
    /// <summary>Null while it is closed.</summary>
    protected TView? View { get; private set; }

    protected GameStageLobby Lobby => (GameStageLobby)Stage;

    protected static KivGameServerManager Server => KivGameServerManager.Instance;

    public override void Open(StageContext? context)
    {
        if (View != null)
            return;
        base.Open(context);
        (View, IsVisible) = (KivUIs.Instance.Open<TView>(slot), true);
        // Reported before OnOpened, so that a Close from within OnOpened is reported after the
        // opening.
        UISceneManager.OnPopupOpened(this);
        OnOpened(View);
    }

    public override bool Close()
    {
        if (View == null)
            return true;
        // Runs while View still exists, so that a derived class can use it.
        OnClosing();
        UISceneManager.OnPopupClosed(this);
        View.Unload();
        (View, IsVisible) = (null, false);
        Lobby.MarkAsUpdateLobbyUI();
        return base.Close();
    }

    public bool CanClosePopup() => true;

    public bool ClosePopup() => Close();

    protected abstract void OnOpened(TView view);

    protected virtual void OnClosing() { }
}
