using System.Diagnostics;
using Kiv.Client.Launch;
using Kiv.Client.Match;
using Kiv.Client.Util;
using Kiv.Engine.Content;
using Kiv.Engine.Input;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Journeys.Driving;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Online;

namespace Kiv.Bench;

/// <summary>
/// Measures ten minutes of the whole game. Computer players play one match after another. Draw calls are recorded, not executed.
/// </summary>
internal static class PlayBench
{
    private const int FramesPerSecond = 60, Minutes = 10;

    [Bench("play")]
    private static void Run(Report report)
    {
        AddSecondsToFirstStep(report);
        var (time, device) = (new SteppedTime(), new RecordingDevice());
        using var host = new Host(new HostOptions(new HeadlessPlatform { Device = device }, Resources.OfProgram(), new Preferences()) { Time = time });
        var errors = 0;
        host.ErrorReported += _ => errors++;
        GameStart.Prepare(host, ["en"]);
        Rehearsal.Run(host, seconds => time.Advance(TimeSpan.FromSeconds(seconds)));
        // Turns off the sound. In a window, the sound device would mix it on another thread.
        SoundClipController.Instance.BgmEnabled = SoundClipController.Instance.EffectEnabled = false;
        var game = new LocalGame(host, MatchPlan.Default with { Me = -1, Seed = 7 });
        game.Start();

        var times = new List<double>();
        var (first, last, matches, loading) = (0L, 0L, 1, FramesPerSecond);
        for (var frame = 0; frame < Minutes * 60 * FramesPerSecond; frame++)
        {
            time.Advance(TimeSpan.FromSeconds(1.0 / FramesPerSecond));
            var start = ThreadTime.Now;
            host.RunFrame();
            device.Forget();
            // The first second of a match is left out, since it is still part of the loading.
            if (--loading < 0)
                times.Add(ThreadTime.Now - start);
            if (game.Stage!.IsResultShown)
            {
                matches++;
                game.Stage.EndWith(again: true);
                loading = FramesPerSecond;
            }
            if (frame == 2 * 60 * FramesPerSecond)
                first = GC.GetTotalMemory(forceFullCollection: true);
        }
        last = GC.GetTotalMemory(forceFullCollection: true);
        times.Sort();
        report.Add("play.errors", errors, "errors");
        report.Add("play.matches", matches, "matches");
        report.Add("play.frame_median_ms", times[times.Count / 2], "ms");
        report.Add("play.frame_999_ms", times[times.Count * 999 / 1000], "ms");
        report.Add("play.frames_over_8ms", times.Count(static time => time > 8), "frames");
        report.Add("play.frame_longest_ms", times[^1], "ms");
        report.Add("play.memory_growth_mb", (last - first) / 1e6, "MB");
    }

    /// <summary>
    /// Measures the time from a press on Play until the player can walk, alone on the program's own server. The player accepts the match and
    /// presses Ready at once. A slow frame counts with its real time.
    /// </summary>
    private static void AddSecondsToFirstStep(Report report)
    {
        using var game = new Driver { ShootsNewScreens = false };
        game.EnterLobby();
        game.Server.Server.Options.ServesOnePlayer = true;
        game.Relaunch();
        // The first match of a mode shows a page about the mode.
        report.Add("play.to_move_s", Play(), "s");
        game.Key(Key.Escape);
        game.Click("Leave");
        ServedMatch.ReturnToLobby(game);
        ServedMatch.SkipGuides(game);
        report.Add("play.to_move_later_s", Play(), "s");

        double Play()
        {
            game.Run(5);
            game.Click("Lobby/Play");
            var seconds = 0.0;
            for (var frame = 0; ServedMatch.Shown is not { Core: { HasStarted: true, MyPlayer.CanHandleControl: true } }; frame++)
            {
                // The server answers a press within these frames.
                var button = frame % 5 == 0 ? Array.Find(["MatchingConfirm/Accept", "Button_Ready"], game.IsShown) : null;
                var start = Stopwatch.GetTimestamp();
                if (button != null)
                    game.ClickInOneFrame(game.Find(button));
                else
                    game.Run();
                seconds += Math.Max(Driver.Frame, Stopwatch.GetElapsedTime(start).TotalSeconds);
            }
            return seconds;
        }
    }
}
