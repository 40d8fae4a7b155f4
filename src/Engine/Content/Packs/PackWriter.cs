using System.IO.Compression;
using System.Text.Json;

namespace Kiv.Engine.Content.Packs;

/// <summary>
/// Creates a patch from a folder that has the same structure as the game's content. Each top folder becomes a bundle. The same files always
/// give the same bytes.
/// </summary>
public static class PackWriter
{
    private const int LargestInMemory = 1 << 20;

    private static readonly DateTimeOffset NoTime = new(2000, 1, 1, 0, 0, 0, TimeSpan.Zero);
    private static readonly JsonSerializerOptions Json = new(JsonSerializerDefaults.Web) { WriteIndented = true };

    /// <param name="secret">The key for encrypting the bundles. Null leaves them unencrypted.</param>
    public static void Write(string content, string output, PatchSecret? secret, PatchBuild? build = null, int revision = 0)
    {
        var folder = Directory.CreateDirectory(Path.Combine(output, RuntimeManifest.Folder)).FullName;
        var bundles = Directory.GetDirectories(content).Order(StringComparer.Ordinal)
            .ToDictionary(static top => Path.GetFileName(top).ToLowerInvariant(), top => FindAssets(content, top));
        var graph = new BundleDependencyGraph([.. bundles.Keys.Select(name => WriteBundle(folder, name, bundles, secret))], revision);
        var manifest = new RuntimeManifest { PUID = string.Concat(graph.BundleNodeList.Select(static node => node.Hash128String[..4])) };
        foreach (var node in graph.GetSortedDependencyList())
            manifest.AssetsByAssetBundleName[node.BundleName] = new RuntimeManifest.Entry(
                node.FileSize > LargestInMemory ? LoadMethodType.kDecryptFromStream : LoadMethodType.kDecryptOnMemory,
                [.. bundles[node.BundleName].Select(static asset => RuntimeManifest.AssetPrefix + asset.Name)]);
        WriteJson(Path.Combine(folder, RuntimeManifest.FILENAME), manifest);
        WriteJson(Path.Combine(output, BundleDependencyGraph.DEPENDECTY_JSON_FILE_NAME), graph);
        List<string> files = [.. bundles.Keys, RuntimeManifest.FILENAME];
        if (secret == null)
        {
            File.WriteAllText(Path.Combine(folder, RuntimeManifest.PlainMarker), "");
            files.Add(RuntimeManifest.PlainMarker);
        }
        WriteJson(Path.Combine(output, PatchList.FileName), new PatchList([.. files.Select(name => Describe(folder, name))], build));
    }

    private static Asset[] FindAssets(string content, string top) =>
    [
        .. Directory.GetFiles(top, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal)
            .Select(file => new Asset(Path.GetRelativePath(content, file).Replace('\\', '/').ToLowerInvariant(), file)),
    ];

    private static StBundleNode WriteBundle(string folder, string name, Dictionary<string, Asset[]> bundles, PatchSecret? secret)
    {
        using var plain = new MemoryStream();
        using (var zip = new ZipArchive(plain, ZipArchiveMode.Create, leaveOpen: true))
            foreach (var asset in bundles[name])
            {
                var entry = zip.CreateEntry(RuntimeManifest.AssetPrefix + asset.Name);
                entry.LastWriteTime = NoTime;
                using var stream = entry.Open();
                stream.Write(File.ReadAllBytes(asset.File));
            }
        plain.Position = 0;
        using (var file = File.Create(Path.Combine(folder, name)))
            (secret == null ? plain : (Stream)new Salsa20XORStream(plain, secret)).CopyTo(file);
        var written = Describe(folder, name);
        return new StBundleNode(name, [.. bundles.Keys.Where(other => other != name && Names(bundles[name], bundles[other]))],
            written.Sha256[..32], written.Size);
    }

    /// <summary>Returns whether a template or table in the first list contains the name of a file in the second list.</summary>
    private static bool Names(Asset[] assets, Asset[] others) =>
        assets.Where(static asset => Path.GetExtension(asset.Name) is ".ui" or ".json").Select(static asset => File.ReadAllText(asset.File))
            .Any(text => others.Any(other => text.Contains(Path.ChangeExtension(other.Name, null), StringComparison.OrdinalIgnoreCase)));

    private static PatchFile Describe(string folder, string name) =>
        new($"{RuntimeManifest.Folder}/{name}", new FileInfo(Path.Combine(folder, name)).Length, PatchFile.HashOf(Path.Combine(folder, name)));

    private static void WriteJson<T>(string file, T value) => File.WriteAllText(file, JsonSerializer.Serialize(value, Json));

    private sealed record Asset(string Name, string File);
}
