/*
 * Groups the sprites by folder and writes one sheet of captioned cells for each group. Folders are
 * handled in parallel, each with its own bitmap and canvas, so WritePng may be called from several
 * threads at once.
 */
using SkiaSharp;

namespace Kiv.Forge.Drawing;

/// <summary>Draws sprites side by side with their names, in one picture for each folder. By these pictures you can judge them.</summary>
static class ContactSheet
{
    const int Cell = 132, Caption = 16, Columns = 12;

    public static void Write(ForgeContext context, IEnumerable<Sprite> sprites) =>
        Parallel.ForEach(sprites.GroupBy(sprite => Path.GetDirectoryName(sprite.Path)!.Replace('\\', '/')), folder =>
        {
            // Ordinal order does not depend on the machine's language, so sheets stay comparable.
            var shown = folder.OrderBy(sprite => sprite.Path, StringComparer.Ordinal).ToList();
            // Rounds up: 13 sprites need 2 rows.
            int rows = (shown.Count + Columns - 1) / Columns;
            using var sheet = new SKBitmap(Math.Min(shown.Count, Columns) * Cell, rows * (Cell + Caption));
            // The canvas is closed before the sheet is written, so all drawing has reached the
            // bitmap.
            using (var canvas = new SKCanvas(sheet))
            {
                canvas.Clear(new SKColor(0xFFCFEDA9));
                for (int i = 0; i < shown.Count; i++)
                    Draw(canvas, shown[i], i % Columns * Cell, i / Columns * (Cell + Caption));
            }
            context.WritePng($"{folder.Key.Replace('/', '-')}.png", sheet);
        });

    static void Draw(SKCanvas canvas, Sprite sprite, float x, float y)
    {
        const float room = Cell - 8;
        using var picture = SpriteWriter.Render(sprite, out _);
        using var image = SKImage.FromBitmap(picture);
        // Shrinks large pictures but never enlarges small ones: 248 by 124 becomes 124 by 62.
        float scale = Math.Min(1, room / Math.Max(picture.Width, picture.Height)), width = picture.Width * scale, height = picture.Height * scale;
        canvas.DrawImage(image, SKRect.Create(x + (Cell - width) / 2, y + (Cell - height) / 2, width, height),
            new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        using var font = new SKFont(SKTypeface.Default, 10);
        using var ink = new SKPaint { Color = Palette.Ink, IsAntialias = true };
        canvas.DrawText(Path.GetFileName(sprite.Path), x + Cell / 2f, y + Cell + 7, SKTextAlign.Center, font, ink);
    }
}
