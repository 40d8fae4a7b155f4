namespace Kiv.Simulation.Bots;

/// <summary>
/// Finds all cells that a player can walk to without meeting water on the way, the nearest first. The arrays are made once a match.
/// </summary>
public sealed class CellSearch(AISystem board)
{
    private static readonly ECellGridSet[] EntrySides =
        [ECellGridSet.kUp, ECellGridSet.kDown, ECellGridSet.kRight, ECellGridSet.kLeft];

    /// <summary>How many steps a slow cell counts as: ice, or a trap of the player's own team.</summary>
    public const int SlowSteps = 4;

    /// <summary>A place with fewer cells than this is a pocket, in which nobody wants to stay.</summary>
    public const int Pocket = 12;

    private readonly Queue<int> _next = new();
    private readonly Queue<int> _nextSlow = new();
    private int[] _found = [];
    private int[] _from = [];
    private int[] _steps = [];
    private int[] _visits = [];
    private int _visit;
    private Player? _searcher;
    private uint _time;
    private bool _hasMetTrap;

    /// <summary>The cells that were found, as indices. The start comes first.</summary>
    public ReadOnlySpan<int> Found => _found.AsSpan(0, Count);

    public int Count { get; private set; }

    /// <summary>How many milliseconds the player needs for one step.</summary>
    public uint StepMs { get; private set; }

    /// <summary>Whether the last search was made for this player, and in this tick.</summary>
    public bool IsFor(Player player) => _searcher == player && _time == board.World.CurrentTimestamp;

    public bool IsFound(int cell) => _visits.Length > 0 && _visits[cell] == _visit;

    public int StepsTo(int cell) => _steps[cell];

    /// <summary>How many cells the way has. In <see cref="StepsTo"/>, a slow cell counts as several steps.</summary>
    public int CellsTo(int cell)
    {
        var count = 0;
        while ((cell = _from[cell]) >= 0)
            count++;
        return count;
    }

    /// <summary>Searches without the cells on which traps of the player's own team lie. Only if that leaves a pocket, the search goes over them, too.</summary>
    /// <param name="margin">How many milliseconds the player keeps between themselves and water.</param>
    /// <param name="blocked">One more cell that the player can't enter.</param>
    /// <param name="isCareless">Whether the player overlooks the bubbles of others.</param>
    public void Run(Player player, StCellCoord start, int maxSteps, uint margin, int blocked = -1, bool isCareless = false)
    {
        _hasMetTrap = false;
        Run(player, start, maxSteps, margin, blocked, isCareless, crossesTraps: false);
        if (_hasMetTrap && Count < Pocket)
            Run(player, start, maxSteps, margin, blocked, isCareless, crossesTraps: true);
    }

    private void Run(Player player, StCellCoord start, int maxSteps, uint margin, int blocked, bool isCareless, bool crossesTraps)
    {
        (_searcher, _time) = (player, board.World.CurrentTimestamp);
        var cells = board.Cells;
        Clear(cells.Length);
        if (!board.World.InBounds(start))
            return;

        StepMs = (uint)(1000 / Math.Max(player.Speed, 0.1f));
        var inTheAir = player.InTheAir;
        var ignoresBubbles = player.IsIgnoreBubble;
        var first = board.IndexOf(start);
        Add(first, -1, cells[first].IsIce && !inTheAir ? SlowSteps - 1 : 0, isSlow: false);
        while (TakeNext() is >= 0 and var cell)
        {
            _found[Count++] = cell;
            for (var side = 0; side < 4; side++)
            {
                var next = Neighbour(cell, side);
                if (next < 0 || _visits[next] == _visit || next == blocked)
                    continue;
                ref readonly var state = ref cells[next];
                if (((inTheAir ? state.Air : state.Ground) & EntrySides[side]) == 0 || (state.HasBubble && !ignoresBubbles))
                    continue;
                var isTrap = state.TrapTeam == player.Team && !inTheAir;
                _hasMetTrap |= isTrap;
                if (isTrap && !crossesTraps)
                    continue;
                var isSlow = isTrap || (state.IsIce && !inTheAir);
                var steps = _steps[cell] + (isSlow ? SlowSteps : 1);
                if (steps > maxSteps)
                    continue;
                if (!board.IsWetAfter(steps, StepMs, next, margin, isCareless ? player : null))
                    Add(next, cell, steps, isSlow);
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
        // Each search has a new number, which makes the marks of earlier searches invalid. So the arrays don't have to be cleared.
        _visit++;
        Count = 0;
        _next.Clear();
        _nextSlow.Clear();
    }

    /// <summary>Returns the nearest cell that is waiting. Both queues are sorted, so it is the first of one of them.</summary>
    private int TakeNext()
    {
        if (!_next.TryPeek(out var cell))
            return _nextSlow.TryDequeue(out cell) ? cell : -1;
        return _nextSlow.TryPeek(out var slow) && _steps[slow] < _steps[cell] ? _nextSlow.Dequeue() : _next.Dequeue();
    }

    /// <summary>
    /// Writes the cells on the way to a cell into the list, in walking order. If the player is already there, the list has only that cell.
    /// </summary>
    public void CopyPath(int to, List<StCellCoord> path)
    {
        path.Clear();
        path.Add(board.CellAt(to));
        for (var cell = _from[to]; cell >= 0 && _from[cell] >= 0; cell = _from[cell])
            path.Add(board.CellAt(cell));
        path.Reverse();
    }

    /// <summary>Returns the neighbouring cell, or -1 beyond the edge of the board. The sides are down, up, left and right.</summary>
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

    private void Add(int cell, int from, int steps, bool isSlow)
    {
        _visits[cell] = _visit;
        _from[cell] = from;
        _steps[cell] = steps;
        (isSlow ? _nextSlow : _next).Enqueue(cell);
    }
}
