using System.Numerics;
using Kiv.Engine.Drawing;

namespace Kiv.Client.Figures;

/// <summary>The shadow below a mesh, with a ring in the colour of the team. It gets smaller while the body is in the air.</summary>
internal sealed class JOVMeshShadow
{
    private readonly SceneObject _object;
    private readonly SpriteRenderer _renderer;
    private readonly SpriteRenderer _ring;
    private readonly Vector3 _position, _scale;
    private Color _team = Color.Clear;
    private float _alpha = 1;

    /// <param name="ring">The picture of the ring around characters that belong to a team. Null for no ring.</param>
    public JOVMeshShadow(SceneObject mesh, Vector3 position, Vector3 scale, Sprite? ring)
    {
        (_position, _scale) = (position, scale);
        _object = new SceneObject("shadow", mesh, active: false) { Transform = { Position = position } };
        _renderer = _object.Add<SpriteRenderer>();
        _ring = new SceneObject("ring", _object).Add<SpriteRenderer>();
        _ring.Sprite = ring;
        SetAlpha(1);
        // Moves the shadow behind everything else in the same row.
        _renderer.DepthOffset = _ring.DepthOffset = 0.5f;
        SetSortingOrder(0);
    }

    public void SetVisible(bool visible) => _object.ActiveSelf = visible;

    public void SetSprite(Sprite? sprite) => _renderer.Sprite = sprite;

    /// <param name="color">Null for a character without a team.</param>
    public void SetTeamColor(Color? color)
    {
        _team = color ?? Color.Clear;
        SetAlpha(_alpha);
    }

    /// <summary>Sets the opacity of the shadow, which fades together with its character.</summary>
    public void SetAlpha(float alpha)
    {
        _alpha = alpha;
        _renderer.Color = Color.White.WithAlpha(alpha);
        _ring.Color = _team.WithAlpha(_team.A * alpha);
    }

    public void SetSortingOrder(int order) => _renderer.SortOrder = _ring.SortOrder = order - 1;

    /// <param name="rise">How far the body is above its normal height.</param>
    /// <param name="lift">How far the whole character is above the ground.</param>
    /// <param name="way">How far the body has moved over the ground. The shadow stays below it.</param>
    public void Update(float rise, float lift, Vector2 way)
    {
        _object.Transform.Position = _position + new Vector3(way.X, way.Y - lift, 0);
        var size = 1 - 0.5f * (rise + lift);
        _object.Transform.Scale = _scale * (size < 0 ? 0.01f : size);
    }
}
