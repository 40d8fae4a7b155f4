namespace Kiv.Simulation.MonsterMode;

/// <summary>What the hero and the monsters have in common. Weapons, bullets and status effects work on both.</summary>
public abstract class MMUnit(MMGameLevel level, Vector2 position) : MMThing(level, position)
{
    private const int StepsBetweenPasses = 5;

    private readonly List<MMAbnormality> _abnormalities = [];

    public abstract int HP { get; }

    public abstract int MaxHP { get; }

    public abstract float HitBoxRadius { get; }

    public abstract bool CanBeHit { get; }

    public bool CanBeTargeted => CanBeHit;

    public abstract bool CanAttack { get; }

    public int BaseAD { get; internal set; }

    public int CritPercent { get; internal set; }

    public EMMPassage Passage { get; internal set; }

    /// <summary>Where the unit looks, as a vector of length 1.</summary>
    public Vector2 Facing { get; private set; } = -Vector2.UnitY;

    /// <summary>The animation that repeats while no other one is playing.</summary>
    public EMMAnimation DefaultAnimation { get; private set; } = EMMAnimation.kStand;

    public IReadOnlyList<MMAbnormality> Abnormalities => _abnormalities;

    internal List<Func<float, float>> MoveSpeedFilters { get; } = [];

    internal List<Func<float, float>> ShootingPreDelayFilters { get; } = [];

    /// <summary>Each filter gets the damage and the target, and returns the damage to add.</summary>
    internal List<Func<float, MMUnit?, int>> AttackDamageFilters { get; } = [];

    internal List<Func<int, int>> CriticalDamageFilters { get; } = [];

    internal List<Func<float, float>> KnockBackVectorFilters { get; } = [];

    private protected virtual bool ShedsAbnormalities => false;

    /// <returns>Whether the attack has hit.</returns>
    public abstract bool OnTryHit(StMMAttack attack);

    /// <summary>Called when an attack may kill the unit at once.</summary>
    public abstract void OnTryComaHit(StMMAttack attack);

    /// <summary>Takes HP from the unit. Nothing protects it from this.</summary>
    public abstract void ApplyDamage(StMMDamage damage);

    public int GetAttackDamageFor(MMUnit? target)
    {
        var damage = BaseAD;
        foreach (var filter in AttackDamageFilters)
            damage += filter(BaseAD, target);
        return damage;
    }

    public int FilterCriticalDamage(int damage) => CriticalDamageFilters.Boost(2 * damage);

    public float FilterKnockBackDistance(float distance) => KnockBackVectorFilters.Boost(distance);

    public float FilterShootingPreDelay(float seconds) => ShootingPreDelayFilters.Boost(seconds);

    public bool HasAbnormality(EAbnormalityType type)
    {
        foreach (var abnormality in _abnormalities)
            if (abnormality.Type == type)
                return true;
        return false;
    }

    /// <summary>Gives the unit a copy of the effect. If it already has one of this type, that one is lengthened where possible.</summary>
    public void AddAbnormality(MMAbnormality template)
    {
        if (!template.IsMultipleAllowed && _abnormalities.Find(held => held.Type == template.Type && !held.IsDone) is { } running)
        {
            if (running.CanOverride)
                running.UpdateDuration(template.Duration);
            return;
        }
        var added = template.CloneFor(this);
        _abnormalities.Add(added);
        added.OnAdded();
    }

    internal void Face(Vector2 direction)
    {
        if (direction.Unit() is var unit && unit != Vector2.Zero)
            Facing = unit;
    }

    internal virtual void PlayAnimation(EMMAnimation animation)
    {
        if (animation != EMMAnimation.kNone)
            GameLevel.Report(new MMAnimationPlayed(this, animation, GetAnimationSpeed(animation)));
    }

    internal void SetDefaultAnimation(EMMAnimation animation, bool playsNow = true)
    {
        if (animation == EMMAnimation.kNone)
            return;
        DefaultAnimation = animation;
        if (playsNow)
            PlayAnimation(animation);
    }

    /// <summary>Called when a unit that this one has hit is dead.</summary>
    internal virtual void NotifyAttackeeDead(MMUnit attackee)
    {
    }

    private protected virtual float GetAnimationSpeed(EMMAnimation animation) => 1;

    private protected void TakeAbnormalities(StMMAttack attack)
    {
        foreach (var template in attack.Abnormalities ?? [])
            AddAbnormality(template);
    }

    private protected void UpdateAbnormality()
    {
        if (GameLevel.Tick % StepsBetweenPasses != 0)
            return;
        for (var i = 0; i < _abnormalities.Count; i++)
        {
            var abnormality = _abnormalities[i];
            if (abnormality.IsDone || ShedsAbnormalities)
            {
                _abnormalities.RemoveAt(i--);
                abnormality.OnRemove();
            }
            else
                abnormality.OnUpdate();
        }
    }
}
