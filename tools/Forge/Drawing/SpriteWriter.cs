using System.Collections.Concurrent;
using System.Globalization;
using SkiaSharp;

namespace Kiv.Forge.Drawing;

/// <summary>Writes sprites as PNG files. Beside each one it writes a file with the sprite's pivot.</summary>
static class SpriteWriter
{
    /// <summary>The units of the drawing for one cell of the board. In the interface, they are the same as units of the canvas.</summary>
    const float Cell = 64;

    public static void Write(ForgeContext context, IEnumerable<Sprite> sprites)
    {
        var written = new ConcurrentDictionary<string, Sprite>();
        Parallel.ForEach(sprites, sprite =>
        {
            if (!written.TryAdd(sprite.Path.ToLowerInvariant(), sprite))
                throw new InvalidOperationException($"{sprite.Path} is drawn twice");
            using var picture = Render(sprite, out var frame);
            context.WritePng(sprite.Path + ".png", picture);
            context.WriteText(sprite.Path + ".sprite", Describe(sprite, frame));
        });
    }

    public static SKBitmap Render(Sprite sprite, out SKRect frame)
    {
        frame = sprite.Frame ?? SKRect.Create(-sprite.Reach, -sprite.Reach, sprite.Reach * 2, sprite.Reach * 2);
        var whole = Draw(sprite, frame);
        if (sprite.Frame != null)
            return whole;

        using (whole)
        {
            var seen = Seen(whole, sprite.Path);
            frame = SKRect.Create(frame.Left + seen.Left / sprite.Scale, frame.Top + seen.Top / sprite.Scale,
                seen.Width / sprite.Scale, seen.Height / sprite.Scale);
            var cut = new SKBitmap(whole.Info.WithSize(seen.Width, seen.Height));
            using var canvas = new SKCanvas(cut);
            canvas.DrawBitmap(whole, -seen.Left, -seen.Top, SKSamplingOptions.Default);
            return cut;
        }
    }

    static SKBitmap Draw(Sprite sprite, SKRect frame)
    {
        // The order of colours is fixed, since Skia's default depends on the system and changes the rounding of gradients.
        var picture = new SKBitmap((int)MathF.Round(frame.Width * sprite.Scale), (int)MathF.Round(frame.Height * sprite.Scale),
            SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(picture);
        canvas.Clear(SKColors.Transparent);
        canvas.Scale(sprite.Scale);
        canvas.Translate(-frame.Left, -frame.Top);
        sprite.Draw(canvas);
        return picture;
    }

    /// <summary>The visible pixels, and one more on each side. This keeps the edges soft when the picture is turned or scaled.</summary>
    static SKRectI Seen(SKBitmap picture, string path)
    {
        const byte faintest = 2;
        var pixels = picture.GetPixelSpan();
        int left = int.MaxValue, top = int.MaxValue, right = -1, bottom = -1;
        for (int y = 0, at = 3; y < picture.Height; y++)
            for (int x = 0; x < picture.Width; x++, at += 4)
                if (pixels[at] >= faintest)
                {
                    left = Math.Min(left, x);
                    right = Math.Max(right, x);
                    top = Math.Min(top, y);
                    bottom = Math.Max(bottom, y);
                }
        if (right < 0)
            throw new InvalidOperationException($"{path}: nothing to be seen");
        if (left == 0 || top == 0 || right == picture.Width - 1 || bottom == picture.Height - 1)
            throw new InvalidOperationException($"{path}: reaches beyond its frame");
        return new SKRectI(left - 1, top - 1, right + 2, bottom + 2);
    }

    /// <summary>
    /// Describes the pivot and the borders. The pivot is a fraction of the picture's size, counted from the lower left corner.
    /// </summary>
    static string Describe(Sprite sprite, SKRect frame)
    {
        var text = string.Create(CultureInfo.InvariantCulture,
            $"pivot={-frame.Left / frame.Width:0.####},{frame.Bottom / frame.Height:0.####} density={Cell * sprite.Scale:0.##}");
        if (sprite.Border is { } border)
            text += string.Create(CultureInfo.InvariantCulture,
                $" border={border.Left * sprite.Scale:0},{border.Bottom * sprite.Scale:0},{border.Right * sprite.Scale:0},{border.Top * sprite.Scale:0}");
        return sprite.Outset > 0 ? text + string.Create(CultureInfo.InvariantCulture, $" outset={sprite.Outset * sprite.Scale:0}") : text;
    }
}
