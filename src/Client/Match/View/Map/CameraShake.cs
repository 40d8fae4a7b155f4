using System.Numerics;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>Shakes the camera for a moment. A new shake replaces the current one.</summary>
internal sealed class CameraShake
{
    private readonly Random _random = new(1);
    private float _left;
    private float _power;
    private Vector2 _ways;

    /// <summary>Returns the axes on which this type of shake moves the camera; zero if it doesn't move.</summary>
    public static Vector2 Ways(ECameraShakeType type, EDirectionType direction) => type switch
    {
        ECameraShakeType.kAllDirection => Vector2.One,
        ECameraShakeType.kVertical => Vector2.UnitY,
        ECameraShakeType.kHorizontal => Vector2.UnitX,
        ECameraShakeType.kPlayerDirection when direction.IsHorizontal() => Vector2.UnitX,
        ECameraShakeType.kPlayerDirection when direction.IsVertical() => Vector2.UnitY,
        ECameraShakeType.kPlayerDirection => Vector2.One,
        _ => Vector2.Zero,
    };

    public void Start(float seconds, float power, Vector2 ways)
    {
        if (seconds > 0 && power > 0 && ways != Vector2.Zero)
            (_left, _power, _ways) = (seconds, power, ways);
    }

    public void Stop() => _left = 0;

    public Vector2 Update(float delta)
    {
        if (_left <= 0)
            return Vector2.Zero;
        _left -= delta;
        var (sin, cos) = MathF.SinCos(_random.NextSingle() * MathF.Tau);
        return new Vector2(cos, sin) * _random.NextSingle() * _power * _ways;
    }
}
