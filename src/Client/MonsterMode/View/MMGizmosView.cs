using System.Numerics;
using Kiv.Engine.Drawing;

namespace Kiv.Client.MonsterMode;

/// <summary>Shows developers the blocked cells and the water cells of a room. The game itself never creates this view.</summary>
public sealed class MMGizmosView : Renderer
{
    private static readonly Color Block = new(1, 1, 0), Pond = new(0, 1, 1);

    private MMGameLauncher _launcher = null!;

    /// <summary>Creates the view. It is destroyed together with the run.</summary>
    public static MMGizmosView Create(MMGameLauncher launcher)
    {
        var view = new SceneObject("Gizmos", launcher.Object).Add<MMGizmosView>();
        view._launcher = launcher;
        return view;
    }

    public override void Draw(Renderer2D renderer)
    {
        if (_launcher.Run is not { } run)
            return;
        foreach (var cell in run.Level.Map.File.Coords)
            if (run.Level.Board[cell] is { IsBlock: true } or { IsPond: true })
                renderer.Draw(null, Rect.Around(cell.Center, new Vector2(0.2f)), new Rect(0, 0, 1, 1), Matrix3x2.Identity,
                    new SortKey(Layers.Default, -50), new Look(run.Level.Board[cell].IsBlock ? Block : Pond));
    }
}
