using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

[Flags]
public enum EBulletEnchant { kNone = 0, kFreeze = 1, kLightning = 2, kPoison = 4, kComa = 8 }

/// <summary>What the shooter decides about a bullet.</summary>
/// <param name="MaxRange">In cells; 0 for no limit. The bullet lasts as long as it needs for this distance, so bounces
/// don't make its way longer.</param>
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

    /// <summary>In cells a second. Only bullets that fly straight use it.</summary>
    public Vector2 Velocity { get; private protected set; }

    /// <summary>Whether the bullet has hit something or landed. It is then shown for another moment.</summary>
    public bool IsDestroyed { get; private set; }

    public static MMBullet Fire(MMBulletsTable.MMBulletsData row, Vector2 start, Vector2 direction, BulletTraits traits)
    {
        var aimed = traits.Target?.Position ?? start;
        var level = traits.Owner.GameLevel;
        level.PlaySound(row.BulletSounds.FirstOrDefault());
        return level.Add<MMBullet>((EMMBulletType)row.BulletType switch
        {
            EMMBulletType.kBasic => new MMBulletBasic(row, start, direction, traits),
            EMMBulletType.kMeteor => new MMBulletMeteor(row, aimed, traits),
            EMMBulletType.kCannonball => new MMBulletCannonball(row, start, aimed, traits),
            EMMBulletType.kFuseArrow => new MMBulletFuseArrow(row, start, direction, traits),
            _ => throw new InvalidDataException($"bullet {row.ID} has an unknown type {row.BulletType}"),
        });
    }

    /// <summary>Ends the bullet. If its row names a weapon, that weapon fires here.</summary>
    internal void DestroyBullet(float endTime, MMUnit? target = null)
    {
        IsDestroyed = true;
        if (Row.WeaponIDs is [var weapon, ..])
            MMWeaponComponent.CreateFromTable(weapon, Traits.Owner, Position)?.StartAttack(target);
        GameLevel.After(endTime, this, Remove);
    }

    private protected bool Touches(MMUnit unit) => DistanceTo(unit) <= Radius + unit.HitBoxRadius;

    /// <summary>Hits everybody under the bullet. This only causes damage, and no other effects.</summary>
    private protected void Strike(EAttackMethod method)
    {
        foreach (var victim in MMWeaponComponent.FindVictims(GameLevel, Traits.HitsWith, Touches))
            victim.OnTryHit(new StMMAttack(method, Traits.Owner, Traits.Damage) { AttackDirection = DirectionTo(victim) }.RollCritical());
    }
}
