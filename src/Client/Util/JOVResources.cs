using Kiv.Engine.Content;
using Kiv.Engine.Meshes;

namespace Kiv.Client.Util;

/// <summary>Content of the running host, by path without extension. Content that is missing or of another type gives null.</summary>
public static class JOVResources
{
    /// <summary>The lobby's pictures outlast a room, a match and its result.</summary>
    private const int StagesUnseen = 4;

    public static T? Load<T>(string? path) where T : class => string.IsNullOrEmpty(path) ? null : Resources.Load<T>(path);

    /// <summary>Forgets a loaded asset; what still holds it must not use it any more.</summary>
    public static void UnloadAsset<T>(string path) where T : class => Resources.Unload<T>(path);

    /// <summary>At each change of stage: frees the meshes that no figure has, and the graphics card of pictures that were long unseen.</summary>
    public static void UnloadUnusedAssets()
    {
        Resources.UnloadUnused<SkinnedMesh>();
        Host.Current.Graphics.Renderer?.ReleaseUnused(StagesUnseen);
    }

    private static Resources Resources => Host.Current.Resources;
}
