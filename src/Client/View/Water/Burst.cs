using Kiv.Common;
using Kiv.Simulation.Bubbles;

namespace Kiv.Client.View.Water;

/// <summary>The water of one bubble: how far it runs in each direction.</summary>
internal sealed class Burst(StCellCoord center, float delay)
{
    /// <summary>Water that something stops runs on to its foot, this far beyond the last free cell.</summary>
    private const float UpToBlock = 0.62f;

    /// <summary>Linked bubbles burst at once; the picture shows them after each other, so that the eye can follow.</summary>
    private const float ChainDelay = 0.07f;
    private const int LongestDelay = 4;

    public StCellCoord Center { get; } = center;

    /// <summary>Seconds after the chain's first burst.</summary>
    public float Delay { get; } = delay;

    public List<BurstArm> Arms { get; } = [];
    public List<StCellCoord> Wet { get; } = [center];

    /// <summary>Sorts the cells of a chain by the bubbles whose water they hold.</summary>
    public static List<Burst> Of(IEnumerable<StBurst> cells)
    {
        List<(Burst Burst, int Step)> bursts = [];
        foreach (var water in cells.GroupBy(cell => cell.Explosive))
        {
            var center = water.Key.Coordinate;
            var step = 0;
            foreach (var (earlier, earlierStep) in bursts)
                if (earlier.Wet.Contains(center))
                {
                    step = earlierStep + 1;
                    break;
                }
            var burst = new Burst(center, Math.Min(step, LongestDelay) * ChainDelay);
            foreach (var line in water.Where(cell => cell.Direction != EDirectionType.kNone).GroupBy(cell => cell.Direction))
                burst.AddArm(line.Key, line);
            bursts.Add((burst, step));
        }
        List<Burst> chain = [.. bursts.Select(burst => burst.Burst)];
        foreach (var burst in chain)
            burst.JoinOthers(chain);
        return chain;
    }

    /// <summary>An arm that ends in the water of another bubble has no front of its own.</summary>
    private void JoinOthers(List<Burst> chain)
    {
        for (var i = 0; i < Arms.Count; i++)
        {
            var last = Center.Offset(Arms[i].Direction, (int)Arms[i].Length);
            if (!Arms[i].IsBlocked && chain.Exists(other => other != this && other.Wet.Contains(last)))
                Arms[i] = Arms[i] with { IsJoined = true };
        }
    }

    private void AddArm(EDirectionType direction, IEnumerable<StBurst> cells)
    {
        var (length, isBlocked) = (0, false);
        foreach (var cell in cells)
            if (cell.BurstType is EBurst.kNormal or EBurst.kEnd || cell.Piercing)
            {
                length = Math.Max(length, StCellCoord.CalcBetweenCellCount(Center, cell.Coordinate));
                Wet.Add(cell.Coordinate);
            }
            else
                isBlocked = true;
        Arms.Add(new BurstArm(direction, length + (isBlocked ? UpToBlock : 0), isBlocked));
    }
}

/// <param name="Length">Cells from the middle of the burst.</param>
internal readonly record struct BurstArm(EDirectionType Direction, float Length, bool IsBlocked, bool IsJoined = false);
