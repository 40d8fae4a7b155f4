using Kiv.Engine.Content;
using Kiv.Engine.Scene;

namespace Kiv.Client.Util;

/// <summary>Content of the running host, by path without extension. What is missing, or of another type, answers null.</summary>
public static class JOVResources
{
    public static T? Load<T>(string? path) where T : class => string.IsNullOrEmpty(path) ? null : Resources.Load<T>(path);

    /// <summary>Forgets a loaded asset; what still holds it must not use it any more.</summary>
    public static void UnloadAsset<T>(string path) where T : class => Resources.Unload<T>(path);

    /// <summary>Frees the room that scenery and faces take on the graphics card, if they weren't seen since the last call.</summary>
    public static void UnloadUnusedAssets() => Host.Current.Graphics.Renderer?.ReleaseUnused();

    private static Resources Resources => Host.Current.Resources;
}
