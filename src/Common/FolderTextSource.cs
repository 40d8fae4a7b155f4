namespace Kiv.Common;

/// <summary>
/// Reads texts from ordinary folders. If several folders have the text, the first one counts. The file names have small letters.
/// </summary>
public sealed class FolderTextSource(params string[] folders) : ITextSource
{
    private static readonly string[] Extensions = [".json", ".txt"];

    public byte[]? Read(string path)
    {
        if (FindFile(path) is not { } file)
            return null;
        return ITextSource.WithoutMark(File.ReadAllBytes(file));
    }

    public IEnumerable<string> PathsBelow(string folder) =>
        (from root in folders
         let place = Path.Combine(root, folder.ToLowerInvariant())
         where Directory.Exists(place)
         from file in Directory.EnumerateFiles(place)
         where Extensions.Contains(Path.GetExtension(file))
         select folder + Path.GetFileNameWithoutExtension(file)).Distinct().Order(StringComparer.Ordinal);

    /// <summary>Returns the file for a path, or null. Paths that would lead out of the folders find nothing.</summary>
    public string? FindFile(string path)
    {
        if (path.Length == 0 || Path.IsPathRooted(path) || path.Contains(':') || path.Split('/', '\\').Contains(".."))
            return null;
        var candidates = from folder in folders
                         from extension in Extensions
                         select Path.Combine(folder, path.ToLowerInvariant() + extension);
        return candidates.FirstOrDefault(File.Exists);
    }

    /// <summary>
    /// Finds the content folders of the project in which the program runs. The search goes up from the program's own folder.
    /// </summary>
    public static FolderTextSource OfProject()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
        {
            var content = Path.Combine(folder.FullName, "content");
            // The folder "tables" shows that this is the right one. On Windows a test folder named "Content" would match, too.
            if (Directory.Exists(Path.Combine(content, "tables")))
                return new FolderTextSource(content, Path.Combine(folder.FullName, "artifacts", "content"));
        }
        throw new DirectoryNotFoundException($"No folder \"content\" above {AppContext.BaseDirectory}");
    }
}
