using Kiv.Client.Widgets;
using R3;

namespace Kiv.Client.Lobby;

/// <summary>A screen of the lobby that fills the window, stands in the history and borrows the top bar.</summary>
public abstract class LobbyPage<TView>(UISlotType slot) : StageImpl where TView : ProxyData
{
    /// <summary>Null while it is closed.</summary>
    protected TView? View { get; private set; }

    /// <summary>Disposed when it closes: subscriptions, panels, popups.</summary>
    protected CompositeDisposable Disposables { get; } = [];

    protected GameStageLobby Lobby => (GameStageLobby)Stage;

    protected static KivGameServerManager Server => KivGameServerManager.Instance;

    public override void Open(StageContext? context)
    {
        if (View != null)
            return;
        UISceneManager.MoveNext(this, context);
        base.Open(context);
        (View, IsVisible) = (KivUIs.Instance.Open<TView>(slot), true);
        UISlotType.kLobby_Main.inactivate();
        OnOpened(View, context);
    }

    public override bool Close()
    {
        if (View is not { } view)
            return true;
        OnClosing(view);
        (View, IsVisible) = (null, false);
        StopRoutines();
        Disposables.Clear();
        SharedTooltip.CloseTooltip();
        view.Unload();
        UISlotType.kLobby_Main.Activate();
        Lobby.TopUserInfo.SetAsLobbyMode();
        Lobby.MarkAsUpdateLobbyUI();
        return base.Close();
    }

    protected abstract void OnOpened(TView view, StageContext? context);

    protected virtual void OnClosing(TView view) { }

    protected void ShowTitle(string title, StageImplEncyclopedia.EPage help = StageImplEncyclopedia.EPage.kNone)
    {
        var bar = Lobby.TopUserInfo;
        bar.SetAsShopMode(title);
        bar.InfoButtonActive.Value = help != default;
        bar.OnClickInfoPopup.Value = () => StageImplEncyclopedia.OpenEncyclopedia(help);
    }

    /// <summary>Ties the popup to the screen, so that it closes when the screen does.</summary>
    protected T Own<T>(T popup) where T : PartialPanelImpl
    {
        Disposables.Add(Disposable.Create(popup.CloseIfOpen));
        return popup;
    }

    /// <summary>Draws now, and again whenever the field changes while the screen is open.</summary>
    protected void Follow<T>(DataField<T> field, Action draw)
    {
        Disposables.Add(field.Listen(draw));
        draw();
    }
}
