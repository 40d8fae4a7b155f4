using System.Reflection;
using System.Security.Cryptography;
using System.Text;

namespace Kiv.Forge;

sealed record Generator(string Name, IReadOnlyList<string> Sources, Action<ForgeContext> Make)
{
    public static IReadOnlyList<Generator> All { get; } = Find<ForgeAttribute>(mark => mark.Name, mark => mark.AlsoUses);

    public static IReadOnlyList<Generator> Sheets { get; } = Find<SheetAttribute>(mark => mark.Name, _ => []);

    /// <summary>Returns a hash that changes with every source file on which the results may depend.</summary>
    public string SourceHash(string root)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        foreach (var file in Sources.SelectMany(source => SourceFiles(Path.Combine(root, source))).Order(StringComparer.Ordinal))
        {
            hash.AppendData(Encoding.UTF8.GetBytes(Path.GetRelativePath(root, file)));
            hash.AppendData(file.EndsWith(".cs", StringComparison.Ordinal) ? Code(file) : File.ReadAllBytes(file));
        }
        return Convert.ToHexString(hash.GetHashAndReset(), 0, 12).ToLowerInvariant();
    }

    /// <summary>
    /// Returns a source file of the forge that was changed after the forge was built, or null. With such a file,
    /// the results would be stored under a wrong hash.
    /// </summary>
    public string? UnbuiltSource(string root)
    {
        var built = File.GetLastWriteTimeUtc(Assembly.GetExecutingAssembly().Location);
        return Sources.Where(source => source.StartsWith("tools/Forge", StringComparison.Ordinal))
            .SelectMany(source => SourceFiles(Path.Combine(root, source)))
            .FirstOrDefault(file => file.EndsWith(".cs", StringComparison.Ordinal) && File.GetLastWriteTimeUtc(file) > built);
    }

    // Comments and indentation don't affect the results, so they are left out of the hash.
    private static byte[] Code(string file) => Encoding.UTF8.GetBytes(string.Join('\n',
        File.ReadLines(file).Select(line => line.Trim()).Where(line => line != "" && !line.StartsWith("//", StringComparison.Ordinal))));

    private static IEnumerable<string> SourceFiles(string path) =>
        File.Exists(path) ? [path]
        : Directory.Exists(path) ? Directory.EnumerateFiles(path, "*", SearchOption.AllDirectories)
        : throw new DirectoryNotFoundException($"{path}, named by a generator, does not exist");

    private static List<Generator> Find<T>(Func<T, string> name, Func<T, IReadOnlyList<string>> alsoUses) where T : Attribute =>
        [.. from type in Assembly.GetExecutingAssembly().GetTypes()
            from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
            let mark = method.GetCustomAttribute<T>()
            where mark != null
            orderby name(mark)
            select new Generator(name(mark), [FolderOf(type), .. alsoUses(mark)], method.CreateDelegate<Action<ForgeContext>>())];

    // Returns the folder with the type's sources. Namespaces are named after their folders.
    private static string FolderOf(Type type)
    {
        var inner = type.Namespace!["Kiv.Forge".Length..].Trim('.');
        return inner == ""
            ? throw new InvalidOperationException($"{type.Name}: generators live in a folder of their own below tools/Forge")
            : "tools/Forge/" + inner.Replace('.', '/');
    }
}
