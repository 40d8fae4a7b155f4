namespace Kiv.Simulation.Bots;

public sealed partial class AISystem
{
    /// <summary>In a search for the shortest way, breaking a box counts as this many steps.</summary>
    private const int BoxSteps = 8;

    private readonly PriorityQueue<int, int> _open = new();
    private readonly List<Zone> _zones = [];
    private int[] _cost = [];
    private int[] _cameFrom = [];

    /// <summary>The zones of the map, each with the team that holds it.</summary>
    public IReadOnlyList<Zone> Zones
    {
        get
        {
            if (_zones.Count == 0)
                _zones.AddRange(Core.DominionInfo?.Zones.Select(zone => new Zone(zone)) ?? []);
            return _zones;
        }
    }

    /// <summary>The exits that are open at the moment, in the mode "tag".</summary>
    public HashSet<StCellCoord> OpenExits { get; } = [];

    /// <summary>The centre of the area that the closing field has not taken yet.</summary>
    public StCellCoord FieldMiddle => _field is { } left
        ? new((left.BottomLeft.X + left.TopRight.X) / 2, (left.BottomLeft.Y + left.TopRight.Y) / 2)
        : new(Core.Width / 2, Core.Height / 2);

    /// <summary>Returns the flag that lies on the board, or null while a player carries it.</summary>
    public FlagItemObject? FindFlag()
    {
        foreach (ref readonly var cell in Cells)
        {
            if (cell.Item is FlagItemObject flag)
                return flag;
        }
        return null;
    }

    /// <summary>Returns the pearl that is nearest to a cell, or null if there is none.</summary>
    public ItemObject? FindPearl(StCellCoord from, Func<StCellCoord, bool>? accepts = null)
    {
        ItemObject? nearest = null;
        foreach (ref readonly var cell in Cells)
        {
            if (cell.Item is { IsPearl: true } pearl && accepts?.Invoke(pearl.Coordinate) != false && (nearest == null
                || StCellCoord.CalcBetweenCellCount(pearl.Coordinate, from) < StCellCoord.CalcBetweenCellCount(nearest.Coordinate, from)))
                nearest = pearl;
        }
        return nearest;
    }

    /// <summary>
    /// Finds the first box on the shortest way, and returns the cell in front of it. The time to break boxes counts too. Returns -1 if no
    /// box bars the way, or if there is no way.
    /// </summary>
    public int FindBoxOnWay(StCellCoord from, StCellCoord to)
    {
        if (_cost.Length != _cells.Length)
            (_cost, _cameFrom) = (new int[_cells.Length], new int[_cells.Length]);
        Array.Fill(_cost, int.MaxValue);
        _open.Clear();
        // The search starts at the goal, so that the links can later be followed from the start.
        Open(IndexOf(to), -1, 0);
        var start = IndexOf(from);
        while (_open.TryDequeue(out var cell, out var cost) && cell != start)
        {
            if (cost > _cost[cell])
                continue;
            foreach (var direction in DirectionExtension.FourDirections)
            {
                var next = CellAt(cell).Offset(direction);
                if (!Core.InBounds(next))
                    continue;
                var index = IndexOf(next);
                if (_cells[index] is { HasBox: false, Ground: ECellGridSet.kNone })
                    continue;
                cost = _cost[cell] + (_cells[index].HasBox ? BoxSteps : 1);
                if (cost < _cost[index])
                    Open(index, cell, cost);
            }
        }
        if (_cost[start] == int.MaxValue)
            return -1;
        for (var cell = start; _cameFrom[cell] >= 0; cell = _cameFrom[cell])
        {
            if (_cells[_cameFrom[cell]].HasBox)
                return cell;
        }
        return -1;
    }

    private void Open(int cell, int from, int cost)
    {
        _cost[cell] = cost;
        _cameFrom[cell] = from;
        _open.Enqueue(cell, cost);
    }

    private void OnZoneState(ZoneStateEventData state)
    {
        if (state.Zone >= Zones.Count)
            return;
        _zones[state.Zone].Holder = state.Holder;
        _zones[state.Zone].Challenger = state.Challenger;
    }

    /// <summary>A zone that teams fight for. The team -1 means nobody.</summary>
    public sealed class Zone(StZone cells)
    {
        public int Holder { get; internal set; } = -1;

        public int Challenger { get; internal set; } = -1;

        public StCellCoord Middle => new((cells.LeftBottom.X + cells.RightTop.X) / 2, (cells.LeftBottom.Y + cells.RightTop.Y) / 2);

        public bool Contains(StCellCoord cell) =>
            cell.X >= cells.LeftBottom.X && cell.X <= cells.RightTop.X && cell.Y >= cells.LeftBottom.Y && cell.Y <= cells.RightTop.Y;
    }
}
