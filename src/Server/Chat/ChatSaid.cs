namespace Kiv.Server;

/// <summary>A line for a room, a match, a party or a friend, under the sender's true name. The feature that owns its kind passes it on.</summary>
public sealed record ChatSaid(Account Sender, CSChatMessage Request)
{
    /// <summary>The sender waits for an answer to lines for a friend and for the megaphone; their listeners put it here.</summary>
    public SCChatResult? Reply { get; set; } = Request.chat_type is ChatType.CT_FRIEND or ChatType.CT_MEGAPHONE ? new() { result = EC_CHAT_SEND_FAILED } : null;

    [Handler]
    private static SCChatResult? Say(Call call, CSChatMessage request)
    {
        Refusal.Unless(request.chat_msg is { msg.Length: > 0 }, EC_CHAT_EMPTY_MESSAGE);
        (request.chat_msg.from_open_id, request.chat_msg.from_name) = (call.Me.OpenId, call.Me.Profile.Nickname);
        var said = new ChatSaid(call.Me, request);
        call.Raise(said);
        return said.Reply;
    }
}
