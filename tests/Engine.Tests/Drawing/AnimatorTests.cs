using Kiv.Engine.Drawing.Animation;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;
using Xunit;

namespace Kiv.Engine.Tests.Drawing;

public sealed class AnimatorTests : IDisposable
{
    private const string Box = """
        node #Box
          node #Visual at=1,0
            node #Spark active=false
          +Listener
          +animator
            int hp=2
            trigger hit
            state idle length=1 loop
              Visual y=0:0,0.5:1,1:0
              event at=0.5 send=top
            state crack length=0.2 next=idle
              Visual x=0:0,0.1:0.5,0.2:0.5
              Visual/Spark show=0:1
              event at=0 send=crack
            state broken length=0.5
              self scale=0:1,0.5:0
            from any to crack on=hit when=hp>0
            from any to broken when=hp=0
        """;

    private readonly TestHost _test = new();
    private readonly TemplateFactory _templates;

    public AnimatorTests() => _templates = new TemplateFactory(_test.Host.Resources, typeof(Animator).Assembly, typeof(AnimatorTests).Assembly);

    public void Dispose() => _test.Dispose();

    [Fact]
    public void Triggers_and_numbers_lead_through_the_states()
    {
        var box = _templates.CreateFromText(Box);
        var (animator, visual) = (box.Get<Animator>()!, box.FindPath("Visual")!);
        _test.Run(frames: 25);
        Assert.Equal("idle", animator.State);
        Assert.Equal(1, visual.Transform.Position.Y, 2);

        animator.SetTrigger("hit");
        _test.Run(frames: 6);
        Assert.Equal("crack", animator.State);
        Assert.True(visual.FindPath("Spark")!.ActiveSelf);
        Assert.Equal(1.5f, visual.Transform.Position.X, 2);
        Assert.Equal(0, visual.Transform.Position.Y, 2);

        _test.Run(frames: 8);
        Assert.Equal("idle", animator.State);
        Assert.False(visual.FindPath("Spark")!.ActiveSelf);
        Assert.Equal(1, visual.Transform.Position.X, 2);

        var ended = "";
        animator.StateEnded += state => ended = state;
        animator.Set("hp", 0);
        _test.Run(frames: 28);
        Assert.Equal("broken", ended);
        Assert.Equal(0, box.Transform.Scale.X, 2);
    }

    [Fact]
    public void Events_are_heard_once_each_time_they_are_passed()
    {
        var box = _templates.CreateFromText(Box);
        _test.Run(frames: 110);
        box.Get<Animator>()!.Play("crack");
        _test.Run(frames: 5);
        Assert.Equal(["top", "top", "crack"], box.Get<Listener>()!.Heard);
    }

    public sealed class Listener : Component, IAnimationListener
    {
        public List<string> Heard { get; } = [];

        public void OnAnimationEvent(string name) => Heard.Add(name);
    }
}
