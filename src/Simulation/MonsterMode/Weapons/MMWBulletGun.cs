using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <param name="HorzOffset">How many cells the bullet starts to the right of the gun.</param>
/// <param name="MinAgle">In degrees, clockwise from the direction in which the gun shoots.</param>
public readonly record struct SingleShotVectorDesc(float MinAgle, float MaxAngle, float HorzOffset, float DamagePercentage);

/// <summary>Bullets that are fired at the same time.</summary>
public sealed record ShotArray(float PreDelay, bool IsTowardTarget, SingleShotVectorDesc[] SingleShots)
{
    internal static ShotArray FromTableData(int id)
    {
        var row = MMShotDescriptionTable.GetTableRow(id) ?? throw new InvalidDataException($"shot description {id} has no row");
        var shots = Enumerable.Range(0, row.NumOfShots)
            .Select(i => new SingleShotVectorDesc(row.MinAngles[i], row.MaxAngles[i], row.HorzOffsets[i] / 1000f, row.DamagePermille[i] / 10f));
        return new(row.PreDelay / 1000f, row.IsTowardTarget, [.. shots]);
    }

    internal ShotArray WithDamage(Func<float, float> change) =>
        this with { SingleShots = [.. SingleShots.Select(shot => shot with { DamagePercentage = change(shot.DamagePercentage) })] };
}

/// <summary>A gun. It chooses a direction, waits, and then fires several groups of bullets, each after its own delay.</summary>
public sealed class MMWBulletGun(MMWeaponsTable.MMWeaponsData row, MMUnit owner) : MMWeaponComponent(row, owner)
{
    private static readonly EAddOnType[] Patterns = [EAddOnType.kFrontArrow, EAddOnType.kDigonalArrow, EAddOnType.kRearArrow, EAddOnType.kSideArrow];

    private readonly MMBulletsTable.MMBulletsData _bullet =
        MMBulletsTable.GetTableRow(row.BulletIDs[0]) ?? throw new InvalidDataException($"the bullet of weapon {row.ID} has no row");

    private readonly (float Before, float After) _delays = (row.Times[0] / 1000f, row.Times[1] / 1000f);
    private readonly List<MMRoutine> _timers = [];
    private MMAimGuide? _guide;
    private Action? _onFinished;
    private int _attackNumber;

    public IReadOnlyList<ShotArray> ShotDescription { get; private set; } = [.. row.AdditionalList.Select(ShotArray.FromTableData)];

    public float MaxRange { get; } = row.Ranges[0] / 1000f;

    internal int BounceLifetime { get; set; } = row.Counts[0];

    internal int RicochetLifetime { get; set; } = row.Counts[1];

    internal float RicochetRadius { get; set; } = row.Ranges[1] / 1000f;

    internal bool PierceTarget { get; set; } = row.Flags[0];

    public float GetFilteredBulletSpeed() => Row.Speeds[0] / 1000f * (Owner is MMMonster ? GameLevel.MonsterMissileSpeedScaler : 1);

    public override void StartAttack(MMUnit? target, Action? onFinished = null, Action<MMUnit>? onHit = null)
    {
        if (IsAttacking || !Owner.CanAttack)
            return;
        (IsAttacking, _onFinished) = (true, onFinished);
        GameLevel.Start(AttackRoutine(++_attackNumber, target, onHit), Holder);
    }

    /// <summary>
    /// Stops the attack. Groups of bullets that are still waiting aren't fired. Only a shot that the gun is
    /// already winding up is still fired.
    /// </summary>
    internal override void CancelAttack()
    {
        if (!IsAttacking)
            return;
        _timers.ForEach(timer => timer.Stop());
        IsAttacking = false;
        _onFinished?.Invoke();
    }

    /// <summary>
    /// Aims at a point, and shows where the gun will shoot if it has a guide. The next attack goes there, even if the target has moved.
    /// </summary>
    internal void Aim(Vector2 point, float duration)
    {
        if ((EMMAimGuideType)Row.AimGuideType is not (EMMAimGuideType.kStraight or EMMAimGuideType.kBounceTracing or EMMAimGuideType.kMark))
            return;
        _guide ??= GameLevel.Add(new MMAimGuide(this, duration));
        _guide.AimPosition = point;
    }

    internal void EndAim()
    {
        _guide?.Remove();
        _guide = null;
    }

    internal void ScaleDamage(float factor) => ShotDescription = [.. ShotDescription.Select(array => array.WithDamage(share => share * factor))];

