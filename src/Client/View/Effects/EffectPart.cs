using System.Numerics;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Drawing.Particles;
using Kiv.Engine.Scene;
using Kiv.Tables.Paths;

namespace Kiv.Client.View.Effects;

/// <summary>
/// Plays the effects that the particle table names, at a place or following an object. Each play has an owner, any number
/// that its caller knows, by which it can be stopped. Objects are used again, so that a match makes none once it runs.
/// </summary>
public sealed class EffectPart(MatchView view) : MatchPart(view)
{
    private readonly Dictionary<int, Kind?> _kinds = [];
    private readonly List<Effect> _playing = [];

    /// <summary>At the middle of a cell, in front of what stands there.</summary>
    public void Play(EEffect id, StCellCoord cell, int owner = 0, float delay = 0) =>
        Play(id, cell.Center, Depth.Effect(cell.Y), owner, delay);

    /// <returns>The effect's root object, for whoever has to fit it; null when the table or the content lacks it.</returns>
    public SceneObject? Play(EEffect id, Vector2 at, float z, int owner = 0, float delay = 0)
    {
        if (Take(id) is not { } effect)
            return null;
        var offset = effect.Kind.Offset;
        effect.Root.Transform.Position = new Vector3(at, z) + offset;
        effect.Root.Transform.Scale = Vector3.One;
        return Start(effect, owner, null, delay);
    }

    /// <summary>Stays with the target until it ends or the target is gone.</summary>
    public SceneObject? PlayOn(EEffect id, SceneObject target, int owner, float scale = 1)
    {
        if (Take(id) is not { } effect)
            return null;
        effect.Root.Transform.Scale = effect.Kind.Scale * scale;
        return Start(effect, owner, target, 0);
    }

    /// <summary>The taken item itself flies up.</summary>
    public void PlayTakenItem(Sprite? item, StCellCoord cell)
    {
        if (item != null && Play(EEffect.GetItem, cell.Center, Depth.Air)?.FindName("Item")?.Get<ParticleSystem>() is { } picture)
            picture.Sprite = item;
    }

    /// <summary>No more is thrown out; what flies fades by itself.</summary>
    public void Stop(EEffect id, int owner)
    {
        foreach (var effect in _playing)
            if (effect.Owner == owner && effect.Kind.Id == id)
                effect.Stop();
    }

    public void StopAll(int owner)
    {
        foreach (var effect in _playing)
            if (effect.Owner == owner)
                effect.Stop();
    }

    public bool IsPlaying(EEffect id, int owner)
    {
        foreach (var effect in _playing)
            if (effect.Owner == owner && effect.Kind.Id == id && !effect.IsStopped)
                return true;
        return false;
    }

    public override void Update(float delta)
    {
        for (var i = _playing.Count - 1; i >= 0; i--)
        {
            var effect = _playing[i];
            if (effect.Update(delta))
                continue;
            _playing.RemoveAt(i);
            effect.Root.ActiveSelf = false;
            effect.Kind.Idle.Push(effect);
        }
    }

    private static SceneObject Start(Effect effect, int owner, SceneObject? target, float delay)
    {
        effect.Start(owner, target, delay);
        effect.Kind.Owner._playing.Add(effect);
        return effect.Root;
    }

    private Effect? Take(EEffect id)
    {
        if (!_kinds.TryGetValue((int)id, out var kind))
            _kinds[(int)id] = kind = FindKind(id);
        if (kind == null)
            return null;
        return kind.Idle.TryPop(out var idle) ? idle : View.Templates.Create(kind.Path, View.Root) is { } root ? new Effect(kind, root) : null;
    }

    private Kind? FindKind(EEffect id)
    {
        if (ResourcePathParticlesTable.GetTableRow((int)id) is not { } row)
            return null;
        // Splinters and leaves differ with the theme.
        var path = row.Path.Replace("{MAP_THEME}", Art.Theme, StringComparison.Ordinal);
        return View.Templates.Exists(path) ? new Kind(this, id, path, row) : null;
    }

    private sealed class Kind(EffectPart owner, EEffect id, string path, ResourcePathParticlesTable.ResourcePathParticlesData row)
    {
        public EffectPart Owner => owner;
        public EEffect Id => id;
        public string Path => path;
        public Vector3 Offset { get; } = ResourcePathParticlesTable.GetOffset(row.ID);
        public Vector3 Scale { get; } = ResourcePathParticlesTable.GetScale(row.ID);

        /// <summary>In seconds; 0 ends with the last particle.</summary>
        public float Duration => row.Duration;
        public Stack<Effect> Idle { get; } = [];
    }

    private sealed class Effect
    {
        private readonly List<ParticleSystem> _systems;
        private SceneObject? _target;
        private float _age;

        public Effect(Kind kind, SceneObject root)
        {
            (Kind, Root) = (kind, root);
            _systems = root.FindAll<ParticleSystem>(includeInactive: true);
            root.ActiveSelf = false;
        }

        public Kind Kind { get; }
        public SceneObject Root { get; }
        public int Owner { get; private set; }
        public bool IsStopped { get; private set; }

        public void Start(int owner, SceneObject? target, float delay)
        {
            (Owner, _target, _age, IsStopped) = (owner, target, -delay, false);
            Follow();
            Root.ActiveSelf = delay <= 0;
        }

        public void Stop()
        {
            IsStopped = true;
            foreach (var system in _systems)
                system.Stop();
        }

        /// <returns>Whether it goes on.</returns>
        public bool Update(float delta)
        {
            _age += delta;
            if (_age < 0)
                return !IsStopped;
            if (!Root.ActiveSelf)
                Root.ActiveSelf = true;
            if (_target != null && !_target.IsAlive())
                return false;
            Follow();
            if (!IsStopped && Kind.Duration > 0 && _age >= Kind.Duration)
                Stop();
            if (_systems.Count == 0)
                return !IsStopped;
            foreach (var system in _systems)
                if (system.IsPlaying)
                    return true;
            return false;
        }

        private void Follow()
        {
            if (_target != null)
                Root.Transform.Position = _target.Transform.WorldPosition + Kind.Offset;
        }
    }
}
