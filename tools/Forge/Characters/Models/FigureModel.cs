using System.Numerics;
using Kiv.Engine.Meshes;
using Kiv.Engine.Platform;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Characters.Surfaces;

namespace Kiv.Forge.Characters.Models;

/// <summary>What can be changed by itself. Hair is all that a hat replaces.</summary>
public enum FigurePart { Head, Hair, Body }

/// <summary>Makes the meshes that the game loads out of a figure: light painted on, looking away from the viewer along z.</summary>
public sealed class FigureModel
{
    private static readonly Vector3 Grey = new(0.5f);
    private static readonly Vector3 Mirror = new(-1, 1, 1);

    private readonly Figure _figure;
    private readonly Rig _rig;
    private readonly List<(ColouredSurface Surface, FigurePart Part)> _surfaces;

    /// <param name="build">Makes the figure with clothes of the given colour. What changes with it belongs to the team.</param>
    /// <param name="seat">Where the origin of a rider goes, for figures that carry one.</param>
    /// <param name="face">Tells how high the eyes are, for glasses.</param>
    public FigureModel(Func<Vector3, Figure> build, FaceStyle face, Vector3? seat = null)
    {
        _figure = build(Vector3.Zero);
        _rig = new(_figure, face, seat);
        var inWhite = build(Vector3.One);
        _surfaces = [.. Sculptor.Sculpt(_figure, 0.013f).Zip(inWhite.Solids).AsParallel().AsOrdered().Select(pair =>
            (BorderCutter.Cut(pair.First, PaintOf(pair.First.Solid, pair.Second)), PartOf(pair.Second)))];
    }

    public IReadOnlyList<MeshBone> Bones => [.. _rig.Bones.Select(bone => bone with { Place = bone.Place * Mirror })];

    /// <summary>The part, or the whole figure, with this share of as many triangles, and then again with fewer each time.</summary>
    /// <param name="triangles">For the whole figure; a part gets what it has of all detail.</param>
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
            meshes.Add(WithFace(new(Bones, mesh.Vertices, mesh.Indices)));
        }
        return meshes;
    }

    private static FigurePart PartOf(Solid solid) => solid.Shapes[0].Bone switch
    {
        Bone.Hair => FigurePart.Hair,
        Bone.Head or Bone.EarLeft or Bone.EarRight => FigurePart.Head,
        _ => FigurePart.Body,
    };

    /// <summary>The colour without the cloth's share, and that share. On the face, the share tells where the face is drawn.</summary>
    private Func<Vector3, Vector4> PaintOf(Solid inBlack, Solid inWhite)
    {
        if (inBlack.HasFace)
            return point => new(inBlack.Paint(point), _figure.Face.At(point) is { X: > 0 and < 1, Y: > 0 and < 1 } ? 1 : 0);
        return point =>
        {
            var (black, white) = (inBlack.Paint(point), inWhite.Paint(point));
            var share = Vector3.Dot(white - black, Vector3.One) / 3;
            return new(share < 0.99f ? black / (1 - share) : Vector3.Zero, share);
        };
    }

    private MeshVertex Finish(Solid solid, in Corner corner)
    {
        var point = corner.Point;
        var resting = _rig.Grow(point);
        var (own, share) = (corner.Colour.AsVector3(), corner.Colour.W);
        var colour = Shading.Baked(own, point, solid.Gloss);
        if (!solid.HasFace)
            colour = Vector3.Lerp(colour, Shading.Baked(Grey, point, solid.Gloss), share);
        return new()
        {
            Position = resting.Position * Mirror,
            Normal = resting.Normal * Mirror,
            Color = Pack(new(colour, share)),
            Bones = (uint)(point.Pull.A | point.Pull.B << 8 | point.Pull.C << 16 | point.Pull.D << 24),
            Weights = PackWeights(point.Pull.Strength),
            Uv = new(solid.HasFace ? 1 : 0, 0),
        };
    }

    /// <summary>Lays the first cell of the sheet over the face; everything else looks at its clear corner.</summary>
    private SkinnedMesh WithFace(SkinnedMesh mesh)
    {
        var head = _rig.Bones[(int)Bone.Head].Place;
        var plate = _figure.Face with
        {
            Centre = head + (_figure.Face.Centre - head) * _figure.HeadSize,
            HalfSize = _figure.Face.HalfSize * _figure.HeadSize,
            Radius = _figure.Face.Radius * _figure.HeadSize,
        };
        var vertices = new List<MeshVertex>();
        var numbers = new Dictionary<(int, bool), int>();
        var indices = new int[mesh.Indices.Length];
        for (var i = 0; i < indices.Length; i++)
        {
            var triangle = mesh.Indices.AsSpan(i / 3 * 3, 3);
            var drawn = IsDrawn(mesh.Vertices[triangle[0]]) && IsDrawn(mesh.Vertices[triangle[1]]) && IsDrawn(mesh.Vertices[triangle[2]]);
            var vertex = mesh.Vertices[mesh.Indices[i]];
            if (numbers.TryAdd((mesh.Indices[i], drawn), vertices.Count))
                vertices.Add(vertex with
                {
                    Color = vertex.Uv.X > 0 ? vertex.Color & 0xFFFFFF : vertex.Color,
                    Uv = drawn && plate.At(vertex.Position * Mirror) is { } place ? Vector2.Clamp(place, Vector2.Zero, Vector2.One) / FaceSheet.Cells : Vector2.Zero,
                });
            indices[i] = numbers[(mesh.Indices[i], drawn)];
        }
        return mesh with { Vertices = [.. vertices], Indices = indices };
    }

    private static bool IsDrawn(in MeshVertex vertex) => vertex.Uv.X > 0 && vertex.Color >> 24 > 127;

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
