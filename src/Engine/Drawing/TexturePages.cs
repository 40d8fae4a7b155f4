using System.Numerics;
using Kiv.Engine.Platform;

namespace Kiv.Engine.Drawing;

/// <summary>Gathers small textures on large pages of the graphics card.</summary>
internal sealed class TexturePages(IGraphicsDevice device)
{
    private const int PageSize = 2048;
    private const int GatheredSize = 4096;
    private const int LargestShared = 1024;

    // Half and quarter sizes are kept too. A rim of four pixels stays one pixel wide in the smallest, so neighbours never mix.
    private const int Levels = 2;
    private const int Rim = 1 << Levels;

    private readonly List<TexturePage> _pages = [];
    private Texture[] _gathered = [];

    public TexturePlace Place(Texture texture)
    {
        if (texture.Place is { } place && place.Page.Owner == this)
            return place;
        return texture.Place = IsShared(texture) ? PlaceOnPage(texture) : NewPage(texture);
    }

    /// <summary>Moves the textures to one page just large enough for them. Those gathered before give theirs up.</summary>
    public void Gather(IEnumerable<Texture> textures)
    {
        Texture[] all = [.. textures.Where(IsShared).Distinct().OrderByDescending(texture => texture.Height)];
        if (all.SequenceEqual(_gathered) && all.All(texture => texture.Place?.Page == all[0].Place?.Page && texture.Place != null))
            return;
        foreach (var texture in _gathered.Concat(all))
            Remove(texture);
        _gathered = all;

        var plan = new TexturePage(this, GatheredSize, GatheredSize) { Texture = 0 };
        List<(Texture Texture, int X, int Y)> places = [];
        foreach (var texture in all)
            if (plan.TryTake(WithRim(texture.Width), WithRim(texture.Height), out var x, out var y))
                places.Add((texture, x, y));
        if (places.Count == 0)
            return;
        var page = CreatePage(GatheredSize, plan.Top);
        foreach (var (texture, x, y) in places)
            texture.Place = Write(page, x, y, texture, WithRim(texture.Read()));
    }

    /// <summary>Gives the texture a page of its own, so that all of it is at 0 to 1.</summary>
    public TexturePlace PlaceAlone(Texture texture)
    {
        if (texture.Place is { } place && place.Page.Owner == this && place.Scale == Vector2.One)
            return place;
        Remove(texture);
        return texture.Place = NewPage(texture);
    }

    /// <summary>The device draws render targets from the bottom up, so they are read the other way round.</summary>
    public void Adopt(Texture texture, int existing) =>
        texture.Place = new TexturePlace(new TexturePage(this, texture.Width, texture.Height) { Texture = existing, Used = 1 },
            Vector2.UnitY, new Vector2(1, -1));

    /// <summary>Gives up a texture's room. A page is used again when its last texture has left.</summary>
    public void Remove(Texture texture)
    {
        if (texture.Place is not { } place || place.Page.Owner != this)
            return;
        texture.Place = null;
        if (--place.Page.Used > 0)
            return;
        _pages.Remove(place.Page);
        device.DeleteTexture(place.Page.Texture);
    }

    /// <summary>Sends the picture of a texture that has a page of its own again.</summary>
    public void Rewrite(Texture texture) => Write(texture.Place!.Page.Texture, 0, 0, texture.Read(), 0);

    private static bool IsShared(Texture texture) => !texture.IsAlone && !texture.Repeat && texture.Width <= LargestShared && texture.Height <= LargestShared;

    private TexturePage CreatePage(int width, int height) =>
        new(this, width, height) { Texture = device.CreateTexture(new TextureSpec(width, height) { SmallerLevels = Levels }) };

    private TexturePlace NewPage(Texture texture)
    {
        var picture = texture.Read();

        // Scenery is never drawn much smaller than it is, and smaller levels cost a quarter of the time where no graphics card draws.
        var levels = IsShared(texture) ? Levels : 0;
        var page = new TexturePage(this, picture.Width, picture.Height)
        {
            Texture = device.CreateTexture(new TextureSpec(picture.Width, picture.Height) { Repeat = texture.Repeat, SmallerLevels = levels }),
            Used = 1,
        };
        Write(page.Texture, 0, 0, picture, levels);
        return new TexturePlace(page, Vector2.Zero, Vector2.One);
    }

