using Kiv.Client.Profile;
using Kiv.Client.Widgets;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Rooms;

/// <summary>
/// The room that a player has opened. Its owner sets the rules, invites players, adds computer players and starts the match. All players
/// return to it after the match.
/// </summary>
[Stage(StageEnum.kCustomMatchingRoom)]
public sealed class GameStageCustomMatchingRoom : GameStageBaseMatching
{
    private const float CONST_SHAREDLINEPOPUP_TIME = 0.5f, SwitchSeconds = 0.4f;

    private readonly SerialDisposable _switching = new();
    private ProxyData_CustomMatchingRoom_GameConfig _settings = null!;
    private GameMode _modeType;

    /// <summary>The invitations. Other windows use them too, such as a player's small card.</summary>
    public FriendInviteComponent Invitations { get; private set; } = null!;

    protected override UISlotType MainProxySlot => UISlotType.kMatchingRoom_Custom_Main;

    public override void ShowChatBubble(string loginID, string text, bool isTeamChat, ChatActing? chatActing = null)
    {
        if (Room.IsObserver(loginID))
            _settings.ObserverChatBubble.SetText(TypedText.WithEmoji(text));
        else
            base.ShowChatBubble(loginID, text, isTeamChat, chatActing);
    }

    protected override void Initialize()
    {
        _modeType = Room.Mode;
        _settings = KivUIs.Instance.Open<ProxyData_CustomMatchingRoom_GameConfig>(UISlotType.kMatchingRoom_Custom_GameConfig);
        var menu = MainProxy.GetQuickSlotsProxy();
        var bots = new AISettingComponent(_settings);
        Invitations = new FriendInviteComponent();
        var config = new GamePlayConfigComponent(_settings);
        var buttons = new MatchButtonsComponent(menu) { BeforeStart = config.SendConfigSetting };
        ComponentList.AddRange([buttons, new QuickSlotsComponent(menu), config, Invitations, bots]);
        // This component comes first, because the places draw its buttons and are updated after it.
        ComponentList.Insert(0, new OwnerButtonsComponent(Players, Invitations, bots));
        ShowTopBar();
        if (Room is { IsMyPlayerLeader: true, Config: { } agreed })
            KivGameServerManager.Instance.SendCSSCMatchUpdateConfig(agreed.CreateSendConfigMessage());
        Listen(DataManager.Match.ServerData.MatchUpdateConfig, _ => OnMatchUpdateConfig());
        Listen(DataManager.Match.ServerData.MatchRoomUpdateReady, _ => ShowWayOut());
        Listen(DataManager.Match.ServerData.MatchRoomSlotLeft, _ => ShowWayOut());
    }

    protected override void Release()
    {
        _switching.Disposable = null;
        KivUIs.Instance.UnloadUI(UISlotType.kMatchingRoom_Custom_GameConfig);
        if (Room.KickOut)
            Tell.Line("CUSTOMMATCH:MSG_KICKOUT");
    }

    protected override void OnMatchStart()
    {
        RoomTopBar.AllowBack(false);
        base.OnMatchStart();
    }

    protected override void OnMatchRoomLeft()
    {
        if (!HasQuit && !Room.KickOut)
            Tell.Line("ROOM:MSG_SEAT_LOST");
        GoBack();
    }

    // If the client is connected to the game server again, the room no longer exists. Do the same as when the player leaves it.
    protected override void OnBackOnGameServer()
    {
        DataManager.Match.RoomLeft(MatchData.EMatchRoomLeftReasonType.kLeft, Room.PlayerIndex);
        GoBack();
    }

    private void ShowTopBar()
    {
        var helpPage = GameModesTable.GetTableRow((int)Room.Mode)?.EncyclopediaID ?? 0;
        RoomTopBar.Show(I18N.Get("ROOM:WORD_CUSTOM"), helpPage: helpPage, onBack: QuitUnlessReady);
        ShowWayOut();
    }

    /// <summary>Shows the back button only while the player isn't ready. A player who is ready must cancel this first.</summary>
    private static void ShowWayOut() => RoomTopBar.AllowBack(Room.MySlot?.State.Ready != true);

    private void QuitUnlessReady()
    {
        if (!MatchingUILock.Instance.IsLock || Room.KickOut)
            Quit();
    }

    private void OnMatchUpdateConfig()
    {
        var previous = _modeType;
        _modeType = Room.Mode;
        if (previous == _modeType)
            return;
        ShowTopBar();
        if (!previous.IsRequiredProxySwitch(_modeType) && previous.IsIndividualMatch() == _modeType.IsIndividualMatch())
        {
            TellModeChanged();
            return;
        }
        if (GetStageImpl<StageImplProfileWindow>()! is { IsVisible: true } profile)
        {
            profile.Close();
            foreach (var popup in StageImpls.OfType<StagePopup>())
                popup.Close();
        }
        // Cover the room, because all players change their places now.
        _switching.Disposable = null;
        var progress = new UploadInProgressPopup(0, I18N.Get("COMMON:MSG_LOADING_WAITING_ROOM"));
        _switching.Disposable = Disposable.Combine(progress, Observable.Timer(TimeSpan.FromSeconds(SwitchSeconds)).Subscribe(_ =>
        {
            _switching.Disposable = null;
            TellModeChanged();
        }));
    }

    private static void TellModeChanged() => Tell.Line("COMMON:MSG_GAME_MODE_CHANGED", CONST_SHAREDLINEPOPUP_TIME);
}
