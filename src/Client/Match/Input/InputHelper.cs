using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;

namespace Kiv.Client.Match;

/// <summary>Finds the controls under a point on the screen. All points are in pixels of the window.</summary>
public static class InputHelper
{
    private static readonly List<Graphic> Hits = [];

    public static bool IsPointerOverUIObject(Vector2 pixel) => GetRaycastAll(pixel).Count > 0;

    /// <summary>
    /// Whether a touch is meant for a control and not for the board: a control was there when it began, even if the touch has hidden it, or
    /// has appeared there since.
    /// </summary>
    public static bool IsForControl(Touch touch) =>
        EventSystem.Current?.HasPressedControl(touch.Finger) == true || IsPointerOverUIObject(touch.StartPosition);

    public static bool HasAnyRaycastAll<T>(Vector2 pixel) where T : Component => GetRaycastAll(pixel).Exists(static hit => hit.Object.Get<T>() != null);

    /// <summary>Returns all controls under the point, the front one first. The next call overwrites the returned list.</summary>
    public static List<Graphic> GetRaycastAll(Vector2 pixel)
    {
        Hits.Clear();
        EventSystem.Current?.RaycastAll(ToCanvas(pixel), Hits);
        return Hits;
    }

    /// <summary>Whether the only touch is on a control that doesn't close small popups.</summary>
    public static bool IsCurrentInputIgnoreMiniPopup() => Host.Current.Input.Touches is [var touch] && HasAnyRaycastAll<JOVIgnoreMiniPopup>(touch.Position);

    /// <summary>Converts pixels to units of the interface, measured from the middle of the screen.</summary>
    public static Vector2 ToCanvas(Vector2 pixel) => Host.Current.Screen.ToCanvas(pixel) - Host.Current.Screen.CanvasSize / 2;
}
