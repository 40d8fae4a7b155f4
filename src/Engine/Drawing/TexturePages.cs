using System.Numerics;
using Kiv.Engine.Platform;
using static Kiv.Engine.Drawing.PagePicture;

namespace Kiv.Engine.Drawing;

/// <summary>Sends textures to the graphics card, where small ones share large pages.</summary>
internal sealed class TexturePages(IGraphicsDevice device)
{
    private const int PageSize = 2048;

    /// <summary>
    /// The most rows of a page for <see cref="Gather"/>. Each card with OpenGL 3.3 supports this. A high page has less empty room than a
    /// wide one, because few textures are as high as the highest.
    /// </summary>
    private const int MostGatheredRows = 8192;
    private const int LargestShared = 1024;

    /// <summary>
    /// A whole page takes 21 MB. After this many whole pages, new ones are small. They need a few more draw calls, but can be freed one by
    /// one.
    /// </summary>
    private const int MostWholePages = 6, SmallPageSize = 256;

    /// <summary>
    /// Larger textures get a page of their own, so that they can be freed one by one. Only few of them are visible at once. <see
    /// cref="Gather"/> ignores this limit.
    /// </summary>
    private const int MostPixelsOnPage = 100_000;

    // The limits per frame, in pixels. Either takes a few milliseconds.
    private const int MostDecoded = 300_000, MostSent = 2_000_000;

    private readonly List<TexturePage> _pages = [], _pagesOfOne = [];
    private readonly Dictionary<Texture, (TexturePage Page, int X, int Y)> _reserved = [];
    private readonly Dictionary<Texture, (Task<PagePicture> Picture, bool IsAlone)> _ordered = [];
    private readonly Texture _blank = new(new Picture(1, 1, new byte[4])) { IsAlone = true };
    private Texture[] _gathered = [];
    private int _decoded, _patience;

    /// <inheritdoc cref="Renderer2D.Streams"/>
    public bool Streams { get; set; }

    /// <inheritdoc cref="Renderer2D.LacksPictures"/>
    public bool LacksPictures { get; private set; }

    public TexturePlace Place(Texture texture) =>
        Drawn(texture.Place is { } place && place.Page.Owner == this ? place : Bring(texture, isAlone: !GoesOnPage(texture)));

    /// <summary>Gives the texture a page of its own, so that its uv cover the whole page from 0 to 1.</summary>
    public TexturePlace PlaceAlone(Texture texture) =>
        Drawn(texture.Place is { } place && place.Page.Owner == this && place.Scale == Vector2.One ? place : Bring(texture, isAlone: true));

    /// <summary>Sends the pictures that other threads have finished decoding.</summary>
    public void BeginFrame()
    {
        (_decoded, LacksPictures) = (0, false);
        var sent = 0;
        foreach (var (texture, (picture, isAlone)) in _ordered)
        {
            if (!picture.IsCompleted || sent >= MostSent)
                continue;
            sent += texture.Width * texture.Height;
            Bring(texture, isAlone);
        }
    }

    /// <summary>Sends the texture to the graphics card before it is drawn.</summary>
    public void Prepare(Texture texture)
    {
        if (!Streams || !texture.IsFromFile)
            Place(texture);
        else if (texture.Place?.Page.Owner != this && !_ordered.ContainsKey(texture))
            Order(texture, isAlone: !GoesOnPage(texture));
    }

    /// <summary>
    /// Moves the textures to a single page that is just large enough for them. The textures of the last call lose their places.
    /// </summary>
    public void Gather(IEnumerable<Texture> textures)
    {
        Texture[] all = [.. textures.Where(IsShared).Distinct().OrderByDescending(texture => texture.Height)];
        if (all.SequenceEqual(_gathered) && all.All(texture => PageOf(texture) is { } page && page == PageOf(all[0])))
            return;
        foreach (var texture in _gathered.Concat(all))
            Remove(texture);
        _gathered = all;

        var plan = new TexturePage(this, PageSize, MostGatheredRows) { Texture = 0 };
        List<(Texture Texture, int X, int Y)> places = [];
        foreach (var texture in all)
            if (plan.TryTake(WithRim(texture.Width), WithRim(texture.Height), out var x, out var y))
                places.Add((texture, x, y));
        if (places.Count == 0)
            return;
        var page = CreatePage(PageSize, plan.Top);
        foreach (var (texture, x, y) in places)
        {
            _reserved[texture] = (page, x, y);
            page.Textures.Add(texture);
            Prepare(texture);
        }
    }

    /// <summary>Render targets are stored upside down, so the texture's place is mirrored.</summary>
    public void Adopt(Texture texture, int existing) =>
        texture.Place = new TexturePlace(new TexturePage(this, texture.Width, texture.Height) { Texture = existing, Textures = { texture } },
            Vector2.UnitY, new Vector2(1, -1));

    /// <summary>Removes a texture from its page. The page is deleted after its last texture was removed.</summary>
    public void Remove(Texture texture)
    {
        _ordered.Remove(texture);
        if (PageOf(texture) is not { } page)
            return;
        texture.Place?.Room?.Holder = null;
        texture.Place = null;
        _reserved.Remove(texture);
        page.Textures.Remove(texture);
        if (page.Textures.Count > 0)
            return;
        _pages.Remove(page);
        _pagesOfOne.Remove(page);
        device.DeleteTexture(page.Texture);
    }

