using System.Numerics;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using ECostMode = Kiv.Client.Match.SkillCost.ECostMode;

namespace Kiv.Client.Match;

/// <summary>
/// The button of one skill. If the skill needs a target, a tap on the button prepares it and a tap on the board uses it. A second tap on
/// the button, or a tap outside the board, cancels it.
/// </summary>
internal sealed class PadSkillButton
{
    private const int SpringSkill = 2004011;
    private const float CallSeconds = 1;

    /// <summary>How long the user reads what the skill does after a press in vain.</summary>
    private const float TipSeconds = 5;

    /// <summary>For a player who walks on after the press, the time runs out this many times as fast.</summary>
    private const float WalkingHaste = 4;

    /// <summary>
    /// The description opens when the mouse has rested on the button for the first time, and closes after the second one. It mustn't open for a
    /// player who is about to click.
    /// </summary>
    private const float RestSeconds = 1, ReadSeconds = 7;

    /// <summary>A tap within this distance from the middle of the button counts as a tap on the button.</summary>
    private const float PressRange = 50;
    private const string ReadyClip = "superskill_fullBEP";

    private readonly ProxyData_GamePad.SkillButton _model;
    private readonly PlayerInput _player;
    private readonly PointerAim _aim;
    private readonly SkillCost? _cost;
    private int _skill = int.MinValue;
    private int _seconds = -1;
    private long _price = -1;
    private bool _isCancelling;
    private bool _wasReady;

    /// <summary>The part of the cooldown that was over in the last frame without a lock.</summary>
    private float _lastRatio;

    /// <summary>True while the player has no super skill in a mode where players find theirs on the board.</summary>
    private bool _isToFind;

    /// <summary>How long the mouse has been on the button without a press.</summary>
    private float _restedFor = float.PositiveInfinity;
    private float _callLeft;
    private float _tipLeft;

    public PadSkillButton(
        ProxyData_GamePad.SkillButton model, PlayerInput player, PointerAim aim, EInputType type, GamePadView.StSkillButton config)
    {
        _model = model;
        _player = player;
        _aim = aim;
        Type = type;
        _cost = config.Cost;
        _model.Press.OnPointerDown = Press;
        _model.Press.OnPointerUp = Release;
        // At the start of a match, the button can appear under a mouse that rests there by chance.
        _model.Press.OnPointerEnter = () => _restedFor = Host.Current.Input.Events.Any(static change => change is PointerMoveEvent) ? 0 : _restedFor;
        _model.Press.OnPointerExit = () => _restedFor = float.PositiveInfinity;
        _model.AlterIcon.Value = _cost?.AlterIcon;
        _model.FreePassIcon.Value = _cost?.FreePassIcon;
        player.OnPressedInVain += button =>
        {
            // A new text takes the place of the last one.
            _tipLeft = button == type ? TipSeconds : 0;
            if (button == type)
                Flash("Refused");
        };
    }

    public EInputType Type { get; }

    public bool IsCooling => _seconds > 0;

    /// <summary>True while the skill waits for the user to tap its target on the board.</summary>
    public bool IsArmed { get; private set; }

    /// <summary>Shows the skill as forbidden, even if the player could use it.</summary>
    public bool IsProhibited { get; set; }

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

    /// <summary>Shows that the cooldown has changed. An effect that is still playing isn't started again.</summary>
    public void PlayEffect(string clip)
    {
        var playing = _model.Animator.GetCurrentAnimatorStateInfo();
        if (playing.Clip != clip || playing.Speed == 0)
            Flash(clip);
    }

    private void Flash(string condition) => _model.Animator.SendTriggerCondition(condition);

    /// <summary>Call this once a frame.</summary>
    /// <param name="explains">True while the user holds the key that shows what the skills do.</param>
    /// <param name="isPadShown">False while the pad is hidden. The button doesn't change during this time. If the skill becomes ready, the
    /// button shows this when the pad returns.</param>
    public void Show(IReadOnlySet<StCellCoord>? threatened, bool explains, bool isPadShown)
    {
        var player = _player.Player;
        // The user may have used the skill by its key.
        IsArmed &= _player.IsPressed(Type);
        var skill = _player.GetSkill(Type);
        var isCancelling = skill > 0 && player.CheckCancellableSkillActivating(skill);
        if (skill != _skill || isCancelling != _isCancelling)
            ShowSkill(skill, isCancelling);
        var isEmpty = SkillTable.GetTableRow(skill) == null;
        _model.Shown.Value = !_player.Hidden.Contains(Type);
        if (!isPadShown)
            return;
        var canPay = ShowCost();
        _model.Locked.Value = isEmpty || _player.IsLockedButton(Type) || !canPay;
        _model.Forbidden.Value = IsProhibited || IsForbidden(player);
        var isUseless = player.IsInBalloonState && !isCancelling && player.CanUseSkill(skill) == PlayerResultType.kUnacceptableState;
        var isReady = ShowCoolTime(player);
        _model.Dark.Value = isUseless || isReady && !isCancelling && _player.HasToWait(skill);
        _model.Ready.Value = isReady && !_player.IsLocked && !_model.Forbidden && !_model.Locked && !_model.Banned && !_model.Dark;
        _model.Armed.Value = IsArmed;
        var delta = Host.Current.Clock.Delta;
        // A trapped player reads how to get free. Once they are free, the text would come too late.
        _tipLeft = player.IsInBalloonState ? 0 : _tipLeft - (player.Toward == EDirectionType.kNone ? delta : WalkingHaste * delta);
        _restedFor += delta;
        _model.TipShown.Value = (_restedFor is > RestSeconds and < ReadSeconds || explains || _tipLeft > 0) && !IsArmed && (!isEmpty || _isToFind)
            // The hints for a trapped player and for one who aims are in the same place.
            && !player.IsInBalloonState && _aim.Charging == null;
        _callLeft -= delta;
        _model.Called.Value = _callLeft > 0 && !IsArmed;
        if (!_player.IsLocked && player.CheckEmphasizeSkill(skill, threatened) && _model.Animator.GetCurrentAnimatorStateInfo().Speed == 0)
            Flash("Emphasize");
    }

