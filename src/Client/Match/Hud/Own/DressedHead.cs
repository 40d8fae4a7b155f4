using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Movement;
using static Kiv.Client.Figures.JOVMeshCharacter;

namespace Kiv.Client.Match;

/// <summary>
/// The portrait of a player who wears clothes. The figure is drawn in each frame, before the interface, until all its pictures have loaded.
/// </summary>
internal sealed class DressedHead : IDisposable
{
    /// <summary>Twice the size of the portrait on the screen, so that its edges look smooth.</summary>
    private const int Pixels = 122;

    /// <summary>The edges of the visible part of a figure without a hat, in units of the figure.</summary>
    private const float Bottom = 0.26f, Top = 1.06f;

    /// <summary>The room for the outline above a hat.</summary>
    private const float Rim = 0.04f;

    private readonly RenderTarget _target;
    private readonly SceneObject _studio;
    private readonly IDisposable _end;

    private DressedHead(Host host, JOVMeshCharacter mesh, int color)
    {
        _target = new RenderTarget(host.Graphics, Pixels, Pixels);
        Picture = new Sprite(_target.Content);
        // Only the camera of this portrait draws the figure's layer.
        _studio = new SceneObject("Portrait");
        mesh.SetParent(_studio);
        mesh.SetLocalPosition(Vector3.Zero);
        mesh.SetLayerAll(Layers.Invisible);
        mesh.SetActive(true);
        mesh.SetAnimations(EAnimationPreset.kIngame);
        mesh.PlayAnimation(EState.kStand);
        mesh.SetTeamColor(color);
        mesh.SetShadow(JOVPartedMesh.EShadowType.kNone);
        mesh.SetCharacterRotation(Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(StFacingAngle.Down.ToAngle())));
        // Measuring the figure also assembles it, so the first frame already shows it. A high hat must be in the picture, too.
        var top = MathF.Max(Top, mesh.GetSilhouette().Top + Rim);
        var camera = new Camera
        {
            Mask = 1 << Layers.Invisible, Place = -1000, Target = _target, Background = Color.White.WithAlpha(0), Height = top - Bottom,
        };
        new SceneObject("Camera", _studio).Add(camera);
        camera.Transform.Position = new Vector3(0, (top + Bottom) / 2, 0);
        _end = host.On(FramePhase.End, () =>
        {
            // The last frame has all pictures, and the figure doesn't blink in it.
            if (_studio.IsAlive() && host.Graphics is { IsDrawing: true, Renderer.LacksPictures: false } && mesh.MeshAnimator.FaceUV == Vector2.Zero)
                _studio.Destroy();
        });
    }

    public Sprite Picture { get; }

    /// <summary>Returns null for a player who wears nothing, and if the program runs without graphics.</summary>
    public static DressedHead? Draw(Host host, int character, IEnumerable<int> parts, int color) =>
        host.Graphics.Renderer != null && parts.Any(static part => part > 0) && PlayerFigure.Create(character, parts) is { } mesh
            ? new DressedHead(host, mesh, color) : null;

    /// <summary>Draws the character as a hunter in a game of tag. Returns null if the program runs without graphics.</summary>
    public static DressedHead? DrawHunter(Host host, int character, int color) =>
        host.Graphics.Renderer != null && JOVMeshCreator.Instance.CreateHunter(character) is { } mesh
            ? new DressedHead(host, mesh, color) : null;

    public void Dispose()
    {
        _end.Dispose();
        if (_studio.IsAlive())
            _studio.Destroy();
        _target.Dispose();
    }
}
