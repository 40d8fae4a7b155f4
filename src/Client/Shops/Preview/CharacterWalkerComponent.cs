using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Shops;

/// <summary>
/// Lets the character below this element walk around a small oval. They walk to the oval in one second, go around it several times, and
/// walk back in one second.
/// </summary>
[TemplateKind("walker")]
public sealed class CharacterWalkerComponent : Component, IUpdate
{
    private const float RoundtripTimeInSec = 2, WayTime = 1;

    private JOVMeshCharacter? _figure;
    private Vector2 _start;
    private float _time, _circleTime;

    /// <summary>Half the width and half the height of the oval.</summary>
    [Authored]
    public Vector2 Radius { get; set; } = new(48, 9);

    public bool IsWalking => _figure != null;

    private UiRect Place => Object.Get<UiRect>()!;

    public void LetCircularWalking(JOVMeshCharacter figure, int rounds)
    {
        _figure = figure;
        _start = Place.AnchoredPosition;
        _time = 0;
        _circleTime = rounds * RoundtripTimeInSec;
        figure.PlayAnimation(JOVMeshCharacter.EState.kWalk);
    }

    public void LetBackToStartingPositionImmediately()
    {
        if (_figure == null)
            return;
        Place.AnchoredPosition = _start;
        if (_figure.IsAlive())
        {
            _figure.SetCharacterRotation(Heading(-Vector2.UnitY));
            _figure.PlayAnimation(JOVMeshCharacter.EState.kStand);
        }

        _figure = null;
    }

    public void Update()
    {
        if (_figure == null)
            return;
        if (!_figure.IsAlive() || (_time += Host.Clock.Delta) >= 2 * WayTime + _circleTime)
        {
            LetBackToStartingPositionImmediately();
            return;
        }

        // The character looks at a point a little ahead on the oval.
        Place.AnchoredPosition = _start + PointAt(_time) * Radius;
        if (_time < WayTime + _circleTime)
            _figure.SetCharacterRotation(Heading(PointAt(Math.Min(_time + 0.3f, WayTime + _circleTime + 0.01f)) - PointAt(_time)));
        else
            _figure.SetCharacterRotation(Heading(-Vector2.UnitY));
    }

    private static Quaternion Heading(Vector2 way) => Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.Atan2(way.X, way.Y));

    /// <summary>
    /// The position at a time, on a circle with the radius 1. The character enters and leaves the circle at its lowest point.
    /// </summary>
    private Vector2 PointAt(float time)
    {
        var (sin, cos) = MathF.SinCos(Math.Clamp(time - WayTime, 0, _circleTime) / RoundtripTimeInSec * MathF.Tau);
        return new Vector2(sin, -cos) * Math.Clamp(Math.Min(time, 2 * WayTime + _circleTime - time) / WayTime, 0, 1);
    }
}
