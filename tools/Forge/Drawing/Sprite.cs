using SkiaSharp;

namespace Kiv.Forge.Drawing;

/// <summary>
/// A picture that is drawn around its pivot at 0, 0. The frame is the part of the drawing that is saved. Without a
/// frame, the picture is cut to its visible part.
/// </summary>
sealed record Sprite(string Path, Action<SKCanvas> Draw)
{
    public SKRect? Frame { get; init; }

    /// <summary>The largest distance from the pivot that a picture without a frame may reach on each side.</summary>
    public float Reach { get; init; } = 160;

    /// <summary>For nine-slice pictures: the unstretched margins at the left, top, right and bottom.</summary>
    public SKRect? Border { get; init; }

    /// <summary>The width of the rim that reaches beyond the control with this picture, for shadows and rings.</summary>
    public float Outset { get; init; }

    /// <summary>The number of pixels in the file for each unit of the drawing.</summary>
    public float Scale { get; init; } = 2;
}
