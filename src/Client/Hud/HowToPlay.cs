/*
 * Shows up to three lines of key hints and takes each away once the player has done what it says.
 * Events clear the lines for bubbles and skills, and Update clears the one for walking by adding
 * up the distance covered. The flags in the view model are also the only record of what is still
 * to be done. When none is left, or the time is up, Update disposes the object, which ends the
 * subscriptions and unloads the template.
 */
using Kiv.Client.Input;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Engine.Input;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;

namespace Kiv.Client.Hud;

/// <summary>Shows with which keys to walk, place a bubble and use a skill, each until the user has done it once.</summary>
public sealed class HowToPlay : IDisposable
{
    /// <summary>
    /// Seconds since the start of the match, and the distance on the board that counts as having
    /// walked.
    /// </summary>
    private const float Longest = 30, EnoughWay = 1.5f;

    private readonly InputState _input;
    private readonly GameCore _core;
    private readonly Player _player;
    private readonly GameKeys _keys;
    private readonly ProxyData.GameControlHolderField _holder;
    private readonly ProxyData_HowTo _model;
    private readonly IDisposable[] _callbacks;
    private System.Numerics.Vector2 _last;
    private float _way;
    private float _time;
    /// <summary>
    /// Null until the first call of ShowKeys, so that one always fills in the names.
    /// </summary>
    private bool? _showsPad;

    public HowToPlay(GameCore core, Player player, InputState input, GameKeys keys, ProxyData_InGameInfo info)
    {
        (_core, _player, _input, _keys, _holder, _last) = (core, player, input, keys, info.HowToHolder, player.Position);
        _holder.Load();
        _model = _holder.GetProxyData<ProxyData_HowTo>()!;
        _model.Move.Value = _model.Bubble.Value = _model.Skill.Value = true;
        // With &= a line can only go out: another player's event leaves it as it is, and the own
        // one clears it for good.
        _callbacks =
        [
            core.Events.RegisterEventCallback<PlacedBubbleEventData>(placed => _model.Bubble.Value &= placed.PlayerWhoPlacedBubbleUID != player.UID),
            core.Events.RegisterEventCallback<UserSkillButtonDownEventData>(press => _model.Skill.Value &= press.TargetUID != player.UID),
        ];
    }

    /// <summary>Once a frame, after the match.</summary>
    public void Update(float delta)
    {
        // Also ends the work here after Dispose, which unloads the holder.
        if (!_holder.IsLoaded())
            return;
        // Where these lines stand, others tell what happens to the player.
        _model.Shown.Value = !_player.IsInBalloonState && !_player.HasReverseController;
        // Done before the match has started, so the keys can be read during the wait; distance and
        // time count only from the start.
        ShowKeys(_input.Pads.Count > 0);
        if (!_core.HasStarted)
            return;
        var step = System.Numerics.Vector2.Distance(_last, _player.Position);
        _last = _player.Position;
        // Coming back to a start isn't walking.
        if (step < 1)
            _way += step;
        // Small steps add up: three of 0.5 reach 1.5 and clear the line.
        _model.Move.Value &= _way < EnoughWay;
        _time += delta;
        if (_time > Longest || !_model.Move && !_model.Bubble && !_model.Skill)
            Dispose();
    }

    public void Dispose()
    {
        foreach (var callback in _callbacks)
            callback.Dispose();
        // Update may have disposed this before its owner does, so the holder is unloaded only
        // while it is loaded.
        if (_holder.IsLoaded())
            _holder.Unload();
    }

    private void ShowKeys(bool hasPad)
    {
        // Writes the names only when a pad comes or goes, not at every frame.
        if (hasPad == _showsPad)
            return;
        _showsPad = hasPad;
        _model.MoveKeys.Value = hasPad ? "\u271a" : "\u2190 \u2191 \u2193 \u2192";
        // Names just the first key of a binding, so each binding needs at least one.
        _model.BubbleKeys.Value = hasPad ? "A" : GameKeys.NameOf(_keys.Bubble[0]);
        _model.SkillKeys.Value = hasPad ? "X  Y  B"
            : string.Join("  ", new[] { _keys.BasicSkill1, _keys.BasicSkill2, _keys.SuperSkill }.Select(keys => GameKeys.NameOf(keys[0])));
    }
}

/// <summary>
/// Shown hides the lines together for a while and leaves Move, Bubble and Skill untouched, so they
/// come back as they were.
/// </summary>
public sealed class ProxyData_HowTo : ProxyData
{
    public readonly BoolField Shown = new();
    public readonly BoolField Move = new();
    public readonly StringField MoveKeys = new();
    public readonly BoolField Bubble = new();
    public readonly StringField BubbleKeys = new();
    public readonly BoolField Skill = new();
    public readonly StringField SkillKeys = new();
}
