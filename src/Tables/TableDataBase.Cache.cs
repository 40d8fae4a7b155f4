using System.Text;
using Kiv.Common;

namespace Kiv.Tables;

// A newer text from the server is cached, encrypted for this device, and takes precedence over the built-in text from then on.
public abstract partial class TableDataBase
{
    private byte[]? _cachedText;

    /// <summary>The rows may be a server's, and not the built-in ones.</summary>
    internal bool IsCached => _cachedText != null;

    /// <summary>Null while no cache is in use.</summary>
    public string? GetLocalCacheFilePath() =>
        DataTableLoader.Instance.CacheFolder is { } folder ? Path.Combine(folder, "Tables", "Json", GetDefaultFileName()) : null;

    /// <summary>The table's present text in UTF-8, or a single 0 when it has none. Without a cache copy, the built-in text becomes one.</summary>
    public byte[] GetLocalFileBytes()
    {
        if (_cachedText == null && ReadBuiltInText() is { } builtIn)
            WriteCacheCopy(_cachedText = builtIn);
        return _cachedText ?? [0];
    }

    /// <summary>The built-in text; the texts of a split table joined into one.</summary>
    public byte[]? ReadBuiltInText()
    {
        var texts = DataTableLoader.Instance.Texts;
        if (texts.Read(GetLocalDataPath()) is { } whole)
            return whole.Length > 0 ? whole : null;
        var parts = texts.PathsBelow(GetLocalDataPath() + "/").Select(path => Encoding.UTF8.GetString(texts.Read(path) ?? []).Trim('\uFEFF', ' ', '\r', '\n'));
        var rows = parts.Where(part => part is ['[', .., ']']).Select(part => part[1..^1].Trim()).Where(part => part.Length > 0).ToList();
        return rows.Count == 0 ? null : Encoding.UTF8.GetBytes($"[{string.Join(",\n", rows)}]");
    }

    /// <summary>Replaces the rows and the cache copy. False, and both stay, when the text has a fault.</summary>
    public bool SaveLocalFileAndReloadData(string text)
    {
        var bytes = Encoding.UTF8.GetBytes(text);
        // Validate on a scratch instance first: an empty table would keep the rows that precede a fault.
        if (!((TableDataBase)Activator.CreateInstance(GetType())!).LoadDataFromText(bytes) || !LoadDataFromText(bytes))
            return false;
        _cachedText = bytes;
        WriteCacheCopy(bytes);
        return true;
    }

    /// <summary>The rows stay until the table is loaded again.</summary>
    public void DeleteCacheFile()
    {
        _cachedText = null;
        if (GetLocalCacheFilePath() is { } path && File.Exists(path))
            File.Delete(path);
    }

    private byte[]? ReadCacheCopy()
    {
        if (GetLocalCacheFilePath() is not { } path || !File.Exists(path))
            return null;
        try
        {
            return SodiumStreamEncryption.DecryptBox(File.ReadAllBytes(path));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or ArgumentException or InvalidOperationException)
        {
            Debug.LogWarning($"{path} can't be opened, so the built-in table is used: {error.Message}");
            return null;
        }
    }

    private void WriteCacheCopy(byte[] text)
    {
        if (GetLocalCacheFilePath() is not { } path)
            return;
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllBytes(path + ".new", SodiumStreamEncryption.EncryptBox(text));
            File.Move(path + ".new", path, overwrite: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or ArgumentException or InvalidOperationException)
        {
            Debug.LogWarning($"{path} can't be written, so the table is fetched again at the next start: {error.Message}");
        }
    }
}
