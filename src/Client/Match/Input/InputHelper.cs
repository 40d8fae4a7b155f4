using System.Numerics;
using Kiv.Engine.Ui;

namespace Kiv.Client.Match;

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
        EventSystem.Current?.RaycastAll(ToCanvas(pixel), Hits);
        return Hits;
    }

    /// <summary>Whether the single touch is on a control that doesn't close small popups.</summary>
    public static bool IsCurrentInputIgnoreMiniPopup() => Host.Current.Input.Touches is [var touch] && HasAnyRaycastAll<JOVIgnoreMiniPopup>(touch.Position);

    /// <summary>Units of the interface, from its middle.</summary>
    public static Vector2 ToCanvas(Vector2 pixel) => Host.Current.Screen.ToCanvas(pixel) - Host.Current.Screen.CanvasSize / 2;
}
