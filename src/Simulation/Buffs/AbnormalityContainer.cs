namespace Kiv.Simulation.Buffs;

/// <summary>The buffs that one use of a skill has put on one player. They end together.</summary>
/// <param name="duration">Seconds; below 0 for ever.</param>
public sealed class AbnormalityContainer(
    GameCore core, int fromSkillId, int fromSkillLevel, EBuffGoodness goodness, StCellCoord targetCoord, int nextSkillId, float duration, uint timestamp)
{
    private readonly List<BuffTask> _buffs = [];

    /// <summary>Names the container within its match.</summary>
    public int AUID { get; } = core.NewContainerID();

    public int FromSkillId { get; } = fromSkillId;

    public int FromSkillLevel { get; } = fromSkillLevel;

    public EBuffGoodness FromSkillBuffGoodness { get; } = goodness;

    public StCellCoord TargetCoord { get; } = targetCoord;

    /// <summary>The skill that is cast when the buffs end; none without a row.</summary>
    public int NextSkillId { get; private set; } = nextSkillId;

    public float AbnormalityDuration { get; private set; } = duration;

    /// <summary>Match time in milliseconds; 0 for ever.</summary>
    public uint ExpireTimestamp { get; private set; } = duration < 0 ? 0 : timestamp + duration.SecToMs();

    /// <summary>Seconds so far.</summary>
    public float Duration { get; private set; }

    /// <summary>A buff or the player has ended the container early.</summary>
    public bool IsForceInvokeNextSkill { get; private set; }

    public bool IsForeverAbnormality => AbnormalityDuration < 0;

    public float RemainDuration => Math.Max(0, AbnormalityDuration - Duration);

    public IReadOnlyList<BuffTask> Abnormalities => _buffs;

    /// <summary>The live list, for loops that must not allocate.</summary>
    internal List<BuffTask> Buffs => _buffs;

    private bool IsProceedRequested { get; set; }

    /// <summary>The player goes on to the next skill at once.</summary>
    public void ForceProceedNextSkill() => IsProceedRequested = true;

    public void AddAbnormality(Player player, BuffTask buff, uint invokeTimestamp)
    {
        buff.OnBeginAbnormality(player, AbnormalityDuration, invokeTimestamp);
        _buffs.Add(buff);
    }

    public bool HasAbnormalityType(EBuffType type) => _buffs.Exists(buff => buff.Type == type);

    public bool HasCanRemoveBuff() => _buffs.Exists(buff => buff.CanRemoveAll);

    /// <summary>The buffs end in the next tick, and no skill follows.</summary>
    public void SetAllEndAbnormality()
    {
        ExpireTimestamp = 0;
        NextSkillId = -1;
        AbnormalityDuration = 0;
    }

    /// <summary>Ends the buffs that a trap ends.</summary>
    public void RemoveCancelableAbnormality(Player player)
    {
        for (var i = 0; i < _buffs.Count;)
        {
            var buff = _buffs[i];
            if (buff.Row is { Cancelable: false })
            {
                i++;
                continue;
            }
            _buffs.RemoveAt(i);
            buff.OnEndAbnormality(player, remainSameType: false);
        }
    }

    /// <summary>One tick. True when the container ends; with <paramref name="isDue"/>, the next skill is to be cast.</summary>
    internal bool Update(float timeDelta, Player player, uint now, out bool isDue)
    {
        isDue = true;
        if (_buffs.Count == 0)
            return true;
        if (!IsForeverAbnormality)
        {
            Duration += timeDelta;
            if (ExpireTimestamp < now)
                return true;
        }
        for (var i = 0; i < _buffs.Count; i++)
        {
            var result = _buffs[i].Update(timeDelta, player);
            if (result == EAbnormalityResult.kNone && !IsProceedRequested)
                continue;
            IsForceInvokeNextSkill = true;
            return IsProceedRequested || result == EAbnormalityResult.kForceEndAllContainer;
        }
        isDue = false;
        return false;
    }
}
