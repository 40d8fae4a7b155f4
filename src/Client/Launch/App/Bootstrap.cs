using System.Collections;
using System.Text.Json;
using Kiv.Client.Developer;
using Kiv.Client.Platform;
using Kiv.Engine.Content.Packs;
using Kiv.Tables;

namespace Kiv.Client.Launch;

/// <summary>What the client is given by the program that it is part of.</summary>
public sealed record BootOptions
{
    /// <summary>
    /// Starts the server inside this program, unless it runs already, and completes the entry with its address and key.
    /// It is first called when the tables are there, and again by each try of the launch.
    /// </summary>
    public Func<HostSetting, Task<HostSetting>>? OwnServer { get; init; }

    /// <summary>Holds that server's matches, or lets them go on.</summary>
    public Action<bool>? PauseOwnServer { get; init; }

    /// <summary>Logs in without the platform.</summary>
    public bool IsGuest { get; init; }

    public bool ShowsSplash { get; init; } = true;
}

/// <summary>The first thing the program does. It returns at once, so that the splash is drawn while the rest gets ready.</summary>
public sealed class Bootstrap : Singleton<Bootstrap>
{
    private BootOptions _options = new();
    private bool _isDone;
    private Exception? _error;

    public static BootOptions Options => Instance._options;
    public static bool IsBootDone => Instance._isDone;

    /// <summary>What stopped the boot. The launcher shows it.</summary>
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
        FPSLimiter.SetLimit();
        if (DevicePreferences.Instance.IsFullScreen)
            Host.Current.Platform.FullScreen = true;
        _ = AppStatusWatcher.Instance;
        DeveloperTools.Start(host);
        OpenLastPatch();
        DataTableLoader.Instance.UseCache(host.CacheFolder);
        var tables = DataTableLoader.Instance.IsLoaded ? Task.CompletedTask : Task.Run(() => GameTables.Load(host.Resources));
        while (!tables.IsCompleted)
            yield return null;
        tables.GetAwaiter().GetResult();
        // Starts early to save time; the launch stage waits for it and reports a failure.
        if (HostSetting.Factory.GetAllHostSettings() is [{ IsOwnServer: true } own, ..])
            _ = _options.OwnServer?.Invoke(own);
        _isDone = true;
    }

    /// <summary>Runs before the tables load, so that the launch needn't read them again. The launch repairs bundles that fail here.</summary>
    private static void OpenLastPatch()
    {
        try
        {
            AssetBundleSystem.Initialize(HostSetting.Factory.GetAllHostSettings().Any(static host => host.PatchUrl is { Length: > 0 } || host.IsReqHostServer));
        }
        catch (Exception error) when (error is InvalidAssetBundleAssemblyException or IOException or JsonException)
        {
            Debug.LogWarning($"The last patch can't be opened: {error.Message}");
        }
    }
}
