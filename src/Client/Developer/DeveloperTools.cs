using System.Text.Json;
using Kiv.Client.Launch;

namespace Kiv.Client.Developer;

/// <summary>
/// Switches the developers' views on if the player's folder has a file "developer.json". The file may also name addresses to which logs are
/// sent.
/// </summary>
public sealed record DeveloperTools(string LogUrl = "", string LatencyUrl = "", bool TestsPatchWindows = false)
{
    public static void Start(Host host)
    {
        var file = Path.Combine(host.UserFolder, "developer.json");
        if (!File.Exists(file))
            return;
        var settings = Read(file);
        DeveloperView.Instance.Open();
        ApplicationProfilerManager.Instance.AddProfiler(typeof(BasicApplicationProfiler));
        if (settings.LogUrl != "")
            AutoLogCollector.Create(settings.LogUrl);
        IBTLogger.Instance.TargetURI = settings.LatencyUrl;
        if (settings.TestsPatchWindows)
            ResourcePatchSystem.RegisterImplementation(new UITestPatcherImpl());
    }

    private static DeveloperTools Read(string file)
    {
        try
        {
            return JsonSerializer.Deserialize<DeveloperTools>(File.ReadAllText(file)) ?? new DeveloperTools();
        }
        catch (JsonException error)
        {
            Debug.LogWarning($"{file} can't be read: {error.Message}");
            return new DeveloperTools();
        }
    }
}
