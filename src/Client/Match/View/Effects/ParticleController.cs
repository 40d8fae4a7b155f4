using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Drawing.Particles;
using Kiv.Engine.Templates;
using Kiv.Tables.Paths;

namespace Kiv.Client.Match;

/// <summary>
/// Plays the effects that the particle table names, at a place or following an object; it needs no match and runs by itself
/// until disposed. A play may have an owner, any object, by which it is stopped. Finished effects are used again.
/// </summary>
public sealed class ParticleController : IDisposable
{
    public const int MatchLayer = 1;
    public const int MonsterModeLayer = 2;

    private readonly Dictionary<EEffect, EffectKind?> _kinds = [];
    private readonly List<ActivatedParticle> _playing = [];
    private readonly SceneObject _root;
    private readonly TemplateFactory _templates;
    private readonly string _theme;
    private readonly IDisposable _update;

    /// <param name="layer">The rows of this layer that ask for it are made at once.</param>
    /// <param name="theme">Splinters and leaves differ with it.</param>
    public ParticleController(SceneObject parent, int layer = MatchLayer, string theme = "forest")
    {
        var host = parent.Host;
        (_root, _theme) = (new SceneObject("Particle Controller", parent), theme);
        // The engine comes last: its animator is meant, not that of screens.
        _templates = new TemplateFactory(host.Resources, typeof(ParticleController).Assembly, typeof(ParticleSystem).Assembly);
        foreach (var row in ResourcePathParticlesTable.Get()?.Rows ?? [])
            for (var i = 0; row.Layer == layer && i < row.CountInadvance; i++)
                if (FindKind((EEffect)row.ID) is { } kind)
                    kind.Idle.Push(Create(kind));
        _update = host.On(FramePhase.LateUpdate, () => Update(host.Clock.Delta), order: -1);
    }

    /// <summary>What plays or waits to, the oldest first.</summary>
    public IReadOnlyList<ActivatedParticle> Playing => _playing;

    /// <summary>An effect that no row names. It belongs to the caller, who moves and destroys it. Null when there is no such template.</summary>
    public SceneObject? Create(string template, SceneObject parent) => _templates.Create(template, parent);

    /// <summary>At the middle of a cell, in front of what stands there.</summary>
    public ActivatedParticle? Play(EEffect id, StCellCoord cell, object? owner = null, float delay = 0) =>
        Play(id, new Vector3(cell.Center, Depth.Effect(cell.Y)), owner, delay);

    /// <param name="turn">Degrees counter-clockwise; the row's offset turns with it.</param>
    /// <returns>Null when the table or the content lacks the effect.</returns>
    public ActivatedParticle? Play(EEffect id, Vector3 at, object? owner = null, float delay = 0, float turn = 0)
    {
        var effect = Take(id);
        effect?.StartAt(at, turn, owner, delay);
        return effect;
    }

    /// <summary>Stays with the target until it ends or the target is gone, and is unseen while the target is inactive.</summary>
    /// <param name="mesh">When it has the bone that the row names, that is followed in place of the target.</param>
    public ActivatedParticle? PlayOn(EEffect id, SceneObject target, object? owner = null, JOVPartedMesh? mesh = null)
    {
        var effect = Take(id);
        effect?.StartOn((effect.Kind.Row.BoneToAttach > 0 ? mesh?.FindBone(effect.Kind.Row.BoneToAttach) : null) ?? target, owner);
        return effect;
    }

    /// <summary>On a figure, which is its owner.</summary>
    public ActivatedParticle? PlayOn(EEffect id, JOVPartedMesh mesh) => PlayOn(id, mesh.Object, mesh, mesh);

    /// <summary>The taken item itself flies up.</summary>
    public void PlayTakenItem(Sprite? item, Vector2 at)
    {
        if (item != null && Play(EEffect.GetItem, new Vector3(at, Depth.Air))?.Root.FindName("Item")?.Get<ParticleSystem>() is { } picture)
            picture.Sprite = item;
    }

    /// <summary>No more is thrown out; what flies fades by itself.</summary>
    public void Stop(EEffect id, object owner)
    {
        foreach (var effect in _playing)
            if (effect.Owner == owner && effect.Id == id)
                effect.Stop();
    }

    public void StopAll(object owner)
    {
        foreach (var effect in _playing)
            if (effect.Owner == owner)
                effect.Stop();
    }

    public bool IsPlaying(EEffect id, object owner)
    {
        foreach (var effect in _playing)
            if (effect.Owner == owner && effect.Id == id && !effect.IsStopped)
                return true;
        return false;
    }

    public void Dispose()
    {
        _update.Dispose();
        // Some hang on bones.
        foreach (var effect in _playing)
            if (effect.Root.IsAlive())
                effect.Root.Destroy();
        _playing.Clear();
        if (_root.IsAlive())
            _root.Destroy();
    }

    private void Update(float delta)
    {
        for (var i = _playing.Count - 1; i >= 0; i--)
        {
            var effect = _playing[i];
            if (effect.Root.IsAlive() && effect.Update(delta))
                continue;
            _playing.RemoveAt(i);
            if (!effect.Root.IsAlive())
                continue;
            effect.Rest(_root);
            effect.Kind.Idle.Push(effect);
        }
    }

    private ActivatedParticle? Take(EEffect id)
    {
        if (FindKind(id) is not { } kind)
            return null;
        var effect = kind.Idle.TryPop(out var idle) ? idle : Create(kind);
        _playing.Add(effect);
        return effect;
    }

    private ActivatedParticle Create(EffectKind kind) => new(kind, _templates.Create(kind.Path, _root)!);

    private EffectKind? FindKind(EEffect id)
    {
        if (_kinds.TryGetValue(id, out var kind))
            return kind;
        var row = ResourcePathParticlesTable.GetTableRow((int)id);
        var path = row?.Path.Replace("{MAP_THEME}", _theme, StringComparison.Ordinal);
        return _kinds[id] = path != null && _templates.Exists(path) ? new EffectKind(row!, path) : null;
    }
}
