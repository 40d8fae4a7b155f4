using System.Numerics;

namespace Kiv.Engine.Scene;

/// <summary>
/// The size of the window, and the part of it that is drawn. Windows narrower than 4:3 or wider than 21:9 get bars. The interface has a
/// canvas of at least 1280x720 units, which is larger in the direction in which the view has more room.
/// </summary>
public sealed class Screen
{
    public const float CanvasWidth = 1280;
    public const float CanvasHeight = 720;
    private const float NarrowestAspect = 4f / 3;
    private const float WidestAspect = 21f / 9;

    internal Screen(int width, int height) => Resize(width, height, 1);

    public int Width { get; private set; }
    public int Height { get; private set; }
    public float DisplayScale { get; private set; } = 1;

    /// <summary>The drawn part of the window, in pixels from its lower left corner.</summary>
    public ViewArea View { get; private set; }

    /// <summary>The size of the canvas in units, which is at least 1280x720.</summary>
    public Vector2 CanvasSize { get; private set; }

    /// <summary>The number of pixels for each unit of the canvas.</summary>
    public float CanvasScale { get; private set; }

    public event Action? Resized;

    /// <summary>Converts pixels of the window to units of the canvas. Both count from the lower left corner.</summary>
    public Vector2 ToCanvas(Vector2 pixel) => (pixel - new Vector2(View.X, View.Y)) / CanvasScale;

    internal void Resize(int width, int height, float displayScale)
    {
        // A minimised window reports a size of 0. The last size stays then.
        if (width <= 0 || height <= 0)
            return;
        (Width, Height, DisplayScale) = (width, height, displayScale);
        var aspect = (float)width / height;
        var viewWidth = aspect > WidestAspect ? (int)MathF.Ceiling(height * WidestAspect) : width;
        var viewHeight = aspect < NarrowestAspect ? (int)MathF.Ceiling(width / NarrowestAspect) : height;
        View = new ViewArea((width - viewWidth) / 2, (height - viewHeight) / 2, viewWidth, viewHeight);
        CanvasScale = Math.Min(viewWidth / CanvasWidth, viewHeight / CanvasHeight);
        CanvasSize = new Vector2(viewWidth, viewHeight) / CanvasScale;
        Resized?.Invoke();
    }
}

public readonly record struct ViewArea(int X, int Y, int Width, int Height)
{
    public float Aspect => (float)Width / Height;
}
