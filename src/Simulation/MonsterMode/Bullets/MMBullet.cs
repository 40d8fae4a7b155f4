using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

[Flags]
public enum EBulletEnchant { kNone = 0, kFreeze = 1, kLightning = 2, kPoison = 4, kComa = 8 }

/// <summary>The properties that the shooter gives a bullet.</summary>
/// <param name="MaxRange">Counted as time of flight, so bounces don't lengthen it; 0 for no limit.</param>
public sealed record BulletTraits(MMUnit Owner, MMUnit? Target, EMMSide HitsWith, float Speed, float MaxRange)
{
    public int Damage { get; init; }
    public int BounceLifetime { get; init; }
    public int RicochetLifetime { get; init; }
    public float RicochetDistance { get; init; }
    public bool PierceTarget { get; init; }
    public EBulletEnchant EnchantFlags { get; init; }
    public float KnockbackDist { get; init; }
    public IReadOnlyList<MMAbnormality> Abnormalities { get; init; } = [];
    public Action<MMUnit>? OnHit { get; init; }
}

public abstract class MMBullet(MMBulletsTable.MMBulletsData row, Vector2 position, BulletTraits traits) : MMThing(traits.Owner.GameLevel, position)
{
    public MMBulletsTable.MMBulletsData Row { get; } = row;

    public BulletTraits Traits { get; } = traits;

    public float Radius { get; } = row.Radius / 1000f;

    /// <summary>Cells a second, for those that fly straight.</summary>
    public Vector2 Velocity { get; private protected set; }

    /// <summary>It has hit or landed, and shows its end until it is gone.</summary>
    public bool IsDestroyed { get; private set; }

    public static MMBullet Fire(MMBulletsTable.MMBulletsData row, Vector2 start, Vector2 direction, BulletTraits traits)
    {
        var aimed = traits.Target?.Position ?? start;
        var level = traits.Owner.GameLevel;
        level.PlaySound(row.BulletSounds.FirstOrDefault());
        return level.Add<MMBullet>(row.BulletType switch
        {
            1 => new MMBulletBasic(row, start, direction, traits),
            2 => new MMBulletMeteor(row, aimed, traits),
            3 => new MMBulletCannonball(row, start, aimed, traits),
            4 => new MMBulletFuseArrow(row, start, direction, traits),
            _ => throw new InvalidDataException($"bullet {row.ID} has the type {row.BulletType}; types go from 1 to 4"),
        });
    }

    /// <summary>Fires the weapon of its row on the spot, if it has one.</summary>
    internal void DestroyBullet(float endTime, MMUnit? target = null)
    {
        IsDestroyed = true;
        if (Row.WeaponIDs is [var weapon, ..])
            MMWeaponComponent.CreateFromTable(weapon, Traits.Owner, Position)?.StartAttack(target);
        GameLevel.After(endTime, this, Remove);
    }

    private protected bool Touches(MMUnit unit) => DistanceTo(unit) <= Radius + unit.HitBoxRadius;

    /// <summary>Hits all that are under it, with nothing but the damage.</summary>
    private protected void Strike(EAttackMethod method)
    {
        foreach (var victim in MMWeaponComponent.FindVictims(GameLevel, Traits.HitsWith, Touches))
            victim.OnTryHit(new StMMAttack(method, Traits.Owner, Traits.Damage) { AttackDirection = DirectionTo(victim) }.RollCritical());
    }
}
