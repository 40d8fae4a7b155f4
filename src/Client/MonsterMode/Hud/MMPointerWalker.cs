using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Drawing;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>Walks the hero to the place that the player clicked, and around obstacles.</summary>
internal sealed class MMPointerWalker(Host host, PadJoystick stick)
{
    private const float Arrival = 0.12f, StuckSeconds = 0.3f, ClickSeconds = 0.25f;

    private MMGameLevel? _level;
    private Vector2? _goal;
    private Vector2 _last;
    private float _stuck;
    private float _held;

    public void Stop() => _goal = null;

    /// <summary>The direction in which the hero walks now; zero if they stand still. Must be called once a frame.</summary>
    public Vector2 GetMove(MMGameLevel level, Camera camera)
    {
        if (_level != (_level = level))
            Stop();
        var position = level.Player.Position;
        _stuck = _goal != null && position == _last ? _stuck + host.Clock.Delta : 0;
        _last = position;
        UpdateGoal(camera);
        if (_goal is not { } goal)
            return Vector2.Zero;
        var move = GetNext(level, goal) - position;
        if (move.Length() >= Arrival && _stuck < StuckSeconds)
            return move.Unit();
        (_goal, _stuck) = (null, 0);
        return Vector2.Zero;
    }

    /// <summary>
    /// The place of a click stays where it was pressed, although the view may scroll before the button is up. The hero follows a pointer that is
    /// held for longer.
    /// </summary>
    private void UpdateGoal(Camera camera)
    {
        var isHeld = false;
        foreach (var touch in host.Input.Touches)
        {
            if (!stick.IsClick(touch) || InputHelper.IsForControl(touch))
                continue;
            isHeld = true;
            if (_held is 0 or > ClickSeconds)
                _goal = camera.ToWorld(touch.Position);
        }
        _held = isHeld ? _held + host.Clock.Delta : 0;
    }

    private static Vector2 GetNext(MMGameLevel level, Vector2 goal)
    {
        var (board, from) = (level.Board, new StMMCellCord(level.Player.Position));
        // A click beyond the open exit, or on the cell before it, means that the player wants to leave the room.
        if (level.Phase == MMGameLevel.EPhase.StairOpen && (goal.X >= board.Width || new StMMCellCord(goal) == board.Corridor.Offset(-1, 0)))
        {
            if (from.Y == board.Corridor.Y && from.X >= board.Width - 1)
                return board.Corridor.Offset(2, 0).Center;
            goal = board.Corridor.Offset(-1, 0).Center;
        }
        // An obstacle, the sea and the locked gate lead to the nearest place that the hero can reach.
        var floor = board.GetReachable(from, level.Player.Passage);
        if (floor.Count > 0 && !floor.Contains(new(goal)))
            goal = floor.MinBy(cell => Vector2.Distance(cell.Center, goal)).Center;
        var path = board.GetShortestPath(from, new(goal), level.Player.Passage);
        return path.Count > 2 ? path[1].Center : goal;
    }
}
