namespace Kiv.Server;

/// <summary>A line for a room, a match, a party, a friend or all, under the sender's true name. The feature that owns its kind passes it on.</summary>
public sealed record ChatSaid(Account Sender, CSChatMessage Request)
{
    /// <summary>The sender waits for an answer to lines for a friend and for the megaphone; their listeners put it here.</summary>
    public SCChatResult? Reply { get; set; } = Request.chat_type is ChatType.CT_FRIEND or ChatType.CT_MEGAPHONE ? new() { result = EC_CHAT_SEND_FAILED } : null;

    /// <summary>Include the sender: a client shows its own line only when the echo arrives.</summary>
    public void PassTo(IEnumerable<string> openIds)
    {
        foreach (var openId in openIds.Distinct())
            new Account(Sender.Call, openId).Push(new SCChatMessage { chat_type = Request.chat_type, chat_msg = Request.chat_msg });
    }

    [Handler]
    private static SCChatResult? Say(Call call, CSChatMessage request)
    {
        var said = new ChatSaid(call.Me, request);
        var result = request.chat_type == ChatType.CT_INGAME ? SignEmoticon(call.Me, request.chat_msg)
            : ChatRules.Admit(call.Me, request.chat_msg, request.chat_type == ChatType.CT_FRIEND ? request.to_open_id : null);
        if (result == EC_OK)
            call.Raise(said);
        else
            said.Reply?.result = result;
        return said.Reply;
    }

    /// <summary>Matches have their own rate limit, and allow only emoticons.</summary>
    private static ErrorCode SignEmoticon(Account sender, TinyChatMessage? line)
    {
        if (line is not { msg.Length: > 0 })
            return EC_CHAT_EMPTY_MESSAGE;
        (line.from_open_id, line.from_name) = (sender.OpenId, sender.Profile.Nickname);
        return EC_OK;
    }
}
