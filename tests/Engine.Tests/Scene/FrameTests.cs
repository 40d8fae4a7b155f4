/*
 * Checks the order of a frame and the life of objects, components, routines, time and input on a
 * test host. The host runs only when a test calls Run, so whatever is logged before that happened
 * at once, within the call that caused it. Many tests write words into the shared _log, often
 * through the Recorder component, and compare the joined text, which checks the order and the
 * number of the callbacks together.
 */
using System.Collections;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using R3;
using Xunit;

namespace Kiv.Engine.Tests.Scene;

public sealed class FrameTests : IDisposable
{
    private readonly TestHost _test = new();
    private readonly List<string> _log = [];

    private Host Host => _test.Host;

    public void Dispose() => _test.Dispose();

    [Fact]
    public void Callbacks_run_in_the_order_of_the_frame()
    {
        // The callbacks are registered in another order than they run in, so the phase must decide
        // and not the registration.
        Host.On(FramePhase.Draw, () => _log.Add("draw"));
        Host.On(FramePhase.Match, () => _log.Add("match"));
        Observable.EveryUpdate().Subscribe(_ => _log.Add("stream"));
        Host.StartRoutine(Steps());
        new SceneObject("A").Add(new Recorder(_log));
        _test.Run();
        // The routine runs to its first yield within StartRoutine, and create and enable come
        // while the component is added. The frame itself begins with start.
        Assert.Equal("routine begins, create, enable, start, fixed, match, update, stream, routine, animate, late, layout, draw, frame end",
            string.Join(", ", _log));

        IEnumerator Steps()
        {
            _log.Add("routine begins");
            yield return null;
            _log.Add("routine");
            yield return Wait.FrameEnd;
            _log.Add("frame end");
        }
    }

    [Fact]
    public void Destroying_stops_everything_at_once_and_tells_the_components_at_frame_end()
    {
        var parent = new SceneObject("Parent");
        var child = new SceneObject("Child", parent);
        var recorder = (Recorder)child.Add(new Recorder(_log));
        var closed = false;
        recorder.StartRoutine(Steps());
        _test.Run();
        // Drops what creating and the first frame have logged, so only the callbacks of the
        // destruction remain.
        _log.Clear();
        parent.Destroy();
        // No frame has run since Destroy, so these checks show what holds at once, for the child
        // as well as for the parent.
        Assert.False(child.IsAlive());
        Assert.False(recorder.IsAlive());
        // The routine waits inside its try block. Destroying its component must close it there,
        // which runs the finally block.
        Assert.True(closed);
        Assert.Null(Host.Root.FindName("Child"));
        _test.Run(2);
        Assert.Equal("disable, destroy", string.Join(", ", _log));

        IEnumerator Steps()
        {
            try
            {
                while (true)
                    yield return null;
            }
            finally
            {
                closed = true;
            }
        }
    }

    [Fact]
    public void Activity_follows_the_parents_and_creation_waits_for_it()
    {
        var parent = new SceneObject("Parent", active: false);
        var recorder = (Recorder)new SceneObject("Child", parent).Add(new Recorder(_log));
        Assert.Empty(_log);
        // The component has waited since it was added, and now create and enable come together.
        parent.ActiveSelf = true;
        // A component is enabled only while both its own switch and its object are on. This step
        // logs disable. The next two change nothing, because one of the two is off each time, and
        // the last one logs enable.
        recorder.Enabled = false;
        recorder.Object.ActiveSelf = false;
        recorder.Enabled = true;
        recorder.Object.ActiveSelf = true;
        Assert.Equal("create, enable, disable, enable", string.Join(", ", _log));
    }

