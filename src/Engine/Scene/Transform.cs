using System.Numerics;

namespace Kiv.Engine.Scene;

/// <summary>
/// The position, rotation and size of an object relative to its parent. The x axis points to the right and the y axis upwards. A smaller z
/// is in front.
/// </summary>
public sealed class Transform
{
    private readonly SceneObject _owner;
    private Vector3 _position;
    private Quaternion _rotation = Quaternion.Identity;
    private Vector3 _scale = Vector3.One;
    private Matrix4x4 _world = Matrix4x4.Identity;
    private bool _isStale = true;

    internal Transform(SceneObject owner) => _owner = owner;

    public Vector3 Position
    {
        get => _position;
        set
        {
            if (_position == value)
                return;
            _position = value;
            MarkMoved();
        }
    }

    public Quaternion Rotation
    {
        get => _rotation;
        set
        {
            _rotation = value;
            MarkMoved();
        }
    }

    public Vector3 Scale
    {
        get => _scale;
        set
        {
            if (_scale == value)
                return;
            _scale = value;
            MarkMoved();
        }
    }

    /// <summary>The rotation around the z axis in degrees, anticlockwise. Setting it removes rotations around other axes.</summary>
    public float Angle
    {
        get => float.RadiansToDegrees(2 * MathF.Atan2(_rotation.Z, _rotation.W));
        set => Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, float.DegreesToRadians(value));
    }

    /// <summary>The matrix from the object's own coordinates to the world.</summary>
    public Matrix4x4 World
    {
        get
        {
            if (!_isStale)
                return _world;
            _isStale = false;
            var local = Matrix4x4.CreateScale(_scale) * Matrix4x4.CreateFromQuaternion(_rotation);
            local.Translation = _position;
            return _world = _owner.Parent == null ? local : local * _owner.Parent.Transform.World;
        }
    }

    public Vector3 WorldPosition
    {
        get => World.Translation;
        set => Position = _owner.Parent is { } parent && Matrix4x4.Invert(parent.Transform.World, out var inverse)
            ? Vector3.Transform(value, inverse) : value;
    }

    /// <summary>
    /// A number that increases whenever the object or one of its parents moves. Code that stores something about the position can compare
    /// it to find out whether that is out of date.
    /// </summary>
    public int Version { get; private set; }

    public void SetWorld(Matrix4x4 world)
    {
        if (_owner.Parent is { } parent && Matrix4x4.Invert(parent.Transform.World, out var inverse))
            world *= inverse;
        if (!Matrix4x4.Decompose(world, out _scale, out _rotation, out _position))
            _position = world.Translation;
        MarkMoved();
    }

    internal void MarkMoved()
    {
        Version++;
        // If this transform is already out of date, so are those below it. Their versions must increase anyway, for code that compares
        // them.
        _isStale = true;
        var children = _owner.Children;
        for (var i = 0; i < children.Count; i++)
            children[i].Transform.MarkMoved();
    }
}
