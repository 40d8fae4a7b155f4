using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>Shows how to walk and to place a bubble until the user has done each once.</summary>
public sealed class HowToPlay : IDisposable
{
    private const float Longest = 30, EnoughWay = 1.5f;

    private readonly HudToken _token;
    private readonly Player _player;
    private readonly GameKeys _keys;
    private readonly ProxyData_HowTo _model;
    private readonly IDisposable _placed;
    private bool _hasPlaced;
    private Vector2 _last;
    private float _way;
    private Device? _device;

    public HowToPlay(HudToken token, Player player, GameKeys keys)
    {
        _token = token;
        _player = player;
        _keys = keys;
        _last = player.Position;
        _model = token.Info.HowToHolder.Open<ProxyData_HowTo>();
        _placed = token.Core.Events.RegisterEventCallback<PlacedBubbleEventData>(placed => _hasPlaced |= placed.PlayerWhoPlacedBubbleUID == player.UID);
    }

    /// <summary>Call this once a frame, after the match has been updated.</summary>
    public void Update(bool isActivated)
    {
        // Other messages about the player use the same place on the screen and are more important.
        _model.Shown.Value = isActivated && !_token.Info.HintActive && !_token.Info.HasTutorialTip && !_token.Info.SkillInfoPopupActive
            && !_token.Info.SkillTooltipActive && _token.PadView?.ShowsTip != true
            && _player is { State: not Player.PlayerDeadState, HasZombiePolymorphBuff: false };
        if (!_model.Shown)
            return;
        ShowKeys(SteeringDevice.Current);
        var step = Vector2.Distance(_last, _player.Position);
        _last = _player.Position;
        // A long distance in one frame is a jump to the spawn point, which doesn't count as walking.
        if (step < 1)
            _way += step;
        var hasTime = _token.Core.CurrentTime < Longest;
        _model.Move.Value = hasTime && _way < EnoughWay;
        _model.Bubble.Value = hasTime && !_hasPlaced;
    }

    public void Dispose() => _placed.Dispose();

    private void ShowKeys(Device device)
    {
        if (device == _device)
            return;
        _device = device;
        _model.MoveKeys.Value = _keys.NameOfMoving(device);
        _model.BubbleKeys.Value = _keys.NameOfBubble(device);
    }
}

public sealed class ProxyData_HowTo : ProxyData
{
    public readonly BoolField Shown = new();
    public readonly BoolField Move = new();
    public readonly StringField MoveKeys = new();
    public readonly BoolField Bubble = new();
    public readonly StringField BubbleKeys = new();
}
