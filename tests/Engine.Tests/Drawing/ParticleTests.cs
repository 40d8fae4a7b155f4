/*
 * Checks particle systems made from template text, by running whole frames on a test host and then
 * reading the systems' own state or what the recording device was given to draw. The constructor
 * needs the host first, because the template factory works on its resources. A frame lasts 0.02
 * seconds here, so the frame counts stand for times.
 */
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Drawing.Particles;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;
using Xunit;

namespace Kiv.Engine.Tests.Drawing;

public sealed class ParticleTests : IDisposable
{
    private readonly RecordingDevice _device = new();
    private readonly TestHost _test;
    private readonly TemplateFactory _templates;

    public ParticleTests()
    {
        _test = new TestHost(_device);
        _templates = new TemplateFactory(_test.Host.Resources, typeof(ParticleSystem).Assembly);
        new SceneObject("Camera").Add<Camera>();
    }

    public void Dispose() => _test.Dispose();

    [Fact]
    public void A_burst_lives_its_time_and_a_loop_goes_on_until_it_is_stopped()
    {
        var puff = Create("particles burst=5 duration=0.2 lifetime=0.5");
        var spring = Create("particles rate=50 loop duration=0.3 lifetime=0.2 delay=0.1");
        // Four frames are 0.08 seconds, which is less than the spring's delay of 0.1.
        _test.Run(frames: 4);
        Assert.Equal((5, 0), (puff.Count, spring.Count));
        _test.Run(frames: 26);
        Assert.False(puff.IsPlaying);
        // At 50 a second and 0.2 seconds of life, about ten are alive at once.
        Assert.InRange(spring.Count, 8, 11);
        spring.Stop();
        Assert.True(spring.IsPlaying);
        // Stop only ends the supply. Eleven frames are 0.22 seconds, so the last particles have
        // outlived their 0.2 by then.
        _test.Run(frames: 11);
        Assert.False(spring.IsPlaying);
    }

    [Fact]
    public void World_particles_stay_behind_their_object()
    {
        var trail = Create("particles burst=1 lifetime=9 world size=1");
        var aura = Create("particles burst=1 lifetime=9 size=1");
        _test.Run(frames: 2);
        _device.KeepTriangles = true;
        trail.Transform.Position = aura.Transform.Position = new Vector3(3, 0, 0);
        _test.Run();
        // The middle between two opposite corners is the centre of a particle.
        var middles = _device.Vertices.Chunk(4).Select(corners => (corners[0].Position.X + corners[2].Position.X) / 2).ToArray();
        Assert.Equal([0f, 3f], middles);
    }

    [Fact]
    public void A_busy_frame_of_particles_allocates_nothing()
    {
        for (var i = 0; i < 50; i++)
            Create("particles rate=60 loop lifetime=0.5 speed=1,2 growth=0:0,1:1 colors=0:#FFF,1:#FFFFFF00");
        // After 1.8 seconds particles die as fast as new ones come, so their number has stopped
        // growing before the measuring starts.
        _test.Run(frames: 90);
        Assert.Equal(0, Garbage.Of(() =>
        {
            _device.Forget();
            _test.Run();
        }));
    }

    private ParticleSystem Create(string template)
    {
        var system = _templates.CreateFromText(template).Get<ParticleSystem>()!;
        system.Sprite = new Sprite(new Texture(new Picture(8, 8, new byte[256])));
        return system;
    }
}
