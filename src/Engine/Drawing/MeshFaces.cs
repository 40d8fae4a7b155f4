using System.Numerics;
using Kiv.Engine.Platform;

namespace Kiv.Engine.Drawing;

internal static class MeshFaces
{
    /// <summary>The triangles, or if most look against the normals of their corners a copy of them all turned round.</summary>
    public static int[] TurnOutward(MeshVertex[] vertices, int[] indices)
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
