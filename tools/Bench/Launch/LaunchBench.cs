using System.Diagnostics;
using System.Globalization;
using Kiv.Client.App;
using Kiv.Client.Login;
using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Engine.Content;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;

namespace Kiv.Bench.Launch;

/// <summary>The real program with its own server on real sockets, from the start of its process. The splash and the opening are left out.</summary>
internal static class LaunchBench
{
    private const int Runs = 5;
    private const string FolderVariable = "KIV_HOME";

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(60);

    [Bench("launch")]
    private static void Run(Report report)
    {
        var folder = Directory.CreateTempSubdirectory("kiv-launch");
        report.Add("launch.first_lobby_ms", TimesOfOneStart(folder)["launch.lobby_ms"], "ms");
        var starts = Enumerable.Range(0, Runs).Select(_ => TimesOfOneStart(folder)).ToList();
        foreach (var name in starts[0].Keys)
            report.Add(name, starts.Select(times => times[name]).Order().ElementAt(Runs / 2), "ms");
        folder.Delete(recursive: true);
    }

    [Bench("launch.once")]
    private static void StartOnce(Report report)
    {
        using var process = Process.GetCurrentProcess();
        var folder = Environment.GetEnvironmentVariable(FolderVariable) ?? Directory.CreateTempSubdirectory("kiv-launch").FullName;
        StartProfile.Use(folder);
        var preferences = new Preferences(Path.Combine(folder, "preferences.json"));
        preferences.Set("HAS_VIDEO_SHOWN", 0);
        using var server = new OwnServer(folder);
        var window = new GameWindow(new WindowOptions { Title = "Launch", Offscreen = true });
        using var host = new Host(new HostOptions(window, Resources.OfProgram(), preferences) { UserFolder = folder });
        Bootstrap.Bootup(host, new BootOptions { OwnServer = server.Start, ShowsSplash = false });
        RunUntil("first_picture", static () => true);
        RunUntil("title", static () => IsIn(StageEnum.kLaunch));
        RunUntil("login", static () => IsIn(StageEnum.kLogin));
        RunUntil("lobby", static () =>
        {
            if (KivUIs.Instance.FindProxyBySlotType<ProxyData_Signup>(UISlotType.kLogin_SignUp) is { OnSignup.Enable: true } signup)
                signup.OnSignup.Value?.Invoke();
            return IsIn(StageEnum.kLobby);
        });

        void RunUntil(string name, Func<bool> isThere)
        {
            while (!isThere())
            {
                if (DateTime.Now - process.StartTime > Patience)
                    throw new TimeoutException($"The program never came to its {name}.");
                host.RunFrame();
            }
            host.RunFrame();
            report.Add($"launch.{name}_ms", (DateTime.Now - process.StartTime).TotalMilliseconds, "ms");
        }
    }

    private static bool IsIn(StageEnum stage) => GameStageContainer.Instance is { BInitialized: true } stages && stages.CurrentStage == stage;

    private static Dictionary<string, double> TimesOfOneStart(DirectoryInfo folder)
    {
        using var process = Process.Start(new ProcessStartInfo("dotnet", [typeof(LaunchBench).Assembly.Location, "launch.once"])
        {
            RedirectStandardOutput = true,
            Environment = { [FolderVariable] = folder.FullName },
        })!;
        var lines = process.StandardOutput.ReadToEnd().Split('\n').Where(static line => line.StartsWith("launch.", StringComparison.Ordinal));
        process.WaitForExit();
        return lines.Select(static line => line.Split(' ')).ToDictionary(words => words[0], words => double.Parse(words[1], CultureInfo.InvariantCulture));
    }
}
