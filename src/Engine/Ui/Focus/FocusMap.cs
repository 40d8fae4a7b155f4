using System.Numerics;

namespace Kiv.Engine.Ui;

/// <summary>
/// Calculates where the arrow keys move the focus from each control. Left and Right stay in the row, and go on to the panel beside it. Up and
/// Down go to the nearest control, and enter a row at its chosen or main one. Where cards stand side by side, Left and Right lead from card to
/// card, and only Down leads to the small controls on a card. Detours make sure that every control can be reached.
/// </summary>
public sealed class FocusMap
{
    private const int None = -1;
    private const int MostDetoursTried = 40;

    /// <summary>The factor for sideways distances. It makes controls straight ahead count as nearer.</summary>
    private const float SidewaysCost = 3;

    /// <summary>
    /// The cost of leaving the column with Up or Down, and of leaving the row with Left or Right. Even the farthest control in the row counts
    /// as nearer than any other.
    /// </summary>
    private const float LeavesColumn = 40, LeavesRow = 10000;

    /// <summary>Left and Right leave the row only for a control that is this many times as far to the side as it is above or below.</summary>
    private const float ClearlyBeside = 2;

    /// <summary>Left and Right prefer a control that is only this much above or below the row to the panel behind it.</summary>
    private const float AlmostInRow = 12;

    /// <summary>The factor for controls on the bar that all screens share. It makes the screen's own controls count as nearer.</summary>
    private const float BarCost = 6;

    private static readonly Vector2[] Directions = [Vector2.UnitX, -Vector2.UnitX, Vector2.UnitY, -Vector2.UnitY];

    private readonly List<FocusStop> _stops;
    private readonly int[,] _links;

    /// <summary>The cards that stand side by side, by the small controls on them.</summary>
    private readonly Dictionary<FocusStop, FocusStop> _cards = new(ReferenceEqualityComparer.Instance);

    public FocusMap(List<FocusStop> stops)
    {
        _stops = stops;
        _links = new int[stops.Count, Directions.Length];
        foreach (var card in stops)
            if (stops.Exists(other => AreSideBySide(card, other)))
                foreach (var stop in stops)
                    if (LiesOn(card, stop))
                        _cards[stop] = card;
        for (var from = 0; from < stops.Count; from++)
            for (var way = 0; way < Directions.Length; way++)
                _links[from, way] = FindLink(stops[from], Directions[way]);
        while (AddDetour()) { }
    }

    public FocusStop? GetNext(FocusStop from, Vector2 direction) =>
        _links[_stops.IndexOf(from), Array.IndexOf(Directions, direction)] is var next and not None ? _stops[next] : null;

    /// <summary>Returns the direction of the first step on the shortest way, or null if there is no way.</summary>
    public Vector2? GetWay(FocusStop from, FocusStop to) =>
        Walk(_stops.IndexOf(from))[_stops.IndexOf(to)] is var way and not None ? Directions[way] : null;

    /// <summary>Returns the nearest control in this direction.</summary>
    /// <param name="list">The list in which the focus moves, or null.</param>
    internal static FocusStop? FindNearest(Rect from, Vector2 direction, IEnumerable<FocusStop> stops, ScrollRect? list = null) =>
        stops.Where(stop => LiesAhead(from, stop, direction, list)).MinBy(stop => GetCost(from, stop, direction, list));

    private int FindLink(FocusStop from, Vector2 direction)
    {
        if (Takes(from, direction))
            return None;
        var stops = _stops.FindAll(stop => !IsBarred(from, stop, direction));
        // Inside a list, the focus first moves to the list's other controls, and leaves the list only at its end.
        var staysInside = from.Scroller is { } list && (direction.X != 0 ? list.Horizontal : list.Vertical);
        var nearest = (staysInside ? FindNearest(from, direction, stops.Where(stop => stop.Scroller == from.Scroller)) : null)
            ?? FindNearest(from, direction, stops);
        var next = FindOnCard(from, direction)
            ?? (direction.X != 0 ? FindBeside(from, nearest, direction, stops) : FindAboveOrBelow(from, nearest, direction, stops));
        return next == null ? None : _stops.IndexOf(next);
    }

