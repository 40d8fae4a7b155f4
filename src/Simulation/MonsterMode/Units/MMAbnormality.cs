namespace Kiv.Simulation.MonsterMode;

public enum EAbnormalityType { kPoison = 1, kFire, kIce, kInvincible, kUncontrollable, kUntouchable, kComaShot, kConditionalAttackImmue, kInstantInvincible }

/// <summary>A status effect on a unit. Most types do nothing by themselves; the unit checks whether it has them.</summary>
/// <param name="duration">In seconds. With 0, the effect lasts until the unit is trapped.</param>
public class MMAbnormality(EAbnormalityType type, float duration)
{
    public EAbnormalityType Type { get; } = type;

    public float Duration { get; private set; } = duration;

    public float StartTime { get; private set; }

    public bool IsDone => Duration != 0 && Now >= StartTime + Duration;

    internal virtual bool CanOverride => true;

    internal virtual bool IsMultipleAllowed => false;

    /// <summary>The unit that has the effect. Each unit gets a copy of the effect, and only in that copy this is set.</summary>
    private protected MMUnit GameUnit { get; private set; } = null!;

    private protected float Now => GameUnit.GameLevel.Time;

    internal MMAbnormality CloneFor(MMUnit unit)
    {
        var clone = (MMAbnormality)MemberwiseClone();
        (clone.GameUnit, clone.StartTime) = (unit, unit.GameLevel.Time);
        return clone;
    }

    /// <summary>Lengthens the effect, but never shortens it.</summary>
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
    /// <summary>The poison takes this share of an attack's damage each second.</summary>
    internal const float Share = 0.4f;

    private MMRoutine? _timer;

    internal override void OnAdded() => _timer = GameUnit.GameLevel.Every(1, GameUnit, () => GameUnit.ApplyDamage(new(dps, EDamageType.kPoison)));

    internal override void OnRemove() => _timer?.Stop();
}

/// <summary>Freezes a monster for the effect duration. Until the longer duration is over, no other ice can freeze it.</summary>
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

/// <summary>Does nothing by itself. A bullet with this effect can kill at once.</summary>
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
