using Kiv.Engine.Input;

namespace Kiv.Client.Launch;

/// <summary>Notices that the machine has slept, by a gap between two frames, and reports to the server when the player is back.</summary>
public sealed class AppStatusWatcher : JOVSingleton<AppStatusWatcher>
{
    /// <summary>Seconds for which the server keeps a silent session.</summary>
    public const float SESSION_TIME_OUT = 300;

    private const float ShortestPause = 10;

    private DateTime _lastFrame;
    private TimeSpan _lastUptime;

    protected override void OnCreate()
    {
        (_lastFrame, _lastUptime) = (Host.Clock.UtcNow, Host.Clock.Uptime);
        // Runs before the sessions' update, which would mistake the pause for a lost connection.
        Host.On(FramePhase.Input, Watch);
    }

    private void Watch()
    {
        var (now, uptime) = (Host.Clock.UtcNow, Host.Clock.Uptime);
        var pause = (now - _lastFrame).TotalSeconds;
        // Where the uptime leaves out the time asleep, the server's clock has stood still with it.
        if (pause > ShortestPause)
            ServerTime.SetCurrentUtcServerTime(ServerTime.UtcNow + (now - _lastFrame) - (uptime - _lastUptime));
        (_lastFrame, _lastUptime) = (now, uptime);
        var server = KivGameServerManager.Instance;
        if (pause > SESSION_TIME_OUT && server.IsInitialized)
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
