using System.Numerics;
using Kiv.Engine.Platform;

namespace Kiv.Engine.Drawing;

/// <summary>A mesh on the graphics card. It also calculates the area that the mesh covers in a pose.</summary>
internal sealed class MeshShape
{
    private readonly (Vector3 Middle, Vector3 Reach)[] _boxes;

    public MeshShape(IGraphicsDevice device, MeshVertex[] vertices, int[] indices)
    {
        Mesh = device.CreateMesh(vertices, TurnOutward(vertices, indices));
        _boxes = BoxesOf(vertices);
    }

    public int Mesh { get; }

    /// <summary>Returns the area of the world that the mesh covers with these bones.</summary>
    public Rect AreaOf(ReadOnlySpan<Matrix4x4> bones)
    {
        var (min, max) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        for (var i = 0; i < Math.Min(bones.Length, _boxes.Length); i++)
        {
            var (middle, reach) = _boxes[i];
            if (reach.X < 0)
                continue;
            ref readonly var bone = ref bones[i];
            var place = Vector3.Transform(middle, bone);
            var size = new Vector2(
                MathF.Abs(bone.M11) * reach.X + MathF.Abs(bone.M21) * reach.Y + MathF.Abs(bone.M31) * reach.Z,
                MathF.Abs(bone.M12) * reach.X + MathF.Abs(bone.M22) * reach.Y + MathF.Abs(bone.M32) * reach.Z);
            min = Vector2.Min(min, new Vector2(place.X, place.Y) - size);
            max = Vector2.Max(max, new Vector2(place.X, place.Y) + size);
        }
        return max.X < min.X ? default : Rect.Between(min, max);
    }

    /// <summary>Returns a box for each bone, which encloses the vertices that the bone moves, in the resting pose.</summary>
    private static (Vector3 Middle, Vector3 Reach)[] BoxesOf(MeshVertex[] vertices)
    {
        var (min, max) = (new Vector3[256], new Vector3[256]);
        Array.Fill(min, new Vector3(float.MaxValue));
        Array.Fill(max, new Vector3(float.MinValue));
        foreach (ref readonly var vertex in vertices.AsSpan())
            for (var shift = 0; shift < 32; shift += 8)
                if ((vertex.Weights >> shift & 255) != 0)
                {
                    var bone = vertex.Bones >> shift & 255;
                    min[bone] = Vector3.Min(min[bone], vertex.Position);
                    max[bone] = Vector3.Max(max[bone], vertex.Position);
                }
        return [.. min.Zip(max, static (low, high) => high.X < low.X ? (Vector3.Zero, -Vector3.One) : ((low + high) / 2, (high - low) / 2))];
    }

    /// <summary>Returns the triangles with their front facing outwards. If most of them face inwards, all are reversed in a copy.</summary>
    private static int[] TurnOutward(MeshVertex[] vertices, int[] indices)
    {
        var outward = 0f;
        for (var i = 0; i + 2 < indices.Length; i += 3)
        {
            ref readonly var a = ref vertices[indices[i]];
            ref readonly var b = ref vertices[indices[i + 1]];
            ref readonly var c = ref vertices[indices[i + 2]];
            outward += Vector3.Dot(Vector3.Cross(b.Position - a.Position, c.Position - a.Position), a.Normal + b.Normal + c.Normal);
        }
        if (outward >= 0)
            return indices;
        var turned = (int[])indices.Clone();
        turned.AsSpan().Reverse();
        return turned;
    }
}
