/*
 * Runs the client's clock probing through Facade against a simulated network and compares the
 * result with the simulated server's own clock. One test varies latency and blocks datagrams, then
 * redirects to another server, where the old synchronisation no longer counts; the other drops a
 * session in the middle of a probe.
 */
using Kiv.Client.Net;
using Xunit;

namespace Kiv.Client.Tests.Net;

public sealed class WallclockTests : NetTest
{
    [Theory]
    [InlineData(0.01, false, 0)]
    [InlineData(0.05, false, 3)]
    [InlineData(0.04, true, 3)]
    [InlineData(0.12, false, 6)]
    public void The_clock_settles_as_soon_as_a_sample_is_fast_enough_and_is_never_behind(double latency, bool isUdpBlocked, int seconds)
    {
        (World.Network.Latency, World.Network.DropsDatagram) = (TimeSpan.FromSeconds(latency), () => isUdpBlocked);
        Facade.IsWallclockSyncEnabled = true;
        Game.Until(() => Facade.Wallclock.IsQualifiedSample);
        Assert.InRange(Facade.ElapsedFromWallclockSyncStart, seconds, seconds + 2.2);

        Game.Run(10, 1);
        // The ensured time may lead the server by up to the latency plus 40 ms, 160 ms at a
        // latency of 0.12, but may lag by only 2 ms.
        Assert.InRange(Facade.GetServerWallClockTimestampInMs(EWallclockTimeType.kTimelineEnsured) - World.Server.WallclockInMs, -2, latency * 1000 + 40);
        Assert.InRange(Facade.GetServerWallClockTimestampInMs(EWallclockTimeType.kApproximatedTimeWithLatency) - World.Server.WallclockInMs, -20, 20);

        Redirect("pvp");
        Game.Until(() => Facade.Flavor == "pvp");
        Assert.Equal(-1, Facade.GetServerWallClockTimestampInMs(EWallclockTimeType.kTimelineEnsured));
    }

    [Fact]
    public void A_probe_lost_with_its_session_does_not_end_probing()
    {
        World.Network.DropsDatagram = () => true;
        Facade.IsWallclockSyncEnabled = true;
        Game.Until(Facade.CheckWaitingForTCPWallclockReply);
        Facade.Restart();
        Connect();
        Facade.SendCSSCLogin(Token, true, _ => Facade.IsWallclockSyncEnabled = true);
        Game.Until(() => Facade.IsWallclockAvailable, atMost: 2);
    }
}
