namespace Kiv.Server;

/// <summary>
/// A player has sent a chat line to a room, match, party or friend, or to everybody. The feature that the line belongs to sends it to the
/// recipients.
/// </summary>
public sealed record ChatSaid(Account Sender, CSChatMessage Request)
{
    /// <summary>
    /// The sender's client waits for a reply only to lines for a friend or the megaphone. The listeners for those set it here.
    /// </summary>
    public SCChatResult? Reply { get; set; } = Request.chat_type is ChatType.CT_FRIEND or ChatType.CT_MEGAPHONE ? new() { result = EC_CHAT_SEND_FAILED } : null;

    /// <summary>Sends the line to these players. Include the sender, whose client shows the line only when it comes back.</summary>
    public void PassTo(IEnumerable<string> openIds)
    {
        var hearers = openIds.Distinct().ToList();
        foreach (var openId in hearers)
            new Account(Sender.Call, openId).Push(new SCChatMessage { chat_type = Request.chat_type, chat_msg = Request.chat_msg });
        SaidLines.Note(Sender, Request.chat_msg.msg, hearers);
    }

    [Handler]
    private static SCChatResult? Say(Call call, CSChatMessage request)
    {
        var (said, line) = (new ChatSaid(call.Me, request), request.chat_msg);
        // Only emoticons are allowed in a match. They are checked there, and have their own rate limit.
        var result = request.chat_type == ChatType.CT_INGAME ? line?.msg == null ? EC_CHAT_EMPTY_MESSAGE : EC_OK
            : ChatRules.Admit(call.Me, ref line, request.chat_type == ChatType.CT_FRIEND ? request.to_open_id : null);
        request.chat_msg = line;
        if (result == EC_OK)
            call.Raise(said);
        else
            said.Reply?.result = result;
        return said.Reply;
    }
}
