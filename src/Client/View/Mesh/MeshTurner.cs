using System.Numerics;
using Kiv.Engine.Scene;

namespace Kiv.Client.View.Mesh;

/// <summary>Turns a figure by a drag, a degree for each pixel; a quick end lets it spin on.</summary>
internal sealed class MeshTurner
{
    /// <summary>Pixels that the last move must exceed to count as a flick.</summary>
    private const float FlickMove = 10;

    private JOVPartedMesh? _mesh;
    private double _startTime;
    private float _startX;
    private float _previousX;
    private float _lastMove;
    private float _spin;

    private static double Now => Host.Current.Clock.UnscaledTime;

    public void Begin(JOVPartedMesh? mesh, float x)
    {
        _mesh = mesh;
        _startTime = Now;
        _startX = x;
        _previousX = x;
        _lastMove = 0;
        _spin = 0;
    }

    /// <summary>False when there is no figure to turn.</summary>
    public bool Drag(float x)
    {
        if (!_mesh.IsAlive())
            return false;
        (_lastMove, _previousX) = (x - _previousX, x);
        Turn(_mesh, _lastMove);
        return true;
    }

    public void End(float x)
    {
        if (MathF.Abs(_lastMove) > FlickMove)
            _spin = (x - _startX) * 10 / (float)Math.Max(1, (Now - _startTime) * 1000);
    }

    public void Reset() => (_mesh, _spin) = (null, 0);

    public void Update()
    {
        if (MathF.Abs(_spin) <= 1 || !_mesh.IsAlive())
            return;
        Turn(_mesh, _spin);
        _spin *= 0.9f;
    }

    public static void Turn(JOVPartedMesh mesh, float degrees) => mesh.SetCharacterRotation(
        Quaternion.Concatenate(mesh.GetCharacterRotation(), Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(-degrees))));
}
