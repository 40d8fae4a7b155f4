using Kiv.Client.Hud;
using Kiv.Client.Input;
using Kiv.Client.View.Map;
using Kiv.Engine.Scene;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;

namespace Kiv.Client.Stages;

/// <summary>Everything that belongs to the one player whom the user steers: keyboard, pad, hints, the wait after a pop.</summary>
public sealed class UserControls : IDisposable
{
    private readonly PointerAim _aim;
    private readonly GameKeyboardView _keyboard;
    private readonly GamePadView _pad;
    private readonly HowToPlay _howTo;
    private readonly RebirthUI _rebirth;
    private readonly OwnPlayerEffects _effects;
    private readonly IDisposable _death;

    public UserControls(Host host, MatchView view, Player me, ProxyData_InGameInfo info)
    {
        var (core, keys) = (view.Core, new GameKeys());
        _aim = new PointerAim(host, view.Camera.Camera);
        _keyboard = new GameKeyboardView(core, me, host.Input, keys, _aim);
        _pad = new GamePadView(core, me, keys);
        _howTo = new HowToPlay(core, me, host.Input, keys, info);
        _rebirth = new RebirthUI(core, _pad, info, choice: null);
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
        _keyboard.Unlock();
        _pad.Unlock();
    }

    public void Lock()
    {
        _keyboard.Lock();
        _pad.Lock();
        _pad.IsActivated = false;
        _rebirth.Hide();
        _effects.Dispose();
    }

    /// <summary>Once a frame, before the match.</summary>
    public void UpdateInput()
    {
        _aim.Update();
        _keyboard.Update();
        _pad.Update();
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
