namespace Kiv.Simulation.Players;

/// <summary>How the player uses skills: whether they can use one now, and the skills in use.</summary>
public sealed partial class Player
{
    private const int PurifySkill = 2013011;
    private const int TeamPurifySkill = 1020011;
    private const int BombSkill = 1005011;

    /// <summary>The skills in use, the oldest first.</summary>
    public List<KivSkill> ActivedSkillList { get; } = [];

    /// <summary>Additional rules, for example of a scripted match. Each rule can forbid a skill.</summary>
    public List<Func<Player, int, bool>> ExFactorsForCheckSkillUsability { get; } = [];

    public bool HasAnyActiveSkill => ActivedSkillList.Count > 0;

    public PlayerResultType CanUseSkill(int skillId) => CanUseSkill(skillId, isFromPassiveSystem: false, out _);

    /// <summary>Returns success, or the first reason why the player can't use the skill.</summary>
    /// <param name="target">The cell at which the player has to aim; null if they can choose it.</param>
    public PlayerResultType CanUseSkill(int skillId, bool isFromPassiveSystem, out StCellCoord? target)
    {
        target = null;
        var skill = _skills.GetValueOrDefault(skillId);
        var isSwitchedOff = skill?.InputType switch
        {
            EInputType.kSuperSkillButton => DisableSuperSkillProgrammatically,
            EInputType.kNormalSkill01Button => DisableNormalSkill01Programmatically,
            EInputType.kNormalSkill02Button => DisableNormalSkill02Programmatically,
            _ => false,
        };
        if (isSwitchedOff)
            return PlayerResultType.kDisableProgrammatically;
        // A step that follows by itself can't be refused like a press. If it were, the rest of the skill would be lost.
        var applied = SkillTable.GetTableRow(GetApplySkillId(skillId));
        var isPressed = applied?.GetSkillConditionType() != ESkillConditionType.kNoCheck;
        if (isPressed && State is PlayerWarpReadyState or PlayerWarpHideState)
            return PlayerResultType.kCannotUseSkillPlayerState;
        foreach (var isAllowed in ExFactorsForCheckSkillUsability)
        {
            if (!isAllowed(this, skillId))
                return PlayerResultType.kFailedByExternalFactor;
        }
        if (CoreLogic is not { } core || applied is not { } row)
            return PlayerResultType.kUndefined;
        if (isPressed && IsForbiddenByFlag(row))
            return PlayerResultType.kHasFlag;
        if (SkillConditions.Check(this, core, row) is not { } condition)
            return PlayerResultType.kUndefined;
        if (!condition.IsAllowed)
            return PlayerResultType.kUnacceptableState;
        target = condition.TargetCoord;
        if (condition.IsCheckOtherCondition && CheckReadiness(skill, skillId, row, isFromPassiveSystem) is not PlayerResultType.kSuccess and var refusal)
            return refusal;
        return core.CurrentGameMode.Bans(row)
            ? PlayerResultType.kProhibitGameMode
            : PlayerResultType.kSuccess;
    }

    /// <summary>Whether a skill in use keeps the player from using this one.</summary>
    public bool HasActivateSkill(int skillId)
    {
        foreach (var skill in ActivedSkillList)
        {
            if (skill.CurrentSkillState is KivSkill.ESkillState.kPrepare or KivSkill.ESkillState.kActivate
                || (skill.CurrentSkillState == KivSkill.ESkillState.kWaitMessage && skill.Param.InitialSkillId == skillId))
                return true;
        }
        return false;
    }

    /// <summary>
    /// Whether the player can't use this skill yet, because the judge hasn't answered whether they may use another one. A server needs a
    /// moment for that.
    /// </summary>
    internal bool HasToWaitForAnswer(int skillId) => CanUseSkill(skillId) == PlayerResultType.kFailure
        && ActivedSkillList.Exists(skill => skill.CurrentSkillState == KivSkill.ESkillState.kWaitMessage && skill.Param.InitialSkillId != skillId);

    public bool IsCharging(int skillId) =>
        ActivedSkillList.Exists(skill => skill.Param.InitialSkillId == skillId && skill.CurrentSkillState == KivSkill.ESkillState.kPrepare);

