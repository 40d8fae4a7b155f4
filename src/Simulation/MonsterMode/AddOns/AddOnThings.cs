namespace Kiv.Simulation.MonsterMode;

/// <summary>Something that an add-on puts into the room.</summary>
public abstract class MMAddOnThing(MMGameLevel level, MMAddOn addOn, Vector2 position) : MMThing(level, position)
{
    /// <summary>The template that shows the thing.</summary>
    public string TemplatePath { get; } = addOn.EffectTemplatePath;
}

/// <summary>Circles round the hero and swallows the monsters' bullets that it meets.</summary>
public sealed class MMOrbitShield(MMPlayer player, MMAddOn addOn, float initialDegree, float degreesPerSecond)
    : MMAddOnThing(player.GameLevel, addOn, player.Position + MMMath.FromAngle(initialDegree) * Orbit)
{
    public const float Radius = 0.3f;

    private const float Orbit = 0.9f;

    /// <summary>Where the shield is, in degrees: 0 is right of the hero, 90 above.</summary>
    public float Angle => initialDegree + Age * degreesPerSecond;

    internal override void Update()
    {
        if (player.IsGone)
            Remove();
        Position = player.Position + MMMath.FromAngle(Angle) * Orbit;
        for (var i = 0; i < GameLevel.Things.Count; i++)
            if (GameLevel.Things[i] is MMBulletBasic { IsDestroyed: false, Traits.Owner: MMMonster } bullet && DistanceTo(bullet) <= Radius + bullet.Radius)
                bullet.DestroyBullet();
    }
}

/// <summary>A cloud of smoke. Bullets can't hurt a hero who stands in it.</summary>
public sealed class MMSmokeCloud : MMAddOnThing
{
    internal MMSmokeCloud(MMPlayer player, MMAddOn addOn, float radius, float lifetime) : base(player.GameLevel, addOn, player.Position)
    {
        (Radius, Lifetime) = (radius, lifetime);
        player.AddAbnormality(new MMAbnormalityConditionalAttackImmune(
            lifetime, attack => attack.AttackMethod == EAttackMethod.kBullet && !IsGone && DistanceTo(player) <= radius));
        GameLevel.After(lifetime, this, Remove);
    }

    public float Radius { get; }

    public float Lifetime { get; }
}

/// <summary>
/// An explosion round the hero after a bullet has hurt them. It hits the monsters there only once, at the start,
/// but stays visible for some time.
/// </summary>
public sealed class MMReactiveExplosion : MMAddOnThing
{
    private const float Lifetime = 5;

    internal MMReactiveExplosion(MMPlayer player, MMAddOn addOn, float radius, int damage) : base(player.GameLevel, addOn, player.Position)
    {
        Radius = radius;
        GameLevel.After(Lifetime, this, Remove);
        foreach (var monster in GameLevel.Monsters.Where(monster => DistanceTo(monster) <= radius).ToList())
            monster.OnTryHit(new(EAttackMethod.kSideEffect, player, damage));
    }

    public float Radius { get; }
}
