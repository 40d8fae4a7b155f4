namespace Kiv.Simulation.Bots;

/// <summary>Decides where the player goes next, and what for.</summary>
public sealed partial class AIView
{
    /// <summary>
    /// For how many seconds the player avoids the cells where they couldn't place a bubble. Otherwise they would walk to and fro between two of them.
    /// </summary>
    private const float SecondsToTryAgain = 4;

    /// <summary>How often, in thousandths, even the gentlest player places a bubble where they wanted to attack. Beside boxes, they always do.</summary>
    private const int PlaceChance = 800;

    private const int NearTheMiddle = 4;

    /// <summary>
    /// At the beginning, a player who can do nothing useful waits for so many seconds, for example until a team-mate's bubble has opened a way. Walking to
    /// and fro would look as if they had no plan.
    /// </summary>
    private const float SecondsToWait = 0.8f;

    /// <summary>Between so few cells, the player would only walk to and fro, and rather waits.</summary>
    private const int NarrowPlace = 5;

    private const float SecondsBeforeBurst = 1.5f;

    /// <summary>After so many seconds without an attack, the player goes for a rival.</summary>
    private const float SecondsOfPeace = 5;

    /// <summary>In so many seconds at the beginning, all players hurry to their rivals, so that the teams soon meet.</summary>
    private const float SecondsToMeet = 30;

    private EGoal _goal;
    private Player? _goalPlayer;
    private float _divesUntil;
    private float _lastAttack;
    private bool _seesDanger;

    /// <summary>Whether the goal was only picked at random. Then the player may change their mind.</summary>
    private bool _isWhim;
    private bool _isDistracted;

    /// <summary>Whether the player is on the way to a rival whom they couldn't see or reach, and stops as soon as there is another one.</summary>
    private bool _seeksRival;
    private AISystem.Zone? _zone;
    private readonly HashSet<int> _uselessPlaces = [];
    private float _uselessUntil;

    /// <summary>What the player wants to do at the end of the path.</summary>
    public enum EGoal
    {
        None,
        Flee,

        /// <summary>Only go there.</summary>
        Walk,

        /// <summary>Go there and place a bubble.</summary>
        Place,

        /// <summary>Go there and place a bubble that breaks boxes.</summary>
        Dig,

        /// <summary>Free a trapped team-mate, or pop a trapped rival.</summary>
        Touch,

        /// <summary>Keep away from a hunter.</summary>
        Run,
    }

    public EGoal Goal => _goal;

    /// <summary>The end of the path; null for a player who stays where they are.</summary>
    public StCellCoord? Destination => _walker.Destination is { } cell ? _board.CellAt(cell) : null;

    private bool Hurries => Core.PlayTime < SecondsToMeet && Core.Type is not (EGameModeType.kSurvival or EGameModeType.kZombie);

    private bool IsDiving => _divesUntil > Core.CurrentTime;

    /// <summary>Whether the player has a reason not to go to the cell: water that they have noticed, the closing field, or a rival whom they spare.</summary>
    private bool Avoids(int cell) => AvoidsWater(cell) || IsInField(cell) || IsNearSpared(cell);

    /// <summary>
    /// Whether the player takes another way if there is one: round team-mates and round places where two others stand already, because nobody could
    /// tell several figures on one cell apart, and round the items that a beginner should take.
    /// </summary>
    private bool GoesRound(int cell)
    {
        foreach (var friend in _sight.Friends)
        {
            if (!friend.IsInBalloonState && _board.IndexOf(friend.TargetCoord) == cell)
                return true;
        }
        return CountNear(_sight.Friends, cell) + CountNear(_sight.Rivals, cell) >= 2 || (_board.Cells[cell].Item != null && IsForBeginner(cell));
    }

    private int CountNear(List<Player> others, int cell)
    {
        var (place, near) = (_board.CellAt(cell).Center, 0);
        foreach (var other in others)
            near += Vector2.DistanceSquared(other.Position, place) <= 1 ? 1 : 0;
        return near;
    }

    /// <summary>Whether water will come to the cell and the player has noticed it.</summary>
    private bool AvoidsWater(int cell) => (_seesDanger && _board.IsThreatened(cell)) || IsOwnWater(cell);

    /// <summary>Whether one of the player's own bubbles will reach the cell. Even the weakest players remember that.</summary>
    private bool IsOwnWater(int cell) => (_board.Cells[cell].WaterOwners & AISystem.BitOf(Player.UID)) != 0;

