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
        if (direction != EDirectionType.kNone)
            Player.SetFacingAngleForce(StFacingAngle.FromDirectionType(direction));
        Stop();
        _castSkill = skillId;
        _castStep = ECastStep.BeforeCast;
        _castTime = Core.CurrentTime + _level.BeforeCastDelay.MsToSec();
        return true;
    }

    /// <summary>True while the player stands still for a skill.</summary>
    private bool KeepsCasting()
    {
        if (_castStep == ECastStep.None)
            return false;
        if (Core.CurrentTime < _castTime)
            return true;
        switch (_castStep)
        {
            case ECastStep.BeforeCast:
                if (Player.TryCastSkill(new StSkillCastParam(_castSkill), _castCell) != PlayerResultType.kSuccess)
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
        if (!skill.GetSkillEnemyType01().IsSelfTarget())
            return true;
        foreach (var id in skill.BuffID01)
        {
            switch ((EBuffType)(SkillBuffTable.GetTableRow(id)?.BuffType ?? 0))
            {
                case EBuffType.kShield or EBuffType.kInvincible:
                    return IsWaterNear(Player) || (skill.GetSkillEnemyType02().IsSameTeamTarget() && _friends.Exists(IsWaterNear));
                case EBuffType.kPurify:
                    return Player.HasPurifiableAbnormality()
                        || (skill.GetSkillEnemyType02().IsSameTeamTarget() && _friends.Exists(friend => friend.HasPurifiableAbnormality()));
                case EBuffType.kEscapeBubble:
                    return Player.IsInBalloonState;
                case EBuffType.kHide or EBuffType.kCamouflageToBlock or EBuffType.kRandomizeCamouflageToBlock:
                    if (_board.IsThreatened(Here) || !IsRivalWithin(RivalRange))
                        return false;
                    _restsUntil = Core.CurrentTime + (_level.BeforeCastDelay + _level.CamouflageDuration).MsToSec();
                    return true;
                case EBuffType.kPolymorph or EBuffType.kGiantization or EBuffType.kMinorGiantization or EBuffType.kChangeSpeed
                    or EBuffType.kThroughBubble:
                    return IsRivalWithin(RivalRange);
                case EBuffType.kForceMovement:
                    return HasRoomAhead();
            }
        }
        return true;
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
