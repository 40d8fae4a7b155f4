using System.Collections;

namespace Kiv.Engine.Scene;

/// <summary>
/// The behaviour of a <see cref="SceneObject"/>. To be called in each frame, a component implements <see cref="IUpdate"/>, <see
/// cref="ILateUpdate"/>, <see cref="IFixedUpdate"/>, <see cref="IAnimate"/> or <see cref="ILayout"/>. Components are called in the order in
/// which they were created, unless <see cref="Order"/> says otherwise.
/// </summary>
public abstract class Component
{
    private static int _lastId;
    private bool _enabled = true;
    private bool _isCreated;
    private List<Routine>? _routines;

    public SceneObject Object { get; private set; } = null!;
    public Transform Transform => Object.Transform;
    public Host Host => Object.Host;
    public bool IsDestroyed { get; internal set; }

    internal int Id { get; } = Interlocked.Increment(ref _lastId);
    internal bool IsStarted { get; set; }

    /// <summary>
    /// The order within a phase of the frame. Lower numbers run first. It is read once, when the component becomes active.
    /// </summary>
    public virtual int Order => 0;

    public bool Enabled
    {
        get => _enabled;
        set
        {
            _enabled = value;
            if (Object != null)
                RefreshActive();
        }
    }

    /// <summary>True if the component is enabled and created, and its object is active.</summary>
    public bool IsActive { get; private set; }

    /// <summary>Runs once, when the component is added, or later when its object first becomes active.</summary>
    protected virtual void OnCreate() { }

    protected virtual void OnEnable() { }

    /// <summary>Runs once, before the first update.</summary>
    protected virtual void OnStart() { }

    protected virtual void OnDisable() { }

    /// <summary>
    /// Runs once, at the end of the frame in which the object was destroyed. It doesn't run if the component was never created.
    /// </summary>
    protected virtual void OnDestroy() { }

    /// <summary>Runs the first step at once, and then one step per frame. The routine ends when this component becomes inactive.</summary>
    public Routine StartRoutine(IEnumerator steps)
    {
        if (!IsActive)
            throw new InvalidOperationException($"{GetType().Name} on '{Object}' is not active and can't run a routine.");
        var routine = Host.Routines.Start(steps);
        if (!routine.IsDone)
        {
            _routines ??= [];
            _routines.RemoveAll(old => old.IsDone);
            _routines.Add(routine);
        }
        return routine;
    }

    public void StopRoutines()
    {
        if (_routines == null)
            return;
        var running = _routines;
        _routines = null;
        foreach (var routine in running)
            routine.Stop();
    }

    /// <summary>Removes only this component. Its object stays.</summary>
    public void Destroy()
    {
        if (IsDestroyed)
            return;
        Enabled = false;
        IsDestroyed = true;
        Object.Forget(this);
        Host.DestroyAtFrameEnd(this);
    }

    internal void Attach(SceneObject sceneObject)
    {
        Object = sceneObject;
        RefreshActive();
    }

    internal void RefreshActive()
    {
        var active = _enabled && Object.IsActive && !IsDestroyed;
        if (!_isCreated && Object.IsActive && !IsDestroyed)
        {
            _isCreated = true;
            Host.Guard(this, static component => component.OnCreate());
            active = _enabled && Object.IsActive && !IsDestroyed;
        }
        if (active == IsActive)
            return;
        IsActive = active;
        if (active)
        {
            Host.Callbacks.Add(this);
            Host.Guard(this, static component => component.OnEnable());
            return;
        }
        Host.Callbacks.Remove(this);
        StopRoutines();
        Host.Guard(this, static component => component.OnDisable());
    }

    internal void Start()
    {
        IsStarted = true;
        OnStart();
    }

    internal void Finish()
    {
        if (_isCreated)
            Host.Guard(this, static component => component.OnDestroy());
        _isCreated = false;
    }
}

public interface IUpdate { void Update(); }

public interface ILateUpdate { void LateUpdate(); }

/// <summary>Called every 0.02 seconds of scaled time.</summary>
public interface IFixedUpdate { void FixedUpdate(); }

/// <summary>For clip players and animators. Called after routines and before late updates.</summary>
public interface IAnimate { void Animate(); }

/// <summary>For layout and text. Called after late updates, just before drawing.</summary>
public interface ILayout { void Layout(); }

/// <summary>Called at once when the object gets another parent or another place among its siblings.</summary>
public interface IPlaceInTree
{
    /// <param name="keptWorld">Whether the object has kept its position in the world.</param>
    void PlaceChanged(bool keptWorld);
}
