/*
 * Names the numbers that describe skills: their type and class, when they can start, whom and
 * which cells they reach, and how buffs, abilities and camera shakes are classified. Table rows
 * hold such values as plain ints, as ClassType and ShakeType do, so changing a number here gives
 * existing data another meaning. Where kMax exists, it is one above the highest named value and
 * marks the end of the range. Some enums have gaps, so a number below kMax isn't necessarily
 * defined.
 */
namespace Kiv.Tables.Skills;

public enum ESkillType
{
    kNone = 0,
    kAssault = 1,
    kDefend = 2,
    kDisturb = 3,
    kInstall = 4,
    kDistinct = 5,
    kMax = 6,
}

/// <summary>
/// GetSkillClassType converts only 1 to 6 and returns kNone for other numbers, so a class added
/// after kPetSkill also needs a wider range there.
/// </summary>
public enum ESkillClassType
{
    kNone = 0,
    kSuperSkill = 1,
    kNormalSkill = 2,
    kCharacterSkill = 3,
    kVehicleSkill = 4,
    kInstalledObjectSkill = 5,
    kPetSkill = 6,
    kMax = 7,
}

public enum ESkillActiveType
{
    kNone = 0,
    kActive = 1,
    kPassive = 2,
    kMax = 3,
}

public enum ESkillConditionType
{
    /// <summary>
    /// An unset value is 0, which is kNoneCondition, so kInvalid has to be assigned explicitly.
    /// </summary>
    kInvalid = -1,
    kNoneCondition = 0,
    kSelfInBubble = 1,
    kSelfDead = 2,
    kMyTeamInBubble = 3,
    kMyTeamDead = 4,
    kNoCheck = 5,
    kCheckCanJump = 6,
    kCheckInstallable = 7,
    kCheckInstalledSpecificObject = 8,
    kSeperateForPassive = 100,
    kStartWhenMatch = 101,
    kMax = 102,
}

public enum EPassiveSkillConditionType
{
    kNone = 0,
    kGameStart = 1,
    kSelfBubbled = 2,
    kEnemyBubbled = 3,
    kTakeItem = 4,
    kBlockDestroyCount = 5,
    kPutBubbleCount = 6,
    kUseNormalSkillCount = 7,
    kUseSuperSkillCount = 8,
    kKickBubbleCount = 9,
    kThrowBubbleCount = 10,
    kTakeVehicle = 11,
    kRemoveVehicle = 12,
    kRevive = 13,
    kSaveAlly = 14,
    kKillEnemy = 15,
    kEscapeInBalloon = 16,
    kKilledAlly = 17,
    kBlockToMove = 18,
    kDead = 19,
    kHitWaterAndNotBubbled = 20,
    kSaveAllyByBody = 21,
    kMax = 22,
}

public enum ETargetType
{
    kNone = 0,
    kSelfPos = 1,
    kRandomMyTeamPos = 2,
    kRandomOtherTeamPos = 3,
    kSelectedPos = 4,
    kMax = 5,
}

/// <summary>
/// 0 is already a real condition here, so an unset value means kDestroyable rather than none.
/// </summary>
public enum ETargetCorrectionCondition
{
    kDestroyable = 0,
    kMovable = 1,
    kInstallable = 2,
}

public enum EScopeType
{
    kNone = 0,
    kCross = 1,
    kSquare = 2,
    kDiamond = 3,
    kForward = 4,
    kHorizontal = 5,
    kVertical = 6,
    kSelf = 7,
    kBandage = 8,
    kFourWay = 9,
    /// <summary>
    /// 10 has no name, so this number must stay written out; without it, the value would become 10
    /// and stop matching stored 11s.
    /// </summary>
    kForwardWithCenter = 11,
    kMax = 12,
}

public enum EScopeFilterType
{
    kDefault = 0,
    kDropBeyondSpecificSkillObject = 1,
}

public enum ESkillMoveToTargetType
{
    kNone = 0,
    kTeleport = 1,
    kDrop = 2,
    kSpring = 3,
    kMoveToCurrentCenterPos = 1001,
    kMax = 1002,
}

public enum ESkillEnemyType
{
    kNone = 0,
    kSelf = 1,
    kTeamWithoutSelf = 2,
    kOtherTeam = 3,
    kAll = 4,
    kObject = 5,
    kAllScope = 6,
    kOtherTeam_NoPolymorph = 7,
    kLastSavePlayer = 8,
    kClosestOtherTeamOne = 9,
    kOtherTeamNoInBubble = 10,
    kAllNoInBubble = 11,
    kSelfNoCheckInvincble = 101,
    kMax = 102,
}

public enum EObjectDirections
{
    kNone = 0,
    kForward = 1,
    kBack = 2,
    kLeft = 3,
    kRight = 4,
    kAwayFromCaster = 5,
    kMax = 6,
}

public enum EBuffGroupType
{
    kNone = 0,
    kGroup1 = 1,
    kGroup2 = 2,
}

public enum EBuffGoodness
{
    /// <summary>
    /// The numbers are no scale from bad to good: kNeutral, at 0, is below kBad.
    /// </summary>
    kNeutral = 0,
    kBad = 1,
    kGood = 2,
}

public enum ECoreAbilityType
{
    kNone = 0,
    kNormalSkillCooltimeRatio = 1,
    kSuperskillCooltimeRatio = 2,
    kInBalloonDuratinRatio = 3,
    kInBalloonMoveSpeedRatio = 4,
    kMyBuffDurationRatio = 5,
    kOtherBuffDurationRatio = 6,
    kItemDurationRatio = 7,
    kSaveBonusTimeDurationRatio = 8,
    kNormalSkillBuffDurationRatio = 9,
    kSuperskillBuffDurationRatio = 10,
    kReviveWaitDurationRatio = 11,
    kBubbleRangeDurationRatio = 12,
    /// <summary>
    /// This and the next four don't follow the order of ESkillType: kInstall is 4 and its ratio 17,
    /// while kDistinct is 5 and its ratio 16. Adding 12 to a skill type would therefore swap those
    /// two.
    /// </summary>
    kAssaultSkillCooltimeRatio = 13,
    kDefendSkillCooltimeRatio = 14,
    kDisturbSkillCooltimeRatio = 15,
    kDistinctSkillCooltimeRatio = 16,
    kInstallSkillCooltimeRatio = 17,
}

/// <summary>Who sees the cells that a skill will hit.</summary>
public enum EWarningType { kNobody, kTeam, kCasterAndRivals, kEverybody, kCaster }

/// <summary>The directions in which the camera shakes: all, up and down, left and right, or where the player looks.</summary>
public enum ECameraShakeType { kNone, kAllDirection, kVertical, kHorizontal, kPlayerDirection }

/// <summary>How well a player can be seen: in the open, in a bush with team-mates, hidden, or popped.</summary>
public enum ETransparentState { kOpaque, kInBushVisible, kInBushHidden, kDead }
