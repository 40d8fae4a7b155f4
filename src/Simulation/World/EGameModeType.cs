namespace Kiv.Simulation.World;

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

/// <summary>Whether a player is on the side of this device's player.</summary>
public enum ETeamState
{
    /// <summary>There is no player on this device.</summary>
    kNone = 0,
    kAlly = 1,
    kOpponent = 2,
}
