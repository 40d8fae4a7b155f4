/*
 * Turns the protective kinds of add-on into effects on the hero. ApplyLastingEffect calls
 * GetDefence only when GetOffence has returned null, and then runs the action that it gets. Many
 * of these actions only register handlers or filters, which do their work later, when the hero is
 * hit, attacks or kills. What a handler must remember lives in captured locals, so it starts
 * afresh whenever the effect is applied again.
 */
using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

// The add-ons that protect the hero, or strike back after a hit.
public sealed partial class MMAddOn
{
    private const float FirstInvincibilityDelay = 3;
    private const int MostShields = 32;

    /// <summary>
    /// Builds the effect without running it. Null means that the kind isn't handled here, and lets
    /// ApplyLastingEffect go on to GetHindrance.
    /// </summary>
    private Action? GetDefence(MMPlayer player)
    {
        // The count belongs to kReduceDamageProcedurally and grows with each call of its filter.
        // With parameters 50 and 200 the filter gives 0.05, 0.1, 0.15, and from then on 0.2.
        var (level, health, count) = (player.GameLevel, player.Health, 0);
        // Where IfLucky wraps the whole effect, luck is tried once, when the effect is applied.
        // For kRandomSmokeGrenade it is the handler itself, so luck is tried at every attack.
        return AddOnType switch
        {
            EAddOnType.kVampire => () => player.OnAttackeeKilled += () => health.NoBoostHeal(Floor(health.MaxHP * Ratio(0))),
            EAddOnType.kFixedHealVampire => () => player.OnAttackeeKilled += () => health.NoBoostHeal(Math.Max(0, Params[0])),
            EAddOnType.kHealByMonsterKilled => () => player.OnAttackeeKilled += () => health.Heal(Params[0]),
            EAddOnType.kHealAtAchievedGameFinished => () => level.OnStageCleared += () => HealIfDeserved(player),
            EAddOnType.kDeathStrugglingDodgeBoost => () => player.DodgeFilters.Add(dodge => dodge * health.Lost),
            EAddOnType.kAdditionalDodge => () => player.DodgeFilters.Add(_ => Ratio(0)),
            EAddOnType.kRandomAdditionalDodge => IfLucky(level, () => player.DodgeFilters.Add(_ => Ratio(1))),
            EAddOnType.kInvincible => () => level.Start(RepeatInvincibility(player), player),
            EAddOnType.kDeathStrugglingInvincible => () => ProtectOnce(player),
            EAddOnType.kThroughWater => () => player.Passage |= EMMPassage.Water,
            EAddOnType.kThroughBlock => () => player.Passage |= EMMPassage.Blocks,
            EAddOnType.kOrbitalShield => () => AddShields(player),
            EAddOnType.kRandomSmokeGrenade => () => player.OnAttack += IfLucky(level, () => level.Add(new MMSmokeCloud(player, this, Ratio(1) / 2, Ratio(2)))),
            EAddOnType.kReactiveDamage => () => player.OnDamage += hurt => hurt.Attacker?.OnTryHit(new(EAttackMethod.kSideEffect, null, Params[0])),
            EAddOnType.kReactiveKnockBack => () => player.OnDamage += hurt => PushAway(player, hurt.Attacker as MMMonster),
            EAddOnType.kMonsterMissileReactiveExplosion => () => player.OnDamage += hurt => ExplodeAfterBullet(player, hurt),
            EAddOnType.kReduceDamage => Reduce(_ => true),
            EAddOnType.kRandomReduceDamage => IfLucky(level, () => player.DamageFilters.Add(_ => Ratio(1))),
            EAddOnType.kReduceDamageProcedurally => () => player.DamageFilters.Add(_ => Math.Min(Ratio(1), Ratio(0) * ++count)),
            EAddOnType.kReduceDamageFromMeleeAttackMonster => Reduce(attack => IsMelee(attack.Attacker)),
            EAddOnType.kReduceDamageFromRangedAttackMonster => Reduce(attack => IsRanged(attack.Attacker)),
            EAddOnType.kReduceDamageFromGroundWalkingMonster => Reduce(attack => IsWalking(attack.Attacker)),
            EAddOnType.kReduceDamageFromFlyingMonster => Reduce(attack => IsFlying(attack.Attacker)),
            EAddOnType.kReduceDamageFromBodyCollision => Reduce(attack => attack.AttackMethod == EAttackMethod.kBodyCollision),
            _ => null,
        };

        Action Reduce(Predicate<StMMAttack> isMeant) => () => player.DamageFilters.Add(attack => isMeant(attack) ? Ratio(0) : 0);
    }

    private void HealIfDeserved(MMPlayer player)
    {
        if (player is { IsAlive: true, KilledCountByThisInstance: > 0 })
            player.Health.Heal(Params[0]);
    }

    private IEnumerable<float> RepeatInvincibility(MMPlayer player)
    {
        yield return FirstInvincibilityDelay;
        // The second parameter is the pause from one start to the next, in thousandths: 10000
        // yields 3, then 10 again and again. Without a positive pause the loop would never let
        // time pass, so it isn't entered.
        while (Params[1] > 0)
        {
            player.AddAbnormality(new(EAbnormalityType.kInvincible, Ratio(0)));
            yield return Ratio(1);
        }
    }

    private void ProtectOnce(MMPlayer player)
    {
        var isSpent = false;
        player.OnDamage += _ => Watch();
        // The hero may already be weak enough when the effect is applied, so this doesn't wait for
        // the first hit.
        Watch();

        void Watch()
        {
            // The cast keeps the division from being one of integers. With a parameter of 300, a
            // hero with 29 of 100 HP is protected, and one with 31 is not.
            if (isSpent || (float)player.HP / player.MaxHP > Ratio(0))
                return;
            isSpent = true;
            player.AddAbnormality(new(EAbnormalityType.kInvincible, Ratio(1)));
        }
    }

    private void AddShields(MMPlayer player)
    {
        // At least one shield keeps the division below from failing. Three shields start at 120,
        // 240 and 360 degrees. The second parameter is the time of a full turn in milliseconds:
        // 2000 gives 180 degrees per second.
        var count = Math.Clamp(Params[0], 1, MostShields);
        for (var k = 1; k <= count; k++)
            player.GameLevel.Add(new MMOrbitShield(player, this, 360f / count * k, 1000f / Math.Max(1, Params[1]) * 360));
    }

    private void PushAway(MMPlayer player, MMMonster? attacker) => attacker?.KnockBack(player.DirectionTo(attacker) * Ratio(0));

    private void ExplodeAfterBullet(MMPlayer player, StMMDamage hurt)
    {
        // The constructor of the explosion already hits the monsters in its radius, so adding it
        // is all that is needed.
        if (hurt.AttackMethod == EAttackMethod.kBullet)
            player.GameLevel.Add(new MMReactiveExplosion(player, this, Ratio(0), Params[1]));
    }
}
