using Kiv.Engine.Input;

namespace Kiv.Client.Launch;

/// <summary>
/// Detects by a long gap between two frames that the computer has slept, and reports to the server that the player is back.
/// </summary>
public sealed class AppStatusWatcher : JOVSingleton<AppStatusWatcher>
{
    /// <summary>The seconds after which the server ends a session that sends nothing.</summary>
    public const float SESSION_TIME_OUT = 300;

    private const float ShortestPause = 10;

    private DateTime _lastFrame;
    private TimeSpan _lastUptime;

    /// <summary>True if the server is part of this program. It has slept too, so the session is still open.</summary>
    private static bool HasServerSlept =>
        KivVersionServerManager.Instance.Host is { IsOwnServer: true } && Bootstrap.Options.PauseOwnServer != null;

    protected override void OnCreate()
    {
        (_lastFrame, _lastUptime) = (Host.Clock.UtcNow, Host.Clock.Uptime);
        // This must run before the sessions' update, which would take the pause for a lost connection.
        Host.On(FramePhase.Input, Watch);
    }

    private void Watch()
    {
        var (now, uptime) = (Host.Clock.UtcNow, Host.Clock.Uptime);
        var pause = (now - _lastFrame).TotalSeconds;
        var server = KivGameServerManager.Instance;
        // The uptime doesn't count the sleep. The server's time and the time of a match are computed from the uptime, so add the missing part.
        if (pause > AwakeTime.LongestGap.TotalSeconds)
        {
            var missing = now - _lastFrame - (uptime - _lastUptime);
            ServerTime.SetCurrentUtcServerTime(ServerTime.UtcNow + missing);
            if (!HasServerSlept)
                server.Wallclock = server.Wallclock with { AppliedUptime = server.Wallclock.AppliedUptime - missing.TotalSeconds };
        }
        (_lastFrame, _lastUptime) = (now, uptime);
        if (pause > SESSION_TIME_OUT && server.IsInitialized && !HasServerSlept)
            server.CloseSession(ESessionEventType.kClosedByLongTermAppResume);
        else if (server.IsLoggedIn && (pause > ShortestPause || WasRestored()))
            server.Send(new CSClientResume());
    }

    private bool WasRestored()
    {
        for (var i = 0; i < Host.Input.Events.Count; i++)
            if (Host.Input.Events[i] is VisibilityEvent { IsVisible: true })
                return true;
        return false;
    }
}