    private static FocusStop? FindNearest(FocusStop from, Vector2 direction, IEnumerable<FocusStop> stops) =>
        stops.Where(stop => LiesAhead(from.Area, stop, direction, from.Scroller))
            .MinBy(stop => GetCost(from.Area, stop, direction, from.Scroller) * (IsOnBar(stop) && !IsOnBar(from) ? BarCost : 1));

    private FocusStop? FindBeside(FocusStop from, FocusStop? next, Vector2 direction, List<FocusStop> stops)
    {
        // A nearer control in another row may lie too far above or below to be clearly beside this one, but no arrow should jump over it.
        // If it is more above or below than to the side, the whole row counts as above or below.
        if (next != null && GetAside(from.Area, next, 0, from.Scroller) >= -4)
        {
            next = stops.Where(stop => AreInOnePlace(next, stop) && IsBeside(next.Area, stop.Area) && IsAside(stop) == IsAside(next)
                && (Vector2.Dot(stop.Area.Center - from.Area.Center, direction) > 0 || GetGap(from.Area, stop.Area, 0) < 0))
                .MinBy(stop => GetGap(from.Area, stop.Area, 0)) ?? next;
            if (GetGap(from.Area, next.Area, 0) < GetGap(from.Area, next.Area, 1) || IsInOtherRow(from, next))
                next = null;
        }
        if (next == null || GetAside(from.Area, next, 0, from.Scroller) >= AlmostInRow)
            next = FindInPanel(from, direction) ?? next;
        if (next != null && Contains(from, next))
            next = FindMain(from, next, direction) ?? next;
        // From beside a list, they lead to its chosen row.
        if (next?.Scroller is { Vertical: true } list && from.Scroller != list)
            next = _stops.Find(stop => stop.Scroller == list && stop.Control is { IsChosen: true } && GetGap(next.Area, stop.Area, 0) < -4) ?? next;
        // At the left edge of a list, Left leads to the open tab above the list. Up would first go through all rows above.
        return direction.X < 0 && from.Scroller is { Vertical: true }
            && (next == null || next.Control?.ChoiceGroup != null && next.Scroller == null && !IsBeside(from.Area, next.Area))
            ? _stops.FindLast(stop => stop.Control is { IsChosen: true, ChoiceGroup: not null } && !IsAside(stop) && stop.Scroller == null
                && stop.Area.Center.Y > from.Area.Center.Y) ?? next
            : next;
    }

    private FocusStop? FindAboveOrBelow(FocusStop from, FocusStop? next, Vector2 direction, List<FocusStop> stops)
    {
        if (next == null)
            return null;
        // These arrows don't lead into a panel beside the control while there is anything else above or below.
        if (IsInPanelAside(from, next))
            next = FindNearest(from, direction, stops.Where(stop => !IsOnBar(stop) && !IsInPanelAside(from, stop))) ?? next;
        next = FindInTurn(from, next, direction) ?? next;
        next = FindEntry(from, FindMain(from, next, direction) ?? next);
        return FindAboveList(from, next, direction) ?? next;
    }

    /// <summary>
    /// From a card, Down leads to a small control on it. Of several, that is the last one in the row, which usually leads on. Up leads back
    /// to the card. Returns null if the arrow leads elsewhere.
    /// </summary>
    private FocusStop? FindOnCard(FocusStop from, Vector2 direction)
    {
        if (direction == -Vector2.UnitY)
            return _stops.Where(stop => _cards.GetValueOrDefault(stop) == from).OrderBy(IsAside).ThenByDescending(static stop => stop.Area.Center.X)
                .FirstOrDefault();
        return direction == Vector2.UnitY && _cards.TryGetValue(from, out var card)
            ? FindNearest(from.Area, direction, _stops.Where(stop => _cards.GetValueOrDefault(stop) == card), from.Scroller) ?? card : null;
    }

