using Kiv.Client.Match;
using static Kiv.Client.Net.ESessionEventType;

namespace Kiv.Client.Stages;

/// <summary>
/// Handles the connection to the game server in a stage. It blocks the screen during a request, restores a lost connection, and returns to
/// the launcher when the session has ended.
/// </summary>
public sealed class NetworkUIComponent
{
    private const int AUTO_RETRY_COUNT = 3;
    private const float AUTO_RETRY_INTERVAL = 3;

    /// <summary>How long the server keeps a session without a connection, in seconds, unless the server restarts.</summary>
    private const double SessionLife = 290;

    private IDisposable? _view;
    private int _retriesLeft;
    private float _timeToRetry;
    private bool _isReconnecting;
    private bool _isAsking;
    private bool _hasJustTried;

    public enum ENetworkUIStateType
    {
        kInit, kIdle, kAskReconnect, kSessionInvalidatedMessage, kReplyInProgress, kConnectionInProgress, kRedirectionInProgress, kPause,
    }

    public enum ENetworkUIType { kNone, kReconnectConfirmation, kMessageBlocker, kSessionInvalidation }

    /// <summary>
    /// If false, this component shows nothing and changes no stage. If the session ends meanwhile, the next stage returns to the launcher.
    /// </summary>
    public bool Active { get; set; } = true;

    /// <summary>Restore a lost connection even if no request is waiting.</summary>
    public bool KeepAlive { get; set; }

    /// <summary>Replies that only update the stage. The player can use the screen while only these are missing.</summary>
    public MessageType[] BackgroundReplies { get; set; } = [];

    /// <summary>
    /// Whether the player can use the screen while the client connects to another server. Their requests are sent when it is connected.
    /// </summary>
    public bool MovesInBackground { get; set; }

    /// <summary>True if the player is waiting for a reply. The screen is blocked until it arrives.</summary>
    public bool IsReplyDue => Server.IsWaitingReply && Server.AwaitedReplies.Except(BackgroundReplies).Any();

    public ENetworkUIStateType NetworkUIState { get; private set; }
    public ENetworkUIType DisplayingUIType { get; private set; }

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    public static void ReturnToLauncher()
    {
        (ClosedSession.Instance.Message, ClosedSession.Instance.IsIgnored) = (null, false);
        SoundClipController.Instance.StopBGM();
        KivUIs.Instance.InActivePopupUIAll();
        UISceneManager.Rewind(StageEnum.kLaunch);
        StageTutorials.Current?.Abandon();
    }

    internal void EnterStage()
    {
        NetworkUIState = ENetworkUIStateType.kInit;
        Server.BackgroundReplies = BackgroundReplies;
        Server.OnSessionEvent -= OnSessionEvent;
        Server.OnSessionEvent += OnSessionEvent;
    }

    internal void ExitStage()
    {
        Server.OnSessionEvent -= OnSessionEvent;
        _isReconnecting = false;
        Show(ENetworkUIType.kNone);
    }

    internal void UpdateStage(float deltaTime)
    {
        if (Active && ClosedSession.Instance.IsIgnored)
        {
            ReturnToLauncher();
            return;
        }
        _hasJustTried = false;
        var decided = Decide(deltaTime);
        var state = Active ? decided : ENetworkUIStateType.kPause;
        if (state == NetworkUIState && !_hasJustTried)
            return;
        NetworkUIState = state;
        Show(state switch
        {
            ENetworkUIStateType.kIdle or ENetworkUIStateType.kPause => ENetworkUIType.kNone,
            ENetworkUIStateType.kAskReconnect => ENetworkUIType.kReconnectConfirmation,
            ENetworkUIStateType.kSessionInvalidatedMessage => ENetworkUIType.kSessionInvalidation,
            _ => ENetworkUIType.kMessageBlocker,
        });
        if (_view is not NetworkBlocker blocker)
            return;
        var isLineLost = state == ENetworkUIStateType.kConnectionInProgress;
        blocker.Say(isLineLost ? $"{I18N.Get("COMMON:WORD_NETWORK_RECONNECT")} ({_retriesLeft + 1})" : I18N.Get("COMMON:WORD_NETWORK_LOADING"));
        if (isLineLost)
            blocker.NoteLostLine();
    }

    private void OnSessionEvent(ESessionEventType reason, string sessionID)
    {
        if (!reason.CheckSessionClosedEventType())
            return;
        if (!Active)
            ClosedSession.Instance.IsIgnored = true;
        else if (Server.IsLoggedIn && Explain(reason) is { } message)
            ClosedSession.Instance.Message = message;
        else
            ReturnToLauncher();
    }

