using System.Numerics;
using Kiv.Engine.Meshes;

namespace Kiv.Forge.Characters.Solids;

/// <summary>The point around which a bone turns, and the bone that carries it. A bone without a parent isn't carried by any.</summary>
public readonly record struct Hinge(Bone? Parent, Vector3 Pivot);

/// <summary>The area for the face: a square that is wrapped around an upright cylinder.</summary>
/// <param name="Start">How far in front of the centre the face begins. Frogs need it: otherwise their eyes also show on the back of the head.</param>
public readonly record struct FacePlate(Vector3 Centre, float HalfSize, float Radius, float Start = 0)
{
    /// <summary>
    /// Returns the place on the square for a point of the resting head, counted from the upper left. Null if the point is behind the face.
    /// </summary>
    public Vector2? At(Vector3 point)
    {
        var offset = point - Centre;
        return offset.Z <= Start ? null : new(0.5f + MathF.Atan2(offset.X, offset.Z) * Radius / (2 * HalfSize), 0.5f - offset.Y / (2 * HalfSize));
    }
}

/// <summary>Solids on a skeleton, in the resting pose.</summary>
public sealed class Figure
{
    private readonly List<Solid> _solids = [];

    public IReadOnlyList<Solid> Solids => _solids;

    /// <summary>For each bone: the bone that carries it, and the point around which it turns.</summary>
    public required IReadOnlyList<Hinge> Skeleton { get; init; }

    public FacePlate Face { get; set; }

    /// <summary>How much larger the finished head is than its sculpted solids, measured from the neck.</summary>
    public float HeadSize { get; init; } = 1.08f;

    /// <summary>
    /// Returns the place of the picture sheet that is shown at a point, with the first team's sign. Null if there is no picture.
    /// </summary>
    public Vector2? PictureAt(Solid solid, Vector3 point)
    {
        if (solid.HasFace)
            return Face.At(point) is { X: > 0 and < 1, Y: > 0 and < PictureSheet.SignsTop } place ? place : null;
        if (solid.Print is not { } print || point.Z <= 0)
            return null;
        var share = new Vector2(point.X - print.X, print.Y - point.Y) / (2 * print.HalfSize) + new Vector2(0.5f);
        return share is { X: > 0 and < 1, Y: > 0 and < 1 } ? PictureSheet.OnSign(0, share) : null;
    }

    /// <summary>Creates a figure with the same skeleton and face, but with these solids.</summary>
    public Figure With(IEnumerable<Solid> solids)
    {
        var figure = new Figure { Skeleton = Skeleton, Face = Face, HeadSize = HeadSize };
        figure._solids.AddRange(solids);
        return figure;
    }

    /// <summary>Starts a new solid. The shapes that are added next belong to it.</summary>
    public void Start(string name, Vector3 colour, float gloss = 0.5f, bool face = false, Paint? paint = null, Print? print = null) =>
        _solids.Add(new Solid(name, paint ?? (_ => colour)) { Gloss = gloss, HasFace = face, Print = print });

    /// <summary>Adds solids that disappear when the character puts on a hat.</summary>
    public void AddHeadwear(Action add)
    {
        var before = _solids.Count;
        add();
        _solids[before..].ForEach(solid => solid.IsHeadwear = true);
    }

    /// <summary>Adds solids of the hair that a hat doesn't hide.</summary>
    public void AddLastingHair(Action add)
    {
        var before = _solids.Count;
        add();
        _solids[before..].ForEach(solid => solid.StaysUnderHat = true);
    }

    public void Ball(Bone bone, Vector3 centre, Vector3 radii, float blend = 0.04f, Vector3 turn = default, bool carve = false) =>
        Add(new Ellipsoid(centre, radii, turn) { Bone = bone, Blend = blend, Carves = carve });

    public void Cone(Bone bone, Vector3 from, Vector3 to, float fromRadius, float toRadius, float blend = 0.04f) =>
        Add(new RoundCone(from, to, fromRadius, toRadius) { Bone = bone, Blend = blend });

    public void Ring(Bone bone, Vector3 centre, float radius, float thickness, float blend = 0.04f, Vector3 turn = default, Vector3? stretch = null) =>
        Add(new Ring(centre, radius, thickness, turn, stretch ?? Vector3.One) { Bone = bone, Blend = blend });

    public void Box(Bone bone, Vector3 centre, Vector3 halfSize, float rounding, float blend = 0.04f, Vector3 turn = default, bool carve = false) =>
        Add(new RoundBox(centre, halfSize, rounding, turn) { Bone = bone, Blend = blend, Carves = carve });

    /// <summary>Adds a bent horn, leaf or tail, with a radius for its root, its middle and its tip.</summary>
    public void Curve(Bone bone, Vector3 root, Vector3 bend, Vector3 tip, float rootRadius, float middleRadius, float tipRadius, float blend = 0.02f)
    {
        Strand(bone, blend,
            t => root * ((1 - t) * (1 - t)) + bend * (2 * t * (1 - t)) + tip * (t * t),
            t => Colours.Mix(t < 0.5f ? rootRadius : tipRadius, middleRadius, MathF.Sin(t * MathF.PI)));
    }

    /// <summary>Adds a lock of hair that lies on the skull. It is thick in the middle and has a soft tip.</summary>
    public void Lock(Bone bone, Skull skull, Around from, Around to, float rootRadius, float middleRadius, float tipRadius, float rootLift = 0.98f,
        float tipLift = 1.03f)
    {
        Strand(bone, 0.02f,
            t => skull.At(new(Colours.Mix(from.Side, to.Side, t), Colours.Mix(from.Up, to.Up, t)), Colours.Mix(rootLift, tipLift, t)),
            t => t < 0.45f
                ? Colours.Mix(rootRadius, middleRadius, Colours.Step(0, 0.45f, t))
                : Colours.Mix(tipRadius, middleRadius, 1 - Colours.Step(0.45f, 1.08f, t)));
    }

    private void Strand(Bone bone, float blend, Func<float, Vector3> place, Func<float, float> radius)
    {
        const int Pieces = 16;
        for (var i = 0; i < Pieces; i++)
        {
            var (from, to) = ((float)i / Pieces, (i + 1f) / Pieces);
            Cone(bone, place(from), place(to), radius(from), radius(to), i == 0 ? blend : 0.014f);
        }
    }

    private void Add(Shape shape) => _solids[^1].Add(shape);
}

/// <summary>The ellipsoid on which a character's hair lies.</summary>
public readonly record struct Skull(Vector3 Centre, Vector3 Radii)
{
    public Vector3 At(Around place, float lift = 1)
    {
        var (side, up) = (float.DegreesToRadians(place.Side), float.DegreesToRadians(place.Up));
        var direction = new Vector3(MathF.Sin(side) * MathF.Cos(up), MathF.Sin(up), MathF.Cos(side) * MathF.Cos(up));
        return Centre + direction * Radii * lift;
    }
}

/// <summary>A place on the head in degrees. A side of 0 is the front and 90 is the left. Up to 90 is the crown.</summary>
public readonly record struct Around(float Side, float Up);
