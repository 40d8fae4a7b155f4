using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// Finds maps in the author's folder first, and then among those that come with the game. Only the author's folder is written to.
/// </summary>
public sealed class MapFolder(string root, ITextSource packaged)
{
    private const string Extension = ".json";

    public IEnumerable<string> Names =>
        (Directory.Exists(root) ? Directory.GetFiles(root, "*" + Extension).Select(file => Path.GetFileName(file)[..^Extension.Length]) : [])
        .Union(packaged.PathsBelow(MMMapFile.Folder).Select(path => path[MMMapFile.Folder.Length..])).Order(StringComparer.OrdinalIgnoreCase);

    public static bool IsFaultOfFile(Exception error) => error is MMMapException or IOException or UnauthorizedAccessException;

    public string PathOf(string name) => Path.Combine(root, name + Extension);

    public bool HasOwn(string name) => File.Exists(PathOf(name));

    public MMMapFile Load(string name) => HasOwn(name) ? MMMapFile.Parse(File.ReadAllText(PathOf(name))) : MMMapFile.Load(packaged, name);

    public void Save(string name, MMMapFile map)
    {
        Directory.CreateDirectory(root);
        File.WriteAllText(PathOf(name), map.ToJsonString());
    }

    /// <returns>The path of the saved file.</returns>
    public string SavePicture(string name, byte[] png)
    {
        var path = Path.Combine(Directory.CreateDirectory(root).FullName, $"Screenshot_{name}.png");
        File.WriteAllBytes(path, png);
        return path;
    }
}
