using System.Runtime.CompilerServices;

namespace Kiv.Common;

/// <summary>Keeps track of all singletons, so that a program can start again from the beginning.</summary>
public static class Singletons
{
    private static readonly List<Action> Resets = [];

    /// <summary>Removes all singletons, the newest first. They are created again when somebody needs them.</summary>
    public static void ResetAll()
    {
        while (Resets.Count > 0)
        {
            var reset = Resets[^1];
            Resets.RemoveAt(Resets.Count - 1);
            reset.SafeInvoke();
        }
    }

    /// <summary>Adds an action that <see cref="ResetAll"/> will run. Each singleton does this when it is created.</summary>
    public static void OnReset(Action reset) => Resets.Add(reset);
}

/// <summary>A class with a single instance, which is created when somebody first needs it.</summary>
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
                Singletons.OnReset(Forget);
            }
            return _instance;
        }
    }

    private protected static void Forget()
    {
        var old = _instance;
        _instance = null;
        (old as IDisposable)?.Dispose();
    }
}

/// <summary>A <see cref="Singleton{T}"/> that can be replaced by a new instance while the program runs.</summary>
public abstract class DisposableSingleton<T> : Singleton<T> where T : class, new()
{
    /// <summary>Removes the instance, and disposes it if possible. The next access creates a new one.</summary>
    public static void Purge() => Forget();
}

/// <summary>
/// A service that has several implementations, of which only one is used. They are added when the program starts. At the first access they
/// are tried in the order of their priority, until the <see cref="Initialize"/> of one returns true.
/// </summary>
public abstract class StrategicSingleton<T> where T : StrategicSingleton<T>
{
    private static readonly List<(int Priority, Func<T> Create)> Candidates = [];
    private static T? _implementation;

    public static T Instance => _implementation ?? Choose();

    /// <summary>If two have the same priority, the one that was added first is tried first.</summary>
    public static void AddCandidate(int priority, Func<T> create) => Candidates.Add((priority, create));

    public static void RegisterImplementation(T implementation)
    {
        ArgumentNullException.ThrowIfNull(implementation);
        if (_implementation != null)
            throw new InvalidOperationException("Impl already registered. it cannot be registered multiple system");
        _implementation = implementation;
        Singletons.OnReset(() =>
        {
            _implementation = null;
            (implementation as IDisposable)?.Dispose();
        });
    }

    /// <summary>
    /// Prepares the service. If it returns false, the next implementation is tried. An exception is only logged, and
    /// this implementation is still used.
    /// </summary>
    protected virtual bool Initialize() => true;

    private static T Choose()
    {
        // The static constructor of the service can add the implementations.
        RuntimeHelpers.RunClassConstructor(typeof(T).TypeHandle);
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
        throw new InvalidOperationException(
            Candidates.Count == 0 ? $"Unable to find any {typeof(T).Name} inheritances" : "No impl allocted");
    }
}
