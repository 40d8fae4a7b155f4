using System.Diagnostics;
using System.Globalization;
using Kiv.Client.Launch;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Engine.Scene;

namespace Kiv.Bench.Launch;

/// <summary>
/// Measures how long the real program takes from the start of its process. It uses its own server and
/// real sockets, at no more than 60 frames a second.
/// </summary>
internal static class LaunchBench
{
    private const int Runs = 5;
    private const string FolderVariable = "KIV_HOME";
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(60), Frame = TimeSpan.FromSeconds(1 / 60.0);

    [Bench("launch")]
    private static void Run(Report report)
    {
        var folder = Directory.CreateTempSubdirectory("kiv-launch");
        report.Add("launch.first_lobby_ms", TimesOfOneStart("launch.once", folder)["launch.lobby_ms"], "ms");
        foreach (var bench in (string[])["launch.once", "launch.splash"])
        {
            var starts = Enumerable.Range(0, Runs).Select(_ => TimesOfOneStart(bench, folder)).ToList();
            foreach (var name in starts[0].Keys)
                report.Add(name, starts.Select(times => times[name]).Order().ElementAt(Runs / 2), "ms");
        }
        folder.Delete(recursive: true);
    }

    /// <summary>Starts the program without the splash and the preparations behind it.</summary>
    [Bench("launch.once")]
    private static void StartWithoutSplash(Report report) => Start(report, "launch", showsSplash: false);

    /// <summary>Starts the program with the splash, so this is the time that a player waits.</summary>
    [Bench("launch.splash")]
    private static void StartWithSplash(Report report) => Start(report, "launch.with_splash", showsSplash: true);

    private static void Start(Report report, string prefix, bool showsSplash)
    {
        using var process = Process.GetCurrentProcess();
        var folder = Environment.GetEnvironmentVariable(FolderVariable) ?? Directory.CreateTempSubdirectory("kiv-launch").FullName;
        using var game = new Game(folder, isOffscreen: true);
        var waited = Stopwatch.StartNew();
        Note("first_picture");

        game.Host.Preferences.Set("HAS_VIDEO_SHOWN", 0);
        game.Host.Preferences.Set(TutorialManager.ClearedKey(ETutorialType.kTutorial1), "");
        game.Boot(new BootOptions { ShowsSplash = showsSplash });
        if (showsSplash)
            game.RehearseBehindSplash();
        RunUntil("title", static () => IsIn(StageEnum.kLaunch));
        RunUntil("login", static () => IsIn(StageEnum.kLogin));
        RunUntil("lobby", static () =>
        {
            if (KivUIs.Instance.FindProxyBySlotType<ProxyData_Signup>(UISlotType.kLogin_SignUp) is { OnSignup.Enable: true } signup)
                signup.OnSignup.Value?.Invoke();
            // The title covers the lobby until the lobby is complete.
            return IsIn(StageEnum.kLobby) && KivUIs.Instance.GetSlotStatus(UISlotType.kLogin_Main) == UISlotStatus.kUnloaded;
        });

        // Runs frames until the stage is there. The last of these frames also draws it.
        void RunUntil(string name, Func<bool> isThere)
        {
            do
            {
                if (waited.Elapsed > Patience)
                    throw new TimeoutException($"The program never came to its {name}.");
                RunFrame(game.Host);
            }
            while (!isThere());
            Note(name);
        }

        void Note(string name) => report.Add($"{prefix}.{name}_ms", (DateTime.Now - process.StartTime).TotalMilliseconds, "ms");
    }

    /// <summary>
    /// Runs a frame and waits for the rest of its time, as with a real display. So each request to the server takes at least one frame.
    /// </summary>
    private static void RunFrame(Host host)
    {
        var start = Stopwatch.GetTimestamp();
        host.RunFrame();
        if (Frame - Stopwatch.GetElapsedTime(start) is { Ticks: > 0 } rest)
            Thread.Sleep(rest);
    }

    private static bool IsIn(StageEnum stage) => GameStageContainer.Instance is { BInitialized: true } stages && stages.CurrentStage == stage;

    private static Dictionary<string, double> TimesOfOneStart(string bench, DirectoryInfo folder)
    {
        using var process = Process.Start(new ProcessStartInfo("dotnet", [typeof(LaunchBench).Assembly.Location, bench])
        {
            RedirectStandardOutput = true,
            Environment = { [FolderVariable] = folder.FullName },
        })!;
        var lines = process.StandardOutput.ReadToEnd().Split('\n').Where(static line => line.StartsWith("launch.", StringComparison.Ordinal));
        process.WaitForExit();
        return lines.Select(static line => line.Split(' ')).ToDictionary(words => words[0], words => double.Parse(words[1], CultureInfo.InvariantCulture));
    }
}
