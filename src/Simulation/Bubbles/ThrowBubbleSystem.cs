/*
 * Moves thrown bubbles over the board in two stages. ThrowBubbleSystem keeps the running flights
 * and, whenever a step of one is due, picks the next cell, a landing or a removal. Apart from the
 * bubble's fuse it changes nothing on the board, but sends its decisions as one
 * ChangeThrownBubbleStateEventData. ThrownBubbleStateSystem collects those events and carries them
 * out in its own Update, where it moves, lands or removes the bubbles. The next step starts from
 * bubble.Coordinate, which the second system sets, so a state has to be applied before the
 * following step of that flight is due.
 */
namespace Kiv.Simulation.Bubbles;

using EStatus = ThrowBubbleEventData.EStatus;
using ThrownBubble = ThrowBubbleEventData.ThrownBubble;
using ThrownBubbleState = ChangeThrownBubbleStateEventData.ThrownBubbleState;

/// <summary>
/// The judge of a match without a server. A thrown bubble flies five cells, and then hops from cell to cell until it finds a free one.
/// Once, it can leave the board and come back in on the other side.
/// </summary>
public sealed class ThrowBubbleSystem(GameCore core) : GameSystem(core)
{
    private const int ThrowLength = 5;
    private const float ThrowDuration = 0.44f;
    private const float HopDuration = 0.14f;
    /// <summary>
    /// Counting from 0, the first crossing is allowed and the second removes the bubble.
    /// </summary>
    private const int MaxCrossings = 2;

    /// <summary>
    /// Keyed by the bubble's UID. Each value carries the status that selects the next step and the
    /// match time in seconds at which it is due.
    /// </summary>
    private readonly OrderedDictionary<uint, ThrownBubble> _flying = [];
    private readonly List<uint> _ended = [];

    public override ESystemOrder Order => ESystemOrder.kThrowBubbleSystem;

    /// <summary>
    /// TryAdd keeps the running flight if the same bubble is reported again before it has ended.
    /// </summary>
    public override void Initailize() =>
        Listen<ThrowBubbleEventData>(thrown => _flying.TryAdd(thrown.ThrownBubbleData.UID, thrown.ThrownBubbleData));

    public override void Update(float timeDelta)
    {
        if (_flying.Count == 0)
            return;
        List<ThrownBubbleState> states = [];
        // Goes by index because SetAt replaces entries during the loop. Ended flights are only
        // noted here and removed afterwards, so that no index shifts and no flight is skipped.
        for (int i = 0; i < _flying.Count; i++)
        {
            var thrown = _flying.GetAt(i).Value;
            if (thrown.Timestamp > Core.CurrentTime)
                continue;
            if (Core.GetTileObject<Bubble>(thrown.UID) is { } bubble && Step(bubble, ref thrown, states))
                _flying.SetAt(i, thrown);
            else
                _ended.Add(thrown.UID);
        }
        foreach (uint uid in _ended)
            _flying.Remove(uid);
        _ended.Clear();
        if (states.Count > 0)
            Core.Events.SendEvent(new ChangeThrownBubbleStateEventData(states, Core.CurrentTimestamp));
    }

    protected override void OnDispose() => _flying.Clear();

    /// <summary>Returns whether the bubble flies on.</summary>
    private bool Step(Bubble bubble, ref ThrownBubble thrown, List<ThrownBubbleState> states) =>
        thrown.Status == EStatus.kThrown ? Land(bubble, ref thrown, states) : Hop(bubble, ref thrown, states);

