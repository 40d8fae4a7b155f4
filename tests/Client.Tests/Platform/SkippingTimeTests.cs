/*
 * Checks that the UTC time of SkippingTime moves on with real time, by at least the 50 ms slept.
 */
using Kiv.Client.App;
using Xunit;

namespace Kiv.Client.Tests.Platform;

public sealed class SkippingTimeTests
{
    [Fact]
    public void The_calendar_goes_on_by_itself()
    {
        var time = new SkippingTime();
        var before = time.GetUtcNow();
        Thread.Sleep(50);
        Assert.InRange((time.GetUtcNow() - before).TotalSeconds, 0.05, 20);
    }
}
