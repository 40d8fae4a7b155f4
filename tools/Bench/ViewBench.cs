using System.Diagnostics;
using Kiv.Client.Match;
using Kiv.Engine.Content;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables;

namespace Kiv.Bench;

/// <summary>
/// Measures the view of a match with sixteen dressed players on one screen. The time is that of the busiest second of a minute, the
/// allocated bytes are those of the median second, because some seconds load a picture or a model for the first time. Draw calls are
/// recorded, not executed.
/// </summary>
internal static class ViewBench
{
    private const int Players = 16;
    private const int Frames = 60 * 60;
    private const int Second = 60;

    [Bench("view")]
    private static void Run(Report report)
    {
        using var device = new RecordingDevice();
        var time = new SteppedTime();
        using var host = new Host(new HostOptions(new HeadlessPlatform { Device = device }, Resources.OfProgram(), new Preferences()) { Time = time });
        GameTables.Load(host.Resources);
        using var match = new LocalMatch(new LocalMatchSettings
        {
            Mode = GameMode.GM_STANDARD, Map = MatchBench.CreateMap(),
            Players = [.. Enumerable.Range(0, Players).Select(i => new MatchPlayer(i % 12 + 1, i % 4) { IsMe = i == 0 })],
        });
        foreach (var player in match.Core.Players)
            (player.Power, player.BubbleLevel) = (4, 4);
        using var view = new MatchView(host, match.Core, new MatchViewOptions
        {
            StartsWithWholeBoard = true, Names = Enumerable.Range(0, Players).ToDictionary(i => (uint)i, i => $"Player {i}"),
            Slots = [.. Enumerable.Range(0, Players).Select(i => new StSlotInfo((uint)i) { PartIDs = Outfit(i) })],
        });

        var frames = new (double Ms, int Calls, long Bytes)[Frames];
        var input = new SimRandom(2);
        for (var i = 0; i < Frames; i++)
        {
            Press(match.Core, input);
            match.Update(1f / Second);
            time.Advance(TimeSpan.FromSeconds(1.0 / Second));
            device.Forget();
            var (start, bytes) = (Stopwatch.GetTimestamp(), GC.GetAllocatedBytesForCurrentThread());
            host.RunFrame();
            frames[i] = (Stopwatch.GetElapsedTime(start).TotalMilliseconds, device.Calls.Count + device.MeshCalls.Count,
                GC.GetAllocatedBytesForCurrentThread() - bytes);
        }

        // Skips the first seconds, in which objects are created that are used again later.
        var seconds = frames.Skip(10 * Second).Chunk(Second).ToList();
        var busiest = seconds.MaxBy(second => second.Sum(frame => frame.Ms))!;
        report.Add("view.frame_ms", busiest.Order().ElementAt(Second / 2).Ms, "ms");
        report.Add("view.draw_calls", frames.Skip(10 * Second).Max(frame => frame.Calls), "calls/frame");
        report.Add("view.alloc_bytes", seconds.Select(second => second.Average(frame => frame.Bytes)).Order().ElementAt(seconds.Count / 2), "bytes/frame");
    }

    /// <summary>A set with an item of every kind that can be worn in a match.</summary>
    private static int[] Outfit(int number) => [120001 + number % 5, 120006 + number % 3, 120009 + number % 3, 120201 + number % 7, 123001 + number % 7];

    private static void Press(GameCore core, SimRandom input)
    {
        var uid = (uint)input.Next(Players);
        if (input.Next(3) == 0)
            core.Events.SendEvent(new UserMoveInputEventData(uid, true, input.Next(4) * 90));
        else if (input.Next(3) == 0)
            core.Events.SendEvent(new UserBubbleButtonDownEventData(uid));
    }
}
