using Kiv.Client.Platform;
using Kiv.Wire;
using R3;
using EngineHost = Kiv.Engine.Scene.Host;

namespace Kiv.Client.Net;

/// <summary>The options of a session. The protocol is always protobuf over encrypted TCP.</summary>
public readonly record struct StConfigureInfo(TransportOption TransportOption);

/// <summary>
/// The client of one server. It contains the session, the queue of requests and the delivery of messages. It never connects by itself: call
/// <see cref="Initialize"/>, <see cref="SetHost"/> and <see cref="Start"/>, and then <see cref="Connect"/>.
/// </summary>
public abstract partial class KivServerManager : IRemoteGameCoreServerHandler
{
    public const double CONNECTABLE_INTERVAL = 1;

    private readonly Subject<StSessionEvent> _sessionEvents = new();
    private string? _flavor;
    private bool _isFlavorReliable;
    private double _nextConnectableTime;
    private double _stoppedAt;

    public event Action<ESessionEventType, string>? OnSessionEvent;
    public event Action<string>? OnFlavorChanged;

    public HostSetting? Host { get; private set; }

    /// <summary>The address and port of the last connection that started a session.</summary>
    public string HostString { get; private set; } = "";

    public StConfigureInfo Configure { get; private set; }

    /// <summary>Replaced by a new object whenever a session closes.</summary>
    public ClientSession? SessionContext { get; private set; }

    public bool IsInitialized { get; private set; }
    public bool IsStarted { get; private set; }
    public bool IsConnected { get; private set; }

    /// <summary>True if the next connection continues the current session.</summary>
    public bool IsConnectByReconnectRequired { get; private set; }

    public string SessionID { get; private set; } = "";

    /// <summary>The number of sessions that have closed so far.</summary>
    public int SessionSequence { get; private set; }

    /// <summary>Disposed and emptied whenever a session closes.</summary>
    public CompositeDisposable DisposablesOnSessionInvalidated { get; } = [];

    public bool IsSessionAvailable => SessionID.Length > 0;

    /// <summary>False while the client is already connecting, and during a redirect, which connects by itself.</summary>
    public bool CanTryConnect =>
        IsInitialized && IsStarted && !IsConnected && SessionContext is { IsConnecting: false, IsRedirecting: false } && Uptime >= _nextConnectableTime;

    public bool CanSendMessage => IsInitialized && !IsRedirecting && IsConnected && IsSessionAvailable;

    /// <summary>True if a request or redirect needs the connection. A lost connection must then be restored.</summary>
    public bool IsRequiredConnection =>
        StagedTransmission is SendMessageContext { IsSendingComplete: false } || IsWaitingReply || IsRedirecting
        || _shortTermReconnection is { IsTriggered: true };

    /// <summary>The kind of the server: "versionsvr", "game" or "pvp".</summary>
    public string Flavor => _flavor ?? DefaultFlavorName;

    public int PingTime => SessionContext?.PingTime ?? 0;

    /// <summary>The seconds since the connection was last lost.</summary>
    public double SecondsSinceStop => Uptime - _stoppedAt;

    /// <inheritdoc cref="ClientSession.Silence"/>
    public double Silence => SessionContext?.Silence ?? 0;

    /// <inheritdoc cref="ClientSession.HearsDatagrams"/>
    public bool HearsDatagrams => SessionContext is { HearsDatagrams: true };

    public abstract string DefaultFlavorName { get; }

    protected IRequestWatcher? Watcher { get; init; }

    /// <summary>The program's uptime in seconds.</summary>
    protected static double Uptime => EngineHost.Current.Clock.Uptime.TotalSeconds;

    /// <summary>The public key of the current session's server.</summary>
    protected string ServerKey { get; private set; } = "";

    public void Initialize(StConfigureInfo configure)
    {
        if (IsInitialized)
            throw new InvalidProgramException("server already initialzied");
        Configure = configure;
        SubscribeServerMessage<SCRedirectNotice>(MessageType.sc_redirect_notice, _ => OnRedirectNoticed());
        IsInitialized = true;
    }

    /// <summary>Sets the host for the next session. The current one stays.</summary>
    public void SetHost(HostSetting host) => Host = host;

    public void Start()
    {
        if (IsStarted)
            throw new InvalidProgramException("already started");
        BindPackets();
        IsStarted = true;
        RenewSession();
        // Runs before the match's step, so that the match receives this frame's messages.
        EngineHost.Current.On(FramePhase.Match, OnUpdate, order: -100);
        EngineHost.Current.Disposed += () => SessionContext?.Dispose();
    }

    /// <summary>
    /// Returns true if the client has started to connect. <see cref="ESessionEventType.kConnected"/> is raised when it has succeeded.
    /// </summary>
    public bool Connect()
    {
        if (!CanTryConnect || Host == null)
            return false;
        _nextConnectableTime = Uptime + CONNECTABLE_INTERVAL;
        try
        {
            if (IsConnectByReconnectRequired)
            {
                SessionContext!.Reconnect();
                return true;
            }
            SessionContext!.Connect(Host.Port, Configure.TransportOption);
            HostString = $"{Host.Address}:{Host.Port}";
            return true;
        }
        catch (Exception error)
        {
            Debug.LogWarning($"No connection to {Host.Address}: {error.Message}");
            return false;
        }
    }

