using System.Numerics;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Ui;

/// <summary>
/// Where the focus was on each of the screens and popups that lead to this one. It goes by names and places, since a screen
/// may have been made anew when the player comes back to it.
/// </summary>
internal sealed class FocusMemory
{
    private const int MostMarks = 12;

    private readonly List<Mark> _marks = [];

    /// <param name="stops">All that there are beside it. What was noted of them, and since, is over.</param>
    public void Note(FocusStop stop, List<FocusStop> stops)
    {
        var paths = stops.Select(static one => GetPath(one.Object)).ToHashSet();
        if (_marks.FindIndex(mark => paths.Contains(mark.Path)) is var over and >= 0)
            _marks.RemoveRange(over, _marks.Count - over);
        if (_marks.Count == MostMarks)
            _marks.RemoveAt(0);
        _marks.Add(new Mark(stop.Object, stop.Area.Center));
    }

    /// <summary>Where the focus belongs when it has lost its place.</summary>
    public FocusStop? Recall(List<FocusStop> stops)
    {
        var byPath = stops.ToLookup(static stop => GetPath(stop.Object));
        if (_marks.FindLast(mark => byPath.Contains(mark.Path)) is { } known)
            return known.FindNearest(byPath[known.Path]);
        // A control that was used up, such as a reward that is claimed, hands on to the next step or to its neighbour.
        var byScreen = stops.Where(static stop => stop.Object.FindAbove<FocusAside>() == null).ToLookup(static stop => FocusStop.GetScreen(stop.Object));
        if (_marks.FindLast(mark => mark.IsGone && mark.Screen != null && byScreen.Contains(mark.Screen)) is not { } gone)
            return null;
        return byScreen[gone.Screen].FirstOrDefault(static stop => stop.Control is { IsDefault: true }) ?? gone.FindNearest(byScreen[gone.Screen]);
    }

    public void Clear() => _marks.Clear();

    private static string GetPath(SceneObject target) => target.Parent == null ? "" : $"{GetPath(target.Parent)}/{target.Name}";

    private sealed class Mark(SceneObject target, Vector2 place)
    {
        // Held weakly: closed screens would stay in memory with all their figures.
        private readonly WeakReference _target = new(target), _screen = new(FocusStop.GetScreen(target));

        public string Path { get; } = GetPath(target);
        public Canvas? Screen => _screen.Target as Canvas;
        public bool IsGone =>
            _target.Target is not SceneObject { IsActive: true } target || !target.IsAlive() || target.Get<Selectable>() is { Interactable: false };

        public FocusStop? FindNearest(IEnumerable<FocusStop> stops) => stops.MinBy(stop => Vector2.DistanceSquared(stop.Area.Center, place));
    }
}
