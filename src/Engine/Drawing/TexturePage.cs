using System.Numerics;

namespace Kiv.Engine.Drawing;

/// <summary>A texture on the graphics card that contains many small ones, arranged in rows of similar height.</summary>
internal sealed class TexturePage(TexturePages? owner, int width, int height)
{
    private readonly List<Shelf> _shelves = [];

    public Vector2 Size => new(width, height);

    /// <summary>The position at which the last row ends.</summary>
    public int Top { get; private set; }
    public TexturePages? Owner => owner;
    public required int Texture { get; init; }

    /// <summary>The textures that have a place on this page.</summary>
    public HashSet<Texture> Textures { get; } = [];

    /// <summary>The rooms of this page, if it is one of those that all small textures share.</summary>
    public List<PageRoom> Rooms { get; } = [];

    /// <summary>The number of searches for unused pages since this page was last drawn.</summary>
    public int Unseen { get; set; }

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
