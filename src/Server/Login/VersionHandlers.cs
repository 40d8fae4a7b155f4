namespace Kiv.Server;

/// <summary>What the launcher asks, before there is a login.</summary>
internal static class VersionHandlers
{
    private const int DaysOfReminders = 7;

    [Handler(IsOpen = true)]
    private static SCCheckContentVersion Content(Call call, CSCheckContentVersion request) => new() { content_version = KivServer.ContentVersion };

    [Handler(IsOpen = true)]
    private static SCVersion Version(Call call, CSVersion request)
    {
        var reply = new SCVersion
        {
            result = request.protocol_version == call.Server.Switches.ProtocolVersion ? EC_OK : EC_VERSION_MISMATCH,
            protocol_version = call.Server.Switches.ProtocolVersion,
            os = request.os,
        };
        // The language isn't known before the login, so the client gets the key of the text.
        reply.pushs.AddRange(EventRun.Coming(call, DaysOfReminders).Where(run => run.Row is { IsNotice: true, Window: "" })
            .Select(run => new SCVersion.PushSchedule { type = PushScheduleType.PST_AT, value = (uint)run.Start, msg = run.Row.Text }));
        return reply;
    }

    [Handler(IsOpen = true)]
    private static SCTryLoginWithTicket TryTicket(Call call, CSTryLoginWithTicket request)
    {
        var reply = call.Server.Service<LoginQueue>().Present(call.Server, request, call.Client.Session.Origin.Address);
        if (reply.result == EC_OK)
            call.Push(new SCRedirect { address = new() { host = call.Client.Session.Host, port = call.Server.Address.Port } });
        return reply;
    }
}
