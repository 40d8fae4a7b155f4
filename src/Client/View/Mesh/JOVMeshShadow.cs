using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;

namespace Kiv.Client.View.Mesh;

/// <summary>The shadow on the ground below a mesh. It shrinks while the body rises.</summary>
internal sealed class JOVMeshShadow
{
    private readonly SceneObject _object;
    private readonly SpriteRenderer _renderer;
    private readonly Vector3 _scale;

    public JOVMeshShadow(SceneObject mesh, Vector3 position, Vector3 scale)
    {
        _scale = scale;
        _object = new SceneObject("shadow", mesh, active: false) { Transform = { Position = position } };
        _renderer = _object.Add<SpriteRenderer>();
        // Below all that stands in the same row.
        _renderer.DepthOffset = 0.5f;
        SetSortingOrder(0);
    }

    public void SetVisible(bool visible) => _object.ActiveSelf = visible;

    public void SetSprite(Sprite? sprite) => _renderer.Sprite = sprite;

    public void SetSortingOrder(int order) => _renderer.SortOrder = order - 1;

    /// <param name="rise">How far the body is above its resting height.</param>
    public void Update(float rise) => _object.Transform.Scale = _scale * MathF.Max(1 - 0.5f * rise, 0.01f);
}
