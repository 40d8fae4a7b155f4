namespace Kiv.Simulation.MonsterMode;

public enum EAttackMethod { kUndefined, kBodyCollision, kBullet, kWeapon, kSideEffect }

public enum EDamageType { kNormal, kPoison, kLightning }

/// <summary>A hit on its way to <see cref="MMUnit.OnTryHit"/>, before the target has avoided or reduced it.</summary>
public readonly record struct StMMAttack(EAttackMethod AttackMethod, MMUnit? Attacker, int Damage)
{
    /// <summary>Monsters are pushed this way.</summary>
    public Vector2 AttackDirection { get; init; }

    public float KnockBackDistance { get; init; }
    public bool IsCritical { get; init; }
    public IReadOnlyList<MMAbnormality>? Abnormalities { get; init; }
    public EDamageType DamageType { get; init; }
    public Vector2 LightningOrigin { get; init; }

    /// <summary>The same, or by luck a critical one. The chance is one point above the attacker's percentage.</summary>
    internal StMMAttack RollCritical() => Attacker is { } attacker && attacker.GameLevel.Random.Next(100) <= attacker.CritPercent
        ? this with { IsCritical = true, Damage = attacker.FilterCriticalDamage(Damage) }
        : this;
}

public readonly record struct StMMDamage(int Damage, EDamageType DamageType, bool IsCritical = false,
    EAttackMethod AttackMethod = default, MMUnit? Attacker = null, Vector2 LightningOrigin = default);

/// <param name="HealAmount">With the boost, and before the maximum cuts it.</param>
public readonly record struct StMMHealResult(int HealAmount, int BoostedAmount);

/// <summary>Whom a weapon hits.</summary>
[Flags]
public enum EMMSide { None = 0, Player = 1, Monsters = 2 }
