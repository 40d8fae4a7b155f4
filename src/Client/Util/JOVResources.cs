using Kiv.Engine.Content;
using Kiv.Engine.Meshes;

namespace Kiv.Client.Util;

/// <summary>
/// Loads content of the running host. Paths have no extension. Returns null if the content is missing or of another type.
/// </summary>
public static class JOVResources
{
    /// <summary>A picture is freed after this many stages without it. So the lobby's stay during a room, a match and its result.</summary>
    private const int StagesUnseen = 4;

    public static T? Load<T>(string? path) where T : class => string.IsNullOrEmpty(path) ? null : Resources.Load<T>(path);

    /// <summary>Removes a loaded asset from memory. Objects that still refer to it must not use it any more.</summary>
    public static void UnloadAsset<T>(string path) where T : class => Resources.Unload<T>(path);

    /// <summary>
    /// Runs at each change of stage. Frees meshes that no figure uses, and removes pictures from the graphics card that haven't been shown
    /// for several stages.
    /// </summary>
    public static void UnloadUnusedAssets()
    {
        Resources.UnloadUnused<SkinnedMesh>();
        Host.Current.Graphics.Renderer?.ReleaseUnused(StagesUnseen);
    }

    private static Resources Resources => Host.Current.Resources;
}
