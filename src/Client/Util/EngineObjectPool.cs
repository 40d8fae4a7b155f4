namespace Kiv.Client.Util;

/// <summary>Keeps unused objects to use them again. There is one stack for each definition of an object.</summary>
public sealed class EngineObjectPool : Component, IDisposable
{
    private readonly Dictionary<ResourceDefine, (ResourceDefine Definition, Stack<object> Stock)> _pool =
        new(EqualityComparer<ResourceDefine>.Create(static (a, b) => a!.EqualTo(b!), static define => define.GetType().GetHashCode()));

    private readonly Dictionary<Type, ResourceDefine> _defaultDefines = [];

    /// <summary>The hidden parent of the scene objects in the pool.</summary>
    public SceneObject PoolSpace { get; private set; } = null!;

    public bool IsDisposed { get; private set; }

    /// <summary>The pool's user can store any object here.</summary>
    public object? UsageAllocatedTarget { get; set; }

    public abstract class ResourceDefine
    {
        public bool IsInitialized { get; private set; }
        public virtual int StackDefaultCapacity => 0;

        /// <summary>Returns whether both definitions describe the same kind of object and share a stack.</summary>
        public abstract bool EqualTo(ResourceDefine other);

        /// <summary>Called for each unused object when the pool is emptied.</summary>
        public abstract void Destroy(object target);

        public ResourceDefine Clone() => (ResourceDefine)MemberwiseClone();

        public void TryInitialize()
        {
            if (IsInitialized)
                return;
            IsInitialized = true;
            OnInitialized();
        }

        protected virtual void OnInitialized() { }
    }

    public abstract class ResourceDefine<T> : ResourceDefine where T : class
    {
        public abstract T Create();

        public virtual void OnPooled(T resource, SceneObject poolSpace) => SceneObjectOf(resource)?.SetParent(poolSpace);

        public virtual void OnAllocated(T resource) => SceneObjectOf(resource)?.SetParent(null);
    }

    /// <summary>
    /// An object that the caller has taken from the pool. Disposing the allocation destroys the object. Storing it returns the object to
    /// the pool.
    /// </summary>
    public sealed class Allocation<T>(T value) : IDisposable where T : class
    {
        public T? Value { get; private set; } = value ?? throw new ArgumentNullException(nameof(value));
        public bool IsDisposed { get; private set; }
        public bool IsPurged { get; private set; }

        /// <summary>Returns the object. The allocation no longer controls it.</summary>
        public T Purge()
        {
            if (IsDisposed)
                throw new ObjectDisposedException(nameof(Purge));
            var taken = Value!;
            (IsPurged, IsDisposed, Value) = (true, true, null);
            return taken;
        }

        public void Dispose()
        {
            if (IsDisposed)
                return;
            IsDisposed = true;
            End(Value!);
        }

        /// <summary>Returns a handle. Disposing the handle returns the object to the pool.</summary>
        public IDisposable ToStorableDisposer<TDefine>(EngineObjectPool pool, TDefine? resourceDefine) where TDefine : ResourceDefine<T> =>
            R3.Disposable.Create(() => pool.Store(this, resourceDefine));
    }

    public static EngineObjectPool Create() => new SceneObject(nameof(EngineObjectPool)).Add<EngineObjectPool>();

    /// <summary>Uses this definition for all later calls that pass no definition of exactly this type.</summary>
    public void RegisterResourceDefine(ResourceDefine resourceDefine)
    {
        ArgumentNullException.ThrowIfNull(resourceDefine);
        _defaultDefines[resourceDefine.GetType()] = resourceDefine;
    }

    public Allocation<T> Alloc<T, TDefine>(TDefine? resourceDefine = null) where T : class where TDefine : ResourceDefine<T> =>
        new(AllocUnsafe<T, TDefine>(resourceDefine));

    public T AllocUnsafe<T, TDefine>(TDefine? resourceDefine = null) where T : class where TDefine : ResourceDefine<T>
    {
        var define = Choose(resourceDefine);
        var (stored, stock) = Find(define);
        var resource = stock.TryPop(out var top) && top is T stocked ? stocked : ((ResourceDefine<T>)stored).Create();
        define.OnAllocated(resource);
        return resource;
    }

    public void Store<T, TDefine>(Allocation<T> resource, TDefine? resourceDefine = null) where T : class where TDefine : ResourceDefine<T>
    {
        ArgumentNullException.ThrowIfNull(resource);
        if (!resource.IsDisposed)
            StoreUnsafe(resource.Purge(), resourceDefine);
    }

    public void StoreUnsafe<T, TDefine>(T resource, TDefine? resourceDefine = null) where T : class where TDefine : ResourceDefine<T>
    {
        ArgumentNullException.ThrowIfNull(resource);
        var define = Choose(resourceDefine);
        Find(define).Stock.Push(resource);
        define.OnPooled(resource, PoolSpace);
    }

    public bool CheckStockExists<TDefine>(TDefine? resourceDefine = null) where TDefine : ResourceDefine => Find(Choose(resourceDefine)).Stock.Count > 0;

    /// <summary>Makes sure that the pool contains at least this many unused objects.</summary>
    public void EnsureInstancesCached<T, TDefine>(int count, TDefine? resourceDefine = null) where T : class where TDefine : ResourceDefine<T>
    {
        foreach (var resource in Enumerable.Range(0, count).Select(_ => AllocUnsafe<T, TDefine>(resourceDefine)).ToList())
            StoreUnsafe(resource, resourceDefine);
    }

    public void FlushPool()
    {
        foreach (var (definition, stock) in _pool.Values)
            while (stock.TryPop(out var resource))
            {
                definition.Destroy(resource);
                End(resource);
            }
        _pool.Clear();
    }

    public void Dispose()
    {
        if (IsDisposed)
            return;
        IsDisposed = true;
        FlushPool();
        _defaultDefines.Clear();
        Object.Destroy();
    }

    protected override void OnCreate() => PoolSpace = new SceneObject("Reserved", Object, active: false);

    private static SceneObject? SceneObjectOf(object resource) => resource as SceneObject ?? (resource as Component)?.Object;

    private static void End(object resource)
    {
        if (resource is IDisposable disposable)
            disposable.Dispose();
        else
            SceneObjectOf(resource)?.Destroy();
    }

    private TDefine Choose<TDefine>(TDefine? named) where TDefine : ResourceDefine =>
        named ?? (TDefine?)_defaultDefines.GetValueOrDefault(typeof(TDefine))
        ?? throw new InvalidProgramException("cannot determine the cachable resources. no default defines exists, no specified defines");

    // The key is a copy, so the caller can still change its definition.
    private (ResourceDefine Definition, Stack<object> Stock) Find(ResourceDefine define)
    {
        if (_pool.TryGetValue(define, out var pair))
            return pair;
        var key = define.Clone();
        _pool[key] = pair = (key, new Stack<object>(Math.Max(0, key.StackDefaultCapacity)));
        key.TryInitialize();
        return pair;
    }
}