    private void ShowSkill(int skill, bool isCancelling)
    {
        var isNew = skill != _skill;
        (_skill, _isCancelling) = (skill, isCancelling);
        var row = SkillTable.GetTableRow(skill);
        _model.Icon.Value = isCancelling ? Pictures.CancelSkill(skill)
            : row == null ? UIResourceWrapper.LoadSkillSlotSprite(skill) : Pictures.Skill(skill);
        if (!isNew)
            return;
        // A custom room can switch super skills off. There are none to find then.
        _isToFind = Type == EInputType.kSuperSkillButton && _player.Core.CurrentGameMode is var mode
            && mode.IsSuperSkillEnabled() && !mode.IsSuperSkillBrought() && row == null && !_player.IsLockedButton(Type);
        _tipLeft = _isToFind ? _tipLeft : 0;
        _model.LockIcon.Value = _isToFind ? UIResourceWrapper.IconMask : JOVResources.Load<Sprite>("UI/Icon/lock");
        _model.Banned.Value = _player.Core.CurrentGameMode.Bans(row);
        _model.Icon.ColorValue = _model.Banned ? Color.White.WithAlpha(0.4f) : Color.White;
        var description = SkillDescriptionTable.GetTableRow(row?.SkillDescriptionID ?? 0);
        (_model.TipName.Value, _model.TipText.Value) = description != null ? (I18N.Get(description.Name), SteeringDevice.Describe(description))
            : _isToFind ? (I18N.Get("INGAMEUI:WORD_NO_SUPER_SKILL"), I18N.Get("INGAMEUI:MSG_FIND_SUPER_SKILL")) : ("", "");
    }

    private bool ShowCoolTime(Player player)
    {
        player.TryGetSkillAvailability(_skill, out var left, out var ratio);
        var isReady = ratio >= 1 || _isCancelling;
        // A locked skill doesn't announce that it is ready. One that is forbidden for a moment does, but shows no countdown.
        var isOpen = !_model.Locked && !_model.Banned;
        if (!_isCancelling)
        {
            // A skill that is ready is also announced when a lock ends, but not after a menu.
            var isFull = isReady && isOpen && _model.Shown && !_player.IsLocked;
            if (isFull && !_wasReady)
            {
                SoundClipController.Instance.PlayFXClip(ReadyClip);
                Flash("Ready");
            }
            _wasReady = isFull || _wasReady && _player.IsHeld;
        }
        if (Type == EInputType.kSuperSkillButton && isOpen && _model.Shown && !_player.IsLocked)
        {
            if (ratio >= 1 && _lastRatio < 1)
                _callLeft = MathF.Max(_callLeft, 0) + CallSeconds;
            _lastRatio = ratio;
        }
        _model.Cooling.Value = isOpen && !_model.Forbidden && !isReady && !_player.IsLocked;
        _model.Sweep.SetFillAmount?.Invoke(1 - ratio);
        var seconds = isReady ? 0 : (int)MathF.Ceiling(left);
        if (seconds != _seconds)
            (_seconds, _model.Seconds.Value) = (seconds, seconds > 0 ? $"{seconds}" : "");
        return isReady;
    }

    /// <returns>True if the user can pay for the skill.</returns>
    private bool ShowCost()
    {
        // During the match, the button can get another skill, which is free.
        var mode = _cost?.Skill == _skill ? _cost.Mode : ECostMode.kNone;
        _model.FreePassShown.Value = mode == ECostMode.kFreePass;
        _model.TicketShown.Value = mode == ECostMode.kTicket;
        _model.AlterShown.Value = mode == ECostMode.kAlternative;
        var price = _model.AlterShown ? _cost!.GetAlterCost() : _model.TicketShown ? _cost!.GetTicketCount() : -1;
        if (price != _price)
            (_price, _model.Cost.Value) = (price, $"{price}");
        return mode != ECostMode.kLocked;
    }

    private bool IsForbidden(Player me)
    {
        var isBasic = Type != EInputType.kSuperSkillButton;
        if (isBasic && _skill == SpringSkill && (me.Riding is not EmptyVehicle || me.HasSilenceBuff || me.HasDisableGameItemBuff))
            return true;
        var isBanned = me.HasSilenceBuff ? me.HasDisableUseSkill && !me.CheckPurifyException(_skill) && !_isCancelling
            : isBasic && me.HasDisableGameItemBuff;
        return isBanned || SkillTable.GetTableRow(_skill) is { } row && me.IsForbiddenByFlag(row);
    }

    private void Press()
    {
        _restedFor = float.PositiveInfinity;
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
