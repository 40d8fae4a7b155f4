using System.Text;
using Kiv.Common;

namespace Kiv.Tables;

// The cache for tables that the server has sent. They are encrypted for this device, and are used instead of the built-in ones.
public abstract partial class TableDataBase
{
    private byte[]? _cachedText;

    /// <summary>Whether the rows come from the cache, and so perhaps from a server.</summary>
    internal bool IsCached => _cachedText != null;

    /// <summary>Returns null if there is no cache.</summary>
    public string? GetLocalCacheFilePath() =>
        DataTableLoader.Instance.CacheFolder is { } folder ? Path.Combine(folder, "Tables", "Json", GetDefaultFileName()) : null;

    /// <summary>
    /// Returns the table's present text in UTF-8, or a single 0 if it has none. If the cache has no copy, this
    /// stores the built-in text there.
    /// </summary>
    public byte[] GetLocalFileBytes()
    {
        if (_cachedText == null && ReadBuiltInText() is { } builtIn)
            WriteCacheCopy(_cachedText = builtIn);
        return _cachedText ?? [0];
    }

    /// <summary>Reads the built-in text. If the table has several files, their texts are joined.</summary>
    public byte[]? ReadBuiltInText()
    {
        var texts = DataTableLoader.Instance.Texts;
        if (texts.Read(GetLocalDataPath()) is { } whole)
            return whole.Length > 0 ? whole : null;
        var parts = texts.PathsBelow(GetLocalDataPath() + "/").Select(path => Encoding.UTF8.GetString(texts.Read(path) ?? []).Trim('\uFEFF', ' ', '\r', '\n'));
        var rows = parts.Where(part => part is ['[', .., ']']).Select(part => part[1..^1].Trim()).Where(part => part.Length > 0).ToList();
        return rows.Count == 0 ? null : Encoding.UTF8.GetBytes($"[{string.Join(",\n", rows)}]");
    }

    /// <summary>Replaces the rows and the copy in the cache. If the text has a fault, changes nothing and returns false.</summary>
    public bool SaveLocalFileAndReloadData(string text)
    {
        var bytes = Encoding.UTF8.GetBytes(text);
        // Try the text with a new table first. An empty table would otherwise keep the rows before the fault.
        if (!((TableDataBase)Activator.CreateInstance(GetType())!).LoadDataFromText(bytes) || !LoadDataFromText(bytes))
            return false;
        _cachedText = bytes;
        WriteCacheCopy(bytes);
        return true;
    }

    /// <summary>Deletes the copy in the cache. The rows are used until the table is loaded again.</summary>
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
