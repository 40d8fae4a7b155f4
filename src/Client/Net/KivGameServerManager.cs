using Kiv.Wire;
using R3;

namespace Kiv.Client.Net;

/// <summary>
/// The client's connection to the game server, with a file for each feature. Requests are called <c>SendCSSC…</c>. Pushes arrive in methods
/// with a <see cref="PacketBindAttribute"/>. Both update the models first, and then run callbacks and raise events. Some replies, such as
/// those about shops, mail, skills and follows, can also arrive without a request. The method for the push then updates the models, and the
/// request only runs the callback. These requests have a comment that says so.
/// </summary>
public sealed partial class KivGameServerManager : KivServerManager
{
    public const int PING_INTERVAL_IN_SEC = 4;
    public const int PING_TIMEOUT_IN_SEC = 7;

    private IDisposable? _longTermPing;

    /// <summary>
    /// Raised when a new session has opened and the models are empty. Listeners clear what they have stored about the previous account.
    /// </summary>
    public event Action? SessionOpened;

    public static KivGameServerManager Instance => Singleton<KivGameServerManager>.Instance;

    public static StConfigureInfo DefaultConfigure => new(new TransportOption { PingInterval = PING_INTERVAL_IN_SEC, PingTimeout = PING_TIMEOUT_IN_SEC });

    public override string DefaultFlavorName => "game";

    public bool IsLoggedIn { get; private set; }

    /// <summary>The connection to the chat channels in this session.</summary>
    public MulticastClient? Multicaster { get; private set; }

    public IUserNotifier Notifier { get; set; } = new Widgets.BoxNotifier();

    public Observable<Unit> WaitForBecameGameFlavorServer() => WaitForServerFlavorChangedInto("game");

    public Observable<Unit> WaitForBecamePVPFlavorServer() => WaitForServerFlavorChangedInto("pvp");

    public IDisposable SendCSPlayerStatusPing() => Send(new CSPlayerStatusPing());

    public void SetLongTermPing()
    {
        KillLongTermPing();
        _longTermPing = Observable.Interval(TimeSpan.FromMinutes(5)).Subscribe(_ => SendCSPlayerStatusPing());
    }

    public void KillLongTermPing() => DisposableHelper.Emptify(ref _longTermPing);

    /// <summary>Also sent whenever a reply says that its content is under maintenance.</summary>
    public IDisposable SendCSSCCheckContentsMaintenance(CSCheckContentMaintenance? request = null) =>
        Request<SCCheckContentMaintenance>(request ?? new(), HandleReplyCSSCCheckContentMaintenance);

    public void HandleReplyCSSCCheckContentMaintenance(SCCheckContentMaintenance reply)
    {
        if (reply.result == ErrorCode.EC_OK)
            DataManager.Maintenance.SetUnavailableContents(reply.content_list);
    }

    /// <summary>For developers: waits for a reply that never comes. This blocks the queue until the returned object is disposed.</summary>
    public IDisposable TestUnreply(CSShowQuest request, Action<SCMailList>? onReply) => Request(request, onReply);

    protected override ClientSession CreateSession(string address, SessionOption option)
    {
        var session = new ClientSession(address, option with { DelayedAckInterval = 0.5 });
        Multicaster = new MulticastClient(session);
        return session;
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        TryUpdateWallClock();
    }

    protected override void OnSessionEventInternal(SessionEventType type, string sessionID)
    {
        base.OnSessionEventInternal(type, sessionID);
        if (type == SessionEventType.kOpened)
        {
            DataManager.Reset();
            MissedChat.Clear();
            SessionOpened.SafeInvoke();
        }
        else if (type == SessionEventType.kRedirectStarted)
        {
            Wallclock = default;
            StopWallclockSync();
        }
    }

    protected override void OnSessionClosedInternal(ESessionEventType reason)
    {
        ActionExtension.SafeInvoke(OnMatchingSessionClosed);
        StopWallclockSync();
        KillLongTermPing();
        base.OnSessionClosedInternal(reason);
    }

    protected override void AfterSessionClosed()
    {
        base.AfterSessionClosed();
        IsLoggedIn = false;
    }

    protected override void OnAnyMessageReceived(MessageType messageType, object message)
    {
        // The account doesn't exist, so the session closes. It closes in the next frame, so that the message's own handlers still run.
        // After a login the code leads to the sign-up instead.
        if (message is not SCLogin && ErrorCodeUtility.TryGetErrorCode(message, out var code) && code == ErrorCode.EC_USER_NO_EXIST)
            DisposablesOnSessionInvalidated.Add(Observable.NextFrame().Subscribe(_ => CloseSession(ESessionEventType.kClosedByClient)));
    }

    private static void OnMatchingSessionClosed() => DataManager.Match.RoomLeft(MatchData.EMatchRoomLeftReasonType.kSessionClosed, 0);
}
