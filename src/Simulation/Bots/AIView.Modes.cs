namespace Kiv.Simulation.Bots;

/// <summary>What the player does for the goals of the modes: flags, pearls, zones, tag and the closing field.</summary>
public sealed partial class AIView
{
    private const int PearlRange = 7;

    /// <summary>A player who fights alone and has so many pearls leaves the next ones to others at first, so that those who arrive later find some.</summary>
    private const int FirstPearls = 5;

    private const float SecondsToShare = 60;
    private const float HunterRange = 7;

    /// <summary>If the first hunter has caught nobody for so many seconds, the others notice this hunter only from so near.</summary>
    private const float SecondsToFirstCatch = 20, LateHunterRange = 2;

    /// <summary>
    /// The share of the players whom the hunters would catch in the whole match if they never hurried, and how near they notice runners meanwhile.
    /// </summary>
    private const float CaughtShare = 0.7f, CalmHunterRange = 2;

    /// <summary>The levels at which computer players wear the crown, and hunt one of them who wears it.</summary>
    private const int EasyKing = 901, KingHunter = 8;

    /// <summary>After so many of the three steps in the closing field, the player leaves it at any risk.</summary>
    private const float StepsInField = 1.2f;

    private StCellCoord _guarded;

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

    private bool GoForFlag() => !_leavesFlags && !_leavesPoints && !Player.HasFlag && Player.CanTakeItem && _board.FindFlag() is { } flag
        && !IsForBeginner(_board.IndexOf(flag.Coordinate)) && GoTowards(flag.Coordinate);

    private bool GoWithCarrier() =>
        !Player.HasFlag && _sight.Friends.Find(friend => friend.HasFlag) is { } carrier && _sight.DistanceTo(carrier) > 3 && GoTowards(carrier.TargetCoord);

    /// <summary>
    /// Goes for a rival who carries a flag, whom everybody can see. If the player can get there first, they
    /// wait in front of the carrier's base.
    /// </summary>
    private bool GoForCarrier()
    {
        if (Core.Players.Find(player => player.HasFlag && _sight.IsRival(player)) is not { } carrier)
            return false;
        foreach (var flagBase in Core.FlagBases)
        {
            var way = StCellCoord.CalcBetweenCellCount(carrier.TargetCoord, flagBase.Coordinate);
            if (!flagBase.IsAlly(carrier.Team) || way < 4 || StepsAway(flagBase.Coordinate) >= way)
                continue;
            _guarded = flagBase.Coordinate;
            _goal = EGoal.Place;
            return GoToBest(static (view, cell, steps) =>
                StCellCoord.CalcBetweenCellCount(view._board.CellAt(cell), view._guarded) is var distance and > 0 and < 4
                    && !view.Avoids(cell) && view.CouldPlaceAt(cell) ? 10f / distance - 0.2f * steps + view._random.NextFloat() + 10 : 0);
        }
        return _sight.Rivals.Contains(carrier) ? GoForRival(carrier) : GoTowards(carrier.TargetCoord);
    }

    private bool LeavesPearls => PlaysAlone && Core.PlayTime < SecondsToShare ? Core.GetUserScore(Player.UID) >= FirstPearls : _leavesPoints;

    /// <summary>Goes to the nearest pearl. If boxes bar the way to all pearls near by, the player breaks them.</summary>
    private bool GoForPearl()
    {
        _goal = EGoal.Walk;
        if (!HasScores || !Player.CanTakeItem || LeavesPearls)
            return false;
        return GoToBest(static (view, cell, steps) =>
            view._board.Cells[cell].Item is { IsPearl: true } && !view.Avoids(cell)
                && StCellCoord.CalcDistanceCoord(view._board.CellAt(cell), view.Player.TargetCoord) <= PearlRange ? 1f / (steps + 1) : 0)
            || (_board.FindPearl(Player.TargetCoord) is { } pearl && GoTowards(pearl.Coordinate));
    }

    /// <summary>
    /// Computer players hunt one of them who is king as well as they can, and the king makes it easy for them, so that the crown soon changes hands.
    /// They hunt a person only at their own level.
    /// </summary>
    private void PlayForCrown()
    {
        if (Core.Type == EGameModeType.kJuggernaut && Player.IsAI)
            SetAiLevel(Core.GetPlayerByUID(Core.CurrentRezozeroPlayerUID) is not { IsAI: true } king ? (int)Player.AILevel
                : king == Player ? EasyKing : KingHunter);
    }

