using System.Numerics;

namespace Kiv.Engine.Ui;

/// <summary>
/// Calculates where the arrow keys move the focus from each control. <see cref="FindNext"/> lists the rules for this. Detours make sure that
/// every control can be reached.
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
                _links[from, way] = Keeps(stops[from], Directions[way]) || FindNext(stops[from], Directions[way]) is not { } next
                    ? None : stops.IndexOf(next);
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

    /// <summary>
    /// Returns the control to which an arrow leads. The first rule that finds one counts. Beside each rule stands a screen that needs it, and
    /// <c>FocusTests</c> names the same screen above the rule's test. Two things can still change the answer: <see cref="AddDetour"/>, if some
    /// control couldn't be reached, and <see cref="FocusTrail"/>, if the arrow leads back.
    /// </summary>
    private FocusStop? FindNext(FocusStop from, Vector2 direction)
    {
        if (direction.X != 0)
        {
            var beside = FindNearestBeside(from, direction);
            return FindButtonOnRow(from, beside, direction) // Cores: Right leads from a core to its button
                ?? FindChosenRow(from, beside) // Training: Right leads from the groups to the chosen training
                ?? FindInRow(from, beside) // all screens
                ?? FindInPanel(from, direction) // Lobby: Right leads from Plaza to Play
                ?? beside // Mail: Left leads from the cross in the corner to the tabs
                ?? FindOpenTab(from, direction); // Skills: Left leads from the list to the open tab
        }
        if (FindOnCard(from, direction) is { } onCard) // Modes: Down leads from a mode to its button
            return onCard;
        if (FindNearestAboveOrBelow(from, direction) is not { } next)
            return null;
        return FindAboveList(from, next, direction) // Trophies: Down leads from the tabs to Claim
            ?? FindChosen(next) // Shop: Up leads from the goods to the open tab
            ?? FindNextStep(next) // Purchase: Down leads to Buy and not to Cancel
            ?? FindButtonInList(from, next, direction) // Quests: Down leads from the tabs to Claim and not to a reward
            ?? FindInTurn(from, next, direction) // Levels: Down follows the winding path
            ?? next; // all screens
    }

    /// <summary>
    /// Returns the nearest control to the left or right, or null if the nearest ones are more above or below than beside this one.
    /// </summary>
    private FocusStop? FindNearestBeside(FocusStop from, Vector2 direction)
    {
        var next = FindNearest(from, direction);
        if (next == null || GetAside(from.Area, next, 0, from.Scroller) < -4)
            return next;
        // Lobby: Right doesn't jump over a nearer control in that row.
        next = _stops.Where(stop => !IsBarred(from, stop, direction) && AreInOnePlace(next, stop) && IsBeside(next.Area, stop.Area)
            && IsAside(stop) == IsAside(next)
            && (Vector2.Dot(stop.Area.Center - from.Area.Center, direction) > 0 || GetGap(from.Area, stop.Area, 0) < 0))
            .MinBy(stop => GetGap(from.Area, stop.Area, 0)) ?? next;
        // Characters: if the nearest control in that row is above or below, the whole row counts as above or below.
        var isAboveOrBelow = GetGap(from.Area, next.Area, 0) < GetGap(from.Area, next.Area, 1);
        // Quests: from a reward at the left edge of the list, Left leads to the open tab and not to the nearest one.
        var isTabAboveList = from.Scroller is { Vertical: true } && next.Control?.ChoiceGroup != null;
        return isAboveOrBelow || isTabAboveList || IsInOtherRow(from, next) ? null : next;
    }

    /// <summary>
    /// Returns the nearest control above or below. It is in a panel beside this control only if there is nothing else. Otherwise Up would lead
    /// from the players in a custom room to its settings.
    /// </summary>
    private FocusStop? FindNearestAboveOrBelow(FocusStop from, Vector2 direction)
    {
        var next = FindNearest(from, direction);
        return next == null || !IsInPanelAside(from, next) ? next
            : FindNearest(from, direction, stop => !IsOnBar(stop) && !IsInPanelAside(from, stop)) ?? next;
    }

    /// <summary>Inside a list, the focus first moves to the list's other controls, and leaves the list only at its end.</summary>
    private FocusStop? FindNearest(FocusStop from, Vector2 direction) =>
        (from.Scroller is { } list && (direction.X != 0 ? list.Horizontal : list.Vertical)
            ? FindNearest(from, direction, stop => stop.Scroller == list) : null) ?? FindNearest(from, direction, static _ => true);

    private FocusStop? FindNearest(FocusStop from, Vector2 direction, Func<FocusStop, bool> counts) =>
        _stops.Where(stop => LiesAhead(from.Area, stop, direction, from.Scroller) && !IsBarred(from, stop, direction) && counts(stop))
            .MinBy(stop => GetCost(from.Area, stop, direction, from.Scroller) * (IsOnBar(stop) && !IsOnBar(from) ? BarCost : 1));

    /// <summary>If a whole row is a control, Left and Right lead to the row's button before they lead to what explains the row.</summary>
    private FocusStop? FindButtonOnRow(FocusStop from, FocusStop? next, Vector2 direction) =>
        next != null && IsAside(next) && Contains(from, next) && FindButton(from) is { } button
            && LiesAhead(from.Area, button, direction, from.Scroller) ? button : null;

    /// <summary>From beside a list, Left and Right lead to its chosen row.</summary>
    private FocusStop? FindChosenRow(FocusStop from, FocusStop? next) => next?.Scroller is { Vertical: true } list && from.Scroller != list
        ? _stops.Find(stop => stop.Scroller == list && stop.Control is { IsChosen: true } && GetGap(next.Area, stop.Area, 0) < -4) : null;

    private static FocusStop? FindInRow(FocusStop from, FocusStop? next) =>
        next != null && GetAside(from.Area, next, 0, from.Scroller) < AlmostInRow ? next : null;

    /// <summary>
    /// At the end of a row, Left and Right go to the panel beside it, even if none of the panel's controls is in the row. They prefer its
    /// default control, and avoid those that explain, cost or end something.
    /// </summary>
    private FocusStop? FindInPanel(FocusStop from, Vector2 direction) =>
        _stops.Where(stop => IsInPanelBeside(from, stop, direction))
            .OrderBy(IsAside).ThenBy(static stop => stop.Control is not { IsDefault: true, Interactable: true })
            .ThenBy(stop => Vector2.DistanceSquared(from.Area.Center, stop.Area.Center)).FirstOrDefault();

    /// <summary>At the left edge of a list, Left leads to the open tab. Up would first go through all rows above.</summary>
    private FocusStop? FindOpenTab(FocusStop from, Vector2 direction) => direction.X < 0 && from.Scroller is { Vertical: true }
        ? _stops.FindLast(static stop => stop is { Scroller: null, Control: { IsChosen: true, ChoiceGroup: not null } }) : null;

    /// <summary>From a card, Down leads to the small controls on it. From them, Up leads back to the card.</summary>
    private FocusStop? FindOnCard(FocusStop from, Vector2 direction) =>
        direction.Y < 0 ? _stops.Where(stop => _cards.GetValueOrDefault(stop) == from).MinBy(IsAside)
        : _cards.TryGetValue(from, out var card)
            ? FindNearest(from.Area, direction, _stops.Where(stop => _cards.GetValueOrDefault(stop) == card), from.Scroller) ?? card : null;

    /// <summary>Up and Down don't jump over the page's main button between the tabs and the list, even if it stands far to the side.</summary>
    private FocusStop? FindAboveList(FocusStop from, FocusStop next, Vector2 direction)
    {
        var (upper, lower) = direction.Y > 0 ? (next, from) : (from, next);
        return lower.Window is not { } list ? null : _stops.Find(stop => stop is { Scroller: null, Control.IsDefault: true }
            && stop.Area.Bottom >= list.Top && stop.Area.Top <= upper.Area.Bottom);
    }

    /// <summary>Up and Down enter a row of tabs or cards at the chosen one.</summary>
    private FocusStop? FindChosen(FocusStop next) => _stops.Find(stop => stop.Control is { IsChosen: true } && IsBeside(next.Area, stop.Area)
        && (next.Control?.ChoiceGroup is { } tabs && stop.Control.ChoiceGroup == tabs
            || next.Scroller is { Vertical: false } cards && stop.Scroller == cards));

    /// <summary>Up and Down enter a row of buttons at the one for the next step, and not at one that leads back or costs something.</summary>
    private FocusStop? FindNextStep(FocusStop next) => next.Control is { IsCancel: true } || IsAside(next)
        ? _stops.Find(stop => stop.Control is { IsDefault: true } && stop.Object.Parent == next.Object.Parent && IsBeside(next.Area, stop.Area))
        : null;

    /// <summary>Up and Down go from button to button of a list's rows, and pass what explains a row, such as its rewards.</summary>
    private FocusStop? FindButtonInList(FocusStop from, FocusStop next, Vector2 direction)
    {
        if (next.Scroller is not { } list || !IsAside(next))
            return null;
        var main = _stops.Where(stop => stop.Scroller == list && !IsAside(stop) && LiesAhead(from.Area, stop, direction, list)
            && IsBeside(next.Area, stop.Area) && !IsBeside(from.Area, stop.Area)).MinBy(stop => Math.Abs(stop.Area.Center.X - next.Area.Center.X));
        // If the whole row is a control, its button may be above or below what explains the row.
        return main != null && Contains(main, next) ? FindButton(main) ?? main : main;
    }

    /// <summary>Where the rows of a list stand to the left and right in turn, Up and Down don't jump over one.</summary>
    private FocusStop? FindInTurn(FocusStop from, FocusStop next, Vector2 direction)
    {
        if (from.Scroller is not { Vertical: true } list)
            return null;
        var inList = _stops.FindAll(stop => stop.Scroller == list && !IsAside(stop));
        return inList.Where(stop => LiesAhead(from.Area, stop, direction, list) && LiesAhead(stop.Area, next, direction, list)
            && !inList.Exists(other => other != stop && IsBeside(stop.Area, other.Area)))
            .MinBy(stop => Math.Abs(stop.Area.Center.Y - from.Area.Center.Y));
    }

    /// <summary>
    /// Returns whether an arrow passes over a control, even if it is the nearest one. From elsewhere, arrows lead to cards and not to the small
    /// controls on them. Left and Right lead from a small control to those of the next card and not to that card. They lead to the bar only in
    /// its own row.
    /// </summary>
    private bool IsBarred(FocusStop from, FocusStop to, Vector2 direction) =>
        direction.X != 0 && IsOnBar(to) && !IsOnBar(from) && !IsBeside(from.Area, to.Area)
        || (_cards.ContainsKey(from) ? direction.X != 0 && _cards.ContainsValue(to) : _cards.ContainsKey(to));

    private FocusStop? FindButton(FocusStop row) => _stops.Find(stop => stop != row && !IsAside(stop) && Contains(row, stop));

    /// <summary>Levels: Left and Right don't lead from one row of a list to another.</summary>
    private static bool IsInOtherRow(FocusStop from, FocusStop next) => from.Scroller is { Vertical: true } list && next.Scroller == list
        && Navigation.GetRow(from.Control!, list) != Navigation.GetRow(next.Control!, list);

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
        && Math.Abs(card.Area.Center.Y - other.Area.Center.Y) < 2;

    private static bool LiesOn(FocusStop card, FocusStop stop) =>
        AreInOnePlace(card, stop) && Contains(card, stop) && stop.Area.Width < card.Area.Width;

    private static bool AreInOnePlace(FocusStop a, FocusStop b) =>
        a.Scroller == b.Scroller && FocusStop.GetScreen(a.Object) == FocusStop.GetScreen(b.Object);

    private static bool Contains(FocusStop card, FocusStop stop) => card.Area.Contains(stop.Area.Center);

    internal static bool IsAside(FocusStop stop) => stop.Object.FindAbove<FocusAside>() != null;

    internal static bool IsOnBar(FocusStop stop) => stop.Object.FindAbove<FocusAside>() is { IsBar: true };

    private static bool IsBeside(Rect from, Rect to) => GetGap(from, to, 1) < -4;

    private static bool Keeps(FocusStop stop, Vector2 direction) => stop.Control is IMove mover && mover.Keeps(direction);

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
            where Vector2.Dot(_stops[end].Area.Center - _stops[start].Area.Center, Directions[way]) >= 0 && !Keeps(_stops[start], Directions[way])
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
