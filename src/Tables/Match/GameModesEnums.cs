namespace Kiv.Tables.Match;

/// <summary>The kind of rules for a match.</summary>
public enum EGameModeType
{
    kNormal = 0,
    kRevival = 1,
    kClover = 2,
    kWorm = 3,
    kZoreVuro = 4,
    kSurvival = 5,
    kCaptureTheFlag = 6,
    kZoreVuroCoop = 7,
    kJuggernaut = 8,
    kClassic = 9,
    kScoring = 10,
    kZombie = 11,
}

/// <summary>How a room arranges its players on the screen.</summary>
public enum ESortType
{
    kSeparatedTeam = 1,
    kBySlotIndex,
    kMeFirst,
    kMeSecond,
    kTwinCooperation,
    kSurvivalDuo,
    kScoringTeam4vs4,
    kFirstInFirstOut,
    kLeftSoringForScoringMode,
    k2vs_2vs_2vs_2ForScoringMode,
}

/// <summary>How rooms show the names of the players: without their team, or with it.</summary>
public enum ENameSetType { kCommon, kMultiTeamMode }

/// <summary>The colours of the players: the usual ones, a fixed colour for each team, or each character's own.</summary>
public enum ETeamColorType { kDefault, kTeamSpecifiedColor, kAvatarCharacteristic }

/// <summary>What players can carry.</summary>
public enum EFlagVisualType { kNone, kDumpling, kBall }

/// <summary>Which players have a mark: none, the best three, or the best one of each team.</summary>
public enum ETopScorePlayerStylizingType { kNone, kTotallyTopPlayer, kTopPlayerByEachTeam }

/// <summary>What the results show for each player.</summary>
public enum EGameScoringStyle { kUndefined, kRankBased, kAteManduCount, kDeliveredManduCount, kBrawl, kZombie }

/// <summary>What decides who is the best player: the usual points, pearls, deliveries or pops.</summary>
public enum EGameScoringMVPStyle { kBasic, kEatDumpling, kDeliveredDumpling, kDeathMatch }

/// <summary>What the match shows at its end, before the results.</summary>
public enum EIngameResultViewType { kUndefined, kStandard, kSurvivalIndiv, kSurvivalTeam, kClover, kManduDelivery, kRugby, kZorevuro }

/// <summary>The layout of the results.</summary>
public enum EResultType
{
    kNone, kNormal, kDumpling, kFlag, kSurvival, kCustomNormal, kLadder, kCustomDumpling, kCustomFlag, kCustomSurvival, k1vs1Normal, kZorevuroCoop,
    kScoringLadderTeam, kScoringLadderIndiv, kScoringLabTeam, kScoringLabIndiv,
}

/// <summary>
/// How the list of replays shows the players: in two teams, without teams, only the player, or the player's team.
/// </summary>
public enum EReplayType { kNone, kTeams, kFreeForAll, kSolo, kDuo }
