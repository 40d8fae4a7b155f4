/*
 * Turns instant cell changes on the board into timed motions and answers where an object is drawn
 * meanwhile. A change event passes through OnChange, and for throws through Throw, to Start, which
 * keeps one Motion per object UID. Update ages the motions and drops the finished ones, while
 * Place computes the current point from the stored age. An object without an entry is drawn at the
 * centre of its cell, so removing an entry ends its movement at once.
 */
using System.Numerics;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;

namespace Kiv.Client.Match;

/// <summary>
/// Animates objects that move. In the match itself they change their cell at once; on the screen they slide, fly and bounce there.
/// </summary>
public sealed class MotionPart : MatchPart
{
    private const float ThrowSeconds = 0.44f;
    private const float HopSeconds = 0.14f;
    private const float KickSpeed = 18;

    private readonly Dictionary<uint, Motion> _motions = [];
    private readonly HashSet<uint> _bouncing = [];
    private readonly List<uint> _ended = [];

    public MotionPart(MatchView view) : base(view) => Listen<TileObjectChangeEventData>(OnChange);

    private enum Way { Slide, Throw, Hops }

    /// <summary>Returns the point at which the object is drawn now, and its height above the ground.</summary>
    public Vector2 Place(TileObjectBase tileObject, out float height)
    {
        height = 0;
        return _motions.Count > 0 && _motions.TryGetValue(tileObject.UID, out var motion)
            ? motion.At(Core.Width, Core.Height, out height)
            : tileObject.Coordinate.Center;
    }

    public override void Update(float delta)
    {
        if (_motions.Count == 0)
            return;
        // Overwriting the value of an existing key keeps the enumerator valid, but adding a key
        // here would not. The loop variable still holds the old age, so delta is added again for
        // the comparison.
        foreach (var (uid, motion) in _motions)
        {
            _motions[uid] = motion with { Age = motion.Age + delta };
            if (motion.Age + delta >= motion.Seconds)
                _ended.Add(uid);
        }
        foreach (var uid in _ended)
            _motions.Remove(uid);
        _ended.Clear();
    }

    private void OnChange(TileObjectChangeEventData change)
    {
        var tileObject = change.TileObj;
        switch (change.ChangeType)
        {
            case ETileObjectChange.kMoved:
                // Param counts milliseconds here, so 250 gives 0.25 seconds, whereas Throw reads
                // it as a number of cells.
                Start(tileObject, Way.Slide, change.DirectionType, tileObject.LastCoordinate, change.Param * 0.001f);
                break;
            case ETileObjectChange.kBubbleKicked:
                var cells = StCellCoord.CalcBetweenCellCount(tileObject.LastCoordinate, tileObject.Coordinate);
                Start(tileObject, Way.Slide, change.DirectionType, tileObject.LastCoordinate, cells / KickSpeed);
                break;
            case ETileObjectChange.kBubbleBouncing:
                // Add returns true just for the first bounce, which flies in one arc; later
                // bounces hop.
                Throw(tileObject, change, isFirst: _bouncing.Add(tileObject.UID));
                break;
            case ETileObjectChange.kBubbleThrowingInProgress:
                // Remove returns true if the bubble had bounced, so its last stretch hops too.
                // Otherwise it flies in a single arc.
                Throw(tileObject, change, isFirst: !_bouncing.Remove(tileObject.UID));
                break;
            case ETileObjectChange.kDestroyed:
                _bouncing.Remove(tileObject.UID);
                _motions.Remove(tileObject.UID);
                break;
        }
    }

    private void Throw(TileObjectBase tileObject, TileObjectChangeEventData change, bool isFirst)
    {
        var (from, to) = (tileObject.LastCoordinate, tileObject.Coordinate);
        // If the two cells don't differ along the direction of flight, the start is rebuilt by
        // going back Param cells: a throw to the right that ends at X 5 with Param 3 starts at X
        // 2. The start may lie outside the board, because At wraps it.
        var back = change.DirectionType.Opposite().ToCellCoord();
        if (change.DirectionType.IsHorizontal() && from.X == to.X)
            from = new StCellCoord(to.X + back.X * change.Param, from.Y);
        else if (change.DirectionType.IsVertical() && from.Y == to.Y)
            from = new StCellCoord(from.X, to.Y + back.Y * change.Param);
        // The news that it has landed can come while it is still seen in the air.
        if (from == to && _motions.ContainsKey(tileObject.UID))
            return;
        if (!isFirst)
        {
            Start(tileObject, Way.Hops, change.DirectionType, from, 0);
            return;
        }
        Start(tileObject, Way.Throw, change.DirectionType, from, ThrowSeconds);
        if (View.IsRecent(change))
            View.PlaySound("throw", from.Center);
    }

    private void Start(TileObjectBase tileObject, Way way, EDirectionType direction, StCellCoord from, float seconds)
    {
        var motion = new Motion(way, direction, from.Center, tileObject.Coordinate.Center, seconds, 0);
        // The duration depends on the distance, so it is set once the motion exists. Three cells
        // take 3 * 0.14 = 0.42 seconds, one hop per cell.
        if (way == Way.Hops)
            motion = motion with { Seconds = HopSeconds * MathF.Round(motion.Distance(Core.Width, Core.Height)) };
        // At divides by Seconds, so a motion without duration must not be stored. Removing the old
        // one puts the object straight on its cell.
        if (motion.Seconds > 0)
            _motions[tileObject.UID] = motion;
        else
            _motions.Remove(tileObject.UID);
    }

    private readonly record struct Motion(Way Way, EDirectionType Direction, Vector2 From, Vector2 To, float Seconds, float Age)
    {
        private const float ThrowHeight = 1;
        private const float HopHeight = 0.7f;

        /// <summary>How far outside an edge an object is that appears equally far outside the opposite edge, in cells.</summary>
        private float Rim => Way == Way.Throw ? 0.5f : 0;

        /// <summary>Returns the distance in cells. An object that flies off the board returns at the opposite side.</summary>
        public float Distance(int width, int height)
        {
            var (from, to, size) = Direction switch
            {
                EDirectionType.kLeft => (-From.X, -To.X, width),
                EDirectionType.kRight => (From.X, To.X, width),
                EDirectionType.kDown => (-From.Y, -To.Y, height),
                _ => (From.Y, To.Y, height),
            };
            // On a width of 15, going right from 13.5 to 1.5 is 3 cells for hops and 4 for a
            // throw, which passes half a cell beyond each edge.
            return to >= from ? to - from : to - from + size + 2 * Rim;
        }

        public Vector2 At(int width, int height, out float rise)
        {
            var done = Math.Clamp(Age / Seconds, 0, 1);
            if (Way == Way.Slide)
            {
                rise = 0;
                return Vector2.Lerp(From, To, done);
            }
            var gone = Distance(width, height) * done;
            var hop = Way == Way.Throw ? done : gone % 1;
            // The curve 4 * hop * (1 - hop) is 0 at both ends and 1 in the middle, so the height
            // constants are the peaks of the arc.
            rise = (Way == Way.Throw ? ThrowHeight : HopHeight) * 4 * hop * (1 - hop);
            var place = From + Direction.ToVector2() * gone;
            return new Vector2(Wrap(place.X, width), Wrap(place.Y, height));
        }

        private float Wrap(float at, int size) => at < -Rim ? at + size + 2 * Rim : at > size + Rim ? at - size - 2 * Rim : at;
    }
}
