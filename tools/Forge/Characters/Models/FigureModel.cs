using System.Numerics;
using Kiv.Engine.Meshes;
using Kiv.Engine.Platform;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Characters.Surfaces;

namespace Kiv.Forge.Characters.Models;

/// <summary>The parts that can be replaced separately. A hat replaces everything that belongs to the hair.</summary>
public enum FigurePart { Head, Hair, Body }

/// <summary>
/// Creates the game's meshes from a figure. The lighting is included in their colours. The figures face away from the viewer along z.
/// </summary>
public sealed class FigureModel
{
    /// <summary>The texture coordinate of vertices without a picture.</summary>
    internal static readonly Vector2 Bare = PictureSheet.Clear / PictureSheet.Cells;

    private static readonly Vector3 Grey = new(0.5f);
    private static readonly Vector3 Mirror = new(-1, 1, 1);

    private readonly Figure _figure;
    private readonly Rig _rig;
    private readonly List<(ColouredSurface Surface, FigurePart Part)> _surfaces;

    /// <param name="build">Creates the figure with clothes in this colour. Everything that changes
    /// with the colour gets the team's colour.</param>
    /// <param name="seat">The place for the origin of a rider, if the figure carries one.</param>
    /// <param name="face">Gives the height of the eyes, which is needed for glasses.</param>
    public FigureModel(Func<Vector3, Figure> build, FaceStyle face, Vector3? seat = null)
    {
        _figure = build(Vector3.Zero);
        _rig = new(_figure, face, seat);
        var inWhite = build(Vector3.One);
        if (inWhite.Solids.Count != _figure.Solids.Count)
            throw new InvalidOperationException("A figure has to be made of the same solids in every colour");
        _surfaces = [.. Sculptor.Sculpt(_figure, 0.013f).Zip(inWhite.Solids).AsParallel().AsOrdered().Select(pair =>
            (BorderCutter.Cut(pair.First, PaintOf(pair.First.Solid, pair.Second), point => _figure.PictureAt(pair.First.Solid, point)), PartOf(pair.Second)))];
    }

    public IReadOnlyList<MeshBone> Bones => [.. _rig.Bones.Select(bone => bone with { Place = bone.Place * Mirror })];

    /// <summary>Creates several levels of detail for a part or for the whole figure: one mesh for each number of triangles.</summary>
    /// <param name="triangles">The numbers for the whole figure. A part gets its share of them.</param>
    public IReadOnlyList<SkinnedMesh> Make(FigurePart? part, params IReadOnlyList<int> triangles)
    {
        var vertices = new List<MeshVertex>();
        var indices = new List<int>();
        foreach (var (surface, _) in _surfaces.Where(one => part == null || one.Part == part))
        {
            indices.AddRange(surface.Triangles.Select(index => index + vertices.Count));
            vertices.AddRange(surface.Corners.Select(corner => Finish(surface.Solid, corner)));
        }
        var share = (float)indices.Count / _surfaces.Sum(one => one.Surface.Triangles.Count);
        var mesh = (Vertices: vertices.ToArray(), Indices: indices.ToArray());
        var meshes = new List<SkinnedMesh>();
        foreach (var count in triangles)
        {
            mesh = Simplifier.Simplify(mesh.Vertices, mesh.Indices, (int)(count * share));
            meshes.Add(WithPictures(new(Bones, mesh.Vertices, mesh.Indices)));
        }
        return meshes;
    }

    private static FigurePart PartOf(Solid solid) => solid.Shapes[0].Bone switch
    {
        var bone when solid.IsHeadwear || bone == Bone.Hair && !solid.StaysUnderHat => FigurePart.Hair,
        Bone.Hair or Bone.Head or Bone.EarLeft or Bone.EarRight => FigurePart.Head,
        _ => FigurePart.Body,
    };

    /// <summary>
    /// Splits the paint into two parts: the colour without the team's cloth, and how much of
    /// the cloth is visible here, as the fourth value.
    /// </summary>
    private static Func<Vector3, Vector4> PaintOf(Solid inBlack, Solid inWhite) => point =>
    {
        var (black, white) = (inBlack.Paint(point), inWhite.Paint(point));
        var share = Vector3.Dot(white - black, Vector3.One) / 3;
        return new(share < 0.99f ? black / (1 - share) : Vector3.Zero, share);
    };

    private MeshVertex Finish(Solid solid, in Corner corner)
    {
        var point = corner.Point;
        var resting = _rig.Grow(point);
        var (own, share) = (corner.Colour.AsVector3(), corner.Colour.W);
        var colour = Vector3.Lerp(Shading.Baked(own, point, solid.Gloss), Shading.Baked(Grey, point, solid.Gloss), share);
        return new()
        {
            Position = resting.Position * Mirror,
            Normal = resting.Normal * Mirror,
            Color = Pack(new(colour, share)),
            Bones = (uint)(point.Pull.A | point.Pull.B << 8 | point.Pull.C << 16 | point.Pull.D << 24),
            Weights = PackWeights(point.Pull.Strength),
            Uv = corner.Picture / PictureSheet.Cells ?? Bare,
        };
    }

    /// <summary>Shows pictures only on triangles that lie on them with all three corners.</summary>
    private static SkinnedMesh WithPictures(SkinnedMesh mesh)
    {
        var vertices = new List<MeshVertex>();
        var numbers = new Dictionary<(int, bool), int>();
        var indices = new int[mesh.Indices.Length];
        for (var i = 0; i < indices.Length; i++)
        {
            var triangle = mesh.Indices.AsSpan(i / 3 * 3, 3);
            var isDrawn = mesh.Vertices[triangle[0]].Uv != Bare && mesh.Vertices[triangle[1]].Uv != Bare && mesh.Vertices[triangle[2]].Uv != Bare;
            var vertex = mesh.Vertices[mesh.Indices[i]];
            if (numbers.TryAdd((mesh.Indices[i], isDrawn), vertices.Count))
                vertices.Add(isDrawn ? vertex : vertex with { Uv = Bare });
            indices[i] = numbers[(mesh.Indices[i], isDrawn)];
        }
        return mesh with { Vertices = [.. vertices], Indices = indices };
    }

    private static uint Pack(Vector4 colour)
    {
        var bytes = Vector4.Clamp(colour, Vector4.Zero, Vector4.One) * 255 + new Vector4(0.5f);
        return (uint)bytes.X | (uint)bytes.Y << 8 | (uint)bytes.Z << 16 | (uint)bytes.W << 24;
    }

    private static uint PackWeights(Vector4 strength)
    {
        var (second, third, fourth) = ((uint)(strength.Y * 255), (uint)(strength.Z * 255), (uint)(strength.W * 255));
        return 255 - second - third - fourth | second << 8 | third << 16 | fourth << 24;
    }
}
