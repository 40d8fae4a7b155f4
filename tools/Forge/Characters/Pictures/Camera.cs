using System.Numerics;
using Kiv.Forge.Characters.Solids;

namespace Kiv.Forge.Characters.Pictures;

/// <summary>What a picture of a figure shows, and how its lines are drawn. Lengths are fractions of the figure's height.</summary>
public sealed record Camera
{
    public required int Width { get; init; }
    public required int Height { get; init; }

    /// <summary>How many pixels high the figure is.</summary>
    public required float Scale { get; init; }

    /// <summary>What stands in the middle of the picture.</summary>
    public Vector2 Centre { get; init; } = new(0, 0.5f);

    /// <summary>Degrees the figure turns to its left.</summary>
    public float Yaw { get; init; }

    /// <summary>Degrees the camera looks down.</summary>
    public float Pitch { get; init; } = 12;

    public float Outline { get; init; } = 0.022f;

    /// <summary>Lines inside the figure, as a share of the outline's width.</summary>
    public float InnerLine { get; init; } = 0.6f;

    /// <summary>Light comes from the upper left of the picture instead of being painted on.</summary>
    public bool LiveLight { get; init; }

    /// <summary>Samples on each side of a pixel.</summary>
    public int Samples { get; init; } = 3;

    internal Matrix4x4 View => Shape.Turn(new(0, Yaw, 0)) * Shape.Turn(new(Pitch, 0, 0));
}
