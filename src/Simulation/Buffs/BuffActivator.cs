namespace Kiv.Simulation.Buffs;

/// <summary>
/// One group of a skill's buffs, with its targets. Bubbles, projectiles and objects of skills carry the group, and apply it when they hit.
/// </summary>
public sealed class BuffActivator
{
    /// <summary>One buff can add another. A chain that is longer than this can only be a circle in the tables.</summary>
    private const int LongestChain = 100;

    /// <summary>The players who get the buffs.</summary>
    public List<Player> TargetPlayerList { get; } = [];

    public IReadOnlyList<int> BuffIDList { get; private init; } = [];

    public List<StCellCoord> CandidateCellCoordList { get; private set; } = [];

    public List<TileObjectBase> TileObjectList { get; } = [];

    /// <summary>The row of the skill.</summary>
    public required SkillTable.SkillData Skill { get; init; }

    public int InvokedSkillLevel { get; init; }

    public EBuffGoodness Goodness { get; init; }

    public StCellCoord TargetCoord { get; init; }

    public EBuffGroupType BuffGroupType { get; init; }

    public ESkillEnemyType EnemyType { get; init; }

    /// <summary>The skill that follows when the buffs end.</summary>
    public int NextSkillId { get; init; }

    public float BuffDurationSec { get; set; }

    /// <summary>Creates the group with all targets that the skill reaches at this moment.</summary>
    public static BuffActivator Create(
        IGameWorld world, Player caster, SkillTable.SkillData row, EffectOfSkillEventData effect, EBuffGroupType group)
    {
        var isFirst = group == EBuffGroupType.kGroup1;
        var buffs = new StBuffParameters(
            isFirst ? row.GetSkillEnemyType01() : row.GetSkillEnemyType02(),
            isFirst ? row.BuffID01 : row.BuffID02,
            row.CalcBuffDuration(group),
            isFirst ? row.NextSkillId01 : row.NextSkillId02);
        buffs = caster.CustomizeBuffParameters?.Invoke(caster, row.ID, buffs) ?? buffs;
        var activator = new BuffActivator
        {
            Skill = row,
            InvokedSkillLevel = effect.SkillLevel,
            Goodness = (EBuffGoodness)(isFirst ? row.BuffGoodness01 : row.BuffGoodness02),
            TargetCoord = effect.TargetCoord,
            BuffGroupType = group,
            EnemyType = buffs.EnemyType,
            NextSkillId = buffs.NextSkillId,
            BuffDurationSec = buffs.DurationInMs.MsToSec(),
            BuffIDList = buffs.BuffIds,
        };
        // A group without buffs is still needed if another skill follows it.
        if (buffs.BuffIds.Count > 0 || buffs.NextSkillId > 0)
            activator.FindTargets(world, caster, effect.AreaData);
        return activator;
    }

    /// <summary>Whether the skill's first group of buffs is meant for this player and would change anything for them now.</summary>
    public static bool IsOfUseTo(Player caster, Player target, SkillTable.SkillData row)
    {
        var type = row.GetSkillEnemyType01();
        var group = new BuffActivator { Skill = row, Goodness = (EBuffGoodness)row.BuffGoodness01, EnemyType = type, NextSkillId = row.NextSkillId01 };
        return (type.IsSelfTarget() ? target == caster : Admits(type, caster, target)) && !group.IsProtected(caster, target) && Array.Exists(row.BuffID01, id =>
            BuffTaskFactory.Create(id) is { } task && task.IsCanActiveToTarget(target, type) && task.IsOfUseTo(target));
    }

    /// <summary>Adds a player whom a projectile or an object has hit, if the buffs are meant for such a player.</summary>
    public bool AppendTarget(Player? caster, Player target)
    {
        if (caster == null || !Admits(EnemyType, caster, target))
            return false;
        TargetPlayerList.Add(target);
        return true;
    }

    /// <summary>Removes all targets except the cell at which the skill was aimed.</summary>
    public void SetOnlyCellTarget()
    {
        TargetPlayerList.Clear();
        TileObjectList.Clear();
        CandidateCellCoordList.Clear();
        CandidateCellCoordList.Add(TargetCoord);
    }

    /// <summary>
    /// Puts the buffs on their targets, and adds the explosions that they cause to the list. Returns true if any buff took effect.
    /// </summary>
    public bool BeginBuffTask(IGameWorld world, Player? caster, StCellCoord? otherTarget, List<IExplosive>? explosives)
    {
        var cast = new StBuffCast(world, caster, Skill.ID, otherTarget ?? TargetCoord, explosives);
        var isAnyActive = false;
        foreach (var player in TargetPlayerList)
        {
            if (IsProtected(caster, player))
                continue;
            List<int> queue = [.. BuffIDList];
            isAnyActive |= BeginOnPlayer(cast with { Chain = queue }, player, queue, world.CurrentTimestamp);
        }
        if (CandidateCellCoordList.Count + TileObjectList.Count == 0)
            return isAnyActive;
        foreach (var id in BuffIDList)
        {
            if (BuffTaskFactory.Create(id) is not { } task)
                continue;
            foreach (var cell in CandidateCellCoordList)
                isAnyActive |= task.ActiveToCell(cast, cell);
            foreach (var tileObject in TileObjectList)
                isAnyActive |= task.ActiveToTileObject(cast, tileObject);
        }
        return isAnyActive;
    }

    /// <summary>Puts the buffs that the server has named on a player. The server has already checked the target and the chances.</summary>
    public void BeginNamedBuffs(IGameWorld world, Player caster, Player target, IReadOnlyList<int> buffIds, uint timestamp) =>
        BeginOnPlayer(new(world, caster, Skill.ID, TargetCoord, Explosives: null), target, buffIds, timestamp);

