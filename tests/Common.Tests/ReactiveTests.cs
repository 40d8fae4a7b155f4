using R3;

namespace Kiv.Common.Tests;

public class ReactiveTests
{
    [Fact]
    public void SelectSwitch_follows_the_newest_value_only()
    {
        var rooms = new Subject<Room?>();
        var (first, second) = (new Room(), new Room());
        using var names = rooms.SelectSwitch(room => room!.Name).ToLiveList();

        rooms.OnNext(first);
        first.Name.Value = "a";
        rooms.OnNext(second);
        first.Name.Value = "b";
        rooms.OnNext(null);
        second.Name.Value = "c";

        Assert.Equal(["", "a", ""], names);
    }

    [Fact]
    public void A_key_of_a_dictionary_tells_real_changes()
    {
        using var map = new ReactiveDictionary<int, int>();
        using var values = map.ObserveValueOrDefault(1, -1).ToLiveList();
        using var touches = map.ObserveTouch().ToLiveList();

        map[1] = 5;
        map[1] = 5;
        map[2] = 7;
        map.Remove(1);
        map.Clear();

        Assert.Equal([-1, 5, -1], values);
        Assert.Equal(6, touches.Count);
    }

    [Fact]
    public void Waiting_for_a_result_ends_at_the_frame_that_finds_it()
    {
        var frames = new FakeFrameProvider();
        var before = ObservableSystem.DefaultFrameProvider;
        ObservableSystem.DefaultFrameProvider = frames;
        try
        {
            var concluder = new AsyncResult<int>.Concluder();
            using var signals = concluder.Request.WaitForComplete().ToLiveList();
            frames.Advance();
            Assert.Empty(signals);
            concluder.Conclude(1);
            frames.Advance();
            frames.Advance();
            Assert.Single(signals);
            Assert.True(signals.IsCompleted);
            using var atOnce = concluder.Request.WaitForComplete().ToLiveList();
            Assert.True(atOnce.IsCompleted && atOnce.Count == 1);
        }
        finally
        {
            ObservableSystem.DefaultFrameProvider = before;
        }
    }

    private sealed class Room
    {
        public ReactiveProperty<string> Name { get; } = new("");
    }
}
