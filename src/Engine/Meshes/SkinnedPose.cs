using System.Numerics;

namespace Kiv.Engine.Meshes;

/// <summary>The current pose of a figure. It plays clips, and fades from one clip to the next.</summary>
public sealed class SkinnedPose
{
    private IReadOnlyList<MeshBone> _bones = [];
    private BoneMove[] _moves = [];
    private BoneMove[] _before = [];
    private BoneMove[] _held = [];
    private BoneTrack?[] _tracks = [];
    private float _fadeLeft;
    private float _fadeLength;

    public SkinnedPose(IReadOnlyList<MeshBone> bones) => Bones = bones;

    /// <summary>Setting other bones continues the current clip with them.</summary>
    public IReadOnlyList<MeshBone> Bones
    {
        get => _bones;
        set
        {
            _bones = value;
            _moves = new BoneMove[value.Count];
            _before = new BoneMove[value.Count];
            _tracks = new BoneTrack[value.Count];
            Places = new Matrix4x4[value.Count];
            Skin = new Matrix4x4[value.Count];
            Array.Fill(_moves, BoneMove.None);
            _held = [.. _moves];
            _fadeLeft = 0;
            FindTracks();
            Advance(0);
        }
    }

    /// <summary>For each bone, the matrix that moves vertices from the resting pose. The renderer uses these.</summary>
    public Matrix4x4[] Skin { get; private set; } = [];

    /// <summary>For each bone, the matrix from the bone's coordinates to those of the figure. Attached objects use these.</summary>
    public Matrix4x4[] Places { get; private set; } = [];

    public MeshClip? Clip { get; private set; }

    /// <summary>The seconds since the clip, or its current repetition, began.</summary>
    public float Time { get; private set; }

    /// <summary>Starts a clip from its beginning, and fades into it from the current pose.</summary>
    public void Play(MeshClip clip, float fadeSeconds = 0.12f)
    {
        _moves.CopyTo(_before, 0);
        _fadeLength = _fadeLeft = Clip == null ? 0 : fadeSeconds;
        Clip = clip;
        Time = 0;
        FindTracks();
        Advance(0);
    }

    public void Advance(float seconds)
    {
        if (Clip == null)
        {
            PlaceBones();
            return;
        }
        Time += seconds;
        if (Time > Clip.Length)
            Time = Clip is { Loops: true, Length: > 0 } ? Time % Clip.Length : Clip.Length;
        _fadeLeft = MathF.Max(0, _fadeLeft - seconds);

        var progress = Clip.Length > 0 ? Time / Clip.Length : 1;
        var old = _fadeLeft > 0 ? _fadeLeft / _fadeLength : 0;
        for (var i = 0; i < _moves.Length; i++)
        {
            var move = _tracks[i] is { } track ? At(track.Moves, progress) : _held[i];
            _moves[i] = old > 0 ? BoneMove.Lerp(move, _before[i], old) : move;
        }
        PlaceBones();
    }

    /// <summary>Sets the pose of a bone that the clip doesn't move. It is used from the next step.</summary>
    public void Hold(int bone, in BoneMove move) => _held[bone] = move;

    /// <summary>Returns the number of the bone, or -1 if there is none.</summary>
    public int Find(string bone)
    {
        for (var i = 0; i < _bones.Count; i++)
            if (_bones[i].Name == bone)
                return i;
        return -1;
    }

    private void FindTracks()
    {
        for (var i = 0; i < _bones.Count; i++)
            _tracks[i] = Clip?.Find(_bones[i].Name);
    }

    private static BoneMove At(BoneMove[] moves, float progress)
    {
        var place = progress * (moves.Length - 1);
        var first = Math.Min((int)place, moves.Length - 1);
        var next = Math.Min(first + 1, moves.Length - 1);
        return BoneMove.Lerp(moves[first], moves[next], place - first);
    }

    private void PlaceBones()
    {
        for (var i = 0; i < _bones.Count; i++)
        {
            var bone = _bones[i];
            ref var move = ref _moves[i];
            var local = Matrix4x4.CreateScale(move.Scale) * Matrix4x4.CreateFromQuaternion(move.Turn);
            local.Translation = move.Shift + bone.Place - (bone.Parent < 0 ? Vector3.Zero : _bones[bone.Parent].Place);
            Places[i] = bone.Parent < 0 ? local : local * Places[bone.Parent];
            Skin[i] = Matrix4x4.CreateTranslation(-bone.Place) * Places[i];
        }
    }
}