    private static string? Explain(ESessionEventType reason) => reason switch
    {
        kClosedByClient or kUndefinedForceQuit or kMatchNoGameServer => null,
        kMaintenance => I18N.Get("EC_USER_KICKED_BY_MAINTENANCE"),
        kKickedByGM => I18N.Get("EC_USER_KICKED_BY_GM"),
        kDuplicateLogin => I18N.Get("NETWORK:RESTARTING_BY_USER_DUPLICATION"),
        kClosedByServer => I18N.Get(Server.SecondsSinceStop > SessionLife ? "NETWORK:RESTARTING_BY_SESSION_TIMEOUT"
            : GameStageContainer.Instance.CurrentStageComponent is GameStageGamePlay { Match: null or { End: null } } ? "NETWORK:SERVER_RESTARTED_IN_MATCH"
            : "NETWORK:SERVER_RESTARTED"),
        kRedirectFailure => I18N.Get("NETWORK:RESTARTING_BY_REDIRECTION_FAILURE"),
        kRedirectTimeout => I18N.Get("NETWORK:RESTARTING_BY_REDIRECTION_TIMEOUT"),
        kClosedByLongTermAppResume => I18N.Get("NETWORK:RESTARTING_BY_APP_LIFETIME_EXPIRED"),
        kMatchJoinFailure => I18N.Get("NETWORK:MSG_LOADING_TIMEOUT"),
        kMatchBannedUser => I18N.Get("EC_GAME_MATCH_BANNED_USER"),
        kClientException => I18N.Get("COMMON:MSG_RESTART_BY_EXCEPTION"),
        _ => I18N.Format("EC_USER_KICKED_BY_ERROR", (int)reason),
    };

    private ENetworkUIStateType Decide(float deltaTime)
    {
        if (ClosedSession.Instance.Message != null)
            return ENetworkUIStateType.kSessionInvalidatedMessage;
        if (Server.IsStarted && !Server.IsConnected && (KeepAlive || Server.IsRequiredConnection))
            return Reconnect(deltaTime);
        _isReconnecting = false;
        return IsReplyDue ? ENetworkUIStateType.kReplyInProgress
            : Server.IsRedirecting && !MovesInBackground ? ENetworkUIStateType.kRedirectionInProgress
            : ENetworkUIStateType.kIdle;
    }

    /// <summary>
    /// Tries to connect, for the first time at once. After three attempts, a message asks the player what to do, while the attempts
    /// continue.
    /// </summary>
    private ENetworkUIStateType Reconnect(float deltaTime)
    {
        if (!_isReconnecting)
            BeginRetries();
        _timeToRetry -= deltaTime;
        if (Server.CanTryConnect)
        {
            _isAsking |= _retriesLeft == 0;
            if (_timeToRetry <= 0)
            {
                _retriesLeft = Math.Max(0, _retriesLeft - 1);
                _timeToRetry = AUTO_RETRY_INTERVAL;
                _hasJustTried = !_isAsking;
                Server.Connect();
            }
        }
        return _isAsking ? ENetworkUIStateType.kAskReconnect : ENetworkUIStateType.kConnectionInProgress;
    }

    /// <summary>
    /// Stops the current attempt and begins a new one, because an attempt from before the network was back may never end.
    /// </summary>
    private void RetryAtOnce()
    {
        Server.StopTransport();
        BeginRetries();
    }

    private void BeginRetries()
    {
        (_retriesLeft, _timeToRetry) = (AUTO_RETRY_COUNT, 0);
        (_isReconnecting, _isAsking) = (true, false);
    }

    private void Show(ENetworkUIType type)
    {
        if (type == DisplayingUIType)
            return;
        DisposableHelper.Emptify(ref _view);
        DisplayingUIType = type;
        _view = type switch
        {
            ENetworkUIType.kMessageBlocker => new NetworkBlocker(),
            ENetworkUIType.kSessionInvalidation => NetworkBox.Tell(ClosedSession.Instance.Message!, ReturnToLauncher),
            ENetworkUIType.kReconnectConfirmation =>
                NetworkBox.Ask(I18N.Get("EC_SERVER_CONNECTION_FAIL"), RetryAtOnce, static () => Server.CloseSession(kClosedByClient)),
            _ => null,
        };
    }

    /// <summary>The message about an ended session. All stages share it, so that the next stage shows it too.</summary>
    private sealed class ClosedSession : Singleton<ClosedSession>
    {
        public string? Message { get; set; }

        /// <summary>True if the session ended in a stage that doesn't need one.</summary>
        public bool IsIgnored { get; set; }
    }
}
