namespace Kiv.Simulation.MonsterMode;

/// <summary>Circles the hero and swallows the monsters' bullets that it meets.</summary>
public sealed class MMOrbitShield(MMPlayer player, float initialDegree, float degreesPerSecond)
    : MMThing(player.GameLevel, player.Position + MMMath.FromAngle(initialDegree) * Orbit)
{
    public const float Radius = 0.3f;

    private const float Orbit = 0.9f;

    /// <summary>0 is right of the hero, 90 above him.</summary>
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

/// <summary>Bullets can't hurt the hero while he is in it.</summary>
public sealed class MMSmokeCloud : MMThing
{
    internal MMSmokeCloud(MMPlayer player, float radius, float lifetime) : base(player.GameLevel, player.Position)
    {
        (Radius, Lifetime) = (radius, lifetime);
        player.AddAbnormality(new MMAbnormalityConditionalAttackImmune(
            lifetime, attack => attack.AttackMethod == EAttackMethod.kBullet && !IsGone && DistanceTo(player) <= radius));
        GameLevel.After(lifetime, this, Remove);
    }

    public float Radius { get; }

    public float Lifetime { get; }
}