    /// <summary>
    /// Returns whether the usual ways don't lead there. From elsewhere, they lead to cards and not to the small controls on them. From a small
    /// control, they don't lead to its own card, and Left and Right lead to the small controls of the next card and not to that card. Left and
    /// Right lead to the bar only in its own row.
    /// </summary>
    private bool IsBarred(FocusStop from, FocusStop to, Vector2 direction) =>
        direction.X != 0 && IsOnBar(to) && !IsOnBar(from) && !IsBeside(from.Area, to.Area)
        || (!_cards.TryGetValue(from, out var card) ? _cards.ContainsKey(to) : to == card || direction.X != 0 && _cards.ContainsValue(to));

    /// <summary>
    /// Where the rows of a list stand to the left and right in turn, Up and Down don't jump over one. Returns null if they don't.
    /// </summary>
    private FocusStop? FindInTurn(FocusStop from, FocusStop next, Vector2 direction)
    {
        if (from.Scroller is not { Vertical: true } list || next.Scroller != list || IsAside(from))
            return null;
        var inList = _stops.FindAll(stop => stop.Scroller == list && !IsAside(stop));
        return inList.Where(stop => !IsBeside(from.Area, stop.Area) && !IsBeside(next.Area, stop.Area)
            && LiesAhead(from.Area, stop, direction, list) && LiesAhead(stop.Area, next, direction, list)
            && !inList.Exists(other => other != stop && IsBeside(stop.Area, other.Area)))
            .MinBy(stop => Math.Abs(stop.Area.Center.Y - from.Area.Center.Y));
    }

    /// <summary>
    /// Up and Down enter a row of tabs or cards at the chosen one, and a row of buttons at the one for the next step, and not at one that
    /// leads back or costs something.
    /// </summary>
    private FocusStop FindEntry(FocusStop from, FocusStop next)
    {
        var (tabs, cards) = (next.Control?.ChoiceGroup, next.Scroller is { Vertical: false } list ? list : null);
        var entersTabs = tabs != null && from.Control?.ChoiceGroup != tabs;
        var entersCards = cards != null && from.Scroller != cards;
        var entersButtons = next.Control is { IsCancel: true } || IsAside(next);
        return _stops.Find(stop => stop.Control is { } control && IsBeside(next.Area, stop.Area)
            && (control.IsChosen && (entersTabs && control.ChoiceGroup == tabs || entersCards && stop.Scroller == cards)
                || control.IsDefault && entersButtons && stop.Object.Parent == next.Object.Parent)) ?? next;
    }

    /// <summary>
    /// Up and Down don't jump over the page's main button between the tabs and the list, even if it stands far to the side. Returns null if
    /// there is none.
    /// </summary>
    private FocusStop? FindAboveList(FocusStop from, FocusStop next, Vector2 direction) =>
        from.Scroller == next.Scroller || (direction.Y > 0 ? from : next).Window is not { } list ? null
        : _stops.Find(stop => stop.Control is { IsDefault: true } && stop.Scroller == null && stop.Area.Bottom >= list.Top - 4
            && stop.Area.Top <= (direction.Y > 0 ? next : from).Area.Bottom + 4);

    private static bool IsInOtherRow(FocusStop from, FocusStop next) => from.Scroller is { Vertical: true } list && next.Scroller == list
        && Navigation.GetRow(from.Control!, list) != Navigation.GetRow(next.Control!, list);

