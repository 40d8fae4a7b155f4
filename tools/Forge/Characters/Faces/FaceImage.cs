using System.Numerics;
using Kiv.Engine.Meshes;

namespace Kiv.Forge.Characters.Faces;

/// <summary>The picture sheet of a face, from which the colour of any point can be read.</summary>
public sealed class FaceImage(FaceStyle style, int cell)
{
    private readonly byte[] _pixels = Read(style, cell);
    private readonly int _width = cell * PictureSheet.Cells;

    /// <summary>The colour at a place in the expression's cell, multiplied by its alpha. Places go from 0 to 1.</summary>
    public Vector4 At(Expression expression, Vector2 place)
    {
        if (place.X is < 0 or > 1 || place.Y is < 0 or > 1)
            return Vector4.Zero;
        var spot = place * (cell - 1);
        var (x, y) = ((int)MathF.Min(spot.X, cell - 2), (int)MathF.Min(spot.Y, cell - 2));
        var (u, v) = (spot.X - x, spot.Y - y);
        x += (int)expression % PictureSheet.Cells * cell;
        y += (int)expression / PictureSheet.Cells * cell;
        return Vector4.Lerp(Vector4.Lerp(Pixel(x, y), Pixel(x + 1, y), u), Vector4.Lerp(Pixel(x, y + 1), Pixel(x + 1, y + 1), u), v);
    }

    private Vector4 Pixel(int x, int y)
    {
        var at = (y * _width + x) * 4;
        return new Vector4(_pixels[at], _pixels[at + 1], _pixels[at + 2], _pixels[at + 3]) / 255;
    }

    private static byte[] Read(FaceStyle style, int cell)
    {
        // The sheet is disposed only after reading, since the span alone doesn't keep its pixels alive.
        using var sheet = FaceSheet.Draw(style, cell);
        return sheet.GetPixelSpan().ToArray();
    }
}