    [Fact]
    public void A_failing_callback_ends_itself_and_never_the_frame()
    {
        var updates = 0;
        // Registered before the counting callback, so the count reaches 1 only if the frame goes
        // on after the error.
        Host.On(FramePhase.Update, () => throw new InvalidOperationException("first"));
        Host.On(FramePhase.Update, () => updates++);
        var routine = Host.StartRoutine(Fail());
        _test.Run();
        Assert.Equal(1, updates);
        Assert.True(routine.IsDone);
        // Both errors are reported, in the order of the frame: updates run before routines.
        Assert.Collection(_test.TakeErrors(), error => Assert.Contains(": first", error), error => Assert.Contains(": second", error));

        static IEnumerator Fail()
        {
            yield return null;
            throw new InvalidOperationException("second");
        }
    }

    [Fact]
    public void Routines_go_on_in_the_same_frame_when_a_nested_part_is_done()
    {
        var routine = Host.StartRoutine(Outer());
        // The nested part ends without waiting, so "b" is logged before StartRoutine returns and
        // before any frame has run.
        Assert.Equal("a, b", string.Join(", ", _log));
        // Four frames are 0.2 seconds, which is less than the wait of 0.25. After two more it is
        // 0.3, and the outer routine must go on in the same frame in which the inner one ends.
        _test.Run(4, secondsEach: 0.05);
        Assert.False(routine.IsDone);
        _test.Run(2, secondsEach: 0.05);
        Assert.Equal("a, b, waited", string.Join(", ", _log));
        Assert.True(routine.IsDone);

        IEnumerator Outer()
        {
            _log.Add("a");
            yield return Inner();
            _log.Add("b");
            yield return Host.StartRoutine(Waiting());
            _log.Add("waited");
        }

        static IEnumerator Inner() { yield break; }

        static IEnumerator Waiting() { yield return Wait.Seconds(0.25f); }
    }

    [Fact]
    public void Pauses_stop_scaled_time_until_the_last_holder_lets_go()
    {
        var first = Host.Clock.Pause();
        var second = Host.Clock.Pause();
        first.Dispose();
        _test.Run();
        // The second holder still pauses the clock, so scaled time stands still while unscaled
        // time goes on by a whole frame.
        Assert.Equal((0f, 0.02f), (Host.Clock.Delta, Host.Clock.UnscaledDelta));
        second.Dispose();
        Host.Clock.Scale = 0.5f;
        _test.Run();
        // Half of the frame's 0.02 seconds.
        Assert.Equal(0.01f, Host.Clock.Delta, 0.0001f);
    }

    [Fact]
    public void Losing_focus_releases_what_is_held()
    {
        _test.Platform.Events.Add(new KeyEvent(Key.Space, IsDown: true));
        _test.Platform.Events.Add(new PointerButtonEvent(PointerButton.Left, IsDown: true, new(5, 6)));
        _test.Run();
        Assert.True(Host.Input.WasPressed(Key.Space));
        // The left pointer button also counts as a touch.
        Assert.Equal(TouchPhase.Began, Host.Input.Touches.Single().Phase);
        // No event for letting go of the key or the button is ever sent. The loss of focus alone
        // has to release both.
        _test.Platform.Events.Add(new FocusEvent(HasFocus: false));
        _test.Run();
        Assert.False(Host.Input.IsHeld(Key.Space));
        Assert.True(Host.Input.WasReleased(Key.Space));
        _test.Run();
        Assert.Empty(Host.Input.Touches);
    }

    /// <summary>
    /// Logs one word for each callback. It has to implement the interface of each phase it wants to
    /// hear about, while the five callbacks of its life are overrides.
    /// </summary>
    private sealed class Recorder(List<string> log) : Component, IUpdate, ILateUpdate, IFixedUpdate, IAnimate, ILayout
    {
        protected override void OnCreate() => log.Add("create");
        protected override void OnEnable() => log.Add("enable");
        protected override void OnStart() => log.Add("start");
        protected override void OnDisable() => log.Add("disable");
        protected override void OnDestroy() => log.Add("destroy");
        public void Update() => log.Add("update");
        public void LateUpdate() => log.Add("late");
        public void FixedUpdate() => log.Add("fixed");
        public void Animate() => log.Add("animate");
        public void Layout() => log.Add("layout");
    }
}
