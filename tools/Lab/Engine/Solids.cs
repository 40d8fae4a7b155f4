/*
 * Builds one mesh from ellipsoids. Each Add appends a grid of vertices and the triangles between
 * them, and ToMesh copies everything added so far into arrays. Shading is baked into the vertex
 * colours, and the alpha byte isn't opacity but marks solids that take the team's colour. Each
 * solid follows a single bone at full weight, so it moves rigidly.
 */
using System.Numerics;
using Kiv.Engine.Platform;

namespace Kiv.Lab.Engine;

/// <summary>Combines ellipsoids into one mesh. The light from above is included in its colours.</summary>
internal sealed class Solids
{
    private const int Rings = 14;
    private const int Sides = 24;
    private readonly List<MeshVertex> _vertices = [];
    private readonly List<int> _indices = [];

    /// <param name="team">Whether the team's colour replaces the solid's own.</param>
    public void Add(Vector3 center, Vector3 radii, Color color, bool team, int bone)
    {
        // Indices count from the start of the whole mesh, so this offset must be read before the
        // solid's own vertices are added.
        var first = _vertices.Count;
        for (var ring = 0; ring <= Rings; ring++)
            for (var side = 0; side <= Sides; side++)
            {
                var (up, around) = (MathF.PI * ring / Rings, MathF.Tau * side / Sides);
                var point = new Vector3(MathF.Sin(up) * MathF.Cos(around), MathF.Cos(up), MathF.Sin(up) * MathF.Sin(around));
                // Dividing by the radii gives the true normal of a stretched sphere; the direction
                // from the centre would be wrong unless all radii were equal. No radius may be
                // zero.
                var normal = Vector3.Normalize(point / radii);
                // A normal pointing up gives 1.05, cut to 1. A sideways one gives 0.8, and one
                // pointing down gives 0.55, raised to 0.6.
                var light = Math.Clamp(0.8f + 0.25f * normal.Y, 0.6f, 1);
                _vertices.Add(new MeshVertex
                {
                    Position = center + point * radii,
                    Normal = normal,
                    Color = Pack(color.R * light, color.G * light, color.B * light, team ? 1 : 0),
                    Bones = (uint)bone,
                    Weights = 255,
                });
            }
        for (var ring = 0; ring < Rings; ring++)
            for (var side = 0; side < Sides; side++)
            {
                // A row has 25 vertices, because the last repeats the position of the first to
                // close the ring. In the first solid, ring 1 and side 0 give 25 and the triangles
                // 25, 26, 51 and 25, 51, 50.
                var at = first + ring * (Sides + 1) + side;
                _indices.AddRange([at, at + 1, at + Sides + 2, at, at + Sides + 2, at + Sides + 1]);
            }
    }

    public (MeshVertex[] Vertices, int[] Indices) ToMesh() => ([.. _vertices], [.. _indices]);

    /// <summary>
    /// Red goes into the lowest byte and alpha into the highest. Each part must be from 0 to 1,
    /// since a larger one would spill into the next byte.
    /// </summary>
    private static uint Pack(float r, float g, float b, float a) =>
        (uint)(r * 255) | (uint)(g * 255) << 8 | (uint)(b * 255) << 16 | (uint)(a * 255) << 24;
}