    /// <summary>Replaces the gun's shots with those of the hero's add-ons. Each additional wave makes all of them weaker.</summary>
    internal void ReApplyBulletPatternAddOns(MMPlayer player)
    {
        List<ShotArray> wave = player.GetAddOn(EAddOnType.kFrontArrow) == null ? [new(0, true, [new(0, 0, 0, 100)])] : [];
        foreach (var copies in Patterns.Select(player.GetAddOns).Where(copies => copies.Count > 0))
            wave.Add(ShotArray.FromTableData(copies[0].Params[Math.Min(copies.Count, copies[0].Params.Count) - 1]));
        var repeats = player.GetAddOns(EAddOnType.kMultiShot);
        List<ShotArray> arrays = [];
        for (var i = 0; i <= repeats.Count; i++)
        {
            var delay = i == 0 ? 0 : i * repeats[0].Params[0] / 1000f;
            arrays.AddRange(wave.Select(array => array with { PreDelay = delay }));
            arrays = arrays.ConvertAll(array => array.WithDamage(share => (int)((i * -0.1f + 1) * share)));
        }
        ShotDescription = arrays;
    }

    private IEnumerable<float> AttackRoutine(int number, MMUnit? target, Action<MMUnit>? onHit)
    {
        PlayAttackAnimation(Row.Flags is [_, true, ..] ? EMMAnimation.kAttackKeeping : EMMAnimation.kAttack);
        var direction = target == null ? Vector2.UnitY : ((_guide?.AimPosition ?? target.Position) - Position).Unit();
        EndAim();
        yield return _delays.Before;
        if (Owner.CanAttack)
        {
            GameLevel.PlaySound("character_kick");
            FireBulletsTo(target, direction == Vector2.Zero ? Owner.Facing : direction, onHit);
            yield return _delays.After;
        }
        else
            _onFinished?.Invoke();
        // If the attack was cancelled, the next one may already have begun. So clear the flag only if this is still the same attack.
        IsAttacking &= number != _attackNumber;
    }

    private void FireBulletsTo(MMUnit? target, Vector2 direction, Action<MMUnit>? onHit)
    {
        var damage = Owner.GetAttackDamageFor(target) * ADMultiplier;
        var traits = Enchant(damage, new(Owner, target, HitsWith, 0, MaxRange)
        {
            BounceLifetime = BounceLifetime,
            RicochetLifetime = RicochetLifetime,
            RicochetDistance = RicochetRadius,
            PierceTarget = PierceTarget,
            KnockbackDist = KnockBackDistance,
            OnHit = onHit,
        });
        var start = Position;
        ShotArray[] arrays = [.. ShotDescription.TakeWhile(array => target != null || !array.IsTowardTarget)];
        var left = arrays.Length;
        _timers.RemoveAll(timer => timer.IsDone);
        foreach (var array in arrays)
            _timers.Add(GameLevel.After(Owner.FilterShootingPreDelay(array.PreDelay), Holder, () =>
            {
                // If the monster has been trapped in the meantime, it stops shooting.
                foreach (var shot in IsLeftBehind ? [] : array.SingleShots)
                    MMBullet.Fire(_bullet, start + direction.TurnClockwise(90) * shot.HorzOffset,
                        direction.TurnClockwise(GameLevel.Random.Between(shot.MinAgle, shot.MaxAngle)),
                        traits with { Speed = GetFilteredBulletSpeed(), Damage = (int)(damage * shot.DamagePercentage / 100) });
                if (--left == 0)
                    _onFinished?.Invoke();
            }));
    }

    private BulletTraits Enchant(float damage, BulletTraits traits)
    {
        if (Owner is not MMPlayer player)
            return traits;
        var flags = player.GetAddOn(EAddOnType.kLightningBullet) != null ? EBulletEnchant.kLightning : EBulletEnchant.kNone;
        List<MMAbnormality> effects = [];
        if (player.GetAddOn(EAddOnType.kIceBullet) is { } ice)
            Add(EBulletEnchant.kFreeze, new MMAbnormalityIce(ice.Params[1] / 1000f, ice.Params[0] / 1000f));
        if (player.GetAddOn(EAddOnType.kPoisonBullet) != null)
            Add(EBulletEnchant.kPoison, new MMAbnormalityPoison(0, (int)(damage * MMAbnormalityPoison.Share)));
        if (player.GetAddOn(EAddOnType.kComaBullet) is { } coma)
            Add(EBulletEnchant.kComa, new MMAbnormalityComaShot(coma.Ratio(0)));
        return traits with { EnchantFlags = flags, Abnormalities = effects };

        void Add(EBulletEnchant flag, MMAbnormality effect)
        {
            flags |= flag;
            effects.Add(effect);
        }
    }
}
