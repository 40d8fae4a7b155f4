using System.Numerics;

namespace Kiv.Engine.Drawing;

/// <summary>A part of a texture with its size in the world.</summary>
public sealed class Sprite
{
    public const float DefaultPixelsPerUnit = 64;

    public Sprite(Texture texture) : this(texture, new Rect(0, 0, texture.Width, texture.Height)) { }

    /// <param name="area">In pixels, from the texture's lower left corner.</param>
    public Sprite(Texture texture, Rect area)
    {
        Texture = texture;
        Area = area;
    }

    public string Name => Texture.Name;
    public Texture Texture { get; }
    public Rect Area { get; }

    /// <summary>The point of the sprite that lies on its object, as a share of its size from the lower left corner.</summary>
    public Vector2 Pivot { get; init; } = new(0.5f, 0.5f);

    public float PixelsPerUnit { get; init; } = DefaultPixelsPerUnit;

    /// <summary>Widths in pixels that keep their size when the sprite is stretched.</summary>
    public Border Border { get; init; }

    /// <summary>How many pixels at each side lie outside the thing itself: room for its shadow. Only the interface cares.</summary>
    public float Outset { get; init; }

    /// <summary>Its size in units.</summary>
    public Vector2 Size => Area.Size / PixelsPerUnit;

    /// <summary>Its rectangle round the object's place, in units.</summary>
    public Rect Bounds => new(-Pivot.X * Size.X, -Pivot.Y * Size.Y, Size.X, Size.Y);

    /// <summary>Its part of the texture as shares from 0 to 1, y up.</summary>
    public Rect Uv => new(Area.X / Texture.Width, Area.Y / Texture.Height, Area.Width / Texture.Width, Area.Height / Texture.Height);
}

public readonly record struct Border(float Left, float Bottom, float Right, float Top)
{
    public bool IsNone => this == default;
}
