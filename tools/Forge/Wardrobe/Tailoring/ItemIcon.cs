/*
 * Makes item icons in one of two ways. Of wraps a flat drawing as a sprite and picks the scale
 * that makes its square 192 pixels wide. Write renders a figure twice: a small trial shows where
 * its visible pixels lie, then the camera is centred and scaled to them for the final picture.
 * Both take the target from PathOf, so an item has one icon.
 */
using System.Numerics;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using Kiv.Forge.Drawing;
using SkiaSharp;

namespace Kiv.Forge.Wardrobe.Tailoring;

/// <summary>Makes the pictures of items for shops and lists.</summary>
internal static class ItemIcon
{
    public const int Size = 192;

    public static string PathOf(int item) => $"ui/icons/equipments/image/slice/{item}";

    /// <summary>Cuts a square out of a drawing. It has this width and lies around this point.</summary>
    public static Sprite Of(int item, Action<SKCanvas> draw, float width = Size, float y = 0) =>
        new(PathOf(item), draw) { Frame = SKRect.Create(-width / 2, y - width / 2, width, width), Scale = Size / width };

    /// <summary>Draws the figure as large as possible, whatever its own size is.</summary>
    public static void Write(ForgeContext context, int item, FigurePainter painter, Pose pose, float yaw, float pitch = 12)
    {
        // The trial covers 160 / 60, about 2.67 units each way. Anything outside that view isn't
        // measured.
        const int Trial = 160;
        const float TrialScale = 60;
        var camera = new Camera { Width = Trial, Height = Trial, Scale = TrialScale, Centre = new(0, 0.3f), Yaw = yaw, Pitch = pitch, LiveLight = true };
        using var trial = painter.Draw(pose, Expression.Neutral, camera with { Samples = 1, Outline = 0.001f });
        var seen = Seen(trial);
        var size = (Math.Max(seen.Width, seen.Height) + 1) / TrialScale;
        // Moves the centre to the middle of the visible box. Bitmap rows count downwards, so y is
        // reversed: a top of 20 and a bottom of 80 give (160 - 100) / 2 / 60 = 0.5 units up.
        var centre = camera.Centre + new Vector2((seen.Left + seen.Right - Trial) / 2f, (Trial - seen.Top - seen.Bottom) / 2f) / TrialScale;
        // The longer side fills 88% of the icon. As the outline grows with size while the scale
        // shrinks, it stays about 4.4 pixels wide for any figure.
        using var icon = painter.Draw(pose, Expression.Neutral,
            camera with { Width = Size, Height = Size, Scale = Size * 0.88f / size, Centre = centre, Outline = 0.026f * size, Samples = 2 });
        context.WritePng(PathOf(item) + ".png", icon);
    }

    /// <summary>
    /// Right and bottom are one past the last visible pixel, so width and height are true counts. A
    /// fully transparent picture makes Min throw.
    /// </summary>
    private static SKRectI Seen(SKBitmap picture)
    {
        var pixels = picture.Pixels;
        var seen = Enumerable.Range(0, pixels.Length).Where(i => pixels[i].Alpha > 0).Select(i => (X: i % picture.Width, Y: i / picture.Width)).ToList();
        return new(seen.Min(one => one.X), seen.Min(one => one.Y), seen.Max(one => one.X) + 1, seen.Max(one => one.Y) + 1);
    }
}
