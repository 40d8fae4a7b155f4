using System.Collections;
using Kiv.Client.Figures;
using Kiv.Client.Widgets;
using R3;

namespace Kiv.Client.Rooms;

/// <summary>
/// A room in which players wait for their match. It passes changes in the data on to its components. It ends with the match or with a
/// return to the lobby.
/// </summary>
public abstract class GameStageBaseMatching : GameStage
{
    private const float JumpSeconds = 1.5f;

    private bool _needsRefresh, _hasStarted, _isLeaving;
    private Routine? _jump;

    /// <summary>The parts of the screen, in the order in which they are updated.</summary>
    protected List<BaseMatchingComponent> ComponentList { get; } = [];

    /// <summary>Disposed when the player leaves the room.</summary>
    protected CompositeDisposable Disposables { get; } = [];

    /// <summary>True from the moment when the player asks to leave.</summary>
    protected bool HasQuit { get; private set; }

    protected static MatchDataContainer Room => DataManager.Match.CustomData.Data;
    protected abstract UISlotType MainProxySlot { get; }
    protected ProxyData_BaseMatchingRoom MainProxy { get; private set; } = null!;
    protected ProxyData_MatchingRoom_Scoring_CharacterSlot CharacterSlotProxy { get; private set; } = null!;
    protected ReactivePlayerComponent Players { get; private set; } = null!;

