namespace Kiv.Tables.Match;

public enum EIngameItemEffectType
{
    kNone = 0,
    kIncreaseSpeed = 1,
    kIncreaseBubblePower = 2,
    kIncreaseBubbleCount = 3,
    kEnableBubbleThrow = 4,
    kEnableBubbleKick = 5,
    kSuperSkillCooltimeSmallDrink = 6,
    kSuperSkillCooltimeLargeDrink = 7,
    kUltraBubble = 8,
    kRedDevil = 9,
    kSuperman = 10,
    kGhostCape = 11,
    kNormalSkillCooltimeSmallDrink = 12,
    kNormalSkillCooltimeLargeDrink = 13,
    kCaptureFlag = 14,
    kInvokeSkillEffect = 15,
    kSomethingRide = 90,
    kChangeSuperSkill = 100,
    kRandomChangeSuperSkill = 101,
    kAcquiredItem = 150,
    kMax = 151,
}