    /// <summary>Goes to any dry cell, when there is nothing better to do.</summary>
    private void Flee()
    {
        _goal = EGoal.Flee;
        if (Player.UsedBubbleCount == 0 && Chance(_level.Misjudgment) && GoToBest(static (view, cell, steps) => steps is 1 or 2 ? view._random.NextFloat() : 0))
            return;
        if (GoToShelter())
            return;
        // No shelter is safe, so search again without the safety margin.
        _board.Search.Run(Player, Player.TargetCoord, int.MaxValue, 0);
        if (GoToShelter() || KickWayOut())
            return;
        // There is no way out, so go where the water arrives last. A team-mate may still open an escape route.
        GoToBest(static (view, cell, steps) =>
            view.IsDeadly(cell) ? 0 : view._board.Cells[cell].WaterComes - (float)view.Core.CurrentTimestamp - 50 * steps);
    }

    private bool GoToShelter() =>
        GoToBest(static (view, cell, steps) => view._board.IsThreatened(cell) || view.IsDeadly(cell) ? 0 : view.RateShelter(cell) / (steps + 1));

    /// <summary>Rates a cell as a shelter. The more sides are open, the better.</summary>
    private float RateShelter(int cell)
    {
        var exits = 0;
        foreach (var direction in DirectionExtension.FourDirections)
        {
            var next = _board.CellAt(cell).Offset(direction);
            exits += Core.InBounds(next) && _board.Cells[_board.IndexOf(next)] is { Ground: not ECellGridSet.kNone, HasBubble: false } ? 1 : 0;
        }
        return (2 + exits + _random.NextFloat()) * (_board.Cells[cell].IsIce || IsInField(cell) ? 0.3f : 1);
    }

    /// <summary>A trapped player drifts towards team-mates. If there are none near by, they drift away from rivals.</summary>
    private void Drift()
    {
        _goal = EGoal.Walk;
        if (TryUseAnySkill() || _walker.Destination != null)
            return;
        _goalPlayer = _sight.FindFriend(friend => !friend.IsInBalloonState) ?? _sight.FindRival();
        if (_goalPlayer == null)
            return;
        GoToBest(static (view, cell, steps) =>
        {
            var distance = Vector2.Distance(view._board.CellAt(cell).Center, view._goalPlayer!.Position);
            return steps > (view.Player.HasScubaBuff ? 8 : 2) || (view.IsInField(cell) && !view.IsInField(view.Here)) ? 0
                : view._sight.IsRival(view._goalPlayer) ? distance : 100 - distance;
        });
    }

    /// <summary>Called when a bubble, a burst or an item appears near by. The player may then choose another goal.</summary>
    internal void Notice(TileObjectBase changed)
    {
        if (StepsAway(changed.Coordinate) <= _level.SearchDepth && (changed as IExplosive)?.OwnerUID != Player.UID)
            _isDistracted |= Chance(10 * _level.ResetDestinationPCT);
    }

    private bool IsOnItsWay()
    {
        if (_walker.Destination is not { } end || (_isWhim && _isDistracted) || !_board.Search.IsFound(end) || (Avoids(end) && !IsDiving)
            || (_seeksRival && FindFreeRival() != null))
            return false;
        // Keep the path while it is open, so that the player doesn't change direction at every step.
        if (!_walker.IsPathOpen())
            WalkTo(end);
        return true;
    }

    private bool ChooseGoal()
    {
        _isWhim = _isDistracted = _seeksRival = false;
        // A team without any zone gets no points, so even its weakest players go and take one.
        var wantsZone = Core.DominionInfo != null && (!_board.Zones.Any(zone => zone.Holder == Player.Team) || Chance(_level.GetFlag));
        if (BreakOut() || (wantsZone && GoForZone())
            || HelpBeginner() || AttackAgain())
            return true;
        _isWhim = true;
        var found = ChoosePattern() switch
        {
            EPattern.kFarming => GoForItem(),
            EPattern.kAvoid => GoAway(_sight.FindRival()),
            EPattern.kAttack or EPattern.kAiming => GoForRival(_sight.FindRival()),
            EPattern.kStop => Hesitate(),
            // The player has no bubbles left, and sometimes waits for the next one.
            _ when Player.BubbleLeft == 0 && Chance(500) => Hesitate(),
            EPattern.kDive => Dive(),
            EPattern.kSaveAlly => _sight.FindFriend(friend => friend.IsInBalloonState) is { } friend && GoTouch(friend),
            _ => false,
        };
        return found || GoForBoxes() || (Chance(_level.InstallBalloon * 3 / 4) && GoForRival(_sight.FindRival())) || GoToTheMiddle() || Stroll()
            // Boxes and the closing field leave the player no other cell. So the player breaks the boxes, even if these should last.
            || (Core.Type == EGameModeType.kSurvival && CountBoxes(Here) > 0 && TryPlace());
    }

