namespace Kiv.Common;

/// <summary>All single instances of the program, so that a host can begin afresh.</summary>
public static class Singletons
{
    private static readonly List<Action> Resets = [];

    /// <summary>Forgets every single instance, newest first; the next reader makes a new one.</summary>
    public static void ResetAll()
    {
        while (Resets.Count > 0)
        {
            var reset = Resets[^1];
            Resets.RemoveAt(Resets.Count - 1);
            reset.SafeInvoke();
        }
    }

    /// <summary>Adds what <see cref="ResetAll"/> does for an instance that was just made.</summary>
    public static void OnReset(Action reset) => Resets.Add(reset);
}

/// <summary>A class with one instance, made when it is first asked for.</summary>
public abstract class Singleton<T> where T : class, new()
{
    private static T? _instance;

    public static T Instance
    {
        get
        {
            if (_instance == null)
            {
                _instance = new T();
                Singletons.OnReset(Purge);
            }
            return _instance;
        }
    }

    /// <summary>Disposes the instance if it can be; the next reader makes a new one.</summary>
    public static void Purge()
    {
        var old = _instance;
        _instance = null;
        (old as IDisposable)?.Dispose();
    }
}

/// <summary>
/// A service with several implementations: the one of the highest priority whose <see cref="Initialize"/>
/// doesn't refuse is taken at the first use. Implementations are added at start-up.
/// </summary>
public abstract class StrategicSingleton<T> where T : StrategicSingleton<T>
{
    private static readonly List<(int Priority, Func<T> Create)> Candidates = [];
    private static T? _implementation;

    public static T Instance => _implementation ?? Choose();

    /// <summary>Among equal priorities the one added first is asked first.</summary>
    public static void AddCandidate(int priority, Func<T> create) => Candidates.Add((priority, create));

    public static void RegisterImplementation(T implementation)
    {
        ArgumentNullException.ThrowIfNull(implementation);
        if (_implementation != null)
            throw new InvalidOperationException($"{typeof(T).Name} has an implementation already");
        _implementation = implementation;
        Singletons.OnReset(() =>
        {
            _implementation = null;
            (implementation as IDisposable)?.Dispose();
        });
    }

    /// <summary>Prepares the service; false refuses it. A failure is logged and doesn't refuse.</summary>
    protected virtual bool Initialize() => true;

    private static T Choose()
    {
        foreach (var (_, create) in Candidates.OrderByDescending(candidate => candidate.Priority))
        {
            var implementation = create();
            try
            {
                if (!implementation.Initialize())
                    continue;
            }
            catch (Exception e)
            {
                Debug.LogException(e);
            }
            RegisterImplementation(implementation);
            return implementation;
        }
        throw new InvalidOperationException($"{typeof(T).Name} has no implementation");
    }
}
