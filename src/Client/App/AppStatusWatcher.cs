using Kiv.Client.Net;
using Kiv.Client.Util;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Protocol;

namespace Kiv.Client.App;

/// <summary>Notices that the machine has slept, by a gap between two frames, and tells the server when the player is back.</summary>
public sealed class AppStatusWatcher : JOVSingleton<AppStatusWatcher>
{
    /// <summary>Seconds for which the server keeps a silent session.</summary>
    public const float SESSION_TIME_OUT = 300;

    private const float ShortestPause = 10;

    private DateTime _lastFrame;

    protected override void OnCreate()
    {
        _lastFrame = Host.Clock.UtcNow;
        // Runs before the sessions' update, which would mistake the pause for a lost connection.
        Host.On(FramePhase.Input, Watch);
    }

    private void Watch()
    {
        var now = Host.Clock.UtcNow;
        var pause = (now - _lastFrame).TotalSeconds;
        _lastFrame = now;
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
