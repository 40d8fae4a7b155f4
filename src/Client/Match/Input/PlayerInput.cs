using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using R3;

namespace Kiv.Client.Match;

/// <summary>
/// What the user does with one player goes through here into the match, from every device. Single buttons can be locked,
/// some for good; locking lets go of what is held.
/// </summary>
public sealed class PlayerInput(GameCore core)
{
    private const float DrawSkillRangeAfter = 0.5f;

    /// <summary>Half as loud as in menus: it must not cover the match.</summary>
    private static readonly SoundPlace RefusalPlace = new(0.5f, 0);

    private readonly HashSet<EInputType> _locked = [];
    private readonly HashSet<EInputType> _lockedForGood = [];
    private readonly HashSet<EInputType> _pressed = [];
    private bool _isLocked = true;
    private int _holds;
    private float? _angle;

    public GameCore Core => core;

    /// <summary>Who is steered; null for nobody.</summary>
    public Player? Target
    {
        get;
        set
        {
            Release();
            if (IsLocked && field != null)
                core.Events.SendEvent(new UnlockAllInputEventData(field.UID));
            field = value;
        }
    }

    /// <summary>Buttons that the user doesn't see, and so can't use by their keys either.</summary>
    public HashSet<EInputType> Hidden { get; } = [];

    internal Player Player => Target ?? throw new InvalidOperationException("the pad has no player");

    /// <summary>Starts locked.</summary>
    public bool IsLocked => _isLocked || _holds > 0;

    public bool IsLockedButton(EInputType type) => _locked.Contains(type) || _lockedForGood.Contains(type);

    public void Lock() => SetLocked(true, _holds);

    public void Unlock() => SetLocked(false, _holds);

    /// <summary>Locked besides, until disposed: for menus, behind which the match may lock and unlock as well.</summary>
    public IDisposable Hold()
    {
        SetLocked(_isLocked, _holds + 1);
        return Disposable.Create(() => SetLocked(_isLocked, _holds - 1));
    }

    /// <param name="isForGood">No later unlock opens the button again.</param>
    public void Lock(EInputType type, bool isForGood = false)
    {
        if (type == EInputType.kMoveController)
            Walk(null);
        (isForGood ? _lockedForGood : _locked).Add(type);
        if (Target != null)
            core.Events.SendEvent(new LockInputTypeEventData(Player.UID, type));
    }

    public void Unlock(EInputType type)
    {
        if (_locked.Remove(type) && !_lockedForGood.Contains(type) && Target != null)
            core.Events.SendEvent(new UnlockInputTypeEventData(Player.UID, type));
    }

    /// <summary>The match keeps the last direction, so it is told of changes only.</summary>
    /// <param name="angle">Degrees clockwise from up; null to stand.</param>
    public void Walk(float? angle)
    {
        if (!CanUse(EInputType.kMoveController))
            angle = null;
        if (angle == _angle)
            return;
        _angle = angle;
        core.Events.SendEvent(new UserMoveInputEventData(Player.UID, angle != null, angle ?? 0));
    }

    public void PressBubble()
    {
        if (!CanUse(EInputType.kBubbleButton))
            return;
        // Some effects put a skill on the bubble's button.
        var skill = GetSkill(EInputType.kBubbleButton);
        if (SkillTable.GetTableRow(skill) != null)
            core.Events.SendEvent(new UserSkillButtonUpEventData(Player.UID, EInputType.kBubbleButton, skill, null));
        else
            core.Events.SendEvent(new UserBubbleButtonDownEventData(Player.UID));
    }

    /// <returns>Whether the press counts; a charging skill that can't begin refuses it.</returns>
    public bool PressSkill(EInputType button)
    {
        var skill = GetSkill(button);
        if (!CanUse(button) || SkillTable.GetTableRow(skill) is not { } row)
            return false;
        if (Player.TryGetSkillAvailability(skill, out var left, out _) && left > 0 && !Player.CheckCancellableSkillActivating(skill))
            SoundClipController.Instance.PlayFXClip("refused", place: RefusalPlace);
        if (row.IsChargingSkill() && Player.CanUseSkill(skill) != PlayerResultType.kSuccess)
            return false;
        _pressed.Add(button);
        core.Events.SendEvent(new UserSkillButtonDownEventData(Player.UID, button, skill, DrawSkillRangeAfter));
        return true;
    }

    /// <param name="cell">Where a charged skill shall go; without one it is called off.</param>
    public void ReleaseSkill(EInputType button, StCellCoord? cell = null)
    {
        if (_pressed.Remove(button))
            core.Events.SendEvent(new UserSkillButtonUpEventData(Player.UID, button, GetSkill(button), cell));
    }

    /// <summary>Lets go of everything and uses nothing, as when the window loses its focus.</summary>
    public void Release()
    {
        Walk(null);
        foreach (var button in _pressed)
            if (SkillTable.GetTableRow(GetSkill(button)) is { } row && row.IsChargingSkill())
                core.Events.SendEvent(new UserSkillButtonUpEventData(Player.UID, button, row.ID, null));
        _pressed.Clear();
        Target?.FinishDrawSkillDirections();
    }

    public int GetSkill(EInputType button) => Target?.GetSkillIdFromInputType(button) ?? 0;

    public bool CanUse(EInputType type) => Target != null && !IsLocked && !IsLockedButton(type) && !Hidden.Contains(type);

    private void SetLocked(bool isLocked, int holds)
    {
        (_isLocked, _holds) = (isLocked, holds);
        if (Target == null)
            return;
        if (!IsLocked)
        {
            core.Events.SendEvent(new UnlockAllInputEventData(Player.UID));
            return;
        }
        Release();
        Player.StopMoving();
        core.Events.SendEvent(new LockAllInputEventData(Player.UID));
    }
}
