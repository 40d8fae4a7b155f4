using System.Numerics;
using Kiv.Engine.Meshes;

namespace Kiv.Client.Figures;

/// <summary>One part of a mesh. It either belongs to the skeleton or is attached to one of the bones.</summary>
internal readonly record struct MeshPart(SkinnedMesh Mesh)
{
    public string? Bone { get; init; }
    public Matrix4x4 Placement { get; init; }

    /// <summary>
    /// The bones of an attached part that move by themselves, separated by commas, and the prefix that their names get in the joined mesh.
    /// </summary>
    public string? Joints { get; init; }
    public string? Prefix { get; init; }

    public Decal? Decal { get; init; }
    public Decal? Decal2 { get; init; }
}

/// <summary>A picture that is printed on the front of a part.</summary>
/// <param name="Middle">The centre of the picture. The x axis points to the character's right. For an attached part, the position is
/// relative to that part.</param>
internal sealed record Decal(string Path, Vector2 Middle, float Size);

/// <summary>
/// Joins the parts of a character to one mesh, which can be drawn in one step. Characters with the same clothes share this mesh. It is
/// released when the last of them is destroyed.
/// </summary>
internal static class JoinedMeshes
{
    private static readonly Dictionary<Key, SkinnedMesh> Joined = [];
    private static readonly Dictionary<SkinnedMesh, (Key Key, int Users)> Users = new(ReferenceEqualityComparer.Instance);

    /// <param name="team">The team whose sign is printed on the clothes. An unknown number prints no sign.</param>
    public static SkinnedMesh Join(IReadOnlyList<MeshPart> parts, int team)
    {
        var key = new Key(parts, team);
        if (!Joined.TryGetValue(key, out var joined))
        {
            Joined[key] = joined = Join(parts);
            foreach (ref var vertex in joined.Vertices.AsSpan())
                vertex.Uv = PictureSheet.ForTeam(vertex.Uv, team);
        }
        Users[joined] = (key, Users.GetValueOrDefault(joined).Users + 1);
        return joined;
    }

    /// <summary>Releases a mesh that <see cref="Join"/> has returned. Returns true if no other character uses it any more.</summary>
    public static bool Release(SkinnedMesh joined)
    {
        var (key, users) = Users[joined];
        if (users > 1)
        {
            Users[joined] = (key, users - 1);
            return false;
        }
        Users.Remove(joined);
        Joined.Remove(key);
        return true;
    }

    /// <summary>
    /// Returns the pictures that are printed on the parts, in the order of their numbers. A mesh can only have a limited number of them.
    /// </summary>
    public static IReadOnlyList<Decal> DecalsOf(IEnumerable<MeshPart> parts) =>
        [.. parts.SelectMany(static part => new[] { part.Decal, part.Decal2 }).OfType<Decal>().Distinct().Take(DecalPrint.Most)];

    private static SkinnedMesh Join(IReadOnlyList<MeshPart> parts)
    {
        if (DecalsOf(parts) is { Count: > 0 } decals)
            parts = [.. parts.Select(part => part with { Mesh = Print(part, decals) })];
        var figure = SkinnedMesh.Join([.. parts.Where(part => part.Bone == null).Select(part => part.Mesh)]);
        var hanging = from part in parts
                      join bone in figure.Bones on part.Bone equals bone.Name
                      select part.Mesh.HangOn(bone, part.Placement, part.Joints?.Split(',') ?? [], part.Prefix);
        return hanging.ToList() is { Count: > 0 } things ? SkinnedMesh.Join([figure, .. things]) : figure;
    }

    private static SkinnedMesh Print(MeshPart part, IReadOnlyList<Decal> decals)
    {
        var mesh = part.Mesh;
        foreach (var (i, decal) in decals.Index())
            if (decal == part.Decal || decal == part.Decal2)
                mesh = DecalPrint.On(mesh, i, decal.Middle, decal.Size);
        return mesh;
    }

    // Loading the same part again returns the same arrays, so comparing parts is fast.
    private readonly record struct Key(IReadOnlyList<MeshPart> Parts, int Team)
    {
        public bool Equals(Key other) => Team == other.Team && Parts.SequenceEqual(other.Parts);

        public override int GetHashCode() => Parts.Aggregate(Team, HashCode.Combine);
    }
}
