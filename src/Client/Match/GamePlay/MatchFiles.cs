using System.Collections;
using System.Text;
using Kiv.Simulation.World;
using Kiv.Tables;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>Loads the map and the constants that the server uses. Their hashes identify them.</summary>
public sealed class MatchFiles(Host host, MatchDataContainer room)
{
    private readonly GameMapManager _maps = OpenMaps(host);

    /// <summary>The tables may be older than the map and then have no name for it.</summary>
    private readonly string _name = room.MapName.Length > 0 ? Path.GetFileNameWithoutExtension(room.MapName) : $"map_{room.MapId}";
    private readonly byte[] _hash = room.MapHash ?? [];

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    public static GameMapManager OpenMaps(Host host) => new(host.Resources, host.CacheFolder, SodiumStreamEncryption.EncryptBox,
        SodiumStreamEncryption.DecryptBox, static (message, error) => Debug.LogWarning($"{message}: {error?.Message}"));

    public IEnumerator PatchTablesFromGameServer(byte[]? configHash)
    {
        if (!_maps.TryGetMapFileAuto(_name, _hash, out _))
            yield return SyncMapfile();
        if (configHash != null && !configHash.AsSpan().SequenceEqual(DataTableLoader.Instance.GetEncryptionLocalFileHash<InGameConfigTable>()))
            yield return SyncInGameConfigTable();
    }

    public string ReadMap() => _maps.TryGetMapFileAuto(_name, _hash, out var map) ? map
        : throw new FormatException($"map patch failed: {_name} ({Convert.ToHexStringLower(_hash)})");

    private static IEnumerator SyncInGameConfigTable()
    {
        SCMatchGetGameConfig? reply = null;
        Server.SendCSSCMatchGetGameConfig(answer => reply = answer);
        yield return Wait.Until(() => reply != null);
        if (reply!.result == ErrorCode.EC_OK)
            InGameConfigTable.Get()!.SaveLocalFileAndReloadData(Encoding.UTF8.GetString(reply.game_config));
    }

    private IEnumerator SyncMapfile()
    {
        SCMatchGetMap? reply = null;
        Server.SendCSSCMatchGetMap(answer => reply = answer);
        yield return Wait.Until(() => reply != null);
        if (reply!.result != ErrorCode.EC_OK)
            throw new InvalidProgramException("match get map API must not reply != EC_OK");
        var map = GZip.ExtractString(reply.compressed_map_file);
        if (!GameMapManager.HasHash(map, _hash))
            throw new FormatException("server sent unexpected json");
        _maps.CacheMapfile(_name, map);
    }
}
