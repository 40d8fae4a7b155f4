/*
 * Makes a face mesh per character that fits into any hood. Bare keeps only the solids that show,
 * the model is built from them, and Tuck then narrows the mesh, pulls it into the space of the
 * hood and drops the triangles at the back. The characters are handled in parallel and share only
 * the bones of one hood, made beforehand.
 */
using System.Numerics;
using Kiv.Engine.Meshes;
using Kiv.Forge.Characters;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Models;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Wardrobe.Tailoring;

namespace Kiv.Forge.Wardrobe.BareFaces;

/// <summary>
/// The part of each character that is visible in a hood: the face and the front of the hair. Everything else is made to fit inside.
/// </summary>
internal static class BareFaceForge
{
    private const float WidestCheeks = 0.30f;

    /// <summary>
    /// Compared with the names of solids exactly, so a solid that is renamed elsewhere disappears
    /// from the face.
    /// </summary>
    private static readonly string[] Seen = ["head", "muzzle", "nose", "tusk", "snout", "pouch", "bill", "tip", "fringe", "hair"];
    private static readonly string[] OnTheHood = ["head_top", "head_tip", "fx_head"];

    // The middle of the space inside a hood, on the finished figure.
    private static readonly Vector3 Middle = new(0, 0.642f, 0);
    private static readonly Vector3 Room = new(0.325f, 0.28f, 0.29f);

    [Forge("barefaces", "tools/Forge/Characters", "tools/Forge/Wardrobe/Tailoring/Hood.cs", "src/Engine/Meshes")]
    private static void Make(ForgeContext context)
    {
        var hood = new FigureModel(cloth => Hood.New(cloth, _ => cloth), FaceStyle.None).Bones;
        Parallel.ForEach(Character.All, character =>
        {
            var meshes = new FigureModel(cloth => Bare(character.Build(cloth)), character.Face).Make(null, 9000, 1400);
            // The widest point low on the front of the face. Max throws when a face has no vertex
            // there.
            var cheeks = meshes[0].Vertices.Where(vertex => vertex.Position is { Y: < 0.6f, Z: > 0.06f }).Max(vertex => vertex.Position.X);
            ModelForge.Save(context, "characters", $"{character.Name}_face", [.. meshes.Select(mesh => Tuck(mesh, WidestCheeks / cheeks, hood))]);
        });
    }

    private static Figure Bare(Figure whole) => whole.With(whole.Solids.Where(solid => Seen.Contains(solid.Name)));

    /// <summary>
    /// Cheeks at 0.36 give a squeeze of 0.83; narrower faces than WidestCheeks keep their width.
    /// Bones are swapped by index, so both skeletons need the same order. Vertices of dropped
    /// triangles stay, which keeps the indices valid.
    /// </summary>
    private static SkinnedMesh Tuck(SkinnedMesh mesh, float squeeze, IReadOnlyList<MeshBone> hood) => new(
        [.. mesh.Bones.Select((bone, i) => OnTheHood.Contains(bone.Name) ? hood[i] : bone)],
        [.. mesh.Vertices.Select(vertex => vertex with { Position = Tuck(vertex.Position * new Vector3(MathF.Min(1, squeeze), 1, 1)) })],
        [.. mesh.Indices.Chunk(3).Where(triangle => triangle.Any(corner => mesh.Vertices[corner].Position.Z > 0.03f)).SelectMany(corners => corners)]);

    /// <summary>
    /// Points in the opening may stick out. Others beyond the ellipsoid move straight towards its
    /// middle until they lie on its surface: a reach of 1.25 divides the offset by 1.25.
    /// </summary>
    private static Vector3 Tuck(Vector3 point)
    {
        var looksOut = point is { Y: < 0.72f, Z: > 0.16f } && MathF.Abs(point.X) < 0.22f;
        var reach = ((point - Middle) / Room).Length();
        return looksOut || reach <= 1 ? point : Middle + (point - Middle) / reach;
    }
}