    public bool CanCancelSkill(int skillId) => IsCharging(skillId) && !IsForceMovement && State is { CanProcessMove: true };

    /// <summary>Whether this is a purifying skill, which players can use even under most effects that block their skills.</summary>
    public bool CheckPurifyException(int skillId) => skillId is PurifySkill or TeamPurifySkill && !HasDisableUseSkillNoPurify;

    /// <summary>Whether pressing the skill's button now would end the skill.</summary>
    public bool CheckCancellableSkillActivating(int skillId) =>
        (skillId == BombSkill && HasPolymorphBuff)
        || ((HasActivateSkill(skillId) || HasStepThatCanBeCutShort) && SkillUtility.HasStepThatForceStartNextSkillManually(skillId));

    public KivSkill? GetPrepareKivSkill(int skillId) => ActivedSkillList.Find(skill =>
        skill.Param.InitialSkillId == skillId && skill.CurrentSkillState is KivSkill.ESkillState.kNone or KivSkill.ESkillState.kPrepare);

    /// <summary>Does what the button of this skill does.</summary>
    public PlayerResultType TryCastSkill(int skillId) => TryCastSkill(new StSkillCastParam(skillId));

    public PlayerResultType TryCastSkill(StSkillCastParam param, StCellCoord? target = null, bool isFromPassiveSystem = false)
    {
        var result = CanUseSkill(param.InitialSkillId, isFromPassiveSystem, out var requiredTarget);
        return result == PlayerResultType.kSuccess
            ? CastSkill(param with { TargetCoord = target ?? requiredTarget ?? param.TargetCoord })
            : result;
    }

    /// <summary>Whether the skill would set off a bubble that the player has placed with it, instead of placing one. That costs nothing.</summary>
    public bool SetsOffBubble(int skillId) => SkillTable.GetTableRow(GetApplySkillId(skillId)) is { } row && SetsOffBubble(row);

    /// <inheritdoc cref="SetsOffBubble(int)"/>
    public bool SetsOffBubble(SkillTable.SkillData row)
    {
        if (!row.RemoteActive || row.ObjectID == 0)
            return false;
        foreach (var bubble in CoreLogic!.GetAllBubbles())
        {
            if (bubble.ObjectId == row.ObjectID && bubble.OwnerUID == UID)
                return true;
        }
        return false;
    }

    /// <summary>Starts to use a skill without any checks. Returns null if the skill has no row.</summary>
    public KivSkill? AddSkillUse(StSkillCastParam param)
    {
        if (SkillTable.GetTableRow(GetApplySkillId(param.InitialSkillId)) is not { } row)
            return null;
        var skill = new KivSkill(this, param, row);
        ActivedSkillList.Add(skill);
        return skill;
    }

    /// <summary>Casts the skill that the player is charging, at the cell that they have chosen.</summary>
    public PlayerResultType CastSkillIfWaitForSelectedCell(int skillId, StCellCoord cell)
    {
        var result = PlayerResultType.kUndefined;
        foreach (var skill in ActivedSkillList.ToArray())
        {
            if (skill.Param.InitialSkillId != skillId || skill.CurrentSkillState != KivSkill.ESkillState.kPrepare)
                continue;
            skill.SendSkillCastEvent(cell);
            result = PlayerResultType.kSuccess;
        }
        return result;
    }

    public void TryCancelSkills(bool force)
    {
        foreach (var skill in ActivedSkillList)
            skill.Cancel(force ? KivSkill.ESkillCancelReason.kForce : KivSkill.ESkillCancelReason.kFromUser);
    }

    public void TryCancelSkillsBySilence()
    {
        foreach (var skill in ActivedSkillList)
        {
            if (!skill.Row.IgnoreSilence)
                skill.Cancel(KivSkill.ESkillCancelReason.kForce);
        }
    }

    public void TryCancelSkillCharges()
    {
        foreach (var skill in ActivedSkillList)
            skill.CancelCharge();
    }

    /// <summary>Ends the charge of a skill that another one has replaced on its button.</summary>
    internal void CancelChargesWithoutButton()
    {
        foreach (var skill in ActivedSkillList)
        {
            if (_skills.GetValueOrDefault(skill.Param.InitialSkillId)?.InputType is null or EInputType.kNone)
                skill.CancelCharge();
        }
    }

