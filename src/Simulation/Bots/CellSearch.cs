namespace Kiv.Simulation.Bots;

/// <summary>
/// All cells that a player can walk to without being caught by water on the way, the nearest first. The arrays are
/// made once a match.
/// </summary>
public sealed class CellSearch(AISystem board)
{
    private static readonly ECellGridSet[] EntrySides =
        [ECellGridSet.kUp, ECellGridSet.kDown, ECellGridSet.kRight, ECellGridSet.kLeft];

    /// <summary>What a cell of ice costs, in steps.</summary>
    private const int IceSteps = 4;

    private readonly Queue<int> _next = new();
    private readonly Queue<int> _nextOnIce = new();
    private int[] _found = [];
    private int[] _from = [];
    private int[] _steps = [];
    private int[] _visits = [];
    private int _visit;

    /// <summary>Indices of the cells found, the start first.</summary>
    public ReadOnlySpan<int> Found => _found.AsSpan(0, Count);

    public int Count { get; private set; }

    /// <summary>Milliseconds for one step.</summary>
    public uint StepMs { get; private set; }

    public bool IsFound(int cell) => _visits.Length > 0 && _visits[cell] == _visit;

    public int StepsTo(int cell) => _steps[cell];

    /// <param name="margin">Milliseconds to keep from water.</param>
    /// <param name="blocked">A cell that is closed as well.</param>
    public void Run(Player player, StCellCoord start, int maxSteps, uint margin, int blocked = -1)
    {
        var cells = board.Cells;
        Clear(cells.Length);
        if (!board.World.InBounds(start))
            return;

        var now = board.World.CurrentTimestamp;
        StepMs = (uint)(1000 / Math.Max(player.Speed, 0.1f));
        var inTheAir = player.InTheAir;
        var ignoresBubbles = inTheAir || player.IsIgnoreBubble;
        var first = board.IndexOf(start);
        Add(first, -1, cells[first].IsIce && !inTheAir ? IceSteps - 1 : 0, isIce: false);
        while (TakeNext() is >= 0 and var cell)
        {
            _found[Count++] = cell;
            for (var side = 0; side < 4; side++)
            {
                var next = Neighbour(cell, side);
                if (next < 0 || next == blocked || _visits[next] == _visit)
                    continue;
                ref readonly var state = ref cells[next];
                if (((inTheAir ? state.Air : state.Ground) & EntrySides[side]) == 0 || (state.HasBubble && !ignoresBubbles))
                    continue;
                // Players walk round a trap of their own team like round ice, where there is a way round.
                var isIce = (state.IsIce || state.TrapTeam == player.Team) && !inTheAir;
                var steps = _steps[cell] + (isIce ? IceSteps : 1);
                if (steps > maxSteps)
                    continue;
                // The player is on the next cell from half a step before its middle to half a step behind it.
                var middle = now + (uint)steps * StepMs;
                var enters = Math.Max(now, middle - StepMs / 2 - Math.Min(margin, middle - StepMs / 2));
                if (!board.IsWet(next, enters, middle + StepMs / 2 + margin))
                    Add(next, cell, steps, isIce);
            }
        }
    }

    private void Clear(int cellCount)
    {
        if (_found.Length != cellCount)
        {
            _found = new int[cellCount];
            _from = new int[cellCount];
            _steps = new int[cellCount];
            _visits = new int[cellCount];
        }
        // A new number makes all earlier visits out of date, so the arrays needn't be emptied.
        _visit++;
        Count = 0;
        _next.Clear();
        _nextOnIce.Clear();
    }

    /// <summary>Both queues are in order, so the smaller head is the nearest cell.</summary>
    private int TakeNext()
    {
        if (!_next.TryPeek(out var cell))
            return _nextOnIce.TryDequeue(out var onIce) ? onIce : -1;
        return _nextOnIce.TryPeek(out var slow) && _steps[slow] < _steps[cell] ? _nextOnIce.Dequeue() : _next.Dequeue();
    }

    /// <summary>The cells to walk over, the first step first. The path to the start cell is just that cell.</summary>
    public void CopyPath(int to, List<StCellCoord> path)
    {
        path.Clear();
        path.Add(board.CellAt(to));
        for (var cell = _from[to]; cell >= 0 && _from[cell] >= 0; cell = _from[cell])
            path.Add(board.CellAt(cell));
        path.Reverse();
    }

    /// <summary>Down, up, left, right; -1 off the board.</summary>
    private int Neighbour(int cell, int side)
    {
        switch (side)
        {
            case 0:
                return cell - board.Width;
            case 1:
                return cell + board.Width < _found.Length ? cell + board.Width : -1;
            case 2:
                return cell % board.Width > 0 ? cell - 1 : -1;
            default:
                return cell % board.Width < board.Width - 1 ? cell + 1 : -1;
        }
    }

    private void Add(int cell, int from, int steps, bool isIce)
    {
        _visits[cell] = _visit;
        _from[cell] = from;
        _steps[cell] = steps;
        (isIce ? _nextOnIce : _next).Enqueue(cell);
    }
}
