namespace Kiv.Simulation.Bots;

/// <summary>Distances, in cells.</summary>
internal static class AIHelper
{
    /// <summary>How near to the middle of a cell a player is who has arrived there.</summary>
    private const float CHECK_IN_COORD_RANGE = 0.3f;

    public static bool IsInRange(Vector2 a, Vector2 b, float range) => Vector2.DistanceSquared(a, b) <= range * range;

    public static bool IsInCoord(StCellCoord currentCoord, Vector2 currentPosition, StCellCoord toCoord) =>
        currentCoord == toCoord && IsInRange(currentPosition, toCoord.Center, CHECK_IN_COORD_RANGE);
}
