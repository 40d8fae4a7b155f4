using Kiv.Simulation.Referee;

namespace Kiv.Server;

public static class MatchMaps
{
    /// <summary>By which a client knows that it has the same board.</summary>
    public static byte[] HashOf(int mapId) => EncryptionUtility.Sha256Sum(LocalMatch.ReadMapFile(mapId));
}
