/*
 * Charges the hero's skill, limits how often it can be used and carries out its effect. MMPlayer
 * calls Update in each step, and checks IsReady before it calls Use for the skill button. Use
 * spends a charge, starts the cooldown and then starts a roll, makes the hero invincible or adds
 * an MMHaeil wave to the level. The wave item also calls Use, on a new skill without charges, so
 * Use itself must not insist on IsReady.
 */
using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>The hero's skill. Up to three uses can be saved up. The skill charges and cools down only during a fight.</summary>
public sealed class MMPlayerSkill
{
    public const int MaxCharges = 3;

    private MMPlayerSkill(MMPlayerSkillTable.MMPlayerSkillData row) => Row = row;

    public MMPlayerSkillTable.MMPlayerSkillData Row { get; }

    public MMPlayerSkillTable.ESkillType SkillType => (MMPlayerSkillTable.ESkillType)Row.SkillType;

    public int ChargeCount { get; private set; }

    /// <summary>The progress to the next use, from 0 to 1.</summary>
    public float ChargeRatio { get; private set; }

    public float Cooltime => Row.Cooltime / 1000f;

    public float CooltimeLeft { get; private set; }

    /// <summary>
    /// The exact comparison works because Update stops the countdown at 0 with Math.Max.
    /// </summary>
    public bool IsReady => ChargeCount > 0 && CooltimeLeft == 0;

    /// <summary>
    /// Returns null for a missing row or an undefined skill type, so the last branch of Use gets
    /// only defined types.
    /// </summary>
    internal static MMPlayerSkill? CreateFromTable(int skillID) =>
        MMPlayerSkillTable.GetTableRow(skillID) is { } row && Enum.IsDefined((MMPlayerSkillTable.ESkillType)row.SkillType) ? new(row) : null;

    internal void Restore(MMPlayerData data)
    {
        CooltimeLeft = data.SkillCooltimeLeft;
        ChargeCount = data.SkillChargeCount;
        ChargeRatio = data.SkillChargeRatio;
    }

    internal void Update(MMGameLevel level)
    {
        if (level.Phase != MMGameLevel.EPhase.Fighting)
            return;
        CooltimeLeft = Math.Max(0, CooltimeLeft - MMRun.StepTime);
        ChargeRatio = Math.Min(1, ChargeRatio + MMRun.StepTime / (Row.ChargeTime / 1000f));
        // With all charges saved up, the ratio still fills, but waits at 1 without adding a use.
        if (ChargeRatio < 1 || ChargeCount >= MaxCharges)
            return;
        (ChargeCount, ChargeRatio) = (ChargeCount + 1, 0);
        level.PlaySound("superskill_fullBEP");
    }

    internal void Use(MMPlayer player)
    {
        // The ratio may have been waiting at 1. Without this reset, the next Update in a fight
        // would give the spent charge straight back.
        if (ChargeCount == MaxCharges)
            ChargeRatio = 0;
        (ChargeCount, CooltimeLeft) = (Math.Max(0, ChargeCount - 1), Cooltime);
        var (level, values) = (player.GameLevel, Row.Parameters);
        level.PlaySound(Row.CastingSound);
        if (SkillType == MMPlayerSkillTable.ESkillType.kRoll)
            level.Start(Roll(player, values.Thousandths(0), values.Thousandths(1)), player);
        else if (SkillType == MMPlayerSkillTable.ESkillType.kInvincible)
            player.AddAbnormality(new(EAbnormalityType.kInvincible, values.Thousandths(0)));
        else
            level.Add(new MMHaeil(player, values.Thousandths(0), values.Thousandths(1), values.Thousandths(2)));
    }

    private static IEnumerable<float> Roll(MMPlayer player, float seconds, float distance)
    {
        var (direction, steps) = (player.Facing, MMRun.ToSteps(seconds));
        // Also keeps the division by steps below from dividing by zero.
        if (steps == 0)
            yield break;
        // This stops Control from walking the hero, and from halting them too, because CanAttack
        // is false as well.
        player.AddAbnormality(new(EAbnormalityType.kUncontrollable, seconds));
        player.AddAbnormality(new(EAbnormalityType.kUntouchable, seconds));
        // Set the default animation first. Otherwise the hero would change from walking to standing when the player releases the
        // stick, and that would stop the roll.
        player.SetDefaultAnimation(EMMAnimation.kStand, playsNow: false);
        player.PlayAnimation(EMMAnimation.kRollingForward);
        for (var i = 0; i < steps && player.IsAlive; i++)
        {
            // A distance of 3 cells in 15 steps moves the hero 0.2 cells a step. Way lost at a
            // wall isn't made up for.
            player.MovePosition(player.Position + direction * distance / steps);
            yield return MMRoutine.NextStep;
        }
    }
}

/// <summary>A wave as high as the board. It crosses the board from left to right, and hits each monster once.</summary>
public sealed class MMHaeil(MMPlayer player, float speed, float damageScale, float knockBackDistance)
    : MMThing(player.GameLevel, new(0, player.GameLevel.Board.Height * 0.5f))
{
    private const float HalfWidth = 0.5f;

    /// <summary>
    /// Monsters already tried. The wave overlaps a monster for several steps, so without this list
    /// it would hit again in each.
    /// </summary>
    private readonly List<MMMonster> _struck = [];

    /// <summary>
    /// In seconds: a board 12 cells wide at speed 6 takes 2. Without speed it is 0, and the first
    /// Update removes the wave.
    /// </summary>
    public float Duration => speed > 0 ? GameLevel.Board.Width / speed : 0;

    internal override void Update()
    {
        // Must come before the division by Duration, which may be 0.
        if (Age >= Duration)
        {
            Remove();
            return;
        }
        // The easing makes the wave slow at both edges and fast in the middle, so speed is only
        // its average.
        Position = Position with { X = JOVEasing.Filter01(EJOVEasingType.kQuadraticInOut, Age / Duration) * GameLevel.Board.Width };
        var damage = Math.Max(0, (int)MathF.Floor(player.BaseAD * damageScale));
        // Loops over a copy, because a hit may change the list of monsters, which would break the
        // loop.
        foreach (var monster in GameLevel.Monsters.ToArray())
            if (Math.Abs(monster.Position.X - Position.X) <= HalfWidth + monster.HitBoxRadius && !_struck.Contains(monster))
            {
                // Noted whatever OnTryHit returns, so a monster that can't be hit now gets no
                // second try from this wave.
                _struck.Add(monster);
                monster.OnTryHit(new(EAttackMethod.kSideEffect, player, damage) { AttackDirection = Vector2.UnitX, KnockBackDistance = knockBackDistance });
            }
    }
}
