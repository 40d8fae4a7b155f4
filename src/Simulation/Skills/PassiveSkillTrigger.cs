namespace Kiv.Simulation.Skills;

/// <summary>Counts the events that cause a passive skill.</summary>
/// <param name="param">How many events are needed. For a blocked player, it is the time in milliseconds.</param>
internal sealed class PassiveSkillTrigger(Player owner, int skillId, EPassiveSkillConditionType type, int param)
{
    private int _count;

    public Player Owner { get; } = owner;

    public int SkillId { get; } = skillId;

    /// <summary>The pet whose skill this is; null for other skills. A pet casts its skills only by chance.</summary>
    public PetSkill? Pet { get; init; }

    /// <summary>A second condition, which must be met, too.</summary>
    public PassiveSkillTrigger? Other { get; init; }

    // For these conditions several events are needed. For all others, one is enough.
    private int Needed => type is EPassiveSkillConditionType.kTakeItem or EPassiveSkillConditionType.kBlockDestroyCount
        or EPassiveSkillConditionType.kPutBubbleCount or EPassiveSkillConditionType.kUseNormalSkillCount or EPassiveSkillConditionType.kUseSuperSkillCount
        or EPassiveSkillConditionType.kKickBubbleCount or EPassiveSkillConditionType.kThrowBubbleCount or EPassiveSkillConditionType.kRevive
        or EPassiveSkillConditionType.kDead or EPassiveSkillConditionType.kHitWaterAndNotBubbled ? param : 0;

    public void Count(EPassiveSkillConditionType happened)
    {
        if (happened == type)
            _count++;
        Other?.Count(happened);
    }

    public bool IsDue(GameCore core)
    {
        var isDue = type == EPassiveSkillConditionType.kBlockToMove
            ? Owner.AnyBlockedTimestamp != 0 && core.CurrentTimestamp - Owner.AnyBlockedTimestamp >= Math.Max(0, param)
            : _count > 0 && _count >= Needed;
        return isDue && Other?.IsDue(core) != false;
    }

    /// <summary>Starts the count again. If there were more events than needed, the rest counts for the next time.</summary>
    public void Reset()
    {
        _count = Needed < 1 ? 0 : _count - Needed;
        Other?.Reset();
    }
}