    /// <summary>A player who sees no rival, and has nothing else to do, looks for one in the middle of the board.</summary>
    private bool GoToTheMiddle() => _sight.Rivals.Count == 0
        && StCellCoord.CalcBetweenCellCount(Player.TargetCoord, _board.FieldMiddle) > NearTheMiddle && GoTowards(_board.FieldMiddle);

    private bool GoForItem()
    {
        _goal = EGoal.Walk;
        return Player.CanTakeItem && GoToBest(static (view, cell, steps) =>
            view._board.Cells[cell].Item is { } item && item is not FlagItemObject && !(item.IsPearl && view.LeavesPearls)
                && steps <= 2 * view._level.SearchDepth && !view._taken.Contains(cell) && !view.IsForBeginner(cell)
                && (view.IsDiving ? !view.IsOwnWater(cell) && !view.IsInField(cell) : !view.Avoids(cell)) ? 1f / (steps + 1) : 0);
    }

    private bool GoAway(Player? rival)
    {
        _goalPlayer = rival;
        _goal = EGoal.Walk;
        return rival != null && _sight.DistanceTo(rival) < 5 && GoToBest(static (view, cell, steps) =>
            steps > 6 || view.Avoids(cell) ? 0
                : Vector2.Distance(view._board.CellAt(cell).Center, view._goalPlayer!.Position) + view._random.NextFloat());
    }

    /// <summary>
    /// Goes to the cell where a bubble would leave the rival the fewest ways out. Leaves out cells where the player wouldn't place a bubble after all.
    /// A player who has no bubble left does something else than wait beside the rival.
    /// </summary>
    private bool GoForRival(Player? rival)
    {
        _goalPlayer = rival;
        _goal = EGoal.Place;
        if (rival == null || (Player.BubbleLeft == 0 && _sight.DistanceTo(rival) <= AttackRange))
            return false;
        var best = -1;
        var lowest = float.MaxValue;
        var looks = 1 + _levelID;
        foreach (var cell in _board.Search.Found)
        {
            var distance = StCellCoord.CalcBetweenCellCount(_board.CellAt(cell), rival.TargetCoord);
            var steps = _board.Search.StepsTo(cell);
            if (Avoids(cell) || !CouldPlaceAt(cell))
                continue;
            var ways = EnoughWaysOut;
            var rate = steps + 3f * distance + 20 + _random.NextFloat();
            if (distance is > 0 and <= 3 && looks > 0)
            {
                looks--;
                ways = CountWaysOut(rival, cell);
                rate = steps + 3f * ways + _random.NextFloat();
            }
            if (rate >= lowest || (ways > 0 && WastesBoxes(cell)) || !IsSafePlace(cell, _level.WarningTimestampMargin))
                continue;
            lowest = rate;
            best = cell;
        }
        if (best < 0)
            return false;
        WalkTo(best);
        return true;
    }

    /// <summary>
    /// After some time without an attack, even the gentlest player goes to the next rival, and breaks the boxes on the way. Otherwise, teams on large
    /// boards would hardly meet in the first minute, and nothing would happen to a hesitant rival. In survival, players fight for the dry ground as
    /// soon as the tide rises.
    /// </summary>
    private bool AttackAgain()
    {
        // The crown only changes hands if everybody goes for the king.
        var peace = Hurries || _board.IsQuiet ? 0 : Core.Type == EGameModeType.kJuggernaut ? 1 : SecondsOfPeace;
        if (Core.CurrentTime < _lastAttack + peace || Core.Type == EGameModeType.kZombie
            || (Core.Type == EGameModeType.kSurvival && !_board.HasFieldMoved))
            return false;
        if (FindFreeRival() is { } near)
            return GoForRival(near);
        return _seeksRival = _sight.FindNearestRivalOfAll() is { IsSpawnBarrierActive: false } next && GoTowards(next.TargetCoord);
    }

    /// <summary>The nearest rival in sight whom the player can reach. Nobody waits for players who have just come back.</summary>
    private Player? FindFreeRival() => _sight.FindRival(rival => rival is { IsInBalloonState: false, IsSpawnBarrierActive: false }
        && _board.Search.IsFound(_board.IndexOf(rival.TargetCoord)));

    /// <summary>Stands still for a moment, but not twice in a row, and not where everybody sees that a bubble is about to burst.</summary>
    private bool Hesitate(float seconds = 0)
    {
        if (_walker.HasRested || Avoids(Here) || _board.GetWarningRemainTime(Player.TargetCoord) is >= 0 and < SecondsBeforeBurst)
            return false;
        _goal = EGoal.None;
        _walker.Rest(seconds + 0.2f + 0.4f * _random.NextFloat());
        return true;
    }

