using System.Numerics;
using Kiv.Engine.Drawing.Animation;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Drawing;

/// <summary>Draws one sprite at the position of its object.</summary>
[TemplateKind("sprite")]
public sealed class SpriteRenderer : Renderer, IColored
{
    [Authored] public Sprite? Sprite { get; set; }
    [Authored] public Color Color { get; set; } = Color.White;

    /// <summary>A colour over the picture. Its alpha decides how strong it is.</summary>
    [Authored] public Color Overlay { get; set; }

    [Authored] public bool Additive { get; set; }
    [Authored] public bool FlipX { get; set; }

    /// <summary>
    /// The size in world units to which the sprite is stretched. Its border keeps its width. Null uses the sprite's own size.
    /// </summary>
    [Authored] public Vector2? Size { get; set; }

    /// <summary>The visible part of the picture, as fractions counted from the lower left corner. Bars that fill up use this.</summary>
    public Rect Part { get; set; } = new(0, 0, 1, 1);

    public Material? Material { get; set; }

    public override Rect? Bounds
    {
        get
        {
            var world = Transform.World;
            var size = Size ?? Sprite?.Size ?? Vector2.Zero;
            // Large enough for any pivot and rotation.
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
        if (FlipX)
            world = Matrix3x2.CreateScale(-1, 1) * world;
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
