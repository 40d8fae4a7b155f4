using System.Numerics;
using Kiv.Engine.Drawing.Particles;
using Kiv.Tables.Paths;

namespace Kiv.Client.Match;

/// <summary>
/// One effect that is being played. After its end the object is reused for another effect, so don't keep a reference to it. To stop an
/// effect, use its owner.
/// </summary>
public sealed class ActivatedParticle
{
    private readonly List<ParticleSystem> _systems;
    private SceneObject? _target;
    private float _age;

    internal ActivatedParticle(EffectKind kind, SceneObject root)
    {
        (Kind, Root) = (kind, root);
        _systems = root.FindAll<ParticleSystem>(includeInactive: true);
        Custom = root.Get<ICustomActivatedParticle>();
        root.ActiveSelf = false;
    }

    public EEffect Id => (EEffect)Kind.Row.ID;
    public SceneObject Root { get; }
    public object? Owner { get; private set; }
    public bool IsStopped { get; private set; }
    public bool IsSeen => Root.IsActive && Root.Layer != Layers.Invisible;

    /// <summary>Adapts the effect to the skill or player for which it is played. Null for most effects.</summary>
    public ICustomActivatedParticle? Custom { get; }

    internal EffectKind Kind { get; }

    internal void StartAt(Vector3 at, float turn, object? owner, float delay)
    {
        Start(owner, null, turn, delay);
        Root.Transform.Position = at + Vector3.Transform(Kind.Offset, Matrix4x4.CreateRotationZ(float.DegreesToRadians(turn)));
        Root.Transform.Scale = Vector3.One;
        Root.ActiveSelf = delay <= 0;
    }

    internal void StartOn(SceneObject target, object? owner)
    {
        Start(owner, target, 0, 0);
        if (Kind.Row.IsChild)
        {
            Root.SetParent(target, keepWorld: false);
            Root.Transform.Position = Vector3.Zero;
        }
        Root.Transform.Scale = Kind.Scale;
        Follow(target);
        Root.ActiveSelf = true;
    }

    internal void Stop() => IsStopped = true;

    internal void Skip()
    {
        foreach (var system in _systems)
        {
            system.Clear();
            if (!system.Loop || Kind.Row.Duration > 0)
                system.Stop();
        }
    }

    /// <returns>Returns false when the effect has ended.</returns>
    internal bool Update(float delta)
    {
        _age += delta;
        if (IsStopped || Kind.Row.Duration > 0 && _age >= Kind.Row.Duration || _target?.IsAlive() == false)
            return false;
        if (!Root.ActiveSelf)
        {
            Root.ActiveSelf = _age >= 0;
            return true;
        }
        if (_target != null)
            Follow(_target);
        // The particles of an inactive object don't play. The effect continues nevertheless until it is stopped.
        if (_systems.Count == 0 || !Root.IsActive)
            return true;
        foreach (var system in _systems)
            if (system.IsPlaying)
                return true;
        return false;
    }

    internal void Rest(SceneObject parent)
    {
        (Owner, _target, Root.ActiveSelf) = (null, null, false);
        foreach (var system in _systems)
            system.Clear();
        if (Root.Parent != parent)
            Root.SetParent(parent, keepWorld: false);
        SetLayer(parent.Layer);
    }

    private void Start(object? owner, SceneObject? target, float turn, float delay)
    {
        Owner = owner;
        _target = target;
        _age = -delay;
        IsStopped = false;
        Root.Transform.Angle = Kind.Turn + turn;
    }

    private void Follow(SceneObject target)
    {
        if (Kind.Row.IsChild)
            return;
        Root.Transform.WorldPosition = target.Transform.WorldPosition + Kind.Offset;
        if (Kind.Row.ApplyTargetsLocalScale)
            Root.Transform.Scale = Kind.Scale * target.Transform.Scale;
        // If the target is hidden, the effect continues invisibly. Otherwise it would start again when the target reappears.
        SetLayer(target.IsActive ? target.Layer : Layers.Invisible);
    }

    private void SetLayer(int layer)
    {
        if (Root.Layer != layer)
            Root.SetLayerBelow(layer);
    }
}

/// <summary>One row of the particle table, with its effects that are ready to be used again.</summary>
internal sealed class EffectKind(ResourcePathParticlesTable.ResourcePathParticlesData row, string path)
{
    public ResourcePathParticlesTable.ResourcePathParticlesData Row => row;
    public string Path => path;
    public Vector3 Offset { get; } = CachedParticleOffsetDataTable.GetOffset(row.ID);
    public Vector3 Scale { get; } = CachedParticleOffsetDataTable.GetScale(row.ID);

    /// <summary>Effects are flat, so they can only be rotated around the z axis.</summary>
    public float Turn { get; } = CachedParticleOffsetDataTable.GetRotationOffset(row.ID).Z;
    public Stack<ActivatedParticle> Idle { get; } = [];
}
