using System.Numerics;
using System.Runtime.InteropServices;

namespace Kiv.Engine.Drawing;

/// <summary>
/// A picture to draw with. It reaches the graphics card when it is first drawn; small ones share a page there,
/// so that many sprites go out in one call.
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

    /// <summary>Keeps it off the shared pages: for one that is rewritten or released.</summary>
    public bool IsAlone { get; init; }

    /// <summary>Goes on for ever when drawn beyond its edges, for patterns that scroll.</summary>
    public bool Repeat { get; init; }

    /// <summary>Its picture can be read again, by any thread.</summary>
    internal bool IsFromFile => _file != null;

    /// <summary>Stays on the graphics card however long it isn't drawn.</summary>
    internal bool IsKept { get; set; }

    /// <summary>Where the renderer keeps it, or null until then.</summary>
    internal TexturePlace? Place { get; set; }

    /// <summary>Reads a PNG, JPEG or WebP file; null when it is none.</summary>
    public static Texture? FromFile(string name, byte[] file, bool repeat = false) =>
        Picture.MeasureFile(file) is var (width, height)
            ? new Texture(width, height, () => Picture.Decode(file) ?? new Picture(width, height, new byte[width * height * 4]))
            {
                Name = name, Repeat = repeat, _file = file,
            }
            : null;

    public Picture Read() => _read();

    /// <summary>Everything that shows this texture shows the new picture from now on.</summary>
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

    /// <summary>Gives up its room on the graphics card, until it is drawn again.</summary>
    public void Release() => Place?.Page.Owner?.Remove(this);

    public override string ToString() => Name;

    /// <summary>Writes its pixels in rows that begin <paramref name="stride"/> pixels apart.</summary>
    internal void ReadInto(Span<uint> target, int stride)
    {
        if (_file != null && Picture.DecodeInto(_file, target, stride))
            return;
        var pixels = MemoryMarshal.Cast<byte, uint>(Read().Pixels);
        for (var y = 0; y < Height; y++)
            pixels.Slice(y * Width, Width).CopyTo(target[(y * stride)..]);
    }
}

/// <summary>A texture's part of a page; both vectors are shares of the page, y down.</summary>
internal sealed record TexturePlace(TexturePage Page, Vector2 Origin, Vector2 Scale)
{
    /// <summary>Null unless it is on one of the pages that all small textures share.</summary>
    public PageRoom? Room { get; init; }

    /// <summary>From shares of the texture, y up, to shares of the page, y down: the result's Top is where the area's bottom lies.</summary>
    public Rect Map(Rect uv) => new(Origin.X + uv.X * Scale.X, Origin.Y + (1 - uv.Top) * Scale.Y, uv.Width * Scale.X, uv.Height * Scale.Y);
}
