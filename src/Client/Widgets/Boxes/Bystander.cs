using System.Numerics;
using Kiv.Client.Stages;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Widgets.Boxes;

/// <summary>Moves its element, each time it appears, to the nearest place where it covers no words and small pictures, or else the fewest.</summary>
[TemplateKind("bystander")]
public sealed class Bystander : Component, ILateUpdate
{
    private const int Step = 16;

    /// <summary>How far it may go from the place that the template gives it.</summary>
    private static readonly Vector2 Farthest = new(400, 320);

    /// <summary>Covered canvas units that count as much as a unit of the way there. Further down stand the figures that a screen is about.</summary>
    private static readonly Vector2 WayCost = new(2, 6);

    private Vector2? _home;
    private (object? Scene, bool HasPopup) _below;
    private int _frames;

    public void LateUpdate()
    {
        var below = (UISceneManager.GetLastScene(), UISceneManager.HasOpenPopup);
        if (below != _below)
            (_below, _frames) = (below, 0);
        // Its size follows from its words at the end of the first frame.
        if (++_frames != 2)
            return;
        var rect = Object.Get<UiRect>()!;
        _home ??= rect.AnchoredPosition;
        rect.AnchoredPosition = _home.Value;
        rect.AnchoredPosition += FindWay(rect.GetWorldArea().Grow(4), Canvas.FindContent(FocusStop.GetScreen(Object)?.Object ?? Object));
    }

    protected override void OnEnable() => _frames = 0;

    private Vector2 FindWay(Rect area, List<Rect> content)
    {
        var screen = Rect.Around(Vector2.Zero, Host.Screen.CanvasSize);
        var (best, lowest) = (Vector2.Zero, float.MaxValue);
        for (var x = -Farthest.X; x <= Farthest.X; x += Step)
            for (var y = -Farthest.Y; y <= Farthest.Y; y += Step)
            {
                var way = new Vector2(x, y);
                var place = area with { X = area.X + x, Y = area.Y + y };
                if (place.Intersect(screen) != place)
                    continue;
                var cost = Vector2.Dot(WayCost, Vector2.Abs(way));
                foreach (var thing in content)
                    if (thing.Overlaps(place))
                        cost += thing.Intersect(place) is var hidden ? hidden.Width * hidden.Height : 0;
                if (cost < lowest)
                    (best, lowest) = (way, cost);
            }
        return best;
    }
}
