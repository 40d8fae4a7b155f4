using System.Text.Json;
using Kiv.Client.Platform;
using Kiv.Engine.Content;
using Kiv.Engine.Content.Packs;
using Kiv.Engine.Templates;

namespace Kiv.Client.Launch;

/// <summary>Keeps at most one set of bundles open: the patched set, or else the one that came with the game.</summary>
public sealed class AssetBundleSystem : Singleton<AssetBundleSystem>, IDisposable
{
    private ResourceSession? _session;

    /// <summary>The folder of the open bundles; null if none are open.</summary>
    public static string? Folder => Instance._session?.Folder;

    /// <param name="isPatched">True to use the files of the last patch, if they are complete.</param>
    public static void Initialize(bool isPatched) => Initialize(isPatched, Host.Current.Resources, Host.Current.UserFolder);

    /// <summary>
    /// Opens the last patch without looking for a new one, if a host has patches. This works before there is a <see cref="Host"/>. A patch that
    /// is damaged or made for another version of the game stays closed.
    /// </summary>
    public static void OpenLast(Resources resources, string userFolder)
    {
        var hosts = HostSetting.Factory.GetAllHostSettings(resources, userFolder);
        try
        {
            Initialize(hosts.Any(static host => host.PatchUrl is { Length: > 0 } || host.IsReqHostServer), resources, userFolder);
            if (Folder != null)
                SlotTable.Read(resources);
        }
        catch (Exception error) when (error is InvalidAssetBundleAssemblyException or IOException or JsonException or TemplateException)
        {
            UnloadCurrentResources();
            Debug.LogWarning($"The last patch can't be opened: {error.Message}");
        }
    }

    public static void UnloadCurrentResources() => Instance.Dispose();

    public void Dispose() => DisposableHelper.Emptify(ref _session);

    private static void Initialize(bool isPatched, Resources resources, string userFolder)
    {
        UnloadCurrentResources();
        var patch = PatchFolder.Of(userFolder);
        var folder = Path.Combine(isPatched && patch.IsComplete ? patch.Files : AppContext.BaseDirectory, RuntimeManifest.Folder);
        if (File.Exists(Path.Combine(folder, RuntimeManifest.FILENAME)))
            Instance._session = new ResourceSession(resources, folder);
    }
}
