using System.Text;
using System.Text.Json;
using Kiv.Simulation.Referee;

namespace Kiv.Server;

public static class MatchMaps
{
    /// <summary>What acts by itself on a board: currents, warps, plates, pipes and spouts.</summary>
    private static readonly string[] ActingParts = ["\"surface\"", "\"warp_group\"", "\"trigger\"", "\"pipe_", "\"spout\""];

    /// <summary>Whether only players change something on the map.</summary>
    public static bool IsPlain(int mapId)
    {
        var map = Encoding.UTF8.GetString(LocalMatch.ReadMapFile(mapId));
        return !Array.Exists(ActingParts, map.Contains);
    }

    /// <summary>The hash by which a client checks that it has the same map.</summary>
    public static byte[] HashOf(int mapId) => EncryptionUtility.Sha256Sum(LocalMatch.ReadMapFile(mapId));

    /// <summary>The number of players that the map has room for: one for each start cell.</summary>
    public static int CapacityOf(int mapId)
    {
        using var map = JsonDocument.Parse(LocalMatch.ReadMapFile(mapId));
        return map.RootElement.GetProperty("tiles").EnumerateArray().Count(tile => tile.TryGetProperty("starting", out var isStart) && isStart.GetBoolean());
    }
}
