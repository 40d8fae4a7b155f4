using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>A bullet that flies straight. It can bounce off walls, jump to the next monster, or fly through monsters.</summary>
public sealed class MMBulletBasic : MMBullet
{
    /// <summary>After a bounce the bullet starts this far from the wall, so that it doesn't hit the same wall again.</summary>
    internal const float BounceGap = 0.001f;

    private const float LightningRange = 2;
    private const float LightningShare = 0.15f;
    private const float DamageAfterHit = 0.7f;

    private readonly bool _piercesBlocks;
    private List<MMUnit>? _hitTargetHistory;
    private List<MMUnit>? _touched;
    private int _damage;
    private int _bouncedCount;
    private int _ricochetCount;

    internal MMBulletBasic(MMBulletsTable.MMBulletsData row, Vector2 start, Vector2 direction, BulletTraits traits) : base(row, start, traits)
    {
        Velocity = direction * traits.Speed;
        _damage = traits.Damage;
        _piercesBlocks = row.Flags[0];
    }

    internal void DestroyBullet() => DestroyBullet(Row.Times.Thousandths(0, 0.25f));

    // PERF: a step can update hundreds of bullets, so nothing is allocated until one of them hits.
    internal override void Update()
    {
        if (IsDestroyed)
            return;
        var isStopped = !Fly();
        if (Traits.HitsWith.HasFlag(EMMSide.Player))
            Meet(GameLevel.Player);
        for (int i = 0, count = Traits.HitsWith.HasFlag(EMMSide.Monsters) ? GameLevel.Monsters.Count : 0; i < count && !IsDestroyed; i++)
            Meet(GameLevel.Monsters[i]);
        if (!IsDestroyed && (isStopped || Traits.MaxRange != 0 && (Traits.Speed <= 0 || Age >= Traits.MaxRange / Traits.Speed)))
            DestroyBullet();
    }

    /// <returns>False if a wall has stopped the bullet.</returns>
    private bool Fly()
    {
        var (direction, canBounce) = (Velocity.Unit(), _bouncedCount < Traits.BounceLifetime);
        // The ray ignores the cell in which it starts, so that cell is checked here.
        if (!canBounce && !_piercesBlocks && GameLevel.Board[new StMMCellCord(Position)].IsBlock)
            return false;
        if (GameLevel.Board.Raycast(Position, direction, Traits.Speed * MMRun.StepTime, canBounce || !_piercesBlocks) is not { } hit)
        {
            Position += Velocity * MMRun.StepTime;
            return true;
        }
        Position += direction * hit.Distance + hit.Normal * BounceGap;
        if (canBounce)
            (Velocity, _bouncedCount) = (Vector2.Reflect(Velocity, hit.Normal), _bouncedCount + 1);
        return canBounce;
    }

    /// <summary>Hits a unit when the bullet begins to touch it, but not again while they still touch.</summary>
    private void Meet(MMUnit unit)
    {
        if (!Touches(unit))
            _touched?.Remove(unit);
        else if (!(_touched ??= []).Contains(unit))
        {
            _touched.Add(unit);
            if (unit.CanBeHit)
                Hit(unit);
        }
    }

    private void Hit(MMUnit target)
    {
        var attack = new StMMAttack(EAttackMethod.kBullet, Traits.Owner, _damage)
        {
            AttackDirection = DirectionTo(target),
            KnockBackDistance = Traits.KnockbackDist,
            Abnormalities = Traits.Abnormalities,
        }.RollCritical();
        if (target.OnTryHit(attack))
            Traits.OnHit?.Invoke(target);
        (_hitTargetHistory ??= []).Add(target);
        if (Traits.EnchantFlags.HasFlag(EBulletEnchant.kLightning))
            StrikeLightning(target);
        if (Traits.Abnormalities.OfType<MMAbnormalityComaShot>().FirstOrDefault() is { } coma && GameLevel.Random.Chance(coma.Possibility))
            target.OnTryComaHit(attack);
        _damage = (int)(_damage * DamageAfterHit);
        if (_ricochetCount < Traits.RicochetLifetime && FindRicochetTarget(target, _hitTargetHistory) is { } next)
            (Velocity, _ricochetCount) = (DirectionTo(next) * Traits.Speed, _ricochetCount + 1);
        else if (!Traits.PierceTarget)
            DestroyBullet();
    }

    /// <summary>Strikes the monster that was hit, and all others near it.</summary>
    private void StrikeLightning(MMUnit origin)
    {
        var attack = new StMMAttack(EAttackMethod.kSideEffect, Traits.Owner, (int)(_damage * LightningShare))
        {
            DamageType = EDamageType.kLightning,
            LightningOrigin = origin.Position,
        };
        foreach (var monster in MMWeaponComponent.FindVictims(GameLevel, EMMSide.Monsters, unit => unit.DistanceTo(origin) <= LightningRange))
            monster.OnTryHit(attack);
    }

    private MMUnit? FindRicochetTarget(MMUnit from, List<MMUnit> hitBefore) =>
        MMWeaponComponent.FindVictims(GameLevel, EMMSide.Monsters, unit => unit != from && unit.DistanceTo(from) < Traits.RicochetDistance)
            .OrderBy(hitBefore.Contains).ThenBy(from.DistanceTo).FirstOrDefault();
}
