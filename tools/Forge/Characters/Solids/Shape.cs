using System.Numerics;

namespace Kiv.Forge.Characters.Solids;

/// <summary>
/// One part of a <see cref="Solid"/>. Lengths are fractions of a character's height. x points to the character's left, y up, and z forward.
/// </summary>
public abstract class Shape
{
    public required Bone Bone { get; init; }

    /// <summary>How much the seam between this shape and the earlier ones is rounded.</summary>
    public float Blend { get; init; }

    /// <summary>Whether this shape is cut out of the earlier ones instead of being added to them.</summary>
    public bool Carves { get; init; }

    /// <summary>The centre of the shape's bounding sphere.</summary>
    public abstract Vector3 Centre { get; }

    public abstract float Reach { get; }

    /// <summary>The approximate distance of the point from the surface. It is negative inside the shape.</summary>
    public abstract float Distance(Vector3 point);

    /// <summary>Rotations in degrees, applied about x, then y, then z.</summary>
    public static Matrix4x4 Turn(Vector3 degrees) =>
        Matrix4x4.CreateRotationX(float.DegreesToRadians(degrees.X))
        * Matrix4x4.CreateRotationY(float.DegreesToRadians(degrees.Y))
        * Matrix4x4.CreateRotationZ(float.DegreesToRadians(degrees.Z));

    protected static Matrix4x4 Inverse(Matrix4x4 place) =>
        Matrix4x4.Invert(place, out var inverse) ? inverse : throw new ArgumentException("A shape needs a size in every direction");
}

public sealed class Ellipsoid(Vector3 centre, Vector3 radii, Vector3 turn = default) : Shape
{
    private readonly Matrix4x4 _toLocal = Inverse(Turn(turn) * Matrix4x4.CreateTranslation(centre));
    private readonly bool _turned = turn != default;

    public override Vector3 Centre => centre;

    public override float Reach => MathF.Max(radii.X, MathF.Max(radii.Y, radii.Z));

    public override float Distance(Vector3 point)
    {
        var local = _turned ? Vector3.Transform(point, _toLocal) : point - centre;
        var unit = local / radii;
        var length = unit.Length();
        var slope = (unit / radii).Length();
        return slope > 1e-6f ? length * (length - 1) / slope : -MathF.Min(radii.X, MathF.Min(radii.Y, radii.Z));
    }
}

/// <summary>Two balls and everything between them.</summary>
public sealed class RoundCone : Shape
{
    private readonly Vector3 _from, _axis;
    private readonly float _fromRadius, _toRadius, _lengthSquared, _slant;

    public RoundCone(Vector3 from, Vector3 to, float fromRadius, float toRadius)
    {
        _from = from;
        _axis = to - from;
        _fromRadius = fromRadius;
        // With equal radii, the code below would divide by zero.
        _toRadius = MathF.Abs(fromRadius - toRadius) < 1e-4f ? fromRadius + 1e-4f : toRadius;
        _lengthSquared = _axis.LengthSquared();
        _slant = _lengthSquared - (_fromRadius - _toRadius) * (_fromRadius - _toRadius);
    }

    public override Vector3 Centre => _from + _axis / 2;

    public override float Reach => _axis.Length() / 2 + MathF.Max(_fromRadius, _toRadius);

    public override float Distance(Vector3 point)
    {
        var narrowing = _fromRadius - _toRadius;
        var inverse = 1 / _lengthSquared;
        var offset = point - _from;
        var along = Vector3.Dot(offset, _axis);
        var beyond = along - _lengthSquared;
        var aside = (offset * _lengthSquared - _axis * along).LengthSquared();
        var alongSquared = along * along * _lengthSquared;
        var beyondSquared = beyond * beyond * _lengthSquared;
        var limit = MathF.Sign(narrowing) * narrowing * narrowing * aside;
        if ((beyond > 0 ? 1 : -1) * _slant * beyondSquared > limit)
            return MathF.Sqrt(aside + beyondSquared) * inverse - _toRadius;
        if ((along > 0 ? 1 : -1) * _slant * alongSquared < limit)
            return MathF.Sqrt(aside + alongSquared) * inverse - _fromRadius;
        return (MathF.Sqrt(aside * _slant * inverse) + along * narrowing) * inverse - _fromRadius;
    }
}

/// <summary>A ring that lies flat until it is turned and stretched.</summary>
public sealed class Ring(Vector3 centre, float radius, float thickness, Vector3 turn, Vector3 stretch) : Shape
{
    private readonly Matrix4x4 _toLocal = Inverse(Matrix4x4.CreateScale(stretch) * Turn(turn) * Matrix4x4.CreateTranslation(centre));
    private readonly float _least = MathF.Min(stretch.X, MathF.Min(stretch.Y, stretch.Z));

    public override Vector3 Centre => centre;

    public override float Reach => (radius + thickness) * MathF.Max(stretch.X, MathF.Max(stretch.Y, stretch.Z));

    public override float Distance(Vector3 point)
    {
        var local = Vector3.Transform(point, _toLocal);
        var aside = MathF.Sqrt(local.X * local.X + local.Z * local.Z) - radius;
        return (MathF.Sqrt(aside * aside + local.Y * local.Y) - thickness) * _least;
    }
}

public sealed class RoundBox(Vector3 centre, Vector3 halfSize, float rounding, Vector3 turn = default) : Shape
{
    private readonly Matrix4x4 _toLocal = Inverse(Turn(turn) * Matrix4x4.CreateTranslation(centre));

    public override Vector3 Centre => centre;

    public override float Reach => halfSize.Length();

    public override float Distance(Vector3 point)
    {
        var outside = Vector3.Abs(Vector3.Transform(point, _toLocal)) - halfSize + new Vector3(rounding);
        var inner = MathF.Min(MathF.Max(outside.X, MathF.Max(outside.Y, outside.Z)), 0);
        return Vector3.Max(outside, Vector3.Zero).Length() + inner - rounding;
    }
}
