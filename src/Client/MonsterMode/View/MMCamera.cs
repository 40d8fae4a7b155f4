using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// The camera. It follows the hero sideways, and in very high rooms also up and down. It moves away while somebody is near the upper wall,
/// shakes when the hero is hit, and zooms in for special scenes.
/// </summary>
public sealed class MMCamera
{
    private const float SmoothSeconds = 0.15f;
    private const float ShakeSeconds = 0.125f;
    private const float MinZoomRatio = 0.8f;

    /// <summary>In a room with more rows, the camera moves up and down, and shows as much of the room's edges as in one with so many.</summary>
    private const float RowsInView = 11;

    /// <summary>How fast the camera moves away and back, as the change of the ratio per second.</summary>
    private const float ZoomRate = 0.6f;

    private readonly Vector2 _room;
    private Vector2 _position;
    private Vector2 _velocity;
    private (float Power, float Left) _shake;
    private Closeup? _zoom;
    private float _zoomRatio = 1;

    public MMCamera(SceneObject parent, Vector2 room, Vector2 hero)
    {
        (Camera, _room) = (new SceneObject("MMCamera", parent).Add<Camera>(), room);
        _position = Aim(hero);
        Place(default);
    }

    public Camera Camera { get; }

    public bool IsZooming => _zoom != null;

    public float Magnification => _zoom is { } zoom
        ? zoom.From + (zoom.To - zoom.From) * JOVEasing.Filter01(zoom.Easing, MathF.Min(1, zoom.Age / zoom.Seconds)) : _zoomRatio;

    private float HalfHeight => GetGameOrthoSize(Camera.Aspect) / Magnification;

    public static float GetGameOrthoSize(float aspect) => GameHelper.GetScreenType(aspect) switch
    {
        GameHelper.EScreenType.kOver1609 or GameHelper.EScreenType.k1609 => 5.34375f,
        GameHelper.EScreenType.kFrom1610To1609 or GameHelper.EScreenType.k1610 => 5.9375f,
        _ => 19 / aspect / 2,
    };

    public void Shake(float power) => _shake = (power, ShakeSeconds);

    /// <param name="on">The point at which the camera stays; null to follow the hero.</param>
    public void Zoom(float magnification, float seconds, EJOVEasingType easing, Vector2? on = null) =>
        _zoom = new Closeup(_zoom == null ? 1 : Magnification, magnification, MathF.Max(seconds, 0.01f), easing, on);

    public void StopZoom() => _zoom = null;

    /// <param name="needsRoom">Whether the camera must move away to show the upper end of the room.</param>
    public void Update(float delta, Vector2 hero, bool needsRoom)
    {
        _zoom?.Age += delta;
        if (_zoom == null)
            _zoomRatio += Math.Clamp((needsRoom ? MinZoomRatio : 1) - _zoomRatio, -ZoomRate * delta, ZoomRate * delta);
        var target = _zoom == null ? Aim(hero) : (_zoom.On ?? hero) + new Vector2(0, 0.1f);
        if (delta == 0 || _zoom?.On != null)
            _position = target;
        else
            Follow(target, delta);
        // Only a zoom changes the height slowly.
        if (_zoom == null)
            _position.Y = Aim(hero).Y;
        _shake.Left -= delta;
        var shakes = _shake.Left > 0 && delta > 0 && _zoom?.On == null;
        Place(shakes ? MMMath.FromAngle(360 * GlobalRandom.Source.NextSingle()) * GlobalRandom.Source.NextSingle() * _shake.Power : default);
    }

    private Vector2 Aim(Vector2 hero) =>
        new(hero.X, _room.Y > RowsInView ? Math.Clamp(hero.Y, RowsInView / 2, _room.Y - RowsInView / 2) : _room.Y / 2);

    /// <summary>Moves the camera to the target like a critically damped spring.</summary>
    private void Follow(Vector2 target, float delta)
    {
        const float Stiffness = 2 / SmoothSeconds;
        var (offset, fading) = (_position - target, MathF.Exp(-Stiffness * delta));
        var pull = (_velocity + Stiffness * offset) * delta;
        (_position, _velocity) = (target + (offset + pull) * fading, (_velocity - Stiffness * pull) * fading);
    }

    private void Place(Vector2 shake) => (Camera.Height, Camera.Transform.Position) = (2 * HalfHeight, new Vector3(_position + shake, -100));

    private sealed record Closeup(float From, float To, float Seconds, EJOVEasingType Easing, Vector2? On)
    {
        public float Age { get; set; }
    }
}
