namespace Kiv.Simulation.Bots;

/// <summary>Skills: whether now is the moment for one, and the time that a user needs for it.</summary>
public sealed partial class AIView
{
    /// <summary>A shield must stand before the water comes.</summary>
    private const float ShieldSeconds = 0.5f;

    private const float RivalRange = 8;

    private int _castSkill;
    private StCellCoord _castCell;
    private ECastStep _castStep;
    private float _castTime;
    private bool _castsOnTheRun;

    private enum ECastStep
    {
        None,
        BeforeCast,
        Charging,
        AfterCast,
    }

    private int GetBasicSkill(EInputType button)
    {
        foreach (var skill in Player.PlayerSkillStatusInfos.Values)
        {
            if (skill.InputType == button)
                return skill.SkillId;
        }
        return 0;
    }

    private bool TryUseSkill(int skillId)
    {
        if (skillId <= 0 || Player.CanUseSkill(skillId) != PlayerResultType.kSuccess
            || SkillTable.GetTableRow(Player.GetApplySkillId(skillId)) is not { } skill)
            return false;
        var time = _board.GetWarningRemainTime(Player.TargetCoord);
        if (time >= 0 && time < skill.ForbidAiUseSkillTime.MsToSec() && !Chance(_level.UseSkillIgnoreHotzone))
            return false;
        if (!IsWorthUsing(skill) || !SkillAim.TryFind(Player, skillId, Player.TargetCoord, out _castCell, out var direction))
            return false;
        if (direction != EDirectionType.kNone && direction != Player.Facing)
            Player.SetFacingAngleForce(StFacingAngle.FromDirectionType(direction));
        _castsOnTheRun = skill.GetSkillEnemyType01().IsSelfTarget() && !skill.IsChargingSkill();
        if (!_castsOnTheRun)
            Stop();
        _castSkill = skillId;
        _castStep = ECastStep.BeforeCast;
        _castTime = Core.CurrentTime + _level.BeforeCastDelay.MsToSec();
        return true;
    }

    /// <summary>True while the player stands still for a skill. What helps only itself it casts on the run.</summary>
    private bool KeepsCasting()
    {
        if (_castStep == ECastStep.None)
            return false;
        if (Core.CurrentTime < _castTime)
            return !_castsOnTheRun;
        switch (_castStep)
        {
            case ECastStep.BeforeCast:
                if (Player.TryCastSkill(new StSkillCastParam(_castSkill), _castCell) != PlayerResultType.kSuccess || _castsOnTheRun)
                    break;
                var charges = SkillTable.GetTableRow(Player.GetApplySkillId(_castSkill)).IsChargingSkill();
                return WaitAfter(charges ? ECastStep.Charging : ECastStep.AfterCast, charges ? _level.ChargeDelay : _level.AfterCastDelay);
            case ECastStep.Charging:
                // The rivals have moved since.
                SkillAim.TryFind(Player, _castSkill, _castCell, out _castCell, out _);
                Player.CastSkillIfWaitForSelectedCell(_castSkill, _castCell);
                return WaitAfter(ECastStep.AfterCast, _level.AfterCastDelay);
        }
        _castStep = ECastStep.None;
        return false;
    }

    private bool WaitAfter(ECastStep step, int milliseconds)
    {
        _castStep = step;
        _castTime = Core.CurrentTime + milliseconds.MsToSec();
        return true;
    }

    /// <summary>
    /// Skills for the player itself are kept for the moment they are made for. Whether an attack hits anybody is for
    /// the aim to say.
    /// </summary>
    private bool IsWorthUsing(SkillTable.SkillData skill)
    {
        // What a skill is made for may come with the skills that follow it.
        for (var step = skill; step != null && step.GetSkillEnemyType01().IsSelfTarget(); step = SkillTable.GetTableRow(step.NextSkillId01))
        {
            foreach (var id in step.BuffID01)
            {
                if (IsMomentFor((EBuffType)(SkillBuffTable.GetTableRow(id)?.BuffType ?? 0), step) is { } isWorth)
                    return isWorth;
            }
            if (step.NextSkillId01 == step.ID)
                break;
        }
        return true;
    }

    /// <summary>Null for what has no moment of its own.</summary>
    private bool? IsMomentFor(EBuffType buff, SkillTable.SkillData skill)
    {
        var isForFriends = skill.GetSkillEnemyType02().IsSameTeamTarget();
        switch (buff)
        {
            case EBuffType.kShield or EBuffType.kInvincible:
                return IsWaterNear(Player) || (isForFriends && _friends.Exists(IsWaterNear));
            case EBuffType.kPurify:
                return Player.HasPurifiableAbnormality() || (isForFriends && _friends.Exists(friend => friend.HasPurifiableAbnormality()));
            case EBuffType.kEscapeBubble:
                return Player.IsInBalloonState;
            case EBuffType.kHide or EBuffType.kCamouflageToBlock or EBuffType.kRandomizeCamouflageToBlock:
                if (_board.IsThreatened(Here) || !IsRivalWithin(RivalRange))
                    return false;
                _restsUntil = Core.CurrentTime + (_level.BeforeCastDelay + _level.CamouflageDuration).MsToSec();
                return true;
            case EBuffType.kThroughBubble:
                return IsWaterNear(Player) || IsRivalWithin(RivalRange);
            case EBuffType.kPolymorph or EBuffType.kGiantization or EBuffType.kMinorGiantization or EBuffType.kChangeSpeed:
                return IsRivalWithin(RivalRange);
            case EBuffType.kForceMovement:
                return HasRoomAhead();
            default:
                return null;
        }
    }

    private bool IsWaterNear(Player player)
    {
        var time = _board.GetWarningRemainTime(player.TargetCoord);
        return !player.IsInBalloonState && time >= 0 && time < _level.BeforeCastDelay.MsToSec() + ShieldSeconds;
    }

    private bool IsRivalWithin(float range) => FindNearest(_rivals) is { } rival && DistanceTo(rival) <= range;

    /// <summary>Turns to a side on which a dash goes somewhere.</summary>
    private bool HasRoomAhead()
    {
        foreach (var direction in DirectionExtension.FourDirections)
        {
            var next = Player.TargetCoord;
            var free = 0;
            while (free < 3 && IsFree(next = next.Offset(direction)))
                free++;
            if (free < 3)
                continue;
            Player.SetFacingAngleForce(StFacingAngle.FromDirectionType(direction));
            return true;
        }
        return false;
    }
}
