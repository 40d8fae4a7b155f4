using System.Text.Json;
using Kiv.Simulation.Referee;

namespace Kiv.Server;

public static class MatchMaps
{
    /// <summary>The hash by which a client checks that it has the same map.</summary>
    public static byte[] HashOf(int mapId) => EncryptionUtility.Sha256Sum(LocalMatch.ReadMapFile(mapId));

    /// <summary>The number of players that the map has room for: one for each start cell.</summary>
    public static int CapacityOf(int mapId)
    {
        using var map = JsonDocument.Parse(LocalMatch.ReadMapFile(mapId));
        return map.RootElement.GetProperty("tiles").EnumerateArray().Count(tile => tile.TryGetProperty("starting", out var isStart) && isStart.GetBoolean());
    }
}
