namespace Kiv.Client.Lobby;

/// <summary>A popup that belongs to the lobby. When it has closed, the lobby is refreshed.</summary>
public abstract class LobbyPopup<TView>(UISlotType slot) : StagePopup(slot) where TView : ProxyData
{
    /// <summary>Null while the popup is closed.</summary>
    protected TView? View { get; private set; }

    protected GameStageLobby Lobby => (GameStageLobby)Stage;

    protected static KivGameServerManager Server => KivGameServerManager.Instance;

    public override void Open(StageContext? context)
    {
        if (View != null)
            return;
        base.Open(context);
        View = ShowView<TView>();
        OnOpened(View);
    }

    public override bool Close()
    {
        if (View == null)
            return true;
        base.Close();
        View = null;
        Lobby.MarkAsUpdateLobbyUI();
        return true;
    }

    protected abstract void OnOpened(TView view);
}
