using System.Numerics;
using Kiv.Engine.Meshes;

namespace Kiv.Client.Match;

/// <summary>A piece of a figure: one on its skeleton, or a thing that hangs on one of its bones.</summary>
internal readonly record struct MeshPart(SkinnedMesh Mesh)
{
    public string? Bone { get; init; }
    public Matrix4x4 Placement { get; init; }

    /// <summary>Bones of a hanging thing that move by themselves, separated by commas, and what their names begin with on the figure.</summary>
    public string? Joints { get; init; }
    public string? Prefix { get; init; }

    public Decal? Decal { get; init; }
    public Decal? Decal2 { get; init; }
}

/// <summary>A picture on the front of a part.</summary>
/// <param name="Middle">Where its middle lies, x to the figure's right; on a hanging thing counted from where that hangs.</param>
internal sealed record Decal(string Path, Vector2 Middle, float Size);

/// <summary>
/// Parts joined to one mesh, so that each figure is drawn at one go. Figures that wear the same share it while any of them lives.
/// </summary>
internal static class JoinedMeshes
{
    private static readonly Dictionary<Key, SkinnedMesh> Joined = [];
    private static readonly Dictionary<SkinnedMesh, (Key Key, int Users)> Users = new(ReferenceEqualityComparer.Instance);

    /// <param name="team">Whose sign is printed on the clothes; other numbers print none.</param>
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

    /// <summary>Gives back what <see cref="Join"/> gave; true when nobody uses it any more.</summary>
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

    /// <summary>In the order of their numbers. A figure shows no more of them.</summary>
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

    // Loaded meshes hold the same arrays each time, so comparing parts is cheap.
    private readonly record struct Key(IReadOnlyList<MeshPart> Parts, int Team)
    {
        public bool Equals(Key other) => Team == other.Team && Parts.SequenceEqual(other.Parts);

        public override int GetHashCode() => Parts.Aggregate(Team, HashCode.Combine);
    }
}
