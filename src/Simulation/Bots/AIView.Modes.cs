namespace Kiv.Simulation.Bots;

/// <summary>What a mode is about: flags, pearls, zones, the tag, and the field that closes.</summary>
public sealed partial class AIView
{
    private const int SmallestPearlID = 3051;
    private const int LargestPearlID = 3056;
    private const int PearlRange = 7;

    private bool HasScores => Core.Type is EGameModeType.kClover or EGameModeType.kScoring;

    private bool GoHome()
    {
        if (!Player.HasFlag)
            return false;
        var home = StCellCoord.InvalidCoord;
        foreach (var flagBase in Core.FlagBases)
        {
            if (flagBase.IsAlly(Player.Team) && (home == StCellCoord.InvalidCoord || StepsAway(flagBase.Coordinate) < StepsAway(home)))
                home = flagBase.Coordinate;
        }
        return home != StCellCoord.InvalidCoord && GoTowards(home);
    }

    private bool GoForFlag() =>
        !Player.HasFlag && Player.CanTakeItem && _board.FindFlag() is { } flag && GoTowards(flag.Coordinate);

    private bool GoWithCarrier() =>
        !Player.HasFlag && _friends.Find(friend => friend.HasFlag) is { } carrier && DistanceTo(carrier) > 3 && GoTowards(carrier.TargetCoord);

    /// <summary>Everybody knows who carries a flag.</summary>
    private bool GoForCarrier()
    {
        if (Core.Players.Find(player => player.HasFlag && IsRival(player)) is not { } carrier)
            return false;
        return _rivals.Contains(carrier) ? GoForRival(carrier) : GoTowards(carrier.TargetCoord);
    }

    private bool GoForPearl()
    {
        _goal = EGoal.Walk;
        return HasScores && Player.CanTakeItem && GoToBest(static (view, cell, steps) =>
            view._board.Cells[cell].Item is { ItemID: >= SmallestPearlID and <= LargestPearlID } && !view.Avoids(cell)
                && StCellCoord.CalcDistanceCoord(view._board.CellAt(cell), view.Player.TargetCoord) <= PearlRange ? 1f / (steps + 1) : 0);
    }

    private bool GoForBestRival()
    {
        if (!HasScores)
            return false;
        Player? best = null;
        foreach (var rival in _rivals)
        {
            if (Core.GetUserScore(rival.UID) > (best == null ? 0 : Core.GetUserScore(best.UID)))
                best = rival;
        }
        return best != null && GoForRival(best);
    }

    /// <summary>A zone that others hold, or that they are about to take.</summary>
    private bool GoForZone()
    {
        var zones = _board.Zones;
        var best = -1;
        var lowest = float.MaxValue;
        for (var i = 0; i < zones.Count; i++)
        {
            var friends = _friends.Count(friend => zones[i].Contains(friend.TargetCoord));
            var isOurs = zones[i].Holder == Player.Team && (zones[i].Challenger < 0 || zones[i].Challenger == Player.Team);
            var rate = StepsAway(zones[i].Middle) + 8 * friends + (isOurs ? 15 : 0) + 4 * _random.NextFloat();
            if (rate < lowest)
                (best, lowest) = (i, rate);
        }
        if (best < 0)
            return false;
        if (!zones[best].Contains(Player.TargetCoord))
            return GoTowards(zones[best].Middle);
        // Dances about in it.
        _zone = zones[best];
        _goal = EGoal.Walk;
        return GoToBest(static (view, cell, steps) =>
            steps > 0 && view._zone!.Contains(view._board.CellAt(cell)) && !view.Avoids(cell) ? 1 + view._random.NextFloat() : 0);
    }

    /// <summary>Back into what the closing field leaves.</summary>
    private bool LeaveField()
    {
        if (!_board.IsInsideMagneticField(Player.TargetCoord))
            return false;
        _goal = EGoal.Walk;
        return GoToBest(static (view, cell, steps) => view.Avoids(cell) ? 0 : 1f / (steps + 1)) || GoTowards(_board.FieldMiddle);
    }

    /// <summary>Whoever is not it keeps away from those who are.</summary>
    private bool RunFromHunter() => Core.Type == EGameModeType.kZombie && !Player.HasZombiePolymorphBuff
        && FindNearest(_rivals) is { } hunter && DistanceTo(hunter) < 5 && GoAway(hunter);

    private int StepsAway(StCellCoord cell) => StCellCoord.CalcBetweenCellCount(cell, Player.TargetCoord);

    /// <summary>All the way to a cell, or to the first box that stands in the way, to open it.</summary>
    private bool GoTowards(StCellCoord target)
    {
        var cell = _board.IndexOf(target);
        if (_board.Search.IsFound(cell))
        {
            if (Avoids(cell))
                return false;
            _goal = EGoal.Walk;
            WalkTo(cell);
            return true;
        }
        cell = _board.FindBoxOnWay(Player.TargetCoord, target);
        if (cell < 0 || Avoids(cell) || !_board.Search.IsFound(cell))
            return false;
        _goal = EGoal.Place;
        WalkTo(cell);
        return true;
    }
}
