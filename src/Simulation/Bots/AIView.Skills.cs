/*
 * Runs a skill as a series of steps spread over many calls. CheckUseSkill chooses the moment and
 * the aim, then stores the skill, the cell and the time to wait for. Later calls of KeepsCasting
 * go from BeforeCast, through Charging if the skill is charging, to AfterCast and back to None.
 * Until then no other skill can start. Remote bubbles and warps skip these steps and are cast at
 * once.
 */
using static Kiv.Simulation.Bots.AIView.EAILevelInfoActionType;

namespace Kiv.Simulation.Bots;

/// <summary>How the player uses skills, with delays like those of a human player.</summary>
public sealed partial class AIView
{
    private int _castSkill;
    private StCellCoord _castCell;
    private ECastStep _castStep;
    private float _castTime;
    private bool _castsOnTheRun;

    /// <summary>Whether to cast the skill only if somebody stands where it will hit.</summary>
    private bool _castMustHit;

    private enum ECastStep
    {
        None,
        BeforeCast,
        Charging,
        AfterCast,
    }

    /// <summary>Uses the skill if this is a good moment. After a delay, the player casts it.</summary>
    internal bool CheckUseSkill(int skillId)
    {
        if (_castStep != ECastStep.None || SkillTable.GetTableRow(Player.GetApplySkillId(skillId)) is not { } skill)
            return false;
        // While a remote bubble of this skill exists, the call ends here: the player sets it off
        // if it would hit a rival but no friend nor the player, and otherwise does nothing.
        if (Core.FindRemoteBubble(Player, skill.ObjectID).FirstOrDefault() is { } remote)
            return WouldHitRival(remote) && Player.TryCastSkill(skillId) == PlayerResultType.kSuccess;
        if (TryWarpToTouch(skill))
            return true;
        var direction = Player.Facing;
        _castCell = Player.TargetCoord;
        // TryFindJump doesn't set this, so a value left from the last skill would make a jump aim
        // at rivals.
        _castMustHit = false;
        var jumps = skill.GetSkillConditionType() == ESkillConditionType.kCheckCanJump;
        if (jumps ? !TryFindJump(skillId, skill, out direction) : !TryAim(skillId, skill, ref direction))
            return false;
        // Only a skill that needs no charge, direction or distant target can be cast while
        // walking. The walker then goes on, and KeepsCasting returns false during the wait.
        _castsOnTheRun = !jumps && !skill.IsChargingSkill() && !skill.IsDirectionalSkill()
            && (skill.GetSkillEnemyType01().IsSelfTarget() || skill.GetScopeData(1).SkillScopeType is EScopeType.kNone or EScopeType.kSelf);
        if (!_castsOnTheRun)
        {
            Walker.Stop();
            if (direction != EDirectionType.kNone)
                Player.SetFacingAngleForce(StFacingAngle.FromDirectionType(direction));
        }
        _castSkill = skillId;
        return WaitAfter(ECastStep.BeforeCast, LevelInfo.BeforeCastDelay);
    }

    private bool TryAim(int skillId, SkillTable.SkillData skill, ref EDirectionType direction)
    {
        if (Player.CanUseSkill(skillId, isFromPassiveSystem: false, out var required) != PlayerResultType.kSuccess
            || required is { } cell && Board.IsWarningCoord(cell))
            return false;
        var time = Board.GetWarningRemainTime(Player.TargetCoord);
        // A negative time means that no water is coming. With a forbidden time of 500 ms and a
        // delay of 200 ms, the skill is refused if water comes in under 0.7 seconds, unless it
        // isn't the player's own water and the chance to ignore it comes up.
        if (time >= 0 && time < (skill.ForbidAiUseSkillTime + LevelInfo.BeforeCastDelay).MsToSec() && skill.ForbidAiUseSkillTime > 0
            && (IsOwnWater(Here) || !CanActType(kUseSkillIgnoreHotzone)))
            return false;
        var moment = GetMoment(skill, ref direction);
        _castMustHit = moment == EMoment.IfItHits;
        // For Now, the cell and direction stay as CheckUseSkill or GetMoment set them. For
        // IfItHits, a target must be found, and it replaces both.
        return moment == EMoment.Now || (_castMustHit && SkillAim.TryFind(Player, Sight.Rivals, skillId, Player.TargetCoord, out _castCell, out direction));
    }

