using System.Numerics;
using Kiv.Engine.Drawing;

namespace Kiv.Client.Match;

/// <summary>The shadow on the ground below a mesh, with a ring in its team's colour. It shrinks while the body rises.</summary>
internal sealed class JOVMeshShadow
{
    private readonly SceneObject _object;
    private readonly SpriteRenderer _renderer;
    private readonly SpriteRenderer _ring;
    private readonly Vector3 _position, _scale;
    private Color _team = Color.Clear;
    private float _alpha = 1;

    /// <param name="ring">Drawn for figures that belong to a team; null draws none.</param>
    public JOVMeshShadow(SceneObject mesh, Vector3 position, Vector3 scale, Sprite? ring)
    {
        (_position, _scale) = (position, scale);
        _object = new SceneObject("shadow", mesh, active: false) { Transform = { Position = position } };
        _renderer = _object.Add<SpriteRenderer>();
        _ring = new SceneObject("ring", _object).Add<SpriteRenderer>();
        _ring.Sprite = ring;
        SetAlpha(1);
        // Below all that stands in the same row.
        _renderer.DepthOffset = _ring.DepthOffset = 0.5f;
        SetSortingOrder(0);
    }

    public void SetVisible(bool visible) => _object.ActiveSelf = visible;

    public void SetSprite(Sprite? sprite) => _renderer.Sprite = sprite;

    /// <param name="color">Null for a figure without a team.</param>
    public void SetTeamColor(Color? color)
    {
        _team = color ?? Color.Clear;
        SetAlpha(_alpha);
    }

    /// <summary>It fades with its figure.</summary>
    public void SetAlpha(float alpha)
    {
        _alpha = alpha;
        _renderer.Color = Color.White.WithAlpha(alpha);
        _ring.Color = _team.WithAlpha(_team.A * alpha);
    }

    public void SetSortingOrder(int order) => _renderer.SortOrder = _ring.SortOrder = order - 1;

    /// <param name="rise">How far the body is above its resting height.</param>
    /// <param name="lift">How far the whole figure is above the ground.</param>
    public void Update(float rise, float lift)
    {
        _object.Transform.Position = _position - lift * Vector3.UnitY;
        _object.Transform.Scale = _scale * MathF.Max(1 - 0.5f * (rise + lift), 0.01f);
    }
}
