using Kiv.Client.App;
using Kiv.Client.Match;
using Kiv.Engine.Content;
using Kiv.Engine.Drawing;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Tables;

namespace Kiv;

/// <summary>The ways the program starts. Each returns its exit code.</summary>
internal static class GameProgram
{
    private const string Usage = """
        ./play                  the game
        ./play --guest          the game, logged in as this computer's guest
        ./play match [options]  matches against the computer at once; see ./play match --help
        """;

    private static string UserFolder =>
        Directory.CreateDirectory(Environment.GetEnvironmentVariable("KIV_HOME") is { Length: > 0 } own ? own
            : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.ApplicationData, Environment.SpecialFolderOption.Create), "kiv")).FullName;

    public static int Play(bool isGuest)
    {
        StartProfile.Use(UserFolder);
        using var log = new CrashLog(UserFolder);
        using var server = new OwnServer(UserFolder);
        var time = new SkippingTime();
        using var host = CreateHost(Resources.OfProgram(), time);
        Bootstrap.Bootup(host, new BootOptions { OwnServer = server.Start, IsGuest = isGuest });
        RehearseBehindSplash(host, time);
        host.Run();
        return 0;
    }

    public static int PlayMatch(string[] options)
    {
        // Options are checked before a window opens.
        var resources = Resources.OfProgram();
        GameTables.Load(resources);
        if (MatchOptions.Parse(resources, options, Console.Out, Console.Error) is not { } plan)
            return AsksForHelp(options) ? 0 : 1;
        var time = new SkippingTime();
        using var host = CreateHost(resources, time);
        GameStart.Prepare(host, host.Platform.Languages);
        Rehearsal.Run(host, time.Skip);
        new LocalGame(host, plan).Start();
        host.Run();
        return 0;
    }

    public static int Explain(string[] args)
    {
        (AsksForHelp(args) ? Console.Out : Console.Error).WriteLine(Usage);
        return AsksForHelp(args) ? 0 : 1;
    }

    private static bool AsksForHelp(string[] args) => args.Contains("--help") || args.Contains("-h");

    private static Host CreateHost(Resources resources, TimeProvider time)
    {
        var window = new GameWindow(new WindowOptions { Title = "Kiv" });
        var preferences = new Preferences(Path.Combine(UserFolder, "preferences.json"));
        var host = new Host(new HostOptions(window, resources, preferences) { Time = time, UserFolder = UserFolder });
        if (resources.Load<Texture>("ui/title/icon") is { } icon)
            window.SetIcon(icon.Read());
        return host;
    }

    private static void RehearseBehindSplash(Host host, SkippingTime time)
    {
        // Whoever comes back to a running match has no time for it.
        if (SplashSkipperUtility.IsSplashScreenSkippable)
            return;
        LauncherStartup.Instance.IsHeld = true;
        while (!Bootstrap.IsBootDone && Bootstrap.ErrorOnBootup == null && !host.IsQuitting)
            host.RunFrame();
        if (Bootstrap.IsBootDone && !host.IsQuitting)
        {
            GameStart.Prepare(host, host.Platform.Languages);
            Rehearsal.Run(host, time.Skip);
        }
        LauncherStartup.Instance.IsHeld = false;
    }
}
