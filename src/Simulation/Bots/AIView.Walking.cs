namespace Kiv.Simulation.Bots;

/// <summary>Following the path cell by cell.</summary>
public sealed partial class AIView
{
    /// <summary>How near the middle of a cell is near enough to turn or to stop.</summary>
    private const float MiddleRange = 0.12f;

    /// <summary>Share of the walking speed that a slide reaches.</summary>
    private const float SlideShare = 0.5f;

    /// <summary>A player who stays on its cell doesn't fidget for the exact middle.</summary>
    private const float StandRange = 0.25f;

    /// <summary>The delay before a player without a path stops, so that it doesn't halt between two decisions.</summary>
    private const float CoastSeconds = 0.06f;

    /// <summary>How near a rival comes before whoever lies in wait for it strikes.</summary>
    private const float AmbushRange = 2.5f;

    private readonly List<StCellCoord> _path = [];
    private int _nextCell;
    private EDirectionType _pushDirection;
    private float _pushesUntil;
    private float _restsUntil;
    private float _coastsUntil;

    private void WalkTo(int cell)
    {
        if (cell == Here && Vector2.Distance(Player.Position, Player.TargetCoord.Center) < StandRange)
        {
            Stop();
            Arrive();
            _nextLook = Math.Max(_nextLook, Core.CurrentTime + 0.3f * _level.CheckInterval.MsToSec());
            return;
        }
        _board.Search.CopyPath(cell, _path);
        _nextCell = 0;
    }

    private void Stop()
    {
        _path.Clear();
        Player.StopMoving();
    }

    private void Rest(float seconds)
    {
        Stop();
        _restsUntil = Core.CurrentTime + seconds;
    }

    /// <summary>Leans against a bubble or a block, which kicks or pushes it.</summary>
    private bool Push(EDirectionType direction, float seconds)
    {
        _path.Clear();
        _pushDirection = direction;
        _pushesUntil = Core.CurrentTime + seconds;
        return true;
    }

    /// <summary>Continues an action that needs no new decision, such as casting or pushing.</summary>
    private bool IsHeldStill()
    {
        if (KeepsCasting())
            return true;
        if (_pushesUntil > Core.CurrentTime)
        {
            Player.Role!.TriggerMoveForward(StFacingAngle.FromDirectionType(_pushDirection));
            return true;
        }
        if (_pushesUntil > 0)
        {
            _pushesUntil = 0;
            Stop();
        }
        return _restsUntil > Core.CurrentTime && !_board.IsThreatened(Here)
            && !(Player.IsUnseen && _rivals.Exists(rival => DistanceTo(rival) < AmbushRange));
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
                _coastsUntil = Core.CurrentTime + CoastSeconds;
                Arrive();
            }
            if (Core.CurrentTime >= _coastsUntil)
                Player.StopMoving();
            return;
        }
        var next = _path[_nextCell];
        var now = Core.CurrentTimestamp;
        if (next != Player.TargetCoord && _board.IsWet(_board.IndexOf(next), now, now + (uint)(500 / Math.Max(Player.Speed, 0.5f))))
        {
            // Water now blocks the way.
            Stop();
            _nextLook = Core.CurrentTime;
            return;
        }
        Player.Role!.TriggerMoveForward(StFacingAngle.FromVector2(Steer(next.Center - Player.Position)));
    }

    /// <summary>On ice the player steers against its slide.</summary>
    private Vector2 Steer(Vector2 way) =>
        Player.IsUniformMove(Player) ? way : Vector2.Normalize(way) * SlideShare - Player.Acceleration;

    private bool IsInMiddleOf(StCellCoord cell)
    {
        var range = Math.Max(MiddleRange, 0.6f * Player.Speed * Core.Environment.FrameDelta);
        return Player.TargetCoord == cell && Vector2.DistanceSquared(Player.Position, cell.Center) < range * range;
    }
}
