using System.Security.Cryptography;
using System.Text;

namespace Kiv.Simulation.World;

/// <summary>
/// Finds the text of a map by its file name. The map either came with the game, or a server has sent it and it is in the cache, encrypted.
/// </summary>
/// <param name="cacheFolder">The folder for files that can be fetched again.</param>
/// <param name="seal">Encrypts data so that only this device can read it.</param>
/// <param name="open">Decrypts the data. It throws if that fails.</param>
public sealed class GameMapManager(
    ITextSource packagedMaps,
    string cacheFolder,
    Func<byte[], byte[]> seal,
    Func<byte[], byte[]> open,
    Action<string, Exception?> log)
{
    public string MapCacheFolderPath { get; } = Path.Combine(cacheFolder, "maps");

    /// <summary>The part of the file name before the first underscore is the theme, and also the folder.</summary>
    public static string GetMapFilePath(string mapFilename)
    {
        string theme = mapFilename.Split('_')[0];
        return theme.Length == 0 ? mapFilename : $"ingame/map/{theme.ToLowerInvariant()}/map/{mapFilename}";
    }

    /// <summary>Returns the text of a map from the cache, or null if it isn't there or can't be read.</summary>
    public string? GetCachedMapFile(string filename)
    {
        string path = GetMapCacheFilePath(filename);
        if (!File.Exists(path))
            return null;
        try
        {
            return Encoding.UTF8.GetString(open(File.ReadAllBytes(path)));
        }
        catch (Exception error)
        {
            log($"The cached map {filename} can't be read", error);
            return null;
        }
    }

    /// <summary>Finds the map whose text has this hash, which comes from the server. The cache is searched first.</summary>
    public bool TryGetMapFileAuto(string filename, byte[] sha256, [NotNullWhen(true)] out string? body)
    {
        body = GetCachedMapFile(filename);
        if (body != null && HasHash(body, sha256))
            return true;
        body = packagedMaps.Read(GetMapFilePath(filename)) is { } packaged ? Encoding.UTF8.GetString(packaged) : null;
        if (body != null && HasHash(body, sha256))
            return true;
        body = null;
        return false;
    }

    public void CacheMapfile(string filename, string body)
    {
        string path = GetMapCacheFilePath(filename);
        Directory.CreateDirectory(MapCacheFolderPath);
        File.WriteAllBytes(path, seal(Encoding.UTF8.GetBytes(body)));
    }

    public static bool HasHash(string body, byte[] sha256) =>
        SHA256.HashData(Encoding.UTF8.GetBytes(body)).AsSpan().SequenceEqual(sha256);

    /// <summary>Whether the name is allowed. Other names could lead out of the maps' folder.</summary>
    public static bool IsMapName(string name) => name is not ("" or "." or "..") && !name.AsSpan().ContainsAny("/\\:\0");

    /// <summary>The file name comes from a server, so make sure that it can't lead out of the cache folder.</summary>
    private string GetMapCacheFilePath(string filename)
    {
        if (!IsMapName(filename))
            throw new ArgumentException($"\"{filename}\" is no name of a map", nameof(filename));
        return Path.Combine(MapCacheFolderPath, filename);
    }
}
