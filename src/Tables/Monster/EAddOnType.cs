/*
 * Numbers the kinds of add-on; the column Type of MMAddOnTable holds these numbers. Only a few
 * names have a written value, and the others count up from the one before, so their order is part
 * of the data format. A name put in the middle of a block would shift the names after it, up to
 * the next written value, and rows would then mean another kind.
 */
namespace Kiv.Tables.Monster;

public enum EAddOnType
{
    kAttackBoost = 101, kAttackSpeedBoost, kCritBoost, kSpeedBoost, kShortRangeAttackBoost, kLongRangeAttackBoost, kStayAttackBoost,
    kAdditionalBaseAttackDamage, kAdditionalBaseAttackSpeed, kAdditionalFixedDamageForMeleeAttackMonster, kAdditionalFixedDamageForRangedAttackMonster,
    kAdditionalFixedDamageForGroundWalkingMonster, kAdditionalFixedDamageForFlyingMonster, kPeriodicAdditionalDamage, kStartingTimeAttackBoost,
    kStartingTimeAttackSpeedBoost, kStartingTimeMoveSpeedBoost, kSpeedBoostByPlayerAttack,

    kHealthBoost = 201, kHeal, kVampire, kHealBoost, kDeathStrugglingAttackBoost, kDeathStrugglingAttackSpeedBoost, kDeathStrugglingDodgeBoost,
    kDeathStrugglingHealBoost, kAdditionalMaximumHitPoint, kAdditionalHeal, kFixedHealVampire, kHealAtAchievedGameFinished, kHealByMonsterKilled,

    kPoisonBullet = 301, kIceBullet, kLightningBullet, kBounceWall, kPierce, kRicochet, kComaBullet,

    // kSlowEnemyProjectile, kDodgeChance and kInstantDeath have no effect yet: a row of these kinds gives the player nothing.
    kExpBoost = 401, kInvincible, kSlowEnemyProjectile, kDodgeChance,
    /// <summary>
    /// The count goes on from kExpBoost = 401, so kThroughWater is 405 and kAerialAttack is 423.
    /// The names above that have no effect must stay, as they take up 403 and 404.
    /// </summary>
    kThroughWater, kThroughBlock, kReviveTicket, kFuseArrow, kAdditionalDodge, kOrbitalShield, kCriticalDamageBoost, kReduceShootingPreDelay,
    kReactiveDamage, kAdditionalKnockBack, kRandomCriticalDamageBoost, kRandomAdditionalDodge, kDeathStrugglingInvincible, kReactiveKnockBack,
    kRandomSmokeGrenade, kMonsterMissileReactiveExplosion, kFinalShotKnockBack, kStunAttack, kAerialAttack,

    kInstantDeath = 501,
    /// <summary>
    /// 502 and 504 have no name. Without the written values here and on the next line, kShotOnDeath
    /// would become 502 and the rest of the block would move down too.
    /// </summary>
    kShotOnDeath = 503,
    kMonsterMissileJammer = 505, kRandomAdditionalMonsterPreAttackDelay, kRandomMonsterAttackDamageDeboost, kRandomMonsterMoveSpeedDeboost,
    kRandomPoisoningMonster,

    kMultiShot = 601, kFrontArrow, kDigonalArrow, kRearArrow, kSideArrow,

    kReduceDamage = 701, kRandomReduceDamage, kReduceDamageProcedurally, kReduceDamageFromMeleeAttackMonster, kReduceDamageFromRangedAttackMonster,
    kReduceDamageFromGroundWalkingMonster, kReduceDamageFromFlyingMonster, kReduceDamageFromBodyCollision,
}
