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

    /// <summary>
    /// In cells. A player who has stopped looks in the direction of the last steps while the distance is shorter than this.
    /// </summary>
    private const float FinalApproach = 0.4f;

    /// <summary>
    /// In seconds. After a player has passed a cell, the cell counts as free for this long, even if the player has placed a bubble there.
    /// </summary>
    private const float TrailSeconds = 1;

    private readonly float[] _openUntil = new float[core.Width * core.Height];

    /// <summary>For each cell, the index of the next cell on the path to the target.</summary>
    private readonly int[] _next = new int[core.Width * core.Height];
    private readonly Queue<StCellCoord> _waiting = new();
    private readonly PursuitPace _pace = new();
    private StCellCoord? _target;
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
            if (FindNext(new StCellCoord(from), _goal) is not { } next)
                return _goal;
            var distance = Vector2.Distance(from, next);
            if (distance > left)
                return from + (next - from) * (left / distance);
            (from, left) = (next, left - distance);
        }
        return _goal;
    }

    /// <summary>Returns the next point on the path. Null if no path leads to the target.</summary>
    private Vector2? FindNext(StCellCoord from, Vector2 to)
    {
        var target = new StCellCoord(to);
        if (from == target)
            return to;
        if (_target != target)
            FindWays(target);
        if (!core.InBounds(from) || _next[Index(from)] < 0)
            return null;
        var next = _next[Index(from)];
        return next == Index(target) ? to : new StCellCoord(next % core.Width, next / core.Width).Center;
    }

    private void FindWays(StCellCoord target)
    {
        _target = target;
        Array.Fill(_next, -1);
        if (!core.InBounds(target))
            return;
        _next[Index(target)] = Index(target);
        _waiting.Enqueue(target);
        while (_waiting.TryDequeue(out var cell))
            foreach (var direction in DirectionExtension.FourDirections)
            {
                var before = cell + direction.ToCellCoord();
                if (!core.InBounds(before) || _next[Index(before)] >= 0)
                    continue;
                _next[Index(before)] = Index(cell);
                // A path can begin on a bubble, because a player may stand on one, but it can't lead across one.
                if (_openUntil[Index(before)] > core.CurrentTime || core.TileAt(before)!.CanMoveThrough(player.InTheAir))
                    _waiting.Enqueue(before);
            }
    }

    private int Index(StCellCoord cell) => cell.X + cell.Y * core.Width;
}
