using Kiv.Engine.Platform;

namespace Kiv.Engine.Drawing;

/// <summary>A part of a shared texture page. It can hold different textures one after another.</summary>
internal sealed class PageRoom(TexturePage page, PixelArea area)
{
    public TexturePage Page => page;
    public PixelArea Area => area;
    public int Pixels => area.Width * area.Height;
    public Texture? Holder { get; set; }

    /// <summary>The number of searches for unused pages since the texture was last drawn.</summary>
    public int Unseen { get; set; }

    public bool IsFree(int patience) => Holder == null || Unseen > patience && !Holder.IsKept;

    public bool Fits(int width, int height) => width <= area.Width && height <= area.Height;

    /// <summary>Removes the texture from the page. When it is drawn again, it gets a new place.</summary>
    public void Vacate()
    {
        if (Holder == null)
            return;
        page.Textures.Remove(Holder);
        (Holder.Place, Holder) = (null, null);
    }
}
