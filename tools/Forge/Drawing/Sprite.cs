using SkiaSharp;

namespace Kiv.Forge.Drawing;

/// <summary>
/// A picture and its place: drawn around its pivot at 0, 0. The frame is the part of the drawing that is kept;
/// without one the picture is cut to what can be seen.
/// </summary>
sealed record Sprite(string Path, Action<SKCanvas> Draw)
{
    public SKRect? Frame { get; init; }

    /// <summary>What an automatic frame may hold at most, to every side of the pivot.</summary>
    public float Reach { get; init; } = 160;

    /// <summary>For nine-slice pictures: the unstretched margins at the left, top, right and bottom.</summary>
    public SKRect? Border { get; init; }

    /// <summary>Width of a rim beyond the control that carries the picture, for shadows and rings.</summary>
    public float Outset { get; init; }

    /// <summary>Pixels of the file for each unit of the drawing.</summary>
    public float Scale { get; init; } = 2;
}
