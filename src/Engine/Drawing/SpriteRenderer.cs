using System.Numerics;
using Kiv.Engine.Drawing.Animation;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Drawing;

/// <summary>Draws one sprite at its object's place.</summary>
[TemplateKind("sprite")]
public sealed class SpriteRenderer : Renderer, IColored
{
    [Authored] public Sprite? Sprite { get; set; }
    [Authored] public Color Color { get; set; } = Color.White;

    /// <summary>Laid over the picture as strongly as its alpha.</summary>
    [Authored] public Color Overlay { get; set; }

    [Authored] public bool Additive { get; set; }
    [Authored] public bool FlipX { get; set; }
    [Authored] public bool FlipY { get; set; }

    /// <summary>Stretches the sprite to this size in units; its border keeps its own. Null is the sprite's size.</summary>
    [Authored] public Vector2? Size { get; set; }

    /// <summary>Shows only this part of the picture, in its place: shares of its size from the lower left corner. For bars that fill.</summary>
    public Rect Part { get; set; } = new(0, 0, 1, 1);

    public Material? Material { get; set; }

    public override Rect? Bounds
    {
        get
        {
            var world = Transform.World;
            var size = Size ?? Sprite?.Size ?? Vector2.Zero;
            // Wide enough for every pivot and turn.
            var reach = (MathF.Abs(world.M11) + MathF.Abs(world.M21)) * size.X + (MathF.Abs(world.M12) + MathF.Abs(world.M22)) * size.Y;
            return Rect.Around(new Vector2(world.M41, world.M42), new Vector2(2 * reach));
        }
    }

    public override void Draw(Renderer2D renderer)
    {
        if (Sprite == null || Color.A <= 0)
            return;
        var look = new Look(Color) { Overlay = Overlay, Additive = Additive, Material = Material };
        var world = Transform.World.Flat();
        if (FlipX || FlipY)
            world = Matrix3x2.CreateScale(FlipX ? -1 : 1, FlipY ? -1 : 1) * world;
        if (Part != new Rect(0, 0, 1, 1))
            renderer.Draw(Sprite.Texture, PartOf(AreaOf(Sprite)), PartOf(Sprite.Uv), world, SortKey, look);
        else if (Size == null)
            renderer.Draw(Sprite, world, SortKey, look);
        else
            renderer.DrawStretched(Sprite, AreaOf(Sprite), world, SortKey, look);
    }

    private Rect AreaOf(Sprite sprite) =>
        Size is { } size ? new Rect(-sprite.Pivot.X * size.X, -sprite.Pivot.Y * size.Y, size.X, size.Y) : sprite.Bounds;

    private Rect PartOf(Rect whole) =>
        new(whole.X + Part.X * whole.Width, whole.Y + Part.Y * whole.Height, Part.Width * whole.Width, Part.Height * whole.Height);
}
