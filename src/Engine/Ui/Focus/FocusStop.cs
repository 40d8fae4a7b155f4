using System.Numerics;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Ui;

/// <summary>
/// A place where the focus can be. It is either a control that the mouse could reach, or a scroll area without visible controls.
/// </summary>
/// <param name="Area">The part that is visible inside its scroll area, in canvas units from the middle of the view.</param>
/// <param name="Scroller">The scroll area that contains the control, or the scroll area itself.</param>
public sealed record FocusStop(SceneObject Object, Rect Area, Selectable? Control, ScrollRect? Scroller)
{
    /// <summary>The smallest visible size in canvas units. A control with less counts as scrolled away.</summary>
    private const float LeastSeen = 6;

    private const int CoverSteps = 12;

    private static readonly Vector2[] OffCenter = [new(-0.35f, 0.35f), new(0.35f, 0.35f), new(-0.35f, -0.35f), new(0.35f, -0.35f)];
    private static readonly List<Graphic> Hits = [];

    /// <summary>The visible part of the scroll area.</summary>
    public Rect? Window { get; } = Scroller?.Rect.GetSeenArea();

    /// <summary>The scroll area, and those around it. A page may contain lists.</summary>
    public IEnumerable<ScrollRect> Scrollers
    {
        get
        {
            for (var list = Scroller; list != null; list = list.Object.Parent?.FindAbove<ScrollRect>())
                yield return list;
        }
    }

    /// <summary>Whether the control is disabled and only explains why. The focus goes there only if the player moves it.</summary>
    public bool IsDisabled => Control is { Interactable: false };

    /// <summary>Returns all places where the focus can be now, in the order of the scene tree.</summary>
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

    /// <summary>Returns null if the object is hidden, covered or scrolled away, or doesn't react to a press.</summary>
    public static FocusStop? Of(SceneObject target) =>
        target.Get<Selectable>() is { } control ? Of(control) : target.Get<ScrollRect>() is { } scroller ? Of(scroller) : null;

    /// <summary>Returns the object that a press at this position would hit.</summary>
    public static SceneObject? GetHit(Vector2 place)
    {
        Hits.Clear();
        Canvas.Raycast(place, Hits);
        return Hits.Count > 0 ? Hits[0].Object : null;
    }

    /// <summary>
    /// Returns whether this object covers a control that the mouse could otherwise reach. Controls behind an open window don't count.
    /// </summary>
    public static bool IsAnyBehind(UiRect cover)
    {
        var area = cover.GetSeenArea();
        for (var step = 0; step <= CoverSteps; step++)
            foreach (var y in (ReadOnlySpan<float>)[area.Min.Y, area.Center.Y, area.Max.Y])
            {
                Hits.Clear();
                Canvas.Raycast(new Vector2(area.X + area.Width * step / CoverSteps, y), Hits);
                if (Hits.Find(hit => !hit.Object.IsBelow(cover.Object))?.Object.FindAbove<Selectable>() != null)
                    return true;
            }
        return false;
    }

    /// <summary>
    /// Returns the screen or popup that contains the object. This is its outermost canvas, apart from the one that contains everything.
    /// </summary>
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
        // A control still counts as reachable if something covers its middle and at most one corner. It also does if a smaller control lies
        // on it, such as a reward on a banner.
        var corners = OffCenter.Count(offset => GetHit(area.Center + offset * area.Size)?.IsBelow(target) == true);
        var whole = area.Grow(1);
        return corners >= 3 || corners > 0 && hit?.FindAbove<Selectable>()?.Rect.GetWorldArea() is { } upper
            && whole.Contains(upper.Min) && whole.Contains(upper.Max);
    }
}
