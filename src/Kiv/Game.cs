using System.Runtime;
using Kiv.Client.Launch;
using Kiv.Engine.Content;
using Kiv.Engine.Drawing;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Engine.Text;

namespace Kiv;

/// <summary>The whole program: its window, its own server and its log of errors.</summary>
public sealed class Game : IDisposable
{
    private readonly SkippingTime _time = new();
    private readonly CrashLog _log;
    private readonly OwnServer _server;

    /// <summary>Returns when the window shows the first picture.</summary>
    public Game(string userFolder, bool isOffscreen = false)
    {
        WorkAhead(userFolder);
        var resources = Task.Run(Resources.OfProgram);
        _log = new CrashLog(userFolder);
        _server = new OwnServer(userFolder);
        Host = CreateHost(userFolder, resources, _time, isOffscreen);
        _log.Describe(Host.Platform.Graphics);
    }

    public Host Host { get; }

    public static Host CreateHost(string userFolder, Task<Resources> content, TimeProvider time, bool isOffscreen = false)
    {
        var window = new GameWindow(new WindowOptions { Title = "Kiv", Offscreen = isOffscreen });
        var preferences = new Preferences(Path.Combine(userFolder, "preferences.json"));
        var resources = content.GetAwaiter().GetResult();
        var host = new Host(new HostOptions(window, resources, preferences) { Time = time, UserFolder = userFolder });
        FirstPicture.Show(host);
        if (resources.Load<Texture>("ui/title/icon") is { } icon)
            window.SetIcon(icon.Read());
        return host;
    }

    public void Boot(BootOptions options)
    {
        Bootstrap.Bootup(Host, options with { OwnServer = _server.Start, PauseOwnServer = _server.Pause });
        Warmup.Start(Host);
    }

    /// <summary>
    /// Runs frames until the game has booted. Then it lets the game load in advance what the first
    /// screens need, while the splash is still visible.
    /// </summary>
    public void RehearseBehindSplash()
    {
        // This would delay a player who comes back to a running match.
        if (SplashSkipperUtility.IsSplashScreenSkippable)
            return;
        LauncherStartup.Instance.IsHeld = true;
        while (!Bootstrap.IsBootDone && Bootstrap.ErrorOnBootup == null && !Host.IsQuitting)
            Host.RunFrame();
        // The game works without this preparation, so a fault in it is only logged.
        if (Bootstrap.IsBootDone && !Host.IsQuitting)
            Host.Guard(Host, Rehearse);
        LauncherStartup.Instance.IsHeld = false;
    }

    public void Dispose()
    {
        Host.Dispose();
        _server.Dispose();
        _log.Dispose();
    }

    /// <summary>
    /// PERF: while the window opens, other cores compile the methods that the last start needed, load the font and so on.
    /// </summary>
    private static void WorkAhead(string userFolder)
    {
        try
        {
            ProfileOptimization.SetProfileRoot(Directory.CreateDirectory(Path.Combine(userFolder, "cache")).FullName);
            ProfileOptimization.StartProfile("start.profile");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // The launch says that the accounts can't be kept in this folder.
            Console.Error.WriteLine(error.Message);
        }
        _ = Task.Run(Fonts.Load);
        _ = Task.Run(Warmup.WorkAhead);
    }

    private void Rehearse(Host host)
    {
        GameStart.Prepare(host, languages: null);
        Rehearsal.Run(host, _time.Skip);
    }
}
