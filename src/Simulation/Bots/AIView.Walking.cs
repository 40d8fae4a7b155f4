namespace Kiv.Simulation.Bots;

/// <summary>Along the path, cell by cell.</summary>
public sealed partial class AIView
{
    /// <summary>How near the middle of a cell is near enough to turn or to stop.</summary>
    private const float MiddleRange = 0.12f;

    private readonly List<StCellCoord> _path = [];
    private int _nextCell;

    private void WalkTo(int cell)
    {
        _board.Search.CopyPath(cell, _path);
        _nextCell = 0;
    }

    private void Walk()
    {
        while (_nextCell < _path.Count && IsInMiddleOf(_path[_nextCell]))
            _nextCell++;
        if (_nextCell >= _path.Count)
        {
            if (_path.Count > 0)
            {
                _path.Clear();
                Player.StopMoving();
                Arrive();
            }
            return;
        }
        var next = _path[_nextCell];
        var now = Core.CurrentTimestamp;
        if (next != Player.TargetCoord && _board.IsWet(_board.IndexOf(next), now, now + _board.Search.StepMs))
        {
            _path.Clear();
            _nextThought = 0;
            Player.StopMoving();
            return;
        }
        Player.Role!.TriggerMoveForward(StFacingAngle.FromVector2(next.Center - Player.Position));
    }

    private bool IsInMiddleOf(StCellCoord cell) =>
        Player.TargetCoord == cell && Vector2.DistanceSquared(Player.Position, cell.Center) < MiddleRange * MiddleRange;
}
