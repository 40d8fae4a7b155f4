using Kiv.Engine.Input;
using Kiv.Simulation.Events;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Shows at the lower edge what a skill does, for a user who rests the mouse on its button, presses it in vain or holds the key for this.
/// </summary>
internal sealed class SkillTip
{
    /// <summary>How long the text stays after a press in vain.</summary>
    private const float VainSeconds = 5;

    /// <summary>For a player who walks on after the press, the time runs out this many times as fast.</summary>
    private const float WalkingHaste = 4;

    /// <summary>
    /// How long the mouse has rested on the button when the text opens, and when it closes again. The text mustn't open for a player who is
    /// about to click.
    /// </summary>
    private const float RestSeconds = 1, ReadSeconds = 7;

    private readonly ProxyData_GamePad.SkillButton _model;
    private readonly PlayerInput _player;
    private readonly PointerAim _aim;
    private bool _hasText;

    /// <summary>How long the mouse has been on the button without a press.</summary>
    private float _restedFor = float.PositiveInfinity;

    /// <summary>How long the text still stays after a press in vain.</summary>
    private float _vainLeft;

    public SkillTip(ProxyData_GamePad.SkillButton model, PlayerInput player, PointerAim aim, EInputType type)
    {
        (_model, _player, _aim) = (model, player, aim);
        // At the start of a match, the button can appear under a mouse that rests there by chance.
        model.Press.OnPointerEnter = () =>
        {
            if (Host.Current.Input.Events.Any(static change => change is PointerMoveEvent))
                _restedFor = 0;
        };
        model.Press.OnPointerExit = StopWaiting;
        // A new text takes the place of the last one.
        player.OnPressedInVain += button => _vainLeft = button == type ? VainSeconds : 0;
    }

    /// <summary>Opens no text for the mouse until it comes back to the button.</summary>
    public void StopWaiting() => _restedFor = float.PositiveInfinity;

    /// <param name="isToFind">True if there is no skill yet, because the player has to find it on the board.</param>
    public void Explain(int skill, bool isToFind)
    {
        var row = SkillTable.GetTableRow(skill);
        _hasText = row != null || isToFind;
        _vainLeft = isToFind ? _vainLeft : 0;
        var description = SkillDescriptionTable.GetTableRow(row?.SkillDescriptionID ?? 0);
        (_model.TipName.Value, _model.TipText.Value) = description != null ? (I18N.Get(description.Name), SteeringDevice.Describe(description))
            : isToFind ? (I18N.Get("INGAMEUI:WORD_NO_SUPER_SKILL"), I18N.Get("INGAMEUI:MSG_FIND_SUPER_SKILL")) : ("", "");
    }

    /// <summary>Call this once a frame while the pad is visible.</summary>
    /// <param name="explains">True while the user holds the key that shows what the skills do.</param>
    /// <param name="isArmed">True while the skill waits for its target.</param>
    public void Update(bool explains, bool isArmed)
    {
        var player = _player.Player;
        var delta = Host.Current.Clock.Delta;
        // A trapped player reads how to get free. Once they are free, the text would come too late.
        _vainLeft = player.IsInBalloonState ? 0 : _vainLeft - (player.Toward == EDirectionType.kNone ? delta : WalkingHaste * delta);
        _restedFor += delta;
        _model.TipShown.Value = (_restedFor is > RestSeconds and < ReadSeconds || explains || _vainLeft > 0) && !isArmed && _hasText
            // The hints for a trapped player and for one who aims are in the same place.
            && !player.IsInBalloonState && _aim.Charging == null;
    }
}
