/*
 * Builds a host on a stepped clock and a recording device, starts the plaza on it and runs 1200
 * frames. The simulated clock moves a sixtieth of a second per frame, while the real clock times
 * only host.RunFrame.
 */
using System.Diagnostics;
using Kiv.Client.Launch;
using Kiv.Engine.Content;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Journeys.Plaza;

namespace Kiv.Bench;

/// <summary>Measures a full plaza with dressed, walking figures. Draw calls are recorded, not executed.</summary>
internal static class PlazaBench
{
    [Bench("plaza")]
    private static void Run(Report report)
    {
        using var device = new RecordingDevice();
        var time = new SteppedTime();
        using var host = new Host(new HostOptions(new HeadlessPlatform { Device = device }, Resources.OfProgram(), new Preferences()) { Time = time });
        GameStart.Prepare(host, ["en"]);
        new TestPlazaLauncher(host) { Players = { TestPlazaLauncher.Dressed(1) }, RandomCharacterCount = 29, OnlyWalks = true }.Start();
        var frames = new double[1200];
        for (var i = 0; i < frames.Length; i++)
        {
            time.Advance(TimeSpan.FromSeconds(1.0 / 60));
            // Stays ahead of the timestamp, so its cost isn't part of the frame.
            device.Forget();
            var start = Stopwatch.GetTimestamp();
            host.RunFrame();
            frames[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        // Only frames 600 to 1199 count, which leaves out the first ten simulated seconds.
        report.Add("plaza.frame_ms", frames[(frames.Length / 2)..].Average(), "ms");
    }
}
