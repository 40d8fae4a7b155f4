using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>
/// Lets another person play at the same keyboard with keys of their own. The mouse and the game pads belong to the main user.
/// </summary>
public sealed class KeyboardPlayer
{
    private readonly Host _host;
    private readonly PlayerInput _input;
    private readonly PointerAim _aim;
    private readonly DirectionInput _direction;
    private readonly GameKeyboardView _buttons;

    public KeyboardPlayer(Host host, MatchView view, Player player, GameKeys keys)
    {
        _host = host;
        _input = new PlayerInput(view.Core) { Target = player };
        _aim = new PointerAim(host, view.Camera.Camera, _input) { TakesPointer = false };
        _direction = new DirectionInput(host.Input, keys) { TakesPads = false };
        _buttons = new GameKeyboardView(_input, host.Input, keys, _aim);
        _input.Unlock();
    }

    /// <summary>Call this once a frame, before the match is updated.</summary>
    public void Update()
    {
        _aim.Update();
        if (!_host.Input.HasFocus)
            _input.Release();
        _buttons.Update();
        _direction.Update();
        _aim.Steer(_direction.Angle);
        _input.Walk(_direction.Angle);
    }
}
