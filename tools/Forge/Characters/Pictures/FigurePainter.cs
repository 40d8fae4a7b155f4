using System.Numerics;
using Kiv.Engine.Meshes;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Characters.Surfaces;
using SkiaSharp;

namespace Kiv.Forge.Characters.Pictures;

/// <summary>A picture on the front of a figure, at the same place as in the game.</summary>
public sealed record Decal(SKBitmap Picture, Vector2 Middle, float Size)
{
    /// <summary>The picture's colour at a point of the resting figure, multiplied by its alpha.</summary>
    internal Vector4 At(in SurfacePoint point)
    {
        var place = DecalPrint.PlaceOn(point.Position * new Vector3(-1, 1, 1), Middle, Size);
        if (point.Normal.Z <= 0 || place is not { X: >= 0 and < 1, Y: >= 0 and < 1 })
            return Vector4.Zero;
        var colour = Picture.GetPixel((int)(place.X * Picture.Width), (int)(place.Y * Picture.Height));
        return new Vector4(new Vector3(colour.Red, colour.Green, colour.Blue) * colour.Alpha / 255, colour.Alpha) / 255;
    }
}

/// <summary>Draws figures as they were sculpted, with all details.</summary>
public sealed class FigurePainter
{
    private readonly Figure _figure;
    private readonly FaceImage _face;
    private readonly IReadOnlyList<Surface> _surfaces;
    private readonly Rig _rig;
    private readonly int _team;

    /// <param name="team">The team whose sign is printed on the figure, or -1 for none.</param>
    /// <param name="cell">The size of the cells from which the surface is made. Thin things
    /// that are drawn large need a smaller one.</param>
    public FigurePainter(Figure figure, FaceImage face, int team = -1, float cell = 0.02f) : this(figure, face, team, Sculptor.Sculpt(figure, cell)) { }

    private FigurePainter(Figure figure, FaceImage face, int team, IReadOnlyList<Surface> surfaces)
    {
        (_figure, _face, _team, _surfaces) = (figure, face, team, surfaces);
        _rig = new(figure);
    }

    public IReadOnlyList<Decal> Decals { get; init; } = [];

    /// <summary>How far the head reaches from the middle to each side.</summary>
    public float HeadReach => _figure.HeadSize * _surfaces
        .Where(surface => surface.Solid.Shapes[0].Bone is Bone.Head or Bone.EarLeft or Bone.EarRight or Bone.Hair)
        .Max(surface => surface.Points.Max(point => MathF.Abs(point.Position.X)));

    /// <summary>Returns a painter for the same figure in a team's colours.</summary>
    public FigurePainter In(Figure colours, int team) => new(colours, _face, team, _surfaces);

    public SKBitmap Draw(Pose pose, Expression expression, Camera camera)
    {
        var canvas = new Canvas3D(camera);
        var places = _rig.Place(pose);
        for (var i = 0; i < _surfaces.Count; i++)
            Draw(canvas, i, places, expression, camera);
        return canvas.Finish();
    }

    private void Draw(Canvas3D canvas, int number, Matrix4x4[] places, Expression expression, Camera camera)
    {
        var surface = _surfaces[number];
        var solid = _figure.Solids[number];
        var seen = surface.Points.ConvertAll(point => Rig.Move(point, places) is var moved
            ? moved with { Position = canvas.Project(Vector3.Transform(moved.Position, camera.View)),
                Normal = Vector3.TransformNormal(moved.Normal, camera.View) }
            : default);
        for (var i = 0; i < surface.Triangles.Count; i += 3)
        {
            var (a, b, c) = (surface.Triangles[i], surface.Triangles[i + 1], surface.Triangles[i + 2]);
            canvas.Draw(number, seen[a].Position, seen[b].Position, seen[c].Position, shares =>
            {
                var point = Blend(surface.Points[a], surface.Points[b], surface.Points[c], shares);
                var normal = Vector3.Normalize(seen[a].Normal * shares.X + seen[b].Normal * shares.Y + seen[c].Normal * shares.Z);
                return Shade(solid, point, normal, expression, camera.LiveLight);
            });
        }
    }

    private (Vector3 Colour, Vector3 Line) Shade(Solid solid, in SurfacePoint point, Vector3 seen, Expression expression, bool live)
    {
        var colour = solid.Paint(point.Position);
        var drawn = _figure.PictureAt(solid, point.Position) is { } place
            ? _face.At(expression, PictureSheet.ForTeam(place / PictureSheet.Cells, _team) * PictureSheet.Cells) : Print(point);
        var gloss = solid.Gloss * (1 - drawn.W);
        var lit = live ? Shading.Live(colour, point, seen, gloss) : Shading.Baked(colour, point, gloss);
        return (lit * (1 - drawn.W) + drawn.AsVector3(), Shading.Line(colour));
    }

    private Vector4 Print(in SurfacePoint point)
    {
        var resting = _rig.Grow(point);
        return Decals.Select(decal => decal.At(resting)).FirstOrDefault(colour => colour.W > 0);
    }

    private static SurfacePoint Blend(in SurfacePoint a, in SurfacePoint b, in SurfacePoint c, Vector3 shares) =>
        new(a.Position * shares.X + b.Position * shares.Y + c.Position * shares.Z,
            Vector3.Normalize(a.Normal * shares.X + b.Normal * shares.Y + c.Normal * shares.Z))
        {
            Pull = a.Pull,
            Open = a.Open * shares.X + b.Open * shares.Y + c.Open * shares.Z,
            Sky = a.Sky * shares.X + b.Sky * shares.Y + c.Sky * shares.Z,
        };
}
