/*
 * Gives names to the numbers that describe a match: its mode and rules, who fills a slot, and why
 * a score, position or HP changed. Protobuf writes an enum as its number, so the number is the
 * contract with the other side, while a member's place in the list means nothing. Some enums have
 * no member for 0, so their default value has no name. Replies.Create fills a required enum field
 * with the smallest defined value instead, for example GR_STANDARD for a GameRule.
 */
namespace Kiv.Protocol;

/// <summary>
/// The members aren't in the order of their numbers, so check the whole list for a clash before
/// adding one. The hundreds don't give the GameRule: GM_CLOVER is 301, but GR_CLOVER is 2.
/// </summary>
public enum GameMode
{
    GM_INVALID = 0,
    GM_STANDARD = 101,
    GM_STANDARD_LADDER = 104,
    GM_AI_EASY = 201,
    GM_AI_EASY_1V1 = 202,
    GM_AI_NORMAL = 203,
    GM_AI_NORMAL_1V1 = 204,
    GM_AI_HARD = 205,
    GM_AI_HARD_1V1 = 206,
    GM_CLOVER = 301,
    GM_ZOREVURO = 308,
    GM_WORM = 309,
    GM_FLAG = 403,
    GM_ZOREVURO_COOP = 701,
    GM_JUGGERNAUT = 801,
    GM_CLASSIC = 901,
    GM_SCORING_INDIV = 1001,
    GM_SCORING_TEAM = 1002,
    GM_AI_REZOZERO = 1101,
    GM_STANDARD_CUSTOM = 103,
    GM_DEATHMATCH_CUSTOM = 106,
    GM_CLOVER_CUSTOM = 302,
    GM_FLAG_CUSTOM = 404,
    GM_ZOREVURO_CUSTOM = 502,
    GM_SURVIVAL_INDIV_CUSTOM = 603,
    GM_SURVIVAL_TEAM_CUSTOM = 604,
    GM_JUGGERNAUT_CUSTOM = 802,
    GM_21_RANDOM_MODE = 999,
    GM_21_REVIVAL_MODE = 2000,
    GM_21_SURVIVAL_MODE = 2100,
    GM_21_CASUAL_MODE = 2200,
    GM_21_EXPERIMENTAL_MODE = 2300,
    GM_21_STANDARD_2V2 = 2001,
    GM_21_STANDARD_3V3 = 2002,
    GM_21_TEAM_ELIMINATION_3V3 = 2003,
    GM_21_INDIV_SURVIVAL_16 = 2101,
    GM_21_TEAM_SURVIVAL = 2102,
    GM_21_CLASSIC_4V4 = 2103,
    GM_21_CLASSIC_3V3 = 2104,
    GM_21_BOUNTY_4V4 = 2201,
    GM_21_BOUNTY_3V3 = 2202,
    GM_21_INDIV_EAT_DUMPLING = 2203,
    GM_21_TEAM_EAT_DUMPLING = 2204,
    GM_21_TEAM_MOVE_DUMPLING = 2205,
    GM_21_TEAM_RUGBY_4V4 = 2206,
    GM_21_ELIMINATION_3V3 = 2301,
    GM_21_ZOMBIE = 2302,
    GM_21_TEAM_MOVE_DUMPLING_FAST = 2303,
    GM_21_TEAM_MOVE_DUMPLING_3V3 = 2304,
    GM_21_EXPT_STANDARD_2V2 = 2305,
    GM_21_EXPT_INDIV_EAT_DUMPLING = 2306,
    GM_21_ZOREVURO_COOP = 2307,
    GM_STANDARD_1V1 = 102,
    GM_SURVIVAL_INDIV = 601,
    GM_SURVIVAL_TEAM = 602,
}

/// <summary>
/// These numbers differ from those of GameType, so a cast between them goes wrong: CAM_EASY is 1,
/// but GT_AI_EASY is 4.
/// </summary>
public enum CustomAiMode
{
    CAM_NONE = 0,
    CAM_EASY = 1,
    CAM_NORMAL = 2,
    CAM_HARD = 3,
}

