/*
 * Checks how skinned meshes are joined, stored, posed and printed with decals, without a host or a
 * device. The tests build on one-triangle meshes from Triangle, whose corners all hang on a single
 * bone, so the position of a corner or bone shows directly what the code did. Clip and Written
 * supply the smallest clip and the bytes of a file.
 */
using System.Numerics;
using Kiv.Engine.Meshes;
using Kiv.Engine.Platform;
using Xunit;

namespace Kiv.Engine.Tests.Meshes;

public class SkinnedMeshTests
{
    /// <summary>
    /// The number is the index of the parent in the mesh's own list, with -1 for none. The place is
    /// measured from the mesh's origin and not from the parent, so the neck is at height 2 and not
    /// 3.
    /// </summary>
    private static readonly MeshBone Hip = new("hip", -1, new(0, 1, 0));
    private static readonly MeshBone Neck = new("neck", 0, new(0, 2, 0));
    private static readonly MeshBone Tail = new("tail", 0, new(0, 1, -1));

    [Fact]
    public void Joined_parts_share_bones_by_name_whatever_their_numbers()
    {
        var body = Triangle([Hip, Tail], bone: 1);
        var head = Triangle([new("hip", -1, Hip.Place), new("tail", 0, Tail.Place), Neck], bone: 2);
        var hat = Triangle([new("origin", -1, Vector3.Zero)], bone: 0).HangOn(Neck, Matrix4x4.CreateTranslation(0, 0.5f, 0));
        var joined = SkinnedMesh.Join(body, head, hat);
        Assert.Equal(["hip", "tail", "neck"], joined.Bones.Select(bone => bone.Name));
        // Takes the first corner of each part, and from it the lowest byte, which holds its first
        // bone. The hat's bone 0 has become 2, the neck, and its own bone "origin" is gone from
        // the list.
        Assert.Equal([1u, 2u, 2u], joined.Vertices.Where((_, i) => i % 3 == 0).Select(vertex => vertex.Bones & 255));
        Assert.Equal([0, 1, 2, 3, 4, 5, 6, 7, 8], joined.Indices);
        // The neck's height of 2 and the hat's shift of 0.5 add up.
        Assert.Equal(2.5f, joined.Vertices[6].Position.Y);
    }

    [Fact]
    public void Files_give_back_what_was_written()
    {
        var mesh = Triangle([Hip, Neck], bone: 1);
        var read = SkinnedMesh.Read(Written(mesh.Write));
        Assert.Equal(mesh.Bones, read.Bones);
        Assert.Equal(mesh.Vertices, read.Vertices);
        Assert.Equal(mesh.Indices, read.Indices);
        Assert.Throws<InvalidDataException>(() => SkinnedMesh.Read(new byte[64]));
        // A mesh file isn't taken for a clip, even though it is valid in itself.
        Assert.Throws<InvalidDataException>(() => MeshClip.Read(Written(mesh.Write)));
    }

    [Fact]
    public void A_pose_moves_what_hangs_on_the_bone_and_fades_from_clip_to_clip()
    {
        var pose = new SkinnedPose([Hip, Neck]);
        pose.Play(Clip(new(Vector3.UnitY, Quaternion.Identity, Vector3.One)));
        // The clip only lifts the hip by 1. The neck follows as its child, so a point at height 3
        // goes to 4 and the neck itself from 2 to 3.
        Assert.Equal(new Vector3(0, 4, 0), Vector3.Transform(new(0, 3, 0), pose.Skin[1]));
        Assert.Equal(3, pose.Places[1].M42);

        pose.Play(Clip(BoneMove.None), fadeSeconds: 0.2f);
        // A fade starts from the pose that was showing, so nothing jumps when Play is called. Half
        // of the 0.2 seconds then gives 2.5, the middle between 3 and 2.
        Assert.Equal(3, pose.Places[1].M42);
        pose.Advance(0.1f);
        Assert.Equal(2.5f, pose.Places[1].M42, 0.001f);
        pose.Advance(0.1f);
        Assert.Equal(2, pose.Places[1].M42, 0.001f);

        // Characters change their clips several times a second.
        var again = Clip(BoneMove.None);
        Assert.Equal(0, Garbage.Of(() => pose.Play(again)));
    }

    [Fact]
    public void A_decal_lies_on_the_front_where_no_face_is()
    {
        var bare = PictureSheet.Clear / PictureSheet.Cells;
        MeshVertex[] front = [.. Triangle([Hip], bone: 0).Vertices.Select(vertex => vertex with { Uv = bare })];
        // Three triangles lie in the same place: a bare one facing front, a bare one facing back
        // and a front one that already has a picture. Only the first may take the decal.
        var mesh = new SkinnedMesh([Hip],
            [.. front, .. front.Select(vertex => vertex with { Normal = -Vector3.UnitZ }), .. front.Select(vertex => vertex with { Uv = Vector2.Zero })],
            [0, 1, 2, 3, 4, 5, 6, 7, 8]);
        // The picture covers 0 to 0.5 on both axes, so the triangle's side of 1 is two pictures
        // long. That is why the coordinates change by 2 from corner to corner. Printed corners are
        // appended, and the old ones keep their indices.
        var printed = DecalPrint.On(mesh, 1, new(0.25f, 0.25f), 0.5f);
        Assert.Equal([9, 10, 11, 3, 4, 5, 6, 7, 8], printed.Indices);
        // The first corner is at the lower right of the picture. The second one lies one figure to its right, and the third one above it.
        Assert.Equal([new(1, -199), new(-1, -199), new(1, -201)], printed.Vertices[9..].Select(vertex => vertex.Uv));
        // This picture ends at -0.25 on both axes, and the triangle starts at 0, so nothing is
        // printed.
        Assert.Equal(mesh.Indices, DecalPrint.On(mesh, 0, new(-0.5f, -0.5f), 0.5f).Indices);
    }

    /// <summary>
    /// Both entries hold the same move, so the pose doesn't depend on the time within the clip.
    /// </summary>
    private static MeshClip Clip(BoneMove hip) => new(1, true, [new("hip", [hip, hip])]);

    private static SkinnedMesh Triangle(MeshBone[] bones, uint bone) =>
        new(bones, [.. new Vector3[] { new(0, 0, 0), new(1, 0, 0), new(0, 1, 0) }.Select(place =>
            new MeshVertex { Position = place, Normal = Vector3.UnitZ, Bones = bone, Weights = 255 })], [0, 1, 2]);

    private static byte[] Written(Action<Stream> write)
    {
        using var stream = new MemoryStream();
        write(stream);
        return stream.ToArray();
    }
}
