/*
 * Describes a pose as one Bend per bone, kept in an array that is indexed by the bone's number.
 * Turn, Shift and Stretch add to what is already there, change the pose itself and return it, so
 * calls can be chained. Copy, Lerp and Mirror return a new pose instead. A pose that is shared
 * must therefore pass through one of these before it is changed.
 */
using System.Numerics;
using Kiv.Engine.Meshes;
using Kiv.Forge.Characters.Solids;

namespace Kiv.Forge.Characters.Motion;

/// <summary>How a pose moves one bone. Turns are in degrees, about x, then y, then z.</summary>
public readonly record struct Bend(Vector3 Shift, Vector3 Turn, Vector3 Scale)
{
    public static readonly Bend None = new(Vector3.Zero, Vector3.Zero, Vector3.One);

    /// <summary>
    /// Blends the three angles separately instead of taking the shortest way round, so from 0 to
    /// 360 degrees passes through 180.
    /// </summary>
    public static Bend Lerp(in Bend from, in Bend to, float share) =>
        new(Vector3.Lerp(from.Shift, to.Shift, share), Vector3.Lerp(from.Turn, to.Turn, share), Vector3.Lerp(from.Scale, to.Scale, share));

    public BoneMove ToMove() => new(Shift, Quaternion.CreateFromRotationMatrix(Shape.Turn(Turn)), Scale);
}

/// <summary>A pose of any figure, relative to its rest pose.</summary>
public sealed class Pose
{
    /// <summary>
    /// Serves as the array's length, so the values of Bone must run from 0 without gaps.
    /// </summary>
    private static readonly int Count = Enum.GetValues<Bone>().Length;
    private readonly Bend[] _bends = [.. Enumerable.Repeat(Bend.None, Count)];

    public Bend this[Bone bone] => _bends[(int)bone];

    /// <summary>Turns the bone by this many degrees more.</summary>
    public Pose Turn(Bone bone, float x, float y = 0, float z = 0)
    {
        _bends[(int)bone] = this[bone] with { Turn = this[bone].Turn + new Vector3(x, y, z) };
        return this;
    }

    public Pose Shift(Bone bone, float x, float y, float z = 0)
    {
        _bends[(int)bone] = this[bone] with { Shift = this[bone].Shift + new Vector3(x, y, z) };
        return this;
    }

    public Pose Stretch(Bone bone, float x, float y, float z)
    {
        // Scales multiply, while turns and shifts add up: stretching twice by 0.5 leaves 0.25.
        _bends[(int)bone] = this[bone] with { Scale = this[bone].Scale * new Vector3(x, y, z) };
        return this;
    }

    public Pose Stretch(Bone bone, float all) => Stretch(bone, all, all, all);

    /// <summary>Makes the figure flatter and wider below 1, or taller and slimmer above 1.</summary>
    public Pose Squash(float height) => Stretch(Bone.Root, 1 / MathF.Sqrt(height), height, 1 / MathF.Sqrt(height));

    /// <summary>
    /// A blend with share 0 yields the same values in an array of its own.
    /// </summary>
    public Pose Copy() => Lerp(this, this, 0);

    public static Pose Lerp(Pose from, Pose to, float share)
    {
        var pose = new Pose();
        for (var i = 0; i < Count; i++)
            pose._bends[i] = Bend.Lerp(from._bends[i], to._bends[i], share);
        return pose;
    }

    /// <summary>The pose with left and right swapped.</summary>
    public Pose Mirror()
    {
        var pose = new Pose();
        foreach (var bone in Enum.GetValues<Bone>())
        {
            var bend = this[bone];
            // Mirroring across the plane x = 0 flips the sideways shift and the turns about y and
            // z, but keeps those about x. A left arm turned by (10, 20, 30) becomes a right arm
            // turned by (10, -20, -30).
            pose._bends[(int)Other(bone)] = new(bend.Shift * new Vector3(-1, 1, 1), bend.Turn * new Vector3(1, -1, -1), bend.Scale);
        }
        return pose;
    }

    /// <summary>
    /// Bones that are not listed lie in the middle and keep their place. A new pair of bones must
    /// be added here in both directions, or Mirror leaves it unswapped.
    /// </summary>
    private static Bone Other(Bone bone) => bone switch
    {
        Bone.ArmLeft => Bone.ArmRight,
        Bone.ArmRight => Bone.ArmLeft,
        Bone.ForearmLeft => Bone.ForearmRight,
        Bone.ForearmRight => Bone.ForearmLeft,
        Bone.LegLeft => Bone.LegRight,
        Bone.LegRight => Bone.LegLeft,
        Bone.ShinLeft => Bone.ShinRight,
        Bone.ShinRight => Bone.ShinLeft,
        Bone.EarLeft => Bone.EarRight,
        Bone.EarRight => Bone.EarLeft,
        _ => bone,
    };
}