public enum ScoringMatchType
{
    SMT_INVALID = 0,
    SMT_INDIV_SURVIVAL = 1,
    SMT_INDIV_EAT_DUMPLING = 2,
    SMT_TEAM_BOUNTY = 3,
    SMT_TEAM_EAT_DUMPLING = 4,
    SMT_TEAM_MOVE_DUMPLING = 5,
    SMT_TEAM_DOMINATION = 6,
    SMT_TEAM_SURVIVAL = 7,
    SMT_INDIV_BOUNTY = 8,
    SMT_TEAM_STANDARD = 9,
    SMT_TEAM_CLASSIC = 10,
    SMT_ZOMBIE = 11,
    SMT_ZOREVURO_COOP = 12,
}

public enum MatchSlotUserType
{
    MUT_USER = 1,
    MUT_FAKE = 2,
    MUT_AI = 3,
}

/// <summary>
/// Here 0 is a real boost, so it can't stand for "no boost".
/// </summary>
public enum HottimeBoostType
{
    HBT_VIRIR_BOOST = 0,
    HBT_EXP_BOOST = 1,
}

public enum GameRule
{
    GR_STANDARD = 1,
    GR_CLOVER = 2,
    GR_WORM = 3,
    GR_FLAG = 4,
    GR_ZOREVURO = 5,
    GR_SURVIVAL = 6,
    GR_ZOREVURO_COOP = 7,
    GR_JUGGERNAUT = 8,
    GR_SCORING = 10,
}

public enum GameType
{
    GT_INVALID = 0,
    GT_NORMAL = 1,
    GT_CUSTOM = 2,
    GT_AI_EASY = 4,
    GT_AI_NORMAL = 5,
    GT_AI_HARD = 6,
    GT_ARCADE = 7,
    GT_CLASSIC = 9,
}

public enum CountDownType
{
    CDT_READY = 0,
    CDT_START = 1,
    CDT_STAY = 2,
    CDT_JOIN = 3,
}

public enum MatchConfirmType
{
    MCT_INITIAL = 1,
    MCT_UPDATE = 2,
    MCT_DONE = 3,
    MCT_FAILED = 4,
    MCT_RETRY = 5,
}

public enum MatchPreferenceType
{
    MPT_CRY = 1,
    MPT_CONTROLL = 2,
}

public enum ScoreChangeReason
{
    SCR_UNKNOWN = 0,
    SCR_SURVIVE = 1,
    SCR_SAVE = 2,
    SCR_INFECT = 3,
    SCR_TRANSFORM = 4,
    SCR_BITE = 5,
    SCR_INITIAL_ZOMBIE = 6,
    SCR_HUMAN_SURVIVAL = 7,
}

public enum WinningNoticeType
{
    WNT_CANCEL = 0,
    WNT_WINNING = 1,
}

/// <summary>
/// A packed move has a single bit for this: PackedMove.Unpack turns bit 63 into MR_STUCK and
/// otherwise leaves the reason unset.
/// </summary>
public enum MoveReason
{
    MR_NORMAL = 0,
    MR_REVIVAL = 1,
    MR_SPRING = 2,
    MR_UFO = 3,
    MR_SKILL = 4,
    MR_DETACHED = 5,
    MR_WARP_TILE = 6,
    MR_STUCK = 7,
}

public enum MagneticFieldStatus
{
    MFS_NONE = 0,
    MFS_START = 1,
    MFS_END = 2,
    MFS_DEAD = 3,
}

/// <summary>
/// Unlike in GameMode or GameType, the invalid member is 3 and not 0, so a test for 0 doesn't find
/// it.
/// </summary>
public enum MagneticShrinkType
{
    MST_INFORM = 1,
    MST_SHRINK = 2,
    MST_INVALID = 3,
}

public enum MatchNotifyType
{
    MNT_FEVERMODE = 0,
    MNT_SKILL_COOLTIME = 1,
}

public enum MatchUpdateHPReason
{
    UHR_WATER_HIT = 0,
    UHR_REVIVE = 1,
    UHR_SKILL = 2,
}
