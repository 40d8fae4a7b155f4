using System.Numerics;
using Kiv.Client.Match;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;

namespace Kiv.Client.Tutorials;

/// <summary>Walks a player to a cell and avoids obstacles. The path is searched only once, and then straightened.</summary>
public sealed class MoveAgent(Player avatar, StCellCoord target)
{
    private const float Arrived = 0.1f, Stride = 0.25f, HalfBody = 0.3f;

    private static readonly Vector2[] Corners = [new(HalfBody, HalfBody), new(-HalfBody, -HalfBody), new(-HalfBody, HalfBody), new(HalfBody, -HalfBody)];

    private readonly Queue<Vector2> _waypoints = new(Straighten(avatar, FindPath(avatar, cell => cell == target)));

    /// <summary>
    /// Returns the cells from the player to the nearest goal, without the player's own cell. The goal itself may be blocked. The list is
    /// empty if there is no path.
    /// </summary>
    /// <param name="isUnwelcome">The path leads through as few of these cells as possible, even if it gets longer.</param>
    public static List<StCellCoord> FindPath(Player player, Func<StCellCoord, bool> isGoal, Func<StCellCoord, bool>? isUnwelcome = null)
    {
        var path = new List<StCellCoord>();
        new PathSearch().Find(player, isGoal, cell => !CanMove(player, cell) ? null : isUnwelcome?.Invoke(cell) == true ? 1 : 0, path);
        return path;
    }

    public static bool CanMove(Player player, StCellCoord cell) =>
        cell == player.TargetCoord || player.CoreLogic!.CanMoveThroughTile(cell, player.InTheAir, player.IsIgnoreBubble, out _);

    /// <summary>
    /// Lets the player walk towards a point. Returns true when the player has arrived. A distance that is shorter than the next step counts
    /// as arrived.
    /// </summary>
    public static bool Steer(Player player, Vector2 point, float delta)
    {
        var way = point - player.Position;
        if (way.Length() < MathF.Max(Arrived, player.Speed * delta))
            return true;
        player.Role!.TriggerMoveForward(StFacingAngle.FromVector2(way));
        return false;
    }

    /// <summary>
    /// Call this once a frame. Returns true when the walk is over, because the player has arrived, has no path or is popped.
    /// </summary>
    public bool Update(float delta)
    {
        while (_waypoints.TryPeek(out var next) && avatar.State is not Player.PlayerDeadState)
        {
            if (!Steer(avatar, next, delta))
                return false;
            _waypoints.Dequeue();
        }
        return true;
    }

    private static IEnumerable<Vector2> Straighten(Player player, List<StCellCoord> cells)
    {
        var from = player.Position;
        for (var next = 0; next < cells.Count; next++)
        {
            next = Math.Max(next, cells.FindLastIndex(cell => CanReduce(player, from, cell.Center)));
            yield return from = cells[next].Center;
        }
    }

    private static bool CanReduce(Player player, Vector2 from, Vector2 to)
    {
        for (var at = from; Vector2.Distance(at, to) > Stride; at += Vector2.Normalize(to - from) * Stride)
            if (!Array.TrueForAll(Corners, corner => CanMove(player, new StCellCoord(at + corner))))
                return false;
        return true;
    }
}
