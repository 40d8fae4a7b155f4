namespace Kiv.Simulation.Buffs;

/// <summary>The context in which buffs are applied.</summary>
/// <param name="TargetCoord">The cell at which the skill was aimed.</param>
/// <param name="Explosives">Collects explosions, for a bubble that bursts; without it they burst by themselves.</param>
/// <param name="Chain">Takes further buffs for the same player.</param>
public readonly record struct StBuffCast(
    IGameWorld World, Player? Caster, int SkillId, StCellCoord TargetCoord, List<IExplosive>? Explosives, List<int>? Chain = null);

/// <summary>What a buff's update requests for the container that holds it.</summary>
public enum EAbnormalityResult
{
    kNone = 0,
    /// <summary>They end now, and the skill that follows them is cast.</summary>
    kForceEndAllContainer = 1,
    /// <summary>The skill that follows them is cast, and they stay.</summary>
    kForceInvokeNextSkill = 2,
}

/// <summary>
/// One effect of a skill on a player, a cell or an object of the board. On a player it lasts as long as its
/// <see cref="AbnormalityContainer"/>.
/// </summary>
public abstract class BuffTask
{
    public abstract EBuffType Type { get; }

    /// <summary>Null for buffs that the match itself gives.</summary>
    public SkillBuffTable.SkillBuffData? Row { get; init; }

    public int BuffID => Row?.ID ?? 0;

    /// <summary>Of several buffs of a type the highest counts.</summary>
    public int Priority => Row?.Priority ?? 0;

    /// <summary>The buffs end when the skill that follows them is cast.</summary>
    public bool CanRemoveAll { get; protected set; }

    public int InvokedSkillId { get; private set; }

    /// <summary>Trapped players can only be affected by rivals, popped players not at all.</summary>
    public virtual bool IsCanActiveToTarget(Player target, ESkillEnemyType enemyType) =>
        target.State is not (null or Player.PlayerDeadState) && (enemyType == ESkillEnemyType.kOtherTeam || !target.IsInBalloonState);

    /// <summary>Acts on a player; true when it took effect.</summary>
    public bool ActiveToTarget(in StBuffCast cast, Player target)
    {
        InvokedSkillId = cast.SkillId;
        cast.World.Events.SendEvent(new ActivatedBuffTaskEventData(cast.Caster, target, cast.SkillId, this));
        return ActOn(cast, target);
    }

    public virtual bool ActiveToCell(in StBuffCast cast, StCellCoord cell) => false;

    public virtual bool ActiveToTileObject(in StBuffCast cast, TileObjectBase tileObject) => false;

    public virtual EAbnormalityResult Update(float timeDelta, Player player) => EAbnormalityResult.kNone;

    /// <summary>The buff comes to the player.</summary>
    /// <param name="duration">Seconds; below 0 for ever.</param>
    public virtual void OnBeginAbnormality(Player player, float duration, uint timestamp)
    {
    }

    /// <summary>The buff leaves the player.</summary>
    /// <param name="remainSameType">Another one of the type stays in force.</param>
    public virtual void OnEndAbnormality(Player player, bool remainSameType)
    {
        if (!remainSameType)
            ShowParticle(player, Row?.EndParticleID ?? 0, player.CoreLogic!.CurrentTimestamp);
        if (Row is { AnimState: not 0 })
            player.CoreLogic!.PushViewTask(new PlayerViewChangeDefaultAnimTask(player.UID, EPlayerAnimState.kNone, (EPlayerAnimState)Row.AnimState));
    }

    /// <summary>The particles that last as long as the buff are shown on that player.</summary>
    public virtual bool CanAttachMaintainParticle(Player player) => true;

    public void PlaySoundClip(Player target)
    {
        if (Row is not { SoundClip: not "" } || target.CoreLogic is not { } core)
            return;
        var isHeard = Row.SoundTarget switch
        {
            0 => true,
            1 => target.IsMe,
            2 => core.MyPlayer?.Team == target.Team,
            3 => core.MyPlayer is { } me && me.Team != target.Team,
            _ => false,
        };
        if (isHeard)
            core.Events.SendEvent(new PlayGameSoundEventData(Row.SoundClip, target.Position));
    }

    public void ActiveBeginParticle(Player target, uint timestamp)
    {
        if (Row != null && PlayerEffectVisibilityPolicyBuffTask.IsVisible(target, EBuffType.kPlayerEffectVisibilityPolicy))
            ShowParticle(target, Row.BeginParticleID, timestamp);
    }

    public void ChangeDefaultAnimation(Player player)
    {
        if (Row is not { AnimState: not 0 })
            return;
        player.CoreLogic!.PushViewTask(new PlayerViewChangeDefaultAnimTask(player.UID, (EPlayerAnimState)Row.AnimState, EPlayerAnimState.kNone));
        player.TurnForAnimation(Row.AnimState);
    }

    protected abstract bool ActOn(in StBuffCast cast, Player target);

    /// <summary>A parameter of the row; 0 when the row has no such parameter.</summary>
    protected int Param(int index, int without = 0) => Row != null && index < Row.Params.Length ? Row.Params[index] : without;

    private static void ShowParticle(Player player, int particleId, uint timestamp)
    {
        if (particleId > 0)
            player.CoreLogic!.PushViewTask(new ActivateParticleToPlayerTask(player.UID, particleId, timestamp));
    }
}

/// <summary>A buff with no behaviour of its own: other rules check whether the player has it.</summary>
public sealed class MarkerBuffTask(EBuffType type) : BuffTask
{
    public override EBuffType Type => type;

    protected override bool ActOn(in StBuffCast cast, Player target) => type != EBuffType.kShield || !target.IsInBalloonState;
}
