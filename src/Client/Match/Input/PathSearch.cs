using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>Finds the path of a player over the board, for clicks, for lessons, and for the arrows that show a way.</summary>
public sealed class PathSearch
{
    private readonly Dictionary<StCellCoord, StCellCoord> _from = [];
    private readonly PriorityQueue<(StCellCoord Cell, StCellCoord From), (int Cost, int Steps, int Order)> _open = new();

    /// <summary>
    /// Writes the cells from the player to the nearest goal into the list, without the player's own cell unless it is the goal itself. The
    /// list is empty if there is no path.
    /// </summary>
    /// <param name="getCost">
    /// The path has the lowest sum of these costs, even if it gets longer. Null is a cell that the path can't pass. The goal costs nothing,
    /// and can be such a cell.
    /// </param>
    public void Find(Player player, Func<StCellCoord, bool> isGoal, Func<StCellCoord, int?> getCost, List<StCellCoord> path)
    {
        path.Clear();
        _from.Clear();
        _open.Clear();
        var (start, order) = (player.TargetCoord, 0);
        _open.Enqueue((start, start), default);
        while (_open.TryDequeue(out var step, out var sum))
        {
            if (!_from.TryAdd(step.Cell, step.From))
                continue;
            if (isGoal(step.Cell))
            {
                Trace(start, step.Cell, path);
                return;
            }
            foreach (var direction in DirectionExtension.FourDirections)
            {
                var next = step.Cell.Offset(direction);
                if (player.CoreLogic!.InBounds(next) && !_from.ContainsKey(next) && (isGoal(next) ? 0 : getCost(next)) is { } cost)
                    _open.Enqueue((next, step.Cell), (sum.Cost + cost, sum.Steps + 1, order++));
            }
        }
    }

    private void Trace(StCellCoord start, StCellCoord goal, List<StCellCoord> path)
    {
        path.Add(goal);
        for (var at = _from[goal]; at != start; at = _from[at])
            path.Add(at);
        path.Reverse();
    }
}
