using System.Collections;
using Kiv.Client.Widgets;
using R3;

namespace Kiv.Client.Lobby;

/// <summary>A screen that fills the lobby's window. It is part of the history and uses the top bar.</summary>
public abstract class LobbyPage(UISlotType slot) : StageImpl
{
    /// <summary>Disposed when the screen closes. Contains subscriptions, panels and popups.</summary>
    protected CompositeDisposable Disposables { get; } = [];

    /// <summary>What the player has received and will soon be shown. If they leave the screen before that, they are shown it at once.</summary>
    protected List<PbAddedItem> DueRewards { get; } = [];

    protected GameStageLobby Lobby => (GameStageLobby)Stage;

    protected static KivGameServerManager Server => KivGameServerManager.Instance;

    protected UISlotType Slot => slot;

    public override void Open(StageContext? context)
    {
        UISceneManager.MoveNext(this, context);
        base.Open(context);
    }

    public override bool Close()
    {
        StopRoutines();
        Disposables.Clear();
        if (!IsVisible)
            return true;
        IsVisible = false;
        SharedTooltip.CloseTooltip();
        KivUIs.Instance.UnloadUI(slot);
        UISlotType.kLobby_Main.Activate();
        UISlotType.kGlobal_TopUserInfo.Activate();
        Lobby.TopUserInfo.SetAsLobbyMode();
        Lobby.MarkAsUpdateLobbyUI();
        ShowDueRewards();
        return base.Close();
    }

    public override void ExitStage(StageEnum targetStage)
    {
        Close();
        base.ExitStage(targetStage);
    }

    protected void ShowDueRewards()
    {
        if (DueRewards.Count > 0)
            new PopupImplCommonReward(DueRewards).Show();
        DueRewards.Clear();
    }

    /// <summary>Shows the screen's view in place of the lobby's main view.</summary>
    protected T ShowView<T>() where T : ProxyData
    {
        var view = KivUIs.Instance.Open<T>(slot);
        IsVisible = true;
        UISlotType.kLobby_Main.inactivate();
        return view;
    }

    protected void ShowTitle(string title, StageImplEncyclopedia.EPage help = StageImplEncyclopedia.EPage.kNone)
    {
        var bar = Lobby.TopUserInfo;
        bar.SetAsShopMode(title);
        bar.InfoButtonActive.Value = help != default;
        bar.OnClickInfoPopup.Value = () => StageImplEncyclopedia.OpenEncyclopedia(help);
    }

    protected void OnClose(Action action) => Disposables.Add(Disposable.Create(action));

    /// <summary>Makes the popup close together with the screen.</summary>
    protected T Own<T>(T popup) where T : PartialPanelImpl
    {
        OnClose(popup.CloseIfOpen);
        return popup;
    }

    /// <summary>Calls the action whenever the field changes, until the screen closes.</summary>
    protected void Watch<T>(DataField<T> field, Action onChanged) => Disposables.Add(field.Listen(onChanged));

    /// <summary>Draws now, and again whenever the field changes while the screen is open.</summary>
    protected void Follow<T>(DataField<T> field, Action draw)
    {
        Watch(field, draw);
        draw();
    }

    /// <summary>Wraps a callback so that it does nothing after the screen has closed.</summary>
    protected Action<T> WhileOpen<T>(Action<T> callback)
    {
        var isOpen = true;
        OnClose(() => isOpen = false);
        return value =>
        {
            if (isOpen)
                callback(value);
        };
    }

    protected void RunWhileOpen(IEnumerator steps) => OnClose(StartRoutine(steps).Stop);
}

/// <summary>A page that shows its view as soon as it opens.</summary>
public abstract class LobbyPage<TView>(UISlotType slot) : LobbyPage(slot) where TView : ProxyData
{
    /// <summary>Null while the screen is closed.</summary>
    protected TView? View { get; private set; }

    public override void Open(StageContext? context)
    {
        if (View != null)
            return;
        base.Open(context);
        View = ShowView<TView>();
        OnOpened(View, context);
    }

    public override bool Close()
    {
        if (View is not { } view)
            return true;
        OnClosing(view);
        View = null;
        return base.Close();
    }

    protected abstract void OnOpened(TView view, StageContext? context);

    protected virtual void OnClosing(TView view) { }

    /// <summary>
    /// Call this with the rewards in a reply of the server. If the player has left the screen meanwhile, they are shown the rewards at once.
    /// </summary>
    /// <returns>Whether the screen is still open.</returns>
    protected bool Receive(TView view, IEnumerable<PbAddedItem> rewards)
    {
        DueRewards.AddRange(rewards);
        if (View != view)
            ShowDueRewards();
        return View == view;
    }
}
