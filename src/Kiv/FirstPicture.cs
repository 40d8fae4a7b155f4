using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;

namespace Kiv;

/// <summary>
/// Draws the splash without the interface, which takes as long to load as the window takes to open. The picture
/// looks the same as the template UI/Launch/splash.
/// </summary>
internal static class FirstPicture
{
    public static void Show(Host host)
    {
        if (host.Graphics.Renderer is not { } renderer || host.Resources.Load<Sprite>("ui/title/splash") is not { } logo)
            return;
        var (screen, sky) = (host.Screen, new Texture(new Picture(1, 2, [0xEA, 0xF8, 0xFF, 0xFF, 0xBD, 0xEB, 0xFF, 0xFF])) { IsAlone = true });
        var canvas = new Rect(-screen.CanvasSize.X / 2, -screen.CanvasSize.Y / 2, screen.CanvasSize.X, screen.CanvasSize.Y);
        renderer.Begin(View.Of(canvas, new PixelArea(0, 0, screen.Width, screen.Height)) with { Clear = Color.Black });
        renderer.Draw(sky, canvas, new Rect(0, 0.25f, 1, 0.5f), Matrix3x2.Identity, new SortKey(0), Look.Plain);
        renderer.Draw(logo.Texture, new Rect(-320, -180, 640, 360), logo.Uv, Matrix3x2.Identity, new SortKey(1), Look.Plain);
        renderer.End();
        host.Platform.Present();
        sky.Release();
    }
}
