using Kiv.Client.Hud;
using Kiv.Client.Input;
using Kiv.Client.View.Map;
using Kiv.Engine.Scene;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;

namespace Kiv.Client.Stages;

/// <summary>Everything that belongs to the one player whom the user steers: devices, hints, the wait after a pop.</summary>
public sealed class UserControls : IDisposable
{
    private readonly Host _host;
    private readonly PlayerInput _player;
    private readonly PointerAim _aim;
    private readonly GameKeyboardView _keyboard;
    private readonly GameControllerView _controller;
    private readonly GamePadView _pad;
    private readonly HowToPlay _howTo;
    private readonly RebirthUI _rebirth;
    private readonly OwnPlayerEffects _effects;
    private readonly IDisposable _death;

    public UserControls(Host host, MatchView view, Player me, ProxyData_InGameInfo info, GameKeys keys, ISuperSkillChoice? choice)
    {
        var core = view.Core;
        _host = host;
        _player = new PlayerInput(core, me);
        _aim = new PointerAim(host, view.Camera.Camera, _player);
        _keyboard = new GameKeyboardView(_player, host.Input, keys, _aim);
        _controller = new GameControllerView(_player, host.Input, _aim);
        _pad = new GamePadView(host, view, _player, _aim, keys);
        _howTo = new HowToPlay(core, me, host.Input, keys, info);
        _rebirth = new RebirthUI(core, _player, info, choice);
        _effects = new OwnPlayerEffects(me, info);
        _death = core.Events.RegisterEventCallback<PlayerDeathEventData>(death =>
        {
            if (death is { DeadPlayer.IsMe: true, RespawnDelaySec: > 0 })
                _rebirth.Activate(death.RespawnDelaySec);
        });
    }

    public void Unlock()
    {
        _pad.IsActivated = true;
        _player.Unlock();
    }

    public void Lock()
    {
        _player.Lock();
        _pad.IsActivated = false;
        _rebirth.Hide();
        _effects.Dispose();
    }

    /// <summary>Once a frame, before the match.</summary>
    public void UpdateInput()
    {
        _aim.Update();
        if (!_host.Input.HasFocus)
            _player.Release();
        _keyboard.Update();
        _controller.Update();
        _pad.Update();
        var angle = _keyboard.Angle ?? _controller.Angle;
        if (angle != null)
            _pad.StopWalking();
        _player.Walk(angle ?? _pad.Angle);
    }

    /// <summary>Once a frame, after the match.</summary>
    public void Update(float delta)
    {
        _howTo.Update(delta);
        _rebirth.Update(delta);
        _effects.Update();
    }

    public void Dispose()
    {
        _death.Dispose();
        _rebirth.Dispose();
        _howTo.Dispose();
        _effects.Dispose();
        _pad.Dispose();
    }
}
