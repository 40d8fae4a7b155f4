using System.Numerics;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Ui;

/// <summary>A place where the focus can rest: a control that a pointer could reach, or something long that scrolls and shows no control.</summary>
/// <param name="Area">What its scroll area lets be seen of it, in canvas units from the middle of the view.</param>
/// <param name="Scroller">The scroll area that it stands in, or is.</param>
public sealed record FocusStop(SceneObject Object, Rect Area, Selectable? Control, ScrollRect? Scroller)
{
    /// <summary>A control of which less is in view counts as scrolled away.</summary>
    private const float LeastSeen = 6;

    private const int CoverSteps = 12;

    private static readonly Vector2[] OffCenter = [new(-0.35f, 0.35f), new(0.35f, 0.35f), new(-0.35f, -0.35f), new(0.35f, -0.35f)];
    private static readonly List<Graphic> Hits = [];

    /// <summary>What is seen of its scroll area.</summary>
    public Rect? Window { get; } = Scroller?.Rect.GetSeenArea();

    /// <summary>It only says why it is disabled, so the focus never comes here by itself.</summary>
    public bool IsDisabled => Control is { Interactable: false };

    /// <summary>All that there are now, in the order of the scene.</summary>
    public static List<FocusStop> Collect()
    {
        List<FocusStop> stops = [.. Selectable.All.Where(static control => control.TakesFocus).Select(Of).OfType<FocusStop>()];
        foreach (var scroller in ScrollRect.All)
            if (!stops.Exists(stop => stop.Object.IsBelow(scroller.Object)) && Of(scroller) is { } stop)
                stops.Add(stop);
        if (FocusScope.Current is { } scope && stops.Exists(stop => stop.Object.IsBelow(scope.Object)))
            stops.RemoveAll(stop => !stop.Object.IsBelow(scope.Object));
        stops.Sort(static (a, b) => TreeOrder.Compare(a.Object, b.Object));
        return stops;
    }

    /// <summary>Null while the object is hidden, covered or scrolled away, or answers no press.</summary>
    public static FocusStop? Of(SceneObject target) =>
        target.Get<Selectable>() is { } control ? Of(control) : target.Get<ScrollRect>() is { } scroller ? Of(scroller) : null;

    /// <summary>What a press at this place would meet.</summary>
    public static SceneObject? GetHit(Vector2 place)
    {
        Hits.Clear();
        Canvas.Raycast(place, Hits);
        return Hits.Count > 0 ? Hits[0].Object : null;
    }

    /// <summary>Whether a thing lies over a control that a pointer could reach otherwise. Those behind an open window don't count.</summary>
    public static bool IsAnyBehind(UiRect cover)
    {
        var area = cover.GetSeenArea();
        for (var step = 0; step <= CoverSteps; step++)
        {
            Hits.Clear();
            Canvas.Raycast(new Vector2(area.X + area.Width * step / CoverSteps, area.Center.Y), Hits);
            if (Hits.Find(hit => !hit.Object.IsBelow(cover.Object))?.Object.FindAbove<Selectable>() != null)
                return true;
        }
        return false;
    }

    /// <summary>The screen or popup of an object: its outermost canvas but the one that all stand on.</summary>
    public static Canvas? GetScreen(SceneObject target)
    {
        Canvas? screen = null, outer = null;
        for (var at = target; at != null; at = at.Parent)
            if (at.Get<Canvas>() is { } canvas)
                (screen, outer) = (outer, canvas);
        return screen;
    }

    private static FocusStop? Of(Selectable control) =>
        control is { IsActive: true, Answers: true } ? Of(control.Rect, control, control.Object.Parent?.FindAbove<ScrollRect>()) : null;

    private static FocusStop? Of(ScrollRect scroller) => scroller.CanScroll(0) || scroller.CanScroll(1) ? Of(scroller.Rect, null, scroller) : null;

    private static FocusStop? Of(UiRect rect, Selectable? control, ScrollRect? scroller)
    {
        var area = rect.GetSeenArea();
        return Math.Min(area.Width, area.Height) >= LeastSeen && IsUncovered(rect.Object, area) ? new FocusStop(rect.Object, area, control, scroller) : null;
    }

    private static bool IsUncovered(SceneObject target, Rect area)
    {
        var hit = GetHit(area.Center);
        if (hit?.IsBelow(target) == true)
            return true;
        // Something else may lie over its middle and a corner at most, or a smaller control stand there, as a reward does on a banner.
        var corners = OffCenter.Count(offset => GetHit(area.Center + offset * area.Size)?.IsBelow(target) == true);
        var whole = area.Grow(1);
        return corners >= 3 || corners > 0 && hit?.FindAbove<Selectable>()?.Rect.GetWorldArea() is { } upper
            && whole.Contains(upper.Min) && whole.Contains(upper.Max);
    }
}