    /// <inheritdoc cref="Renderer2D.ReleaseUnused"/>
    public void ReleaseUnused(int patience)
    {
        _patience = patience;
        foreach (var room in _pages.SelectMany(static page => page.Rooms))
            room.Unseen++;
        foreach (var page in _pages.Concat(_pagesOfOne).ToArray())
            if (++page.Unseen > patience && !page.Textures.Any(static texture => texture.IsKept))
                foreach (var texture in page.Textures.ToArray())
                    Remove(texture);
    }

    /// <summary>Sends the changed picture of a texture that has a page of its own.</summary>
    public void Rewrite(Texture texture) => Read(texture, isAlone: true).Send(device, texture.Place!.Page.Texture, 0, 0);

    private static bool IsShared(Texture texture) => !texture.IsAlone && !texture.Repeat && texture.Width <= LargestShared && texture.Height <= LargestShared;

    private static TexturePlace Drawn(TexturePlace place)
    {
        place.Page.Unseen = 0;
        place.Room?.Unseen = 0;
        return place;
    }

    // Apart from photos, only textures that can share a page get smaller versions. Large scenery is never drawn much smaller than it is,
    // and without a graphics card the smaller versions take a quarter of the time.
    private static PagePicture Read(Texture texture, bool isAlone) =>
        new(texture, hasRim: !isAlone, IsShared(texture) || texture.IsAlsoSmall ? Levels : 0);

    private bool GoesOnPage(Texture texture) => _reserved.ContainsKey(texture) || IsShared(texture) && texture.Width * texture.Height <= MostPixelsOnPage;

    private TexturePage? PageOf(Texture texture) =>
        texture.Place?.Page is { } page && page.Owner == this ? page : _reserved.GetValueOrDefault(texture).Page;

    /// <summary>Returns the place of a blank texture while another thread still decodes this one.</summary>
    private TexturePlace Bring(Texture texture, bool isAlone)
    {
        if (Fetch(texture, isAlone) is not { } picture)
        {
            LacksPictures = true;
            return Place(_blank);
        }
        _ordered.Remove(texture);
        return texture.Place = isAlone ? PutAlone(texture, picture) : PutOnPage(texture, picture);
    }

    private PagePicture? Fetch(Texture texture, bool isAlone)
    {
        if (!Streams || !texture.IsFromFile)
            return Read(texture, isAlone);
        var isOrdered = _ordered.TryGetValue(texture, out var order) && order.IsAlone == isAlone;
        if (isOrdered && order.Picture.IsCompleted && _ordered.Remove(texture))
            return order.Picture.GetAwaiter().GetResult();
        if (_decoded + texture.Width * texture.Height is <= MostDecoded and var decoded)
        {
            _decoded = decoded;
            return Read(texture, isAlone);
        }
        if (!isOrdered)
            Order(texture, isAlone);
        return null;
    }

    private void Order(Texture texture, bool isAlone) => _ordered[texture] = (Task.Run(() => Read(texture, isAlone)), isAlone);

    private TexturePage CreatePage(int width, int height) =>
        new(this, width, height) { Texture = device.CreateTexture(new TextureSpec(width, height) { SmallerLevels = Levels }) };

    private TexturePlace PutAlone(Texture texture, PagePicture picture)
    {
        Remove(texture);
        var spec = new TextureSpec(picture.Width, picture.Height) { Repeat = texture.Repeat, SmallerLevels = picture.SmallerLevels };
        var page = new TexturePage(this, spec.Width, spec.Height) { Texture = device.CreateTexture(spec), Textures = { texture } };
        picture.Send(device, page.Texture, 0, 0);
        _pagesOfOne.Add(page);
        return new TexturePlace(page, Vector2.Zero, Vector2.One);
    }

    private TexturePlace PutOnPage(Texture texture, PagePicture picture)
    {
        if (_reserved.Remove(texture, out var reserved))
            return PutAt(texture, picture, reserved.Page, reserved.X, reserved.Y);
        var room = TakeRoom(picture.Width, picture.Height);
        room.Vacate();
        (room.Holder, room.Unseen, room.Page.Unseen) = (texture, 0, 0);
        return PutAt(texture, picture, room.Page, room.Area.X, room.Area.Y) with { Room = room };
    }

    private TexturePlace PutAt(Texture texture, PagePicture picture, TexturePage page, int x, int y)
    {
        picture.Send(device, page.Texture, x, y);
        page.Textures.Add(texture);
        return new TexturePlace(page, new Vector2(x + Rim, y + Rim) / page.Size, new Vector2(texture.Width, texture.Height) / page.Size);
    }

    /// <summary>
    /// Uses free places first, then those of textures that were deleted or haven't been drawn for long, and only then a new page. A page
    /// can't be freed while any of its textures is in use.
    /// </summary>
    private PageRoom TakeRoom(int width, int height)
    {
        foreach (var page in _pages)
            if (page.TryTake(width, height, out var x, out var y))
            {
                page.Rooms.Add(new PageRoom(page, new PixelArea(x, y, width, height)));
                return page.Rooms[^1];
            }
        var free = _pages.SelectMany(static page => page.Rooms).Where(room => room.Fits(width, height) && room.IsFree(_patience));
        if (free.MinBy(static room => room.Pixels) is { } tightest)
            return tightest;
        var side = _pages.Count(static page => page.Size.X == PageSize) < MostWholePages ? PageSize : SmallPageSize;
        _pages.Add(CreatePage(Math.Max(width, side), Math.Max(height, side)));
        return TakeRoom(width, height);
    }
}
