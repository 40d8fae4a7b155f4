namespace Kiv.Client.Match;

/// <summary>The numbers by which the tables name the parts of the interface over a match.</summary>
public enum EGameUISystemType
{
    kInvalid = 0,
    kCalledGame = 1,
    kFeverMode = 2,
    kChat = 3,
    kObserver = 4,
    kGoalNavigation = 5,
    kMagneticHurt = 6,
    kGoalLog = 7,
    kRevivalWaitingUsers = 8,
    kMyRankPanel = 9,
    kFlagNavigation = 10,
    kTimer = 11,
    kPlayerNavigation = 12,
    kRankingBoard = 13,
    kKillLog = 14,
    kMagneticProgress = 15,
    kChangedSkillTooltip = 16,
    kFinalDeath = 17,
    kZorevuroFinalDeath = 18,
    kAliveUserCount = 19,
    kFlagScoreboard = 20,
    kDeathmatchScoreboard = 21,
    kRevivalScoreboard = 22,
    kManduScoreboard = 23,
    kHonorInfo = 24,
    kMinimap = 25,
    kCenterMap = 26,
    kScoringResult = 27,
    kBeginnerTips = 28,
    kVaccineNavigation = 29,
    kNonInfecteeNavigation = 30,
    kMyScorePanel = 31,
    kEscapeSuccessUI = 32,
    kCloverResult = 33,
}

/// <summary>
/// Marks the <see cref="GameUISystem"/> that is created for table rows of this type. The class needs a constructor without parameters.
/// </summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class HudSystemAttribute(EGameUISystemType type) : Attribute
{
    public EGameUISystemType Type => type;
}
