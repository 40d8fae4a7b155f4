namespace Kiv.Simulation.Buffs;

/// <summary>Makes water that breaks whatever it meets. It covers the cells of the skill, or a shape of its own round the target.</summary>
public sealed class PiercingBurstBuffTask : BuffTask
{
    private const int OtherParticle = 0;
    private const int CenterParticle = 1;
    private const int Shape = 2;
    private const int Range = 3;

    private bool _hasBurstShape;

    public override EBuffType Type => EBuffType.kPiercingBurst;

    public override bool ActiveToCell(in StBuffCast cast, StCellCoord cell)
    {
        if (cast.Caster == null)
            return false;
        if (Row!.Params.Length <= Shape || !Enum.IsDefined((EScopeType)Param(Shape)) || Param(Shape) == (int)EScopeType.kMax)
        {
            Burst(cast, cell);
            return true;
        }
        // The shape is the same for every cell of the skill, so it bursts only once.
        if (_hasBurstShape)
            return true;
        _hasBurstShape = true;
        var area = SkillScopes.Calculate(cast.World, cast.TargetCoord, new((EScopeType)Param(Shape), Param(Range)), EDirectionType.kNone);
        foreach (var reached in SkillScopes.GetOpenCells(cast.World, cast.TargetCoord, area))
            Burst(cast, reached);
        return true;
    }

    protected override bool ActOn(in StBuffCast cast, Player target) => false;

    private void Burst(in StBuffCast cast, StCellCoord cell)
    {
        var center = Param(CenterParticle, without: 1);
        if (center < 1)
            center = Param(OtherParticle);
        cast.Burst(new(
            cast.GetUIDProvider(), cell, cast.Caster!, isPiercing: true, power: 0, cell == cast.TargetCoord ? center : Param(OtherParticle))
        {
            SparesOwner = Row!.SparesCaster,
        });
    }
}

/// <summary>Makes water like a bubble's. The first parameter is its power.</summary>
public sealed class NormalBurstBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kNormalBurst;

    public override bool ActiveToCell(in StBuffCast cast, StCellCoord cell)
    {
        if (cast.Caster == null)
            return false;
        cast.Burst(new(cast.GetUIDProvider(), cell, cast.Caster, isPiercing: false, Param(0)));
        return true;
    }

    protected override bool ActOn(in StBuffCast cast, Player target) => false;
}

public sealed class AttachParticleToCellBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kAttachParticleToCell;

    public override bool ActiveToCell(in StBuffCast cast, StCellCoord cell)
    {
        if (cast.Explosives != null)
            return false;
        cast.World.PushViewTask(new ActivateParticleTask(cell, Row!.BeginParticleID, cast.World.CurrentTimestamp));
        return true;
    }

    protected override bool ActOn(in StBuffCast cast, Player target) => false;
}

/// <summary>Makes bubbles burst at once.</summary>
public sealed class BurstBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kBurst;

    public override bool ActiveToTileObject(in StBuffCast cast, TileObjectBase tileObject)
    {
        if (tileObject is Bubble bubble && cast.World.CanProcessSkill)
            cast.World.Events.SendEvent(new AdditionalExplosivesEventData(bubble, cast.World.CurrentTimestamp));
        return true;
    }

    protected override bool ActOn(in StBuffCast cast, Player target) => false;
}

/// <summary>Removes bubbles from the board without any water.</summary>
public sealed class RemoveBubbleBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kRemoveBubble;

    public override bool ActiveToTileObject(in StBuffCast cast, TileObjectBase tileObject)
    {
        if (tileObject is Bubble && cast.World.CanProcessSkill)
            cast.World.Events.SendEvent(new DestroyedObjectsEventData(tileObject.UID, cast.World.CurrentTimestamp));
        return true;
    }

    protected override bool ActOn(in StBuffCast cast, Player target) => false;
}

/// <summary>Has the same effect on the player as water on their cell.</summary>
public sealed class ConfinedInBubbleBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kConfinedInBubble;

    public override bool IsCanActiveToTarget(Player target, ESkillEnemyType enemyType) => target.State is not (null or Player.PlayerDeadState);

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        if (!target.CanHitBurst)
            return false;
        var now = cast.World.CurrentTimestamp;
        var water = new ExplosionFromSkill(cast.World.GetUIDProvider(), target.TargetCoord, cast.Caster ?? target, isPiercing: false, power: 0);
        cast.World.Events.SendEvent(new ReqPlayerHitBurstEventData(
            target, [StBurst.CreateCenter(target.TargetCoord, water, now, piercing: false)], now));
        return true;
    }
}

internal static class ExplosionExtension
{
    /// <summary>
    /// A view or a computer player can ask at any time which cells a bubble will reach. That must not use up the UIDs of the match, so
    /// the answer gets UIDs of its own.
    /// </summary>
    public static UIDProvider GetUIDProvider(this in StBuffCast cast) => cast.Explosives != null ? new OwnUIDs() : cast.World.GetUIDProvider();

    public static void Burst(this in StBuffCast cast, ExplosionFromSkill explosion)
    {
        if (cast.Explosives != null)
            cast.Explosives.Add(explosion);
        else
            cast.World.Events.SendEvent(new AdditionalExplosivesEventData(explosion, cast.World.CurrentTimestamp));
    }

    private sealed class OwnUIDs : UIDProvider
    {
        protected internal override bool IsUIDInUse(uint uid) => false;
    }
}