    /// <summary>
    /// Up and Down go from button to button of a list's rows, and Left and Right from a row to its button. From the button, they go to what
    /// explains the row, such as its rewards. Returns null if the next control is no such explanation, or its row has no button.
    /// </summary>
    private FocusStop? FindMain(FocusStop from, FocusStop next, Vector2 direction)
    {
        if (!IsAside(next) || next.Scroller == null && direction.Y != 0)
            return null;
        var main = _stops.Where(stop => stop.Scroller == next.Scroller && !IsAside(stop) && LiesAhead(from.Area, stop, direction, next.Scroller)
            && (direction.X != 0 ? Contains(from, stop) : IsBeside(next.Area, stop.Area) && !IsBeside(from.Area, stop.Area)))
            .MinBy(stop => Math.Abs(stop.Area.Center.X - next.Area.Center.X));
        // If the row is a control too, its button may be above or below the explanation.
        return main != null && Contains(main, next) ? _stops.Find(stop => stop != main && !IsAside(stop) && Contains(main, stop)) ?? main : main;
    }

    /// <summary>
    /// At the end of a row, Left and Right go to the panel beside it, even if none of the panel's controls is in the row. They prefer its
    /// default control, and avoid those that explain, cost or end something.
    /// </summary>
    private FocusStop? FindInPanel(FocusStop from, Vector2 direction) =>
        _stops.Where(stop => !IsOnBar(stop) && IsInPanelBeside(from, stop, direction))
            .OrderBy(IsAside).ThenBy(static stop => stop.Control is not { IsDefault: true, Interactable: true })
            .ThenBy(stop => Vector2.DistanceSquared(from.Area.Center, stop.Area.Center)).FirstOrDefault();

    private static bool IsInPanelAside(FocusStop from, FocusStop stop) =>
        IsInPanelBeside(from, stop, Vector2.UnitX) || IsInPanelBeside(from, stop, -Vector2.UnitX);

    private static bool IsInPanelBeside(FocusStop from, FocusStop stop, Vector2 direction)
    {
        for (var at = stop.Object.Parent; at?.Get<UiRect>() is { } panel; at = at.Parent)
        {
            var area = panel.GetSeenArea();
            if (Vector2.Dot(area.Center - from.Area.Center, direction) <= 0 || GetGap(from.Area, area, 0) < -4)
                return false;
            if (area.Min.Y < from.Area.Center.Y && from.Area.Center.Y < area.Max.Y)
                return true;
        }
        return false;
    }

    private static bool AreSideBySide(FocusStop card, FocusStop other) => AreInOnePlace(card, other) && GetGap(card.Area, other.Area, 0) > -4
        && Math.Abs(card.Area.Center.Y - other.Area.Center.Y) < 2 && Math.Abs(card.Area.Height - other.Area.Height) < 2;

    private static bool LiesOn(FocusStop card, FocusStop stop) => AreInOnePlace(card, stop) && Contains(card, stop)
        && stop.Area.Width < card.Area.Width && stop.Area.Height < card.Area.Height;

    private static bool AreInOnePlace(FocusStop a, FocusStop b) =>
        a.Scroller == b.Scroller && FocusStop.GetScreen(a.Object) == FocusStop.GetScreen(b.Object);

    private static bool Contains(FocusStop card, FocusStop stop) => card.Area.Contains(stop.Area.Center);

    internal static bool IsAside(FocusStop stop) => stop.Object.FindAbove<FocusAside>() != null;

    internal static bool IsOnBar(FocusStop stop) => stop.Object.FindAbove<FocusAside>() is { IsBar: true };

    private static bool IsBeside(Rect from, Rect to) => GetGap(from, to, 1) < -4;

    private static bool Takes(FocusStop stop, Vector2 direction) => stop.Control is IMove mover && mover.Keeps(direction);

