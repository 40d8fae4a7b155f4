namespace Kiv.Simulation.Players;

/// <summary>
/// The buffs on the player. Each use of a skill adds a container of buffs. If the player has several buffs of one
/// type, only one of them counts.
/// </summary>
public sealed partial class Player
{
    private const int SkillBombRelease = 2931;
    private const int SkillBombSkill = 1005012;
    private const int SkillBombParticle = 3;

    private readonly List<AbnormalityContainer> _containers = [];
    // The buffs that count, one of each type, in the order in which the types came. There are only a few, so searching the
    // list is faster than a hash table.
    private readonly List<StInForce> _inForce = [];
    private readonly List<BuffTask> _endedBuffs = [];
    private readonly List<AbnormalityContainer> _dueContainers = [];

    /// <summary>Whether the buffs have changed since the view last read them.</summary>
    public bool IsAbnormalityRefreshed { get; set; }

    /// <summary>When the buffs that count last changed, as match time in milliseconds.</summary>
    public uint LastRefreshedAbnormalityTimestamp { get; private set; }

    /// <summary>The player's own list, not a copy, with the oldest container first. Only the player may change it.</summary>
    public List<AbnormalityContainer> AbnormalityContainers => _containers;

    /// <summary>Called before a skill of this player gives its buffs, and can change them. Scripted matches use it.</summary>
    public Func<Player, int, StBuffParameters, StBuffParameters>? CustomizeBuffParameters { get; set; }

    public void AddAbnormalityContainer(AbnormalityContainer container)
    {
        _containers.Add(container);
        HasZombiePolymorphBuff |= container.IsForeverAbnormality && CoreLogic!.GameModeConfig.ZombieSkillIds.Contains(container.FromSkillId);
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

    /// <summary>Ends the buffs that another skill would follow.</summary>
    /// <param name="isBySilence">Whether silence is the reason. Skills that ignore silence still follow then.</param>
    public void CancelAllNextSkillInAbnormalityContainer(bool isBySilence, IReadOnlyList<int>? excludedSkills = null)
    {
        foreach (var container in _containers)
        {
            if (SkillTable.GetTableRow(container.NextSkillId) is { } next && !(isBySilence && next.IgnoreSilence)
                && excludedSkills?.Contains(container.FromSkillId) != true)
                container.SetAllEndAbnormality();
        }
    }

    /// <summary>Called when this skill is cast. Ends the buffs that it follows, if one of them says so.</summary>
    public void RemoveAbnormalityContainerIfHasCanRemoveBuff(int skillId)
    {
        foreach (var container in _containers)
        {
            if (container.NextSkillId == skillId && container.HasCanRemoveBuff())
                container.SetAllEndAbnormality();
        }
    }

    /// <param name="goodness">The kind of buffs to remove; null for all kinds.</param>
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

    /// <summary>Starts the next step of a skill at once, if the skill allows it.</summary>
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

    /// <summary>Turns the player back, unless they turn into something else next. Whatever is on the player's cell is crushed.</summary>
    public void EndPolymorph(int additionalParticleId = 0, bool isForce = true)
    {
        var isChanged = TryGetAbnormalityParams(EBuffType.kPolymorph, out var parameters);
        if (isForce || !isChanged || !PolymorphBuffTask.HasNextPolymorph(parameters))
            TakeOffShape(additionalParticleId);
        if (HasPolymorphBuff)
            CoreLogic!.RemoveAllTileObjects(TargetCoord);
    }

    /// <summary>Shows the player in their usual form again. In some modes this is a form that they have for the whole match.</summary>
    internal void TakeOffShape(int particleId = 0)
    {
        CoreLogic!.PushViewTask(new PlayerViewPolymorphEndTask(UID, particleId));
        foreach (var container in _containers)
        {
            if (container.IsForeverAbnormality)
                container.Buffs.OfType<PolymorphBuffTask>().FirstOrDefault()?.Show(this, CoreLogic.CurrentTimestamp);
        }
    }

    /// <summary>
    /// Called when water has hit a player who is a bomb. They turn back. For a moment they have a shield, but can't move.
    /// </summary>
    public void ReleaseSkillBomb()
    {
        // This removes only the form that a skill has given the player, not one that they have from the mode.
        if (FindAbnormality(EBuffType.kPolymorph) is { } shape)
            RemoveAllAbnormalityFromSkill(shape.InvokedSkillId);
        CoreLogic!.AppendBuffs(
            this, SkillBombRelease, EBuffGoodness.kNeutral, GetGameData().SkillBombLostInvulExpireinSec(), CoreLogic.CurrentTimestamp,
            EBuffType.kDisableMove, EBuffType.kShield);
        EndPolymorph(SkillBombParticle, isForce: false);
    }

    /// <summary>Updates the buffs, ends those whose time is over, and casts the skills that follow them.</summary>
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
        // Casting a skill can trap or free the player, and so change the list of buffs. That is why this loop has a copy.
        var due = _dueContainers.ToArray();
        _dueContainers.Clear();
        foreach (var container in due)
            Proceed(core, container);
    }

    /// <summary>Ends the timed bonuses and the buffs. If the player wasn't popped, they keep the buffs that can't be cancelled.</summary>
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
        if (isDead)
            FinishDrawSkillDirections();
        else
            LetGoOfSkillsForFree();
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
        if (container.IsCut)
            ActivedSkillList.Find(skill => skill.Row.ID == container.FromSkillId)?.StopWaitingForNextSkill();
        if (SkillTable.GetTableRow(container.NextSkillId) is not { } next || (!core.CanProcessSkill && !container.IsForceInvokeNextSkill))
            return;
        var param = new StSkillCastParam(
            next.ID, container.FromSkillLevel, core.CanProcessSkill, container.IsForceInvokeNextSkill, IsInvokeFromAbnormality: true, container.TargetCoord);
        if (container.IsForceInvokeNextSkill)
            core.Events.SendEvent(new CancelSkillEffectEventData(this, GetInitialSkillId(container.FromSkillId), param, core.CurrentTimestamp));
        TryCastSkill(param);
    }

    /// <summary>
    /// For each type of buff, finds the one that counts. It is the one with the highest priority. If there are several, it
    /// is the one that lasts longest.
    /// </summary>
    private void RefreshCurrentAbnormality()
    {
        IsAbnormalityRefreshed = true;
        LastRefreshedAbnormalityTimestamp = CoreLogic!.CurrentTimestamp;
        _inForce.Clear();
        foreach (var container in _containers)
        {
            foreach (var buff in container.Buffs)
            {
                var found = new StInForce(buff.Type, buff, container.ExpireTimestamp);
                var index = IndexOf(buff.Type);
                if (index < 0)
                    _inForce.Add(found);
                else if ((buff.Priority, found.Ends).CompareTo((_inForce[index].Buff.Priority, _inForce[index].Ends)) > 0)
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

    private readonly record struct StInForce(EBuffType Type, BuffTask Buff, uint Ends);
}
