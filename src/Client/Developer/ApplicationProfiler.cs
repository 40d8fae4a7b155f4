/*
 * Defines the notifications a profiler receives and one implementation based on stopwatches. Begin
 * notes a name and restarts a timer; the matching End writes the name and the time into
 * DeveloperView under a fixed label, so a new result replaces the last one. Initialize must be
 * called once before any notification, or the call throws.
 */
using System.Diagnostics;

namespace Kiv.Client.Developer;

public enum EApplicationQuality { kLow, kModerate, kBetter, kHighest }

/// <summary>Measures the program. It is notified when a stage loads or is left, and when a tagged piece of work begins and ends.</summary>
public abstract class ApplicationProfiler
{
    public virtual EApplicationQuality ApplicationQuality { get; set; }
    public int NetworkLatencyInMs { get; set; }

    public abstract void Initialize();

    public abstract void BeginTag(string tag);

    public abstract void EndTag();

    public abstract void NotifySceneLoadingStarted(string sceneName);

    public abstract void NotifySceneLoadingComplete();

    public abstract void NotifySceneLeavingStarted(string sceneName);

    public abstract void NotifySceneLeavingComplete();

    public abstract void NotifyRegion(string regionName);
}

/// <summary>Measures with stopwatches, and shows the latest times in the developers' view.</summary>
public sealed class BasicApplicationProfiler : ApplicationProfiler
{
    /// <summary>
    /// Work, loading and leaving have a timer each, so they may overlap. Two pieces of the same
    /// kind may not, because the second restarts the timer.
    /// </summary>
    private readonly Stopwatch _tagTimer = new(), _sceneLoadingTimer = new(), _sceneLeavingTimer = new();
    private string _tagName = "", _loadingSceneName = "", _leavingSceneName = "";

    public bool IsInitialized { get; private set; }

    public override void Initialize()
    {
        if (IsInitialized)
            throw new InvalidOperationException("Already initialized");
        IsInitialized = true;
    }

    public override void BeginTag(string tag) => Begin(_tagTimer, out _tagName, tag);

    public override void EndTag() => End(_tagTimer, "Work", _tagName);

    public override void NotifySceneLoadingStarted(string sceneName) => Begin(_sceneLoadingTimer, out _loadingSceneName, sceneName);

    public override void NotifySceneLoadingComplete() => End(_sceneLoadingTimer, "Loading", _loadingSceneName);

    public override void NotifySceneLeavingStarted(string sceneName) => Begin(_sceneLeavingTimer, out _leavingSceneName, sceneName);

    public override void NotifySceneLeavingComplete() => End(_sceneLeavingTimer, "Leaving", _leavingSceneName);

    /// <summary>
    /// Regions aren't timed or shown; the call only insists on initialization.
    /// </summary>
    public override void NotifyRegion(string regionName) => CheckInitialized();

    /// <summary>
    /// The out parameter is the caller's field, where the name waits for End. It is written after
    /// the check, so a call that throws leaves the old name.
    /// </summary>
    private void Begin(Stopwatch timer, out string name, string newName)
    {
        CheckInitialized();
        name = newName;
        timer.Restart();
    }

    /// <summary>
    /// The timer is read but not stopped. A tag "load" that took 12 ms gives "load, 12 ms" under
    /// "Work", with the 12 in orange.
    /// </summary>
    private void End(Stopwatch timer, string label, string name)
    {
        CheckInitialized();
        DeveloperView.Instance.Texts[label] = $"{name}, {ProfilingUtil.FormatDecoratedMs(timer.ElapsedMilliseconds)} ms";
    }

    private void CheckInitialized()
    {
        if (!IsInitialized)
            throw new InvalidOperationException($"{GetType().Name} is not initialized yet");
    }
}

public static class ProfilingUtil
{
    public const int WARNING_THRESHOLD = 50;

    /// <summary>
    /// The limit itself is still acceptable: 50 gives false and 51 gives true, which is also where
    /// FormatDecoratedMs turns from orange to red.
    /// </summary>
    public static bool CheckWarnableTimeInMs(long ms) => ms > WARNING_THRESHOLD;

    /// <summary>Marks long times by colour.</summary>
    public static string FormatDecoratedMs(long ms) => ms switch
    {
        <= 10 => $"{ms}",
        <= WARNING_THRESHOLD => $"<color=orange>{ms}</color>",
        <= 500 => $"<color=red>{ms}</color>",
        _ => $"<color=red><b>{ms}</b></color>",
    };
}
