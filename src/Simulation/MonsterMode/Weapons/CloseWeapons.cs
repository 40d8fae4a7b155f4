/*
 * Runs two kinds of attack as routines that yield the seconds to wait. The base class's Attack
 * wraps each one, keeps IsAttacking set while it runs and calls onFinished once it runs out.
 * Damage goes through OnTryHit, so a target can still avoid it.
 */
using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>A weapon that winds up and hits the target once, if it is still near enough.</summary>
public sealed class MMWMeleeAttack(MMWeaponsTable.MMWeaponsData row, MMUnit owner) : MMWeaponComponent(row, owner)
{
    private const int PlainDamage = 10;

    private readonly (float Before, float After) _delays = (row.Times[0] / 1000f, row.Times[1] / 1000f);

    public override void StartAttack(MMUnit? target, Action? onFinished = null, Action<MMUnit>? onHit = null)
    {
        // A refused start does nothing at all, so onFinished isn't called either.
        if (!IsAttacking && Owner.CanAttack && target != null)
            Attack(Strike(target), onFinished);
    }

    private IEnumerable<float> Strike(MMUnit target)
    {
        PlayAttackAnimation();
        yield return Owner.FilterShootingPreDelay(_delays.Before);
        // Leaving here skips the hit and the recovery, but Attack still clears IsAttacking and
        // calls onFinished.
        if (!Owner.CanAttack || IsLeftBehind)
            yield break;
        GameLevel.PlaySound("bite");
        // The distance is measured after the wind-up, so a target can escape by moving away. With
        // an ADRatio of 500, an attack damage of 30 deals 15.
        if (Owner.DistanceTo(target) <= Row.Ranges[0] / 1000f)
            target.OnTryHit(CreateAttack(EAttackMethod.kWeapon, target, Row.ADRatio > 0 ? GetDamageFor(target) : PlainDamage));
        yield return _delays.After;
    }
}

/// <summary>
/// A weapon that hits all monsters round it at once. It needs no target, so it can also be used for a revival or a death.
/// </summary>
public sealed class MMWAreaShot(MMWeaponsTable.MMWeaponsData row, MMUnit owner) : MMWeaponComponent(row, owner)
{
    public override void StartAttack(MMUnit? target, Action? onFinished = null, Action<MMUnit>? onHit = null) => Attack(Strike(), onFinished);

    private IEnumerable<float> Strike()
    {
        PlayAttackAnimation();
        yield return Owner.FilterShootingPreDelay(Row.Times.Thousandths(0));
        // Ranges of 1000 and 3000 hit monsters whose centres are 1 to 3 cells away, both limits
        // included.
        var (least, most) = Row.Ranges.Length >= 2 ? (Row.Ranges.Thousandths(0), Row.Ranges.Thousandths(1)) : (0, 0);
        GameLevel.Report(new MMEffect("blast", Position, most));
        bool IsInRing(MMUnit unit) => Vector2.Distance(unit.Position, Position) is var way && way >= least && way <= most;
        foreach (var monster in FindVictims(GameLevel, EMMSide.Monsters, IsInRing))
        {
            List<MMAbnormality> effects = [];
            if (Row.Times.Thousandths(1) is not 0 and var ice)
                effects.Add(new MMAbnormalityIce(ice, ice));
            // Poison is based on the owner's damage against this monster before ADRatio is
            // applied, so the list is built anew for each one.
            if (Row.Times.Thousandths(2) is not 0 and var poison)
                effects.Add(new MMAbnormalityPoison(poison, (int)(Owner.GetAttackDamageFor(monster) * MMAbnormalityPoison.Share)));
            monster.OnTryHit(CreateAttack(EAttackMethod.kSideEffect, monster, GetDamageFor(monster)) with { Abnormalities = effects });
        }
    }
}
