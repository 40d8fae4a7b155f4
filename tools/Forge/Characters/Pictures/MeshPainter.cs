/*
 * Draws a skinned mesh into a bitmap from its packed vertex data alone. The constructor mixes the
 * team's colour into the vertices' colours once, and Draw then moves the vertices with the given
 * bone matrices, projects them and hands the triangles to a canvas. For the points of a triangle
 * the canvas calls back into Shade, which blends the corners and lays the face on top. No light is
 * added here, so shadows and highlights must already be in the vertex colours.
 */
using System.Numerics;
using Kiv.Engine.Meshes;
using Kiv.Engine.Platform;
using Kiv.Forge.Characters.Faces;
using SkiaSharp;

namespace Kiv.Forge.Characters.Pictures;

/// <summary>Draws meshes as the game does, with the vertices' colours, the team's colour and the face.</summary>
public sealed class MeshPainter(SkinnedMesh mesh, FaceImage face, Vector3 team)
{
    private readonly Vector4[] _colours = [.. mesh.Vertices.Select(vertex => WithTeam(vertex.Color, team))];

    public SKBitmap Draw(Matrix4x4[] skin, Expression expression, Camera camera)
    {
        var canvas = new Canvas3D(camera);
        // X is negated before the view is applied, so the mesh appears mirrored compared with its
        // own coordinates.
        var seen = Array.ConvertAll(mesh.Vertices, vertex => canvas.Project(Vector3.Transform(Move(vertex, skin) * new Vector3(-1, 1, 1), camera.View)));
        for (var i = 0; i < mesh.Indices.Length; i += 3)
        {
            var (a, b, c) = (mesh.Indices[i], mesh.Indices[i + 1], mesh.Indices[i + 2]);
            canvas.Draw(0, seen[a], seen[b], seen[c], shares => Shade(a, b, c, shares, expression));
        }
        return canvas.Finish();
    }

    /// <summary>
    /// Bones and Weights each hold four bytes, lowest first, and a weight of 255 counts as 1. The
    /// weights must add up to 255, or the point is pulled towards the origin or pushed away from
    /// it. Weights of 128 and 127 give about 0.502 and 0.498. A bone with weight 0 is still looked
    /// up, so its index must lie within the skin.
    /// </summary>
    private static Vector3 Move(in MeshVertex vertex, Matrix4x4[] skin)
    {
        var place = Vector3.Zero;
        for (var shift = 0; shift < 32; shift += 8)
            place += Vector3.Transform(vertex.Position, skin[vertex.Bones >> shift & 255]) * ((vertex.Weights >> shift & 255) / 255f);
        return place;
    }

    /// <summary>
    /// The face's colour is already multiplied by its alpha, so only the vertex colour is scaled by
    /// the rest. The line takes its colour from the vertices alone, so the face doesn't change it.
    /// </summary>
    private (Vector3 Colour, Vector3 Line) Shade(int a, int b, int c, Vector3 shares, Expression expression)
    {
        var colour = (_colours[a] * shares.X + _colours[b] * shares.Y + _colours[c] * shares.Z).AsVector3();
        var place = (mesh.Vertices[a].Uv * shares.X + mesh.Vertices[b].Uv * shares.Y + mesh.Vertices[c].Uv * shares.Z) * PictureSheet.Cells;
        var drawn = face.At(expression, place);
        return (colour * (1 - drawn.W) + drawn.AsVector3(), Shading.Line(colour));
    }

    /// <summary>
    /// Red is the lowest byte. The highest byte isn't opacity but the share of the team's colour: 0
    /// keeps the vertex colour, 255 gives the full overlay.
    /// </summary>
    private static Vector4 WithTeam(uint packed, Vector3 team)
    {
        var colour = new Vector3(packed & 255, packed >> 8 & 255, packed >> 16 & 255) / 255;
        var laid = new Vector3(Overlay(colour.X, team.X), Overlay(colour.Y, team.Y), Overlay(colour.Z, team.Z));
        return new(Vector3.Lerp(colour, laid, (packed >> 24) / 255f), 1);
    }

    /// <summary>
    /// Dark and light stay apart under a team's colour: with 0.8 above, 0.25 becomes 0.4 and 0.75
    /// becomes 0.9. Black stays black, white stays white, and both branches meet at 0.5.
    /// </summary>
    private static float Overlay(float below, float above) => below < 0.5f ? 2 * below * above : 1 - 2 * (1 - below) * (1 - above);
}
