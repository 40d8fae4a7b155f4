namespace Kiv.Simulation.Bots;

/// <summary>Moves a computer player: along a path, or against something that the player pushes. A resting player doesn't move.</summary>
internal sealed class BotWalker(Player player, AISystem board)
{
    /// <summary>How near to the middle of a cell the player has to be to turn or to stop.</summary>
    private const float MiddleRange = 0.12f;

    /// <summary>
    /// How near to the middle of a cell the player has to be to stand still there. This is more than <see cref="MiddleRange"/>, so that
    /// the player doesn't move to and fro to find the exact middle.
    /// </summary>
    private const float StandRange = 0.25f;

    /// <summary>How long a player walks on without a path, so that they don't stop for a moment between two decisions.</summary>
    private const float CoastSeconds = 0.06f;

    private readonly List<StCellCoord> _path = [];
    private readonly CellSteering _steering = new();
    private StCellCoord _start;
    private int _nextCell;
    private EDirectionType _pushDirection;
    private float _pushesUntil;
    private float _restsUntil;
    private float _coastsUntil;

    public enum EStep
    {
        Going,
        Arrived,

        /// <summary>The player has stopped, because water is about to cover the next cell.</summary>
        Blocked,
    }

    /// <summary>Whether the player has slid past a corner of the path.</summary>
    public bool HasSlidOff => _nextCell < _path.Count && !Player.IsUniformMove(player)
        && player.TargetCoord != _path[_nextCell] && player.TargetCoord != LastCell;

    /// <summary>The cell at the end of the path; null without a path.</summary>
    public int? Destination => _path.Count > 0 ? board.IndexOf(_path[^1]) : null;

    /// <summary>Whether the player overlooks the bubbles of others.</summary>
    public bool IsCareless { get; set; }

    public bool IsPushingObject => _pushesUntil > 0;

    public bool IsResting => _restsUntil > Now;

    private StCellCoord LastCell => _nextCell > 0 ? _path[_nextCell - 1] : _start;

    private float Now => board.World.CurrentTime;

    /// <summary>Takes the path to this cell from the board's last search. Returns false if the player is already there.</summary>
    public bool WalkTo(int cell)
    {
        if (cell == board.IndexOf(player.TargetCoord) && Vector2.Distance(player.Position, player.TargetCoord.Center) < StandRange)
        {
            Stop();
            return false;
        }
        board.Search.CopyPath(cell, _path);
        (_start, _nextCell) = (player.TargetCoord, 0);
        // A resting player only sets out because of a danger. If they went on resting halfway, they would run straight on.
        _restsUntil = 0;
        return true;
    }

    /// <summary>Whether the player can still walk the rest of the path. Something may have moved them away from it, or bar it.</summary>
    public bool IsPathOpen(uint margin)
    {
        if (_nextCell < _path.Count && StCellCoord.CalcBetweenCellCount(player.TargetCoord, _path[_nextCell]) > 1)
            return false;
        var (steps, stepMs) = (0, (uint)(1000 / Math.Max(player.Speed, 0.1f)));
        for (var i = _nextCell; i < _path.Count; i++)
        {
            var cell = board.IndexOf(_path[i]);
            ref readonly var state = ref board.Cells[cell];
            steps += state.IsIce ? CellSearch.SlowSteps : 1;
            if ((player.InTheAir ? state.Air : state.Ground) == ECellGridSet.kNone
                || (state.HasBubble && !player.IsIgnoreBubble && _path[i] != player.TargetCoord)
                || board.IsWetAfter(steps, stepMs, cell, margin, IsCareless ? player : null))
                return false;
        }
        return _path.Count > 0;
    }

    public void Stop()
    {
        DropPath();
        player.StopMoving();
    }

    /// <summary>Stays on the cell. On ice, the player has to steer against the slide for that.</summary>
    public void Stay()
    {
        DropPath();
        if (!Player.IsUniformMove(player) && _steering.Steer(player, player.TargetCoord, player.TargetCoord, isEnd: true) is { } angle)
            Step(angle);
        else
            player.StopMoving();
    }

    /// <summary>Drops the path. Unless a new one follows, the player stops at the next step.</summary>
    public void DropPath() => _path.Clear();

    /// <summary>Drops the path, but lets the player walk on for a moment, while they decide where to go next.</summary>
    public void Coast()
    {
        DropPath();
        _coastsUntil = Now + CoastSeconds;
    }

    public void Rest(float seconds)
    {
        Stop();
        _restsUntil = Now + seconds;
    }

    /// <summary>Makes the player walk against a bubble or a block, which kicks or pushes it.</summary>
    public void Push(EDirectionType direction, float seconds)
    {
        DropPath();
        _pushDirection = direction;
        _pushesUntil = Now + seconds;
    }

    /// <summary>
    /// Continues a push. Returns false if there is none, or if it has ended. A player near the side of the row would only slide along the block, so
    /// they go to the middle first.
    /// </summary>
    public bool KeepsPushing()
    {
        if (_pushesUntil > Now)
        {
            var way = player.TargetCoord.Center - player.Position;
            way = _pushDirection.IsHorizontal() ? way with { X = 0 } : way with { Y = 0 };
            Step(way.Length() > StandRange ? StFacingAngle.FromVector2(way) : StFacingAngle.FromDirectionType(_pushDirection));
            return true;
        }
        if (_pushesUntil > 0)
        {
            _pushesUntil = 0;
            Stop();
        }
        return false;
    }

    /// <summary>Follows the path for one tick.</summary>
    public EStep Walk()
    {
        while (_nextCell < _path.Count && HasReached(_path[_nextCell]))
            _nextCell++;
        if (_nextCell >= _path.Count)
        {
            if (_path.Count > 0)
            {
                Coast();
                return EStep.Arrived;
            }
            if (Now >= _coastsUntil)
                Stay();
            return EStep.Going;
        }
        var next = _path[_nextCell];
        var (cell, now) = (board.IndexOf(next), board.World.CurrentTimestamp);
        if (next != player.TargetCoord
            && board.IsWet(cell, now, now + board.HalfStep(cell, (uint)(1000 / Math.Max(player.Speed, 0.5f))), IsCareless ? player : null))
        {
            Stay();
            return EStep.Blocked;
        }
        if (_steering.Steer(player, LastCell, next, isEnd: _nextCell == _path.Count - 1) is { } angle)
            Step(angle);
        else
            player.StopMoving();
        return EStep.Going;
    }

    public override string ToString() => string.Join(' ', _path.Skip(_nextCell));

    /// <summary>Reversed controls turn this player round, too.</summary>
    private void Step(StFacingAngle angle) => player.Role!.TriggerMoveForward(player.HasReverseController ? angle.Opposite() : angle);

    private bool HasReached(StCellCoord cell)
    {
        if (player.TargetCoord != cell)
            return false;
        // A player who slides on ice has to steer for the next cell early.
        if (_nextCell < _path.Count - 1 && !Player.IsUniformMove(player))
            return true;
        var range = Math.Max(Player.IsUniformMove(player) ? MiddleRange : StandRange, 0.6f * player.Speed * board.World.Environment.FrameDelta);
        return Vector2.DistanceSquared(player.Position, cell.Center) < range * range;
    }
}
