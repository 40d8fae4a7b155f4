using System.Diagnostics;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Engine.Sound;
using Kiv.Journeys.Driving;
using R3;

namespace Kiv.Bench.Screens;

/// <summary>
/// Opens all screens ten times on a rich account. The process is new and has done what the program does behind its splash. A frame's time
/// includes all work of its thread: creating the screen, loading pictures, laying out texts, drawing, compiling and collecting garbage. It
/// doesn't include other threads (server and sound) or the graphics driver, which is replaced by a device that only counts.
/// </summary>
internal sealed class ScreensBench : IDisposable
{
    private const int Rounds = 10, Named = 8;
    private const double Megabyte = 1024 * 1024;

    private readonly RecordingDevice _device = new();
    private readonly Dictionary<string, double> _first = [], _later = [];
    private readonly Driver _game;
    private readonly ScreenWalk _walk;
    private int _round = 1;
    private double _start;

    private ScreensBench()
    {
        _game = new Driver(new DriverOptions { Window = () => new HeadlessPlatform { Device = _device, Speaker = OpenSpeaker } })
        {
            ServerHandlers = [typeof(RichAccount)], ShootsNewScreens = false, ShowsEvents = true,
        };
        _walk = new ScreenWalk(_game);
    }

    public void Dispose() => _game.Dispose();

    [Bench("screens")]
    private static void Run(Report report)
    {
        using var bench = new ScreensBench();
        bench.Enter(report);
        var held = new List<(double Managed, double Card, double Native)>();
        for (; bench._round <= Rounds; bench._round++)
        {
            bench._walk.Run();
            held.Add(bench.MeasureMemory());
            Console.Error.WriteLine($"Round {bench._round}: {held[^1].Managed:0.0} MB managed, {held[^1].Card:0.0} on the card, {held[^1].Native:0.0} native");
        }
        bench.ReportTimes(report);
        var (managed, card, native) = (held[^1].Managed - held[1].Managed, held[^1].Card - held[1].Card, held[^1].Native - held[1].Native);
        report.Add("screens.memory_growth_mb", managed + card + native, "MB");
        report.Add("screens.managed_growth_mb", managed, "MB");
        report.Add("screens.card_growth_mb", card, "MB");
        report.Add("screens.native_growth_mb", native, "MB");
        report.Add("screens.managed_mb", held[^1].Managed, "MB");
        report.Add("screens.card_mb", held[^1].Card, "MB");
    }

    private void Enter(Report report)
    {
        _game.Launch();
        var start = Stopwatch.GetTimestamp();
        LobbyBench.Rehearse(_game);
        report.Add("screens.warmup_ms", Stopwatch.GetElapsedTime(start).TotalMilliseconds, "ms");
        _game.RunFrame = RunFrame;
        _game.SignUp();
    }

    /// <summary>Plays the sound between the frames, since a real device does this on another thread.</summary>
    private IDisposable OpenSpeaker(SoundFiller fill)
    {
        var samples = new float[2 * Mixer.Rate / 60];
        _game.Stepping += () => fill(samples);
        return Disposable.Empty;
    }

    private void RunFrame(Host host)
    {
        _device.Forget();
        host.Graphics.IsDrawing = true;
        var start = ThreadTime.Now;
        host.RunFrame();
        var ms = ThreadTime.Now - start;
        var longest = _round == 1 ? _first : _later;
        if (_walk.Opening == ScreenWalk.Start)
            _start = Math.Max(_start, ms);
        else if (_walk.Opening is { } screen)
            longest[screen] = Math.Max(ms, longest.GetValueOrDefault(screen));
    }

    /// <summary>The server runs in the same process, so its memory is included.</summary>
    private (double Managed, double Card, double Native) MeasureMemory() =>
        (GC.GetTotalMemory(forceFullCollection: true) / Megabyte, _device.HeldBytes / Megabyte, NativeHeap.Bytes / Megabyte);

    private void ReportTimes(Report report)
    {
        report.Add("screens.slowest_open_ms", _first.Values.Concat(_later.Values).Max(), "ms");
        report.Add("screens.slowest_start_ms", _start, "ms");
        report.Add("screens.count", _first.Count, "screens and tabs");
        foreach (var (when, longest) in new[] { ("first", _first), ("again", _later) })
            foreach (var (screen, ms) in longest.OrderByDescending(static pair => pair.Value).Take(Named))
                report.Add($"screens.{when}.{screen}", ms, "ms");
        if (_walk.Unseen.Count > 0)
            Console.Error.WriteLine($"Never seen: {string.Join(", ", _walk.Unseen)}");
    }
}
