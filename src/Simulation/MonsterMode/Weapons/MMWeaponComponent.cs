using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>A weapon. Its owner decides when and whom to attack, and the weapon decides what happens then.</summary>
public abstract class MMWeaponComponent(MMWeaponsTable.MMWeaponsData row, MMUnit owner)
{
    public MMWeaponsTable.MMWeaponsData Row { get; } = row;

    public MMUnit Owner { get; internal set; } = owner;

    public bool IsAttacking { get; private protected set; }

    internal EMMSide HitsWith { get; } =
        (row.HitTargets.Contains("MMPlayerHitbox") ? EMMSide.Player : 0) | (row.HitTargets.Contains("MMMonsterHitbox") ? EMMSide.Monsters : 0);

    internal Vector2 Position => OwnPosition ?? Owner.Position;

    /// <summary>Whether the unit that held the weapon is trapped, dead or gone.</summary>
    internal bool IsLeftBehind => Holder is { IsGone: true } or { HP: 0 } or MMMonster { IsDead: true };

    private protected MMGameLevel GameLevel => Owner.GameLevel;

    /// <summary>Where the weapon stands; null if a unit holds it.</summary>
    private protected Vector2? OwnPosition { get; private set; }

    /// <summary>The unit that holds the weapon, if one does. When that unit is gone, its attacks end.</summary>
    private protected MMUnit? Holder => OwnPosition == null ? Owner : null;

    private protected float KnockBackDistance => Row.KnockbackDistance * 0.001f;

    private protected virtual float ADMultiplier => Row.ADRatio / 1000f;

    /// <summary>Returns null if the weapon has no row.</summary>
    public static MMWeaponComponent? CreateFromTable(int weaponID, MMUnit owner, Vector2? ownPosition = null)
    {
        if (MMWeaponsTable.GetTableRow(weaponID) is not { } row)
            return null;
        MMWeaponComponent weapon = (EMMWeaponType)row.WeaponType switch
        {
            EMMWeaponType.kBulletGun => new MMWBulletGun(row, owner),
            EMMWeaponType.kAreaOfEffect => new MMWAreaOfEffect(row, owner),
            EMMWeaponType.kMeleeAttack => new MMWMeleeAttack(row, owner),
            EMMWeaponType.kAreaShot => new MMWAreaShot(row, owner),
            EMMWeaponType.kBeam => new MMWBeam(row, owner),
            _ => throw new InvalidDataException($"weapon {weaponID} has an unknown type {row.WeaponType}"),
        };
        weapon.OwnPosition = ownPosition;
        return weapon;
    }

    /// <param name="onFinished">Called when the attack is over, also if it was cancelled.</param>
    public abstract void StartAttack(MMUnit? target, Action? onFinished = null, Action<MMUnit>? onHit = null);

    internal virtual void CancelAttack()
    {
    }

    /// <summary>Returns the units that this weapon can hit now.</summary>
    internal static List<MMUnit> FindVictims(MMGameLevel level, EMMSide side, Predicate<MMUnit> isReached)
    {
        List<MMUnit> units = [.. side.HasFlag(EMMSide.Monsters) ? level.Monsters : []];
        if (side.HasFlag(EMMSide.Player))
            units.Add(level.Player);
        return units.FindAll(unit => unit.CanBeHit && isReached(unit));
    }

    private protected void PlayAttackAnimation(EMMAnimation animation = EMMAnimation.kAttack) => Holder?.PlayAnimation(animation);

    private protected StMMAttack CreateAttack(EAttackMethod method, MMUnit target, int damage) =>
        new(method, Owner, damage) { AttackDirection = (target.Position - Position).Unit(), KnockBackDistance = KnockBackDistance };

    private protected int GetDamageFor(MMUnit target) => (int)(Owner.GetAttackDamageFor(target) * ADMultiplier);

    /// <summary>Runs the routine. Until it ends, the weapon counts as attacking.</summary>
    private protected void Attack(IEnumerable<float> waits, Action? onFinished)
    {
        GameLevel.Start(Run(), Holder);

        IEnumerable<float> Run()
        {
            IsAttacking = true;
            foreach (var wait in waits)
                yield return wait;
            IsAttacking = false;
            onFinished?.Invoke();
        }
    }
}
