using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;
using Kiv.Engine.Platform;

namespace Kiv.Engine.Meshes;

/// <summary>
/// A bone in the resting pose, in which no bone is rotated. Parents come before their children. A parent of -1 means none.
/// </summary>
/// <param name="Place">The point around which the bone turns, counted from the mesh's origin between the feet.</param>
public sealed record MeshBone(string Name, int Parent, Vector3 Place);

/// <summary>
/// A mesh whose colours and light are stored in its vertices, and the bones that move it. The alpha of a vertex colour is the proportion of
/// the team's colour. Where that is 1, the vertex contains only the light, as a grey. The texture is drawn over both, and contains the
/// face.
/// </summary>
public sealed record SkinnedMesh(IReadOnlyList<MeshBone> Bones, MeshVertex[] Vertices, int[] Indices)
{
    /// <summary>The extension of mesh files.</summary>
    public const string Extension = ".mesh";

    private const int Format = 0x314D_564B; // "KVM1"

    /// <summary>
    /// Joins several parts into one mesh. Bones with the same name become one bone. Its position comes from the first part that it moves. A
    /// bone that moves nothing uses the part of its parent. So a narrow suit fits under a wide head, and attached objects are in the right
    /// place.
    /// </summary>
    public static SkinnedMesh Join(params ReadOnlySpan<SkinnedMesh> parts)
    {
        var bones = new List<MeshBone>(parts[0].Bones);
        var owners = new SkinnedMesh?[byte.MaxValue + 1];
        var (vertexCount, indexCount) = (0, 0);
        foreach (var part in parts)
        {
            vertexCount += part.Vertices.Length;
            indexCount += part.Indices.Length;
        }
        var (vertices, indices) = (new MeshVertex[vertexCount], new int[indexCount]);
        var (nextVertex, nextIndex) = (0, 0);
        foreach (var part in parts)
        {
            var numbers = part.Bones.Select(bone => NumberOf(bone, part.Bones, bones)).ToArray();
            foreach (var index in part.Indices)
                indices[nextIndex++] = index + nextVertex;
            foreach (var vertex in part.Vertices)
            {
                vertices[nextVertex++] = vertex with { Bones = Renumber(vertex.Bones, numbers) };
                owners[numbers[vertex.Bones & 255]] ??= part;
            }
        }
        for (var i = 0; i < bones.Count; i++)
        {
            owners[i] ??= bones[i].Parent < 0 ? null : owners[bones[i].Parent];
            if (owners[i]?.Bones.FirstOrDefault(bone => bone.Name == bones[i].Name) is { } own)
                bones[i] = bones[i] with { Place = own.Place };
        }
        return new SkinnedMesh(bones, vertices, indices);
    }

    /// <summary>Attaches this mesh to a bone of a figure. Join the result with the figure's mesh.</summary>
    /// <param name="placement">The position and rotation relative to the bone.</param>
    /// <param name="joints">The names of this mesh's bones that can still move. All others are merged with the nearest of these above them,
    /// or with the figure's bone.</param>
    /// <param name="prefix">Added before the names of the joints.</param>
    public SkinnedMesh HangOn(MeshBone bone, in Matrix4x4 placement, IReadOnlyCollection<string>? joints = null, string? prefix = null)
    {
        var bones = new List<MeshBone> { bone with { Parent = -1 } };
        var numbers = new int[Bones.Count];
        foreach (var (i, own) in Bones.Index())
        {
            numbers[i] = own.Parent < 0 ? 0 : numbers[own.Parent];
            if (joints?.Contains(own.Name) != true)
                continue;
            bones.Add(new(prefix + own.Name, numbers[i], Vector3.Transform(own.Place, placement) + bone.Place));
            numbers[i] = bones.Count - 1;
        }
        var vertices = new MeshVertex[Vertices.Length];
        for (var i = 0; i < vertices.Length; i++)
            vertices[i] = Vertices[i] with
            {
                Position = Vector3.Transform(Vertices[i].Position, placement) + bone.Place,
                Normal = Vector3.Normalize(Vector3.TransformNormal(Vertices[i].Normal, placement)),
                Bones = Renumber(Vertices[i].Bones, numbers),
            };
        return new SkinnedMesh(bones, vertices, Indices);
    }

    public static SkinnedMesh Read(byte[] bytes)
    {
        using var reader = new BinaryReader(new MemoryStream(bytes), Encoding.UTF8);
        if (reader.ReadInt32() != Format)
            throw new InvalidDataException("This is no mesh file, or one of another version; make it anew with tools/Forge.");
        var bones = new MeshBone[reader.ReadInt32()];
        for (var i = 0; i < bones.Length; i++)
            bones[i] = new(reader.ReadString(), reader.ReadInt32(), new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle()));
        return new SkinnedMesh(bones, ReadArray<MeshVertex>(reader), ReadArray<int>(reader));
    }

    public void Write(Stream stream)
    {
        using var writer = new BinaryWriter(stream, Encoding.UTF8, leaveOpen: true);
        writer.Write(Format);
        writer.Write(Bones.Count);
        foreach (var bone in Bones)
        {
            writer.Write(bone.Name);
            writer.Write(bone.Parent);
            writer.Write(bone.Place.X);
            writer.Write(bone.Place.Y);
            writer.Write(bone.Place.Z);
        }
        WriteArray(writer, Vertices);
        WriteArray(writer, Indices);
    }

    private static int NumberOf(MeshBone bone, IReadOnlyList<MeshBone> from, List<MeshBone> bones)
    {
        var number = bones.FindIndex(known => known.Name == bone.Name);
        if (number >= 0)
            return number;
        var parent = bone.Parent < 0 ? -1 : NumberOf(from[bone.Parent], from, bones);
        bones.Add(bone with { Parent = parent });
        return bones.Count - 1;
    }

    private static uint Renumber(uint packed, int[] numbers) =>
        (uint)(numbers[packed & 255] | numbers[packed >> 8 & 255] << 8 | numbers[packed >> 16 & 255] << 16 | numbers[packed >> 24] << 24);

    private static T[] ReadArray<T>(BinaryReader reader) where T : unmanaged
    {
        var array = new T[reader.ReadInt32()];
        reader.BaseStream.ReadExactly(MemoryMarshal.AsBytes(array.AsSpan()));
        return array;
    }

    private static void WriteArray<T>(BinaryWriter writer, T[] array) where T : unmanaged
    {
        writer.Write(array.Length);
        writer.Write(MemoryMarshal.AsBytes(array.AsSpan()));
    }
}
