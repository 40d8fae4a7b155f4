using Kiv.Client.Platform;
using Kiv.Wire;
using R3;

namespace Kiv.Client.Net;

/// <summary>
/// Talks to the first server of a launch, which provides the versions, the login queue and the game server's address. Each call keeps the
/// session connected while it waits. It ends in exactly one of its callbacks unless it is disposed. Errors are of type <see
/// cref="SessionClosedException"/>.
/// </summary>
public sealed class KivVersionServerManager : KivServerManager
{
    public static KivVersionServerManager Instance => Singleton<KivVersionServerManager>.Instance;

    public static StConfigureInfo DefaultConfigure => new(new TransportOption());

    public override string DefaultFlavorName => "versionsvr";

    /// <summary>Tries to connect at once and then at every interval. Emits each change of the connection.</summary>
    public static Observable<bool> AutoReconnect(KivServerManager server, float interval) =>
        Observable.Interval(TimeSpan.FromSeconds(interval)).Prepend(Unit.Default)
            .Do(_ => server.Connect())
            .Select(_ => server.IsConnected)
            .DistinctUntilChanged();

    public IDisposable SendCSSCVersion(Action<SCVersion>? onReply, Action<Exception>? onError) => SendReliableMessageWithAutoReconnect(
        new CSVersion { protocol_version = (int)KivProtocolVersion.KIV_PROTOCOL_VERSION, os = OSType.OT_ANDROID }, onReply, onError);

    public IDisposable SendCSSCTryLoginWithTicket(CSTryLoginWithTicket? request, Action<SCTryLoginWithTicket>? onReply, Action<Exception>? onError) =>
        SendReliableMessageWithAutoReconnect(request ?? new CSTryLoginWithTicket(), onReply, onError);

    public IDisposable SendCSSCCheckContentVersion(Action<SCCheckContentVersion>? onReply, Action<Exception>? onError) =>
        SendReliableMessageWithAutoReconnect<SCCheckContentVersion>(new CSCheckContentVersion(), reply =>
        {
            DataManager.Version.ServerData.ContentVersion = reply.content_version;
            onReply.SafeInvoke(reply);
        }, onError);

    public IDisposable SendReliableMessageWithAutoReconnect<TResponse>(object request, Action<TResponse>? onReply, Action<Exception>? onError)
        where TResponse : class =>
        WrapReliabilityLifetimer(onResult => Request(request, onResult), onReply, onError);

    /// <summary>Keeps the session connected until one message of this type has arrived.</summary>
    public IDisposable SubscribeServerMessageWithAutoReconnect<TMessage>(MessageType messageType, Action<TMessage>? onMessage, Action<Exception>? onError) =>
        WrapReliabilityLifetimer(onResult => SubscribeServerMessage(messageType, onResult), onMessage, onError);

    public Observable<Unit> WaitForSessionClosed() =>
        ObserveSessionEvent().Where(static happened => happened.SessionEventType.CheckSessionClosedEventType()).Take(1).AsUnitObservable();

    protected override ClientSession CreateSession(string address, SessionOption option) => new(address, option);

    protected override void OnRedirectNoticed() => throw new InvalidProgramException("Version Server is not expected sending SCRedirectNotice");

    private CompositeDisposable WrapReliabilityLifetimer<T>(Func<Action<T>, IDisposable> start, Action<T>? onResult, Action<Exception>? onError)
    {
        var lifetime = new CompositeDisposable();
        lifetime.Add(AutoReconnect(this, 1).Subscribe());
        lifetime.Add(WaitForSessionClosed().Subscribe(_ => End(onError, new SessionClosedException())));
        lifetime.Add(start(result => End(onResult, result)));
        return lifetime;

        void End<TOutcome>(Action<TOutcome>? callback, TOutcome outcome)
        {
            if (lifetime.IsDisposed)
                return;
            lifetime.Dispose();
            callback.SafeInvoke(outcome);
        }
    }

    [PacketBind(MessageType.sc_try_login_with_ticket)]
    private void OnTryLoginWithTicket(SCTryLoginWithTicket reply) => DataManager.Version.ServerData.TryLoginWithTicket.Value = reply;

    [PacketBind(MessageType.sc_waiting_count)]
    private void OnWaitingCountReceived(SCWaitingCount push)
    {
        if (push.result == ErrorCode.EC_OK)
            Send(new CSWaitingCount());
    }
}
