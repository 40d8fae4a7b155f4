using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Drawing.Animation;
using Kiv.Engine.Drawing.Particles;
using Kiv.Engine.Meshes;

namespace Kiv.Client.Figures;

/// <summary>Sprites and particles that follow a bone of a character. They also take over its opacity and its drawing order.</summary>
public abstract class JOVAttachableObject : Component
{
    private (Renderer Renderer, int Order, float Alpha)[] _renderers = [];
    private List<ParticleSystem> _particles = [];
    private protected List<Animator> _animators = [];

    public bool IsPaused { get; private set; }

    public virtual void PauseActing()
    {
        IsPaused = true;
        foreach (var animator in _animators)
            animator.Speed = 0;
        foreach (var particles in _particles)
        {
            particles.Stop();
            particles.Clear();
        }
    }

    public virtual void RestartActing()
    {
        IsPaused = false;
        foreach (var animator in _animators)
            animator.Speed = 1;
        foreach (var particles in _particles)
            if (particles.Autoplay)
                particles.Play();
    }

    internal void SetAlpha(float alpha)
    {
        foreach (var (renderer, _, own) in _renderers)
            if (renderer is IColored colored)
                colored.Color = colored.Color.WithAlpha(own * alpha);
    }

    /// <summary>Called before the character takes its next pose.</summary>
    internal virtual void Bend(SkinnedPose pose) { }

    /// <summary>Called after the character has taken its pose.</summary>
    internal void Follow(JOVPartedMesh mesh)
    {
        Place(mesh);
        KeepPause();
        var figure = mesh.Renderer;
        foreach (var (renderer, order, _) in _renderers)
        {
            // In the interface the depth has no effect. An object behind the character needs a lower sorting order there.
            var isBehind = mesh.IsOnScreen && renderer.Transform.World.M43 > figure.Transform.World.M43 + 0.05f * mesh.Height;
            renderer.SortOrder = figure.SortOrder + (order != 0 ? order : isBehind ? -1 : 1);
            // On the board the depth usually decides. If the template sets an order, the depths are made equal, so that this order decides.
            renderer.DepthOffset = order == 0 ? 0 : figure.Transform.World.M43 - renderer.Transform.World.M43;
        }
    }

    internal abstract void Place(JOVPartedMesh mesh);

    /// <summary>Takes over the position and the size from the matrix.</summary>
    /// <param name="turns">True to take over the rotation too. Otherwise the object faces the camera.</param>
    private protected void StandAt(in Matrix4x4 world, bool turns)
    {
        var right = new Vector3(world.M11, world.M12, world.M13);
        var up = new Vector3(world.M21, world.M22, world.M23);
        var size = MathF.Max(1e-4f, MathF.Sqrt(right.Length() * up.Length()));
        var turn = turns && Vector3.Cross(right, up) is { } ahead && ahead != Vector3.Zero ? Matrix4x4.CreateWorld(Vector3.Zero, -ahead, up)
            : Matrix4x4.Identity;
        Transform.SetWorld(Matrix4x4.CreateScale(size) * turn * Matrix4x4.CreateTranslation(world.Translation));
    }

    /// <summary>Finds all sprites, particles and animators that the template has created.</summary>
    internal virtual void Gather()
    {
        _renderers = [.. Object.FindAll<Renderer>(includeInactive: true).Select(one => (one, one.SortOrder, (one as IColored)?.Color.A ?? 1))];
        _particles = Object.FindAll<ParticleSystem>(includeInactive: true);
        _animators = Object.FindAll<Animator>(includeInactive: true);
    }

    /// <summary>Particles start by themselves when they become active. During a pause they are stopped again.</summary>
    private void KeepPause()
    {
        if (IsPaused && _particles.Exists(static particles => particles.IsPlaying))
            PauseActing();
    }
}
