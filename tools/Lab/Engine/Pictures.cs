/*
 * Draws small square textures in code, so scenes can run without image files. Each shape passes
 * its drawing steps to Draw, which owns the bitmap and canvas, runs the steps and copies the
 * pixels into a new Texture. The canvas is valid only during that callback. Coordinates are in
 * pixels from the top left, with y pointing down.
 */
using Kiv.Engine.Drawing;
using SkiaSharp;

namespace Kiv.Lab.Engine;

/// <summary>Simple pictures for scenes that don't load the game's content.</summary>
internal static class Pictures
{
    public static Texture Ball(int size, string color, string edge = "#3A2C6E") => Draw(size, canvas =>
    {
        using var paint = new SKPaint { IsAntialias = true };
        var middle = size / 2f;
        paint.Color = SKColor.Parse(edge);
        canvas.DrawCircle(middle, middle, middle - 1, paint);
        paint.Color = SKColor.Parse(color);
        // The rim is what this smaller circle leaves uncovered. At size 64 the radii are 31 and
        // 28, so it is 3 pixels wide.
        canvas.DrawCircle(middle, middle, middle - size / 16f, paint);
        paint.Color = SKColors.White.WithAlpha(230);
        canvas.DrawOval(middle * 0.68f, middle * 0.55f, size / 9f, size / 14f, paint);
    });

    public static Texture Panel(int size, string fill, string edge) => Draw(size, canvas =>
    {
        using var paint = new SKPaint { IsAntialias = true, Color = SKColor.Parse(edge) };
        canvas.DrawRoundRect(1, 1, size - 2, size - 2, size / 4f, size / 4f, paint);
        paint.Color = SKColor.Parse(fill);
        // The inner panel starts 4 pixels further in, and its corner radius is 4 smaller, which
        // keeps the rim equally wide around the corners. At size 96 the radii are 24 and 20.
        canvas.DrawRoundRect(5, 5, size - 10, size - 10, size / 4f - 4, size / 4f - 4, paint);
    });

    public static Texture Star(int size) => Draw(size, canvas =>
    {
        using var star = new SKPathBuilder();
        for (var i = 0; i < 10; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 5);
            // Even points are the tips and odd ones the notches, 36 degrees apart. Point 0 has
            // sine 0 and cosine 1, so the first tip points straight up.
            var reach = size * (i % 2 == 0 ? 0.48f : 0.22f);
            var point = new SKPoint(size / 2f + sin * reach, size / 2f - cos * reach);
            if (i == 0)
                star.MoveTo(point);
            else
                star.LineTo(point);
        }
        star.Close();
        using var path = star.Detach();
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        canvas.DrawPath(path, paint);
    });

    public static Texture Glow(int size) => Draw(size, canvas =>
    {
        // The gradient reaches zero alpha at the edge of the inscribed circle. Clamp continues
        // that last colour, so the corners of the square stay empty.
        using var shader = SKShader.CreateRadialGradient(new SKPoint(size / 2f, size / 2f), size / 2f, [SKColors.White, SKColors.White.WithAlpha(0)],
            SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = shader };
        canvas.DrawRect(0, 0, size, size, paint);
    });

    public static Texture Draw(int size, Action<SKCanvas> draw)
    {
        var info = new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var bitmap = new SKBitmap(info);
        using var canvas = new SKCanvas(bitmap);
        draw(canvas);
        canvas.Flush();
        // The pixels are copied because the bitmap is disposed when this method returns.
        return new Texture(new Picture(size, size, bitmap.GetPixelSpan().ToArray()));
    }
}
