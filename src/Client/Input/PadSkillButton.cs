using Kiv.Client.Hud;
using Kiv.Client.Util.Sound;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Simulation.Events;
using Kiv.Tables.Skills;

namespace Kiv.Client.Input;

/// <summary>What one use of a skill costs besides its cool time, where something does: tickets, or money in their place.</summary>
public interface ISkillCost
{
    string Text { get; }
    bool CanPay { get; }
}

/// <summary>
/// One skill on the screen. A skill that needs a cell is armed by a tap on its button and used by a tap on the board; another
/// tap on the button calls it off.
/// </summary>
internal sealed class PadSkillButton
{
    private readonly ProxyData_GamePad.SkillButton _model;
    private readonly PlayerInput _player;
    private readonly PointerAim _aim;
    private int _skill = -1;
    private bool _isCancelling;

    public PadSkillButton(ProxyData_GamePad.SkillButton model, PlayerInput player, PointerAim aim, EInputType type, string key)
    {
        (_model, _player, _aim, Type) = (model, player, aim, type);
        _model.Key.Value = key;
        _model.Press.OnPointerDown = Press;
        _model.Press.OnPointerUp = Release;
    }

    public EInputType Type { get; }

    /// <summary>Waits for a tap on the board.</summary>
    public bool IsArmed { get; private set; }

    /// <summary>The only cell that may be chosen, for lessons.</summary>
    public StCellCoord? ForceTarget { get; set; }

    public ISkillCost? Cost { get; set; }

    public void Cancel()
    {
        if (!IsArmed)
            return;
        IsArmed = false;
        _player.ReleaseSkill(Type);
    }

    public void Tap(Touch touch)
    {
        if (_aim.GetCellAt(touch.Position) is not { } cell || ForceTarget != null && ForceTarget != cell)
            return;
        IsArmed = false;
        _player.ReleaseSkill(Type, cell);
    }

    /// <summary>Once a frame.</summary>
    public void Show(bool isForbidden, IReadOnlySet<StCellCoord>? threatened)
    {
        var player = _player.Player;
        var skill = _player.GetSkill(Type);
        var isCancelling = skill > 0 && player.CheckCancellableSkillActivating(skill);
        if (skill != _skill || isCancelling != _isCancelling)
        {
            (_skill, _isCancelling) = (skill, isCancelling);
            _model.Shown.Value = SkillTable.GetTableRow(skill) != null;
            _model.Icon.Value = isCancelling ? Pictures.CancelSkill(skill) : Pictures.Skill(skill);
        }
        player.TryGetSkillAvailability(skill, out var left, out var ratio);
        var isReady = ratio >= 1 || isCancelling;
        if (isReady && _model.Cooling)
        {
            SoundClipController.Instance.PlayFXClip("superskill_fullBEP");
            _model.Animator.SendTriggerCondition("Ready");
        }
        _model.Forbidden.Value = isForbidden || _player.IsLockedButton(Type) || Cost is { CanPay: false };
        _model.Ready.Value = isReady && !_model.Forbidden;
        _model.Cooling.Value = !isReady;
        _model.Sweep.SetFillAmount?.Invoke(1 - ratio);
        _model.Seconds.Value = isReady ? "" : $"{(int)MathF.Ceiling(left)}";
        _model.CostShown.Value = Cost != null;
        _model.Cost.Value = Cost?.Text;
        if (player.CheckEmphasizeSkill(skill, threatened))
            _model.Animator.SendTriggerCondition("Emphasize");
    }

    public void Flash(string condition) => _model.Animator.SendTriggerCondition(condition);

    private bool NeedsCell => SkillTable.GetTableRow(_skill) is { } row && row.IsChargingSkill() && row.GetTargetType() == ETargetType.kSelectedPos;

    private void Press()
    {
        if (IsArmed)
        {
            if (ForceTarget == null)
                Cancel();
            return;
        }
        IsArmed = _player.PressSkill(Type) && NeedsCell;
    }

    private void Release()
    {
        if (!IsArmed)
            _player.ReleaseSkill(Type, _aim.GetCell(Type));
    }
}
