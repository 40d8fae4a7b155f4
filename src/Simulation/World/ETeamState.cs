namespace Kiv.Simulation.World;

/// <summary>Whether a player is on the side of this device's player.</summary>
public enum ETeamState
{
    /// <summary>There is no player on this device.</summary>
    kNone = 0,
    kAlly = 1,
    kOpponent = 2,
}
