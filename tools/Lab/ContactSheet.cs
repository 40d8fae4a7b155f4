/*
 * Collects reduced copies of pictures and writes them as one PNG grid, with a name above each. Add
 * scales a picture at once and keeps only the copy. Save works out the grid from the number of
 * copies, draws them in the order they were added and frees each one after drawing it. Call Save
 * once, after the last Add.
 */
using Kiv.Engine.Drawing;
using SkiaSharp;

namespace Kiv.Lab;

/// <summary>Draws small copies of pictures side by side, each with its name.</summary>
internal sealed class ContactSheet
{
    private const int Width = 480;
    private const int Height = 270;
    private const int Caption = 22;
    private const int Gap = 6;

    private readonly List<(string Name, SKBitmap Small)> _pictures = [];

    public int Count => _pictures.Count;

    public void Add(string name, Picture picture)
    {
        // The smaller ratio fits the whole picture into its cell without distortion, and enlarges
        // small pictures too. 1280 by 720 gives 0.375 and fills the cell, while 720 by 720 also
        // gives 0.375 and becomes 270 by 270.
        var scale = Math.Min((float)Width / picture.Width, (float)Height / picture.Height);
        var info = new SKImageInfo(picture.Width, picture.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var whole = SKImage.FromPixelCopy(info, picture.Pixels);
        var small = new SKBitmap((int)(picture.Width * scale), (int)(picture.Height * scale));
        whole.ScalePixels(small.PeekPixels(), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        _pictures.Add((name, small));
    }

    public void Save(string file)
    {
        if (Count == 0)
            return;
        // Three columns are the least unless there are fewer pictures. Twenty pictures give the
        // root of 12, rounded up to 4 columns, and then (20 + 3) / 4 = 5 rows.
        var columns = Math.Min(Count, Math.Max(3, (int)Math.Ceiling(Math.Sqrt(Count * 0.6))));
        using var sheet = new SKBitmap(columns * (Width + Gap), (Count + columns - 1) / columns * (Height + Caption));
        using var canvas = new SKCanvas(sheet);
        using var font = new SKFont(SKTypeface.Default, 14);
        using var ink = new SKPaint { Color = SKColors.White, IsAntialias = true };
        canvas.Clear(new SKColor(0x22, 0x30, 0x4D));
        foreach (var (index, (name, small)) in _pictures.Index())
        {
            var (x, y) = (index % columns * (Width + Gap), index / columns * (Height + Caption));
            using var image = SKImage.FromBitmap(small);
            canvas.DrawImage(image, x, y + Caption, SKSamplingOptions.Default);
            canvas.DrawText(name, x + 4, y + 16, SKTextAlign.Left, font, ink);
            small.Dispose();
        }
        using var output = File.Create(file);
        sheet.Encode(output, SKEncodedImageFormat.Png, 100);
    }
}
