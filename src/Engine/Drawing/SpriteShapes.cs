using System.Numerics;

namespace Kiv.Engine.Drawing;

/// <summary>Draws sprites that are stretched.</summary>
public static class SpriteShapes
{
    /// <summary>Returns the two-dimensional part of a transform.</summary>
    public static Matrix3x2 Flat(this in Matrix4x4 world) => new(world.M11, world.M12, world.M21, world.M22, world.M41, world.M42);

    /// <summary>Fills the area with a sprite. The sprite's border keeps its width, and only its middle is stretched.</summary>
    /// <param name="borderScale">A factor for the width of the border.</param>
    public static void DrawStretched(this Renderer2D renderer, Sprite sprite, Rect area, in Matrix3x2 world, SortKey sort, in Look look, float borderScale = 1)
    {
        if (sprite.Border.IsNone)
        {
            renderer.Draw(sprite.Texture, area, sprite.Uv, world, sort, look);
            return;
        }
        var (border, uv) = (sprite.Border, sprite.Uv);
        var unit = borderScale / sprite.PixelsPerUnit;

        // If the area is too small for the borders, they become narrower.
        var shrink = Math.Min(1, Math.Min(area.Width / Math.Max(1e-6f, (border.Left + border.Right) * unit),
            area.Height / Math.Max(1e-6f, (border.Bottom + border.Top) * unit)));
        unit *= shrink;
        Span<float> x = [area.Left, area.Left + border.Left * unit, area.Right - border.Right * unit, area.Right];
        Span<float> y = [area.Bottom, area.Bottom + border.Bottom * unit, area.Top - border.Top * unit, area.Top];
        Span<float> u = [uv.Left, uv.Left + border.Left / sprite.Texture.Width, uv.Right - border.Right / sprite.Texture.Width, uv.Right];
        Span<float> v = [uv.Bottom, uv.Bottom + border.Bottom / sprite.Texture.Height, uv.Top - border.Top / sprite.Texture.Height, uv.Top];
        for (var row = 0; row < 3; row++)
            for (var column = 0; column < 3; column++)
                if (x[column + 1] > x[column] && y[row + 1] > y[row])
                    renderer.Draw(sprite.Texture, Cell(x, y, column, row), Cell(u, v, column, row), world, sort, look);

        static Rect Cell(Span<float> x, Span<float> y, int column, int row) =>
            new(x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]);
    }
}
