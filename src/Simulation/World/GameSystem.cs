namespace Kiv.Simulation.World;

/// <summary>The order in which the systems run, the lowest number first.</summary>
public enum ESystemOrder
{
    kHighOrder = 1000,
    kAISystem = 1001,
    kMagneticFieldSystem = 1002,
    kMoveSystem = 1003,
    kWarpSystem = 1004,
    kCaptureTheFlagSystem = 1005,
    kTouchSystem = 1006,
    kAbnormalitySystem = 1007,
    kItemSystem = 1008,
    kThrowBubbleSystem = 1400,
    kKickBubbleSystem = 1401,
    kSkillInputLogicSystem = 1402,
    kSkillSystem = 1403,
    kActivateEffectOfSkillSystem = 1404,
    kPlaceBubbleSystem = 1405,
    kPlacedBubbleSystem = 1406,
    kSpitBubbleSystem = 1407,
    kSpittedBubbleSystem = 1408,
    kThrownBubbleStateSystem = 1409,
    kKickedBubbleStateSystem = 1410,
    kExplodeSystem = 1500,
    kBurstSystem = 1501,
    kBasicOrder = 2000,
    kLowOrder = 3000,
    kInBurstSystem = 3001,
    kWorldUpdateSystem = 3002,
    kTakenItemSystem = 3003,
    kMonitoringSystem = 3004,
}

/// <summary>
/// One part of the rules. When a record arrives, a system only notes it. The work is done in the update methods, so that the order of the
/// systems alone decides what happens first.
/// </summary>
public abstract class GameSystem(GameCore core) : IDisposable
{
    private readonly List<IDisposable> _subscriptions = [];

    public abstract ESystemOrder Order { get; }

    /// <summary>
    /// Decides between systems with the same order: the lower number runs first. If this is equal, too, they run as they were added.
    /// </summary>
    public virtual int TieOrder => 0;

    protected GameCore Core { get; } = core;

    /// <summary>Called once, when all systems have been added.</summary>
    public virtual void Initailize()
    {
    }

    public virtual void PreUpdate(float timeDelta)
    {
    }

    public virtual void Update(float timeDelta)
    {
    }

    public virtual void PostUpdate(float timeDelta)
    {
    }

    public void Dispose()
    {
        foreach (var subscription in _subscriptions)
            subscription.Dispose();
        _subscriptions.Clear();
        OnDispose();
        GC.SuppressFinalize(this);
    }

    protected virtual void OnDispose()
    {
    }

    /// <summary>Calls back for every record of a type, until the system is disposed.</summary>
    protected void Listen<T>(EventCallback<T> callback)
        where T : class, IKivEventData => _subscriptions.Add(Core.Events.RegisterEventCallback(callback));
}
