using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Simulation.Events;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Uses one skill when the user presses its button. If the skill needs a target, the press prepares it and a tap on the board uses it. A
/// second press, or a tap outside the board, cancels it.
/// </summary>
internal sealed class PadSkillButton
{
    /// <summary>A tap within this distance from the middle of the button counts as a tap on the button.</summary>
    private const float PressRange = 50;

    private readonly ProxyData_GamePad.SkillButton _model;
    private readonly PlayerInput _player;
    private readonly PointerAim _aim;
    private readonly SkillTip _tip;
    private int _skill = int.MinValue;

    public PadSkillButton(
        ProxyData_GamePad.SkillButton model, PlayerInput player, PointerAim aim, EInputType type, GamePadView.StSkillButton config)
    {
        (_model, _player, _aim, Type) = (model, player, aim, type);
        Look = new SkillButtonLook(model, player, type, config.Cost);
        _tip = new SkillTip(model, player, aim, type);
        _model.Press.OnPointerDown = Press;
        _model.Press.OnPointerUp = Release;
    }

    public EInputType Type { get; }
    public SkillButtonLook Look { get; }

    /// <summary>True while the skill waits for the user to tap its target on the board.</summary>
    public bool IsArmed { get; private set; }

    private StCellCoord? ForceTarget => Type == EInputType.kSuperSkillButton ? _aim.ForceTarget : null;
    private bool NeedsCell => SkillTable.GetTableRow(_skill) is { } row && row.IsChargingSkill() && row.GetTargetType() == ETargetType.kSelectedPos;

    public void Cancel()
    {
        if (!IsArmed)
            return;
        IsArmed = false;
        _player.ReleaseSkill(Type);
    }

    /// <summary>Stops waiting for a target without sending anything, because the match itself has cancelled the skill.</summary>
    public void Disarm() => IsArmed = false;

    public void Tap(Touch touch)
    {
        var cell = _aim.GetCellAt(touch.Position);
        if (ForceTarget != null && ForceTarget != cell)
            return;
        var place = _model.Place.GetPosition();
        if (ForceTarget == null && Vector2.Distance(InputHelper.ToCanvas(touch.Position), new Vector2(place.X, place.Y)) < PressRange)
            cell = null;
        IsArmed = false;
        _player.ReleaseSkill(Type, cell);
    }

    /// <summary>Call this once a frame.</summary>
    /// <param name="explains">True while the user holds the key that shows what the skills do.</param>
    /// <param name="isPadShown">False while the pad is hidden. The button doesn't change during this time. If the skill becomes ready, the
    /// button shows this when the pad returns.</param>
    public void Update(IReadOnlySet<StCellCoord>? threatened, bool explains, bool isPadShown)
    {
        // The user may have used the skill by its key.
        IsArmed &= _player.IsPressed(Type);
        if (_player.GetSkill(Type) is var skill && skill != _skill)
        {
            _skill = skill;
            Look.ShowSkill(skill);
            _tip.Explain(skill, Look.IsToFind);
        }
        Look.Update(threatened, IsArmed, isPadShown);
        if (isPadShown)
            _tip.Update(explains, IsArmed);
    }

    private void Press()
    {
        _tip.StopWaiting();
        if (!IsArmed)
            IsArmed = _player.PressSkill(Type) && NeedsCell;
        else if (ForceTarget == null)
            Cancel();
    }

    private void Release()
    {
        if (!IsArmed)
            _player.ReleaseSkill(Type, _aim.GetCell(Type));
    }
}
