using System.Numerics;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;

namespace Kiv.Client.Input;

/// <summary>What lies under a place on the screen. Places are in pixels of the window.</summary>
public static class InputHelper
{
    private static readonly List<Graphic> Hits = [];

    public static bool IsPointerOverUIObject(Vector2 pixel) => GetRaycastAll(pixel).Count > 0;

    public static bool HasAnyRaycastAll<T>(Vector2 pixel) where T : Component => GetRaycastAll(pixel).Exists(static hit => hit.Object.Get<T>() != null);

    /// <summary>The front one first. The list is used again by the next call.</summary>
    public static List<Graphic> GetRaycastAll(Vector2 pixel)
    {
        Hits.Clear();
        var screen = Host.Current.Screen;
        EventSystem.Current?.RaycastAll(screen.ToCanvas(pixel) - screen.CanvasSize / 2, Hits);
        return Hits;
    }
}
