namespace Kiv.Simulation.Players;

/// <summary>
/// Lets players act on input, which comes from game pads, keyboards, scripts and computer players. While a direction is held, the
/// player walks on in every tick.
/// </summary>
public sealed class InputProcessorSystem(GameCore core) : GameSystem(core)
{
    /// <summary>In seconds. If the player can't use a released skill by then, it isn't used at all.</summary>
    private const float LongestDelay = 0.5f;

    private readonly Queue<(IKivEventData Input, float Time)> _inputs = new();
    private readonly OrderedDictionary<uint, UserMoveInputEventData> _lastMoves = [];
    private readonly HashSet<(uint, EInputType)> _locks = [];
    private readonly HashSet<uint> _lockedPlayers = [];
    private bool _isAllLocked;

    public override ESystemOrder Order => ESystemOrder.kHighOrder;

    public override void Initailize()
    {
        Listen<LockInputTypeEventData>(OnLock);
        Listen<UnlockInputTypeEventData>(unlock => _locks.Remove((unlock.TargetUID, unlock.InputType)));
        Listen<LockAllInputEventData>(data => LockAll(data.TargetUID, true));
        Listen<UnlockAllInputEventData>(data => LockAll(data.TargetUID, false));
        Listen<UserMoveInputEventData>(Add);
        Listen<UserBubbleButtonDownEventData>(Add);
        Listen<UserSkillButtonDownEventData>(Add);
        Listen<UserSkillButtonUpEventData>(Add);
        Listen<PlayerSkillChangedEventData>(OnSkillChanged);
    }

    public override void PreUpdate(float timeDelta)
    {
        for (var count = _inputs.Count; count > 0 && _inputs.TryDequeue(out var entry); count--)
        {
            if (!TryProcess(entry.Input, isLast: Core.Environment.Uptime - entry.Time > LongestDelay))
                _inputs.Enqueue(entry);
        }
        if (_isAllLocked)
            return;
        for (var i = 0; i < _lastMoves.Count; i++)
            Move(_lastMoves.GetAt(i).Value);
    }

    private void Add(IKivEventData input) => _inputs.Enqueue((input, Core.Environment.Uptime));

    /// <summary>Returns false if the player can't do this yet, but perhaps in a moment. It is then tried again in the next tick.</summary>
    /// <param name="isLast">Whether a released skill can't wait any longer.</param>
    private bool TryProcess(IKivEventData input, bool isLast)
    {
        // Remember the direction even while the input is locked, so that the player walks on as soon as they can.
        if (input is UserMoveInputEventData last)
            _lastMoves[last.TargetUID] = last;
        if (_isAllLocked)
            return true;
        switch (input)
        {
            case UserMoveInputEventData move:
                Move(move);
                break;
            case UserBubbleButtonDownEventData bubble when CanUse(bubble.TargetUID, EInputType.kBubbleButton, out var player):
                if (player.State is Player.PlayerInitialState or Player.PlayerSpawnState)
                    return false;
                PlayerHelper.OnPlaceBubble(player);
                break;
            case UserSkillButtonDownEventData down when CanUse(down.TargetUID, down.InputType, out var player):
                PressSkill(player, down);
                break;
            case UserSkillButtonUpEventData up when CanUse(up.TargetUID, up.InputType, out var player):
                return ReleaseSkill(player, up, isLast);
        }
        return true;
    }

    private bool CanUse(uint uid, EInputType type, [NotNullWhen(true)] out Player? player)
    {
        player = null;
        return !_lockedPlayers.Contains(uid) && !_locks.Contains((uid, type)) && Core.TryGetPlayer(uid, out player);
    }

    private void Move(UserMoveInputEventData move)
    {
        if (!CanUse(move.TargetUID, EInputType.kMoveController, out var player) || !player.CanHandleControl)
            return;
        if (!move.IsDownInput)
        {
            player.StopMoving();
            return;
        }
        var angle = player.HasReverseController ? (move.Angle + 180) % 360 : move.Angle;
        player.Role!.TriggerMoveForward(StFacingAngle.From360(angle, StFacingAngle.InputLock));
    }

    private static void PressSkill(Player player, UserSkillButtonDownEventData press)
    {
        if (SkillTable.GetTableRow(press.SkillId) is not { } skill)
            return;
        if (!skill.IsChargingSkill())
            player.HoldSkill(press.InputType, press.SkillId, press.DrawSkillRangeAfterTime);
        // A player who holds a key can also press the button with the mouse. That mustn't charge the skill twice.
        else if (!player.IsCharging(press.SkillId))
            player.TryCastSkill(press.SkillId);
    }

    private static bool ReleaseSkill(Player player, UserSkillButtonUpEventData release, bool isLast)
    {
        var held = player.LetGoOfSkill(release.InputType);
        if (SkillTable.GetTableRow(release.SkillId) is not { } skill)
        {
            player.TryCancelSkills(force: false);
            return true;
        }
        if (player.TryForceInvokeNextSkill(release.SkillId))
            return true;
        if (skill.IsChargingSkill())
        {
            if (release.SelectedCellCoord is not { } cell || player.CastSkillIfWaitForSelectedCell(release.SkillId, cell) != PlayerResultType.kSuccess)
                player.TryCancelSkills(force: false);
            return true;
        }
        // The button may have got another skill since the press.
        if (held != release.SkillId)
            return true;
        if (isLast || !player.HasToWaitForAnswer(held))
        {
            player.TryCastSkill(held);
            return true;
        }
        // Until then it counts as held, but without its marks. So a trap, for example, ends it like any other held skill.
        player.HoldSkill(release.InputType, held, float.PositiveInfinity);
        return false;
    }

    /// <summary>The release of the button will name the new skill, so it wouldn't end the charge or hide the marks of the old one.</summary>
    private static void OnSkillChanged(PlayerSkillChangedEventData change)
    {
        change.TargetPlayer.CancelChargesWithoutButton();
        change.TargetPlayer.LetGoOfSkill(change.SkillButtonType);
    }

    private void OnLock(LockInputTypeEventData data)
    {
        _locks.Add((data.TargetUID, data.InputType));
        if (data.InputType == EInputType.kMoveController)
            _lastMoves.Clear();
    }

    private void LockAll(uint? player, bool isLocked)
    {
        if (player is { } uid)
        {
            if (!isLocked)
                _lockedPlayers.Remove(uid);
            else if (_lockedPlayers.Add(uid))
                _lastMoves.Remove(uid);
            return;
        }
        _isAllLocked = isLocked;
        _inputs.Clear();
        if (isLocked)
            _lastMoves.Clear();
    }
}
