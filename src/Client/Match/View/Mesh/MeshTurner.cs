using System.Numerics;

namespace Kiv.Client.Match;

/// <summary>Turns a figure by a drag, a degree for each pixel; a quick end lets it spin on.</summary>
internal sealed class MeshTurner
{
    /// <summary>Moves and spins are measured by this, so that they are alike on slow and fast screens.</summary>
    private const float Step = 1 / 60f;

    /// <summary>Pixels in a step; a slower drag is no flick.</summary>
    private const float FlickMove = 10;

    /// <summary>A player who rests so long before letting go doesn't flick either.</summary>
    private const float RestSeconds = 0.06f;

    private JOVPartedMesh? _mesh;
    private double _startTime;
    private float _startX;
    private float _previousX;
    private float _spin;

    // A mouse may tell of many small moves within a frame. The last frame may have seen only a part of one, so the one before counts as well.
    private double _movedAt;
    private float _move;
    private float _moveBefore;

    private static double Now => Host.Current.Clock.UnscaledTime;

    private static float Steps => Host.Current.Clock.UnscaledDelta / Step;

    public void Begin(JOVPartedMesh? mesh, float x)
    {
        _mesh = mesh;
        _startTime = Now;
        _startX = x;
        _previousX = x;
        (_move, _moveBefore, _spin) = (0, 0, 0);
    }

    /// <summary>False when there is no figure to turn.</summary>
    public bool Drag(float x)
    {
        if (!_mesh.IsAlive())
            return false;
        if (Now != _movedAt)
            (_moveBefore, _move, _movedAt) = (_move, 0, Now);
        _move += x - _previousX;
        Turn(_mesh, x - _previousX);
        _previousX = x;
        return true;
    }

    public void End(float x)
    {
        if (MathF.Max(MathF.Abs(_move), MathF.Abs(_moveBefore)) > FlickMove * Steps && Now - _movedAt < RestSeconds)
            _spin = (x - _startX) * 10 / (float)Math.Max(1, (Now - _startTime) * 1000);
    }

    public void Reset() => (_mesh, _spin) = (null, 0);

    public void Update()
    {
        if (MathF.Abs(_spin) <= 1 || !_mesh.IsAlive())
            return;
        Turn(_mesh, _spin * Steps);
        _spin *= MathF.Pow(0.9f, Steps);
    }

    public static void Turn(JOVPartedMesh mesh, float degrees) => mesh.SetCharacterRotation(
        Quaternion.Concatenate(mesh.GetCharacterRotation(), Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(-degrees))));
}
