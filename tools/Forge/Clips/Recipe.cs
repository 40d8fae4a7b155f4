using System.Numerics;
using Kiv.Engine.Meshes;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Clips;

/// <summary>A movement. The function returns the pose at each second.</summary>
public sealed record Recipe(string Name, float Length, bool Loops, Func<float, Pose> At)
{
    private const float PosesPerSecond = 30;

    /// <summary>How many seconds later hair, ears and tail follow the body.</summary>
    private const float Lag = 0.06f;

    /// <summary>Creates a movement through these poses. Each one is reached smoothly at its time.</summary>
    public static Recipe Through(string name, bool loops, params (float Time, Pose Pose)[] keys) =>
        new(name, keys[^1].Time, loops, time =>
        {
            var next = Array.FindIndex(keys, key => key.Time >= time);
            if (next <= 0)
                return keys[next < 0 ? ^1 : 0].Pose;
            var (from, to) = (keys[next - 1], keys[next]);
            return Pose.Lerp(from.Pose, to.Pose, Step(from.Time, to.Time, time));
        });

    /// <summary>Returns the same movement with an addition to each pose.</summary>
    public Recipe With(Func<Pose, float, Pose> add) => this with { At = time => add(At(time).Copy(), time) };

    public Pose PoseAt(float time)
    {
        var pose = At(time).Copy();
        // Loose parts stay behind when the body rises, and swing on when it lands.
        var rise = (Height(time) - Height(time - Lag)) / Lag;
        var swing = Math.Clamp(rise * 28, -26, 26);
        return pose
            .Turn(Bone.Hair, -swing * 0.35f).Stretch(Bone.Hair, 1, 1 - swing * 0.004f, 1)
            .Turn(Bone.Tail, swing * 0.8f)
            .Turn(Bone.EarLeft, 0, 0, -swing * 0.7f).Turn(Bone.EarRight, 0, 0, swing * 0.7f);
    }

    public MeshClip ToClip()
    {
        var steps = Math.Max(1, (int)MathF.Ceiling(Length * PosesPerSecond));
        var poses = Enumerable.Range(0, steps + 1).Select(i => PoseAt(i * Length / steps)).ToList();
        var tracks = from bone in Enum.GetValues<Bone>()
                     where poses.Exists(pose => pose[bone] != Bend.None)
                     select new BoneTrack(Rig.NameOf(bone), [.. poses.Select(pose => ForGame(pose[bone].ToMove()))]);
        return new(Length, Loops, [.. tracks, new BoneTrack("hand_l", [.. poses.Select(pose => ForGame(HoldAway(pose)))])]);
    }

    /// <summary>Turns the left hand back while the arm is raised. The thing in it would otherwise lean into the head.</summary>
    private static BoneMove HoldAway(Pose pose)
    {
        var (arm, forearm) = (pose[Bone.ArmLeft].Turn, pose[Bone.ForearmLeft].Turn);
        var both = arm + forearm;
        var wanted = Shape.Turn(new(both.X, 0, MathF.Min(0, both.Z)));
        var turn = wanted * Matrix4x4.Transpose(Shape.Turn(forearm) * Shape.Turn(arm));
        return BoneMove.None with { Turn = Quaternion.CreateFromRotationMatrix(turn) };
    }

    // The game's z axis points away from the viewer, so left and right are swapped there.
    private static BoneMove ForGame(BoneMove move) => move with
    {
        Shift = move.Shift with { X = -move.Shift.X },
        Turn = new(move.Turn.X, -move.Turn.Y, -move.Turn.Z, move.Turn.W),
    };

    private float Height(float time)
    {
        if (Loops)
            time = (time % Length + Length) % Length;
        var root = At(Math.Clamp(time, 0, Length))[Bone.Root];
        return root.Shift.Y + root.Scale.Y * 0.5f;
    }
}
