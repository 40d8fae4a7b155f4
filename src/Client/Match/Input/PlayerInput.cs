using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using R3;

namespace Kiv.Client.Match;

/// <summary>
/// Sends the user's actions for one player to the match. All devices use this class. Buttons can be locked one by one, some of them for the
/// whole match. Locking a button also releases it.
/// </summary>
public sealed class PlayerInput(GameCore core)
{
    private const float DrawSkillRangeAfter = 0.5f;

    private readonly HashSet<EInputType> _locked = [];
    private readonly HashSet<EInputType> _lockedForGood = [];
    private readonly HashSet<EInputType> _pressed = [];
    private bool _isLocked = true;
    private int _holds;
    private float? _angle;

    public GameCore Core => core;

    /// <summary>The player who is steered. Null if the user steers nobody.</summary>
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

    /// <summary>
    /// Called when the user presses a button that has no skill, or one that only works in another state, such as a trapped player's.
    /// </summary>
    public event Action<EInputType>? OnPressedInVain;

    /// <summary>The buttons that are hidden on the screen. Their keys don't work either.</summary>
    public HashSet<EInputType> Hidden { get; } = [];

    internal Player Player => Target ?? throw new InvalidOperationException("the pad has no player");

    /// <summary>True at first, until <see cref="Unlock"/> is called.</summary>
    public bool IsLocked => _isLocked || _holds > 0;

    /// <summary>True until all objects from <see cref="Hold"/> are disposed.</summary>
    public bool IsHeld => _holds > 0;

    public bool IsLockedButton(EInputType type) => _locked.Contains(type) || _lockedForGood.Contains(type);

    public void Lock() => SetLocked(true, _holds);

    public void Unlock() => SetLocked(false, _holds);

    /// <summary>
    /// Locks the input until the returned object is disposed. Menus use this, because the match behind a menu may call <see cref="Lock()"/>
    /// and <see cref="Unlock"/> meanwhile. Skills that were ready before aren't announced again afterwards.
    /// </summary>
    public IDisposable Hold()
    {
        SetLocked(_isLocked, _holds + 1);
        return Disposable.Create(() => SetLocked(_isLocked, _holds - 1));
    }

    /// <param name="isForGood">True to lock the button for the whole match, so that unlocking has no effect. Locking it again without this
    /// makes it an ordinary lock.</param>
    public void Lock(EInputType type, bool isForGood = false)
    {
        if (type == EInputType.kMoveController)
            Walk(null);
        (isForGood ? _lockedForGood : _locked).Add(type);
        if (!isForGood)
            _lockedForGood.Remove(type);
        if (Target != null)
            core.Events.SendEvent(new LockInputTypeEventData(Player.UID, type));
    }

    public void Unlock(EInputType type)
    {
        if (_locked.Remove(type) && !_lockedForGood.Contains(type) && Target != null)
            core.Events.SendEvent(new UnlockInputTypeEventData(Player.UID, type));
    }

    /// <summary>Sets the walking direction. The match is only informed of changes, because it keeps the last direction.</summary>
    /// <param name="angle">In degrees clockwise from up. Null makes the player stand still.</param>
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
        // Some effects replace the bubble button by a skill.
        var skill = GetSkill(EInputType.kBubbleButton);
        if (SkillTable.GetTableRow(skill) != null)
            core.Events.SendEvent(new UserSkillButtonUpEventData(Player.UID, EInputType.kBubbleButton, skill, null));
        else
            core.Events.SendEvent(new UserBubbleButtonDownEventData(Player.UID));
    }

    /// <summary>
    /// Whether the player can't use the skill for now, because of an effect or a vehicle, or because they have just been freed or are in a
    /// warp. The moment in which they use another skill doesn't count.
    /// </summary>
    public bool HasToWait(int skill) => Player.CanUseSkill(skill) switch
    {
        PlayerResultType.kFailureAbnormality or PlayerResultType.kCannotUseSkillForVehicle or PlayerResultType.kCannotUseSkillPlayerState => true,
        PlayerResultType.kFailure => Player.HasStun || Player.HasInvincible || Player.State is { CanProcessMove: false },
        _ => false,
    };

    /// <returns>True if the press was accepted. A skill that has to be charged refuses it if the player can't use the skill now.</returns>
    public bool PressSkill(EInputType button)
    {
        var skill = GetSkill(button);
        if (!CanUse(button))
            return false;
        if (SkillTable.GetTableRow(skill) is not { } row)
        {
            OnPressedInVain?.Invoke(button);
            return false;
        }
        var answer = Player.CanUseSkill(skill);
        if (answer == PlayerResultType.kUnacceptableState)
            OnPressedInVain?.Invoke(button);
        if (row.IsChargingSkill() && answer != PlayerResultType.kSuccess)
            return false;
        _pressed.Add(button);
        core.Events.SendEvent(new UserSkillButtonDownEventData(Player.UID, button, skill, DrawSkillRangeAfter));
        return true;
    }

    /// <param name="cell">The target of a charged skill. Without a target the skill is cancelled.</param>
    public void ReleaseSkill(EInputType button, StCellCoord? cell = null)
    {
        if (_pressed.Remove(button))
            core.Events.SendEvent(new UserSkillButtonUpEventData(Player.UID, button, GetSkill(button), cell));
    }

    /// <summary>Stops walking and cancels all held skills without using them, for example when the window loses the focus.</summary>
    public void Release()
    {
        Walk(null);
        foreach (var button in _pressed)
            if (SkillTable.GetTableRow(GetSkill(button)) is { } row && row.IsChargingSkill())
                core.Events.SendEvent(new UserSkillButtonUpEventData(Player.UID, button, row.ID, null));
        _pressed.Clear();
        Target?.FinishDrawSkillDirections();
    }

    /// <summary>Whether a device holds the button of this skill.</summary>
    public bool IsPressed(EInputType button) => _pressed.Contains(button);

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
