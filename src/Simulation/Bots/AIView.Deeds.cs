namespace Kiv.Simulation.Bots;

/// <summary>What the player does besides walking about, tried in the order of its type.</summary>
public sealed partial class AIView
{
    private float _nextTouchCheck;
    private float _nextDeed;

    private bool Act()
    {
        if (TryTouchSomebody())
            return true;
        return TryTrap();
    }

    /// <summary>A player on its way to touch somebody goes on until that one is free or gone.</summary>
    private bool KeepsTouching()
    {
        if (_goal != EGoal.Touch)
            return false;
        if (_goalPlayer is { CanBeTouched: true } && GoTouch(_goalPlayer))
            return true;
        _goal = EGoal.None;
        _path.Clear();
        return false;
    }

    private bool TryTouchSomebody()
    {
        if (!Player.CanTouch || Core.CurrentTime < _nextTouchCheck)
            return false;
        _nextTouchCheck = Core.CurrentTime + _level.NearTouchCheckInterval.MsToSec();
        var rival = FindNearest(_rivals, rival => rival.CanBeTouched);
        if (rival != null && Chance(_level.TouchEnemy) && GoTouch(rival))
            return true;
        var friend = FindNearest(_friends, friend => friend.CanBeTouched);
        return friend != null && Chance(_level.TouchAlly) && GoTouch(friend);
    }

    private bool GoTouch(Player other)
    {
        var cell = _board.IndexOf(other.TargetCoord);
        if (!_board.Search.IsFound(cell) || _board.Search.StepsTo(cell) > 3 * _level.SearchDepth)
            return false;
        _goal = EGoal.Touch;
        _goalPlayer = other;
        WalkTo(cell);
        return true;
    }

    /// <summary>A bubble that shuts the player in is kicked away.</summary>
    private bool KickWayOut()
    {
        if (!Player.CanKickInGame(Player))
            return false;
        foreach (var direction in DirectionExtension.FourDirections)
        {
            var next = Player.TargetCoord.Offset(direction);
            var behind = next.Offset(direction);
            if (!Core.InBounds(behind) || !_board.Cells[_board.IndexOf(next)].HasBubble
                || _board.Cells[_board.IndexOf(behind)] is { Ground: ECellGridSet.kNone } or { HasBubble: true })
                continue;
            Push(direction, 0.5f);
            return true;
        }
        return false;
    }
}
