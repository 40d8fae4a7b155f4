using System.Numerics;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;

namespace Kiv.Client.Match;

/// <summary>
/// Moves the picture of a player whom another computer controls. It walks to the last reported position, around obstacles, and faster the
/// farther away it is. It only jumps if the report says so.
/// </summary>
public sealed class Pursuit(GameCore core, Player player)
{
    private const float LongestWay = 7.5f;

    /// <summary>In cells. A corner of the path that is nearer than this has been reached.</summary>
    private const float Reached = 0.05f;

    /// <summary>In cells: the distance between the points at which a straight line is checked for obstacles.</summary>
    private const float CheckStep = 0.25f;

    /// <summary>The number of places in a row of a cell.</summary>
    private const int Fineness = 5;

    /// <summary>
    /// In cells. A player who has stopped looks in the direction of the last steps while the distance is shorter than this.
    /// </summary>
    private const float FinalApproach = 0.4f;

    /// <summary>
    /// In seconds. After a player has passed a cell, the cell counts as free for this long, even if the player has placed a bubble there.
    /// </summary>
    private const float TrailSeconds = 1;

    private readonly float[] _openUntil = new float[core.Width * core.Height];

    /// <summary>The corners of the path around obstacles that are still ahead.</summary>
    private readonly List<Vector2> _path = [];

    /// <summary>For each place that the search has reached, the one before it. Each cell has 5x5 places.</summary>
    private readonly Dictionary<StCellCoord, StCellCoord> _before = [];
    private readonly Queue<StCellCoord> _waiting = new();
    private readonly PursuitPace _pace = new();
    private StCellCoord _target;
    private Vector2 _reported = player.Position;
    private Vector2 _goal = player.Position;
    private StFacingAngle _fed = player.FacingAngle;

    /// <summary>True until the player has arrived at the reported position.</summary>
    public bool IsRunning { get; private set; }

    /// <summary>The direction in which the player looks. Null if it is the same as in the match.</summary>
    public StFacingAngle? Facing { get; private set; }

    /// <summary>Call this after the player has been moved in another way.</summary>
    public void Reset()
    {
        player.PopMoveHint();
        _reported = player.Position;
        _goal = player.Position;
        IsRunning = false;
        Facing = null;
    }

    public Vector2 Follow(Vector2 from, float delta)
    {
        if (player.Position != _reported)
            from = TakeReport(from);
        var behind = Vector2.Distance(from, _goal);
        var hasStopped = player.Toward == EDirectionType.kNone;
        var to = behind <= LongestWay ? Walk(from, player.Speed * delta * _pace.Update(delta, behind, hasStopped)) : _goal;
        IsRunning = to != _goal;
        Facing = IsRunning && hasStopped && to != from && behind < FinalApproach ? StFacingAngle.FromVector2(to - from) : null;
        return to;
    }

    /// <returns>The position at which the player is drawn after the report.</returns>
    private Vector2 TakeReport(Vector2 drawn)
    {
        var (hint, before) = (player.PopMoveHint(), _goal);
        _reported = player.Position;
        NoteTrail();
        _goal = hint.IsTargetPositionSpecified ? hint.TargetPosition : _reported;
        if (hint.Type != Player.MoveHintType.kNormal)
            return hint.Type == Player.MoveHintType.kGrab ? drawn + (_goal - before) : _goal;
        if (!IsRunning)
            _pace.Start();
        if (!IsRunning || _fed != player.FacingAngle)
            _pace.NoteTurn();
        _fed = player.FacingAngle;
        return drawn;
    }

    private void NoteTrail()
    {
        var fragments = player.Role?.AdvanceFragments ?? [];
        for (var i = 0; i < fragments.Count; i++)
            Open(new(fragments[i].Position), fragments[i].CurrTime);
        Open(new(_reported), core.CurrentTime);

        void Open(StCellCoord cell, float time)
        {
            if (core.InBounds(cell))
                _openUntil[Index(cell)] = MathF.Max(_openUntil[Index(cell)], time + TrailSeconds);
        }
    }

    private Vector2 Walk(Vector2 from, float left)
    {
        while (from != _goal)
        {
            if (FindNext(from) is not { } next)
                return _goal;
            var distance = Vector2.Distance(from, next);
            if (distance > left)
                return from + (next - from) * (left / distance);
            (from, left) = (next, left - distance);
        }
        return _goal;
    }

    /// <summary>Returns the next point on the path. Null if no path leads to the target.</summary>
    private Vector2? FindNext(Vector2 from)
    {
        var target = new StCellCoord(_goal);
        if (new StCellCoord(from) == target)
            return _goal;
        if (_target != target || _path.Count == 0)
        {
            _target = target;
            if (!FindPath(from, _goal))
                return null;
        }
        if (Vector2.Distance(_path[0], from) < Reached)
            _path.RemoveAt(0);
        return _path.Count > 0 ? _path[0] : _goal;
    }

    private bool FindPath(Vector2 from, Vector2 to)
    {
        var (start, end) = (new StCellCoord(from * Fineness), new StCellCoord(to * Fineness));
        _path.Clear();
        if (start != end && !Search(start, end))
            return false;
        _path.Add(from);
        _path.Reverse();
        _path.Add(to);
        Straighten();
        return true;
    }

    /// <summary>Adds the places between the two to the path, beginning at the end.</summary>
    private bool Search(StCellCoord start, StCellCoord end)
    {
        _before.Clear();
        _waiting.Clear();
        _before[start] = start;
        _waiting.Enqueue(start);
        while (_waiting.TryDequeue(out var place))
            foreach (var direction in DirectionExtension.FourDirections)
            {
                var next = place + direction.ToCellCoord();
                if (next == end)
                {
                    for (; place != start; place = _before[place])
                        _path.Add(PointOf(place));
                    return true;
                }
                if (_before.TryAdd(next, place) && IsFree(PointOf(next)))
                    _waiting.Enqueue(next);
            }
        return false;
    }

    /// <summary>Connects each corner of the path with the farthest one to which a straight line leads.</summary>
    private void Straighten()
    {
        for (var i = 0; i < _path.Count; i++)
            for (var last = _path.Count - 1; last > i + 1; last--)
                if (IsFree(_path[i], _path[last]))
                {
                    _path.RemoveRange(i + 1, last - i - 1);
                    break;
                }
    }

    private bool IsFree(Vector2 from, Vector2 to)
    {
        var step = Vector2.Normalize(to - from) * CheckStep;
        for (var at = from; Vector2.Distance(at, to) > CheckStep; at += step)
            if (!IsFree(at))
                return false;
        return true;
    }

    /// <summary>Whether the player has room at this point.</summary>
    private bool IsFree(Vector2 at)
    {
        var half = player.AdvanceColliderSize / 2 - 0.01f;
        return IsFree(new StCellCoord(at + new Vector2(half, half))) && IsFree(new StCellCoord(at + new Vector2(half, -half)))
            && IsFree(new StCellCoord(at + new Vector2(-half, half))) && IsFree(new StCellCoord(at - new Vector2(half, half)));
    }

    private bool IsFree(StCellCoord cell) =>
        core.TileAt(cell) is { } tile && (_openUntil[Index(cell)] > core.CurrentTime || tile.CanMoveThrough(player.InTheAir));

    private static Vector2 PointOf(StCellCoord place) => new Vector2(place.X, place.Y) / Fineness;

    private int Index(StCellCoord cell) => cell.X + cell.Y * core.Width;
}
