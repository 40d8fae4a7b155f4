using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using R3;

namespace Kiv.Client.Lobby;

/// <summary>
/// The stage between matches. It contains the screens, runs their commands and searches for matches. Its <see cref="ILobbyPart"/>s fill the
/// view. They are created when the player enters the lobby, and are refreshed together when something has changed.
/// </summary>
[Stage(StageEnum.kLobby)]
public sealed partial class GameStageLobby : GameStage
{
    private readonly List<ILobbyPart> _parts = [];
    private readonly List<PopupImplCommonReward> _unreadRewards = [];
    private RoomTransition _transition = null!;
    private EntryPopups _popups = null!;
    private bool _needsRefresh;
    private double _nextSecond;
    private Action? _returnFocus;

    public GameStageLobby()
    {
        Screens = new LobbyScreens(this);
        MatchEntry = new MatchEntry(this);
        Shops = new ShopEntrances(this);
    }

    public static GameStageLobby Instance => (GameStageLobby)GameStageContainer.GetScene(StageEnum.kLobby)!;

    public LobbyScreens Screens { get; }
    public MatchEntry MatchEntry { get; }
    public ShopEntrances Shops { get; }
    public LobbyParty Party { get; } = new();
    public MatchSearch Matching { get; private set; } = null!;

    /// <summary>Null outside the lobby; so is <see cref="Figures"/>.</summary>
    public ProxyData_Lobby? LobbyUI { get; private set; }

    public LobbyFigures? Figures { get; private set; }
    public ProxyData_TopUserInfo TopUserInfo => KivUIs.Instance.GetProxyBySlotType<ProxyData_TopUserInfo>(UISlotType.kGlobal_TopUserInfo)!;

    /// <summary>True while the numbers in the top bar don't change, because they would reveal a prize before it is shown.</summary>
    public bool IsPausedUpdatingTopUserInfo
    {
        get;
        set => (field, _needsRefresh) = (value, true);
    }

    /// <summary>Disposed when the player leaves the lobby.</summary>
    public CompositeDisposable Disposables { get; } = [];

    /// <summary>
    /// The penalties for a long absence from the ladders that the player hasn't seen yet. The popup that shows a penalty removes it from
    /// this list.
    /// </summary>
    public List<SCLadderDiapausePenalty> LadderPaneltyNotShown { get; } = [];

    /// <summary>True if no screen covers the lobby, and no entry popup is open or waiting.</summary>
    public bool IsIdle => IsSettled && IsOnTop;

    /// <summary>True if no entry popup is open or waiting. The player may be on a screen of the lobby.</summary>
    public bool IsSettled => IsMyStageEnabled() && !_popups.IsBusy && (IsOnTop || UISceneManager.GetLastScene() is StageImpl);

    /// <summary>Whether a screen or a window covers the lobby. The choice of the computer's level is a part of the lobby.</summary>
    public bool IsCovered => !IsIdle || (UISceneManager.HasOpenPopup && Matching.State != EMatchingStateType.kSelectAILevel);

    /// <summary>True if the player has come from a match and hasn't opened a screen of the lobby since then.</summary>
    public bool FollowsMatch { get; private set; }

    /// <summary>True while the player is moving to a match or a room. They wouldn't see a popup that opens now.</summary>
    public bool IsLeaving => _transition.IsLeaving;

    private static KivGameServerManager Server => KivGameServerManager.Instance;
    private bool IsOnTop => UISceneManager.GetLastScene() == this;

    public void MarkAsUpdateLobbyUI() => _needsRefresh = true;

    /// <summary>Refreshes the lobby whenever a field changes, until the lobby is left.</summary>
    public void RefreshOn<T>(params DataField<T>[] fields)
    {
        foreach (var field in fields)
            During(field, _ => _needsRefresh = true);
    }

    /// <summary>Calls the action whenever the field changes, until the player leaves the lobby.</summary>
    public void During<T>(DataField<T> field, Action<T> onChanged) => Disposables.Add(field.Listen(onChanged));

    public override StageImpl AddStageImpl(Type type)
    {
        var screen = base.AddStageImpl(type);
        Screens.OnHosted(screen);
        screen.RegisterContextListener(ReceiveDataContext);
        return screen;
    }

