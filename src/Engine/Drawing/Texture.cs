using System.Numerics;
using System.Runtime.InteropServices;

namespace Kiv.Engine.Drawing;

/// <summary>
/// A picture for drawing. It is sent to the graphics card when it is first drawn. Small textures share a page there, so that many sprites
/// can be drawn in one call.
/// </summary>
public sealed class Texture
{
    private Func<Picture> _read;
    private byte[]? _file;

    public Texture(int width, int height, Func<Picture> read)
    {
        (Width, Height) = (width, height);
        _read = read;
    }

    public Texture(Picture picture) : this(picture.Width, picture.Height, () => picture) { }

    public string Name { get; init; } = "";
    public int Width { get; private set; }
    public int Height { get; private set; }

    /// <summary>Whether the texture needs a page of its own, because its pixels will be replaced or released.</summary>
    public bool IsAlone { get; init; }

    /// <summary>
    /// Whether a texture with a page of its own is also drawn much smaller than it is. Without smaller versions, it would look jagged there.
    /// </summary>
    public bool IsAlsoSmall { get; init; }

    /// <summary>Whether the picture repeats beyond its edges, for patterns that scroll.</summary>
    public bool Repeat { get; init; }

    /// <summary>Whether the picture can be decoded again from its file. This is possible on any thread.</summary>
    internal bool IsFromFile => _file != null;

    /// <summary>Whether the texture stays on the graphics card even if it isn't drawn for a long time.</summary>
    internal bool IsKept { get; set; }

    /// <summary>The texture's place on the graphics card, or null if it isn't there.</summary>
    internal TexturePlace? Place { get; set; }

    /// <summary>Creates a texture from a PNG, JPEG or WebP file. Returns null for any other data.</summary>
    public static Texture? FromFile(string name, byte[] file, bool repeat = false) =>
        Picture.MeasureFile(file) is var (width, height)
            ? new Texture(width, height, () => Picture.Decode(file) ?? new Picture(width, height, new byte[width * height * 4]))
            {
                Name = name, Repeat = repeat, _file = file,
            }
            : null;

    public Picture Read() => _read();

    /// <summary>Replaces the picture everywhere where this texture is shown.</summary>
    public void Rewrite(Picture picture)
    {
        var fits = IsAlone && (picture.Width, picture.Height) == (Width, Height);
        _read = () => picture;
        Width = picture.Width;
        Height = picture.Height;
        _file = null;
        if (fits)
            Place?.Page.Owner?.Rewrite(this);
        else
            Release();
    }

    /// <summary>Removes the texture from the graphics card until it is drawn again.</summary>
    public void Release() => Place?.Page.Owner?.Remove(this);

    public override string ToString() => Name;

    /// <summary>Writes the pixels into rows that start <paramref name="stride"/> pixels apart.</summary>
    internal void ReadInto(Span<uint> target, int stride)
    {
        if (_file != null && Picture.DecodeInto(_file, target, stride))
            return;
        var pixels = MemoryMarshal.Cast<byte, uint>(Read().Pixels);
        for (var y = 0; y < Height; y++)
            pixels.Slice(y * Width, Width).CopyTo(target[(y * stride)..]);
    }
}

/// <summary>The part of a page that a texture covers. Both vectors are fractions of the page, and the y axis points downwards.</summary>
internal sealed record TexturePlace(TexturePage Page, Vector2 Origin, Vector2 Scale)
{
    /// <summary>The room on a shared page, or null if the texture has a page of its own.</summary>
    public PageRoom? Room { get; init; }

    /// <summary>
    /// Converts a part of the texture, with the y axis upwards, to a part of the page, with the y axis downwards. So the result's Top is
    /// the picture's lower edge.
    /// </summary>
    public Rect Map(Rect uv) => new(Origin.X + uv.X * Scale.X, Origin.Y + (1 - uv.Top) * Scale.Y, uv.Width * Scale.X, uv.Height * Scale.Y);
}