    private bool GoForBestRival()
    {
        // Everybody can see where the juggernaut is.
        if (Core.GetPlayerByUID(Core.CurrentRezozeroPlayerUID) is { } king && king != Player)
            return _sight.Rivals.Contains(king) ? GoForRival(king) : GoTowards(king.TargetCoord);
        if (!HasScores)
            return false;
        Player? best = null;
        foreach (var rival in _sight.Rivals)
        {
            if (Core.GetUserScore(rival.UID) > (best == null ? 0 : Core.GetUserScore(best.UID)))
                best = rival;
        }
        return best != null && GoForRival(best);
    }

    /// <summary>Goes to a zone, preferably to one that rivals hold or are about to take.</summary>
    private bool GoForZone()
    {
        var zones = _board.Zones;
        var best = -1;
        var lowest = float.MaxValue;
        for (var i = 0; i < zones.Count; i++)
        {
            var friends = _sight.Friends.Count(friend => zones[i].Contains(friend.TargetCoord));
            var isOurs = zones[i].Holder == Player.Team && (zones[i].Challenger < 0 || zones[i].Challenger == Player.Team);
            var rate = StepsAway(zones[i].Middle) + 8 * friends + (isOurs ? 15 : 0) + 4 * _random.NextFloat();
            if (rate < lowest)
                (best, lowest) = (i, rate);
        }
        if (best < 0)
            return false;
        if (!zones[best].Contains(Player.TargetCoord))
            return GoTowards(zones[best].Middle);
        // A player who is already in the zone keeps moving from cell to cell.
        _zone = zones[best];
        _goal = EGoal.Walk;
        return GoToBest(static (view, cell, steps) =>
            cell != view.Here && view._zone!.Contains(view._board.CellAt(cell)) && !view.Avoids(cell) ? 1 + view._random.NextFloat() : 0);
    }

    /// <summary>Whether the closing field covers the cell, or will soon do so and the player has noticed it.</summary>
    private bool IsInField(int cell) =>
        _board.IsInsideMagneticField(_board.CellAt(cell)) || (_seesDanger && _board.WillFieldCover(_board.CellAt(cell)));

    /// <summary>Whether the cell is in the closing field, and the player has already been there for so long that they can't stay.</summary>
    private bool IsDeadly(int cell) => Player.MagneticFieldStepProgress > StepsInField && IsInField(cell);

    /// <summary>
    /// Moves into the area that the closing field leaves. If boxes bar the shortest way, the player breaks them. If water will come to the whole
    /// area, they wait beside it, but not until the field pops them.
    /// </summary>
    private bool LeaveField()
    {
        if (!IsInField(Here))
            return false;
        if (BreakOut())
            return true;
        if (_board.FindBoxOnWay(Player.TargetCoord, _board.FieldMiddle) is >= 0 and var box && IsInField(box) && GoDig(box))
            return true;
        _goal = EGoal.Walk;
        return GoToBest(static (view, cell, steps) => view.Avoids(cell) ? 0 : 1f / (steps + 1))
            || (IsDeadly(Here) && GoToBest(static (view, cell, steps) => view.IsInField(cell) ? 0 : 1f / (steps + 1)))
            || GoToBest(static (view, cell, steps) => view.AvoidsWater(cell) ? 0
                : 1f / (1 + StCellCoord.CalcBetweenCellCount(view._board.CellAt(cell), view._board.FieldMiddle)));
    }

    private bool IsCatchOverdue => Core.PlayTime > SecondsToFirstCatch && Core.Players.Count(static player => player.HasZombiePolymorphBuff) == 1;

    /// <summary>
    /// While fewer runners are left than the remaining time asks for, computer players who hunt notice them only from near. Otherwise, each catch would
    /// speed up the hunt, and nobody would see the exits open. In the last quarter, all hunt as well as they can.
    /// </summary>
    private void LetRunnersLast()
    {
        var share = Core.PlayTime / Core.PlayDuration;
        if (Core.Type != EGameModeType.kZombie || Player is not { IsAI: true, HasZombiePolymorphBuff: true } || share > FinalShare)
            return;
        var left = Core.Players.Count(static player => player is { HasZombiePolymorphBuff: false, State: not Player.PlayerDeadState });
        if (left <= Core.Players.Count * (1 - CaughtShare * share))
            _sight.Rivals.RemoveAll(runner => _sight.DistanceTo(runner) > CalmHunterRange);
    }