    public override void InitializeOnceAtStartup() => NetworkUIView!.KeepAlive = true;

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        (_needsRefresh, _hasStarted, _isLeaving, HasQuit) = (false, false, false, false);
        KivGameServerManager.Instance.IsWallclockSyncEnabled = true;
        SoundClipController.Instance.PlayBGM("bgm_matching");
        MainProxy = KivUIs.Instance.Open<ProxyData_BaseMatchingRoom>(MainProxySlot);
        CharacterSlotProxy = MainProxy.BindPlaces(MainProxySlot);
        Players = new ReactivePlayerComponent(CharacterSlotProxy, isScoring: this is GameStageScoringMatchingRoom);
        MatchingUILock.Instance.SetLock(false);
        MatchingUILock.Instance.LockEvent = () => Tell(static component => component.UILockEvent());
        ComponentList.AddRange([Players, new CountDownComponent(MainProxy)]);
        Initialize();
        Tell(static component => component.Init());
        Tell(static component => component.OnRefresh(Room));
        ListenToRoom();
    }

    public override void UpdateStage()
    {
        base.UpdateStage();
        if (_needsRefresh)
        {
            _needsRefresh = false;
            Tell(static component => component.OnRefresh(Room));
            Room.ResetChangedPlaceIndexSortedSlots();
        }
        Tell(static component => component.OnStageUpdate());
    }

    public override void ExitStage()
    {
        base.ExitStage();
        Disposables.Clear();
        Tell(static component => component.OnDestory());
        ComponentList.Clear();
        MatchingUILock.Instance.LockEvent = null;
        MatchingUILock.Instance.SetLock(false);
        Release();
        KivUIs.Instance.UnloadUI(MainProxySlot);
        RoomTopBar.Hide();
        MeshesStorage.Instance.DestroyStoredMeshes();
    }

    /// <summary>Shows a chat line above its speaker. If the line is an emoji that the speaker owns, the character acts it.</summary>
    public virtual void ShowChatBubble(string loginID, string text, bool isTeamChat, ChatActing? chatActing = null) =>
        Players.ShowChatBubble(loginID, text, isTeamChat, chatActing);

    /// <summary>Fills the screen, which is already loaded, and adds the room's own components.</summary>
    protected abstract void Initialize();

    protected virtual void Release() { }

    /// <summary>Called when the client is connected to the game server again, which means that the match was cancelled.</summary>
    protected virtual void OnBackOnGameServer() => TellCancelled(static () => KivGameServerManager.Instance.CloseSession(ESessionEventType.kClosedByClient));

    /// <summary>Called when the server has removed the player from the room.</summary>
    protected virtual void OnMatchRoomLeft() => TellCancelled(GoBack);

    protected virtual void OnMatchStart()
    {
        Tell(static component => component.OnMatchStart());
        _jump = StartRoutine(PlayJumpAndTransitionGameScene());
    }

    protected void Quit()
    {
        if (HasQuit)
            return;
        HasQuit = true;
        if (DataManager.Match.CustomData.State == MatchData.EStageID.kNotInGame)
            GoBack();
        else
            KivGameServerManager.Instance.SendCSQuitMatch();
    }

    /// <summary>Returns to the screen of the lobby from which the player came.</summary>
    protected void GoBack() => Disposables.Add(Observable.NextFrame().Subscribe(_ => UISceneManager.Leave(MyStage)));

    protected void TellCancelled(Action onOk) => SharedOkMessageBox.Instance.Add(I18N.Get("EC_MATCH_CANCEL_UNSTABLE_PLAYER"), () =>
    {
        if (IsMyStageEnabled())
            onOk();
    });

    /// <summary>Calls the listener whenever the field is set, until the player leaves the room.</summary>
    protected void Listen<T>(DataField<T> field, Action<T> listener) => Disposables.Add(field.Listen(listener));

    private void ListenToRoom()
    {
        var pushes = DataManager.Match.ServerData;
        var match = DataManager.Match.CustomData;
        var server = KivGameServerManager.Instance;
        RefreshOn(match.MatchRoomJoined);
        RefreshOn(pushes.MatchRoomJoinComplete);
        RefreshOn(pushes.MatchRoomSlotJoined);
        RefreshOn(pushes.MatchRoomSlotLeft);
        RefreshOn(pushes.MatchRoomUpdateCharacter);
        RefreshOn(pushes.MatchRoomUpdatePet);
        RefreshOn(pushes.MatchRoomUpdateReady);
        RefreshOn(pushes.MatchRoomUpdateSlot);
        RefreshOn(pushes.MatchRoomUpdateSkill);
        RefreshOn(pushes.MatchRoomUpdateTeam);
        RefreshOn(pushes.MatchRoomAIData);
        RefreshOn(pushes.MatchUpdateConfig);
        Listen(match.CountDown, countdown => Tell(component => component.OnCountDown(countdown)));
        Listen(pushes.MatchStart, _ => StartOnce());
        Listen(pushes.MatchRoomLeft, _ =>
        {
            _jump?.Stop();
            // Return to the lobby at once. The connection changes back to the game server meanwhile, which can take seconds.
            if (HasQuit)
                GoBack();
        });
        // The match may have started before the player entered the room.
        if (match.State == MatchData.EStageID.kGamePlaying)
            Disposables.Add(Observable.NextFrame().Subscribe(_ => StartOnce()));
        Disposables.Add(server.WaitForBecameGameFlavorServer().Subscribe(_ => LeaveOnce()));

        void RefreshOn<T>(DataField<T> field) => Listen(field, _ => _needsRefresh = true);
    }

    private void StartOnce()
    {
        if (_hasStarted)
            return;
        _hasStarted = true;
        OnMatchStart();
    }

    private void LeaveOnce()
    {
        if (_isLeaving)
            return;
        _isLeaving = true;
        _jump?.Stop();
        if (DataManager.Match.CustomData.State == MatchData.EStageID.kNotInGame)
            OnMatchRoomLeft();
        else
            OnBackOnGameServer();
    }

    private IEnumerator PlayJumpAndTransitionGameScene()
    {
        yield return Wait.Seconds(JumpSeconds);
        var info = new MatchingInfo { MatchId = Room.MatchId, SlotInfos = Room.Copy().Slots };
        UISceneManager.MoveNext(StageEnum.kGamePlay, info, ignoreGlobalBackBtnVisibility: true);
    }

    /// <summary>Calls all components, even if one of them throws an exception.</summary>
    private void Tell(Action<BaseMatchingComponent> news)
    {
        for (var i = 0; i < ComponentList.Count; i++)
            Host.Guard(ComponentList[i], news);
    }
}
