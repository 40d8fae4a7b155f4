namespace Kiv.Common;

public static class PathExtension
{
    /// <summary>The path without its last parts; a separator at its start and end stays.</summary>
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
    /// <summary>Makes the folder that a file is to lie in.</summary>
    public static void EnsureDirectoryExists(string? filePath)
    {
        if (Path.GetDirectoryName(filePath) is { Length: > 0 } folder)
            Directory.CreateDirectory(folder);
    }

    /// <summary>Copies a folder with everything in it over another one.</summary>
    public static void CopyDirectory(string source, string destination)
    {
        Directory.CreateDirectory(destination);
        foreach (var file in Directory.EnumerateFiles(source))
            File.Copy(file, Path.Combine(destination, Path.GetFileName(file)), overwrite: true);
        foreach (var folder in Directory.EnumerateDirectories(source))
            CopyDirectory(folder, Path.Combine(destination, Path.GetFileName(folder)));
    }
}