    /// <summary>
    /// Chooses the next cell and returns false if the flight is over. The bubble's own Coordinate
    /// stays as it is until the state has been applied.
    /// </summary>
    private bool Hop(Bubble bubble, ref ThrownBubble thrown, List<ThrownBubbleState> states)
    {
        // Restarts the fuse at every hop, so that time in the air isn't taken from it.
        bubble.ExpireAfterInSec(Core, Core.GetBubbleExplodeTime());
        bool isFirst = thrown.Status == EStatus.kQueued;
        var from = bubble.Coordinate;
        var to = CellCoordUtil.Wrap(from.Offset(thrown.Direction, isFirst ? ThrowLength : 1), Core.Width, Core.Height);
        if (CrossesEdge(from, to, thrown.Direction))
        {
            thrown = thrown with { CirculationCount = (short)(thrown.CirculationCount + 1) };
            if (thrown.CirculationCount >= MaxCrossings)
            {
                states.Add(CreateState(thrown, from) with { IsForceRemove = true });
                return false;
            }
        }
        var answer = CanThrowBubble(to, bubble);
        if (answer is not (PlayerResultType.kSuccess or PlayerResultType.kThrowBounce))
            return false;
        // Example: a throw that starts at 10.0 s is due again at 10.44 s. If its target was free,
        // that step is Land; if not, it is another Hop, one cell further and 0.14 s long.
        thrown = thrown with
        {
            Status = answer == PlayerResultType.kSuccess ? EStatus.kThrown : EStatus.kBouncing,
            Timestamp = Core.CurrentTime + (isFirst ? ThrowDuration : HopDuration),
        };
        states.Add(CreateState(thrown, to));
        return true;
    }

    /// <summary>
    /// Checks the cell a second time, since it may have been filled during the flight. The bubble's
    /// Coordinate is already the target cell, set when the hop was applied.
    /// </summary>
    private bool Land(Bubble bubble, ref ThrownBubble thrown, List<ThrownBubbleState> states)
    {
        var answer = CanThrowBubble(bubble.Coordinate, bubble);
        if (answer == PlayerResultType.kThrowBounce)
        {
            // Something else is on the cell by now.
            thrown = thrown with { Status = EStatus.kBouncing };
            // Timestamp stays in the past, so the bubble hops on in the next Update without a
            // further wait.
            return true;
        }
        if (answer == PlayerResultType.kSuccess)
            states.Add(CreateState(thrown, bubble.Coordinate) with { IsLanded = true });
        return false;
    }

    /// <summary>
    /// A tile that is closed or occupied makes the bubble bounce on, while a cell without a tile
    /// ends the flight in both callers.
    /// </summary>
    private PlayerResultType CanThrowBubble(StCellCoord cell, Bubble bubble)
    {
        if (Core.TileAt(cell) is not { } tile)
            return PlayerResultType.kInvalidPosition;
        if (tile.OpenGround == ECellGridSet.kNone)
            return PlayerResultType.kThrowBounce;
        foreach (var tileObject in tile.ObjectCaches)
        {
            if (tileObject != bubble && !tileObject.CanPlaceBubble)
                return PlayerResultType.kThrowBounce;
        }
        return PlayerResultType.kSuccess;
    }

    /// <summary>
    /// Describes a bubble in flight; callers switch on IsLanded or IsForceRemove themselves. Hop
    /// must update the status first, because it is copied from the flight.
    /// </summary>
    private ThrownBubbleState CreateState(ThrownBubble thrown, StCellCoord to) =>
        new(
            thrown.Thrower?.UID ?? GameCore.NoPlayerUID,
            thrown.Thrower != null,
            thrown.UID,
            to,
            thrown.Direction,
            IsLanded: false,
            IsForceRemove: false,
            thrown.Status,
            Core.CurrentTimestamp);

    /// <summary>
    /// Compares the cells after wrapping: a move that doesn't end further along its direction must
    /// have passed the edge. Going right from X 12 to X 2 counts, as 2 &lt;= 12. Y grows upwards
    /// here.
    /// </summary>
    private static bool CrossesEdge(StCellCoord from, StCellCoord to, EDirectionType direction) => direction switch
    {
        EDirectionType.kLeft => to.X >= from.X,
        EDirectionType.kRight => to.X <= from.X,
        EDirectionType.kUp => to.Y <= from.Y,
        EDirectionType.kDown => to.Y >= from.Y,
        _ => false,
    };
}

