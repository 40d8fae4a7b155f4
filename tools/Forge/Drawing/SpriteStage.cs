using System.Collections.Concurrent;
using SkiaSharp;

namespace Kiv.Forge.Drawing;

/// <summary>Sprites that are drawn when they are first used. Several threads may share them.</summary>
sealed class SpriteSet(IEnumerable<Sprite> sprites)
{
    readonly Dictionary<string, Sprite> _sprites = sprites.ToDictionary(sprite => sprite.Path);
    readonly ConcurrentDictionary<string, Lazy<FinishedSprite>> _finished = new();

    public FinishedSprite Get(string path) => _finished.GetOrAdd(path, _ => new(() => Render(_sprites[path]))).Value;

    static FinishedSprite Render(Sprite sprite)
    {
        using var picture = SpriteWriter.Render(sprite, out var frame);
        return new(SKImage.FromBitmap(picture), frame, sprite.Scale);
    }
}

sealed record FinishedSprite(SKImage Image, SKRect Frame, float Scale);

/// <summary>Draws sprites together in one picture, as the game does.</summary>
sealed class SpriteStage(SKCanvas canvas, SpriteSet sprites)
{
    static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear, SKMipmapMode.Linear);

    public SKCanvas Canvas => canvas;

    /// <summary>
    /// Draws a sprite with its pivot at this place. If there is a part, in units around the pivot, only that part is drawn.
    /// </summary>
    public void Put(string path, float x, float y, float scaleX = 1, float? scaleY = null, float turn = 0, float alpha = 1, SKRect? part = null)
    {
        var (image, frame, pixels) = sprites.Get(path);
        var seen = part is { } wanted ? SKRect.Intersect(wanted, frame) : frame;
        if (seen.IsEmpty)
            return;
        var source = new SKRect((seen.Left - frame.Left) * pixels, (seen.Top - frame.Top) * pixels,
            (seen.Right - frame.Left) * pixels, (seen.Bottom - frame.Top) * pixels);
        using var place = new SKAutoCanvasRestore(canvas);
        canvas.Translate(x, y);
        canvas.RotateDegrees(turn);
        canvas.Scale(scaleX, scaleY ?? scaleX);
        using var paint = new SKPaint { Color = SKColors.White.WithAlpha((byte)(alpha * 255)) };
        canvas.DrawImage(image, source, seen, Smooth, paint);
    }
}
