/*
 * Draws the microphone picture from strokes and a rounded body, and passes it to SpriteWriter as a
 * sprite.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Chat;

internal static class ChatArt
{
    [Forge("chat", "tools/Forge/Drawing")]
    private static void Make(ForgeContext context) =>
        SpriteWriter.Write(context, [new Sprite("ui/chat/microphone", DrawMicrophone) { Frame = new(-36, -36, 36, 36) }]);

    private static void DrawMicrophone(SKCanvas canvas)
    {
        canvas.Stroke(Svg("M-20,-2 C-20,24 20,24 20,-2 M0,18 L0,30 M-12,30 L12,30"), Ink, 6);
        canvas.Toy(Rect(-12, -31, 24, 41, 12), Coral, 3, 4);
        // These lines lie on the coral body, so they must be drawn after it.
        canvas.Stroke(Svg("M-5,-14 L5,-14 M-5,-6 L5,-6"), White, 3);
    }
}
