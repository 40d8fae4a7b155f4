namespace Kiv.Common;

/// <summary>Reads texts from plain folders; the first folder that has the text wins. Files there have lower-case names.</summary>
public sealed class FolderTextSource(params string[] folders) : ITextSource
{
    private static readonly string[] Extensions = [".json", ".txt"];

    public byte[]? Read(string path)
    {
        if (FindFile(path) is not { } file)
            return null;
        return File.ReadAllBytes(file);
    }

    public IEnumerable<string> PathsBelow(string folder) =>
        (from root in folders
         let place = Path.Combine(root, folder.ToLowerInvariant())
         where Directory.Exists(place)
         from file in Directory.EnumerateFiles(place)
         where Extensions.Contains(Path.GetExtension(file))
         select folder + Path.GetFileNameWithoutExtension(file)).Distinct().Order(StringComparer.Ordinal);

    /// <summary>The file behind a path, or null. Paths that could leave the folders find nothing.</summary>
    public string? FindFile(string path)
    {
        if (path.Length == 0 || Path.IsPathRooted(path) || path.Contains(':') || path.Split('/', '\\').Contains(".."))
            return null;
        var candidates = from folder in folders
                         from extension in Extensions
                         select Path.Combine(folder, path.ToLowerInvariant() + extension);
        return candidates.FirstOrDefault(File.Exists);
    }

    /// <summary>The content folders of the project the program runs in, found by walking up from the program's own folder.</summary>
    public static FolderTextSource OfProject()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
        {
            var content = Path.Combine(folder.FullName, "content");
            // The tables tell it from any other folder of that name, such as one of the tests: Windows takes "Content" for the same.
            if (Directory.Exists(Path.Combine(content, "tables")))
                return new FolderTextSource(content, Path.Combine(folder.FullName, "artifacts", "content"));
        }
        throw new DirectoryNotFoundException($"No folder \"content\" above {AppContext.BaseDirectory}");
    }
}
