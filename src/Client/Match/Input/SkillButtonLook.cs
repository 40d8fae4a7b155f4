using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using ECostMode = Kiv.Client.Match.SkillCost.ECostMode;

namespace Kiv.Client.Match;

/// <summary>Shows on the button of a skill whether the player can use the skill now, what it costs, and how long it still cools down.</summary>
internal sealed class SkillButtonLook
{
    private const int SpringSkill = 2004011;

    /// <summary>How long the icon beside the button says that the super skill has become ready.</summary>
    private const float CallSeconds = 1;
    private const string ReadyClip = "superskill_fullBEP";

    private readonly ProxyData_GamePad.SkillButton _model;
    private readonly PlayerInput _player;
    private readonly EInputType _type;
    private readonly SkillCost? _cost;
    private int _skill;
    private int _seconds = -1;
    private long _price = -1;
    private bool _isCancelling;
    private bool _wasReady;

    /// <summary>The part of the cooldown that was over in the last frame without a lock.</summary>
    private float _lastRatio;
    private float _callLeft;

    public SkillButtonLook(ProxyData_GamePad.SkillButton model, PlayerInput player, EInputType type, SkillCost? cost)
    {
        (_model, _player, _type, _cost) = (model, player, type, cost);
        _model.AlterIcon.Value = _cost?.AlterIcon;
        _model.FreePassIcon.Value = _cost?.FreePassIcon;
        player.OnPressedInVain += button =>
        {
            if (button == type)
                Flash("Refused");
        };
    }

    /// <summary>True while the player has no super skill in a mode where players find theirs on the board.</summary>
    public bool IsToFind { get; private set; }

    public bool IsCooling => _seconds > 0;

    /// <summary>Shows the skill as forbidden, even if the player could use it.</summary>
    public bool IsProhibited { get; set; }

    /// <summary>Shows that the cooldown has changed. An effect that is still playing isn't started again.</summary>
    public void PlayEffect(string clip)
    {
        var playing = _model.Animator.GetCurrentAnimatorStateInfo();
        if (playing.Clip != clip || playing.Speed == 0)
            Flash(clip);
    }

    /// <summary>Shows another skill on the button.</summary>
    public void ShowSkill(int skill)
    {
        _skill = skill;
        _isCancelling = CanCancel();
        var row = SkillTable.GetTableRow(skill);
        ShowIcon();
        // A custom room can switch super skills off. There are none to find then.
        IsToFind = _type == EInputType.kSuperSkillButton && _player.Core.CurrentGameMode is var mode
            && mode.IsSuperSkillEnabled() && !mode.IsSuperSkillBrought() && row == null && !_player.IsLockedButton(_type);
        _model.LockIcon.Value = IsToFind ? UIResourceWrapper.IconMask : JOVResources.Load<Sprite>("UI/Icon/lock");
        _model.Banned.Value = _player.Core.CurrentGameMode.Bans(row);
        _model.Icon.ColorValue = _model.Banned ? Color.White.WithAlpha(0.4f) : Color.White;
    }

    /// <summary>Call this once a frame.</summary>
    /// <param name="threatened">The cells that water will reach. The button of a skill that helps against it lights up.</param>
    /// <param name="isArmed">True while the skill waits for its target.</param>
    /// <param name="isPadShown">False while the pad is hidden. The button doesn't change during this time.</param>
    public void Update(IReadOnlySet<StCellCoord>? threatened, bool isArmed, bool isPadShown)
    {
        var player = _player.Player;
        if (CanCancel() != _isCancelling)
        {
            _isCancelling = !_isCancelling;
            ShowIcon();
        }
        _model.Shown.Value = !_player.Hidden.Contains(_type);
        if (!isPadShown)
            return;
        var canPay = ShowCost();
        _model.Locked.Value = SkillTable.GetTableRow(_skill) == null || _player.IsLockedButton(_type) || !canPay;
        _model.Forbidden.Value = IsProhibited || IsForbidden(player);
        var isUseless = player.IsInBalloonState && !_isCancelling && player.CanUseSkill(_skill) == PlayerResultType.kUnacceptableState;
        var isReady = ShowCoolTime(player);
        _model.Dark.Value = isUseless || isReady && !_isCancelling && _player.HasToWait(_skill);
        _model.Ready.Value = isReady && !_player.IsLocked && !_model.Forbidden && !_model.Locked && !_model.Banned && !_model.Dark;
        _model.Armed.Value = isArmed;
        _callLeft -= Host.Current.Clock.Delta;
        _model.Called.Value = _callLeft > 0 && !isArmed;
        if (!_player.IsLocked && player.CheckEmphasizeSkill(_skill, threatened) && _model.Animator.GetCurrentAnimatorStateInfo().Speed == 0)
            Flash("Emphasize");
    }

    private void Flash(string condition) => _model.Animator.SendTriggerCondition(condition);

    private bool CanCancel() => _skill > 0 && _player.Player.CheckCancellableSkillActivating(_skill);

    private void ShowIcon() => _model.Icon.Value = _isCancelling ? Pictures.CancelSkill(_skill)
        : SkillTable.GetTableRow(_skill) == null ? UIResourceWrapper.LoadSkillSlotSprite(_skill) : Pictures.Skill(_skill);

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
        if (_type == EInputType.kSuperSkillButton && isOpen && _model.Shown && !_player.IsLocked)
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
        var isBasic = _type != EInputType.kSuperSkillButton;
        if (isBasic && _skill == SpringSkill && (me.Riding is not EmptyVehicle || me.HasSilenceBuff || me.HasDisableGameItemBuff))
            return true;
        var isBanned = me.HasSilenceBuff ? me.HasDisableUseSkill && !me.CheckPurifyException(_skill) && !_isCancelling
            : isBasic && me.HasDisableGameItemBuff;
        return isBanned || SkillTable.GetTableRow(_skill) is { } row && me.IsForbiddenByFlag(row);
    }
}
