using System.Numerics;
using Kiv.Engine.Meshes;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Characters.Surfaces;

namespace Kiv.Forge.Characters.Motion;

/// <summary>The skeleton of a figure as games use it: its head is a little larger than it was sculpted.</summary>
public sealed class Rig
{
    private readonly Matrix4x4[] _grown;
    private readonly MeshBone[] _bones;

    public Rig(Figure figure)
    {
        var hinges = figure.Skeleton;
        _grown = new Matrix4x4[hinges.Count];
        _bones = new MeshBone[hinges.Count];
        for (var i = 0; i < hinges.Count; i++)
        {
            var parent = hinges[i].Parent is { } bone ? (int)bone : -1;
            var own = (Bone)i == Bone.Head
                ? Matrix4x4.CreateScale(figure.HeadSize, hinges[i].Pivot)
                : parent < 0 ? Matrix4x4.Identity : _grown[parent];
            _grown[i] = own;
            _bones[i] = new(((Bone)i).ToString().ToLowerInvariant(), parent, Vector3.Transform(hinges[i].Pivot, own));
        }
    }

    public IReadOnlyList<MeshBone> Bones => _bones;

    /// <summary>For each bone, where the pose takes what was sculpted around it.</summary>
    public Matrix4x4[] Place(Pose pose)
    {
        var moves = new SkinnedPose(_bones);
        moves.Play(new MeshClip(0, false, [.. _bones.Select((bone, i) => new BoneTrack(bone.Name, [pose[(Bone)i].ToMove()]))]));
        return [.. _grown.Zip(moves.Skin, (grown, skin) => grown * skin)];
    }

    /// <summary>The point as the resting figure has it.</summary>
    public SurfacePoint Grow(in SurfacePoint point) => Move(point, _grown);

    public static SurfacePoint Move(in SurfacePoint point, Matrix4x4[] places)
    {
        var pull = point.Pull;
        var place = places[pull.A] * pull.Strength.X + places[pull.B] * pull.Strength.Y + places[pull.C] * pull.Strength.Z + places[pull.D] * pull.Strength.W;
        return point with
        {
            Position = Vector3.Transform(point.Position, place),
            Normal = Vector3.Normalize(Vector3.TransformNormal(point.Normal, place)),
        };
    }
}
