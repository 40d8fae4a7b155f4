using System.Numerics;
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

    /// <summary>Canvas units that count as much as a unit of the way there.</summary>
    private const float WayCost = 2;

    private Vector2? _home;
    private int _frames;

    /// <summary>The screen has changed under it.</summary>
    public void Restart() => _frames = 0;

    public void LateUpdate()
    {
        // Its size follows from its words at the end of the first frame.
        if (++_frames != 2)
            return;
        var rect = Object.Get<UiRect>()!;
        _home ??= rect.AnchoredPosition;
        rect.AnchoredPosition = _home.Value;
        rect.AnchoredPosition += FindWay(rect.GetWorldArea().Grow(4), Canvas.FindContent(FocusStop.GetScreen(Object)?.Object ?? Object));
    }

    protected override void OnEnable() => Restart();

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
                var cost = WayCost * way.Length();
                foreach (var thing in content)
                    if (thing.Overlaps(place))
                        cost += thing.Intersect(place) is var hidden ? hidden.Width * hidden.Height : 0;
                if (cost < lowest)
                    (best, lowest) = (way, cost);
            }
        return best;
    }
}
