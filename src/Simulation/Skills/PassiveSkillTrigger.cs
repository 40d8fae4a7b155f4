namespace Kiv.Simulation.Skills;

/// <summary>Counts the events that trigger one passive skill.</summary>
/// <param name="param">How many events make a chance, or how long a player must be blocked in milliseconds.</param>
internal sealed class PassiveSkillTrigger(Player owner, int skillId, EPassiveSkillConditionType type, int param)
{
    private int _count;

    public Player Owner { get; } = owner;

    public int SkillId { get; } = skillId;

    /// <summary>Set for a skill of the owner's pet, which only acts with a certain probability.</summary>
    public PetSkill? Pet { get; init; }

    /// <summary>A second condition that must hold as well.</summary>
    public PassiveSkillTrigger? Other { get; init; }

    // Only these conditions count events; the others just need to have happened.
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

    /// <summary>Events beyond the required count carry over to the next activation.</summary>
    public void Reset()
    {
        _count = Needed < 1 ? 0 : _count - Needed;
        Other?.Reset();
    }
}
