using System.Numerics;
using System.Runtime.CompilerServices;
using Kiv.Engine.Meshes;

namespace Kiv.Client.View.Mesh;

/// <summary>
/// Parts joined to one mesh, so that each figure is drawn at one go. Figures that wear the same share it while any of them lives.
/// </summary>
internal static class JoinedMeshes
{
    private static readonly ConditionalWeakTable<SkinnedMesh, Dictionary<(MeshBone, Matrix4x4), SkinnedMesh>> _hanging = [];
    private static readonly Dictionary<Key, SkinnedMesh> _joined = [];
    private static readonly Dictionary<SkinnedMesh, (Key Key, int Users)> _users = new(ReferenceEqualityComparer.Instance);

    /// <param name="team">Whose sign is printed on the clothes; other numbers print none.</param>
    public static SkinnedMesh Join(IReadOnlyList<SkinnedMesh> parts, int team)
    {
        var key = new Key(parts, team);
        if (!_joined.TryGetValue(key, out var joined))
        {
            _joined[key] = joined = SkinnedMesh.Join([.. parts]);
            foreach (ref var vertex in joined.Vertices.AsSpan())
                vertex.Uv = PictureSheet.ForTeam(vertex.Uv, team);
        }
        _users[joined] = (key, _users.GetValueOrDefault(joined).Users + 1);
        return joined;
    }

    /// <summary>Gives back what <see cref="Join"/> gave; true when nobody uses it any more.</summary>
    public static bool Release(SkinnedMesh joined)
    {
        var (key, users) = _users[joined];
        if (users > 1)
        {
            _users[joined] = (key, users - 1);
            return false;
        }
        _users.Remove(joined);
        _joined.Remove(key);
        return true;
    }

    /// <summary>A thing hanging on a bone, the same object each time.</summary>
    public static SkinnedMesh Hang(SkinnedMesh thing, MeshBone bone, Matrix4x4 placement)
    {
        var places = _hanging.GetOrCreateValue(thing);
        if (!places.TryGetValue((bone, placement), out var hanging))
            places[(bone, placement)] = hanging = thing.HangOn(bone, placement);
        return hanging;
    }

    // Loaded parts are the same objects each time, so they can be told by identity.
    private readonly record struct Key(IReadOnlyList<SkinnedMesh> Parts, int Team)
    {
        public bool Equals(Key other) => Team == other.Team && Parts.SequenceEqual(other.Parts, ReferenceEqualityComparer.Instance);

        public override int GetHashCode()
        {
            var hash = new HashCode();
            hash.Add(Team);
            foreach (var part in Parts)
                hash.Add(RuntimeHelpers.GetHashCode(part));
            return hash.ToHashCode();
        }
    }
}
