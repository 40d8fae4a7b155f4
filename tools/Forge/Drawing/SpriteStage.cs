using System.Collections.Concurrent;
using SkiaSharp;

namespace Kiv.Forge.Drawing;

/// <summary>Puts finished sprites together as the game does, for contact sheets.</summary>
sealed class SpriteStage(SKCanvas canvas, IEnumerable<Sprite> sprites)
{
    static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear, SKMipmapMode.Linear);

    readonly Dictionary<string, Sprite> _sprites = sprites.ToDictionary(sprite => sprite.Path);
    readonly ConcurrentDictionary<string, (SKImage Image, SKRect Frame)> _pictures = new();

    /// <summary>Draws a sprite with its pivot at a place. The part is in units around the pivot; without it all is drawn.</summary>
    public void Put(string path, float x, float y, float scaleX = 1, float? scaleY = null, float turn = 0, float alpha = 1, SKRect? part = null)
    {
        var (image, frame) = _pictures.GetOrAdd(path, Render);
        var seen = part is { } wanted ? SKRect.Intersect(wanted, frame) : frame;
        if (seen.IsEmpty)
            return;
        float pixels = _sprites[path].Scale;
        var source = new SKRect((seen.Left - frame.Left) * pixels, (seen.Top - frame.Top) * pixels,
            (seen.Right - frame.Left) * pixels, (seen.Bottom - frame.Top) * pixels);
        using var place = new SKAutoCanvasRestore(canvas);
        canvas.Translate(x, y);
        canvas.RotateDegrees(turn);
        canvas.Scale(scaleX, scaleY ?? scaleX);
        using var paint = new SKPaint { Color = SKColors.White.WithAlpha((byte)(alpha * 255)) };
        canvas.DrawImage(image, source, seen, Smooth, paint);
    }

    (SKImage, SKRect) Render(string path)
    {
        using var picture = SpriteWriter.Render(_sprites[path], out var frame);
        return (SKImage.FromBitmap(picture), frame);
    }
}
