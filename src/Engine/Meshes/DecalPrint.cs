using System.Numerics;
using Kiv.Engine.Platform;

namespace Kiv.Engine.Meshes;

/// <summary>
/// Prints pictures on the front of a mesh, as if they were thrown at it. The uv of the printed vertices run from 0 to 1 over the picture,
/// minus 100 for the first picture, 200 for the second, and so on. The shader uses this to tell them from the mesh's own texture.
/// </summary>
public static class DecalPrint
{
    /// <summary>The largest number of pictures on one mesh.</summary>
    public const int Most = 4;

    private const float Step = 100;

    /// <param name="number">The number of the picture on this mesh, counting from 0.</param>
    /// <param name="middle">The position of the picture's centre. The x axis points to the figure's right.</param>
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

    /// <summary>
    /// Returns the position on the picture, counted from its upper left corner as a viewer in front of the figure sees it.
    /// </summary>
    public static Vector2 PlaceOn(Vector3 point, Vector2 middle, float size) => (middle - new Vector2(point.X, point.Y)) / size + new Vector2(0.5f);

    /// <summary>Returns whether the picture covers the triangle. Faces and team signs are never covered.</summary>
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
