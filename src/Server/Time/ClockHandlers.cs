/*
 * Answers requests for the server's wall clock in milliseconds; the datagram reply also echoes the
 * client's send time, which the TCP reply lacks.
 */
namespace Kiv.Server;

internal static class ClockHandlers
{
    [Handler]
    private static SCGetServerWallClock OverTcp(Call call, CSGetServerWallClock request) => new() { current_time_in_ms = call.Server.WallclockInMs };

    [Handler(TakesDatagrams = true)]
    private static SCUDPGetServerWallClock OverUdp(Call call, CSUDPGetServerWallClock request) =>
        new() { current_time_in_ms = call.Server.WallclockInMs, client_sent_time = request.client_sent_time };
}