    internal void CancelSkills(IReadOnlyList<int> skillIds)
    {
        foreach (var skill in ActivedSkillList)
        {
            if (skillIds.Contains(skill.Param.InitialSkillId))
                skill.Cancel(KivSkill.ESkillCancelReason.kForce);
        }
    }

    /// <summary>Whether a skill keeps the player from moving, because it is charging or waiting.</summary>
    internal bool CannotMoveForSkill()
    {
        foreach (var skill in ActivedSkillList)
        {
            if (skill.CurrentSkillState is KivSkill.ESkillState.kPrepare or KivSkill.ESkillState.kWaitMessage or KivSkill.ESkillState.kWaitNextSkillEvent)
                return true;
        }
        return false;
    }

    internal void UpdateActiveSkill()
    {
        for (var i = 0; i < ActivedSkillList.Count;)
        {
            if (ActivedSkillList[i].Update())
                ActivedSkillList.RemoveAt(i);
            else
                i++;
        }
    }

    /// <summary>Turns the player to the side for which an animation is made, if it is made for one side only.</summary>
    internal void TurnForAnimation(int animState)
    {
        var state = SkillTableExtension.GetPlayerCastAnimState(animState, isRiding: Riding is not EmptyVehicle);
        if (CharacterAnimationStatesTable.GetTableRow(state) is { Direction: >= (int)EDirectionType.kLeft and <= (int)EDirectionType.kDown } row)
            SetFacingAngleForce(StFacingAngle.FromDirectionType((EDirectionType)row.Direction));
    }

    private PlayerResultType CastSkill(StSkillCastParam param)
    {
        if (SkillTable.GetTableRow(GetApplySkillId(param.InitialSkillId)) is { RemoteActive: true } remote && CoreLogic!.CheckRemoteObject(remote, this))
            return PlayerResultType.kSuccess;
        if (AddSkillUse(param) is not { } skill)
            return PlayerResultType.kFailure;
        if (!param.IsSendPacket)
            return PlayerResultType.kSuccess;
        if (skill.Row.IsChargingSkill())
            skill.SendSkillPrepareEvent();
        else
            skill.SendSkillCastEvent(null);
        return PlayerResultType.kSuccess;
    }

    /// <summary>Whether the player can't use the skill because they carry a flag. The map says which skills are allowed then.</summary>
    public bool IsForbiddenByFlag(SkillTable.SkillData row) => HasFlag && (MapsTable.GetTableRow(CoreLogic?.MapID ?? 0)?.AdditionalRule ?? 0) switch
    {
        0 or 3 or 4 => true,
        2 or (>= 6 and <= 11) => row.GetSkillClassType() != ESkillClassType.kNormalSkill,
        _ => false,
    };

    /// <summary>Checks whether buffs, the cooldown or another skill in use keep the player from using the skill.</summary>
    private PlayerResultType CheckReadiness(PlayerSkillInfo? skill, int skillId, SkillTable.SkillData row, bool isFromPassiveSystem)
    {
        if (!isFromPassiveSystem)
        {
            var isPurify = CheckPurifyException(row.ID);
            if ((HasDisableUseSkill && !isPurify) || (skill?.SkillClassType == ESkillClassType.kNormalSkill && HasDisableGameItemBuff))
                return PlayerResultType.kFailureAbnormality;
            if (!CanHandleControl && !isPurify && !CanCancelSkill(skillId))
                return PlayerResultType.kFailure;
        }
        return skill switch
        {
            null => PlayerResultType.kPlayerSkillNotEquipped,
            { CanUseSkillCheckVehicle: false } => PlayerResultType.kCannotUseSkillForVehicle,
            { IsCanUse: false } => PlayerResultType.kSkillCooltimeRatioZero,
            _ when skill.CanUseAfter > CoreLogic!.CurrentTime => PlayerResultType.kInCooltime,
            // A skill that works by itself can start while the skill that caused it is still in use.
            _ when !isFromPassiveSystem && HasActivateSkill(skillId) && !CanCancelSkill(skillId) => PlayerResultType.kSkillPerforming,
            _ => PlayerResultType.kSuccess,
        };
    }
}