    /// <summary>Runs from a hunter to a cell that the player reaches well before the hunter, but never into a dead end.</summary>
    private bool RunFromHunter()
    {
        if (Core.Type != EGameModeType.kZombie || Player.HasZombiePolymorphBuff
            || _sight.FindRival() is not { } hunter || _sight.DistanceTo(hunter) > (IsCatchOverdue ? LateHunterRange : HunterRange))
            return false;
        // Try to trap the hunter first, since a trapped hunter can't chase anybody.
        if (_sight.DistanceTo(hunter) > 2 && Chance(_level.InstallBalloon / 2) && TryTrap())
            return true;
        _board.RivalSearch.Run(hunter, hunter.TargetCoord, int.MaxValue, 0);
        if (_goal == EGoal.Run && _walker.Destination is { } end && LeadAt(end) > 2 && IsOnItsWay())
            return true;
        _goal = EGoal.Run;
        return GoToBest(static (view, cell, steps) => view.Avoids(cell) || view.LeadAt(cell) <= 0 ? 0
            : Math.Min(view.LeadAt(cell), 6) + 0.3f * Math.Min(steps, 12) + view.RateShelter(cell) - view.CountHuntersNear(cell) * 4);
    }

    /// <summary>Goes to an open exit or to a vaccine, if no hunter would get there first.</summary>
    private bool GoToExit()
    {
        if (Core.Type != EGameModeType.kZombie || Player.HasZombiePolymorphBuff
            || _board.OpenExits.Count == 0 && _sight.Friends.Count >= Core.GameModeConfig.VaccineNavigationUserCount)
            return false;
        _goalPlayer = _sight.FindRival();
        if (_goalPlayer != null)
            _board.RivalSearch.Run(_goalPlayer, _goalPlayer.TargetCoord, int.MaxValue, 0);
        _goal = EGoal.Walk;
        return GoToBest(static (view, cell, steps) =>
            (view._board.OpenExits.Contains(view._board.CellAt(cell)) || view._board.Cells[cell].Item?.ItemID == ItemObject.VaccineItemID)
                && (view._goalPlayer == null || view.LeadAt(cell) > 0) ? 1f / (steps + 1) : 0);
    }

    /// <summary>Goes for a worm: picks it up if that is possible, or else places a bubble in the way of the nearest one.</summary>
    private bool GoForWorm()
    {
        var worm = Core.Monsters.Where(worm => worm.State != Monster.EMonsterState.kDeath)
            .MinBy(worm => Vector2.Distance(worm.Position, Player.Position) - (worm.CanBeTouched ? PearlRange : 0));
        // Even the weakest players take a worm that lies near by and only has to be picked up.
        var isEasy = worm is { CanBeTouched: true } && Vector2.Distance(worm.Position, Player.Position) < PearlRange;
        if (worm == null || !(isEasy || Chance(_level.GetClover)) || !GoTowards(new(worm.Position)))
            return false;
        if (!worm.CanBeTouched && Vector2.Distance(worm.Position, Player.Position) < 2)
            return TryPlace();
        return true;
    }

    private int CountHuntersNear(int cell)
    {
        var count = 0;
        foreach (var hunter in _sight.Rivals)
            count += StCellCoord.CalcDistanceCoord(_board.CellAt(cell), hunter.TargetCoord) <= 4 ? 1 : 0;
        return count;
    }

    /// <summary>Returns how many steps earlier than the hunter the player would reach the cell.</summary>
    private int LeadAt(int cell) => !_board.Search.IsFound(cell) ? 0
        : (_board.RivalSearch.IsFound(cell) ? _board.RivalSearch.StepsTo(cell) : 20) - _board.Search.StepsTo(cell);

    /// <summary>A player who has turned into a bomb, or who carries a rain cloud, runs at the nearest rival.</summary>
    private bool Chase()
    {
        if (!(Player.IsTransformBomb || Player.HasRainCloudBuff) || _sight.FindRival(rival => !rival.IsInBalloonState) is not { } rival
            || !_board.Search.IsFound(_board.IndexOf(rival.TargetCoord)))
            return false;
        _goal = EGoal.Walk;
        WalkTo(_board.IndexOf(rival.TargetCoord));
        return true;
    }

    private int StepsAway(StCellCoord cell) => StCellCoord.CalcBetweenCellCount(cell, Player.TargetCoord);

    /// <summary>Goes to a cell. If a box stands in the way, the player goes as far as the box and breaks it.</summary>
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
        return cell >= 0 && GoDig(cell);
    }

    private bool GoDig(int cell)
    {
        // A player whom the field has caught has to break their way out of it.
        if ((IsInField(Here) ? AvoidsWater(cell) : Avoids(cell)) || !CouldPlaceAt(cell) || !_board.Search.IsFound(cell)
            || !CouldDigAt(cell))
            return false;
        _goal = EGoal.Dig;
        WalkTo(cell);
        return true;
    }
}
