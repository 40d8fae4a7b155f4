using System.Collections;

namespace Kiv.Engine.Scene;

/// <summary>
/// Behaviour of a <see cref="SceneObject"/>. Per-frame callbacks are asked for by interface:
/// <see cref="IUpdate"/>, <see cref="ILateUpdate"/>, <see cref="IFixedUpdate"/>, <see cref="IAnimate"/>, <see cref="ILayout"/>.
/// They run in creation order, unless <see cref="Order"/> says otherwise.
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

    /// <summary>The place among the callbacks of a frame phase: lower ones run first. Read once, when the component becomes active.</summary>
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

    /// <summary>Enabled, on an active object, and created.</summary>
    public bool IsActive { get; private set; }

    /// <summary>Once, inside the call that adds the component, or when its object first becomes active.</summary>
    protected virtual void OnCreate() { }

    protected virtual void OnEnable() { }

    /// <summary>Once, before the first update.</summary>
    protected virtual void OnStart() { }

    protected virtual void OnDisable() { }

    /// <summary>Once, at the end of the frame in which the object was destroyed, if it was ever created.</summary>
    protected virtual void OnDestroy() { }

    /// <summary>Runs the first step at once, then one each frame. The routine ends when this component is no longer active.</summary>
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

    /// <summary>Removes this component alone; its object stays.</summary>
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

/// <summary>Called every 0.02 s of scaled time.</summary>
public interface IFixedUpdate { void FixedUpdate(); }

/// <summary>Clip players and animators: after routines, before late updates.</summary>
public interface IAnimate { void Animate(); }

/// <summary>Layout and text: after late updates, right before drawing.</summary>
public interface ILayout { void Layout(); }

/// <summary>Hears at once when its object moves to another parent or among its siblings.</summary>
public interface IPlaceInTree
{
    /// <param name="keptWorld">Whether the object stayed where it is seen.</param>
    void PlaceChanged(bool keptWorld);
}
