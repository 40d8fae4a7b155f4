namespace Kiv.Simulation.Buffs;

/// <summary>Who applies a buff, with which skill, and where.</summary>
/// <param name="TargetCoord">The cell at which the skill was aimed.</param>
/// <param name="Explosives">Collects the explosions for a bubble that bursts. If it is null, they burst by themselves.</param>
/// <param name="Chain">Takes further buffs for the same player.</param>
public readonly record struct StBuffCast(
    IGameWorld World, Player? Caster, int SkillId, StCellCoord TargetCoord, List<IExplosive>? Explosives, List<int>? Chain = null);

/// <summary>What a buff wants its container to do after an update.</summary>
public enum EAbnormalityResult
{
    kNone = 0,
    /// <summary>End all buffs now, and cast the next skill.</summary>
    kForceEndAllContainer = 1,
    /// <summary>Cast the next skill, and keep the buffs.</summary>
    kForceInvokeNextSkill = 2,
}

/// <summary>
/// One effect of a skill on a player, a cell or an object of the board. On a player it lasts as long as its
/// <see cref="AbnormalityContainer"/>.
/// </summary>
public abstract class BuffTask
{
    public abstract EBuffType Type { get; }

    /// <summary>The buff's row in the table; null for buffs that the match itself gives.</summary>
    public SkillBuffTable.SkillBuffData? Row { get; init; }

    public int BuffID => Row?.ID ?? 0;

    /// <summary>If a player has several buffs of the same type, the one with the highest priority counts.</summary>
    public int Priority => Row?.Priority ?? 0;

    /// <summary>Whether the container's buffs end when its next skill is cast.</summary>
    public bool CanRemoveAll { get; protected set; }

    public int InvokedSkillId { get; private set; }

    /// <summary>
    /// Whether the buff can act on this player. Only rivals can affect a trapped player, and nobody can affect a popped one.
    /// </summary>
    public virtual bool IsCanActiveToTarget(Player target, ESkillEnemyType enemyType) =>
        target.State is not (null or Player.PlayerDeadState) && (enemyType == ESkillEnemyType.kOtherTeam || !target.IsInBalloonState);

    /// <summary>Whether the buff would change anything for the player. Pets save their help for such moments.</summary>
    public virtual bool IsOfUseTo(Player target) => true;

    /// <summary>Lets the buff act on a player. Returns true if it took effect.</summary>
    public bool ActiveToTarget(in StBuffCast cast, Player target)
    {
        InvokedSkillId = cast.SkillId;
        cast.World.Events.SendEvent(new ActivatedBuffTaskEventData(cast.Caster, target, cast.SkillId, this));
        return ActOn(cast, target);
    }

    public virtual bool ActiveToCell(in StBuffCast cast, StCellCoord cell) => false;

    public virtual bool ActiveToTileObject(in StBuffCast cast, TileObjectBase tileObject) => false;

    public virtual EAbnormalityResult Update(float timeDelta, Player player) => EAbnormalityResult.kNone;

    /// <summary>Called when the player gets the buff.</summary>
    /// <param name="duration">In seconds; below 0, the buff lasts for ever.</param>
    public virtual void OnBeginAbnormality(Player player, float duration, uint timestamp)
    {
    }

    /// <summary>Called when the player loses the buff.</summary>
    /// <param name="remainSameType">Whether the player still has another buff of this type.</param>
    public virtual void OnEndAbnormality(Player player, bool remainSameType)
    {
        if (!remainSameType)
            ShowParticle(player, Row?.EndParticleID ?? 0, player.CoreLogic!.CurrentTimestamp);
        if (Row is { SoundClip: not "" })
            player.CoreLogic!.Events.SendEvent(new StopGameSoundEventData(this));
        if (Row is { AnimState: not 0 })
            player.CoreLogic!.PushViewTask(new PlayerViewChangeDefaultAnimTask(player.UID, EPlayerAnimState.kNone, (EPlayerAnimState)Row.AnimState));
    }

    /// <summary>Whether this player shows the particles that last as long as the buff.</summary>
    public virtual bool CanAttachMaintainParticle(Player player) => true;

    public void PlaySoundClip(Player target)
    {
        if (Row is not { SoundClip: not "" } || target.CoreLogic is not { } core)
            return;
        var isHeard = (EBuffSoundTarget)Row.SoundTarget switch
        {
            EBuffSoundTarget.kEveryone => true,
            EBuffSoundTarget.kMyPlayer => target.IsMe,
            EBuffSoundTarget.kTeammate => core.MyPlayer?.Team == target.Team,
            EBuffSoundTarget.kEnemy => core.MyPlayer is { } me && me.Team != target.Team,
            _ => false,
        };
        if (isHeard)
            core.Events.SendEvent(new PlayGameSoundEventData(Row.SoundClip, Cause: this));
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

    /// <summary>Returns a parameter of the row, or the second argument if the row doesn't have it.</summary>
    protected int Param(int index, int without = 0) => Row != null && index < Row.Params.Length ? Row.Params[index] : without;

    private static void ShowParticle(Player player, int particleId, uint timestamp)
    {
        if (particleId > 0)
            player.CoreLogic!.PushViewTask(new ActivateParticleToPlayerTask(player.UID, particleId, timestamp));
    }
}

/// <summary>A buff that does nothing by itself. Other rules check whether the player has it.</summary>
public sealed class MarkerBuffTask(EBuffType type) : BuffTask
{
    public override EBuffType Type => type;

    protected override bool ActOn(in StBuffCast cast, Player target) => type != EBuffType.kShield || !target.IsInBalloonState;
}
