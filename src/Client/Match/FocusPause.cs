using R3;

namespace Kiv.Client.Match;

/// <summary>
/// Stops the clock while the window has no focus, so that a match on this computer waits for a player who looks at another window.
/// </summary>
internal sealed class FocusPause : IDisposable
{
    private readonly Host _host;
    private readonly IDisposable _update;
    private readonly SerialDisposable _pause = new();

    public FocusPause(Host host) =>
        // After the match, whose players let go of their keys in the frame in which the window loses the focus.
        (_host, _update) = (host, host.On(FramePhase.Match, Update, order: 1));

    public void Dispose()
    {
        _update.Dispose();
        _pause.Dispose();
    }

    private void Update()
    {
        if (_host.Input.HasFocus)
            _pause.Disposable = null;
        else
            _pause.Disposable ??= _host.Clock.Pause();
    }
}
