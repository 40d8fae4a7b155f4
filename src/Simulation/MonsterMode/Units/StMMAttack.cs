namespace Kiv.Simulation.MonsterMode;

public enum EAttackMethod { kUndefined, kBodyCollision, kBullet, kWeapon, kSideEffect }

public enum EDamageType { kNormal, kPoison, kLightning }

/// <summary>An attack before it reaches <see cref="MMUnit.OnTryHit"/>, where the target can avoid it or reduce the damage.</summary>
public readonly record struct StMMAttack(EAttackMethod AttackMethod, MMUnit? Attacker, int Damage)
{
    /// <summary>The direction in which a monster is pushed.</summary>
    public Vector2 AttackDirection { get; init; }

    public float KnockBackDistance { get; init; }
    public bool IsCritical { get; init; }
    public IReadOnlyList<MMAbnormality>? Abnormalities { get; init; }
    public EDamageType DamageType { get; init; }
    public Vector2 LightningOrigin { get; init; }

    /// <summary>Makes this a critical attack by chance. The chance is one percent higher than the attacker's value.</summary>
    internal StMMAttack RollCritical() => Attacker is { } attacker && attacker.GameLevel.Random.Next(100) <= attacker.CritPercent
        ? this with { IsCritical = true, Damage = attacker.FilterCriticalDamage(Damage) }
        : this;
}

public readonly record struct StMMDamage(int Damage, EDamageType DamageType, bool IsCritical = false,
    EAttackMethod AttackMethod = default, MMUnit? Attacker = null, Vector2 LightningOrigin = default);

/// <param name="HealAmount">The HP to add, with all bonuses, even if the maximum is lower.</param>
public readonly record struct StMMHealResult(int HealAmount, int BoostedAmount);

/// <summary>Whom a weapon can hit.</summary>
[Flags]
public enum EMMSide { None = 0, Player = 1, Monsters = 2 }