    /// <summary>Finds a jump that takes the player out of the water, or nearer to a rival.</summary>
    private bool TryFindJump(int skillId, SkillTable.SkillData skill, out EDirectionType direction)
    {
        direction = EDirectionType.kNone;
        if (Player.IsInBalloonState || !Player.CanHandleControl || !Player.TryGetSkillAvailability(skillId, out var wait, out _) || wait > 0)
            return false;
        var rival = Sight.FindRival();
        var seconds = Board.GetWarningRemainTime(Player.TargetCoord);
        // The jump only starts after the delay. With a delay of 300 ms, water due in under 0.8
        // seconds rules it out.
        if (seconds >= 0 && seconds < LevelInfo.BeforeCastDelay.MsToSec() + ShieldSeconds)
            return false;
        foreach (var way in DirectionExtension.FourDirections)
        {
            if (SkillConditions.FindLanding(Player, skill, way) is not { } landing || Board.IsWarningCoord(landing) || IsPocket(landing))
                continue;
            direction = way;
            // If water is coming, any landing that passed the checks above will do. Otherwise it
            // must be more than one unit nearer: with a rival 5 away, under 4.
            if (seconds >= 0 || rival != null && Vector2.Distance(landing.Center, rival.Position) < Sight.DistanceTo(rival) - 1)
                return true;
        }
        return false;

        // The player couldn't get out again before the next jump.
        bool IsPocket(StCellCoord landing)
        {
            Board.RivalSearch.Run(Player, landing, CellSearch.Pocket, 0);
            return Board.RivalSearch.Count < CellSearch.Pocket;
        }
    }

    /// <summary>Returns true while the player has to stand still for a skill. A skill that needs no aim doesn't stop them.</summary>
    internal bool KeepsCasting()
    {
        // Water cuts short only the wait after a cast, so that the player can flee. The earlier
        // steps go on.
        if (_castStep == ECastStep.AfterCast && Board.IsThreatened(Here))
            _castStep = ECastStep.None;
        if (_castStep == ECastStep.None)
            return false;
        if (Core.CurrentTime < _castTime)
            return !_castsOnTheRun;
        switch (_castStep)
        {
            case ECastStep.BeforeCast:
                if (_castMustHit && !AimAgain())
                    break;
                // Called only for the cell the skill may require, which goes before the aimed one.
                // Whether the cast works is decided by TryCastSkill.
                Player.CanUseSkill(_castSkill, isFromPassiveSystem: false, out var required);
                if (Player.TryCastSkill(new StSkillCastParam(_castSkill), required ?? _castCell) != PlayerResultType.kSuccess || _castsOnTheRun)
                    break;
                return Player.IsCharging(_castSkill) ? WaitAfter(ECastStep.Charging, LevelInfo.ChargeDelay)
                    : WaitAfter(ECastStep.AfterCast, LevelInfo.AfterCastDelay);
            case ECastStep.Charging:
                // The rivals have moved while the skill was charging, so aim again.
                SkillAim.TryFind(Player, Sight.Rivals, _castSkill, _castCell, out _castCell, out _);
                Player.CastSkillIfWaitForSelectedCell(_castSkill, _castCell);
                return WaitAfter(ECastStep.AfterCast, LevelInfo.AfterCastDelay);
        }
        // Reached when the aim or the cast failed, or after a cast on the run, which has no wait
        // afterwards.
        _castStep = ECastStep.None;
        return false;
    }

    /// <summary>Aims again, since the rivals have moved after the player decided to use the skill.</summary>
    private bool AimAgain()
    {
        if (!SkillAim.TryFind(Player, Sight.Rivals, _castSkill, Player.TargetCoord, out _castCell, out var direction))
            return false;
        if (!_castsOnTheRun && direction != EDirectionType.kNone)
            Player.SetFacingAngleForce(StFacingAngle.FromDirectionType(direction));
        return true;
    }

    /// <summary>
    /// Returns true so that callers can pass it on as their own result. The clock runs in seconds:
    /// 250 ms from 12.0 ends at 12.25.
    /// </summary>
    private bool WaitAfter(ECastStep step, int milliseconds)
    {
        _castStep = step;
        _castTime = Core.CurrentTime + milliseconds.MsToSec();
        return true;
    }

    private void ForgetCast()
    {
        // Must come before the step is cleared, since the step alone tells whether there is a
        // charge to cancel.
        if (_castStep == ECastStep.Charging)
            Player.TryCancelSkillCharges();
        _castStep = ECastStep.None;
    }
}
