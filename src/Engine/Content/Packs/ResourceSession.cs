/*
 * Opens the bundles that a folder's manifest lists and mounts their assets over the content of a
 * Resources object. The constructor reads the manifest, gets each bundle's assets from Open, and
 * mounts them in one call. Only the archives are opened then. Read unpacks an asset when its
 * PackedFile is asked for the bytes, so the streams in _open must stay open until Dispose.
 */
using System.IO.Compression;

namespace Kiv.Engine.Content.Packs;

public sealed class InvalidAssetBundleAssemblyException(string reason, string puid, string bundleName, Exception? inner = null)
    : Exception($"{reason}, PUID: {puid}, Bundle: {bundleName}", inner);

/// <summary>A set of open bundles. Until it is disposed, their files take precedence over the game's own.</summary>
public sealed class ResourceSession : IDisposable
{
    /// <summary>
    /// In bytes, 256 * 1,048,576 = 268,435,456. It is compared with the unpacked length, which is
    /// also the size of the array in Read.
    /// </summary>
    private const int LargestAsset = 256 << 20;

    private readonly Resources _resources;
    private readonly List<IDisposable> _open = [];

    /// <summary>Opens all bundles. If one of them can't be opened, none stays open.</summary>
    public ResourceSession(Resources resources, string folder)
    {
        _resources = resources;
        Folder = folder;
        Manifest = RuntimeManifest.CreateFromJson(File.ReadAllText(Path.Combine(folder, RuntimeManifest.FILENAME)));
        var secret = File.Exists(Path.Combine(folder, RuntimeManifest.PlainMarker)) ? null : PatchSecret.Of(resources);
        try
        {
            // The list is complete before Mount is called, so a bundle that fails mounts nothing.
            // It keeps the manifest's order, because Resources takes the first match.
            resources.Mount([.. Manifest.AssetsByAssetBundleName.SelectMany(bundle => Open(folder, bundle.Key, bundle.Value, secret))]);
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    public string Folder { get; }

    public RuntimeManifest Manifest { get; }

    public void Dispose()
    {
        // Unmounted first, so that new lookups no longer find files whose archives are about to
        // close.
        _resources.Mount([]);
        _open.ForEach(static one => one.Dispose());
    }

    private static Stream OpenFile(string file, LoadMethodType method, PatchSecret? secret)
    {
        // A file that is read into memory is closed again at once. The other methods keep it open
        // for the whole session.
        Stream stream = method == LoadMethodType.kDecryptOnMemory ? new MemoryStream(File.ReadAllBytes(file)) : File.OpenRead(file);
        return secret != null && method is LoadMethodType.kDecryptOnMemory or LoadMethodType.kDecryptFromStream ? new Salsa20XORStream(stream, secret) : stream;
    }

    private static byte[] Read(ZipArchiveEntry asset)
    {
        // The entries of an archive share one stream and its position, so two threads must not
        // unpack from it at once.
        lock (asset.Archive)
        {
            using var stream = asset.Open();
            var bytes = new byte[asset.Length];
            stream.ReadExactly(bytes);
            return bytes;
        }
    }

    private PackedFile[] Open(string folder, string name, RuntimeManifest.Entry entry, PatchSecret? secret)
    {
        // A bundle without assets isn't opened, so its file may be missing.
        if (entry.Assets is null or [])
            return [];
        if (name != name.ToLowerInvariant())
            throw new InvalidAssetBundleAssemblyException("LoadMethod not specified", Manifest.PUID, name);
        try
        {
            // Searches the folder's own files, so that a name can't lead out of the folder.
            var file = Directory.EnumerateFiles(folder).FirstOrDefault(file => Path.GetFileName(file).Equals(name, StringComparison.OrdinalIgnoreCase));
            var stream = OpenFile(file ?? throw new FileNotFoundException(name), entry.LoadMethod, secret);
            // Listed before it is read, so that a damaged file is closed too and a patch can replace it.
            _open.Add(stream);
            var bundle = new ZipArchive(stream);
            _open.Add(bundle);
            // A missing or too large asset fails here and not at its first use. Without the
            // prefix, "assets/jovresources/Tables/a.json" is mounted as "Tables/a.json".
            return Array.ConvertAll(entry.Assets, path => bundle.GetEntry(path) is { Length: <= LargestAsset } asset
                ? new PackedFile(path.StartsWith(RuntimeManifest.AssetPrefix, StringComparison.OrdinalIgnoreCase)
                    ? path[RuntimeManifest.AssetPrefix.Length..] : path,
                    () => Read(asset))
                : throw new InvalidDataException($"{path} is missing or too large."));
        }
        catch (Exception error) when (error is IOException or InvalidDataException)
        {
            throw new InvalidAssetBundleAssemblyException("AssetBundle load failed", Manifest.PUID, name, error);
        }
    }
}
