/*
 * Turns the attacking kinds of add-on, and some for speed and experience, into effects on the hero
 * or the gun. ApplyLastingEffect asks GetOffence first and runs the action that it returns; null
 * passes the add-on on to GetDefence. The local functions at the end of GetOffence build the
 * common shapes: damage filters, changes to the gun and reactions to a hit. Filters stay
 * registered and are evaluated later, so they read the time, the target and the hero's health as
 * these are then.
 */
using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

// The add-ons that make the hero hit harder, faster or in other ways.
public sealed partial class MMAddOn
{
    private Action? GetOffence(MMPlayer player)
    {
        // Captured anew at each application. The count serves kPeriodicAdditionalDamage and counts
        // calls of its filter: with parameters 3 and 20, calls 3, 6 and 9 give 20 and the others
        // 0.
        var (level, start, count) = (player.GameLevel, player.GameLevel.Time, 0);
        // The boost of kExpBoost happens inside the text of its log record, so removing the record
        // would remove the boost. kCritBoost divides integers: 55 adds 5. kStayAttackBoost counts
        // from the last move, or from the start if that is later: with 100 and 500, standing for
        // 2.5 seconds turns 42 damage into 10 extra, and the share stops growing at 0.5.
        return AddOnType switch
        {
            EAddOnType.kAttackBoost => Attack((_, _) => Params[0]),
            EAddOnType.kAttackSpeedBoost => () => player.AttackSpeedFilters.Add(_ => Ratio(0)),
            EAddOnType.kCritBoost => () => player.CritPercent += Params[0] / 10,
            EAddOnType.kSpeedBoost => () => player.MoveSpeedFilters.Add(speed => speed * Ratio(0)),
            EAddOnType.kShortRangeAttackBoost => Attack((damage, target) => ByRange(damage, 1 - Farness(target))),
            EAddOnType.kLongRangeAttackBoost => Attack((damage, target) => ByRange(damage, Farness(target))),
            EAddOnType.kStayAttackBoost =>
                Attack((damage, _) => Floor(Math.Min(Ratio(1), (level.Time - Math.Max(start, player.LastMovedTime)) * Ratio(0)) * damage)),
            EAddOnType.kAdditionalBaseAttackSpeed => () => player.BaseAttackSpeed += Ratio(0),
            EAddOnType.kAdditionalFixedDamageForMeleeAttackMonster => Against(IsMelee),
            EAddOnType.kAdditionalFixedDamageForRangedAttackMonster => Against(IsRanged),
            EAddOnType.kAdditionalFixedDamageForGroundWalkingMonster => Against(IsWalking),
            EAddOnType.kAdditionalFixedDamageForFlyingMonster => Against(IsFlying),
            EAddOnType.kPeriodicAdditionalDamage => Attack((_, _) => Params[0] != 0 && ++count % Params[0] == 0 ? Params[1] : 0),
            EAddOnType.kStartingTimeAttackBoost => Attack((damage, _) => Floor(AtFirst(damage))),
            EAddOnType.kStartingTimeAttackSpeedBoost => () => player.AttackSpeedFilters.Add(AtFirst),
            EAddOnType.kStartingTimeMoveSpeedBoost => () => player.MoveSpeedFilters.Add(AtFirst),
            EAddOnType.kSpeedBoostByPlayerAttack => () => SpeedUpByAttack(player),
            EAddOnType.kDeathStrugglingAttackBoost => Attack((damage, _) => Floor(damage * player.Health.Lost)),
            EAddOnType.kDeathStrugglingAttackSpeedBoost => () => player.AttackSpeedFilters.Add(speed => speed * player.Health.Lost),
            EAddOnType.kBounceWall => Gun(gun => gun.BounceLifetime = Params[0]),
            EAddOnType.kPierce => Gun(gun => gun.PierceTarget = true),
            EAddOnType.kRicochet => Gun(gun => (gun.RicochetLifetime, gun.RicochetRadius) = (Params[0], Params[1] / 1000f)),
            EAddOnType.kExpBoost => () => level.Report(new MMLogged($"[MM][DBG] Exp boosted now {player.ExpBoost += Ratio(0)}")),
            EAddOnType.kFuseArrow => () => level.Every(Ratio(1), player, () => FireFuseArrow(player)),
            EAddOnType.kCriticalDamageBoost => () => player.CriticalDamageFilters.Add(damage => Floor(damage * Ratio(0))),
            EAddOnType.kReduceShootingPreDelay => () => player.ShootingPreDelayFilters.Add(delay => -Ratio(0) * delay),
            EAddOnType.kAdditionalKnockBack => () => player.KnockBackVectorFilters.Add(distance => Ratio(0) * distance),
            EAddOnType.kRandomCriticalDamageBoost => IfLucky(level, () => player.CriticalDamageFilters.Add(damage => Floor(damage * Ratio(1)))),
            EAddOnType.kFinalShotKnockBack => OnHit(isBeaten: true, monster => ThrowBack(player, monster)),
            EAddOnType.kStunAttack => OnHit(isBeaten: false, monster => monster.ActiveStunAttackEffect(Ratio(0), Params[1] == 1, Params[2], Params[3])),
            EAddOnType.kAerialAttack => OnHit(isBeaten: false, monster => monster.SetAerialAttackEffect(Ratio(0), Ratio(1), Params[2])),
            >= EAddOnType.kMultiShot and <= EAddOnType.kSideArrow => Gun(gun => gun.ReApplyBulletPatternAddOns(player)),
            _ => null,
        };

        Action Attack(Func<float, MMUnit?, int> filter) => () => player.AttackDamageFilters.Add(filter);
        Action Against(Predicate<MMUnit?> isMeant) => Attack((_, target) => isMeant(target) ? Params[0] : 0);
        // The weapon is checked when the effect is built. Without a bullet gun this is null, and
        // as GetDefence and GetHindrance don't know these kinds either, nothing happens.
        Action? Gun(Action<MMWBulletGun> change) => player.Weapon is MMWBulletGun gun ? () => change(gun) : null;
        // With parameters 10000 and 250, a value of 42 gives 10.5 during the first 10 seconds
        // after the start, and 0 afterwards.
        float AtFirst(float value) => level.Time <= start + Ratio(0) ? Ratio(1) * value : 0;
        // Goes from 0, close, to 1, at the distance in the third parameter or beyond: with 8000, a
        // target 2 away gives 0.25. No target counts as close, so the short-range boost then uses
        // its full second ratio.
        float Farness(MMUnit? target) => target == null || Params[2] == 0 ? 0 : Math.Clamp(player.DistanceTo(target) / Ratio(2), 0, 1);
        // Moves from the first ratio at part 0 to the second at part 1. With 100 and 500, part
        // 0.25 gives a ratio of 0.2, and 42 damage becomes 8 extra.
        int ByRange(float damage, float part) => Floor((Ratio(0) + (Ratio(1) - Ratio(0)) * part) * damage);

        Action OnHit(bool isBeaten, Action<MMMonster> act) => () => player.OnAttackHit += target =>
        {
            // Reads as (HP == 0) == isBeaten: true picks only monsters that the hit has brought to
            // 0 HP, false only those with HP left.
            if (target is MMMonster monster && monster.HP == 0 == isBeaten)
                act(monster);
        };
    }

