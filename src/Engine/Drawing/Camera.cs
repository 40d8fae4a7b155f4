using System.Numerics;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Drawing;

/// <summary>
/// Shows a rectangle of the world in the window or in a part of it. The camera's object is in the middle of the rectangle.
/// </summary>
[TemplateKind("camera")]
public sealed class Camera : Component
{
    /// <summary>The visible height in world units. The width depends on the shape of the window.</summary>
    [Authored] public float Height { get; set; } = 11;

    /// <summary>The smallest visible width in world units. In a narrow window the visible height increases instead.</summary>
    [Authored] public float LeastWidth { get; set; }

    /// <summary>The visible layers. Bit n stands for layer n.</summary>
    [Authored] public int Mask { get; set; } = 1 << Layers.Default;

    /// <summary>The camera's order. Cameras with a higher number draw over those with a lower one.</summary>
    [Authored] public int Place { get; set; }

    /// <summary>The colour that fills the camera's part of the window first. Null keeps what is already drawn there.</summary>
    [Authored] public Color? Background { get; set; }

    /// <summary>The camera's part of the window, as fractions counted from the lower left corner.</summary>
    public Rect Viewport { get; set; } = new(0, 0, 1, 1);

    /// <summary>If set, the camera draws to this target instead of the window.</summary>
    public RenderTarget? Target { get; set; }

    /// <summary>The width divided by the height.</summary>
    public float Aspect => (float)PixelArea.Width / Math.Max(1, PixelArea.Height);

    /// <summary>The visible width and height in world units.</summary>
    public Vector2 Size
    {
        get
        {
            var aspect = Aspect;
            var height = Math.Max(Height, LeastWidth / aspect);
            return new Vector2(height * aspect, height);
        }
    }

    /// <summary>The visible part of the world. If the camera is rotated, this is the rectangle that encloses it.</summary>
    public Rect Area
    {
        get
        {
            var size = Size;
            var turn = Transform.World;
            var across = Vector2.Abs(new Vector2(turn.M11, turn.M12)) * size.X + Vector2.Abs(new Vector2(turn.M21, turn.M22)) * size.Y;
            return Rect.Around(new Vector2(turn.M41, turn.M42), across);
        }
    }

    public bool Shows(int layer) => (Mask & 1 << layer) != 0;

    /// <summary>Converts a position in the window to the world. Pixels are counted from the lower left corner.</summary>
    public Vector2 ToWorld(Vector2 pixel)
    {
        var area = PixelArea;
        var seen = (pixel - new Vector2(area.X, area.Y)) / new Vector2(area.Width, area.Height) - new Vector2(0.5f);
        return Vector2.Transform(seen * Size, Transform.World);
    }

    public Vector2 ToPixels(Vector2 world)
    {
        var area = PixelArea;
        return new Vector2(area.X, area.Y) + ToView(world) * new Vector2(area.Width, area.Height);
    }

    /// <summary>
    /// Converts a position in the world to fractions of the camera's part of the window. Both are between 0 and 1 if the position is
    /// visible.
    /// </summary>
    public Vector2 ToView(Vector2 world)
    {
        var clip = Vector4.Transform(new Vector4(world, 0, 1), Matrix);
        return (new Vector2(clip.X, clip.Y) + Vector2.One) / 2;
    }

    internal View View => new(Matrix, PixelArea) { Target = Target?.Texture ?? 0, Clear = Background };

    protected override void OnEnable() => Host.Graphics.Add(this);

    protected override void OnDisable() => Host.Graphics.Remove(this);

    private PixelArea PixelArea
    {
        get
        {
            var view = Target == null ? Host.Screen.View : new ViewArea(0, 0, Target.Width, Target.Height);
            var left = view.X + (int)MathF.Round(Viewport.Left * view.Width);
            var bottom = view.Y + (int)MathF.Round(Viewport.Bottom * view.Height);
            return new PixelArea(left, bottom, (int)MathF.Round(Viewport.Width * view.Width), (int)MathF.Round(Viewport.Height * view.Height));
        }
    }

    private Matrix4x4 Matrix
    {
        get
        {
            // The graphics card needs no depth, because the renderer has already sorted everything. So the z axis is scaled to 0.
            Matrix4x4.Invert(Transform.World, out var fromWorld);
            var size = Size;
            return fromWorld * Matrix4x4.CreateScale(2 / size.X, 2 / size.Y, 0);
        }
    }
}
