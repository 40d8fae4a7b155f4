using System.Numerics;

namespace Kiv.Engine.Drawing;

/// <summary>A part of a texture, with its size in the world.</summary>
public sealed class Sprite
{
    public const float DefaultPixelsPerUnit = 64;

    public Sprite(Texture texture) : this(texture, new Rect(0, 0, texture.Width, texture.Height)) { }

    /// <param name="area">In pixels, counted from the texture's lower left corner.</param>
    public Sprite(Texture texture, Rect area)
    {
        Texture = texture;
        Area = area;
    }

    public string Name => Texture.Name;
    public Texture Texture { get; }
    public Rect Area { get; }

    /// <summary>The point of the sprite that is placed on its object, as a fraction of the size from the lower left corner.</summary>
    public Vector2 Pivot { get; init; } = new(0.5f, 0.5f);

    public float PixelsPerUnit { get; init; } = DefaultPixelsPerUnit;

    /// <summary>The widths in pixels of the edges that keep their size when the sprite is stretched.</summary>
    public Border Border { get; init; }

    /// <summary>
    /// The width in pixels of the space around the picture, which leaves room for its shadow. Only the interface uses it.
    /// </summary>
    public float Outset { get; init; }

    /// <summary>The size in world units.</summary>
    public Vector2 Size => Area.Size / PixelsPerUnit;

    /// <summary>The sprite's rectangle around the object's position, in world units.</summary>
    public Rect Bounds => new(-Pivot.X * Size.X, -Pivot.Y * Size.Y, Size.X, Size.Y);

    /// <summary>The sprite's part of the texture, as fractions from 0 to 1. The y axis points upwards.</summary>
    public Rect Uv => new(Area.X / Texture.Width, Area.Y / Texture.Height, Area.Width / Texture.Width, Area.Height / Texture.Height);
}

public readonly record struct Border(float Left, float Bottom, float Right, float Top)
{
    public bool IsNone => this == default;
}
