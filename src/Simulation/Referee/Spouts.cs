using static Kiv.Simulation.World.GameCore;

namespace Kiv.Simulation.Referee;

/// <summary>
/// Plans when the spouts of a board throw bubbles. There are more bubbles, with more power, towards the end of the match.
/// </summary>
internal static class Spouts
{
    private const float FirstWave = 4;

    /// <param name="fury">How strong the waves are: 1 where the spouts are the main enemy, and less where they are only
    /// a danger among others.</param>
    public static void Plan(SingleGameCore core, float fury)
    {
        var spouts = core.GetTileObjects<TileObject>().Where(thing => thing.Specialty.IsBubbleSpitter()).ToArray();
        if (spouts.Length == 0 || core.SpoutWaveData.Count > 0)
            return;
        var (random, length) = (core.Environment.Random, core.PlayDuration);
        List<StSpoutWaveData> waves = [];
        for (var time = FirstWave; time < length; time += float.Lerp(4.5f, 1.5f, Heat(time)))
        {
            var (count, power) = ((int)float.Lerp(4, 26, Heat(time)), (int)float.Lerp(2, 7, Heat(time)));
            var bubbles = core.FindRandomEmptyTile(count)
                .Select(tile => (Cell: tile.Coordinate, Power: fury < 1 ? SpareBoxes(core, tile.Coordinate, power) : power))
                .Where(static bubble => bubble.Power > 0);
            waves.Add(new(1 - time / length, [.. bubbles.Select((bubble, i) => new StSpoutWaveData.StWaveBubble(
                Bubble.PlainBubble, bubble.Power, bubble.Cell.X, bubble.Cell.Y, Delay: 40 * i, spouts[random.Next(spouts.Length)].Tag, Layer: 0))]));
        }
        core.Events.SendEvent(new ResetSpoutWaveEventData(waves));

        float Heat(float time) => fury * time / length;
    }

    /// <summary>
    /// Returns the power, at most the given one, with which a bubble on the cell breaks no box. So players still find boxes late in the match.
    /// </summary>
    private static int SpareBoxes(SingleGameCore core, StCellCoord cell, int power)
    {
        foreach (var direction in DirectionExtension.FourDirections)
        {
            for (var range = 1; range <= power; range++)
            {
                var thing = core.TileAt(cell.Offset(direction, range))?.ObjectCaches.Find(static thing => !thing.CanPass);
                if (thing is { CanBreak: true })
                    power = range - 1;
                if (thing != null)
                    break;
            }
        }
        return power;
    }
}
