using Kiv.Client.Lobby;
using Kiv.Client.Widgets;

namespace Kiv.Client.Social;

/// <summary>The screen for clubs. Members see their club; other players choose whether to create a club or to look for one.</summary>
[LobbyScreen(ELobbyScreen.kClub)]
public sealed class StageImplClub : StageImpl, IClosePopup
{
    private readonly PartialPanelImpl _choice = new(UISlotType.kClub_Panel_CreateOrJoin);
    private readonly PopupImplClubCreateNew _creation = new();
    private PanelImplClubMain? _main;
    private ClubContext _context = new();
    private IDisposable? _admission;

    /// <summary>Requests the player's club and updates the lobby's club tag, even if the player is no longer a member.</summary>
    /// <param name="onRefused">Runs after the player has closed the message about a refusal.</param>
    internal static void RequestMyClub(Action<SCClubInfo> onOk, Action? onRefused = null) =>
        KivGameServerManager.Instance.SendCSSCClubInfo(new CSClubInfo(), reply =>
        {
            if (!Tell.Succeeded(reply.result, 1.5f))
            {
                onRefused?.Invoke();
                return;
            }
            if (reply.info == null)
                DataManager.User.ServerData.ClubName.Value = "";
            onOk(reply);
        });

    internal static void TellWatchingFailed() => Tell.Line("COMMON:MSG_OBSERVE_MATCH_ERROR_1");

    /// <summary>
    /// Shows a message if the player can't watch a member's match. This works even if they have closed the list of members meanwhile.
    /// </summary>
    public override void InitializeOnce() => KivGameServerManager.Instance.OnMatchJoinFailure += _ =>
    {
        var isWatching = DataManager.User.CustomData.IsWatching;
        if (!IsMyImplEnabled() || !isWatching)
            return;
        isWatching.Value = false;
        TellWatchingFailed();
    };

    public override void Open(StageContext? context)
    {
        if (IsVisible)
            return;
        _context = context as ClubContext ?? new ClubContext();
        UISceneManager.MoveNext(this, _context);
        base.Open(_context);
        IsVisible = true;
        KivUIs.Instance.Open<ProxyData_Club_StageImpl>(UISlotType.kClub_StageImpl);
        GameStageLobby.Instance.TopUserInfo.SetAsShopMode(I18N.Get("CLUB:WORD_CLUB"));
        DataManager.User.RefreshClubNotificationAtLobby();
        _admission = DataManager.User.ServerData.ClubName.Listen(OnClubNamed);
        RequestMyClub(ShowPanel, Leave);
    }

    public override bool Close()
    {
        if (!IsVisible)
            return true;
        DisposableHelper.Emptify(ref _admission);
        UISceneManager.OnPopupClosed(this);
        _creation.Unload();
        _choice.Unload();
        _main?.Unload();
        (_main, IsVisible) = (null, false);
        KivUIs.Instance.UnloadUI(UISlotType.kClub_StageImpl);
        GameStageLobby.Instance.TopUserInfo.SetAsLobbyMode();
        return base.Close();
    }

    public override void ExitStage(StageEnum targetStage) => Close();

    public override void UpdateImpl() => _main?.Update();

    /// <summary>Called when a club has accepted the player. If they have the screen open, shows their new club.</summary>
    private void OnClubNamed(string name)
    {
        if (name == "")
            return;
        UISceneManager.OnPopupClosed(this);
        if (_main != null)
            _main.Welcome();
        else
            RequestMyClub(ShowPanel);
    }

    private void ShowPanel(SCClubInfo myClub)
    {
        if (!IsVisible || _main != null)
            return;
        if (myClub.info != null)
        {
            ShowPanelMain(myClub);
            return;
        }
        var view = _choice.Open<ProxyData_Club_PanelSelectToCreateOrToJoin>();
        view.ButtonProceedToJoin.Value = () => ShowPanelMain(myClub);
        view.ButtonProceedToCreate.Value = () =>
        {
            _creation.Open(onCancelled: () => ShowPanel(myClub), onCreated: () => RequestMyClub(ShowPanel));
            _choice.Unload();
        };
    }

    private void ShowPanelMain(SCClubInfo myClub)
    {
        _choice.Unload();
        _creation.Unload();
        (_main = new PanelImplClubMain(myClub, _context)).Open();
        // From the list of clubs, the back key first leads to the choice between looking for a club and creating one.
        if (myClub.info == null)
            UISceneManager.OnPopupOpened(this);
    }

    bool IClosePopup.CanClosePopup() => true;

    bool IClosePopup.ClosePopup()
    {
        _main?.Unload();
        _main = null;
        // A player who joins or creates a club after looking at others sees their own club first.
        _context.MainMenuToggleIndex = (int)PanelImplClubMain.EMainMenu.kMyClub;
        RequestMyClub(ShowPanel, Leave);
        return true;
    }

    private void Leave()
    {
        if (IsVisible)
            UISceneManager.MoveBack();
    }

    /// <summary>The tabs that the player has chosen. The history keeps them for the way back.</summary>
    public sealed class ClubContext : StageContext
    {
        public int MainMenuToggleIndex { get; set; }
        public int SubMenuToggleIndex { get; set; }
    }
}

public sealed class ProxyData_Club_StageImpl : ProxyData;

public sealed class ProxyData_Club_PanelSelectToCreateOrToJoin : ProxyData
{
    public readonly ButtonField ButtonProceedToCreate = new(), ButtonProceedToJoin = new();
}
