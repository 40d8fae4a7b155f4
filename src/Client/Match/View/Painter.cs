using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Text;
using SortKey = Kiv.Engine.Drawing.SortKey;

namespace Kiv.Client.Match;

/// <summary>Draws single sprites on the board. Positions are in cells. A sprite is placed so that its pivot is at its position.</summary>
/// <param name="nearer">How much nearer to the camera everything is drawn.</param>
/// <param name="opacity">The opacity of everything that is drawn.</param>
public readonly struct Painter(Renderer2D renderer, float nearer = 0, float opacity = 1)
{
    private static readonly Color Well = Color.Parse("#3B2A6BC0");

    public Renderer2D Renderer { get; } = renderer;

    /// <summary>Draws signs in front of all other signs.</summary>
    public Painter InFront() => new(Renderer, nearer + 1, opacity);

    /// <summary>Draws signs in front of the frame around a large board, so that it cuts nothing off.</summary>
    public Painter AboveFrame() => new(Renderer, nearer + Depth.Signs - Depth.Frame + 1, opacity);

    public Painter Faded(float share) => new(Renderer, nearer, opacity * share);

    public void Put(Sprite? sprite, Vector2 at, float z, int order = 0, float scale = 1, float turn = 0, float alpha = 1) =>
        Put(sprite, at, new Vector2(scale), z, order, turn, new Look(Color.White.WithAlpha(alpha)));

    public void Put(Sprite? sprite, Vector2 at, Vector2 scale, float z, int order, float turn, in Look look)
    {
        if (sprite != null && look.Tint.A > 0)
            Renderer.Draw(sprite, Place(at, scale, turn), Key(z, order), Fade(look));
    }

    /// <summary>
    /// Draws only the part of the picture inside <paramref name="part"/>, which is in cells around the pivot before the rotation. Slide
    /// moves the picture behind this window.
    /// </summary>
    public void PutPart(Sprite? sprite, Rect part, Vector2 slide, Vector2 at, Vector2 scale, float z, int order, float turn, Color? tint = null)
    {
        if (sprite == null)
            return;
        var all = new Rect(sprite.Bounds.X + slide.X, sprite.Bounds.Y + slide.Y, sprite.Bounds.Width, sprite.Bounds.Height);
        var seen = all.Intersect(part);
        if (seen.IsEmpty)
            return;
        var whole = sprite.Uv;
        var uv = new Rect(
            whole.X + (seen.X - all.X) / all.Width * whole.Width, whole.Y + (seen.Y - all.Y) / all.Height * whole.Height,
            seen.Width / all.Width * whole.Width, seen.Height / all.Height * whole.Height);
        Renderer.Draw(sprite.Texture, seen, uv, Place(at, scale, turn), Key(z, order), Fade(new Look(tint ?? Color.White)));
    }

    public void Fill(Rect area, Color color, float z, int order = 0)
    {
        if (!area.IsEmpty)
            Renderer.Draw(null, area, new Rect(0, 0, 1, 1), Matrix3x2.Identity, Key(z, order), Fade(new Look(color)));
    }

    /// <summary>Fills the outer area except for the inner one.</summary>
    public void FillAround(Rect inner, Rect outer, Color color, float z)
    {
        Fill(new Rect(outer.Left, outer.Bottom, inner.Left - outer.Left, outer.Height), color, z);
        Fill(new Rect(inner.Right, outer.Bottom, outer.Right - inner.Right, outer.Height), color, z);
        Fill(new Rect(inner.Left, outer.Bottom, inner.Width, inner.Bottom - outer.Bottom), color, z);
        Fill(new Rect(inner.Left, inner.Top, inner.Width, outer.Top - inner.Top), color, z);
    }

    /// <summary>Draws a line along the inner edge of the area.</summary>
    public void Frame(Rect area, float width, Color color, float z, int order = 0)
    {
        Fill(area with { Height = width }, color, z, order);
        Fill(new Rect(area.Left, area.Top - width, area.Width, width), color, z, order);
        Fill(new Rect(area.Left, area.Bottom + width, width, area.Height - 2 * width), color, z, order);
        Fill(new Rect(area.Right - width, area.Bottom + width, width, area.Height - 2 * width), color, z, order);
    }

    /// <summary>Draws a small progress bar at the depth of the signs.</summary>
    /// <param name="share">The filled part of the bar, from 0 to 1.</param>
    public void Bar(Vector2 middle, float share, Color color)
    {
        const float Width = 0.9f, Height = 0.09f, Rim = 0.03f;
        Fill(Rect.Around(middle, new Vector2(Width + 2 * Rim, Height + 2 * Rim)), Well, Depth.Signs);
        Fill(new Rect(middle.X - Width / 2, middle.Y - Height / 2, Width * Math.Clamp(share, 0, 1), Height), color, Depth.Signs, 1);
    }

    /// <summary>Draws a text at the depth of the signs, in front of those with an order up to 2.</summary>
    public void Write(TextLayout text, Vector2 at, float alpha = 1, float scale = 1)
    {
        if (alpha > 0.01f)
            text.Draw(Renderer, default, Place(at, new Vector2(scale), 0), Key(Depth.Signs, 3), Color.White.WithAlpha(alpha * opacity));
    }

    private Look Fade(in Look look) => opacity == 1 ? look : look with { Tint = look.Tint.WithAlpha(look.Tint.A * opacity) };

    private SortKey Key(float z, int order) => new(Layers.Default, z - nearer, order);

    private static Matrix3x2 Place(Vector2 at, Vector2 scale, float turn)
    {
        var place = turn == 0 ? Matrix3x2.CreateScale(scale) : Matrix3x2.CreateScale(scale) * Matrix3x2.CreateRotation(float.DegreesToRadians(turn));
        place.Translation = at;
        return place;
    }
}
