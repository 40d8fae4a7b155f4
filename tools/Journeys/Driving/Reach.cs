using System.Numerics;
using Kiv.Client.Ui;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;

namespace Kiv.Journeys.Driving;

/// <summary>Finds controls that players can click but can't reach with the arrow keys. It doesn't move the focus.</summary>
public static class Reach
{
    /// <summary>In canvas units. The edge of a button may reach this far over the end of its list.</summary>
    private const float LeastCutOff = 6;

    private static readonly float[] Thirds = [-0.3f, 0, 0.3f];

    public static IEnumerable<string> FindFlaws(SceneObject root)
    {
        var stops = FocusStop.Collect();
        return FindMissed(root, stops).Concat(FindCutOff(stops)).Concat(FindUnseen(stops)).Concat(FindMisled(stops));
    }

    /// <summary>
    /// Finds controls that never get the focus. Controls with "focus=false" are left out, since they have their own key or a twin. So are
    /// controls beside an open menu, which can be reached after it is closed.
    /// </summary>
    private static IEnumerable<string> FindMissed(SceneObject root, List<FocusStop> stops) =>
        from control in root.FindAll<Selectable>()
        where control is { Interactable: true, TakesFocus: true } && (FocusScope.Current == null || control.Object.IsBelow(FocusScope.Current.Object))
        where !stops.Exists(stop => stop.Control == control) && Looks.IsVisible(control) && IsMostlyHit(control)
        select $"{NameOf(control.Object)} can be clicked but takes no focus";

    private static IEnumerable<string> FindCutOff(List<FocusStop> stops)
    {
        var map = new FocusMap(stops);
        return from stop in stops
               let other = stops[0]
               where map.GetWay(other, stop) == null || map.GetWay(stop, other) == null
               select $"no arrows lead between {NameOf(stop.Object)} and {NameOf(other.Object)}";
    }

    private static IEnumerable<string> FindUnseen(List<FocusStop> stops) =>
        from stop in stops
        where !Looks.IsInView(stop.Area.Center, stop.Object) || stop.Control != null && !Looks.IsVisible(stop.Control) && !IsAppearing(stop.Object)
        select $"{NameOf(stop.Object)} takes the focus but can't be seen";

    /// <summary>Whether the control belongs to a window that has only just opened, and is still transparent.</summary>
    private static bool IsAppearing(SceneObject control)
    {
        for (var at = control; at != null; at = at.Parent)
            if (at.Get<Appearance>() != null && at.Get<Fade>() is { Alpha: < 0.05f })
                return true;
        return false;
    }

    /// <summary>
    /// Finds the yellow button if it is the only one, but Enter presses another control. Lists don't count, nor does what only arrows reach.
    /// Enter may lead to a waiting reward first.
    /// </summary>
    private static IEnumerable<string> FindMisled(List<FocusStop> stops) =>
        stops.FindAll(static stop => stop is { IsDisabled: false, Scroller: null } && stop.Object.FindAbove<FocusAside>() == null
            && stop.Object.Get<ControlLook>() is { Tone: "sun" } or { Look: "button_play" }) is [var main]
        && stops.Find(static stop => stop is { IsDisabled: false, Control.IsDefault: true }) is var pressed && pressed != main
        && pressed?.Object.FindName("RewardTag") == null
            ? [$"{NameOf(main.Object)} is the yellow button, but Enter presses {(pressed == null ? "nothing" : NameOf(pressed.Object))}"] : [];

    internal static bool IsMostlyHit(Selectable control)
    {
        var area = control.Rect.GetWorldArea();
        var places = Thirds.SelectMany(x => Thirds.Select(y => area.Center + new Vector2(x, y) * area.Size));
        return places.Count(place => FocusStop.GetHit(place)?.FindAbove<Selectable>() == control) > 4;
    }

    /// <summary>Returns whether a scroll area hides a part of a control that it could show.</summary>
    internal static bool IsCutOff(FocusStop stop)
    {
        var whole = stop.Control!.Rect.GetWorldArea();
        return stop.Scrollers.Select(static list => list.Rect.GetWorldArea()).Any(view => whole.Intersect(view) is var seen
            && (seen.Width < Math.Min(whole.Width, view.Width) - LeastCutOff || seen.Height < Math.Min(whole.Height, view.Height) - LeastCutOff));
    }

    internal static string NameOf(SceneObject control) => $"{control.FindAbove<UISlot>()?.SlotType}/{control.Parent?.Name}/{control.Name}";
}
