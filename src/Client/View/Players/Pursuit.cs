using System.Numerics;
using Kiv.Common;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;

namespace Kiv.Client.View.Players;

/// <summary>
/// Draws a player whom another machine steers: on the way to where it was last reported, round what blocks, and faster the
/// farther behind it is.
/// </summary>
public sealed class Pursuit(GameCore core, Player player)
{
    private const float LongestWay = 7.5f;
    private const float FastestRatio = 1.5f;
    private const float FastFrom = 2;

    /// <summary>Who is reported farther away than this has jumped or warped.</summary>
    private const float LongestStep = 1.5f;

    /// <summary>For each cell the next one on the way to the target.</summary>
    private readonly int[] _next = new int[core.Width * core.Height];
    private readonly Queue<StCellCoord> _waiting = new();
    private StCellCoord? _target;
    private Vector2 _reported = player.Position;

    public Vector2 Follow(Vector2 from, float delta)
    {
        var to = player.Position;
        var hasJumped = Vector2.Distance(_reported, to) > LongestStep;
        _reported = to;
        var behind = Vector2.Distance(from, to);
        if (hasJumped || behind > LongestWay)
            return to;
        var left = player.Speed * delta * MathF.Min(FastestRatio, 1 + (FastestRatio - 1) * behind / FastFrom);
        while (from != to)
        {
            if (FindNext(new StCellCoord(from), to) is not { } next)
                return to;
            var distance = Vector2.Distance(from, next);
            if (distance > left)
                return from + (next - from) * (left / distance);
            (from, left) = (next, left - distance);
        }
        return to;
    }

    /// <summary>Null when nothing leads there.</summary>
    private Vector2? FindNext(StCellCoord from, Vector2 to)
    {
        var target = new StCellCoord(to);
        if (from == target)
            return to;
        if (_target != target)
            FindWays(target);
        if (!core.InBounds(from) || _next[Index(from)] < 0)
            return null;
        var next = _next[Index(from)];
        return next == Index(target) ? to : new StCellCoord(next % core.Width, next / core.Width).Center;
    }

    private void FindWays(StCellCoord target)
    {
        _target = target;
        Array.Fill(_next, -1);
        if (!core.InBounds(target))
            return;
        _next[Index(target)] = Index(target);
        _waiting.Enqueue(target);
        while (_waiting.TryDequeue(out var cell))
            foreach (var direction in DirectionExtension.FourDirections)
            {
                var before = cell + direction.ToCellCoord();
                if (!core.InBounds(before) || _next[Index(before)] >= 0)
                    continue;
                _next[Index(before)] = Index(cell);
                // Somebody may stand on a bubble, but nobody passes one.
                if (core.TileAt(before)!.CanMoveThrough(player.InTheAir))
                    _waiting.Enqueue(before);
            }
    }

    private int Index(StCellCoord cell) => cell.X + cell.Y * core.Width;
}
