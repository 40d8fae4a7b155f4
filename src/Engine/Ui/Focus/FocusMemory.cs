using System.Numerics;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Ui;

/// <summary>
/// Remembers where the focus was on the screens and popups that led to the current one. It stores names and positions, because a screen may
/// be created again before the player returns to it.
/// </summary>
internal sealed class FocusMemory
{
    private const int MostMarks = 12;

    private readonly List<Mark> _marks = [];

    /// <param name="stops">All controls that can have the focus now. Earlier entries for any of them are removed, together with everything
    /// that was stored after them.</param>
    public void Note(FocusStop stop, List<FocusStop> stops)
    {
        var paths = stops.Select(static one => GetPath(one.Object)).ToHashSet();
        if (_marks.FindIndex(CountBelow(stops), mark => paths.Contains(mark.Path)) is var over and >= 0)
            _marks.RemoveRange(over, _marks.Count - over);
        if (_marks.Count == MostMarks)
            _marks.RemoveAt(0);
        _marks.Add(new Mark(stop.Object, stop.Area.Center, FindPage(stops)) { WasDefault = stop.Control is { IsDefault: true } });
    }

    /// <summary>Returns the screen or popup that is open, without the bar. Controls that only arrows reach don't count.</summary>
    public static Canvas? FindPage(List<FocusStop> stops) =>
        stops.Find(static stop => !FocusMap.IsAside(stop)) is { } own ? FocusStop.GetScreen(own.Object) : null;

    /// <summary>Returns the control that should get the focus after the focused one has disappeared.</summary>
    public FocusStop? Recall(List<FocusStop> stops)
    {
        var byPath = stops.ToLookup(static stop => GetPath(stop.Object));
        var pages = stops.Select(static stop => GetPath(FocusStop.GetScreen(stop.Object))).ToHashSet();
        // All screens share the bar. The player may have used it on another screen, so a new screen doesn't begin there.
        var known = _marks.Skip(CountBelow(stops)).LastOrDefault(mark => byPath[mark.Path].FirstOrDefault() is { } same
            && (!FocusMap.IsOnBar(same) || pages.Contains(mark.Page)));
        // Once the player has bought something, the focus doesn't move to the price of something else.
        if (known?.FindNearest(byPath[known.Path]) is { } same
            && (!known.IsGone || known.IsIn(same) || same.Object.FindAbove<FocusAside>() == null))
            return same;
        // The focused control was used up, for example a reward that the player has taken. The focus moves to the next step or to a
        // neighbour.
        var byScreen = stops.Where(static stop => !stop.IsDisabled && stop.Object.FindAbove<FocusAside>() == null)
            .ToLookup(static stop => FocusStop.GetScreen(stop.Object));
        if (_marks.FindLast(mark => mark.IsGone && mark.Screen != null && byScreen.Contains(mark.Screen)) is not { } gone)
            return null;
        // Another button may have taken its place, such as "Unlock" after "Lock".
        if (!gone.WasDefault && stops.Find(stop => !stop.IsDisabled && gone.IsIn(stop) && gone.IsBeside(stop.Object)) is { } successor)
            return successor;
        var left = byScreen[gone.Screen];
        // After sending a text, the player may want to write another one.
        var next = left.FirstOrDefault(stop => stop.Control is InputField { Text: "" } && gone.IsBeside(stop.Object))
            ?? left.FirstOrDefault(static stop => stop.Control is { IsDefault: true }) ?? gone.FindNearest(left);
        // On a closed tab, one more Enter would lead to another page. On the open one, it does nothing.
        return left.FirstOrDefault(stop => stop.Control is { IsChosen: true, ChoiceGroup: { } tabs } && tabs == next?.Control?.ChoiceGroup) ?? next;
    }

    public void Clear() => _marks.Clear();

    /// <summary>Returns an action that restores the present entries.</summary>
    public Action Keep()
    {
        List<Mark> marks = [.. _marks];
        return () =>
        {
            _marks.Clear();
            _marks.AddRange(marks);
        };
    }

    public void Forget(SceneObject window)
    {
        var path = GetPath(window) + "/";
        _marks.RemoveAll(mark => mark.Path.StartsWith(path, StringComparison.Ordinal));
    }

    /// <summary>Returns whether the player made their last choice on the screen that contains this control.</summary>
    public bool IsOnScreenOf(FocusStop stop) => _marks.Count > 0 && _marks[^1].Screen == FocusStop.GetScreen(stop.Object);

    /// <summary>
    /// Returns the number of entries that are older than the current visit. They belong to screens behind the current one. The same popup,
    /// for example for a reward, can appear over several screens.
    /// </summary>
    private int CountBelow(List<FocusStop> stops)
    {
        var screens = stops.Select(static stop => FocusStop.GetScreen(stop.Object)).ToHashSet();
        return _marks.FindLastIndex(mark => mark.IsShown && !screens.Contains(mark.Screen)) + 1;
    }

    private static string GetPath(SceneObject target) => target.Parent == null ? "" : $"{GetPath(target.Parent)}/{target.Name}";

    private static string GetPath(Canvas? screen) => screen == null ? "" : GetPath(screen.Object);

    private sealed class Mark(SceneObject target, Vector2 place, Canvas? page)
    {
        // Weak references, because the entries would otherwise keep closed screens and all their characters in memory.
        private readonly WeakReference _target = new(target), _screen = new(FocusStop.GetScreen(target));

        public string Path { get; } = GetPath(target);

        /// <summary>The path of the screen that was open.</summary>
        public string Page { get; } = GetPath(page);

        public bool WasDefault { get; init; }
        public Canvas? Screen => _screen.Target as Canvas;
        public bool IsShown => _target.Target is SceneObject { IsActive: true } target && target.IsAlive();
        public bool IsGone => !IsShown || ((SceneObject)_target.Target!).Get<Selectable>() is { Interactable: false };

        public bool IsBeside(SceneObject other) => Path[..Path.LastIndexOf('/')] == GetPath(other.Parent!);

        public bool IsIn(FocusStop stop) => stop.Area.Contains(place);

        public FocusStop? FindNearest(IEnumerable<FocusStop> stops) => stops.MinBy(stop => Vector2.DistanceSquared(stop.Area.Center, place));
    }
}
