/*
 * Each handler is open, so it runs for clients that haven't logged in, and keeps no state itself.
 * The version checks only report, while the ticket request changes the login queue, whose
 * admission LoginHandlers checks again when the player takes a seat.
 */
namespace Kiv.Server;

/// <summary>Answers the launcher's requests, which come before the login.</summary>
internal static class VersionHandlers
{
    private const int DaysOfReminders = 7;

    [Handler(IsOpen = true)]
    private static SCCheckContentVersion Content(Call call, CSCheckContentVersion request) => new() { content_version = KivServer.ContentVersion };

    /// <summary>
    /// A mismatch is a result and not a refusal, so the client still gets the server's version and
    /// the notices: 5 against 6 yields EC_VERSION_MISMATCH with protocol_version 6.
    /// </summary>
    [Handler(IsOpen = true)]
    private static SCVersion Version(Call call, CSVersion request)
    {
        var reply = new SCVersion
        {
            result = request.protocol_version == call.Server.Switches.ProtocolVersion ? EC_OK : EC_VERSION_MISMATCH,
            protocol_version = call.Server.Switches.ProtocolVersion,
            os = request.os,
        };
        // The server doesn't know the player's language before the login, so it sends the key of the text.
        reply.pushs.AddRange(EventRun.Coming(call, DaysOfReminders).Where(run => run.Row is { IsNotice: true, Window: "" })
            .Select(run => new SCVersion.PushSchedule { type = PushScheduleType.PST_AT, value = (uint)run.Start, msg = run.Row.Text }));
        return reply;
    }

    [Handler(IsOpen = true)]
    private static SCTryLoginWithTicket TryTicket(Call call, CSTryLoginWithTicket request)
    {
        var reply = call.Server.Service<LoginQueue>().Present(call, request, call.Client.Session.Origin);
        // Only a player who needn't wait is redirected; the others get a ticket, which they must
        // show again within 30 seconds to keep their place.
        if (reply.result == EC_OK)
            call.Push(new SCRedirect { address = new() { host = call.Client.Session.Host, port = call.Server.Address.Port } });
        return reply;
    }
}
