namespace Kiv.Simulation.Players;

/// <summary>
/// The buffs on the player. Each use of a skill brings a container of them; of several buffs of one type only one is
/// in force.
/// </summary>
public sealed partial class Player
{
    private const int SkillBombRelease = 2931;
    private const int SkillBombSkill = 1005012;
    private const int SkillBombParticle = 3;

    private readonly List<AbnormalityContainer> _containers = [];
    // In the order in which the types came. Few at a time, so a search beats a hash table.
    private readonly List<StInForce> _inForce = [];
    private readonly List<BuffTask> _endedBuffs = [];
    private readonly List<AbnormalityContainer> _dueContainers = [];

    /// <summary>The view must look at the player's buffs anew.</summary>
    public bool IsAbnormalityRefreshed { get; set; }

    /// <summary>Match time in milliseconds at which the buffs in force last changed.</summary>
    public uint LastRefreshedAbnormalityTimestamp { get; private set; }

    /// <summary>The live list, in the order in which they came. Only the player changes it.</summary>
    public List<AbnormalityContainer> AbnormalityContainers => _containers;

    /// <summary>Lets the host change what this player's skills do, before they do it.</summary>
    public Func<Player, int, StBuffParameters, StBuffParameters>? CustomizeBuffParameters { get; set; }

    public void AddAbnormalityContainer(AbnormalityContainer container)
    {
        _containers.Add(container);
        CoreLogic!.Events.SendEvent(new AbnormalityCompositionAddedEventData(this, container));
        RefreshCurrentAbnormality();
    }

    public void RemoveAllAbnormalityFromSkill(int skillId)
    {
        foreach (var container in _containers)
        {
            if (container.FromSkillId == skillId)
                container.SetAllEndAbnormality();
        }
    }

    /// <summary>Ends the buffs that lead on to another skill.</summary>
    /// <param name="isBySilence">Skills that ignore silence still come.</param>
    public void CancelAllNextSkillInAbnormalityContainer(bool isBySilence, IReadOnlyList<int>? excludedSkills = null)
    {
        foreach (var container in _containers)
        {
            if (SkillTable.GetTableRow(container.NextSkillId) is { } next && !(isBySilence && next.IgnoreSilence)
                && excludedSkills?.Contains(container.FromSkillId) != true)
                container.SetAllEndAbnormality();
        }
    }

    /// <summary>Once the skill is cast, ends the containers that led to it and hold a buff that allows removal.</summary>
    public void RemoveAbnormalityContainerIfHasCanRemoveBuff(int skillId)
    {
        foreach (var container in _containers)
        {
            if (container.NextSkillId == skillId && container.HasCanRemoveBuff())
                container.SetAllEndAbnormality();
        }
    }

    /// <param name="goodness">Null for all.</param>
    public void RemoveAllAbnormalitiesWithGoodness(EBuffGoodness? goodness, IReadOnlyList<int>? excludedSkills = null)
    {
        foreach (var container in _containers)
        {
            if ((goodness == null || container.FromSkillBuffGoodness == goodness) && excludedSkills?.Contains(container.FromSkillId) != true)
                container.SetAllEndAbnormality();
        }
    }

    public void RemoveAllAbnormalitesHasBuffType(EBuffType type)
    {
        foreach (var container in _containers)
        {
            if (container.HasAbnormalityType(type))
                container.SetAllEndAbnormality();
        }
    }

    private bool HasStepThatCanBeCutShort =>
        _containers.Exists(static container => SkillTable.GetTableRow(container.FromSkillId) is { CanForceStartNextSkillManually: true });

    /// <summary>Goes on to the next step of a skill at once, where the skill allows it.</summary>
    public bool TryForceInvokeNextSkill(int skillId)
    {
        if (_containers.Count == 0)
            return false;
        var isAny = false;
        var chain = SkillUtility.GetChainedSkillsOfAllLevels(skillId);
        chain.Add(skillId);
        foreach (var container in _containers)
        {
            if (!chain.Contains(container.FromSkillId) || SkillTable.GetTableRow(container.FromSkillId) is not { CanForceStartNextSkillManually: true })
                continue;
            container.ForceProceedNextSkill();
            isAny = true;
        }
        return isAny;
    }

    public void ClearAllAbnormalityContainer()
    {
        if (_containers.Count == 0)
            return;
        var ended = _containers.ToArray();
        _containers.Clear();
        RefreshCurrentAbnormality();
        foreach (var container in ended)
        {
            foreach (var buff in container.Buffs)
                buff.OnEndAbnormality(this, remainSameType: false);
        }
    }

    /// <summary>Takes off the other shape, unless another one follows it; whatever lies under the player is crushed.</summary>
    public void EndPolymorph(int additionalParticleId = 0, bool isForce = true)
    {
        var isChanged = TryGetAbnormalityParams(EBuffType.kPolymorph, out var parameters);
        if (isForce || !isChanged || !PolymorphBuffTask.HasNextPolymorph(parameters))
            TakeOffShape(additionalParticleId);
        if (HasPolymorphBuff)
            CoreLogic!.RemoveAllTileObjects(TargetCoord);
    }

