using System.Numerics;
using Kiv.Tables.Menus;

namespace Kiv.Client.Plaza;

/// <summary>
/// Finds paths on the plaza. It uses a grid that is five times finer than the cells, and straightens the path where there is room.
/// </summary>
public static class PlazaPath
{
    private const float Stride = 0.25f, Girth = 0.3f;
    private static readonly (int X, int Y)[] Steps = [(0, -1), (0, 1), (-1, 0), (1, 0)];

    /// <summary>Returns the points of the path, with the next point on top. If no path exists, it leads straight to the target.</summary>
    public static Stack<Vector2> FindPath(PlazaMap map, Vector2 from, Vector2 to)
    {
        var points = CanReduce(map, from, to) ? [] : Search(map, new StPathCellCoord(from), new StPathCellCoord(to));
        for (var i = 0; i < points.Count; i++)
        {
            var last = points.Count - 1;
            while (last > i + 1 && !CanReduce(map, points[i], points[last]))
                last--;
            points.RemoveRange(i + 1, Math.Max(0, last - i - 1));
        }
        return new([to, .. points.Skip(1).SkipLast(1).Reverse()]);
    }

    private static List<Vector2> Search(PlazaMap map, StPathCellCoord start, StPathCellCoord goal)
    {
        var (parents, frontier) = (new Dictionary<StPathCellCoord, StPathCellCoord> { [start] = start }, new Queue<StPathCellCoord>([start]));
        while (!parents.ContainsKey(goal) && frontier.TryDequeue(out var cell))
            foreach (var (x, y) in Steps)
                if (new StPathCellCoord(cell.X + x, cell.Y + y) is var next && parents.TryAdd(next, cell) && map.CanPass(next.ToVector2()))
                    frontier.Enqueue(next);
        if (!parents.ContainsKey(goal))
            return [];
        List<Vector2> points = [goal.ToVector2()];
        for (var cell = goal; cell != start; cell = parents[cell])
            points.Add(parents[cell].ToVector2());
        points.Reverse();
        return points;
    }

    private static bool CanReduce(PlazaMap map, Vector2 from, Vector2 to)
    {
        for (var (at, step) = (from, Vector2.Normalize(to - from) * Stride); Vector2.Distance(at, to) > Stride; at += step)
            if (!map.CanPass(at + new Vector2(Girth)) || !map.CanPass(at - new Vector2(Girth))
                || !map.CanPass(at + new Vector2(-Girth, Girth)) || !map.CanPass(at + new Vector2(Girth, -Girth)))
                return false;
        return true;
    }
}
