using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Xunit;

namespace Kiv.Engine.Tests.Drawing;

public sealed class CameraTests : IDisposable
{
    private readonly RecordingDevice _device = new();
    private readonly TestHost _test;

    public CameraTests() => _test = new TestHost(_device);

    public void Dispose() => _test.Dispose();

    [Theory]
    [InlineData(1280, 720, 0, 0, 1280, 720)]
    [InlineData(960, 720, 0, 0, 960, 720)]
    [InlineData(720, 720, 0, 90, 720, 540)]
    [InlineData(3000, 900, 450, 0, 2100, 900)]
    public void The_view_keeps_between_4_to_3_and_21_to_9(int width, int height, int x, int y, int viewWidth, int viewHeight)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Height = 9;
        _test.Platform.Events.Add(new ResizeEvent(width, height, 1));
        _test.Run();
        Assert.Equal(new PixelArea(x, y, viewWidth, viewHeight), _device.Passes[^1].Viewport);
        Assert.Equal(9f * viewWidth / viewHeight, camera.Area.Width, 3);
    }

    [Fact]
    public void Places_in_the_window_and_in_the_world_lead_to_each_other()
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Height, camera.Transform.Position, camera.Transform.Angle) = (9, new Vector3(10, 5, -30), 30);
        Assert.Equal(new Vector2(10, 5), camera.ToWorld(new Vector2(640, 360)));
        var pixel = new Vector2(200, 650);
        Assert.True(Vector2.Distance(pixel, camera.ToPixels(camera.ToWorld(pixel))) < 0.01f);
    }

    [Fact]
    public void Things_are_measured_with_all_below_them()
    {
        var thing = new SceneObject("Thing");
        Assert.Equal(default, thing.GetRendererBounds());
        AddMesh(new Vector3(2, 1, -1), reach: 2);
        AddMesh(new Vector3(-2, 0, 3), reach: 1);
        AddMesh(new Vector3(9, 0, 0), reach: 1).ActiveSelf = false;
        var seen = thing.GetRendererBounds();
        Assert.Equal((new Vector3(-3, -1, -1), new Vector3(4, 3, 3)), (seen.Min, seen.Max));
        Assert.Equal(10, thing.GetRendererBounds(includeInactive: true).Max.X);

        SceneObject AddMesh(Vector3 place, float reach)
        {
            var part = new SceneObject("Part", thing);
            part.Transform.Position = place;
            part.Add<MeshRenderer>().Reach = reach;
            return part;
        }
    }

    [Fact]
    public void Cameras_draw_what_their_mask_shows_and_what_is_in_sight()
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        Add(0, 0);
        Assert.Equal(1, CallsOfFrame());
        Add(100, 0);
        Add(0, 0).Object.Layer = Layers.Invisible;
        Assert.Equal(1, CallsOfFrame());
        camera.Mask |= 1 << Layers.Invisible;
        Assert.Equal(1, CallsOfFrame());
        camera.Mask = 0;
        Assert.Equal(0, CallsOfFrame());
    }

    [Fact]
    public void A_figure_disappears_with_the_window_around_it()
    {
        new SceneObject("Camera").Add<Camera>().Mask = 1 << Layers.Ui;
        var figure = Add(0, 0).Object;
        var window = new SceneObject("Window");
        figure.SetParent(window);
        figure.Layer = Layers.Ui;
        Assert.Equal(1, CallsOfFrame());
        window.Add<Fade>().Alpha = 0;
        Assert.Equal(0, CallsOfFrame());
    }

    private static SpriteRenderer Add(float x, float y)
    {
        var renderer = new SceneObject("Sprite").Add<SpriteRenderer>();
        renderer.Transform.Position = new Vector3(x, y, 0);
        renderer.Sprite = new Sprite(new Texture(new Picture(64, 64, new byte[64 * 64 * 4])));
        return renderer;
    }

    private int CallsOfFrame()
    {
        _device.Forget();
        _test.Run();
        return _device.Calls.Count;
    }
}