    private TexturePlace PlaceOnPage(Texture texture)
    {
        var picture = WithRim(texture.Read());
        foreach (var page in _pages)
            if (page.TryTake(picture.Width, picture.Height, out var x, out var y))
                return Write(page, x, y, texture, picture);

        var created = CreatePage(PageSize, PageSize);
        _pages.Add(created);
        created.TryTake(picture.Width, picture.Height, out var left, out var top);
        return Write(created, left, top, texture, picture);
    }

    private TexturePlace Write(TexturePage page, int x, int y, Texture texture, Picture picture)
    {
        page.Used++;
        Write(page.Texture, x, y, picture, Levels);
        var origin = new Vector2(x + Rim, y + Rim) / page.Size;
        return new TexturePlace(page, origin, new Vector2(texture.Width, texture.Height) / page.Size);
    }

    private void Write(int texture, int x, int y, Picture picture, int levels)
    {
        device.WriteTexture(texture, 0, new PixelArea(x, y, picture.Width, picture.Height), picture.Pixels);
        for (var level = 1; level <= levels; level++)
        {
            picture = Halve(picture);
            device.WriteTexture(texture, level, new PixelArea(x >> level, y >> level, picture.Width, picture.Height), picture.Pixels);
        }
    }

    /// <summary>Repeats the outermost pixels round the picture, and more at the right and bottom until its size divides evenly.</summary>
    private static Picture WithRim(Picture picture)
    {
        var (width, height) = (WithRim(picture.Width), WithRim(picture.Height));
        var pixels = new byte[width * height * 4];
        for (var y = 0; y < height; y++)
        {
            var source = Math.Clamp(y - Rim, 0, picture.Height - 1) * picture.Width * 4;
            var row = picture.Pixels.AsSpan(source, picture.Width * 4);
            var target = pixels.AsSpan(y * width * 4, width * 4);
            row.CopyTo(target[(Rim * 4)..]);
            for (var x = 0; x < Rim; x++)
                row[..4].CopyTo(target[(x * 4)..]);
            for (var x = Rim + picture.Width; x < width; x++)
                row[^4..].CopyTo(target[(x * 4)..]);
        }
        return new Picture(width, height, pixels);
    }

    private static int WithRim(int length) => (length + 3 * Rim - 1) / Rim * Rim;

    private static Picture Halve(Picture picture)
    {
        var (width, height) = (Math.Max(1, picture.Width / 2), Math.Max(1, picture.Height / 2));
        var (from, stride) = (picture.Pixels, picture.Width * 4);
        var right = picture.Width > 1 ? 4 : 0;
        var below = picture.Height > 1 ? stride : 0;
        var pixels = new byte[width * height * 4];
        for (var y = 0; y < height; y++)
            for (var x = 0; x < width; x++)
                for (var channel = 0; channel < 4; channel++)
                {
                    var at = 2 * y * stride + 2 * x * 4 + channel;
                    pixels[(y * width + x) * 4 + channel] = (byte)((from[at] + from[at + right] + from[at + below] + from[at + right + below] + 2) / 4);
                }
        return new Picture(width, height, pixels);
    }
}

/// <summary>One texture of the graphics card, filled in rows of similar height.</summary>
internal sealed class TexturePage(TexturePages? owner, int width, int height)
{
    private readonly List<Shelf> _shelves = [];

    public Vector2 Size => new(width, height);

    /// <summary>Where the last row ends.</summary>
    public int Top { get; private set; }
    public TexturePages? Owner => owner;
    public required int Texture { get; init; }
    public int Used { get; set; }

    public bool TryTake(int itemWidth, int itemHeight, out int x, out int y)
    {
        Shelf? best = null;
        foreach (var shelf in _shelves)
            if (shelf.Height >= itemHeight && shelf.Height <= itemHeight * 3 / 2 && width - shelf.Right >= itemWidth
                && (best == null || shelf.Height < best.Height))
                best = shelf;
        if (best == null && height - Top >= itemHeight && itemWidth <= width)
        {
            _shelves.Add(best = new Shelf(Top, itemHeight));
            Top += itemHeight;
        }
        (x, y) = (best?.Right ?? 0, best?.Y ?? 0);
        if (best == null)
            return false;
        best.Right += itemWidth;
        return true;
    }

    private sealed class Shelf(int y, int height)
    {
        public int Y => y;
        public int Height => height;
        public int Right { get; set; }
    }
}
