namespace Kiv.Common;

public static class PathExtension
{
    /// <summary>Removes the last parts of a path. If the path begins or ends with a separator, that one stays.</summary>
    public static string UpperPath(this string path, int upperCount)
    {
        var parts = path.Split(['/', '\\'], StringSplitOptions.RemoveEmptyEntries);
        var upper = string.Join('/', parts.SkipLast(upperCount));
        var begin = path.Length > 0 && path[0] is '/' or '\\' ? path[..1] : "";
        var end = path.Length > 0 && path[^1] is '/' or '\\' ? path[^1..] : "";
        return begin + upper + end;
    }
}

public static class DirectoryUtil
{
    /// <summary>Creates the folder for a file, if it is missing.</summary>
    public static void EnsureDirectoryExists(string? filePath)
    {
        if (Path.GetDirectoryName(filePath) is { Length: > 0 } folder)
            Directory.CreateDirectory(folder);
    }

    /// <summary>Copies a folder with everything in it. Files in the target folder are replaced.</summary>
    public static void CopyDirectory(string source, string destination)
    {
        Directory.CreateDirectory(destination);
        foreach (var file in Directory.EnumerateFiles(source))
            File.Copy(file, Path.Combine(destination, Path.GetFileName(file)), overwrite: true);
        foreach (var folder in Directory.EnumerateDirectories(source))
            CopyDirectory(folder, Path.Combine(destination, Path.GetFileName(folder)));
    }
}