    private bool BeginOnPlayer(in StBuffCast cast, Player player, IReadOnlyList<int> queue, uint now)
    {
        var container = new AbnormalityContainer(
            player.CoreLogic!, Skill.ID, InvokedSkillLevel, Goodness, cast.TargetCoord, NextSkillId, GetDuration(cast.Caster, player), now);
        var isAnyActive = false;
        for (var i = 0; i < queue.Count && i < LongestChain; i++)
        {
            if (BuffTaskFactory.Create(queue[i]) is not { } task || !task.IsCanActiveToTarget(player, EnemyType))
                continue;
            var isActive = task.ActiveToTarget(cast, player);
            if (isActive)
                task.ChangeDefaultAnimation(player);
            isAnyActive |= isActive;
            var isNew = !player.HasAbnormalityType(task.Type);
            container.AddAbnormality(player, task, now);
            if (!isActive || !isNew)
                continue;
            task.ActiveBeginParticle(player, now);
            task.PlaySoundClip(player);
        }
        player.AddAbnormalityContainer(container);
        if (player.IsMe && EnemyType.IsOtherEnemyTarget())
            cast.World.Events.SendEvent(new CameraShakeEventData(ECameraShakeEventType.kHitBySkill, Skill.GetSkillHitCameraShakeId(), now));
        if (cast.World.Events.HasCallback<BuffsAppliedEventData>())
        {
            cast.World.Events.SendEvent(new BuffsAppliedEventData(
                cast.Caster, Skill.ID, InvokedSkillLevel, cast.TargetCoord, BuffGroupType, player, [.. container.Buffs.Select(buff => buff.BuffID)], now));
        }
        return isAnyActive;
    }

    /// <summary>
    /// Only a player's own skills reach them while they are invincible, and of these only the skills whose rows say so. A step that leads on to
    /// the next one always reaches its caster: otherwise the skill would begin, use up its cooldown and never happen.
    /// </summary>
    private bool IsProtected(Player? caster, Player player) =>
        (player.HasInvincible && !(player == caster && (EnemyType == ESkillEnemyType.kSelfNoCheckInvincble || LeadsOn)))
        || (player != caster && player.IsSpawnBarrierActive)
        || (player.HasPurify && Goodness == EBuffGoodness.kBad);

    private bool LeadsOn => EnemyType == ESkillEnemyType.kSelf && NextSkillId > 0;

    /// <summary>
    /// Returns how long the buffs last. The cores of the caster and of the target can change the time, and their ratios are added together.
    /// </summary>
    private float GetDuration(Player? caster, Player player)
    {
        var share = caster == null ? 0 : Skill.SumBuffDurationRatioApplyedCore(caster.GetCoreAbilityValueDelta, BuffGroupType);
        if (player != caster && Skill.CanUseCoreAbility(ECoreAbilityType.kMyBuffDurationRatio, BuffGroupType))
            share += player.GetCoreAbilityValueDelta(ECoreAbilityType.kMyBuffDurationRatio);
        return BuffDurationSec * Math.Max(0, 1 + share);
    }

    private void FindTargets(IGameWorld world, Player caster, ScopeAreaData area)
    {
        CandidateCellCoordList = SkillScopes.GetOpenCells(world, TargetCoord, area);
        switch (EnemyType)
        {
            case ESkillEnemyType.kSelf or ESkillEnemyType.kSelfNoCheckInvincble:
                TargetPlayerList.Add(caster);
                break;
            case ESkillEnemyType.kObject:
                foreach (var cell in area.Cells ?? [])
                    TileObjectList.AddRange(world.TileAt(cell)!.ObjectCaches);
                break;
            case ESkillEnemyType.kClosestOtherTeamOne:
                if (FindClosest(world, caster) is { } closest && area.IsInArea(closest.TargetCoord))
                    TargetPlayerList.Add(closest);
                break;
            default:
                foreach (var player in world.Players)
                {
                    if (Admits(EnemyType, caster, player) && area.IsInArea(player.TargetCoord))
                        TargetPlayerList.Add(player);
                }
                break;
        }
    }

    private static bool Admits(ESkillEnemyType type, Player caster, Player target) => type switch
    {
        ESkillEnemyType.kSelf => target == caster,
        ESkillEnemyType.kTeamWithoutSelf => target.Team == caster.Team && target != caster,
        ESkillEnemyType.kOtherTeam or ESkillEnemyType.kClosestOtherTeamOne => target.Team != caster.Team,
        ESkillEnemyType.kAll => true,
        ESkillEnemyType.kOtherTeam_NoPolymorph => target.Team != caster.Team && !target.HasPolymorphBuff,
        ESkillEnemyType.kLastSavePlayer => target == caster.GetLastSavePlayer(),
        ESkillEnemyType.kOtherTeamNoInBubble => target.Team != caster.Team && !target.IsInBalloonState,
        ESkillEnemyType.kAllNoInBubble => !target.IsInBalloonState,
        _ => false,
    };

    private static Player? FindClosest(IGameWorld world, Player caster)
    {
        Player? closest = null;
        var shortest = float.MaxValue;
        foreach (var player in world.Players)
        {
            if (player.Team == caster.Team || player.State is Player.PlayerDeadState or Player.PlayerInBalloonState || player.HasInvincible)
                continue;
            var distance = Vector2.DistanceSquared(player.Position, caster.Position);
            if (distance >= shortest)
                continue;
            shortest = distance;
            closest = player;
        }
        return closest;
    }
}

/// <summary>What a scripted match can change in a group of buffs before the group acts.</summary>
public readonly record struct StBuffParameters(ESkillEnemyType EnemyType, IReadOnlyList<int> BuffIds, int DurationInMs, int NextSkillId);