    public override void InitializeOnceAtStartup()
    {
        NetworkUIView!.KeepAlive = true;
        // These replies mustn't block the screen. They are requested whenever the player enters the lobby or the shop, or when a day ends,
        // and a blocked screen would lose the player's click.
        NetworkUIView.BackgroundReplies =
        [
            MessageType.sc_match_schedule, MessageType.sc_newbie_quest_info, MessageType.sc_season_event_info, MessageType.sc_check_file,
            MessageType.sc_rolling_notice, MessageType.sc_package_box_data, MessageType.sc_show_package_box, MessageType.sc_user_status,
            MessageType.sc_show_box_center, MessageType.sc_qa_information, MessageType.sc_shop_banner, MessageType.sc_get_money_shop_history,
            MessageType.sc_event_center_data, MessageType.sc_timed_event_data, MessageType.sc_timed_event_show, MessageType.sc_show_quest,
        ];
        Matching = new MatchSearch(Party, IsMyStageEnabled);
        _transition = new RoomTransition(this);
        _popups = new EntryPopups(this);
        Server.SessionOpened += _popups.Forget;
        Matching.Changed += MarkAsUpdateLobbyUI;
        Matching.Found += OnMatchFound;
        Server.OnLadderDiapausePenalty += LadderPaneltyNotShown.Add;
        Server.PlayerChanged += LadderPaneltyNotShown.Clear;
        Server.PlayerChanged += _unreadRewards.Clear;
        Server.OnUpdateTime += static time => ServerTime.SetCurrentUtcServerTime(DateTimeExtension.FromUtcTimestamp(time));
        DataManager.Inventory.CustomData.PartItemList.OnChanged += JOVTimers.Instance.DataUpdateForItem;
        DataManager.User.ServerData.ProfileBoxBorders.OnChanged += JOVTimers.Instance.DataUpdateForProfileBoxBorders;
    }

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        SoundClipController.Instance.PlayBGM("bgm_lobby");
        // After a match, the focus belongs on Play. After a visit to one of these stages, it returns to the button that led there.
        if (GameStageContainer.Instance.PreviousStage is StageEnum.kMMLobby or StageEnum.kPlaza or StageEnum.kGameReplay or StageEnum.kMinigame
            or StageEnum.kCustomMatchingRoom or StageEnum.kTrainingGround
            || (GameStageContainer.Instance.PreviousStage == StageEnum.kTutorial && !IsOnTop))
            _returnFocus?.Invoke();
        else
            EventSystem.Current?.ForgetFocus();
        // Don't block the lobby while the client connects to the game server again after a room.
        NetworkUIView!.MovesInBackground = true;
        Disposables.Add(Server.WaitForBecameGameFlavorServer().Subscribe(_ => NetworkUIView.MovesInBackground = false));
        Party.LastPartyParingDataContext = null;
        FollowsMatch = GameStageContainer.Instance.PreviousStage is StageEnum.kGamePlay or StageEnum.kGameScoreResult;
        // Reset this here, because it must also happen after a match that couldn't be shown.
        (DataManager.User.CustomData.IsWatching.Value, DataManager.User.CustomData.WatchingTarget.Value) = (false, "");
        Matching.ResetMatching();
        _transition.OnLobbyEntered();
        Server.SendRequestMatchSchedule();
        Server.UpdateParty();
        var view = LobbyUI = KivUIs.Instance.Open<ProxyData_Lobby>(UISlotType.kLobby_Main);
        _parts.AddRange(
        [
            new LobbyTopBar(this), new LobbyMenu(this, view), new PlayCard(this, view), new SearchCard(view, Matching), new ConfirmationView(Matching),
            Figures = new LobbyFigures(this, view), new SkillSummary(this, view), new PassPlate(this, view), new SeasonEventButton(this, view),
            new FollowNotice(this, view), new LobbyUpkeep(this), .. Screens.All<ILobbyPart>(), new LobbyBadges(this, view),
        ]);
        RefreshOn(DataManager.User.ServerData.CreditPoint, DataManager.User.ServerData.Level);
        RefreshOn(DataManager.User.CustomData.MatchScheduleData);
        RefreshOn(DataManager.Invitations.CustomData.HasParty);
        RefreshOn(DataManager.Maintenance.CustomData.ContentsAvailabilities);
        StartRoutine(LobbyTutorials.GuideToTeamMatchRoutine(this, view));
        if (Screens.Has(ELobbyScreen.kGrowthGuide))
            StartRoutine(GuideBubble.Run(view));
        LobbyTutorials.ReportFirstVisit();
    }

    public override void EnterStageImpls()
    {
        base.EnterStageImpls();
        if (DataManager.User.ServerData.IsNeedLocalPushProcess)
            RegisterAllLocalPush();
        _popups.RestorePurchases();
        if (IsOnTop)
            _popups.StartOpeningModalPopups();
        RefreshParts();
    }

    public override void UpdateStage()
    {
        base.UpdateStage();
        Matching.Update();
        if (Matching.IsUnderWay && Screens.Find(ELobbyScreen.kArcadeCenter) is { IsVisible: true })
            Screens.ResetAllStageImpls();
        // While a screen covers the lobby, keys must not reach the buttons below.
        LobbyUI?.ActiveControls.Value = IsOnTop;
        if (_needsRefresh)
            RefreshParts();
        if (Uptime.ElapsedSeconds >= _nextSecond)
        {
            _nextSecond = Uptime.ElapsedSeconds + 1;
            ForEachPart(static part => part.EachSecond());
            ShowUnreadRewards();
        }

        ForEachPart(static part => part.Update());
        _transition.HandleStageTransition();
    }

    public override void OnEnterBackward()
    {
        if (!_transition.IsLeaving)
            _popups.StartOpeningModalPopups();
    }

    public override void OnReturnFromImpl()
    {
        FollowsMatch = false;
        Screens.ForceCloseAllStageImpls();
        UISlotType.kLobby_Main.Activate();
        UISlotType.kGlobal_TopUserInfo.Activate();
        TopUserInfo.SetAsLobbyMode(OnUIBackStage);
        // Update the party, because the player may have changed something that the partner sees.
        Server.UpdateParty();
        MarkAsUpdateLobbyUI();
    }

    /// <summary>During a search, the back key cancels the search.</summary>
    public override bool TakeBackKey()
    {
        if (Matching.CanCancel)
            Matching.OnCancelMatch();
        return Matching.IsUnderWay;
    }

    public override void ExitStage()
    {
        base.ExitStage();
        _returnFocus = EventSystem.Current?.KeepFocus();
        // Stop the queue first. Otherwise, closing an entry popup would open the next one above the new stage.
        _popups.Suspend();
        Screens.ForceCloseAllStageImpls();
        SharedTooltip.CloseTooltip();
        QuickToolTipExtension.UnloadTooltip();
        SharedPopupProvider.ReleaseProxies();
        CloseRewards();
        ForEachPart(static part => part.Dispose());
        _parts.Clear();
        Disposables.Clear();
        LobbyUI.Unload();
        (LobbyUI, Figures, IsPausedUpdatingTopUserInfo) = (null, null, false);
        DataManager.Match.CustomData.MatchingStateInLobby.Value = EMatchingStateType.kNone;
        DataManager.Friend.ResetLobbyExclusiveValue();
    }

    /// <summary>Replaces the registered reminders with those that the screens need now.</summary>
    public void RegisterAllLocalPush()
    {
        DataManager.User.ServerData.IsNeedLocalPushProcess.Value = false;
        var sources = Screens.All<ILocalPush>().ToList();
        // Remove only the reminders of the screens, because the login has already registered those of events.
        PlatformManager.Instance.UnregisterLocalPush(sources.SelectMany(static source => source.LocalPushIds));
        PlatformManager.Instance.RegisterLocalPush(sources.SelectMany(static source => source.GetLocalPushList()).Where(static push =>
            push.Date > ServerTime.UtcNow));
    }

    /// <summary>Closes the windows with rewards because the player goes elsewhere. The lobby shows them again later.</summary>
    internal void CloseRewards() => _unreadRewards.AddRange(PopupImplCommonReward.CloseAll());

    /// <summary>Shows a window with rewards when the player is back in the lobby.</summary>
    internal void ShowLater(PopupImplCommonReward rewards) => _unreadRewards.Add(rewards);

    internal void ShowGains() => ForEachPart(static part => part.ShowGains());

    internal void OnUIBackStage()
    {
        // The back arrow does the same as Escape, which first closes what is open on the screen, such as the colours of a character.
        if (IsMyStageEnabled() && FocusScope.Current?.TryClose() != true)
            UISceneManager.MoveBack();
    }

    private static void OnMatchFound()
    {
        // The popup would cover the found match until the time to accept is over.
        UISceneManager.ClosePopup<PopupImplQuitApplication>();
        SoundClipController.Instance.PlayFXClip("lobby_matched");
        JOVHandHeld.Vibrate();
    }

    private void ShowUnreadRewards()
    {
        if (IsCovered || IsLeaving || Matching.IsUnderWay)
            return;
        _unreadRewards.ForEach(static popup => popup.Show());
        _unreadRewards.Clear();
    }

    private void RefreshParts()
    {
        _needsRefresh = false;
        ForEachPart(static part => part.Refresh());
    }

    private void ForEachPart(Action<ILobbyPart> action)
    {
        for (var i = 0; i < _parts.Count; i++)
            Host.Guard(_parts[i], action);
    }

    private void ReceiveDataContext(StageImplDataContext context)
    {
        if (context is not StageImplUpdatePairingDC party)
            return;
        var hasQuit = party is { Enter: false, Quit: true };
        Party.LastPartyParingDataContext = hasQuit ? null : party;
        MarkAsUpdateLobbyUI();
        if (hasQuit)
            Matching.RequestCancelMatch(onPairing: true);
        else if (party.Enter && IsMyStageEnabled())
            Screens.ResetAllStageImpls();
    }
}
