using Kiv.Simulation.Events;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>Lets a spectator or an eliminated player follow other players and look around on the board.</summary>
internal sealed class Watching : IDisposable
{
    private readonly MatchView _view;
    private readonly ObserverInputController _observer;
    private readonly IDisposable _death;
    private bool _isOut;

    public Watching(Host host, MatchView view)
    {
        (_view, _observer) = (view, new ObserverInputController(host, view) { PanningEnabled = !view.Options.KeepsWholeBoard });
        _death = view.Core.Events.RegisterEventCallback<PlayerDeathEventData>(death =>
            _isOut |= death is { DeadPlayer.IsMe: true, IsPermanentDeathEvent: true });
    }

    public void Update()
    {
        var me = _view.Core.MyPlayer;
        if (me != null && (me.State is not Player.PlayerDeadState || !_isOut))
            return;
        _observer.Update();
        if (_view.Focus is { State: not Player.PlayerDeadState, IsDisposed: false })
            return;
        if (_view.Core.Players.Where(static player => player.State is not Player.PlayerDeadState).MinBy(player => player.Team != me?.Team) is not { } other)
            return;
        _view.Camera.IsSteered = false;
        _view.Camera.Follow(other.UID);
        _observer.Clear();
    }

    public void Dispose() => _death.Dispose();
}
