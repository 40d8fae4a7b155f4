namespace Kiv.Simulation.World;

/// <summary>The kind of rules a match is played by.</summary>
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

/// <summary>A player's relation to the local player.</summary>
public enum ETeamState
{
    /// <summary>There is no local player.</summary>
    kNone = 0,
    kAlly = 1,
    kOpponent = 2,
}