    /// <summary>
    /// Returns whether a control is in this direction. Neighbours in a row don't count as above or below, even if one of them is slightly
    /// higher.
    /// </summary>
    private static bool LiesAhead(Rect from, FocusStop stop, Vector2 direction, ScrollRect? list)
    {
        var (to, axis) = (stop.Area, direction.X != 0 ? 0 : 1);
        return Vector2.Dot(to.Center - from.Center, direction) > 1
            && (GetGap(from, to, 1 - axis) < -4 || GetGap(from, to, axis) > -Math.Min(from.Size[axis], to.Size[axis]) / 2)
            && (axis == 1 || GetAside(from, stop, axis, list) is var aside
                && (aside < -4 || GetGap(from, to, axis) > ClearlyBeside * aside));
    }

    private static float GetCost(Rect from, FocusStop stop, Vector2 direction, ScrollRect? list)
    {
        var axis = direction.X != 0 ? 0 : 1;
        var (aside, apart) = (GetAside(from, stop, axis, list), Vector2.Abs(stop.Area.Center - from.Center));
        return Math.Max(0, GetGap(from, stop.Area, axis)) + (aside > -4 ? (axis == 0 ? LeavesRow : LeavesColumn) + SidewaysCost * aside : 0)
            + 0.1f * apart[axis] + 0.2f * apart[1 - axis];
    }

    /// <summary>
    /// Returns how far a control lies off the straight way. If that way leads into a list, none of the list's controls lies off it.
    /// </summary>
    private static float GetAside(Rect from, FocusStop stop, int axis, ScrollRect? list)
    {
        var (across, to) = (1 - axis, stop.Area);
        if (stop.Scroller != list && stop.Window is { } window && window.Min[across] < from.Center[across] && from.Center[across] < window.Max[across])
            to = window;
        return GetGap(from, to, across);
    }

    /// <summary>Returns the distance along an axis. It is negative if the two overlap.</summary>
    private static float GetGap(Rect a, Rect b, int axis) => Math.Max(a.Min[axis], b.Min[axis]) - Math.Min(a.Max[axis], b.Max[axis]);

    /// <summary>
    /// Changes one arrow key of a control so that it leads to a control that couldn't be reached before. Keeps the change only if more
    /// controls can be reached in total.
    /// </summary>
    private bool AddDetour()
    {
        var all = Enumerable.Range(0, _stops.Count);
        var walks = all.Select(Walk).ToList();
        var missing = walks.Sum(CountMissing);
        var detours =
            from start in all
            from end in all
            where walks[start][end] == None
            from way in Enumerable.Range(0, Directions.Length)
            where Vector2.Dot(_stops[end].Area.Center - _stops[start].Area.Center, Directions[way]) >= 0 && !Takes(_stops[start], Directions[way])
            let isAhead = LiesAhead(_stops[start].Area, _stops[end], Directions[way], _stops[start].Scroller)
            where (isAhead || Directions[way].Y != 0) && !IsBarred(_stops[start], _stops[end], Directions[way])
            orderby GetCost(_stops[start].Area, _stops[end], Directions[way], _stops[start].Scroller) + (isAhead ? 0 : 200)
            select (start, way, end);
        foreach (var (start, way, end) in detours.Take(MostDetoursTried))
        {
            var old = _links[start, way];
            _links[start, way] = end;
            if (all.Sum(stop => CountMissing(Walk(stop))) < missing)
                return true;
            _links[start, way] = old;
        }
        return false;
    }

    private static int CountMissing(int[] walk) => walk.AsSpan().Count(None);

    /// <summary>Returns, for each control, the direction in which the shortest way to it begins.</summary>
    private int[] Walk(int start)
    {
        var firstWays = new int[_stops.Count];
        Array.Fill(firstWays, None);
        firstWays[start] = 0;
        var waiting = new Queue<int>([start]);
        while (waiting.TryDequeue(out var at))
            for (var way = 0; way < Directions.Length; way++)
            {
                if (_links[at, way] is not (var next and not None) || firstWays[next] != None)
                    continue;
                firstWays[next] = at == start ? way : firstWays[at];
                waiting.Enqueue(next);
            }
        return firstWays;
    }
}
