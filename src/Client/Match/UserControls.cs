using Kiv.Client.Hud;
using Kiv.Client.Input;
using Kiv.Client.View.Map;
using Kiv.Engine.Scene;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>Everything that belongs to the one player whom the user steers: devices, hints, the wait after a pop.</summary>
public sealed class UserControls : IDisposable
{
    private readonly Host _host;
    private readonly PointerAim _aim;
    private readonly GameKeyboardView _keyboard;
    private readonly GameControllerView _controller;
    private readonly HowToPlay _howTo;
    private readonly RebirthUI _rebirth;
    private readonly OwnPlayerEffects _effects;
    private readonly IDisposable _death;

    public UserControls(Host host, MatchView view, Player me, ProxyData_InGameInfo info, GameKeys keys, ISuperSkillChoice? choice)
    {
        var core = view.Core;
        _host = host;
        Input = new PlayerInput(core, me);
        _aim = new PointerAim(host, view.Camera.Camera, Input);
        _keyboard = new GameKeyboardView(Input, host.Input, keys, _aim);
        _controller = new GameControllerView(Input, host.Input, _aim);
        Pad = new GamePadView(host, view, Input, _aim, keys);
        _howTo = new HowToPlay(core, me, host.Input, keys, info);
        _rebirth = new RebirthUI(core, Input, info, choice);
        _effects = new OwnPlayerEffects(me, info);
        _death = core.Events.RegisterEventCallback<PlayerDeathEventData>(death =>
        {
            if (death is { DeadPlayer.IsMe: true, RespawnDelaySec: > 0 })
                _rebirth.Activate(death.RespawnDelaySec);
        });
    }

    public PlayerInput Input { get; }
    public GamePadView Pad { get; }

    public void Unlock()
    {
        Pad.IsActivated = true;
        Input.Unlock();
    }

    public void Lock()
    {
        Input.Lock();
        Pad.IsActivated = false;
        _rebirth.Hide();
        _howTo.Dispose();
        _effects.Dispose();
    }

    /// <summary>Once a frame, before the match.</summary>
    public void UpdateInput()
    {
        _aim.Update();
        if (!_host.Input.HasFocus)
            Input.Release();
        _keyboard.Update();
        _controller.Update();
        Pad.Update();
        var angle = _keyboard.Angle ?? _controller.Angle;
        if (angle != null)
            Pad.StopWalking();
        Input.Walk(angle ?? Pad.Angle);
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
        Pad.Dispose();
    }
}
