/*
 * Lays out sprites in rows to show the renderer's options side by side. The local Add creates a
 * sprite at a position and returns its renderer, so each call sets only the option that it
 * demonstrates. The loop fills the upper three rows with nine sprites each, and the code after it
 * fills the bottom row with stretched panels and a glow.
 */
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;

namespace Kiv.Lab.Engine;

internal static class SpriteScenes
{
    /// <summary>
    /// Shows the ways to draw a sprite, one in each row: sizes, tints, turns, order by depth, stretched borders and light.
    /// </summary>
    [LabScene("Engine/Sprites")]
    private static void Sprites(Host host)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Background = Color.Parse("#9ADFF2");
        camera.Height = 9;
        camera.LeastWidth = 14.6f;

        var ball = new Sprite(Pictures.Ball(128, "#FF8A3D")) { PixelsPerUnit = 128 };
        // At 64 pixels per unit the panel is 1.5 units wide and its borders 0.5. The 32-pixel
        // border contains the whole rounded corner, which ends 25 pixels in, so stretching the
        // middle doesn't distort it.
        var panel = new Sprite(Pictures.Panel(96, "#FFF6E5", "#5B4BC4")) { PixelsPerUnit = 64, Border = new Border(32, 32, 32, 32) };
        for (var i = 0; i < 9; i++)
        {
            Add(ball, -6 + i * 1.5f, 3, 0).Color = Color.Lerp(Color.White, Color.Parse("#6FA8FF"), i / 8f);
            // The minus applies before the remainder, so z repeats 0, -1, -2 along the row.
            var nearer = Add(ball, -6 + i * 1.5f + 0.35f, 1.4f, -i % 3);
            nearer.Transform.Scale = new Vector3(1.5f, 1.5f, 1);
            // The white overlay grows from none on the first ball to full on the ninth, where i /
            // 8f is 1.
            nearer.Overlay = Color.White.WithAlpha(i / 8f);
            var turned = Add(panel, -6 + i * 1.5f, -0.4f, 0);
            turned.Transform.Angle = i * 10;
            turned.Transform.Scale = new Vector3(0.6f);
        }
        Add(panel, -4, -2.6f, 0).Size = new Vector2(5, 1.6f);
        Add(panel, 1, -2.6f, 0).Size = new Vector2(2, 2);
        // At 0.8 units this panel is lower than its two 0.5 borders together, so it also shows a
        // size at which they don't fit whole.
        Add(panel, 4.5f, -2.6f, 0).Size = new Vector2(3, 0.8f);
        // The glow has the same centre as the middle panel, and z -1 puts it in front, so its
        // light is added to the panel.
        var glow = Add(new Sprite(Pictures.Glow(128)), 1, -2.6f, -1);
        glow.Additive = true;
        glow.Color = Color.Parse("#FFC24B");

        static SpriteRenderer Add(Sprite sprite, float x, float y, float z)
        {
            var renderer = new SceneObject("Sprite").Add<SpriteRenderer>();
            renderer.Transform.Position = new Vector3(x, y, z);
            renderer.Sprite = sprite;
            return renderer;
        }
    }
}
