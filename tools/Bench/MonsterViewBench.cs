/*
 * Runs one seeded Monster Mode level in a headless host on a stepped clock and reports the cost of
 * a frame. Before each frame, TopUp refills the level to a constant load, so that monsters and
 * bullets lost in earlier frames don't make later ones cheaper. Only the second half of the frames
 * goes into the report.
 */
using System.Diagnostics;
using System.Numerics;
using Kiv.Client.Launch;
using Kiv.Client.MonsterMode;
using Kiv.Engine.Content;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Monster;

namespace Kiv.Bench;

/// <summary>
/// Measures a whole frame of a run with 30 monsters and 300 bullets: rules, view and interface. Draw calls are recorded, not executed.
/// </summary>
internal static class MonsterViewBench
{
    private const int Monsters = 30;
    private const int Bullets = 300;
    private const int Frames = 60 * 30;

    private static readonly int[] Kinds = [20001, 20003, 20004, 20005, 20006, 20011, 20012, 20013, 20014, 20022];

    [Bench("monsterview")]
    private static void Run(Report report)
    {
        using var device = new RecordingDevice();
        var time = new SteppedTime();
        using var host = new Host(new HostOptions(new HeadlessPlatform { Device = device }, Resources.OfProgram(), new Preferences()) { Time = time });
        GameStart.Prepare(host, ["en"]);
        using var launcher = MMGameLauncher.Create(new() { StageID = 6, Seed = 1 });
        launcher.Begin();
        // Keeps the hero from falling to the crowd, which would end the fight that is being
        // measured.
        launcher.Run!.Level.Player.AddAbnormality(new(EAbnormalityType.kInvincible, 600));
        var frames = new (double Ms, int Calls, long Bytes)[Frames];
        for (var i = 0; i < Frames; i++)
        {
            // Refilling comes before the clock and the allocation counter are read, so its own
            // cost stays out of the frame.
            TopUp(launcher.Run.Level, launcher.Run.Random);
            time.Advance(TimeSpan.FromSeconds(1.0 / 60));
            // Drops the calls of the previous frame, so that the counts below belong to one frame.
            device.Forget();
            var (start, bytes) = (Stopwatch.GetTimestamp(), GC.GetAllocatedBytesForCurrentThread());
            host.RunFrame();
            frames[i] = (Stopwatch.GetElapsedTime(start).TotalMilliseconds, device.Calls.Count + device.MeshCalls.Count,
                GC.GetAllocatedBytesForCurrentThread() - bytes);
        }

        // The first half of the frames only warms up.
        var measured = frames[(Frames / 2)..];
        // Of 1800 frames, 900 are measured, and the median is the one at index 450 after sorting.
        report.Add("monster.frame_ms", measured.Select(frame => frame.Ms).Order().ElementAt(measured.Length / 2), "ms");
        report.Add("monster.draw_calls", measured.Max(frame => frame.Calls), "calls/frame");
        report.Add("monster.alloc_bytes", measured.Average(frame => frame.Bytes), "bytes/frame");
    }

    /// <summary>
    /// Monsters come first, because each bullet takes the first monster as its owner and an empty
    /// list would throw.
    /// </summary>
    private static void TopUp(MMGameLevel level, Simulation.World.SimRandom random)
    {
        Vector2 Anywhere() => level.Board.Cells[random.Next(level.Board.Cells.Count)].Center;
        while (level.Monsters.Count < Monsters)
            level.Spawn(Kinds[random.Next(Kinds.Length)], Anywhere());
        var row = MMBulletsTable.Get()!.Rows.First(bullet => bullet.TemplatePath.EndsWith("drop", StringComparison.Ordinal));
        // Destroyed bullets can still be in the list, so they don't count: with 280 left flying,
        // 20 are fired.
        for (var flying = level.Things.Count(thing => thing is MMBullet { IsDestroyed: false }); flying < Bullets; flying++)
            MMBullet.Fire(row, Anywhere(), MMMath.FromAngle(random.Next(360)), new(level.Monsters[0], null, EMMSide.Player, 4, 0));
    }
}
