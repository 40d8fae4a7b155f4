/*
 * Measures how long a start takes until the first frame is done, and what an idle frame allocates.
 * Run starts this program again with the name start.once. There StartOnce times its own process,
 * and TimeOfOneStart reads the number from its output.
 */
using System.Diagnostics;
using System.Globalization;
using Kiv.Engine.Content;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;

namespace Kiv.Bench.Engine;

internal static class StartBench
{
    private const int Runs = 7;

    [Bench("start")]
    private static void Run(Report report)
    {
        var times = Enumerable.Range(0, Runs).Select(_ => TimeOfOneStart()).Order().ToList();
        // This is the median, at index 3 of 7, so a single slow start doesn't change much.
        report.Add("start.first_frame_ms", times[Runs / 2], "ms");
        using var host = EmptyScene();
        // Keeps what only the first frames allocate out of the result.
        for (var i = 0; i < 300; i++)
            host.RunFrame();
        report.Add("start.idle_alloc_bytes", Report.AllocatedBytes(300, host.RunFrame), "bytes/frame");
    }

    /// <summary>Measures the time from the start of a new process to the end of the first frame.</summary>
    [Bench("start.once")]
    private static void StartOnce(Report report)
    {
        using var host = EmptyScene();
        host.RunFrame();
        using var process = Process.GetCurrentProcess();
        report.Add("start.once_ms", (DateTime.Now - process.StartTime).TotalMilliseconds, "ms");
    }

    private static double TimeOfOneStart()
    {
        using var process = Process.Start(
            new ProcessStartInfo("dotnet", [typeof(StartBench).Assembly.Location, "start.once"]) { RedirectStandardOutput = true })!;
        // Reads before it waits, because a child with a full pipe would never exit.
        var line = process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        // The number must be the second word of the output.
        return double.Parse(line.Split(' ')[1], CultureInfo.InvariantCulture);
    }

    private static Host EmptyScene() =>
        new(new HostOptions(new GameWindow(new WindowOptions { Title = "Start", Offscreen = true }), new Resources(), new Preferences()));
}
