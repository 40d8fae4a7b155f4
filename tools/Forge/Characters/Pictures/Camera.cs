using System.Numerics;
using Kiv.Forge.Characters.Solids;

namespace Kiv.Forge.Characters.Pictures;

/// <summary>
/// Describes which part of a figure a picture shows, and how its lines are drawn. Lengths are fractions of the figure's height.
/// </summary>
public sealed record Camera
{
    public required int Width { get; init; }
    public required int Height { get; init; }

    /// <summary>The height of the figure in pixels.</summary>
    public required float Scale { get; init; }

    /// <summary>The point of the figure that is in the middle of the picture.</summary>
    public Vector2 Centre { get; init; } = new(0, 0.5f);

    /// <summary>How many degrees the figure turns to its left.</summary>
    public float Yaw { get; init; }

    /// <summary>How many degrees the camera looks down.</summary>
    public float Pitch { get; init; } = 12;

    public float Outline { get; init; } = 0.022f;

    /// <summary>The width of lines inside the figure, as a fraction of the outline's width.</summary>
    public float InnerLine { get; init; } = 0.6f;

    /// <summary>Whether the light comes from the upper left of the picture. Otherwise the light is fixed to the figure.</summary>
    public bool LiveLight { get; init; }

    /// <summary>The number of samples along each side of a pixel.</summary>
    public int Samples { get; init; } = 3;

    internal Matrix4x4 View => Shape.Turn(new(0, Yaw, 0)) * Shape.Turn(new(Pitch, 0, 0));
}
