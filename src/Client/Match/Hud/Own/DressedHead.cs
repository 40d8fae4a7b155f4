using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Movement;
using static Kiv.Client.Figures.JOVMeshCharacter;

namespace Kiv.Client.Match;

/// <summary>Draws the portrait of a player who wears clothes. The figure is drawn every frame until all its pictures have loaded.</summary>
internal sealed class DressedHead : IDisposable
{
    /// <summary>Twice the size of the portrait on the screen, so that its edges look smooth.</summary>
    private const int Pixels = 122;

    /// <summary>
    /// The height of the visible part of the figure, hats included, and the height of its middle. Both are in units of the figure.
    /// </summary>
    private const float Seen = 0.8f, Middle = 0.66f;

    private readonly RenderTarget _target;
    private readonly SceneObject _studio;
    private readonly IDisposable _end;

    private DressedHead(Host host, JOVMeshCharacter mesh, int color, Action<Sprite> onDrawn)
    {
        _target = new RenderTarget(host.Graphics, Pixels, Pixels);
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
        var camera = new SceneObject("Camera", _studio);
        camera.Transform.Position = new Vector3(0, Middle, 0);
        camera.Add(new Camera { Height = Seen, Mask = 1 << Layers.Invisible, Place = -1000, Target = _target, Background = Color.White.WithAlpha(0) });
        _end = host.On(FramePhase.End, () =>
        {
            // Waits until the figure wears its clothes and all its pictures have reached the graphics card.
            if (host.Graphics is not { IsDrawing: true, Renderer.LacksPictures: false } || !_studio.IsAlive() || !mesh.IsDressed)
                return;
            _studio.Destroy();
            onDrawn(new Sprite(_target.Content));
        });
    }

    /// <summary>Returns null for a player who wears nothing, and if the program runs without graphics.</summary>
    public static DressedHead? Draw(MatchView view, uint player, int character, int color, Action<Sprite> onDrawn) =>
        view.Host.Graphics.Renderer != null && view.FindSlot(player)?.PartIDs.Any(static part => part > 0) == true
            && PlayerFigure.Create(character, view.FindSlot(player)!.PartIDs) is { } mesh
            ? new DressedHead(view.Host, mesh, color, onDrawn) : null;

    public void Dispose()
    {
        _end.Dispose();
        if (_studio.IsAlive())
            _studio.Destroy();
        _target.Dispose();
    }
}