    private static bool IsMelee(MMUnit? unit) => unit is MMMonster { IsGone: false, AttackType: EMMMonsterAttackType.kMelee };

    /// <summary>
    /// Null and monsters that are gone don't match. GetDefence uses these checks too, so damage
    /// from a monster that has already gone isn't reduced by its kind.
    /// </summary>
    private static bool IsRanged(MMUnit? unit) => unit is MMMonster { IsGone: false, AttackType: EMMMonsterAttackType.kRanged };

    private static bool IsWalking(MMUnit? unit) => unit is MMMonster { IsGone: false, MovementType: EMMMonsterMovementType.kGround };

    private static bool IsFlying(MMUnit? unit) => unit is MMMonster { IsGone: false, MovementType: EMMMonsterMovementType.kFlying };

    private void SpeedUpByAttack(MMPlayer player)
    {
        var isActivated = false;
        // Once luck has struck, the boost lasts as long as the filter, and the short circuit makes
        // no more random draws.
        player.OnAttack += () => isActivated = isActivated || player.GameLevel.Random.Chance(Ratio(0));
        player.MoveSpeedFilters.Add(speed => isActivated ? Ratio(1) * speed : 0);
    }

    private void FireFuseArrow(MMPlayer player)
    {
        // MinBy gives null when no trapped monster is near enough, and then no arrow is fired.
        var trapped = player.GameLevel.Monsters.Where(monster => monster.IsInBalloon && player.DistanceTo(monster) < Ratio(2)).MinBy(player.DistanceTo);
        // A hero exactly on the monster has no direction to shoot in, and an unknown bullet row
        // gives nothing to fire.
        if (trapped != null && player.DirectionTo(trapped) != Vector2.Zero && MMBulletsTable.GetTableRow(Params[0]) is { } arrow)
            MMBullet.Fire(arrow, player.Position, player.DirectionTo(trapped), new(player, trapped, EMMSide.None, Ratio(3), Ratio(2)));
    }

    /// <summary>Knocks the monster back. If it is one of the last monsters of the stage, this happens in slow motion.</summary>
    private void ThrowBack(MMPlayer player, MMMonster monster)
    {
        var isAmongLast = player.GameLevel.Monsters.Count(other => !other.IsDead) <= Params[2];
        monster.KnockBackProcedurally(player.DirectionTo(monster) * Ratio(0), Ratio(1), isAmongLast ? Ratio(3) : null);
    }
}