    /// <summary>Closes the session. The caller has to connect again.</summary>
    public void Restart(HostSetting? host = null)
    {
        if (!IsStarted)
            throw new InvalidProgramException("network had not started");
        Host = host ?? Host;
        CloseSession(ESessionEventType.kClosedByClient);
    }

    /// <summary>
    /// Ends the session and drops its requests. When the reason is raised as an event, a new session exists but isn't connected.
    /// </summary>
    public void CloseSession(ESessionEventType reason)
    {
        if (!IsInitialized)
            throw new InvalidProgramException("unacceptable operations before initialized");
        if (!reason.CheckSessionClosedEventType())
            throw new ArgumentException($"Not allowed closed reason {reason}");
        (IsRedirecting, IsConnected, IsConnectByReconnectRequired) = (false, false, false);
        (_flavor, _isFlavorReliable, _redirectNotices) = (null, false, 0);
        SessionSequence++;
        ActionExtension.SafeInvoke(DisposablesOnSessionInvalidated.Clear);
        ActionExtension.SafeInvoke(OnSessionClosedInternal, reason);
        RenewSession();
        DropRequests();
        InvokeSessionEvent(reason, SessionID);
        AfterSessionClosed();
    }

    /// <summary>Ends the connection but keeps the session.</summary>
    public void StopTransport() => SessionContext?.Stop();

    public Observable<StSessionEvent> ObserveSessionEvent() => _sessionEvents;

    /// <summary>Emits once when the session is open on a server of this kind, in the next frame at the earliest.</summary>
    public Observable<Unit> WaitForServerFlavorChangedInto(string flavor) =>
        Observable.EveryUpdate().Where(_ => _isFlavorReliable && Flavor == flavor).Take(1);

    protected abstract ClientSession CreateSession(string address, SessionOption option);

    protected virtual void OnUpdate()
    {
        SessionContext!.Update();
        HandleTransmission();
        HandleRedirect();
        HandleUDPHeartbeat();
        UpdateShortTermReconnection();
    }

    protected virtual void OnSessionClosedInternal(ESessionEventType reason) => UnsetShortTermReconnection();

    /// <summary>
    /// Clears the data of the closed session. Runs after the listeners, so that they can still read the session and its login.
    /// </summary>
    protected virtual void AfterSessionClosed() => SessionID = "";

    protected virtual void OnSessionEventInternal(SessionEventType type, string sessionID)
    {
        switch (type)
        {
            case SessionEventType.kOpened:
                (SessionID, _isFlavorReliable) = (sessionID, true);
                InvokeSessionEvent(ESessionEventType.kOpened, sessionID);
                break;
            case SessionEventType.kConnected:
                (IsConnected, IsConnectByReconnectRequired) = (true, true);
                InvokeSessionEvent(ESessionEventType.kConnected, sessionID);
                break;
            case SessionEventType.kStopped:
                NoteStop();
                IsConnected = false;
                InvokeSessionEvent(ESessionEventType.kStopped, sessionID);
                break;
            case SessionEventType.kRedirectStarted:
                InvokeSessionEvent(ESessionEventType.kRedirectStarted, sessionID);
                break;
            case SessionEventType.kRedirectSucceeded:
                (SessionID, _isFlavorReliable, IsRedirecting) = (sessionID, true, false);
                InvokeSessionEvent(ESessionEventType.kRedirectSucceeded, sessionID);
                break;
            case SessionEventType.kClosed or SessionEventType.kRedirectFailed:
                NoteStop();
                SessionID = "";
                CloseSession(type == SessionEventType.kClosed ? ESessionEventType.kClosedByServer : ESessionEventType.kRedirectFailure);
                break;
        }
    }

    private void NoteStop()
    {
        if (IsConnected)
            _stoppedAt = Uptime;
    }

    private void RenewSession()
    {
        SessionContext?.Dispose();
        var network = ClientNetwork.Instance;
        ServerKey = string.IsNullOrEmpty(Host?.PublicKey) ? network.ServerPublicKey ?? "" : Host.PublicKey;
        SessionContext = CreateSession(Host?.Address ?? "", new SessionOption(network.Sockets, ObservableSystem.DefaultTimeProvider, ServerKey));
        SessionContext.Received += OnReceived;
        SessionContext.SessionEvent += OnSessionEventInternal;
        SessionContext.FlavorAnnounced += OnFlavorAnnounced;
        SessionContext.TransportError += (protocol, error) => Debug.Log($"{Flavor} {protocol}: {error}");
    }

    private void OnFlavorAnnounced(string flavor)
    {
        if (flavor == _flavor)
            return;
        (_flavor, _isFlavorReliable) = (flavor, false);
        OnFlavorChanged.SafeInvoke(flavor);
    }

    private void InvokeSessionEvent(ESessionEventType type, string sessionID)
    {
        OnSessionEvent.SafeInvoke(type, sessionID);
        _sessionEvents.OnNext(new StSessionEvent(sessionID, type));
    }
}
