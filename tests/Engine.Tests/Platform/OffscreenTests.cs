/*
 * Draws real frames into a window without a display, captures them and compares single pixels. The
 * constructor opens the window and the host, or skips the test if the system can't do that.
 * AddCamera and Add build a scene in which layers decide what a camera sees, and At turns a
 * position in the world into the colour captured there.
 */
using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Content;
using Kiv.Engine.Drawing;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Xunit;

namespace Kiv.Engine.Tests.Platform;

/// <summary>Tests that really draw. They need a system that can draw without a display.</summary>
public sealed class OffscreenTests : IDisposable
{
    /// <summary>
    /// Stays null when the constructor skips the test, so Dispose has to allow for that.
    /// </summary>
    private readonly Host? _host;

    public OffscreenTests()
    {
        try
        {
            var window = new GameWindow(new WindowOptions { Offscreen = true, Width = 160, Height = 120, SmoothEdges = true });
            _host = new Host(new HostOptions(window, new Resources(), new Preferences()));
        }
        catch (InvalidOperationException error)
        {
            // Skip throws, so the test's own body never runs without a host.
            Assert.Skip(error.Message);
        }
    }

    public void Dispose() => _host?.Dispose();

    [Fact]
    public void Sprites_stand_upright_in_the_window_and_in_a_target()
    {
        var target = new RenderTarget(_host!.Graphics, 32, 32);
        // This camera sees only layer 3 and draws into the target. The window's camera sees only
        // layer 0, where the target's content is shown as a sprite.
        AddCamera(layer: 3, "#0000FF").Target = target;
        Add(new Sprite(RedOverGreen()) { PixelsPerUnit = 4 }, x: 0, layer: 3);

        AddCamera(layer: 0, "#FFFFFF");
        Add(new Sprite(RedOverGreen()) { PixelsPerUnit = 4 }, x: -3, layer: 0);
        // The target has 32 / 4 = 8 pixels for each unit of its camera, and 8 are shown for each
        // unit here, so its content keeps its scale. The inner sprite reaches from -1 to 1 in
        // height, with blue above and below it.
        Add(new Sprite(target.Content) { PixelsPerUnit = 8 }, x: 3, layer: 0);
        _host.RunFrame();
        _host.RunFrame();

        var picture = _host.Graphics.Capture();
        Assert.Equal(["#FF0000FF", "#00FF00FF"], [At(picture, -3, 0.5f), At(picture, -3, -0.5f)]);
        Assert.Equal(["#0000FFFF", "#FF0000FF", "#00FF00FF"], [At(picture, 3, 1.7f), At(picture, 3, 0.3f), At(picture, 3, -0.3f)]);
        Assert.Equal("#FFFFFFFF", At(picture, 0, 0));
    }

    [Fact]
    public void A_material_s_values_don_t_leak_into_the_next()
    {
        // The shader's own value for _Light is green, and the left half of a sprite stays black.
        // The second material sets nothing, so red on its right half would have come from the
        // first one.
        _host!.Graphics.Renderer!.Shaders.Find = name => name == "Glow"
            ? "uniform vec4 _Light = vec4(0.0, 1.0, 0.0, 1.0); void main() { result = vec4(_Light.rgb * step(0.5, effect.x), 1.0); }" : null;
        AddCamera(layer: 0, "#000000");
        var red = new Material("Glow");
        red.Set("_Light", new Color(1, 0, 0));
        Add(new Sprite(RedOverGreen()) { PixelsPerUnit = 4 }, x: -3, layer: 0).Material = red;
        Add(new Sprite(RedOverGreen()) { PixelsPerUnit = 4 }, x: 3, layer: 0).Material = new Material("Glow");
        _host.RunFrame();
        var picture = _host.Graphics.Capture();
        Assert.Equal(["#000000FF", "#FF0000FF"], [At(picture, -3.5f, 0), At(picture, -2.5f, 0)]);
        Assert.Equal(["#000000FF", "#00FF00FF"], [At(picture, 2.5f, 0), At(picture, 3.5f, 0)]);
    }

    private static Camera AddCamera(int layer, string background)
    {
        // The window's camera is 12 units high, which gives ten pixels for each unit at a height
        // of 120. The mask has just the bit of the one layer.
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Height, camera.Mask, camera.Background) = (layer == 0 ? 12 : 4, 1 << layer, Color.Parse(background));
        return camera;
    }

    private static SpriteRenderer Add(Sprite sprite, float x, int layer)
    {
        var renderer = new SceneObject("Sprite") { Layer = layer }.Add<SpriteRenderer>();
        renderer.Transform.Position = new Vector3(x, 0, 0);
        renderer.Sprite = sprite;
        return renderer;
    }

    /// <summary>The colour at this position in the world, which is 16 x 12 units large.</summary>
    private static string At(Picture picture, float x, float y)
    {
        // Rows count from the top, so y is turned round. For (-3, 0.5) this is row 55 and column
        // 50, which starts at byte (55 * 160 + 50) * 4 = 35,400.
        var at = ((int)((6 - y) * 10) * picture.Width + (int)((x + 8) * 10)) * 4;
        return "#" + Convert.ToHexString(picture.Pixels.AsSpan(at, 4));
    }

    private static Texture RedOverGreen()
    {
        var pixels = new byte[8 * 8 * 4];
        // The first 32 pixels are the upper four rows. They get full red, the others full green,
        // and all of them full alpha.
        for (var i = 0; i < 64; i++)
            (pixels[i * 4 + (i < 32 ? 0 : 1)], pixels[i * 4 + 3]) = (255, 255);
        return new Texture(new Picture(8, 8, pixels));
    }
}