    private bool Dive()
    {
        _divesUntil = Core.CurrentTime + _level.DiveIntoDangerMs.MsToSec();
        return GoForItem() || GoForRival(_sight.FindRival());
    }

    /// <summary>
    /// Goes to a cell where a bubble would break many boxes. Distance and chance count, too. Boxes near the next rival come first, so that the
    /// teams soon meet.
    /// </summary>
    private bool GoForBoxes()
    {
        _goal = EGoal.Dig;
        _goalPlayer = _sight.FindNearestRivalOfAll();
        return _board.HasBoxesToSpare && GoToBest(static (view, cell, steps) =>
            view.Avoids(cell) || !view.CouldPlaceAt(cell) ? 0
                : view.CountBoxes(cell) * (0.6f + 0.4f * view._random.NextFloat()) / (steps + 3 + 2 * view.CellsToRival(cell)),
            static (view, cell) => view.CouldDigAt(cell));
    }

    private int CellsToRival(int cell) => _goalPlayer == null ? 0 : StCellCoord.CalcBetweenCellCount(_board.CellAt(cell), _goalPlayer.TargetCoord);

    private bool Stroll()
    {
        if ((Hurries || _board.Search.Count <= NarrowPlace) && Hesitate(Hurries ? SecondsToWait : 0))
            return true;
        _goal = EGoal.Walk;
        return GoToBest(static (view, cell, steps) =>
            cell == view.Here || steps > view._level.SearchDepth || view.Avoids(cell) ? 0
                : (steps + 6 * view._random.NextFloat()) * (view.IsBehind(cell) ? 0.2f : 1));
    }

    private bool IsBehind(int cell) => Vector2.Dot(_board.CellAt(cell).Center - Player.TargetCoord.Center, Player.Facing.ToVector2()) < 0;

    /// <summary>
    /// Places a bubble when boxes shut the player in, or a remote bubble that nobody sets off. It traps the player for a moment, but
    /// otherwise they would be stuck for the whole match. If water comes sooner, it may open a way, too.
    /// </summary>
    private bool BreakOut() => _board.Search.Count == 1 && GetFuse(Here) >= (int)(1000 * Core.GetBubbleExplodeTime())
        && (CountBoxes(Here) > 0 || _board.IsThreatened(Here)) && TryPlace(isDesperate: true);

    /// <summary>Goes to the reachable cell with the highest rating, if any is above 0.</summary>
    /// <param name="isFit">A slow check, which is only made for cells with a high rating.</param>
    private bool GoToBest(Func<AIView, int, int, float> rate, Func<AIView, int, bool>? isFit = null)
    {
        var best = -1;
        var highest = 0f;
        foreach (var cell in _board.Search.Found)
        {
            var value = rate(this, cell, _board.Search.StepsTo(cell));
            if (value <= highest || isFit?.Invoke(this, cell) == false)
                continue;
            highest = value;
            best = cell;
        }
        if (best < 0)
            return false;
        WalkTo(best);
        return true;
    }

    private void WalkTo(int cell)
    {
        if (_walker.WalkTo(cell))
            return;
        Arrive(wasThere: true);
        _nextLook = Math.Max(_nextLook, Core.CurrentTime + 0.3f * _level.CheckInterval.MsToSec());
    }

    private void Arrive(bool wasThere = false)
    {
        var goal = _goal;
        _goal = EGoal.None;
        _nextLook = Core.CurrentTime;
        // Players of a low level stop to think.
        if (!wasThere && !Hurries && Chance(_level.CheckInterval))
            _walker.Rest(0.5f * _level.CheckInterval.MsToSec());
        if (goal is not (EGoal.Place or EGoal.Dig))
            return;
        // Beside boxes, the player waits a moment for the next bubble.
        if (goal == EGoal.Dig && Player.BubbleLeft == 0 && Hesitate())
            return;
        // A player who places no bubble here goes to another cell next, so that nobody stands still for long.
        var isWaste = goal == EGoal.Place && WastesBoxes(Here)
            && !(_goalPlayer is { IsDisposed: false, State: Player.PlayerNeutralState } rival && CountWaysOut(rival, Here) == 0);
        var isMissed = goal == EGoal.Place && !wasThere && !Chance(Math.Max(_level.InstallBalloon, PlaceChance));
        // A player who hesitates places the bubble a moment later.
        if (isMissed && Hesitate())
            return;
        if (isMissed || isWaste || WouldHitFriend() || !TryPlace())
        {
            _uselessPlaces.Add(Here);
            _uselessUntil = Core.CurrentTime + SecondsToTryAgain;
        }
    }
}
