using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Engine.Drawing;
using Kiv.Engine.Drawing.Particles;
using Kiv.Engine.Templates;
using Kiv.Tables.Paths;

namespace Kiv.Client.Match;

/// <summary>
/// Plays the effects of the particle table at a position or on an object. It needs no match and updates itself until it is disposed. An
/// effect can have any object as its owner, and can be stopped through this owner. Finished effects are reused.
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

    /// <param name="layer">The layer in the particle table. If the table says so, effects of this layer are created in advance.</param>
    /// <param name="theme">The theme of the board, which decides how splinters and leaves look.</param>
    public ParticleController(SceneObject parent, int layer = MatchLayer, string theme = "forest")
    {
        var host = parent.Host;
        (_root, _theme) = (new SceneObject("Particle Controller", parent), theme);
        // Both assemblies contain an animator. The last one wins, and effects need the one of the engine.
        _templates = new TemplateFactory(host.Resources, typeof(ParticleController).Assembly, typeof(ParticleSystem).Assembly);
        foreach (var row in ResourcePathParticlesTable.Get()?.Rows ?? [])
            for (var i = 0; row.Layer == layer && i < row.CountInadvance; i++)
                if (FindKind((EEffect)row.ID) is { } kind)
                    kind.Idle.Push(Create(kind));
        _update = host.On(FramePhase.LateUpdate, () => Update(host.Clock.Delta), order: -1);
    }

    /// <summary>All effects that are playing or waiting for their start, the oldest first.</summary>
    public IReadOnlyList<ActivatedParticle> Playing => _playing;

    /// <summary>
    /// Creates an effect that isn't in the particle table. The caller moves and destroys it. Returns null if the template doesn't exist.
    /// </summary>
    public SceneObject? Create(string template, SceneObject parent) => _templates.Create(template, parent);

    /// <summary>Plays an effect in the middle of a cell, in front of everything else there.</summary>
    public ActivatedParticle? Play(EEffect id, StCellCoord cell, object? owner = null, float delay = 0) =>
        Play(id, new Vector3(cell.Center, Depth.Effect(cell.Y)), owner, delay);

    /// <param name="turn">In degrees counter-clockwise. The offset from the table is rotated as well.</param>
    /// <returns>Null if the table or the content files don't contain the effect.</returns>
    public ActivatedParticle? Play(EEffect id, Vector3 at, object? owner = null, float delay = 0, float turn = 0)
    {
        var effect = Take(id);
        effect?.StartAt(at, turn, owner, delay);
        return effect;
    }

    /// <summary>
    /// Plays an effect that follows the target until the effect ends or the target is destroyed. It is invisible while the target is
    /// inactive.
    /// </summary>
    /// <param name="mesh">If this mesh has the bone that the table names, the effect follows the bone instead of the target.</param>
    public ActivatedParticle? PlayOn(EEffect id, SceneObject target, object? owner = null, JOVPartedMesh? mesh = null)
    {
        var effect = Take(id);
        effect?.StartOn((effect.Kind.Row.BoneToAttach > 0 ? mesh?.FindBone(effect.Kind.Row.BoneToAttach) : null) ?? target, owner);
        return effect;
    }

    /// <summary>Plays an effect on a character. The character's mesh is also the owner of the effect.</summary>
    public ActivatedParticle? PlayOn(EEffect id, JOVPartedMesh mesh) => PlayOn(id, mesh.Object, mesh, mesh);

    /// <summary>Shows the taken item flying up.</summary>
    public void PlayTakenItem(Sprite? item, Vector2 at)
    {
        if (item != null && Play(EEffect.GetItem, new Vector3(at, Depth.Air))?.Root.FindName("Item")?.Get<ParticleSystem>() is { } picture)
            picture.Sprite = item;
    }

    /// <summary>Ends the effects of this owner at once.</summary>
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

    /// <summary>Ends all effects that would end by themselves. Those that last, such as shields, begin anew.</summary>
    public void Skip()
    {
        foreach (var effect in _playing)
            effect.Skip();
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
        // Some effects are children of bones and not of this controller, so each one is destroyed.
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
