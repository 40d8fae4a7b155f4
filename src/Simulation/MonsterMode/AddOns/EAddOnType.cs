/*
 * Numbers the kinds of add-on as the add-on table does: MMAddOn casts the Type of a row to this
 * enum, and Create returns null for a number that has no name here.
 */
namespace Kiv.Simulation.MonsterMode;

public enum EAddOnType
{
    /// <summary>
    /// Names without a number count on from the one before, so kAttackSpeedBoost is 102. A name put
    /// in the middle would shift the later ones away from their table rows.
    /// </summary>
    kAttackBoost = 101, kAttackSpeedBoost, kCritBoost, kSpeedBoost, kShortRangeAttackBoost, kLongRangeAttackBoost, kStayAttackBoost,
    kAdditionalBaseAttackDamage, kAdditionalBaseAttackSpeed, kAdditionalFixedDamageForMeleeAttackMonster, kAdditionalFixedDamageForRangedAttackMonster,
    kAdditionalFixedDamageForGroundWalkingMonster, kAdditionalFixedDamageForFlyingMonster, kPeriodicAdditionalDamage, kStartingTimeAttackBoost,
    kStartingTimeAttackSpeedBoost, kStartingTimeMoveSpeedBoost, kSpeedBoostByPlayerAttack,

    kHealthBoost = 201, kHeal, kVampire, kHealBoost, kDeathStrugglingAttackBoost, kDeathStrugglingAttackSpeedBoost, kDeathStrugglingDodgeBoost,
    kDeathStrugglingHealBoost, kAdditionalMaximumHitPoint, kAdditionalHeal, kFixedHealVampire, kHealAtAchievedGameFinished, kHealByMonsterKilled,

    kPoisonBullet = 301, kIceBullet, kLightningBullet, kBounceWall, kPierce, kRicochet, kComaBullet,

    kExpBoost = 401, kInvincible,
    kThroughWater = 405, kThroughBlock, kReviveTicket, kFuseArrow, kAdditionalDodge, kOrbitalShield, kCriticalDamageBoost, kReduceShootingPreDelay,
    kReactiveDamage, kAdditionalKnockBack, kRandomCriticalDamageBoost, kRandomAdditionalDodge, kDeathStrugglingInvincible, kReactiveKnockBack,
    kRandomSmokeGrenade, kMonsterMissileReactiveExplosion, kFinalShotKnockBack, kStunAttack, kAerialAttack,

    kShotOnDeath = 503,
    kMonsterMissileJammer = 505, kRandomAdditionalMonsterPreAttackDelay, kRandomMonsterAttackDamageDeboost, kRandomMonsterMoveSpeedDeboost,
    kRandomPoisoningMonster,

    /// <summary>
    /// GetOffence treats the whole range from kMultiShot to kSideArrow, 601 to 605, as bullet
    /// patterns, so a name inserted between them would be handled as one too.
    /// </summary>
    kMultiShot = 601, kFrontArrow, kDigonalArrow, kRearArrow, kSideArrow,

    kReduceDamage = 701, kRandomReduceDamage, kReduceDamageProcedurally, kReduceDamageFromMeleeAttackMonster, kReduceDamageFromRangedAttackMonster,
    kReduceDamageFromGroundWalkingMonster, kReduceDamageFromFlyingMonster, kReduceDamageFromBodyCollision,
}
