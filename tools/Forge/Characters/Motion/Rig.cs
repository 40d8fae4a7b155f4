using System.Numerics;
using Kiv.Engine.Meshes;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Characters.Surfaces;

namespace Kiv.Forge.Characters.Motion;

/// <summary>The skeleton of a figure as the game uses it. The head is a little larger than in the sculpted figure.</summary>
public sealed class Rig
{
    private readonly Matrix4x4[] _grown;
    private readonly List<MeshBone> _bones = [];

    /// <param name="seat">The place for the origin of a rider, if the figure carries one.</param>
    /// <param name="face">Gives the height of the eyes.</param>
    public Rig(Figure figure, FaceStyle? face = null, Vector3? seat = null)
    {
        var hinges = figure.Skeleton;
        _grown = new Matrix4x4[hinges.Count];
        for (var i = 0; i < hinges.Count; i++)
        {
            var parent = hinges[i].Parent is { } bone ? (int)bone : -1;
            var own = (Bone)i == Bone.Head
                ? Matrix4x4.CreateScale(figure.HeadSize, hinges[i].Pivot)
                : parent < 0 ? Matrix4x4.Identity : _grown[parent];
            _grown[i] = own;
            _bones.Add(new(NameOf((Bone)i), parent, Vector3.Transform(hinges[i].Pivot, own)));
        }
        AddMounts(figure, face?.EyePlace.Y ?? 128);
        if (seat is { } place)
            _bones.Add(new("dummy_seat", (int)Bone.Pelvis, place));
    }

    public IReadOnlyList<MeshBone> Bones => _bones;

    public static string NameOf(Bone bone) => bone.ToString().ToLowerInvariant();

    /// <summary>For each bone: the transformation from the sculpted figure to the pose.</summary>
    public Matrix4x4[] Place(Pose pose)
    {
        var moves = new SkinnedPose(_bones);
        moves.Play(new MeshClip(0, false, [.. _bones.Take(_grown.Length).Select((bone, i) => new BoneTrack(bone.Name, [pose[(Bone)i].ToMove()]))]));
        return [.. _grown.Zip(moves.Skin, (grown, skin) => grown * skin)];
    }

    /// <summary>Moves a point from the sculpted figure to the resting figure with its larger head.</summary>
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

    /// <summary>Adds bones that move no vertices. Hats, glasses, wings, weapons and effects are attached to them.</summary>
    private void AddMounts(Figure figure, float eyes)
    {
        void Add(string name, Bone parent, Vector3 place) => _bones.Add(new(name, (int)parent, Vector3.Transform(place, _grown[(int)parent])));

        // Goes from a point in one direction, and returns the first place inside one of these bones' solids.
        Vector3 Meet(Vector3 from, Vector3 direction, params Bone[] bones)
        {
            var solids = figure.Solids.Where(solid => bones.Contains(solid.IsHeadwear ? Bone.Hair : solid.Shapes[0].Bone)).ToList();
            for (var way = 0f; way < 1; way += 0.005f)
                if (solids.Exists(solid => solid.Distance(from + direction * way) < 0))
                    return from + direction * way;
            return from;
        }
        var chest = figure.Skeleton[(int)Bone.Chest].Pivot;
        var crown = Meet(new(0, 1.3f, -0.01f), -Vector3.UnitY, Bone.Head);
        var brow = figure.Face.Centre.Y + figure.Face.HalfSize * (1 - eyes / 128);
        var tip = Meet(new(0, 1.3f, -0.01f), -Vector3.UnitY, Bone.Head, Bone.Hair);
        Add("shadow", Bone.Root, Vector3.Zero);
        Add("fx_ground", Bone.Root, Vector3.Zero);
        Add("shot", Bone.Root, new(0, 0.4f, 0.3f));
        Add("fx_body", Bone.Chest, chest);
        Add("back", Bone.Chest, Meet(new(0, chest.Y + 0.05f, -0.6f), Vector3.UnitZ, Bone.Chest, Bone.Pelvis));
        Add("hand_l", Bone.ForearmLeft, figure.Skeleton[(int)Bone.ForearmLeft].Pivot + new Vector3(0.05f, -0.07f, 0.02f));
        Add("hand_r", Bone.ForearmRight, figure.Skeleton[(int)Bone.ForearmRight].Pivot + new Vector3(-0.05f, -0.07f, 0.02f));
        Add("face", Bone.Head, Meet(new(0.1f, brow, 0.6f), -Vector3.UnitZ, Bone.Head) with { X = 0 });
        Add("head_top", Bone.Head, crown);
        Add("head_tip", Bone.Head, tip);
        Add("fx_head", Bone.Head, tip + new Vector3(0, 0.1f, 0));
    }
}
