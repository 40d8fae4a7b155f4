namespace Kiv.Simulation.MonsterMode;

public enum EAbnormalityType { kPoison = 1, kFire, kIce, kInvincible, kUncontrollable, kUntouchable, kComaShot, kConditionalAttackImmue, kInstantInvincible }

/// <summary>A status effect. Most types have no behaviour of their own: the unit checks whether it has them.</summary>
/// <param name="duration">Seconds; 0 lasts until the unit is trapped.</param>
public class MMAbnormality(EAbnormalityType type, float duration)
{
    public EAbnormalityType Type { get; } = type;

    public float Duration { get; private set; } = duration;

    public float StartTime { get; private set; }

    public bool IsDone => Duration != 0 && Now >= StartTime + Duration;

    internal virtual bool CanOverride => true;

    internal virtual bool IsMultipleAllowed => false;

    /// <summary>Only set on the copies that are attached to a unit.</summary>
    private protected MMUnit GameUnit { get; private set; } = null!;

    private protected float Now => GameUnit.GameLevel.Time;

    internal MMAbnormality CloneFor(MMUnit unit)
    {
        var clone = (MMAbnormality)MemberwiseClone();
        (clone.GameUnit, clone.StartTime) = (unit, unit.GameLevel.Time);
        return clone;
    }

    /// <summary>Only ever moves the end later; an endless effect counts as ending at its start.</summary>
    internal void UpdateDuration(float duration)
    {
        if (StartTime + Duration < Now + duration)
            (StartTime, Duration) = (Now, duration);
    }

    internal virtual void OnAdded()
    {
    }

    internal virtual void OnUpdate()
    {
    }

    internal virtual void OnRemove()
    {
    }
}

public sealed class MMAbnormalityPoison(float duration, int dps) : MMAbnormality(EAbnormalityType.kPoison, duration)
{
    /// <summary>The part of an attack's damage that its poison deals each second.</summary>
    internal const float Share = 0.4f;

    private MMRoutine? _timer;

    internal override void OnAdded() => _timer = GameUnit.GameLevel.Every(1, GameUnit, () => GameUnit.ApplyDamage(new(dps, EDamageType.kPoison)));

    internal override void OnRemove() => _timer?.Stop();
}

/// <summary>Freezes a monster for the effect's duration, and keeps further ice off it for the rest of the time.</summary>
public sealed class MMAbnormalityIce(float duration, float effectDuration) : MMAbnormality(EAbnormalityType.kIce, duration)
{
    private bool _isFreezing;

    internal override bool CanOverride => false;

    internal override void OnAdded() => _isFreezing = GameUnit is MMMonster monster && monster.Freeze();

    internal override void OnUpdate()
    {
        if (Now > StartTime + effectDuration)
            OnRemove();
    }

    internal override void OnRemove()
    {
        if (_isFreezing)
            ((MMMonster)GameUnit).Thaw();
        _isFreezing = false;
    }
}

/// <summary>Does nothing on a unit; a bullet that carries it may kill at once.</summary>
public sealed class MMAbnormalityComaShot(float possibility) : MMAbnormality(EAbnormalityType.kComaShot, 0)
{
    public float Possibility { get; } = possibility;
}

public sealed class MMAbnormalityConditionalAttackImmune(float duration, Predicate<StMMAttack> determineImmune)
    : MMAbnormality(EAbnormalityType.kConditionalAttackImmue, duration)
{
    internal override bool IsMultipleAllowed => true;

    public bool IsImmunedOf(StMMAttack attack) => !IsDone && determineImmune(attack);
}
