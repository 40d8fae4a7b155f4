using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;

namespace Kiv.Client.View.Map;

/// <summary>Puts single sprites on the board. Places are in cells; a sprite lies with its pivot on its place.</summary>
public readonly struct Painter(Renderer2D renderer)
{
    public Renderer2D Renderer { get; } = renderer;

    public void Put(Sprite? sprite, Vector2 at, float z, int order = 0, float scale = 1, float turn = 0, float alpha = 1) =>
        Put(sprite, at, new Vector2(scale), z, order, turn, new Look(Color.White.WithAlpha(alpha)));

    public void Put(Sprite? sprite, Vector2 at, Vector2 scale, float z, int order, float turn, in Look look)
    {
        if (sprite != null && look.Tint.A > 0)
            Renderer.Draw(sprite, Place(at, scale, turn), new SortKey(Layers.Default, z, order), look);
    }

    /// <summary>Shows only what lies within <paramref name="part"/>, in cells round the pivot before it is turned. The picture may slide below it.</summary>
    public void PutPart(Sprite? sprite, Rect part, Vector2 slide, Vector2 at, Vector2 scale, float z, int order, float turn, float alpha)
    {
        if (sprite == null || alpha <= 0)
            return;
        var all = new Rect(sprite.Bounds.X + slide.X, sprite.Bounds.Y + slide.Y, sprite.Bounds.Width, sprite.Bounds.Height);
        var seen = all.Intersect(part);
        if (seen.IsEmpty)
            return;
        var whole = sprite.Uv;
        var uv = new Rect(
            whole.X + (seen.X - all.X) / all.Width * whole.Width, whole.Y + (seen.Y - all.Y) / all.Height * whole.Height,
            seen.Width / all.Width * whole.Width, seen.Height / all.Height * whole.Height);
        Renderer.Draw(sprite.Texture, seen, uv, Place(at, scale, turn), new SortKey(Layers.Default, z, order), new Look(Color.White.WithAlpha(alpha)));
    }

    public void Fill(Rect area, Color color, float z, int order = 0)
    {
        if (!area.IsEmpty)
            Renderer.Draw(null, area, new Rect(0, 0, 1, 1), Matrix3x2.Identity, new SortKey(Layers.Default, z, order), new Look(color));
    }

    /// <summary>A line along the inner edge of the area.</summary>
    public void Frame(Rect area, float width, Color color, float z, int order = 0)
    {
        Fill(area with { Height = width }, color, z, order);
        Fill(new Rect(area.Left, area.Top - width, area.Width, width), color, z, order);
        Fill(new Rect(area.Left, area.Bottom + width, width, area.Height - 2 * width), color, z, order);
        Fill(new Rect(area.Right - width, area.Bottom + width, width, area.Height - 2 * width), color, z, order);
    }

    private static Matrix3x2 Place(Vector2 at, Vector2 scale, float turn)
    {
        var place = turn == 0 ? Matrix3x2.CreateScale(scale) : Matrix3x2.CreateScale(scale) * Matrix3x2.CreateRotation(float.DegreesToRadians(turn));
        place.Translation = at;
        return place;
    }
}
