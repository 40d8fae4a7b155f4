/*
 * Acts as a single profiler in front of many. Types are registered with AddProfiler first;
 * Initialize then creates and initializes one instance of each and closes the registration. From
 * then on Notify hands each call to the instances in the order of registration. The manager itself
 * keeps only the quality and whether a tag is running.
 */
namespace Kiv.Client.Developer;

/// <summary>Passes every notification on to all registered profilers. Without developer.json there are none.</summary>
public sealed class ApplicationProfilerManager : ApplicationProfiler
{
    /// <summary>
    /// Filled before Initialize, which turns the types into the instances below.
    /// </summary>
    private readonly List<Type> _profilerTypes = [];
    private readonly List<ApplicationProfiler> _profilers = [];

    public static ApplicationProfilerManager Instance => Singleton<ApplicationProfilerManager>.Instance;

    public bool IsInitialized { get; private set; }
    public bool IsTagging { get; private set; }

    /// <summary>Whether anybody would receive a notification.</summary>
    public bool IsHandleable => IsInitialized && _profilers.Count > 0;

    public override EApplicationQuality ApplicationQuality
    {
        get => base.ApplicationQuality;
        set
        {
            // The base keeps the value, so a quality set before Initialize isn't lost although no
            // profiler exists yet to receive it.
            base.ApplicationQuality = value;
            _profilers.ForEach(profiler => profiler.ApplicationQuality = value);
        }
    }

    /// <summary>Registers a kind of profiler. <see cref="Initialize"/> makes one of each kind.</summary>
    public void AddProfiler(Type profilerType)
    {
        if (IsInitialized)
            throw new InvalidOperationException("AddProfiler is not alloed if already initialized");
        if (!profilerType.IsAssignableTo(typeof(ApplicationProfiler)))
            throw new ArgumentException("pProfilerType is not assignalbe into ApplicationProfiler");
        // The manager is itself an ApplicationProfiler, so the check above would let it through.
        if (profilerType == typeof(ApplicationProfilerManager))
            throw new ArgumentException("typeof(ApplicationProfilerManager) cannot be managed by ApplicationProfilerManager");
        if (!_profilerTypes.Contains(profilerType))
            _profilerTypes.Add(profilerType);
    }

    public override void Initialize()
    {
        if (IsInitialized)
            throw new InvalidOperationException("Initialized cannot be called twice");
        IsInitialized = true;
        // Creating by type needs a class that isn't abstract and has a public constructor without
        // parameters; otherwise this throws.
        _profilers.AddRange(_profilerTypes.Select(static type => (ApplicationProfiler)Activator.CreateInstance(type)!));
        _profilers.ForEach(static profiler => profiler.Initialize());
        // Not a useless assignment: the setter passes the stored quality on to the profilers that
        // were just made.
        ApplicationQuality = ApplicationQuality;
    }

    /// <summary>
    /// The latency is only passed on, and the manager's own NetworkLatencyInMs stays as it was.
    /// </summary>
    public void SetNetworkLatency(int ms) => Notify(profiler => profiler.NetworkLatencyInMs = ms);

    /// <summary>Ends a tag that is still running.</summary>
    public override void BeginTag(string tag)
    {
        // Tags don't nest. Beginning "a" and then "b" ends "a" first; one EndTag then ends "b",
        // and a further one does nothing.
        EndTag();
        IsTagging = true;
        Notify(profiler => profiler.BeginTag(tag));
    }

    public override void EndTag()
    {
        // Without a running tag nobody is notified, so a stray EndTag is harmless even before
        // Initialize, where Notify would throw.
        if (IsTagging)
            Notify(static profiler => profiler.EndTag());
        IsTagging = false;
    }

    public override void NotifySceneLoadingStarted(string sceneName) => Notify(profiler => profiler.NotifySceneLoadingStarted(sceneName));

    /// <summary>
    /// Lets callers pass a stage; the profilers receive its name as text.
    /// </summary>
    public void NotifySceneLoadingStarted(StageEnum stage) => NotifySceneLoadingStarted(NameOf(stage));

    public override void NotifySceneLoadingComplete() => Notify(static profiler => profiler.NotifySceneLoadingComplete());

    public override void NotifySceneLeavingStarted(string sceneName) => Notify(profiler => profiler.NotifySceneLeavingStarted(sceneName));

    public void NotifySceneLeavingStarted(StageEnum stage) => NotifySceneLeavingStarted(NameOf(stage));

    public override void NotifySceneLeavingComplete() => Notify(static profiler => profiler.NotifySceneLeavingComplete());

    public override void NotifyRegion(string regionName) => Notify(profiler => profiler.NotifyRegion(regionName));

    /// <summary>"kGamePlay" gives "game_play".</summary>
    private static string NameOf(StageEnum stage) => stage.ToString()[1..].ToSnakeCase();

    /// <summary>
    /// Throws before Initialize even if no profiler is registered. Afterwards an empty list makes
    /// the call do nothing. An exception from one profiler keeps the later ones from being
    /// notified.
    /// </summary>
    private void Notify(Action<ApplicationProfiler> notify)
    {
        if (!IsInitialized)
            throw new InvalidOperationException("ApplicationProfilerManager is not initialized yet");
        _profilers.ForEach(notify);
    }
}
