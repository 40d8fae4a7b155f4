namespace Kiv.Simulation.Bots;

/// <summary>Where to go.</summary>
public sealed partial class AIView
{
    private bool _placesOnArrival;

    private void Flee()
    {
        _placesOnArrival = false;
        GoToBest(static (view, cell, steps) => view._board.IsThreatened(cell) ? 0 : 100f / (steps + 1) * (0.7f + 0.3f * view._random.NextFloat()));
    }

    /// <summary>A trapped friend is freed and a trapped rival popped by touching it.</summary>
    private bool GoTouch()
    {
        if (!Player.CanTouch)
            return false;
        var best = -1;
        foreach (var other in Core.Players)
        {
            if (other == Player || !other.CanBeTouched)
                continue;
            var cell = _board.IndexOf(other.TargetCoord);
            if (_board.Search.IsFound(cell) && _board.Search.StepsTo(cell) <= 2 * _level.SearchDepth
                && (best < 0 || _board.Search.StepsTo(cell) < _board.Search.StepsTo(best)))
                best = cell;
        }
        if (best < 0)
            return false;
        _placesOnArrival = false;
        WalkTo(best);
        return true;
    }

    private bool IsOnItsWay() =>
        _path.Count > 0 && _board.Search.IsFound(_board.IndexOf(_path[^1])) && !_board.IsThreatened(_board.IndexOf(_path[^1]));

    private void ChooseGoal()
    {
        _placesOnArrival = false;
        if (Player.CanTakeItem && Chance(_level.GetItem) && GoToBest(static (view, cell, steps) =>
                view._board.Cells[cell].Item != null && steps <= 2 * view._level.SearchDepth && !view._board.IsThreatened(cell) ? 1f / (steps + 1) : 0))
            return;
        _placesOnArrival = Player.BubbleLeft > 0;
        GoToBest(static (view, cell, steps) => view._board.IsThreatened(cell) ? 0 : view.RatePlace(cell) / (steps + 3) * (0.5f + view._random.NextFloat()));
    }

    /// <summary>What a bubble on the cell would be good for.</summary>
    private float RatePlace(int cell)
    {
        var boxes = 0;
        var rivals = 0;
        var start = _board.CellAt(cell);
        foreach (var direction in DirectionExtension.FourDirections)
        {
            var next = start;
            for (var range = 1; range <= Player.Power; range++)
            {
                next = next.Offset(direction);
                if (!Core.InBounds(next))
                    break;
                ref readonly var state = ref _board.Cells[_board.IndexOf(next)];
                if (state.HasBox)
                {
                    boxes++;
                    break;
                }
                if (state.Ground == ECellGridSet.kNone)
                    break;
                foreach (var other in Core.Players)
                    rivals += other.Team != Player.Team && other.TargetCoord == next && other.State is Player.PlayerNeutralState ? 1 : 0;
            }
        }
        return 1 + 10 * boxes + 30 * rivals;
    }

    /// <summary>Goes to the cell with the highest rate above 0.</summary>
    private bool GoToBest(Func<AIView, int, int, float> rate)
    {
        var best = -1;
        var highest = 0f;
        foreach (var cell in _board.Search.Found)
        {
            var value = rate(this, cell, _board.Search.StepsTo(cell));
            if (value <= highest)
                continue;
            highest = value;
            best = cell;
        }
        if (best < 0)
            return false;
        WalkTo(best);
        if (_path.Count == 0)
            Arrive();
        return true;
    }

    private void Arrive()
    {
        _nextThought = Core.CurrentTime;
        if (!_placesOnArrival || !Chance(_level.InstallBalloon) || !CanEscapeOwnBubble())
            return;
        PlayerHelper.TryPutBubble(Player);
        // The bubble lies on the board from the next tick on.
        _nextThought = Core.CurrentTime + 2 * Core.Environment.FrameDelta;
    }

    private bool CanEscapeOwnBubble()
    {
        var here = Player.TargetCoord;
        if (!Player.CanPutBubble || Core.CanPlaceBubbleAt(here) != PlayerResultType.kSuccess)
            return false;
        var search = _board.Search;
        search.Run(Player, here, int.MaxValue, (uint)_level.WarningTimestampMargin);
        _board.PreviewBubble(Player, here);
        var time = Core.GetBubbleExplodeTime();
        if (_board.GetWarningRemainTime(here) is >= 0 and var sooner)
            time = sooner;
        foreach (var cell in search.Found)
        {
            if (!_board.IsThreatened(cell) && !_board.IsInPreview(cell) && (search.StepsTo(cell) + 1) * search.StepMs < time * 1000)
                return true;
        }
        return false;
    }
}
