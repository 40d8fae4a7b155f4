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
            waves.Add(new(1 - time / length, [.. core.FindRandomEmptyTile(count).Select((tile, i) => new StSpoutWaveData.StWaveBubble(
                Bubble.PlainBubble, power, tile.Coordinate.X, tile.Coordinate.Y, Delay: 40 * i, spouts[random.Next(spouts.Length)].Tag, Layer: 0))]));
        }
        core.Events.SendEvent(new ResetSpoutWaveEventData(waves));

        float Heat(float time) => fury * time / length;
    }
}
