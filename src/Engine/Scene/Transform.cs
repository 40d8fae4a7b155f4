using System.Numerics;

namespace Kiv.Engine.Scene;

/// <summary>Place, turn and size of an object relative to its parent. x right, y up, smaller z in front.</summary>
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

    /// <summary>Turn about the z axis in degrees, counter-clockwise. Setting it drops turns about other axes.</summary>
    public float Angle
    {
        get => float.RadiansToDegrees(2 * MathF.Atan2(_rotation.Z, _rotation.W));
        set => Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, float.DegreesToRadians(value));
    }

    /// <summary>From the object's own space to the world's.</summary>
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

    /// <summary>Rises whenever the object or one above it moves, so that drawn copies know when they are stale.</summary>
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
        // Below a stale transform everything is stale already, but versions must rise for those who watch them.
        _isStale = true;
        var children = _owner.Children;
        for (var i = 0; i < children.Count; i++)
            children[i].Transform.MarkMoved();
    }
}
