using System.Numerics;

namespace Kiv.Engine.Drawing;

/// <summary>One texture of the graphics card, filled in rows of similar height.</summary>
internal sealed class TexturePage(TexturePages? owner, int width, int height)
{
    private readonly List<Shelf> _shelves = [];

    public Vector2 Size => new(width, height);

    /// <summary>Where the last row ends.</summary>
    public int Top { get; private set; }
    public TexturePages? Owner => owner;
    public required int Texture { get; init; }

    /// <summary>Those that have room on it.</summary>
    public HashSet<Texture> Textures { get; } = [];

    /// <summary>What was taken of it, if all small textures share it.</summary>
    public List<PageRoom> Rooms { get; } = [];

    /// <summary>How often unused pages were looked for since it was last drawn.</summary>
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
