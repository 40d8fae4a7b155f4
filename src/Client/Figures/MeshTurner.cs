using System.Numerics;

namespace Kiv.Client.Figures;

/// <summary>
/// Turns a character while the user drags it, by one degree for each pixel. After a quick drag the character keeps spinning.
/// </summary>
internal sealed class MeshTurner
{
    /// <summary>
    /// The length of a time step in seconds. All speeds are measured in these steps, so that they don't depend on the frame rate.
    /// </summary>
    private const float Step = 1 / 60f;

    /// <summary>In pixels per step. The character only keeps spinning if the drag was at least this fast.</summary>
    private const float FlickMove = 10;

    /// <summary>If the user stops moving for so long before releasing the button, the character doesn't keep spinning.</summary>
    private const float RestSeconds = 0.06f;

    private JOVPartedMesh? _mesh;
    private double _startTime;
    private float _startX;
    private float _previousX;
    private float _spin;

    // The distances of the last frame and the one before. The last frame may contain only a part of a mouse movement, so both are used.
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

    /// <summary>Returns false if there is no character to turn.</summary>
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
