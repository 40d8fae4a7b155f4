namespace Kiv.Simulation.Buffs;

/// <summary>The buffs that one use of a skill has put on one player. They end together.</summary>
/// <param name="duration">In seconds; below 0, the buffs last for ever.</param>
public sealed class AbnormalityContainer(
    GameCore core, int fromSkillId, int fromSkillLevel, EBuffGoodness goodness, StCellCoord targetCoord, int nextSkillId, float duration, uint timestamp)
{
    private readonly List<BuffTask> _buffs = [];

    /// <summary>The number of the container, unique within its match.</summary>
    public int AUID { get; } = core.NewContainerID();

    public int FromSkillId { get; } = fromSkillId;

    public int FromSkillLevel { get; } = fromSkillLevel;

    public EBuffGoodness FromSkillBuffGoodness { get; } = goodness;

    public StCellCoord TargetCoord { get; } = targetCoord;

    /// <summary>The skill that is cast when the buffs end. An id without a row means that none follows.</summary>
    public int NextSkillId { get; private set; } = nextSkillId;

    public float AbnormalityDuration { get; private set; } = duration;

    /// <summary>When the buffs began, as match time in milliseconds.</summary>
    public uint StartTimestamp { get; init; } = timestamp;

    /// <summary>When the buffs end, as match time in milliseconds; 0 for never.</summary>
    public uint ExpireTimestamp { get; private set; } = duration < 0 ? 0 : timestamp + duration.SecToMs();

    /// <summary>How many seconds the buffs have lasted so far.</summary>
    public float Duration { get; private set; }

    /// <summary>Whether a buff or the player has ended the container early.</summary>
    public bool IsForceInvokeNextSkill { get; private set; }

    /// <summary>Whether the buffs were removed before their time was over, so that no next skill follows.</summary>
    public bool IsCut { get; private set; }

    public bool IsForeverAbnormality => AbnormalityDuration < 0;

    public IReadOnlyList<BuffTask> Abnormalities => _buffs;

    /// <summary>The container's own list, not a copy, for loops that must not allocate.</summary>
    internal List<BuffTask> Buffs => _buffs;

    private bool IsProceedRequested { get; set; }

    /// <summary>Casts the next skill at once, at the player's wish.</summary>
    public void ForceProceedNextSkill() => IsProceedRequested = true;

    public void AddAbnormality(Player player, BuffTask buff, uint invokeTimestamp)
    {
        buff.OnBeginAbnormality(player, AbnormalityDuration, invokeTimestamp);
        _buffs.Add(buff);
    }

    public bool HasAbnormalityType(EBuffType type) => _buffs.Exists(buff => buff.Type == type);

    public bool HasCanRemoveBuff() => _buffs.Exists(buff => buff.CanRemoveAll);

    /// <summary>Makes the buffs end in the next tick, without a next skill.</summary>
    public void SetAllEndAbnormality()
    {
        IsCut = true;
        ExpireTimestamp = 0;
        NextSkillId = -1;
        AbnormalityDuration = 0;
    }

    /// <summary>Ends those buffs that stop when the player is trapped.</summary>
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

    /// <summary>
    /// Runs one tick. Returns true when the container ends. <paramref name="isDue"/> says whether to cast the next skill then.
    /// </summary>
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
