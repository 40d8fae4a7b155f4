using System.Numerics;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Ui;

/// <summary>Remembers the controls through which the same arrow has led, so that the opposite arrow leads back.</summary>
internal sealed class FocusTrail
{
    /// <summary>The last one has the focus.</summary>
    private readonly List<SceneObject> _controls = [];
    private Vector2 _way;

    /// <summary>Returns the control to which an arrow leads. It leads back to where the focus came from, or else where the map says.</summary>
    public FocusStop? Follow(FocusStop from, Vector2 direction, List<FocusStop> stops, FocusMap map)
    {
        var next = map.GetNext(from, direction);
        if (FindWayBack(from, next, direction, stops, map) is { } last)
        {
            _controls.RemoveAt(_controls.Count - 1);
            return last;
        }
        // An arrow that leads nowhere changes nothing.
        if (next == null)
            return null;
        if (_controls.LastOrDefault() != from.Object || direction != _way)
        {
            _controls.Clear();
            _controls.Add(from.Object);
        }
        _controls.Add(next.Object);
        _way = direction;
        return next;
    }

    private FocusStop? FindWayBack(FocusStop from, FocusStop? next, Vector2 direction, List<FocusStop> stops, FocusMap map)
    {
        if (_controls.Count < 2 || _controls[^1] != from.Object || direction != -_way
            || stops.Find(stop => stop.Object == _controls[^2]) is not { } last)
            return null;
        // Shop: from the bar, Down leads to the open tab and not back to another one.
        var isClosedTab = last.Control is { IsChosen: false, ChoiceGroup: not null };
        // Cores: lists keep their order, because they may use a row's object again for another row.
        var isInSameList = last.Scroller != null && last.Scroller == from.Scroller;
        // Lobby: the arrow leads on if the shortest way from the last control to the next one comes through here, or if the next one is the
        // neighbour in a row of buttons.
        var leadsOn = next != null && next != last
            && (map.GetWay(last, next) == _way || direction.X != 0 && next.Object.Parent == from.Object.Parent);
        return isClosedTab || isInSameList || leadsOn ? null : last;
    }
}
