using System.Numerics;
using Kiv.Engine.Ui;

namespace Kiv.Client.Tutorials;

/// <summary>
/// A mark on a control or on a place of the board. It follows its target when the target moves or the window changes its size.
/// </summary>
public sealed class GuideMark : Component, ILateUpdate, IDisposable
{
    /// <summary>
    /// The right tenth of the screen begins here, as a fraction of its width from the middle. The picture of the hand would extend beyond
    /// the edge there.
    /// </summary>
    private const float RightEdge = 0.4f;

    private const float ArrowRoom = 64, HandRoom = 110, SideRoom = 200;

    /// <summary>The visible part of the mark. It is hidden while there is no target.</summary>
    public SceneObject Body = null!;

    /// <summary>The picture of a hand. It is mirrored near the right and the lower edge of the screen.</summary>
    public SceneObject? Hand;

    /// <summary>
    /// The arrow above the target. If the target is at the upper edge of the screen, the arrow is below it and points up.
    /// </summary>
    public SceneObject? Arrow;

    public SceneObject? Frame;

    /// <summary>The arrow and the words beside the target. They are on its left, or on its right if there is no room.</summary>
    public SceneObject? Side;

    public Label? Key;

    private Func<Rect?> _area = static () => null;

    /// <summary>Stored here, so that lists can still find and remove it after the mark has been destroyed.</summary>
    public UiRect Rect => field ??= Object.GetOrAdd<UiRect>();

    /// <param name="name">The name of a template in UI/Tutorial/Marks.</param>
    /// <param name="area">Returns the area of the target in units of the interface, measured from the middle of the screen.</param>
    public static GuideMark Create(string name, SceneObject parent, Func<Rect?> area)
    {
        var mark = UiTemplates.Current.Create($"UI/Tutorial/Marks/{name}", parent)!.Get<GuideMark>()!;
        mark._area = area;
        mark.LateUpdate();
        return mark;
    }

    /// <summary>Returns the area of an element on the screen. Null if the element isn't visible.</summary>
    public static Rect? AreaOf(SceneObject? element)
    {
        if (!element.IsAlive() || !element.IsActive || element.Get<UiRect>() is not { Rect: var own })
            return null;
        var first = Vector2.Transform(own.Min, element.Transform.World);
        var last = Vector2.Transform(own.Max, element.Transform.World);
        return Common.Rect.Between(Vector2.Min(first, last), Vector2.Max(first, last));
    }

    /// <summary>Whether a hand that points up at this height is completely on the screen.</summary>
    public static bool HasRoomBelow(float y) => y + Host.Current.Screen.CanvasSize.Y / 2 > HandRoom;

    public void LateUpdate()
    {
        var found = _area();
        var area = found ?? default;
        Body.ActiveSelf = found != null;
        Rect.At(new Vector2(0.5f), area.Center, area.Size);
        var isLeft = area.Center.X > RightEdge * Host.Screen.CanvasSize.X;
        Hand?.Transform.Scale = new Vector3(isLeft ? -1 : 1, HasRoomBelow(area.Center.Y) ? 1 : -1, 1);
        var mirror = new Vector3(area.Min.X - SideRoom < -Host.Screen.CanvasSize.X / 2 ? -1 : 1, 1, 1);
        Side?.Transform.Scale = mirror;
        // Mirrored twice, the words can be read.
        Key?.Transform.Scale = mirror;
        Arrow?.Transform.Angle = area.Top + ArrowRoom > Host.Screen.CanvasSize.Y / 2 ? 180 : 0;
    }

    public void Dispose() => Object.Destroy();
}
