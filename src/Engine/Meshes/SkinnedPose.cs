using System.Numerics;

namespace Kiv.Engine.Meshes;

/// <summary>How a figure stands at a moment: plays clips and fades from one to the next.</summary>
public sealed class SkinnedPose
{
    private readonly IReadOnlyList<MeshBone> _bones;
    private readonly BoneMove[] _moves;
    private readonly BoneMove[] _before;
    private readonly Matrix4x4[] _places;
    private readonly BoneTrack?[] _tracks;
    private float _fadeLeft;
    private float _fadeLength;

    public SkinnedPose(IReadOnlyList<MeshBone> bones)
    {
        _bones = bones;
        _moves = new BoneMove[bones.Count];
        _before = new BoneMove[bones.Count];
        _places = new Matrix4x4[bones.Count];
        _tracks = new BoneTrack[bones.Count];
        Skin = new Matrix4x4[bones.Count];
        Array.Fill(_moves, BoneMove.None);
        PlaceBones();
    }

    /// <summary>For each bone, where it takes what rests around it. As the renderer wants it.</summary>
    public Matrix4x4[] Skin { get; }

    public MeshClip? Clip { get; private set; }

    /// <summary>Seconds since the clip began, without the rounds it has finished.</summary>
    public float Time { get; private set; }

    /// <summary>A clip that doesn't loop has come to its end and holds its last pose.</summary>
    public bool IsDone => Clip is null or { Loops: false } && Time >= (Clip?.Length ?? 0);

    /// <summary>Starts the clip at its beginning, out of the pose of this moment.</summary>
    public void Play(MeshClip clip, float fadeSeconds = 0.12f)
    {
        _moves.CopyTo(_before, 0);
        _fadeLength = _fadeLeft = Clip == null ? 0 : fadeSeconds;
        Clip = clip;
        Time = 0;
        for (var i = 0; i < _bones.Count; i++)
            _tracks[i] = clip.Tracks.FirstOrDefault(track => track.Bone == _bones[i].Name);
        Advance(0);
    }

    public void Advance(float seconds)
    {
        if (Clip == null)
            return;
        Time += seconds;
        if (Time > Clip.Length)
            Time = Clip is { Loops: true, Length: > 0 } ? Time % Clip.Length : Clip.Length;
        _fadeLeft = MathF.Max(0, _fadeLeft - seconds);

        var progress = Clip.Length > 0 ? Time / Clip.Length : 1;
        var old = _fadeLeft > 0 ? _fadeLeft / _fadeLength : 0;
        for (var i = 0; i < _moves.Length; i++)
        {
            var move = _tracks[i] is { } track ? At(track.Moves, progress) : BoneMove.None;
            _moves[i] = old > 0 ? BoneMove.Lerp(move, _before[i], old) : move;
        }
        PlaceBones();
    }

    /// <summary>From the bone's own space to that of the figure, for things that hang on it; null without such a bone.</summary>
    public Matrix4x4? PlaceOf(string bone)
    {
        for (var i = 0; i < _bones.Count; i++)
            if (_bones[i].Name == bone)
                return _places[i];
        return null;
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
            _places[i] = bone.Parent < 0 ? local : local * _places[bone.Parent];
            Skin[i] = Matrix4x4.CreateTranslation(-bone.Place) * _places[i];
        }
    }
}
