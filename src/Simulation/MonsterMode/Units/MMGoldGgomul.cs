/*
 * Replaces HP with a countdown of hits. ApplyDamage pays out a share for each hit and traps the
 * monster at zero; popping the balloon then leads to Die, which pays the full amount and the loot.
 * The timer from the constructor calls ShowDieEffect directly, so a monster that leaves drops
 * nothing more.
 */
using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>
/// The gold monster. It counts hits instead of damage, and drops money at each hit. If the hero doesn't trap it in time, it leaves.
/// </summary>
public sealed class MMGoldGgomul : MMMonster
{
    public const int MonsterID = 20048;

    internal MMGoldGgomul(MMGameLevel level, MMMonsterTable.MMMonsterData row, Vector2 position) : base(level, row, position, MMMapCell.DefaultAngle)
    {
        MaxHitCount = LeftHitCount = MMConfigGeneralTable.GetInt("MMGoldGgomul:HitCount");
        level.Report(new MMMessage("MM_INGAME:MSG_GOLD_GGOMUL_APPEAR", 1));
        level.After(MMConfigGeneralTable.GetInt("MMGoldGgomul:StayTime"), this, () =>
        {
            // A monster trapped in time stays until its balloon pops.
            if (!IsInBalloon && !IsDead)
                ShowDieEffect();
        });
    }

    public int MaxHitCount { get; }

    public int LeftHitCount { get; private set; }

    private int StageVirir => GameLevel.Context.CurrentStageInfo.RedVirir;

    /// <summary>
    /// The damage amount doesn't matter, so a tick of poison also counts as one hit.
    /// </summary>
    public override void ApplyDamage(StMMDamage damage)
    {
        if (LeftHitCount < 1 || IsInBalloon || IsDead)
            return;
        GameLevel.HitGoldGgomulCount++;
        // Integer division: 105 over 10 hits drops 10 each time.
        GameLevel.LootingSystem.DropVirir(Position, StageVirir / MaxHitCount);
        ShowHit(damage);
        GameLevel.Report(new MMShake(HitShake));
        if (--LeftHitCount == 0)
            SetBalloon();
    }

    internal override void Die()
    {
        if (IsDead)
            return;
        GameLevel.LootingSystem.DropVirir(Position, StageVirir);
        GameLevel.LootingSystem.DropItemsOf(this);
        ShowDieEffect();
    }
}
