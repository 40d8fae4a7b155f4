using Kiv.Client.Platform;
using Kiv.Engine.Input;

namespace Kiv.Client.Developer;

/// <summary>
/// An overlay for developers: facts about the build and the process, and lines that other code adds. F12 opens the console.
/// </summary>
public sealed class DeveloperView : JOVSingleton<DeveloperView>, IUpdate
{
    private ProxyData_DeveloperStatus? _view;
    private APIController? _console;
    private float _timeLeft;
    private (TimeSpan Real, TimeSpan Processor) _used;

    /// <summary>The first entry is shown at the bottom.</summary>
    public OrderedDictionary<string, string> Texts { get; } = new() { ["Time"] = "pending..." };

    /// <summary>Lines that are shown in red.</summary>
    public List<string> CriticalLines { get; } = [];

    /// <summary>True while the launch waits for a developer to choose one of several servers and to close the console.</summary>
    public bool HoldsLaunch { get; private set; }

    public bool IsOpen => _console != null;

    public void Open()
    {
        var build = VersionControlInfo.Instance;
        Texts["TaskSeq"] = Texts["SentLog"] = "";
        Texts["Defines"] = build.defines ?? "";
        Texts["SCM"] = $"{build.scmType}, r{build.scmRevision}, dirty:{!string.IsNullOrEmpty(build.workingDiffs)}";
        Texts["Version"] = $"{VersionControlInfo.ApplicationVersion} ({build.buildNumber})";
        Texts["Host"] = "(Default)";
        Texts["Started"] = $"{LatencyTestControlHandler.Instance.WakeupTimeUtc.ToLocalTime():T}";
        _console = new APIController();
        var hosts = HostSetting.Factory.GetAllHostSettings();
        var symbols = (build.defines ?? "").Split(';', StringSplitOptions.TrimEntries);
        HostSetting.Factory.CustomSelectedHostId = hosts.FirstOrDefault(host => symbols.Contains(host.Alias, StringComparer.OrdinalIgnoreCase))?.ID ?? -1;
        if (HoldsLaunch = hosts.Count > 1)
            _console.Toggle();
    }

    public void Update()
    {
        if (_console == null)
            return;
        if (Host.Input.WasPressed(Key.F12))
            _console.Toggle();
        HoldsLaunch &= _console.IsShowing;
        if ((_timeLeft -= Host.Clock.UnscaledDelta) > 0)
            return;
        _timeLeft = 1;
        Texts["Time"] = $"{DateTime.Now}({TimeZoneInfo.Local.StandardName})";
        // The view is opened in every update, because a return to the launcher closes all slots.
        _view = KivUIs.Instance.Open<ProxyData_DeveloperStatus>(UISlotType.kDebugStatsOverlay);
        _view.Status.Value = string.Join('\n', Measure().Concat(Texts.Reverse()).Select(static line => $"{line.Key}: {line.Value}"));
        _view.Critical.Value = string.Join('\n', Enumerable.Reverse(CriticalLines));
        _console.Update();
    }

    protected override void OnDestroy() => _console?.Dispose();

    /// <summary>
    /// Describes the clocks of both connections to the server. Empty outside matches and rooms that use the server's clock.
    /// </summary>
    private static Dictionary<string, string> DescribeClock()
    {
        var server = KivGameServerManager.Instance;
        if (!server.IsWallclockSyncEnabled && GameStageContainer.Instance.CurrentStage != StageEnum.kGamePlay)
            return [];
        return new()
        {
            ["Clock"] = server.IsWallclockAvailable ? server.GetWallclockSummary() : "<color=yellow>not in sync</color>",
            ["Clock TCP"] = Describe(server.TCPWallclock, server.TCPWallClockAnalysis),
            ["Clock UDP"] = Describe(server.UDPWallclock, server.UDPWallClockAnalysis),
        };

        static string Describe(StServerWallclock clock, WallClockSyncAnalyzer probes) =>
            $"{clock.RoundTripTimeInSec * 1000:F0} ms, {probes.TotalSentTime} probes, {probes.GetRemainingPairs()} open"
            + (probes.MinDelta == null ? ""
                : $", gaps {1000 * probes.DeltaAverageInRecent:F0} ms ({1000 * probes.MinDelta:F0} to {1000 * probes.MaxDelta:F0})");
    }

    private Dictionary<string, string> Measure()
    {
        var (before, now) = (_used, _used = (Host.Clock.Uptime, Environment.CpuUsage.TotalTime));
        return new(DescribeClock())
        {
            ["FPS"] = $"{MathF.Round(1 / Math.Max(Host.Clock.UnscaledDelta, 0.0001f))}",
            ["Memory"] = $"{Environment.WorkingSet >> 20}MB",
            ["CPU"] = $"{(now.Item2 - before.Processor) / (now.Item1 - before.Real + TimeSpan.FromTicks(1)):P0}",
        };
    }
}

public sealed class ProxyData_DeveloperStatus : ProxyData
{
    public readonly StringField Status = new(), Critical = new();
}