/// <summary>Carries out what the judge has decided about thrown bubbles. A flying bubble isn't on any tile.</summary>
public sealed class ThrownBubbleStateSystem(GameCore core) : GameSystem(core)
{
    private readonly List<ThrownBubbleState> _states = [];
    /// <summary>
    /// Throws whose animation has been played. Each hop sends a state, but the thrower should move
    /// only once per flight; the pair is dropped when the flight ends, so a later throw is shown
    /// again.
    /// </summary>
    private readonly HashSet<(uint Thrower, uint Bubble)> _shownThrows = [];

    public override ESystemOrder Order => ESystemOrder.kThrownBubbleStateSystem;

    public override void Initailize() =>
        Listen<ChangeThrownBubbleStateEventData>(change => _states.AddRange(change.ThrownBubbleStateList));

    public override void Update(float timeDelta)
    {
        if (_states.Count == 0)
            return;
        List<DestroyedObjectsEventData.DestroyedObject> removed = [];
        foreach (var state in _states)
        {
            if (!Apply(state, removed))
                _shownThrows.Remove((state.ThrowerUID, state.UID));
        }
        _states.Clear();
        if (removed.Count > 0)
            Core.Events.SendEvent(new DestroyedObjectsEventData(removed, Core.CurrentTimestamp));
    }

    /// <summary>Returns whether the bubble still flies.</summary>
    private bool Apply(ThrownBubbleState state, List<DestroyedObjectsEventData.DestroyedObject> removed)
    {
        if (Core.GetTileObject<Bubble>(state.UID) is not { } bubble)
            return false;
        if (state.IsForceRemove)
        {
            removed.Add(new DestroyedObjectsEventData.DestroyedObject(state.UID, 0, null, state.EventTimestamp));
            return false;
        }
        if (Core.TileAt(state.ToCoord) is not { } to)
            return false;

        // Takes the bubble off its tile but not out of the match, as later states still look it up
        // by UID.
        Core.RemoveObjectFromTile(Core.TileAt(bubble.Coordinate), bubble, isRemoveInMatch: false);
        bubble.BeingThrownState = true;
        // Must be measured before Coordinate changes. A throw from X 2 to X 7 gives 5; a landing
        // on the cell that the bubble already has gives 0.
        var way = state.ToCoord - bubble.Coordinate;
        int distance = Math.Abs(state.DirectionType.IsHorizontal() ? way.X : way.Y);
        if (state.IsLanded)
        {
            Land(bubble, to, state, distance);
            return false;
        }
        bubble.Coordinate = state.ToCoord;
        Core.InvokeTileObjectChange(
            bubble, ETileObjectChange.kBubbleBouncing, state.EventTimestamp, state.DirectionType, distance);
        if (Core.GetPlayerByUID(state.ThrowerUID) is { CanThrow: true } && _shownThrows.Add((state.ThrowerUID, state.UID)))
            Core.PushViewTask(new PlayerViewThrowAnimTask(state.ThrowerUID));
        return true;
    }

    /// <summary>
    /// Puts the bubble on its tile before reporting the landing, then clears the thrown state and
    /// starts a full fuse. The warning comes last, when the bubble has both its place and its new
    /// time.
    /// </summary>
    private void Land(Bubble bubble, Tile to, ThrownBubbleState state, int distance)
    {
        Core.AddObjectIntoTile(to, bubble);
        Core.InvokeTileObjectChange(
            bubble, ETileObjectChange.kBubbleThrowingInProgress, state.EventTimestamp, state.DirectionType, distance);
        Core.InvokeTileObjectChange(
            bubble, ETileObjectChange.kBubbleThrowingDone, state.EventTimestamp, state.DirectionType);
        bubble.BeingThrownState = false;
        bubble.ExpireAfterInSec(Core, Core.GetBubbleExplodeTime());
        Core.PublishWarning(bubble, state.EventTimestamp);
    }
}
