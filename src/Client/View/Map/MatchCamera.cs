using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;

namespace Kiv.Client.View.Map;

/// <summary>Shows the board round one's own player.</summary>
public sealed class MatchCamera
{
    private readonly MatchView _view;

    public MatchCamera(MatchView view)
    {
        _view = view;
        Camera = new SceneObject("Camera", view.Root).Add<Camera>();
        Camera.Height = 11.25f;
        Camera.Transform.Position = new Vector3(view.Core.Width / 2f, view.Core.Height / 2f, -100);
    }

    public Camera Camera { get; }

    public void Update(float delta)
    {
        _ = _view;
    }
}
