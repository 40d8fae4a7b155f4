/*
 * Checks which clocks go on and which stand still while the computer sleeps. ServerTime and the
 * wall clock of the game server have to follow the calendar, whereas AwakeTime, which times
 * matches, has to leave the sleep out. The tests feed these clocks from time sources that they
 * move by hand, so that minutes of sleep cost no waiting.
 */
using Kiv.Client.Launch;
using Kiv.Client.Net;
using Kiv.Common;
using Kiv.Engine.Content;
using Kiv.Engine.Scene;
using Xunit;

namespace Kiv.Client.Tests.Platform;

public sealed class SleepTests
{
    [Fact]
    public void The_calendar_goes_on_by_itself()
    {
        var time = new SkippingTime();
        var before = time.GetUtcNow();
        Thread.Sleep(50);
        Assert.InRange((time.GetUtcNow() - before).TotalSeconds, 0.05, 20);
    }

    [Fact]
    public void The_servers_clock_runs_on_while_the_machine_sleeps()
    {
        var time = new Laptop();
        using var host = new Host(new HostOptions(new HeadlessPlatform(), new Resources(), new Preferences()) { Time = time });
        Assert.NotNull(AppStatusWatcher.Instance);
        host.RunFrame();
        var (before, server) = (ServerTime.UtcNow, KivGameServerManager.Instance);
        server.Wallclock = new(true, true, 0, 1_000_000, 0);
        var matchTime = server.GetServerWallClockTimestampInMs(EWallclockTimeType.kApproximatedTimeWithLatency);
        time.Asleep = TimeSpan.FromMinutes(4);
        // The timestamp of Laptop stands at 0, so the four minutes can reach the clocks only
        // through GetUtcNow. They must appear in both: 4 minutes in ServerTime and 240,000 ms in
        // the server's wall clock.
        host.RunFrame();
        Assert.Equal(4, (ServerTime.UtcNow - before).TotalMinutes, tolerance: 0.01);
        Assert.Equal(240_000, server.GetServerWallClockTimestampInMs(EWallclockTimeType.kApproximatedTimeWithLatency) - matchTime);
    }

    [Fact]
    public void Matches_stand_still_while_the_machine_sleeps()
    {
        var source = new SteppedTime();
        var time = new AwakeTime(source);
        var start = time.GetTimestamp();
        // The clock is read after every second, so each of the ten steps counts in full. The two
        // minutes that follow pass between two readings and add nothing: the elapsed time stays at
        // 10, and the next second makes it 11.
        for (var seconds = 0; seconds < 10; seconds++)
        {
            source.Advance(TimeSpan.FromSeconds(1));
            time.GetTimestamp();
        }
        source.Advance(TimeSpan.FromMinutes(2));
        Assert.Equal(10, time.GetElapsedTime(start).TotalSeconds);
        source.Advance(TimeSpan.FromSeconds(1));
        Assert.Equal(11, time.GetElapsedTime(start).TotalSeconds);
    }

    /// <summary>A clock that stops while the computer sleeps, as on Linux.</summary>
    private sealed class Laptop : TimeProvider
    {
        public TimeSpan Asleep { get; set; }

        public override long GetTimestamp() => 0;

        public override DateTimeOffset GetUtcNow() => DateTimeOffset.UnixEpoch + Asleep;
    }
}
