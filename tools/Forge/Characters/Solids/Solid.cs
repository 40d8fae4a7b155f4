using System.Numerics;

namespace Kiv.Forge.Characters.Solids;

/// <summary>The colour of a solid at a point of its surface, in the resting pose.</summary>
public delegate Vector3 Paint(Vector3 point);

/// <summary>A square on the front of a solid.</summary>
public readonly record struct Print(float X, float Y, float HalfSize);

/// <summary>Shapes that flow together into one closed surface. A line is drawn between different solids.</summary>
public sealed class Solid(string name, Paint paint)
{
    private readonly List<Shape> _shapes = [];
    private Ball[] _balls = [];

    // PERF: bounding spheres, so that distant shapes can be skipped.
    private readonly record struct Ball(Vector3 Centre, float Reach, Shape Shape);

    public string Name => name;

    public Paint Paint => paint;

    /// <summary>The strength of the specular highlights.</summary>
    public float Gloss { get; init; } = 0.5f;

    /// <summary>Whether the face is drawn on this solid.</summary>
    public bool HasFace { get; init; }

    /// <summary>A hat replaces this solid. So the solids under it get no shadow and no hole from it.</summary>
    public bool IsHeadwear { get; set; }

    /// <summary>This solid stays when the character puts on a hat, although it belongs to the hair.</summary>
    public bool StaysUnderHat { get; set; }

    /// <summary>The place where the team's sign is printed.</summary>
    public Print? Print { get; init; }

    public IReadOnlyList<Shape> Shapes => _shapes;

    /// <summary>The centre of the solid's bounding sphere.</summary>
    public Vector3 Centre { get; private set; }

    public float Reach { get; private set; }

    public void Add(Shape shape)
    {
        _shapes.Add(shape);
        _balls = [.. _shapes.Select(part => new Ball(part.Centre, part.Reach + part.Blend, part))];
        var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var part in _shapes.Where(part => !part.Carves))
        {
            low = Vector3.Min(low, part.Centre - new Vector3(ReachOf(part)));
            high = Vector3.Max(high, part.Centre + new Vector3(ReachOf(part)));
        }
        Centre = (low + high) / 2;
        Reach = _shapes.Where(part => !part.Carves).Max(part => Vector3.Distance(part.Centre, Centre) + ReachOf(part));
    }

    public float Distance(Vector3 point)
    {
        var distance = float.MaxValue;
        foreach (ref readonly var ball in _balls.AsSpan())
        {
            var shape = ball.Shape;
            var least = Vector3.Distance(point, ball.Centre) - ball.Reach;
            if (shape.Carves ? least > -distance : least > distance)
                continue;
            var next = shape.Distance(point);
            if (shape.Carves)
                distance = -SmoothMin(-distance, next, shape.Blend);
            else
                distance = distance == float.MaxValue ? next : SmoothMin(distance, next, shape.Blend);
        }
        return distance;
    }

    /// <summary>The surface normal at the point.</summary>
    public Vector3 Normal(Vector3 point)
    {
        const float Step = 0.0015f;
        var sum = Vector3.Zero;
        foreach (var corner in Corners)
            sum += corner * Distance(point + corner * Step);
        return Vector3.Normalize(sum);
    }

    private static readonly Vector3[] Corners = [new(1, -1, -1), new(-1, -1, 1), new(-1, 1, -1), new(1, 1, 1)];

    private static float ReachOf(Shape shape) => shape.Reach + shape.Blend / 2;

    private static float SmoothMin(float a, float b, float blend)
    {
        var least = MathF.Min(a, b);
        if (blend <= 0)
            return least;
        var near = MathF.Max(blend - MathF.Abs(a - b), 0) / blend;
        return least - near * near * blend / 4;
    }
}