    /// <summary>The player looks like itself again, or as its mode has shaped it for the whole match.</summary>
    internal void TakeOffShape(int particleId = 0)
    {
        CoreLogic!.PushViewTask(new PlayerViewPolymorphEndTask(UID, particleId));
        foreach (var container in _containers)
        {
            if (container.IsForeverAbnormality)
                container.Buffs.OfType<PolymorphBuffTask>().FirstOrDefault()?.Show(this, CoreLogic.CurrentTimestamp);
        }
    }

    /// <summary>Water has hit a player in bomb form: it changes back, and for a while is shielded but unable to move.</summary>
    public void ReleaseSkillBomb()
    {
        // A shape that its mode has given it stays.
        if (FindAbnormality(EBuffType.kPolymorph) is { } shape)
            RemoveAllAbnormalityFromSkill(shape.InvokedSkillId);
        CoreLogic!.AppendBuffs(
            this, SkillBombRelease, EBuffGoodness.kNeutral, GetGameData().SkillBombLostInvulExpire.MsToSec(), CoreLogic.CurrentTimestamp,
            EBuffType.kDisableMove, EBuffType.kShield);
        EndPolymorph(SkillBombParticle, isForce: false);
    }

    /// <summary>Ages the buffs, ends those whose time is over, and casts the skills that follow them.</summary>
    internal void HandleAbnormality(float timeDelta)
    {
        if (_containers.Count == 0)
            return;
        var core = CoreLogic!;
        var now = core.CurrentTimestamp;
        for (var i = 0; i < _containers.Count;)
        {
            var container = _containers[i];
            var hasEnded = container.Update(timeDelta, this, now, out var isDue);
            if (isDue)
                _dueContainers.Add(container);
            if (hasEnded)
            {
                _containers.RemoveAt(i);
                _endedBuffs.AddRange(container.Buffs);
            }
            else
            {
                i++;
            }
        }
        if (_dueContainers.Count == 0)
            return;
        RefreshCurrentAbnormality();
        foreach (var buff in _endedBuffs)
            buff.OnEndAbnormality(this, HasAbnormalityType(buff.Type));
        _endedBuffs.Clear();
        // Casting can trap or free the player, which changes its buffs again.
        var due = _dueContainers.ToArray();
        _dueContainers.Clear();
        foreach (var container in due)
            Proceed(core, container);
    }

    /// <summary>Ends the timed bonuses, and of the buffs all or only the cancelable ones.</summary>
    internal void ResetBuff(bool isDead)
    {
        ClearTimedBonuses();
        if (isDead)
        {
            ClearAllAbnormalityContainer();
        }
        else if (_containers.Count > 0)
        {
            foreach (var container in _containers)
                container.RemoveCancelableAbnormality(this);
            RefreshCurrentAbnormality();
        }
        TryCancelSkills(force: true);
        FinishDrawSkillDirections();
        if (Role != null)
        {
            if (IsMe)
                CoreLogic!.Events.SendEvent(new ClearAllCameraTypeEventData());
            CoreLogic!.PushViewTask(new RemoveAllViewParticlesTask(UID));
        }
        CalcAllStats();
    }

    private void Proceed(GameCore core, AbnormalityContainer container)
    {
        core.Events.SendEvent(new AbnormalityCompositionRemovedEventData(this, container));
        if (SkillTable.GetTableRow(container.NextSkillId) is not { } next || (!core.CanProcessSkill && !container.IsForceInvokeNextSkill))
            return;
        var param = new StSkillCastParam(
            next.ID, container.FromSkillLevel, core.CanProcessSkill, container.IsForceInvokeNextSkill, IsInvokeFromAbnormality: true, container.TargetCoord);
        if (container.IsForceInvokeNextSkill)
            core.Events.SendEvent(new CancelSkillEffectEventData(this, GetInitialSkillId(container.FromSkillId), param, core.CurrentTimestamp));
        TryCastSkill(param);
    }

    /// <summary>Finds the buff in force of each type: the highest, and of equal ones that which lasts longest.</summary>
    private void RefreshCurrentAbnormality()
    {
        IsAbnormalityRefreshed = true;
        LastRefreshedAbnormalityTimestamp = CoreLogic!.CurrentTimestamp;
        _inForce.Clear();
        foreach (var container in _containers)
        {
            foreach (var buff in container.Buffs)
            {
                var found = new StInForce(buff.Type, buff, container.RemainDuration);
                var index = IndexOf(buff.Type);
                if (index < 0)
                    _inForce.Add(found);
                else if ((buff.Priority, found.Left).CompareTo((_inForce[index].Buff.Priority, _inForce[index].Left)) > 0)
                    _inForce[index] = found;
            }
        }
        CalcAllStats();
        CoreLogic.OnFinishedRefreshPlayerAbnormality(this);
    }

    private int IndexOf(EBuffType type)
    {
        for (var i = 0; i < _inForce.Count; i++)
        {
            if (_inForce[i].Type == type)
                return i;
        }
        return -1;
    }

    private readonly record struct StInForce(EBuffType Type, BuffTask Buff, float Left);
}
