/*
 * Teaches walking and placing bubbles with two hints that go away separately. The constructor
 * opens the model and listens for placed bubbles; Update decides whether the hints may show, adds
 * up the way walked and picks key names for keyboard or pad. Dispose ends the listening.
 */
using System.Numerics;
using Kiv.Client.Input;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;

namespace Kiv.Client.Hud.Own;

/// <summary>Shows with which keys to walk and to place a bubble, each until the user has done it once.</summary>
public sealed class HowToPlay : IDisposable
{
    /// <summary>
    /// Seconds of match time after which the hints stay away, and the distance that counts as
    /// having walked.
    /// </summary>
    private const float Longest = 30, EnoughWay = 1.5f;

    private readonly HudToken _token;
    private readonly Player _player;
    private readonly GameKeys _keys;
    private readonly ProxyData_HowTo _model;
    private readonly IDisposable _placed;
    private Vector2 _last;
    private float _way;
    /// <summary>
    /// Null until the first ShowKeys, so that the labels are written once in either case.
    /// </summary>
    private bool? _showsPad;

    public HowToPlay(HudToken token, Player player, GameKeys keys)
    {
        (_token, _player, _keys, _last) = (token, player, keys, player.Position);
        _model = token.Info.HowToHolder.Open<ProxyData_HowTo>();
        _model.Bubble.Value = true;
        // The &= keeps it false once the player has placed a bubble; those of others change
        // nothing.
        _placed = token.Core.Events.RegisterEventCallback<PlacedBubbleEventData>(placed =>
            _model.Bubble.Value &= placed.PlayerWhoPlacedBubbleUID != player.UID);
    }

    /// <summary>Once a frame, after the match.</summary>
    public void Update(bool isActivated)
    {
        // Where these lines stand, others tell what happens to the player.
        _model.Shown.Value = isActivated && _token.Core.CurrentTime < Longest && !_token.Info.HintActive && !_token.Info.SkillInfoPopupActive
            && _player is { State: not Player.PlayerDeadState, HasZombiePolymorphBuff: false };
        // While hidden, _last stands still, so the first step afterwards spans the whole gap and
        // counts only if it is below 1.
        if (!_model.Shown)
            return;
        ShowKeys(_token.View.Host.Input.Pads.Count > 0);
        var step = Vector2.Distance(_last, _player.Position);
        _last = _player.Position;
        // Coming back to a start isn't walking.
        if (step < 1)
            _way += step;
        // Steps of 0.1 add up, so the hint goes after about 15 of them; a leap of 4 adds nothing.
        _model.Move.Value = _way < EnoughWay;
    }

    public void Dispose() => _placed.Dispose();

    private void ShowKeys(bool hasPad)
    {
        if (hasPad == _showsPad)
            return;
        _showsPad = hasPad;
        _model.MoveKeys.Value = hasPad ? "\u271a" : "\u2190 \u2191 \u2193 \u2192";
        _model.BubbleKeys.Value = _keys.NameOf(EInputType.kBubbleButton, hasPad);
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
