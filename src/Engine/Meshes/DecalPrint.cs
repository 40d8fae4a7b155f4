using System.Numerics;
using Kiv.Engine.Platform;

namespace Kiv.Engine.Meshes;

/// <summary>
/// Prints pictures on the front of a mesh, as if thrown on it. There the uv count from 0 to 1 over the picture, and each picture's lie a step below the
/// last one's: so the shader tells them apart from those of the mesh's own texture.
/// </summary>
public static class DecalPrint
{
    /// <summary>On one mesh.</summary>
    public const int Most = 4;

    private const float Step = 100;

    /// <param name="number">Which of the mesh's pictures it is, from 0.</param>
    /// <param name="middle">Where its middle comes to lie, x to the figure's right.</param>
    public static SkinnedMesh On(SkinnedMesh mesh, int number, Vector2 middle, float size)
    {
        var vertices = new List<MeshVertex>(mesh.Vertices);
        var indices = (int[])mesh.Indices.Clone();
        var copies = new Dictionary<int, int>();
        for (var i = 0; i < indices.Length; i += 3)
        {
            var triangle = indices.AsSpan(i, 3);
            if (!IsUnder(vertices[triangle[0]], vertices[triangle[1]], vertices[triangle[2]], middle, size))
                continue;
            foreach (ref var index in triangle)
            {
                if (copies.TryAdd(index, vertices.Count))
                    vertices.Add(vertices[index] with { Uv = PlaceOn(vertices[index].Position, middle, size) - new Vector2(0, Step * (number + 1)) });
                index = copies[index];
            }
        }
        return mesh with { Vertices = [.. vertices], Indices = indices };
    }

    /// <summary>From the picture's upper left, as a viewer in front of the figure sees it.</summary>
    public static Vector2 PlaceOn(Vector3 point, Vector2 middle, float size) => (middle - new Vector2(point.X, point.Y)) / size + new Vector2(0.5f);

    /// <summary>Faces and signs stay free.</summary>
    private static bool IsUnder(in MeshVertex a, in MeshVertex b, in MeshVertex c, Vector2 middle, float size)
    {
        var bare = PictureSheet.Clear / PictureSheet.Cells;
        if (a.Uv != bare || b.Uv != bare || c.Uv != bare || a.Normal.Z + b.Normal.Z + c.Normal.Z <= 0)
            return false;
        var (first, second, third) = (PlaceOn(a.Position, middle, size), PlaceOn(b.Position, middle, size), PlaceOn(c.Position, middle, size));
        var (low, high) = (Vector2.Min(Vector2.Min(first, second), third), Vector2.Max(Vector2.Max(first, second), third));
        return low is { X: < 1, Y: < 1 } && high is { X: > 0, Y: > 0 };
    }
}
