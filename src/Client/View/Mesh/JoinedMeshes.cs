using Kiv.Engine.Meshes;

namespace Kiv.Client.View.Mesh;

/// <summary>
/// Parts joined to one mesh, so that each figure is drawn at one go. Figures that wear the same share it.
/// </summary>
internal static class JoinedMeshes
{
    private static readonly Dictionary<Key, WeakReference<SkinnedMesh>> _known = [];

    public static SkinnedMesh Join(IReadOnlyList<SkinnedMesh> parts)
    {
        var key = new Key(parts);
        if (_known.TryGetValue(key, out var known) && known.TryGetTarget(out var joined))
            return joined;
        joined = SkinnedMesh.Join([.. parts]);
        _known[key] = new(joined);
        return joined;
    }

    // Loaded parts are the same objects each time, so they can be told by identity.
    private readonly record struct Key(IReadOnlyList<SkinnedMesh> Parts)
    {
        public bool Equals(Key other) => Parts.SequenceEqual(other.Parts, ReferenceEqualityComparer.Instance);

        public override int GetHashCode()
        {
            var hash = new HashCode();
            foreach (var part in Parts)
                hash.Add(System.Runtime.CompilerServices.RuntimeHelpers.GetHashCode(part));
            return hash.ToHashCode();
        }
    }
}
