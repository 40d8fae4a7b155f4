using Kiv.Wire;
using R3;

namespace Kiv.Client.Net;

/// <summary>
/// The one way to the game server, in a file for each feature. A request is <c>SendCSSC…</c>, a push a <see cref="PacketBindAttribute"/> method;
/// both write the models first, then call back and raise their events. Replies that may also come unasked, such as those of shops, mail, skills
/// and follows, are handled like pushes: their method writes the models, and the request only calls back.
/// </summary>
public sealed partial class KivGameServerManager : KivServerManager
{
    public const int PING_INTERVAL_IN_SEC = 4;
    public const int PING_TIMEOUT_IN_SEC = 7;

    private IDisposable? _longTermPing;

    /// <summary>A new session has opened and the models are empty: listeners drop what they kept of the previous account.</summary>
    public event Action? SessionOpened;

    public static KivGameServerManager Instance => Singleton<KivGameServerManager>.Instance;

    public static StConfigureInfo DefaultConfigure => new(new TransportOption { PingInterval = PING_INTERVAL_IN_SEC, PingTimeout = PING_TIMEOUT_IN_SEC });

    public override string DefaultFlavorName => "game";

    public bool IsLoggedIn { get; private set; }

    /// <summary>The chat channels of the present session.</summary>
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

    /// <summary>For developers: waits for a reply that never comes, and so holds the queue until it is disposed.</summary>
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
            MissedFriendChat.Clear();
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
        // After a login that code leads to the sign-up. The message's own handlers still get this frame.
        if (message is not SCLogin && ErrorCodeUtility.TryGetErrorCode(message, out var code) && code == ErrorCode.EC_USER_NO_EXIST)
            DisposablesOnSessionInvalidated.Add(Observable.NextFrame().Subscribe(_ => CloseSession(ESessionEventType.kClosedByClient)));
    }

    private static void OnMatchingSessionClosed() => DataManager.Match.RoomLeft(MatchData.EMatchRoomLeftReasonType.kSessionClosed, 0);
}
