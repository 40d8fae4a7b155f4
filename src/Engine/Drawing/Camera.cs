using System.Numerics;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Drawing;

/// <summary>Shows a rectangle of the world, centred on its object, in the view or in a part of it.</summary>
[TemplateKind("camera")]
public sealed class Camera : Component
{
    /// <summary>How many units are seen from bottom to top; the width follows from the view.</summary>
    [Authored] public float Height { get; set; } = 11;

    /// <summary>In a view too narrow for this many units across, more is seen from bottom to top instead.</summary>
    [Authored] public float LeastWidth { get; set; }

    /// <summary>Bit n shows layer n.</summary>
    [Authored] public int Mask { get; set; } = 1 << Layers.Default;

    /// <summary>Cameras with higher places draw over those with lower ones.</summary>
    [Authored] public int Place { get; set; }

    /// <summary>Fills the camera's part of the view first; null leaves what is there.</summary>
    [Authored] public Color? Background { get; set; }

    /// <summary>The camera's part of the view, as shares from the lower left corner.</summary>
    public Rect Viewport { get; set; } = new(0, 0, 1, 1);

    /// <summary>Draws there in place of the window.</summary>
    public RenderTarget? Target { get; set; }

    /// <summary>Width to height.</summary>
    public float Aspect => (float)PixelArea.Width / Math.Max(1, PixelArea.Height);

    /// <summary>How many units are seen across and from bottom to top.</summary>
    public Vector2 Size
    {
        get
        {
            var aspect = Aspect;
            var height = Math.Max(Height, LeastWidth / aspect);
            return new Vector2(height * aspect, height);
        }
    }

    /// <summary>What is seen of the world; of a turned camera the rectangle round it.</summary>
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

    /// <summary>From pixels of the window, counted from the lower left corner, to the world.</summary>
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

    /// <summary>From the world to shares of the camera's part of the view: inside, both are from 0 to 1.</summary>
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
            // Depth is the renderer's own affair: what reaches the graphics card is flat.
            Matrix4x4.Invert(Transform.World, out var fromWorld);
            var size = Size;
            return fromWorld * Matrix4x4.CreateScale(2 / size.X, 2 / size.Y, 0);
        }
    }
}
