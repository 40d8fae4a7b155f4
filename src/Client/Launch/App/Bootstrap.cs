using System.Collections;
using Kiv.Client.Developer;
using Kiv.Client.Platform;
using Kiv.Tables;

namespace Kiv.Client.Launch;

/// <summary>What the main program passes to the client.</summary>
public sealed record BootOptions
{
    /// <summary>
    /// Starts the server inside this program, unless it already runs, and adds its address and key to the host entry. Called after the
    /// tables are loaded, and again at each attempt to launch.
    /// </summary>
    public Func<HostSetting, Task<HostSetting>>? OwnServer { get; init; }

    /// <summary>Pauses the matches on the server inside this program, or continues them.</summary>
    public Action<bool>? PauseOwnServer { get; init; }

    /// <summary>Can log the player in without the usual login.</summary>
    public AutoLoginResolver? AutoLoginResolver { get; init; }

    public bool ShowsSplash { get; init; } = true;
}

/// <summary>The first code that the program runs. It returns at once, so that the splash appears while everything else loads.</summary>
public sealed class Bootstrap : Singleton<Bootstrap>
{
    private BootOptions _options = new();
    private bool _isDone;
    private Exception? _error;

    public static BootOptions Options => Instance._options;
    public static bool IsBootDone => Instance._isDone;

    /// <summary>The error that stopped the start, which the launcher shows; null if there was none.</summary>
    public static Exception? ErrorOnBootup => Instance._error;

    public static void Bootup(Host host, BootOptions options)
    {
        Instance._options = options;
        KivUIs.Instance.Initialize();
        var launcher = LauncherStartup.Instance;
        launcher.StartDisposableRoutine(Instance.Steps(host), static error => Instance._error = error);
    }

    public static IEnumerator WaitForBootup()
    {
        while (!IsBootDone)
            yield return null;
    }

    private IEnumerator Steps(Host host)
    {
        SodiumStreamEncryption.DeviceId = DeviceID.Get();
        WindowSettings.Apply(host);
        LatencyTestControlHandler.Instance.Initialize();
        _ = AppStatusWatcher.Instance;
        DeveloperTools.Start(host);
        var profiler = ApplicationProfilerManager.Instance;
        profiler.ApplicationQuality = EApplicationQuality.kHighest;
        profiler.Initialize();
        profiler.BeginTag("boot");
        // Before the tables load, so that they don't have to be loaded twice. If the patch is damaged, the launch stage repairs it.
        AssetBundleSystem.OpenLast(host.Resources, host.UserFolder);
        var ownServer = HostSetting.Factory.GetAllHostSettings() is [{ IsOwnServer: true } first, ..] ? first : null;
        // The game's own server reads the same tables, and must not get those of the host that the player visited last.
        DataTableLoader.Instance.UseCache(ownServer == null ? host.CacheFolder : null);
        var tables = DataTableLoader.Instance.IsLoaded ? Task.CompletedTask : Task.Run(() => GameTables.Load(host.Resources));
        while (!tables.IsCompleted)
            yield return null;
        tables.GetAwaiter().GetResult();
        // Start the player's own server now, to save time. The launch stage waits for it and reports errors.
        if (ownServer != null && DataTableLoader.Instance.Fault == null)
            _ = _options.OwnServer?.Invoke(ownServer);
        profiler.EndTag();
        _isDone = true;
    }
}
