using Kiv.Engine.Content.Packs;

namespace Kiv.Client.Launch;

/// <summary>Keeps at most one set of bundles open: the patched set, or else the one that came with the game.</summary>
public sealed class AssetBundleSystem : Singleton<AssetBundleSystem>, IDisposable
{
    private ResourceSession? _session;

    /// <summary>The folder of the open bundles; null if none are open.</summary>
    public static string? Folder => Instance._session?.Folder;

    /// <param name="isPatched">True to use the files of the last patch, if they are complete.</param>
    public static void Initialize(bool isPatched)
    {
        UnloadCurrentResources();
        var folder = Path.Combine(isPatched && PatchFolder.OfUser.IsComplete ? PatchFolder.OfUser.Files : AppContext.BaseDirectory, RuntimeManifest.Folder);
        if (File.Exists(Path.Combine(folder, RuntimeManifest.FILENAME)))
            Instance._session = new ResourceSession(Host.Current.Resources, folder);
    }

    public static void UnloadCurrentResources() => Instance.Dispose();

    public void Dispose() => DisposableHelper.Emptify(ref _session);
}
