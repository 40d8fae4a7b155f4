using System.Numerics;
using Kiv.Engine.Ui;

namespace Kiv.Client.Tutorials;

/// <summary>Something that lies over a control or a place of the board, and follows it while that moves or the window changes.</summary>
public sealed class GuideMark : Component, ILateUpdate, IDisposable
{
    /// <summary>In the rightmost tenth of the view, the hand would extend off the screen.</summary>
    private const float RightEdge = 0.4f;

    private const float ArrowRoom = 64;

    /// <summary>Shown while there is something to follow.</summary>
    public SceneObject Body = null!;

    /// <summary>Mirrored near the right edge.</summary>
    public SceneObject? Hand;

    /// <summary>Stands above the element, or upside down below one at the upper edge.</summary>
    public SceneObject? Arrow;

    public SceneObject? Frame;

    public Label? Key;

    private Func<Rect?> _area = static () => null;

    /// <summary>Cached, so that lists can still find and remove it after the mark is destroyed.</summary>
    public UiRect Rect => field ??= Object.GetOrAdd<UiRect>();

    /// <param name="name">Of a template in UI/Tutorial/Marks.</param>
    /// <param name="area">In units of the interface from its middle.</param>
    public static GuideMark Create(string name, SceneObject parent, Func<Rect?> area)
    {
        var mark = UiTemplates.Current.Create($"UI/Tutorial/Marks/{name}", parent)!.Get<GuideMark>()!;
        mark._area = area;
        mark.LateUpdate();
        return mark;
    }

    /// <summary>Null while the element isn't shown.</summary>
    public static Rect? AreaOf(SceneObject? element)
    {
        if (!element.IsAlive() || !element.IsActive || element.Get<UiRect>() is not { Rect: var own })
            return null;
        var first = Vector2.Transform(own.Min, element.Transform.World);
        var last = Vector2.Transform(own.Max, element.Transform.World);
        return Common.Rect.Between(Vector2.Min(first, last), Vector2.Max(first, last));
    }

    public void LateUpdate()
    {
        var found = _area();
        var area = found ?? default;
        Body.ActiveSelf = found != null;
        Rect.At(new Vector2(0.5f), area.Center, area.Size);
        Hand?.Transform.Scale = new Vector3(area.Center.X > RightEdge * Host.Screen.CanvasSize.X ? -1 : 1, 1, 1);
        Arrow?.Transform.Angle = area.Top + ArrowRoom > Host.Screen.CanvasSize.Y / 2 ? 180 : 0;
    }

    public void Dispose() => Object.Destroy();
}
