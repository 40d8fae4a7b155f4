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
        if (_marks.FindIndex(CountBelow(stops), mark => paths.Contains(mark.Path)) is var over and >= 0)
            _marks.RemoveRange(over, _marks.Count - over);
        if (_marks.Count == MostMarks)
            _marks.RemoveAt(0);
        _marks.Add(new Mark(stop.Object, stop.Area.Center));
    }

    /// <summary>Where the focus belongs when it has lost its place.</summary>
    public FocusStop? Recall(List<FocusStop> stops)
    {
        var byPath = stops.ToLookup(static stop => GetPath(stop.Object));
        if (_marks.Skip(CountBelow(stops)).LastOrDefault(mark => byPath.Contains(mark.Path)) is { } known)
            return known.FindNearest(byPath[known.Path]);
        // A control that was used up, such as a reward that is claimed, hands on to the next step or to its neighbour.
        var byScreen = stops.Where(static stop => !stop.IsDisabled && stop.Object.FindAbove<FocusAside>() == null)
            .ToLookup(static stop => FocusStop.GetScreen(stop.Object));
        if (_marks.FindLast(mark => mark.IsGone && mark.Screen != null && byScreen.Contains(mark.Screen)) is not { } gone)
            return null;
        var left = byScreen[gone.Screen];
        // A player who has sent a text may write more.
        return left.FirstOrDefault(stop => stop.Control is InputField { Text: "" } && gone.IsBeside(stop.Object))
            ?? left.FirstOrDefault(static stop => stop.Control is { IsDefault: true }) ?? gone.FindNearest(left);
    }

    public void Clear() => _marks.Clear();

    public void Forget(SceneObject window)
    {
        var path = GetPath(window) + "/";
        _marks.RemoveAll(mark => mark.Path.StartsWith(path, StringComparison.Ordinal));
    }

    /// <summary>Whether the player's last choice was made on the screen of this stop.</summary>
    public bool IsOnScreenOf(FocusStop stop) => _marks.Count > 0 && _marks[^1].Screen == FocusStop.GetScreen(stop.Object);

    /// <summary>
    /// The marks up to the last one on a screen that lies covered below the stops. They are older than this visit: the same popup, such as that of a
    /// reward, comes up again and again over different screens.
    /// </summary>
    private int CountBelow(List<FocusStop> stops)
    {
        var screens = stops.Select(static stop => FocusStop.GetScreen(stop.Object)).ToHashSet();
        return _marks.FindLastIndex(mark => mark.IsShown && !screens.Contains(mark.Screen)) + 1;
    }

    private static string GetPath(SceneObject target) => target.Parent == null ? "" : $"{GetPath(target.Parent)}/{target.Name}";

    private sealed class Mark(SceneObject target, Vector2 place)
    {
        // Held weakly: closed screens would stay in memory with all their figures.
        private readonly WeakReference _target = new(target), _screen = new(FocusStop.GetScreen(target));

        public string Path { get; } = GetPath(target);
        public Canvas? Screen => _screen.Target as Canvas;
        public bool IsShown => _target.Target is SceneObject { IsActive: true } target && target.IsAlive();
        public bool IsGone => !IsShown || ((SceneObject)_target.Target!).Get<Selectable>() is { Interactable: false };

        public bool IsBeside(SceneObject other) => Path[..Path.LastIndexOf('/')] == GetPath(other.Parent!);

        public FocusStop? FindNearest(IEnumerable<FocusStop> stops) => stops.MinBy(stop => Vector2.DistanceSquared(stop.Area.Center, place));
    }
}
