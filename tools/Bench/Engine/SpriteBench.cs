/*
 * Measures how long a frame of 20,000 sprites takes, first only submitting them and then until a
 * real device has drawn them. Run sends the same sprites through two renderers, one with a
 * recording device and one with the device of an offscreen window. The angle is shared and grows
 * with each frame, so no frame repeats the one before.
 */
using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Platform;

namespace Kiv.Bench.Engine;

internal static class SpriteBench
{
    private const int Count = 20_000;

    /// <summary>Turning, tinted sprites of 4x4 pixels from 8 textures in random order, sorted by depth.</summary>
    [Bench("sprites")]
    private static void Run(Report report)
    {
        var sprites = MakeSprites();
        var recorded = new Renderer2D(new RecordingDevice());
        var turn = 0f;
        report.Add("sprites.submit_ms", Report.MedianMs(200, () => Draw(recorded, sprites, turn += 0.01f)), "ms");
        // Comes after the timed frames, so what is allocated only at the start doesn't count.
        report.Add("sprites.alloc_bytes", Report.AllocatedBytes(50, () => Draw(recorded, sprites, turn += 0.01f)), "bytes");

        using var window = new GameWindow(new WindowOptions { Offscreen = true });
        var drawn = new Renderer2D(window.Device);
        var pixel = new byte[4];
        report.Add("sprites.frame_ms", Report.MedianMs(200, () =>
        {
            Draw(drawn, sprites, turn += 0.01f);
            window.Present();

            // Reads a pixel, which waits until everything is drawn.
            window.Device.ReadPixels(new PixelArea(0, 0, 1, 1), pixel);
        }), "ms");
    }

    private static void Draw(Renderer2D renderer, TurningSprite[] sprites, float turn)
    {
        renderer.Begin(View.Of(new Rect(0, 0, 1280, 720), new PixelArea(0, 0, 1280, 720)) with { Clear = Color.Black });
        foreach (ref readonly var sprite in sprites.AsSpan())
        {
            var world = Matrix3x2.CreateRotation(turn + sprite.Turn);
            // Is set after the rotation, so a sprite turns about its own place and not about the
            // corner of the view.
            world.Translation = sprite.Place;
            renderer.Draw(sprite.Sprite, world, new SortKey(0, sprite.Depth), new Look(sprite.Tint));
        }
        renderer.End();
    }

    private static TurningSprite[] MakeSprites()
    {
        // The fixed seed gives the same sprites in each run.
        var random = new Random(1);
        var pictures = Enumerable.Range(0, 8).Select(_ =>
        {
            var pixels = new byte[64 * 64 * 4];
            random.NextBytes(pixels);
            // The fourth byte of each pixel is its alpha, and 255 makes it opaque.
            for (var i = 3; i < pixels.Length; i += 4)
                pixels[i] = 255;
            // 64 pixels at 16 per unit are 4 units, and the view shows a unit as one pixel.
            return new Sprite(new Texture(new Picture(64, 64, pixels))) { PixelsPerUnit = 16 };
        }).ToArray();
        return [.. Enumerable.Range(0, Count).Select(_ => new TurningSprite(
            pictures[random.Next(8)],
            new Vector2(random.NextSingle() * 1280, random.NextSingle() * 720),
            random.NextSingle() * 100,
            random.NextSingle() * MathF.Tau,
            new Color(random.NextSingle(), random.NextSingle(), random.NextSingle())))];
    }

    private readonly record struct TurningSprite(Sprite Sprite, Vector2 Place, float Depth, float Turn, Color Tint);
}
