/*
 * Names what can happen to a session and lets callers tell from the number alone whether it has
 * ended.
 */
namespace Kiv.Client.Net;

/// <summary>The events of a session. Values above 1000 are reasons why a session ended.</summary>
public enum ESessionEventType
{
    kUndefined,
    kOpened,
    kConnected,
    kStopped,
    kRedirectNoticed,
    kRedirectStarted,
    kRedirectSucceeded,
    kRedirectFailed,
    kMaintenance = 1001,
    kKickedByGM,
    kDuplicateLogin,
    kClosedByClient,
    kClosedByServer,
    kRedirectFailure,
    kRedirectTimeout,
    kClosedByLongTermAppResume,
    kMatchJoinFailure,
    kMatchBannedUser,
    kUndefinedForceQuit,
    kMatchNoGameServer,
    kFailedUserValidation,
    kClientException,
}

public readonly record struct StSessionEvent(string SessionID, ESessionEventType SessionEventType);

public static class SessionEventTypeUtility
{
    /// <summary>
    /// kRedirectFailed is 7, so the session goes on; kRedirectFailure is 1006, so it has ended. A
    /// new reason for an end must therefore stand after kMaintenance.
    /// </summary>
    public static bool CheckSessionClosedEventType(this ESessionEventType type) => (int)type > 1000;
}
